import type { AppRoute } from "@/kernel/frame/route";

export const homeRoutes: AppRoute[] = [{ path: "/", page: async () => (await import("./HomePage")).HomePage }];
