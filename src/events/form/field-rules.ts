import { outlastsFirstDay } from "@/kernel/events/event-time";
import { toFieldTime } from "@/kernel/format/dates";
import { daysMoved, shiftClock } from "@/kernel/format/wall-clock";
import { slugify } from "@/kit/values/slug";
import { cutText } from "@/kit/values/cut-text";
import { clockTime, atTimeOf, HOUR, toFormClock } from "./wall-clock";

export const SHORT_NAME_LIMIT = 17;
export const SLUG_LIMIT = 100;
export const REFUSED_IN_NAMES = /[<>`"]/;
export const SLUG_PATTERN = /^[\w-]*$/;

const DAY = 24 * HOUR;
const EXHIBITION = 28 * DAY;
const PARTNER_START = { time: "2000-01-01T21:00:00", hours: 4 };
const MONTHS = "Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec".split(" ");

/** The short name once a text was typed or offered to it. */
export const offerShortName = (current: string, text: string): string =>
  text.length > SHORT_NAME_LIMIT && REFUSED_IN_NAMES.test(text) ? current : cutText(text, SHORT_NAME_LIMIT);

/** The short name follows a changing name only while it is that name's beginning, not one that the user chose. */
export function followName(
  { displayName, shortName }: Record<"displayName" | "shortName", string>,
  name: string,
): string {
  const isFollowing = shortName === "" || shortName.trim() === cutText(displayName, SHORT_NAME_LIMIT).trim();
  return isFollowing ? offerShortName(shortName, name) : shortName;
}

/** What a new event's slug follows: "Spring Gala-5Mar2025". The day alone would be that of other events too. */
export function suggestSlug(displayName: string, startDate: string | undefined, separator = "-"): string {
  if (!slugify(displayName)) return "";
  const start = new Date(clockTime(startDate));
  if (Number.isNaN(start.getTime())) return displayName;
  return `${displayName}${separator}${start.getUTCDate()}${MONTHS[start.getUTCMonth()]}${start.getUTCFullYear()}`;
}

export interface DateValues {
  startDate: string;
  endDate: string;
  salesStartDate?: string;
  salesEndDate?: string;
  checkInStart?: string;
  checkInEnd?: string;
  /** Until when buyers don't read where it takes place. */
  hideUntil?: string;
  reminderEmailDate?: string;
  draftEventId?: string | null;
}

/**
 * What follows an event to other dates: sales and the last entry on its last day follow its end; all else follows its
 * start, but sales that end before it stay.
 */
export function followersOf(
  values: Partial<DateValues>,
  { startDate = values.startDate, endDate = values.endDate }: Partial<DateValues>,
): Partial<DateValues> {
  const isOnLastDay = (time: string | undefined) => daysMoved(values.endDate, time) === 0;
  const isSoldBefore = !(daysMoved(values.startDate, values.salesEndDate) >= 0);
  const [withStart, withEnd] = [daysMoved(values.startDate, startDate), daysMoved(values.endDate, endDate)];
  const days = {
    salesEndDate: isOnLastDay(values.salesEndDate) ? withEnd : isSoldBefore ? 0 : withStart,
    checkInStart: withStart,
    checkInEnd: isOnLastDay(values.checkInEnd) ? withEnd : withStart,
    hideUntil: withStart,
    reminderEmailDate: withStart,
  };
  const names = (Object.keys(days) as (keyof typeof days)[]).filter((name) => values[name] && days[name]);
  return {
    ...Object.fromEntries(names.map((name) => [name, shiftClock(values[name]!, { days: days[name] })])),
    ...(clockTime(values.salesEndDate) === clockTime(values.endDate) && { salesEndDate: endDate }),
  };
}

/** When the last of an event's days begins, if each does so at the same hour. The event ends on it, or in its night. */
export const lastStartOf = ({ startDate, endDate }: Pick<DateValues, "startDate" | "endDate">): string =>
  shiftClock(startDate, { days: Math.max(0, Math.floor((clockTime(endDate) - clockTime(startDate)) / DAY)) || 0 });

/** An end that is chosen, or cleared to choose another. */
export const chooseEndDate = (values: Partial<DateValues>, endDate: string): Partial<DateValues> => ({
  endDate,
  ...(endDate && followersOf(values, { endDate })),
});

/** Dates before a start is chosen; `isEndChosen` says that their end was moved after their start. */
export type MovedDates = DateValues & { isEndChosen?: boolean };

/**
 * Whether an end stays when a start is chosen: some move the end first, and mean the day that they chose; an exhibition
 * that opens on another day still closes as planned; and a weekend that begins sooner or later still ends on its
 * Sunday.
 */
export function isEndKept({ isEndChosen, startDate, endDate }: MovedDates, start: string): boolean {
  const length = clockTime(endDate) - clockTime(startDate);
  const isSameWeekend =
    outlastsFirstDay({ startDate, endDate }) && Math.abs(clockTime(start) - clockTime(startDate)) < length;
  return clockTime(endDate) > clockTime(start) && (!!isEndChosen || length > EXHIBITION || isSameWeekend);
}

/** The dates that change when a start is chosen; `isDayOnly` says that no time was chosen with it. */
export function chooseStartDate(
  values: MovedDates,
  chosen: string,
  { isDayOnly = false, isVlDomain = false, now = new Date() } = {},
): Partial<DateValues> {
  if (!chosen) return { startDate: "" };
  // Whoever clears a start to choose another keeps the other dates.
  const isFirst = !values.startDate && !values.endDate && !values.draftEventId;
  if (!isVlDomain || !isFirst) {
    const days = isEndKept(values, chosen) ? 0 : daysMoved(values.startDate, chosen) || 0;
    const endDate = shiftClock(values.endDate, { days }) || chosen;
    return { startDate: chosen, endDate, ...followersOf(values, { startDate: chosen, endDate }) };
  }
  const startDate = isDayOnly ? atTimeOf(chosen, PARTNER_START.time) : chosen;
  const endDate = toFormClock(clockTime(startDate) + PARTNER_START.hours * HOUR);
  const salesStartDate = `${toFieldTime(now).slice(0, 16)}:00`;
  return { startDate, endDate, salesEndDate: endDate, salesStartDate };
}

export const chosenKeys = (flags: Record<string, boolean>): string[] => Object.keys(flags).filter((key) => flags[key]);

/** A primary type is a choice among at least two. */
export function keptPrimaryType(eventType: Record<string, boolean>, primary: string): string {
  const chosen = chosenKeys(eventType);
  return chosen.length >= 2 && chosen.includes(primary) ? primary : "";
}
