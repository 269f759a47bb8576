/*
 * Defines what a global account is on this side of the API, and holds the calls and the wording
 * that the account screens share. Answers are read through the record, so screens work with its
 * typed fields, and the labels are derived from those fields, not stored. Reads are paged queries
 * with keys per brand, while changes are posts that carry the attempt handed over by the banking
 * write. The letter goes its own way, through an SCA retry and into a saved file.
 */
import { apiClient } from "@/kernel/api/api-client";
import { field, id, list, moment, record, text, type Infer } from "@/kernel/api/record";
import { isObject } from "@/kernel/api/loose-values";
import type { PagedQuery } from "@/kernel/cache/queries";
import { saveDownload } from "@/kernel/downloads/save-file";
import { getFormat } from "@/kernel/format/useFormat";
import { countryName, findCountry } from "@/kernel/places/countries";
import { comma } from "@/kit/values/sentences";
import { bankingKeys } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingPath } from "../../requests/banking-reads";
import { withScaRetry } from "../../sca";
import type { BankingAttempt } from "../../useBankingWrite";
import { Movement } from "../movement";

/**
 * The revenue source is reduced to a yes or no. An object counts as yes unless its enabled is
 * exactly false, so one without that field is a yes, and anything that isn't an object is a no.
 */
const GlobalAccount = record({
  id,
  nickName: text,
  status: text,
  countryCode: text,
  accountName: text,
  accountNumber: text,
  iban: text,
  swiftCode: text,
  institution: record({ name: text }),
  supportedFeatures: list(
    record({ currency: text, transferMethod: text, routingCodes: list(record({ type: text, value: text })) }),
  ),
  /** What it was opened for. */
  requiredFeatures: list(record({ currency: text, transferMethod: text })),
  depositConversionCurrency: text,
  /** Whether capital revenue is paid into it. */
  capitalRevenueSource: field((source) => isObject(source) && source.enabled !== false),
  createdAt: moment,
});
export type GlobalAccount = Infer<typeof GlobalAccount>;

/**
 * Reads the locale at each call through getFormat, not through a hook, so it also works in plain
 * functions such as accountTitle. A code that isn't found is shown as it is.
 */
export function countryLabel(code: string): string {
  const country = findCountry(code);
  return country ? countryName(country, getFormat().locale) : code;
}

/** A new account may not say yet what it supports. */
export const featuresOf = ({ supportedFeatures, requiredFeatures }: GlobalAccount) =>
  supportedFeatures.length ? supportedFeatures : requiredFeatures;

/**
 * A currency received both locally and by SWIFT is two features but is named once. The order is
 * that of the features.
 */
export const currenciesOf = (account: GlobalAccount): string =>
  [...new Set(featuresOf(account).map(({ currency }) => currency))].join(comma());

/**
 * A nickname made of spaces counts as none. A Danish account without one, receiving DKK and EUR,
 * is titled with the country's name, a dot and both currencies.
 */
export const accountTitle = (account: GlobalAccount): string =>
  account.nickName.trim() || `${countryLabel(account.countryCode)} · ${currenciesOf(account)}`;

const pathOf = (accountId: string, step: string) => `global-accounts/${accountId}/${step}`;

/**
 * The flag is part of the key, so the full list and the narrowed one are cached apart although
 * they hold the same kind of record.
 */
export function globalAccountsQuery(brandId: string, { capitalRevenueOnly = false } = {}): PagedQuery<GlobalAccount> {
  const listed = bankingPagedQuery({
    key: bankingKeys.globalAccounts(brandId, "list", { capitalRevenueOnly }),
    path: capitalRevenueOnly ? "capital-revenue-accounts" : "global-accounts",
    of: GlobalAccount,
    paging: "pageAfter",
  });
  // Everything but fetchPage stays as bankingPagedQuery made it. The arguments are passed on
  // untouched, and an empty or absent cursor ends the list.
  return {
    ...listed,
    async fetchPage(...asked) {
      const page = await listed.fetchPage(...asked);
      // Here the cursor alone says whether the list goes on.
      return { ...page, hasMore: !!page.nextCursor };
    },
  };
}

/**
 * Rows are read as the same Movement that the activity list shows, so amounts can be displayed by
 * the same component.
 */
export const accountTransactionsQuery = (brandId: string, accountId: string) =>
  bankingPagedQuery({
    key: bankingKeys.globalAccounts(brandId, "transactions", accountId),
    path: pathOf(accountId, "transactions"),
    of: Movement,
    paging: "pageAfter",
  });

/**
 * The form's own shape, in which an empty string means that nothing was chosen.
 */
export interface AccountDraft {
  countryCode: string;
  currency: string;
  transferMethod: string;
  nickName: string;
  depositConversionCurrency: string;
}

/**
 * Currency and method go out twice, on their own and as the one required feature. For EUR by LOCAL
 * that is currency EUR, payment_methods with LOCAL, and a feature with both. A blank name or no
 * conversion becomes undefined, which JSON leaves out, so the server isn't sent an empty string.
 */
const toCreateRequest = ({ currency, transferMethod, ...draft }: AccountDraft) => ({
  country_code: draft.countryCode,
  currency,
  payment_methods: [transferMethod],
  nick_name: draft.nickName.trim() || undefined,
  deposit_conversion_currency: draft.depositConversionCurrency || undefined,
  required_features: [{ currency, transfer_method: transferMethod }],
});

export const createGlobalAccount = (brandId: string, draft: AccountDraft, attempt: BankingAttempt) =>
  apiClient.post(bankingPath(brandId, "global-accounts"), toCreateRequest(draft), attempt);

export const renameGlobalAccount = (brandId: string, accountId: string, name: string, attempt: BankingAttempt) =>
  apiClient.post(bankingPath(brandId, pathOf(accountId, "update")), { nick_name: name }, attempt);

export const closeGlobalAccount = (brandId: string, accountId: string, attempt: BankingAttempt) =>
  apiClient.post(bankingPath(brandId, pathOf(accountId, "close")), undefined, attempt);

/**
 * Sends the state that is wanted, not a request to flip it, so repeating the same call asks for
 * the same result.
 */
export function configureCapitalRevenueAccount(
  brandId: string,
  accountId: string,
  { enabled, capitalRevenueOnly }: { enabled: boolean; capitalRevenueOnly: boolean },
  attempt: BankingAttempt,
) {
  // In the narrowed list the account is addressed under the collection that it was listed from;
  // otherwise it is a step of the global account.
  const path = capitalRevenueOnly ? `capital-revenue-accounts/${accountId}` : pathOf(accountId, "capital-revenue");
  return apiClient.post(bankingPath(brandId, path), { enabled }, attempt);
}

export async function downloadStatementLetter(brandId: string, accountId: string): Promise<void> {
  const path = bankingPath(brandId, pathOf(accountId, "statement"));
  // The request is a function because withScaRetry supplies the headers, and a second try needs a
  // new request. The blob response type keeps the document's bytes from being parsed as text or
  // JSON.
  const answer = await withScaRetry(
    (headers) => apiClient.post<Blob>(path, { account_statement_type: "GENERAL" }, { headers, responseType: "blob" }),
    { brandId, allowExistingToken: true },
  );
  // Reached just when the request succeeds. A failure rejects the promise instead, and the write
  // that started the download reports it.
  saveDownload(answer, "account-letter.pdf");
}
