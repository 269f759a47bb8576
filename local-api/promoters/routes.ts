import type { AddRoutes } from "../api.ts";
import { addCommissionStructureRoutes } from "./commission-structures.ts";
import { addEventPromoterRoutes } from "./event-promoters.ts";
import { payeeRoutes } from "./payee/routes.ts";
import { payoutRoutes } from "./payouts/routes.ts";

export const promoterRoutes: AddRoutes[] = [
  addCommissionStructureRoutes,
  addEventPromoterRoutes,
  ...payeeRoutes,
  ...payoutRoutes,
];
