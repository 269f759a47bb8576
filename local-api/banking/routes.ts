import type { AddRoutes } from "../api.ts";
import { addAccountRead } from "./account.ts";
import { addBankEventList } from "./bank-events.ts";
import { addBeneficiaryReads } from "./beneficiaries.ts";
import { addBulkInvoiceRoutes } from "./bulk-invoice-routes.ts";
import { addConsents } from "./consents.ts";
import { addBankDesk } from "./desk.ts";
import { addBrandMethodRoutes, addEventMethodRoutes } from "./payment-methods/method-routes.ts";
import { addEmbeddedAccounts, addHostedOnboarding, addXendit } from "./payment-methods/providers.ts";
import { addPaymentSettings } from "./payment-settings.ts";
import { addRates } from "./rates.ts";
import { addWallet } from "./wallet.ts";
import { addSecurityRoutes } from "./security.ts";

export const bankingRoutes: AddRoutes[] = [
  addSecurityRoutes,
  addAccountRead,
  addWallet,
  addRates,
  addPaymentSettings,
  addConsents,
  addBeneficiaryReads,
  addBankEventList,
  addBankDesk,
  addBulkInvoiceRoutes,
  addBrandMethodRoutes,
  addEventMethodRoutes,
  addEmbeddedAccounts,
  addHostedOnboarding,
  addXendit,
];
