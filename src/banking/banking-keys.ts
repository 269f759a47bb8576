import type { QueryKey } from "@tanstack/react-query";
import { failureStatus } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";

/** Makes the keys that begin "banking", the brand and these steps. Further arguments, such as an id, follow them. */
export const bankingKey =
  (...steps: string[]) =>
  (brandId: string, ...more: unknown[]): QueryKey => ["banking", brandId, ...steps, ...more];

export const bankingKeys = {
  root: bankingKey(),
  account: bankingKey("account"),
  walletBalance: bankingKey("wallet-balance"),
  home: bankingKey("home"),
  eventsRoot: bankingKey("events"),
  eventsList: bankingKey("events", "list"),
  eventStatement: bankingKey("events", "statement"),
  eventPayees: bankingKey("events", "payees"),
  globalAccounts: bankingKey("global-accounts"),
  cardholders: bankingKey("cardholders"),
  invoicesRoot: bankingKey("invoices"),
};

export const vaultMoneyKeys = {
  activityRoot: bankingKey("activity"),
  activityPage: bankingKey("activity", "page"),
  fxCurrencies: bankingKey("fx", "currencies"),
  fxQuote: bankingKey("fx", "quote"),
  conversionsRoot: bankingKey("fx", "conversions"),
  conversionList: bankingKey("fx", "conversions", "list"),
  paymentLinksRoot: bankingKey("payment-links"),
  paymentLinkList: bankingKey("payment-links", "list"),
};

export const vaultPaymentsKeys = {
  batchesRoot: bankingKey("payment-batches"),
  batchList: bankingKey("payment-batches", "list"),
  batch: bankingKey("payment-batches", "detail"),
  settings: bankingKey("settings"),
  eventLookup: bankingKey("events", "lookup"),
  statementsRoot: bankingKey("statements"),
  statementList: bankingKey("statements", "list"),
  cardsRoot: bankingKey("cards"),
  cardList: bankingKey("cards", "list"),
  card: bankingKey("cards", "detail"),
};

export const beneficiaryKeys = {
  all: bankingKey("beneficiaries"),
  listsRoot: bankingKey("beneficiaries", "list"),
  list: bankingKey("beneficiaries", "list"),
  detailsRoot: bankingKey("beneficiaries", "detail"),
  detail: bankingKey("beneficiaries", "detail"),
  schema: bankingKey("beneficiaries", "schema"),
  capital: bankingKey("beneficiaries", "capital", "recipient"),
  capitalPending: bankingKey("beneficiaries", "capital", "pending"),
  capitalAgreement: bankingKey("beneficiaries", "capital", "agreement"),
};

// A key that begins "banking" is all that a query needs to get these, and to be dropped by the lock.
queryClient.setQueryDefaults(["banking"], {
  retry: (failures, failure) => failures < 1 && (failureStatus(failure) ?? 0) >= 500,
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
  // Once stale, figures that no screen shows are gone: the next visit reads them anew, and may ask who is there.
  gcTime: 30_000,
});
