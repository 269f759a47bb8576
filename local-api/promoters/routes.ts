import type { AddRoutes } from "../api.ts";
import { addCommissionStructureRoutes } from "./commission-structures.ts";
import { addEventPromoterRoutes } from "./event-promoters.ts";

export const promoterRoutes: AddRoutes[] = [addCommissionStructureRoutes, addEventPromoterRoutes];
