import type { AddRoutes } from "../api.ts";
import { addAccountRead } from "./account.ts";
import { addBulkInvoiceRoutes } from "./bulk-invoice-routes.ts";
import { addBrandMethodRoutes, addEventMethodRoutes } from "./payment-methods/method-routes.ts";
import { addEmbeddedAccounts, addHostedOnboarding, addXendit } from "./payment-methods/providers.ts";

export const bankingRoutes: AddRoutes[] = [
  addAccountRead,
  addBulkInvoiceRoutes,
  addBrandMethodRoutes,
  addEventMethodRoutes,
  addEmbeddedAccounts,
  addHostedOnboarding,
  addXendit,
];
