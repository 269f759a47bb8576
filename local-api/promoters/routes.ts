import type { AddRoutes } from "../api.ts";
import { addEventPromoterRoutes } from "./event-promoters.ts";

export const promoterRoutes: AddRoutes[] = [addEventPromoterRoutes];
