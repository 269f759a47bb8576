/*
 * Defines how auctions and bids are read from the server, and converts an auction to form values
 * and back. Amounts are in major units in the records and in minor units in the form, so
 * `auctionValuesOf` and `toAuctionInput` must stay each other's inverse. Times are compared as
 * wall clock text in the auction's own zone, which is how both the status and the form's checks
 * work.
 */
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { field, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { readDate } from "@/kernel/format/dates";
import { asClock } from "@/kernel/format/wall-clock";
import { formatZonedDateTime } from "@/kernel/format/zoned-time";

/** Amounts are in major units. The start and the end are what clocks show in its time zone. */
export const EventAuction = record({
  id,
  name: text,
  urlName: text,
  description: text,
  numItems: numberOr(1),
  minimumBid: optional(number),
  bidIncrement: optional(number),
  reserve: number,
  startDate: moment,
  endDate: moment,
  timezone: field((value) => (typeof value === "string" && value) || "UTC"),
  enabled: flag,
  hideOnEventPage: flag,
  ticketTypeIds: list(text),
  ticketTypes: list(record({ id: text, name: text })),
  bidCount: number,
  highestBid: optional(number),
  completedAt: moment,
  publicUrl: text,
  updatedAt: optional(text),
});
export type EventAuction = Infer<typeof EventAuction>;

export const AuctionBid = record({
  id,
  customer: optional(record({ id: text, name: text, email: text })),
  company: text,
  amount: number,
  status: textOr("placed"),
});
export type AuctionBid = Infer<typeof AuctionBid>;

/** "2027-05-01T18:30:00" on the clocks of the zone, also of a time that came with an offset of its own. */
export function wallClockOf(date: string, zone: string): string {
  // Only a trailing Z or a four-digit offset marks an absolute time; the "-01" that ends a bare
  // date doesn't match. "2027-05-01T11:00:00Z" becomes 20:00 in Asia/Tokyo, while "2027-05-01
  // 18:00:00" is already on the zone's clocks and keeps its hour.
  const absolute = /(Z|[+-]\d\d:?\d\d)$/.test(date) && readDate(date);
  // The separator has to be the same everywhere, because callers compare these strings and a space
  // sorts before "T".
  return (absolute ? formatZonedDateTime(zone, absolute) : date).replace(" ", "T");
}

/**
 * The order matters: completion outranks being disabled, and both outrank the dates. The start is
 * inclusive and the end exclusive, so an auction is "ended" at the very minute it ends. Without an
 * end date it stays live until someone completes it.
 */
export function statusOf(auction: EventAuction, now = new Date()) {
  const { completedAt, enabled, startDate, endDate, timezone } = auction;
  if (completedAt) return "completed";
  if (!enabled) return "disabled";
  const clock = wallClockOf(now.toISOString(), timezone);
  if (clock < wallClockOf(startDate, timezone)) return "scheduled";
  return endDate && clock >= wallClockOf(endDate, timezone) ? "ended" : "live";
}

/** The form's values, with amounts in minor units. */
export const auctionValuesOf = (auction: EventAuction | undefined, currency: string, timezone: string) => ({
  name: auction?.name ?? "",
  urlName: auction?.urlName ?? "",
  description: auction?.description ?? "",
  numItems: (auction?.numItems ?? 1) as number | null,
  minimumBid: decimalToMinor(auction?.minimumBid, currency),
  bidIncrement: decimalToMinor(auction ? auction.bidIncrement : 1, currency),
  reserve: decimalToMinor(auction?.reserve || null, currency),
  startDate: auction ? wallClockOf(auction.startDate, auction.timezone) : "",
  endDate: auction ? wallClockOf(auction.endDate, auction.timezone) : "",
  timezone: auction?.timezone ?? timezone,
  enabled: auction?.enabled ?? true,
  hideOnEventPage: auction?.hideOnEventPage ?? false,
  /** By item; those beyond `numItems` don't count. */
  ticketTypeIds: auction?.ticketTypeIds ?? [],
  updatedAt: auction?.updatedAt ?? undefined,
});
/**
 * `numItems` may be null here, as a number field can be emptied.
 */
export type AuctionFormValues = ReturnType<typeof auctionValuesOf>;

/** The keys of the messages below `form.errors`, for what a field alone doesn't check. */
export function auctionProblems(values: AuctionFormValues, currency: string): Record<string, string> {
  // Spreading `false` adds nothing, so an empty object means no problems. The address needs a
  // letter or digit of any script: "-a-" passes, "--" doesn't. In GBP a minimum bid of 50 is below
  // the 100 of one pound, but an empty one is allowed. An end equal to the start is wrong too.
  const { urlName, minimumBid, startDate, endDate } = values;
  return {
    ...(!/[\p{L}\d]/u.test(urlName) && { urlName: "slugEmpty" }),
    ...(minimumBid !== null && minimumBid < decimalToMinor(1, currency)! && { minimumBid: "minimumBid" }),
    ...(startDate && endDate && endDate <= startDate && { endDate: "endBeforeStart" }),
  };
}

/**
 * The spread comes first so that the converted fields replace the form's own; the others, such as
 * `updatedAt`, go out as they are.
 */
export function toAuctionInput(values: AuctionFormValues, currency: string) {
  // An emptied amount is sent as 0, which undoes the null that the form shows for a reserve of 0.
  // 1250 in GBP becomes 12.5.
  const major = (minor: number | null) => Number(minorToDecimal(minor ?? 0, currency));
  return {
    ...values,
    name: values.name.trim(),
    urlName: values.urlName.trim(),
    description: values.description.trim(),
    minimumBid: major(values.minimumBid),
    bidIncrement: major(values.bidIncrement),
    reserve: major(values.reserve),
    startDate: asClock(values.startDate),
    endDate: asClock(values.endDate),
    enabled: Number(values.enabled),
    hideOnEventPage: Number(values.hideOnEventPage),
    ticketTypeIds: values.ticketTypeIds.slice(0, values.numItems ?? 0).map(Number),
  };
}
