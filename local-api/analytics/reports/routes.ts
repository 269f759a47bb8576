/*
 * Gathers the functions that add the report routes into one list, which the analytics routes take
 * over whole; a new report has to be entered here to be reachable through that list.
 */
import type { AddRoutes } from "../../api.ts";
import { addBrandSalesRoutes } from "./brand-sales.ts";
import { addBuyerMixRoutes } from "./buyer-mix.ts";
import { addLastEditionRoutes } from "./last-edition.ts";
import { addOnSaleReplayRoutes } from "./on-sale-replay.ts";
import { addRecapRoutes } from "./recap.ts";
import { addReportEmailRoutes } from "./report-emails.ts";
import { addTransactionExportRoutes } from "./transaction-exports.ts";

export const reportRoutes: AddRoutes[] = [
  addBrandSalesRoutes,
  addTransactionExportRoutes,
  addRecapRoutes,
  addLastEditionRoutes,
  addBuyerMixRoutes,
  addOnSaleReplayRoutes,
  addReportEmailRoutes,
];
