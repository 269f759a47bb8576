/*
 * Collects the functions that add the sales routes to the API.
 */
import type { AddRoutes } from "../api.ts";
import { addPromoCodesToCheckout } from "./promo-codes.ts";

export const salesRoutes: AddRoutes[] = [addPromoCodesToCheckout];
