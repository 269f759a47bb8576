/*
 * Reads whom an event owes, together with suggested payees, and builds the addresses of the pages
 * where that money is handled. Both kinds of row share one set of fields and arrive in a single
 * answer. The hook keeps that answer fresh by polling while a payment is under way.
 */
import { useQuery } from "@tanstack/react-query";
import { flag, id, list, moment, record, text, version, type Infer } from "@/kernel/api/record";
import { freshFor } from "@/kernel/cache/freshness";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { money } from "./money/amounts";
import { bankRecord } from "./money/bank-record";
import { bankingKeys } from "./banking-keys";
import { bankingQuery } from "./requests/banking-reads";

/**
 * Spread into both records below, so a field added here is expected of payees and suggestions
 * alike. Each record names "amount" as the other name of `money`.
 */
const Owed = {
  name: text,
  role: text,
  source: text,
  beneficiaryId: text,
  recipient: record({ name: text, bankHint: text }),
  money,
};

/** Someone whom an event owes. */
export const EventPayee = bankRecord(
  {
    ...Owed,
    payeeId: id,
    note: text,
    status: text,
    version,
    updatedAt: moment,
    updatedBy: record({ name: text }),
  },
  { otherNames: { payeeId: "id", money: "amount" } },
);
export type EventPayee = Infer<typeof EventPayee>;

/**
 * Unlike a payee, a suggestion carries no status or version, and it has its own id field.
 */
const PayeeSuggestion = bankRecord(
  { ...Owed, suggestionId: id, note: text, needsFinalAmount: flag },
  { otherNames: { suggestionId: "id", money: "amount" } },
);
export type PayeeSuggestion = Infer<typeof PayeeSuggestion>;

const Payees = record({ items: list(EventPayee), suggestions: list(PayeeSuggestion) });

/**
 * Encoding keeps the id a single path segment: "a/b" becomes "a%2Fb".
 */
export const payeesPath = (eventId: string): string => `events/${encodeURIComponent(eventId)}/payees`;

export const eventMoneyAddress = (brandId: string, eventId: string): string =>
  `/brand/${brandId}/banking/events/${encodeURIComponent(eventId)}`;

/** Where the bank pays one thing that an event owes. */
export const payOwedAddress = (brandId: string, eventId: string, key: string): string =>
  `${eventMoneyAddress(brandId, eventId)}?${new URLSearchParams({ owed: key })}`;

/** Where a payment that hasn't left can be cancelled. */
export const paymentBatchesAddress = (brandId: string): string => `/brand/${brandId}/banking/payment-batches`;

export const eventPayeesQuery = (brandId: string, eventId: string) =>
  bankingQuery({ key: bankingKeys.eventPayees(brandId, eventId), path: payeesPath(eventId), of: Payees });

export const useEventPayees = (brandId: string, eventId: string) =>
  useQuery({
    ...eventPayeesQuery(brandId, eventId),
    enabled: !!brandId && !!eventId,
    staleTime: freshFor(15_000),
    refetchOnWindowFocus: true,
    // looksAgainAfter decides first, and only a falsy answer from it reaches the status test. One
    // payee "in_payment" is enough to ask again every 10 seconds; with none, or before data has
    // come, the result is false and polling stops.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (!!query.state.data?.items.some(({ status }) => status === "in_payment") && 10_000),
  });
