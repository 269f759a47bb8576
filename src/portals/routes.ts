/*
 * Gathers the portals' routes in one list, taken from the token routes.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { portalTokenRoutes } from "./token-routes";

export const portalRoutes: AppRoute[] = [...portalTokenRoutes];
