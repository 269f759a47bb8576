import { id, moment, record, text, type Infer } from "@/kernel/api/record";
import { money } from "../money/amounts";
import { bankingKeys } from "../banking-keys";
import { bankingPagedQuery } from "../requests/banking-lists";

/** One of the brand's events, as a record of its money. */
export const BankingEvent = record({
  eventId: id,
  name: text,
  currency: text,
  startAt: moment,
  endAt: moment,
  timezone: text,
  /** "ended", "cancelled", or an earlier stage. */
  lifecycle: text,
  /** Where its ticket money goes: "vault" is the brand's own account. */
  collection: text,
  payout: record({ state: text, expectedFrom: moment, expectedTo: moment, paidAt: moment, advance: money }),
});
export type BankingEvent = Infer<typeof BankingEvent>;

/** Takes a search and the filter `filter`: "all", "upcoming", "ended", "payout_due" or "on_hold". */
export const bankingEventsQuery = (brandId: string) =>
  bankingPagedQuery({
    key: bankingKeys.eventsList(brandId),
    path: "events",
    of: BankingEvent,
    toParams: ({ search, filter }) => ({ filter: filter || "all", search: search?.trim() }),
  });
