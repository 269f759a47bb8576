import type { AppRoute } from "@/kernel/frame/route";

export const portalTokenRoutes: AppRoute[] = [];
