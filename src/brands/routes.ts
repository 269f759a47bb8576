import type { AppRoute } from "@/kernel/frame/route";

export const brandRoutes: AppRoute[] = [];
