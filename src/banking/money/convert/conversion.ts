/*
 * Reads conversions from the bank and sends the requests that book or cancel one. Money is held in
 * minor units and becomes decimal text in the request bodies. `problemOf` and `conversionIdentity`
 * use the same `wireAmountOf`, so a draft without a problem has an amount to send.
 * `bookConversion` does not check the draft, so `problemOf` must have found nothing before it is
 * called.
 */
import { apiClient } from "@/kernel/api/api-client";
import { required } from "@/kernel/api/fallback-fields";
import { flag, id, moment, number, oneOf, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { money, moneyList, toWireAmount, type Money } from "../amounts";
import { vaultMoneyKeys } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingPath, bankingQuery } from "../../requests/banking-reads";
import type { FxQuote, FxQuoteRequest } from "../exchange";
import type { BankingAttempt } from "../../useBankingWrite";

export const FxConversion = record({
  conversionId: id,
  sell: money,
  buy: money,
  rate: optional(number),
  status: oneOf("UNKNOWN", "AWAITING_FUNDS", "SCHEDULED", "SETTLED", "CANCELLED", "FAILED"),
  settlesOn: moment,
  createdAt: moment,
  createdBy: record({ name: text }),
  reason: text,
  canCancel: optional(flag),
});
export type FxConversion = Infer<typeof FxConversion>;

/**
 * Both the polling of the list and its cancel button, where the bank gives no `canCancel`, rest on
 * this.
 */
export const isUnderWay = ({ status }: FxConversion): boolean => ["AWAITING_FUNDS", "SCHEDULED"].includes(status);

export const conversionsQuery = (brandId: string) =>
  bankingPagedQuery({ key: vaultMoneyKeys.conversionList(brandId), path: "fx/conversions", of: FxConversion });

/**
 * Encoded so that an id stays one segment of the path: "a/b" becomes "a%2Fb".
 */
const pathOf = (conversionId: string, step: string) => `fx/conversions/${encodeURIComponent(conversionId)}/${step}`;

/**
 * With a `gcTime` of 0 the quote leaves the cache once no component uses it, so a reopened dialog
 * asks for the cost again.
 */
export const cancellationQuoteQuery = (brandId: string, conversionId: string) => ({
  ...bankingQuery({
    key: vaultMoneyKeys.fxQuote(brandId, "cancellation", conversionId),
    path: pathOf(conversionId, "cancellation-quote"),
    of: record({ cost: required(moneyList), conversion: optional(FxConversion) }),
  }),
  gcTime: 0,
});

/** The bank refuses where cancelling no longer has the `cost` that the user agreed to. */
export function cancelConversion(brandId: string, conversionId: string, cost: Money[], attempt: BankingAttempt) {
  // The cost goes back as decimal text, so 1999 in GBP is sent as "19.99".
  const body = {
    accepted_cost: cost.map(({ amount, currency }) => ({ amount: minorToDecimal(amount, currency), currency })),
    request_id: attempt.requestId,
  };
  return apiClient.post(bankingPath(brandId, pathOf(conversionId, "cancel")), body, attempt);
}

export interface ConversionDraft extends FxQuoteRequest {
  /** The quote that the user has agreed to. */
  agreed: FxQuote | null;
  /**
   * Empty when no event is chosen, and then left out of the request.
   */
  eventId: string;
  reason: string;
}

/**
 * The typed amount is measured in the currency of its own side: "100.5" will do for selling GBP,
 * but is null for buying JPY.
 */
const wireAmountOf = ({ amount, side, sellCurrency, buyCurrency }: FxQuoteRequest) =>
  toWireAmount(amount, side === "sell" ? sellCurrency : buyCurrency);

/** Why there is no rate to ask for. */
export function problemOf(draft: FxQuoteRequest) {
  // Comes before the comparison, since two empty currencies would otherwise count as the same one.
  if (!draft.sellCurrency || !draft.buyCurrency) return "chooseCurrencies";
  if (draft.sellCurrency === draft.buyCurrency) return "sameCurrency";
  if (!draft.amount.trim()) return "enterAmount";
  // The convert dialog finds the field to mark by the ending "Amount", and the texts are looked up
  // by these names, so renaming one affects both.
  return wireAmountOf(draft) ? undefined : "invalidAmount";
}

/** What makes two tries the same conversion, whichever quote they bring. */
export const conversionIdentity = (draft: ConversionDraft) => ({
  sell_currency: draft.sellCurrency,
  buy_currency: draft.buyCurrency,
  [`${draft.side}_amount`]: wireAmountOf(draft),
});

export async function bookConversion(brandId: string, draft: ConversionDraft, attempt: BankingAttempt) {
  // Empty text becomes undefined, which JSON leaves out. The event and the reason are outside the
  // identity, so changing them does not make another conversion.
  const body = {
    ...conversionIdentity(draft),
    quote_id: draft.agreed?.quoteId || undefined,
    event_id: draft.eventId || undefined,
    reason: draft.reason.trim() || undefined,
    request_id: attempt.requestId,
  };
  const answer = await apiClient.post(bankingPath(brandId, "fx/conversions"), body, attempt);
  return readAnswer(FxConversion, answer);
}
