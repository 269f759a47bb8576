import type { SiteCollectionItem, SiteEvent } from "../sites/site-records";
import { readBlockField } from "./block-fields";
import { collectionTypeOf } from "./collection-types";
import { dayAt, dayIn, formatDay, formatHour, formatPrice, timeIn, toDate, zoneToShow } from "./wording";

export interface EventCard {
  key: string;
  title: string;
  image: string;
  meta: string;
  price: string;
  /** Below `editor`. */
  availabilityKey?: string;
  startsAt: string;
  /** On which it starts where it takes place; empty while that isn't known. */
  day: string;
  /** As it is written there; empty where only the day is known. */
  hour: string;
  /** Where its tickets are: an event of the platform, or an address elsewhere. */
  eventId?: string;
  href?: string;
}

const AVAILABILITY: Partial<Record<SiteEvent["event"]["availability"], string>> = {
  sold_out: "canvas.events.soldOut",
  past: "canvas.events.past",
  not_on_sale: "canvas.events.notOnSale",
};

const joined = (parts: string[], mark: string) => parts.filter((part) => part.trim()).join(mark);

/** When a card's event starts, and the hour of it alone. */
function startOf(text: string, locale: string, zone: string) {
  const [date, hour] = [toDate(text), formatHour(text, locale, zone)];
  return { hour, when: joined([date ? formatDay(date, locale, zone, "numeric") : "", hour], ", ") };
}

type T = (key: string, values?: Record<string, string>) => string;

/** A listed event as a card; nothing for one without a title. */
export function toEventCard(listed: SiteEvent, locale: string, t: T): EventCard | undefined {
  const { event } = listed;
  const title = listed.title || event.name.trim();
  if (!title) return undefined;
  const start = toDate(event.startsAt);
  const zone = zoneToShow(event.startsAt, event.timezone);
  const { hour, when } = startOf(event.startsAt, locale, zone);
  const place = joined([event.venueName, event.city], ", ");
  const isPriced = event.availability === "on_sale" && event.priceFrom !== null;
  return {
    key: `${listed.source}:${listed.shopProductId}`,
    title,
    image: listed.imageUrl || event.imageUrl,
    meta: listed.subtitle || listed.date || joined([when, place], " · "),
    price: isPriced
      ? t("canvas.events.priceFrom", { price: formatPrice(event.priceFrom!, event.currency, locale) })
      : "",
    availabilityKey: AVAILABILITY[event.availability],
    startsAt: event.startsAt,
    day: start ? dayAt(start, zone) : "",
    hour,
    eventId: listed.shopProductId,
  };
}

/** An event that is sold elsewhere. */
export function toExternalCard(item: SiteCollectionItem, locale: string): EventCard {
  const { fields } = collectionTypeOf("external_events");
  const read = (key: string) =>
    readBlockField(item.fields, fields.find((field) => field.key === key) ?? { key }).trim();
  const startsAt = read("starts_at");
  const day = dayIn(startsAt);
  // A day that was picked without an hour is stored as its midnight.
  const { hour, when } = startOf(timeIn(startsAt) === "00:00" ? day : startsAt, locale, "UTC");
  return {
    key: `external:${item.id}`,
    title: item.title,
    image: read("cover"),
    meta: joined([when, joined([read("venue"), read("city")], ", ")], " · "),
    price: read("price"),
    startsAt,
    day,
    hour,
    href: read("external_url"),
  };
}
