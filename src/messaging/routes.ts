import type { AppRoute } from "@/kernel/frame/route";

export const messagingRoutes: AppRoute[] = [];
