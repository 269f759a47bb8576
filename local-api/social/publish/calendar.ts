/*
 * Answers one GET request with what surrounds a brand's posting in a time window: events that
 * begin in it, milestones worth a post, suggested posts and post counts per day. keyDatesOf works
 * out an event's start and milestones as plain numbers; the handler compares them with the window
 * and only then turns them into ISO times and calendar days. Days follow the timezone in the
 * query, while each event also carries its own. Nothing is stored here.
 */
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { eventsOfSeries } from "../../events/series.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { isCancelled, isDayUnknown, ticketTypes } from "../../tickets/inventory.ts";
import { isSoldOut, typesForEverybody } from "../../tickets/on-offer.ts";
import { fromApiTime, toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { waitingPosts } from "../assistant/suggestions.ts";
import { askedPosts, isWithin, momentOf, PUBLISHING } from "./posts.ts";

const MOST_EVENTS = 40;

/** What an organiser should write about, and when. */
function keyDatesOf(world: World, event: EventRow) {
  const types = ticketTypes(world).all(({ eventId, active }) => eventId === event.id && active);
  const named = { event_id: Number(event.id), event_name: event.displayName, time_zone: event.timezone };
  // No type sells before the event does.
  const starts = groupBy(types, ({ salesStart }) => [salesStart ?? "", event.salesStartDate ?? ""].toSorted()[1]!);
  // Types that start together share one milestone. The text sort above puts "" before any date, so
  // a missing start yields to the other one; if both are missing, the key is "" and no milestone
  // comes out.
  const onSale = [...starts].flatMap(([start, own]) => {
    const names = own.map(({ displayName }) => displayName);
    const shown = { ticket_type_names: names.slice(0, 2), ticket_type_count: names.length };
    return start ? [{ ...named, milestone: "on_sale", at: Number(momentAt(event, start)), ...shown }] : [];
  });
  const begins = Number(momentAt(event, event.startDate ?? ""));
  const offered = typesForEverybody(world, event);
  // The length check matters because every() is true for an empty list, which would call an event
  // with nothing on offer sold out.
  const hasSoldOut = offered.length > 0 && offered.every((type) => isSoldOut(world, type));
  // A sold-out event gets a milestone at the current moment. Otherwise the last chance falls three
  // days before the start: begins on the 20th, milestone on the 17th.
  const last = hasSoldOut
    ? { ...named, milestone: "sold_out", at: Number(world.now()) }
    : { ...named, milestone: "last_chance", at: begins - 3 * DAY, ends_at: toIso(begins) };
  return { hasSoldOut, begins, keyDates: [...onSale, last] };
}

export function addPublishingCalendar({ app, world }: Api): void {
  app.get(`/api/${PUBLISHING}/calendar`, (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const query = c.req.query();
    const { timezone = "UTC", window_start = "", window_end = "", event_id, series_id } = query;
    // The Swedish locale writes dates as YYYY-MM-DD. A timezone name that Intl doesn't know throws
    // a RangeError.
    const dayOf = (at: number) => new Date(at).toLocaleDateString("sv-SE", { timeZone: timezone });
    // The end is exclusive. A missing bound parses to NaN, every comparison with it is false, and
    // so nothing is shown.
    const isShown = (at: number) => at >= Date.parse(window_start) && at < Date.parse(window_end);

    const found = askedPosts(world, brand.id, query).filter(
      (post) => post.status !== "cancelled" && isWithin(momentOf(post), query),
    );
    const days = [...groupBy(found, (post) => dayOf(fromApiTime(momentOf(post)!)))].map(([date, own]) => ({
      date,
      total: own.length,
      counts: Object.fromEntries([...groupBy(own, ({ status }) => status)].map(([name, rows]) => [name, rows.length])),
    }));

    const ofSeries = series_id && eventsOfSeries(world, series_id);
    const asked = (ofSeries || world.events.all(({ ownerId }) => ownerId === brand.id)).filter(
      (event) => (!event_id || event.id === event_id) && event.startDate && !isCancelled(event) && !isDayUnknown(event),
    );
    // Key dates are worked out before the window is applied, since a milestone can fall inside it
    // while the event itself begins later.
    const dated = asked.map((event) => ({ event, ...keyDatesOf(world, event) }));
    const events = dated
      .filter(({ begins }) => isShown(begins))
      .map(({ event, begins, hasSoldOut }) => ({
        id: Number(event.id),
        name: event.displayName,
        date: dayOf(begins),
        starts_at: toIso(begins),
        time_zone: event.timezone,
        sold_out: hasSoldOut,
      }));
    const milestones = dated
      .flatMap(({ keyDates }) => keyDates)
      .filter(({ at }) => isShown(at))
      .map((keyDate) => ({ ...keyDate, date: dayOf(keyDate.at), at: toIso(keyDate.at) }));
    const suggested = waitingPosts(world, brand.id).flatMap(({ id, payload }) => {
      const { caption, scheduled_at } = payload;
      const at = fromApiTime(scheduled_at ?? "");
      if (!isShown(at) || (event_id && event_id !== String(payload.event_id))) return [];
      const event_name = world.events.find(payload.event_id)?.displayName;
      return { id: Number(id), date: dayOf(at), caption, event_name, scheduled_at };
    });
    // The list of events is cut at MOST_EVENTS and flagged, but their milestones are not cut.
    return c.json({
      data: {
        events: events.slice(0, MOST_EVENTS),
        events_truncated: events.length > MOST_EVENTS,
        milestones,
        suggested_posts: suggested,
        days,
        window_start,
        window_end,
        timezone,
      },
    });
  });
}
