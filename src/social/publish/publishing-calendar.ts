/*
 * Reads a brand's publishing calendar and prepares what a day shows. The server sends flat lists
 * of events, key dates, suggested posts and daily counts, each entry with its own date. markersOf
 * picks one day's entries from the first three lists, markSummary shrinks them to what fits a
 * cell, and milestoneDetail writes out a single key date; countPosts works on the daily counts
 * alone.
 */
import type { TFunction } from "i18next";
import { listOrNone, onlyTrue } from "@/kernel/api/fallback-fields";
import { dictionary, flag, number, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Format } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import { publishingPath } from "./social-post";

/**
 * The zone may arrive as time_zone or as timezone; either way it is read as timeZone, and as an
 * empty text if both are missing.
 */
const OTHER_NAMES = { otherNames: { timeZone: "timezone" } } as const;

const EventMarker = record({ date: text, name: text, startsAt: text, timeZone: text, soldOut: flag }, OTHER_NAMES);
type EventMarker = Infer<typeof EventMarker>;

const CalendarMilestone = record(
  {
    date: text,
    /** "on_sale" or "last_chance"; anything else says that the event is sold out. */
    milestone: text,
    eventName: text,
    at: text,
    timeZone: text,
    ticketTypeNames: listOrNone(text),
    ticketTypeCount: number,
    endsAt: text,
  },
  OTHER_NAMES,
);
type CalendarMilestone = Infer<typeof CalendarMilestone>;

/** A draft of the assistant that waits for approval. */
const SuggestedPost = record({ id: text, date: text, caption: text, eventName: text, scheduledAt: text });
type SuggestedPost = Infer<typeof SuggestedPost>;

const CalendarDay = record({ date: text, total: number, counts: dictionary(number) });

/** How many posts a day has, how many of them went out, how many failed to, and how many are still to. */
export function countPosts(day: Infer<typeof CalendarDay> | undefined) {
  // A day without an entry, or a status without a count, counts as 0, so callers may pass
  // undefined for an empty day.
  const { published = 0, failed = 0, draft = 0 } = day?.counts ?? {};
  const total = day?.total ?? 0;
  // Planned is what remains, so any status not named here counts as planned, approval included. Of
  // 3 posts with 1 published and 1 failed, 1 is planned; if the third is a draft, none is.
  return { total, published, failed, planned: total - published - failed - draft };
}

export const PublishingCalendar = record({
  events: listOrNone(EventMarker),
  milestones: listOrNone(CalendarMilestone),
  suggestedPosts: listOrNone(SuggestedPost),
  eventsTruncated: onlyTrue,
  days: listOrNone(CalendarDay),
  windowStart: text,
  windowEnd: text,
  timezone: text,
});
export type PublishingCalendar = Infer<typeof PublishingCalendar>;

/**
 * The names are the server's own, as they go into the query unchanged.
 */
export interface CalendarRequest {
  window_start: string;
  window_end: string;
  timezone: string;
  account_id?: string;
  event_id?: string;
  series_id?: string;
}

export const publishingCalendarQuery = (brandId: string, params: CalendarRequest) =>
  recordQuery({ path: `${publishingPath(brandId)}/calendar`, of: PublishingCalendar, params: { ...params } });

interface CalendarDayMarkers {
  events: EventMarker[];
  milestones: CalendarMilestone[];
  suggestedPosts: SuggestedPost[];
}

export function markersOf(
  calendar: Pick<PublishingCalendar, keyof CalendarDayMarkers>,
  day: string,
): CalendarDayMarkers {
  // Dates are compared as text, so the day has to be written just as the server writes it, such as
  // "2027-05-01".
  const isThen = ({ date }: { date: string }) => date === day;
  return {
    events: calendar.events.filter(isThen),
    milestones: calendar.milestones.filter(isThen),
    suggestedPosts: calendar.suggestedPosts.filter(isThen),
  };
}

/** What stands in a day's cell: the first event and how many more there are, and one mark for each kind of key date. */
export const markSummary = ({ events, milestones, suggestedPosts }: CalendarDayMarkers) => ({
  event: events[0],
  moreEvents: Math.max(0, events.length - 1),
  milestones: [...new Set(milestones.map(({ milestone }) => milestone))],
  hasDrafts: suggestedPosts.length > 0,
});

/** A key date's own line. */
export function milestoneDetail(milestone: CalendarMilestone, t: TFunction<"socialPublish">, format: Format): string {
  const { at, endsAt, ticketTypeNames, ticketTypeCount } = milestone;
  // A missing zone is read as an empty text and not as undefined, so ?? wouldn't catch it.
  const timeZone = milestone.timeZone || "UTC";
  if (milestone.milestone === "last_chance")
    return t("calendar.markers.lastChanceUntil", { until: format.moment(endsAt, { timeZone }) });
  // Has to come after the check for "last_chance": whatever is neither that nor "on_sale" is told
  // as sold out.
  if (milestone.milestone !== "on_sale") return t("calendar.markers.soldOutDetail");
  const time = format.moment(at, { timeZone });
  const types = ticketTypeNames.join(comma());
  // The server may name fewer ticket types than it counts: 5 counted and 2 named leaves "3 more",
  // 2 and 2 leaves none.
  const more = ticketTypeCount - ticketTypeNames.length;
  // With no names there is nothing to add "more" to, so the line gives the time alone, whatever
  // the count says.
  if (!types) return t("calendar.markers.onSaleAt", { time });
  return more > 0
    ? t("calendar.markers.onSaleTypesMore", { types, time, count: more })
    : t("calendar.markers.onSaleTypes", { types, time });
}
