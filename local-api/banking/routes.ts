import type { AddRoutes } from "../api.ts";
import { addPayoutRoutes } from "./payouts.ts";

export const bankingRoutes: AddRoutes[] = [addPayoutRoutes];
