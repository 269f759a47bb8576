/*
 * Gathers the functions that add the banking routes into one list for the server to run. Each has
 * the `AddRoutes` shape: it is handed the `Api` and registers its own paths on `app`. They pass
 * nothing to one another here; what they have in common, such as brands and tables, is reached
 * through `world`. Importing a function isn't enough, as only those in the list are handed on.
 */
import type { AddRoutes } from "../api.ts";
import { addAccountRead } from "./account.ts";
import { addBankEventList } from "./bank-events.ts";
import { addBeneficiaryReads } from "./beneficiaries.ts";
import { addBulkInvoiceRoutes } from "./bulk-invoice-routes.ts";
import { addCapitalRoutes } from "./capital/routes.ts";
import { addCardActivity } from "./cards/activity.ts";
import { addCardholders } from "./cards/cardholders.ts";
import { addCards } from "./cards/cards.ts";
import { addCardDesk } from "./cards/spending.ts";
import { addConsents } from "./consents.ts";
import { addBankDesk } from "./desk.ts";
import { addBillingCatalogue } from "./invoices/catalogue-routes.ts";
import { addInvoiceRoutes } from "./invoices/invoice-routes.ts";
import { addInvoicePayerPage } from "./invoices/payer-page.ts";
import { addConversions } from "./money/conversions.ts";
import { addHistory } from "./money/history.ts";
import { addGlobalAccounts } from "./money/global-accounts.ts";
import { addPaymentLinks } from "./money/payment-links.ts";
import { addStatements } from "./money/statements.ts";
import { addEventMoney } from "./home/event-money.ts";
import { addPendingPayment, addStaffSwitch } from "./home/overview.ts";
import { addPayees } from "./home/payees.ts";
import { addProposals } from "./home/proposals.ts";
import { addTasks } from "./home/tasks.ts";
import { addBrandMethodRoutes, addEventMethodRoutes } from "./payment-methods/method-routes.ts";
import { addEmbeddedAccounts, addHostedOnboarding, addXendit } from "./payment-methods/providers.ts";
import { addBatchRoutes } from "./paying/batch-routes.ts";
import { addRecurringRoutes } from "./paying/recurring.ts";
import { addTransferAccess, addTransferRoutes } from "./paying/transfers.ts";
import { addIdentityCheck } from "./opening/identity-check.ts";
import { addFinancialProfiles } from "./opening/profiles.ts";
import { addPaymentSettings } from "./payment-settings.ts";
import { addRates } from "./rates.ts";
import { addRecipientRoutes } from "./recipients/recipient-routes.ts";
import { addWallet } from "./wallet.ts";
import { addSecurityRoutes } from "./security.ts";

/**
 * Hono tries handlers in the order they were registered, so if the list is run from the top, an
 * earlier entry answers first where two paths overlap. A fixed path has to come before one with a
 * parameter in the same place. The functions of the provider pages keep separate token stores and
 * paths, so their order among themselves doesn't matter.
 */
export const bankingRoutes: AddRoutes[] = [
  addSecurityRoutes,
  addAccountRead,
  addWallet,
  addRates,
  addPaymentSettings,
  addConsents,
  addBeneficiaryReads,
  addRecipientRoutes,
  addBillingCatalogue,
  addInvoiceRoutes,
  addInvoicePayerPage,
  addBankEventList,
  addEventMoney,
  addPayees,
  addProposals,
  addTasks,
  addPendingPayment,
  addStaffSwitch,
  addTransferRoutes,
  addTransferAccess,
  addBatchRoutes,
  addRecurringRoutes,
  addBankDesk,
  addCardholders,
  addCards,
  addCardDesk,
  addCardActivity,
  addIdentityCheck,
  addFinancialProfiles,
  addConversions,
  addHistory,
  addGlobalAccounts,
  addPaymentLinks,
  addStatements,
  addCapitalRoutes,
  addBulkInvoiceRoutes,
  addBrandMethodRoutes,
  addEventMethodRoutes,
  addEmbeddedAccounts,
  addHostedOnboarding,
  addXendit,
];
