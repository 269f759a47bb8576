import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { toFiniteNumber, toNumberOr, toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { field, id, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { UnreadableAnswer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { parseCurrencyExponent } from "@/kernel/format/currencies";

const count = field((value) => Math.max(0, toNumberOr(value)));

const eventId = field((value) => {
  const whole = toPositiveSafeInteger(value);
  if (!whole) throw new UnreadableAnswer("The event has no id.");
  return whole;
});

/** An event as the brand's social media sees it. Its times are real moments. */
export const SocialEvent = record({
  eventId,
  name: text,
  startsAt: optional(text),
  endsAt: optional(text),
  timezone: optional(text),
  state: oneOf("upcoming", "today", "ended"),
});

export const SocialEventEntry = record({
  ...SocialEvent.fields,
  posts: record({ scheduled: count, published: count, awaitingApproval: count, paused: count }),
  /** The assistant's suggestions that wait for somebody. */
  assistantPending: count,
  /** Null where it isn't known. */
  openQuestions: field((value) => {
    const open = toFiniteNumber(value);
    return open === null ? null : Math.max(0, open);
  }),
  presaleSignups: count,
  socialTickets: count,
  /** In minor units. */
  socialRevenue: count,
  currency: optional(text),
  currencyExponent: field(parseCurrencyExponent),
  nextMilestone: optional(record({ key: id, dueAt: optional(text) })),
  activeUpdate: optional(record({ id: number })),
});
export type SocialEventEntry = Infer<typeof SocialEventEntry>;

/** What social media does for each of a brand's events, those to come first. */
export const eventsOverview = (brandId: string) =>
  pagedQuery({ path: `brand/${brandId}/social/events-overview`, of: SocialEventEntry, paging: "cursor", at: "events" });

const Features = record({ eventUpdates: trueUnlessDenied });

/** Whether the brand can tell fans that something about an event has changed. */
export const hasEventUpdates = (meta: Record<string, unknown> = {}): boolean =>
  parse(Features, meta.features).eventUpdates;

export const eventReportAddress = (brandId: string, id: number | string) =>
  `/brand/${brandId}/social/event-report?event_id=${id}`;

/** The event that a report's address names. */
export function eventIdIn(address: URLSearchParams): number | null {
  const named = address.get("event_id") ?? "";
  return /^\d+$/.test(named) ? toPositiveSafeInteger(named) : null;
}
