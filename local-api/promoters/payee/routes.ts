/*
 * Collects the functions that add the earnings, payout details and bank review routes in one list.
 */
import type { AddRoutes } from "../../api.ts";
import { addPayoutDetailsRoutes } from "./details-routes.ts";
import { addMyEarningsRoutes } from "./earnings-routes.ts";
import { addBankReviewRoutes } from "./review-routes.ts";

export const payeeRoutes: AddRoutes[] = [addMyEarningsRoutes, addPayoutDetailsRoutes, addBankReviewRoutes];
