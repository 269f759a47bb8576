import type { AppRoute } from "@/kernel/frame/route";

export const socialRoutes: AppRoute[] = [];
