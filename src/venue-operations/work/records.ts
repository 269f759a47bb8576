import { anyRecord, textOr } from "@/kernel/api/fallback-fields";
import {
  amount,
  dictionary,
  flag,
  id,
  list,
  moment,
  number,
  optional,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";

// Days are "2027-03-01". Money is in minor units, beside its currency.

/** A room, stage or area that the brand books. */
export const VenueSpace = record({
  id,
  name: text,
  /** In the brand's own words: room, stage, hall. */
  kind: text,
  /** 0 where nobody has said it. */
  capacity: number,
  /** In the calendar, as "#2f6f5e". */
  colour: text,
  version: number,
});
export type VenueSpace = Infer<typeof VenueSpace>;

export const HOLD_STATUSES = ["hold", "challenged", "confirmed", "released", "expired"] as const;

export const VenueHold = record({
  id,
  spaceId: id,
  spaceName: text,
  /** 1 for the first hold on its dates, 2 and 3 for those behind it. */
  rank: number,
  status: textOr("hold"),
  holdFor: text,
  startsOn: text,
  endsOn: text,
  /** "19:30" */
  startTime: text,
  endTime: text,
  contactName: text,
  contactEmail: text,
  /** At the end of this day at the space the hold lapses. */
  expiresOn: text,
  /** When a challenged hold must have confirmed or released. */
  respondBy: moment,
  /** Who is next in line if it lets the date go. */
  challengerName: text,
  eventId: optional(id),
  eventName: text,
  version: number,
});
export type VenueHold = Infer<typeof VenueHold>;

/** A hold of one day may name no end. */
export const lastDayOf = ({ startsOn, endsOn }: Pick<VenueHold, "startsOn" | "endsOn">): string => endsOn || startsOn;

/** What an offer, a template and an earlier offer have in common. */
const dealTerms = {
  currency: text,
  /** "flat", "versus", "plus", "percentage" or "other". */
  dealKind: text,
  /** The deal's name in the brand's words. */
  dealType: text,
  guaranteeCents: optional(amount),
  backendPercent: optional(number),
  /** Which ticket sales the percentage is taken of: "gross" or "net". */
  backendBasis: text,
  expensesCents: optional(amount),
  productionBudgetCents: optional(amount),
  buyoutCents: optional(amount),
  ticketPriceCents: optional(amount),
  ticketPriceNotes: text,
  bonuses: text,
  hospitality: text,
  clausesText: text,
  cancellationTerms: text,
  radiusClause: text,
  capacity: optional(number),
  depositPercent: optional(number),
  depositCents: optional(amount),
  depositDueOn: text,
  balanceDueOn: text,
  setLengthMinutes: optional(number),
  agencyFeePercent: optional(number),
  agencyFeeCents: optional(amount),
};

export const VenueOffer = record({
  id,
  status: text,
  performerName: text,
  eventId: optional(id),
  eventName: text,
  spaceId: optional(id),
  spaceName: text,
  /** What it was made from. */
  holdId: optional(id),
  showDate: text,
  showEndDate: text,
  ...dealTerms,
  agentName: text,
  agentEmail: text,
  expiresOn: text,
  notes: text,
  version: number,
});
export type VenueOffer = Infer<typeof VenueOffer>;

export const OfferTemplate = record({ id, name: text, isStarter: flag, ...dealTerms, version: number });
export type OfferTemplate = Infer<typeof OfferTemplate>;

/** What the server tells by a code and its figures, for the page to put into words. */
const Explanation = record({ code: text, params: anyRecord });

/** One reason behind a suggested fee. */
export const FeeReason = Explanation;
export type FeeReason = Infer<typeof FeeReason>;

export const SettlementLine = record({
  id,
  kind: text,
  label: text,
  amountCents: amount,
  currency: text,
  source: text,
  createdAt: moment,
  note: text,
  calculation: optional(Explanation),
  /** The wrong line that this one takes off. */
  reversesLineId: optional(id),
});
export type SettlementLine = Infer<typeof SettlementLine>;

export const VenueSettlement = record({
  id,
  eventId: optional(id),
  eventName: text,
  eventDate: text,
  eventStartsAt: moment,
  versionNo: number,
  performerName: text,
  offer: optional(record({ dealSummary: text })),
  lines: list(SettlementLine),
  /** By currency. */
  totals: dictionary(record({ resultCents: amount })),
  createdAt: moment,
  version: number,
});
export type VenueSettlement = Infer<typeof VenueSettlement>;

export const VenueEvent = record({ id, name: text, startsOn: text, endsOn: text });
export type VenueEvent = Infer<typeof VenueEvent>;

/** What is on in a period. */
export const VenueCalendar = record({
  events: list(VenueEvent),
  holds: list(VenueHold),
  offers: list(VenueOffer),
});
export type VenueCalendar = Infer<typeof VenueCalendar>;
