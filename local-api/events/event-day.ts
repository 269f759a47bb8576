// What a postponement changes about an event's dates: it keeps its old ones until a new day is known.
import { HOUR } from "../clock.ts";
import { isDayUnknown } from "../tickets/inventory.ts";
import { fromApiTime, movedLike, toApiDay, type Mover } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { clockAt, endOf, isDayOf, readApiTime } from "./event-rules.ts";

/** A postponed event isn't over because its old day has passed. */
export const hasEnded = (world: World, event: EventRow, at = +world.now()): boolean =>
  endOf(event) <= at && !isDayUnknown(event);

/** When it begins, as far as buyers may know. */
export const announcedStartOf = (event: EventRow): string | undefined =>
  isDayUnknown(event) ? undefined : event.startDate;

const longDay = new Intl.DateTimeFormat("en-GB", { dateStyle: "long", timeZone: "UTC" });
const noonOf = (date: string) => new Date(`${date.slice(0, 10)}T12:00:00Z`);

/** "14–15 January 2027", with the small hours as part of the evening before; empty while no day is known. */
export function daysInWords({ startDate, endDate }: Pick<EventRow, "startDate" | "endDate">): string {
  if (!startDate) return "";
  const lastDay = endDate ? toApiDay(fromApiTime(endDate) - 6 * HOUR - 1) : "";
  return longDay.formatRange(noonOf(startDate), noonOf(lastDay > startDate ? lastDay : startDate));
}

/** Where it takes place, as far as buyers may know. */
export function announcedVenueOf(world: World, event: EventRow): Partial<NonNullable<EventRow["venue"]>> {
  const { flagHidden, hideUntil } = event.venue ?? {};
  const isHidden = flagHidden && (!hideUntil || clockAt(event, world.now()) < hideUntil);
  return (!isHidden && event.venue) || {};
}

/** An event's dates once it has moved; it keeps its length where no new end is named. */
export function movedDates(
  { startDate = "", endDate = "" }: EventRow,
  start?: string | null,
  end?: string | null,
): Partial<EventRow> {
  if (!start) return {};
  const length = Date.parse(`${endDate}Z`) - Date.parse(`${startDate}Z`) || 3_600_000;
  const keptEnd = readApiTime(new Date(Date.parse(`${start}Z`) + length).toISOString()) ?? "";
  return { startDate: start, endDate: end && end > start ? end : keptEnd };
}

/** The event with the dates that its organisers go by, also while buyers may not know them. */
export const asPlanned = (event: EventRow): EventRow =>
  isDayUnknown(event)
    ? { ...event, startDate: "", endDate: "", ...movedDates(event, event.postponedStart, event.postponedEnd) }
    : event;

/** The event by whose dates a time of it was set: for a postponed one, what comes after its old day goes by its new one. */
export function originOf(event: EventRow, time?: string | null): EventRow {
  const planned = asPlanned(event);
  if (!time || time <= (event.endDate ?? "")) return event;
  return planned.startDate ? planned : { ...event, endDate: time };
}

/** Takes an event's times along to a copy that starts then. */
export const movedWith =
  (event: EventRow, start?: string): Mover =>
  (time) =>
    movedLike(originOf(event, time).startDate, start)(time);

/** What a plan that still names a day of a postponed event stands for: the same day of the new dates, or none yet. */
export function dayAsPlanned(event: EventRow, day: string): string {
  if (!isDayUnknown(event) || !isDayOf(event, day)) return day;
  const [was, is] = [event, asPlanned(event)].map(({ startDate = "" }) => Date.parse(startDate.slice(0, 10)));
  return is ? toApiDay(Date.parse(day) + is - was!) : "";
}

/** With its days and its place, for whoever comes to work there: "Winter Fair, 14–15 January 2027, Lantern Hall". */
export const inFull = (event: EventRow): string =>
  [event.displayName, daysInWords(asPlanned(event)), event.venue?.displayName].filter(Boolean).join(", ");
