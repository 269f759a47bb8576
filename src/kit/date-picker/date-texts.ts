import { differenceInCalendarDays, isExists } from "date-fns";
import { dateFormat } from "../values/formatters";
import { comma } from "../values/sentences";

const numericDay = (locale: string) =>
  new Intl.DateTimeFormat(locale, { day: "2-digit", month: "2-digit", year: "numeric" });

/** A day as an empty field asks for it, in the language's order: "1 May 2024", "May 1, 2024". */
export const formatDay = (day: Date, locale = "en-GB"): string =>
  new Intl.DateTimeFormat(locale, { day: "numeric", month: "short", year: "numeric" }).format(day);

export const formatDayRange = (start: Date, end: Date, locale: string): string =>
  `${formatDay(start, locale)} - ${formatDay(end, locale)}`;

/** Several days, with those that follow each other joined into a range. */
export function formatDateList(days: readonly Date[], locale = "en-GB"): string {
  const runs: [Date, Date][] = [];
  for (const day of days.toSorted((one, other) => one.getTime() - other.getTime())) {
    const run = runs.at(-1);
    if (run && differenceInCalendarDays(day, run[1]) === 1) run[1] = day;
    else runs.push([day, day]);
  }
  return runs
    .map(([first, last]) => (first === last ? formatDay(first, locale) : formatDayRange(first, last, locale)))
    .join(comma());
}

const hasTwelveHours = (locale: string): boolean =>
  new Intl.DateTimeFormat(locale, { hour: "numeric" }).resolvedOptions().hour12 === true;

/** Writes minutes of the day as the language does, which `readTypedTime` reads: "18:30", "18.30" or "06:30 PM". */
export function timeWriter(locale: string): (minutes: number) => string {
  const format = dateFormat(locale, { hour: "2-digit", minute: "2-digit", timeZone: "UTC" });
  return (minutes) => format.format(Date.UTC(2000, 0, 1, 0, minutes)).replace(/\s/g, " ");
}

export const formatMoment = (day: Date, minutes: number, locale: string): string =>
  `${formatDay(day, locale)} ${timeWriter(locale)(minutes)}`;

const NOON = 12 * 60;
export const DAY = 2 * NOON;

const HOURS = "H|HRS|HORAS|UHR|Ч|ЧАС|ЧАСА|ЧАСОВ|時";
const AFTER_HOUR = new RegExp(`^(\\D*\\d\\d?) *(${HOURS})(?!\\p{L})`, "u");
/** What languages put around a time without saying which half of the day is meant. */
const NEUTRAL_WORDS = new RegExp(
  `(?<!\\p{L})(AT|A LAS?|UM|À|В|KLO?|PUKUL|JAM|O.CLOCK|MIN|分|${HOURS})(?!\\p{L})`,
  "gu",
);

/** "8h30" as "8:30", "8 Uhr" as "8:00" and "午後7時" as "7:00 PM". A word that isn't known stays. */
const plainTime = (typed: string): string =>
  typed
    .normalize("NFKC")
    .toUpperCase()
    .replace(/午([前後])(.*)/u, (_, half, time) => `${time} ${half === "前" ? "AM" : "PM"}`)
    .replace(AFTER_HOUR, "$1:")
    .replace(NEUTRAL_WORDS, " ")
    .replace(/[^\p{L}\d:]+/gu, " ")
    .replace(/:(?! *\d)/, ":00")
    .trim();

/** Whether a text can only be a time; "20.30" and "930" may as well be half a date. */
export const isTimeAlone = (typed: string): boolean => /^\D*\d\d?(:|.*[AP]M?$)/.test(plainTime(typed));

/**
 * A typed time in minutes of the day, or null. An hour that could be either stays in the half of the day of the time that
 * it replaces: "930" is 21:30 over an evening, and 12 the nearer of noon and midnight. Where there was none, it is between
 * 7 in the morning and 6 in the evening. A time `alone`, without a date, counts round the clock: the end of what begins at
 * its `start` stays near the end that it replaces, past midnight too, or else is the next such time. Where clocks count
 * to 24, "9:30" and "09" mean what they say, and "24:00" is a whole `DAY`.
 */
export function readTypedTime(
  typed: string,
  replaced: number | null,
  locale: string,
  alone?: { start: number | null },
): number | null {
  const match = /^(\d{1,2}?)(?:[: ]+(\d{1,2})(?::00)?|(\d\d))? *(?:([AP]) *M?)?$/.exec(plainTime(typed));
  if (!match) return null;
  const [, hourText = "", spaced, joined, half] = match;
  const hour = Number(hourText);
  const minute = Number(spaced ?? joined ?? 0);
  const isEitherHalf = hour >= 1 && hour <= 12;
  if (hour === 24 && minute === 0 && !half) return DAY;
  if (minute > 59 || hour > 23 || (half && !isEitherHalf)) return null;
  const isExact = !hasTwelveHours(locale) && (spaced || hourText.length === 2 || replaced === null);
  if (!half && (!isEitherHalf || isExact)) return hour * 60 + minute;
  const morning = (hour % 12) * 60 + minute;
  const evening = morning + NOON;
  if (half) return half === "P" ? evening : morning;
  const start = alone?.start ?? null;
  if (start !== null) {
    const length = ((replaced ?? start) - start + DAY) % DAY;
    const distance = (end: number) => Math.abs(((end - start + DAY - 1) % DAY) + 1 - length);
    return distance(evening) < distance(morning) ? evening : morning;
  }
  if (replaced === null) return hour === 12 || hour < 7 ? evening : morning;
  if (hour < 12) return replaced >= NOON ? evening : morning;
  const isNearNoon = replaced >= evening - NOON / 2 && (!alone || replaced <= evening + NOON / 2);
  return isNearNoon ? evening : morning;
}

const MONTHS = Array.from({ length: 12 }, (_, index) => index + 1);

/** The month, from 1, whose name starts with a word: in the language itself, else in English. */
function monthNamed(word: string, locale: string): number | undefined {
  const start = word.toLowerCase();
  for (const language of [locale, "en"]) {
    const format = new Intl.DateTimeFormat(language, { day: "numeric", month: "long" });
    const nameOf = (month: number) =>
      format.formatToParts(new Date(2000, month - 1)).find(({ type }) => type === "month")?.value ?? "";
    const [only, ...others] = MONTHS.filter((month) => nameOf(month).toLowerCase().startsWith(start));
    if (only && others.length === 0) return only;
  }
  return undefined;
}

const DAY_BEFORE_NAME =
  /^(?<day>\d\d?)(?:st|nd|rd|th|er)?[ ./-]*(?:de )?(?<name>\p{L}{3,})[ .,/-]*(?:de )?(?<year>\d{4})/iu;
const NAME_BEFORE_DAY = /^(?<name>\p{L}{3,})[ .]*(?<day>\d\d?)(?:st|nd|rd|th)?[ ,]+(?<year>\d{4})/iu;

/** "1 May 2024 18:30" and "May 1, 2024 18:30" as "2024-5-1 18:30"; any other text as it is. */
function withMonthInDigits(text: string, locale: string): string {
  const match = DAY_BEFORE_NAME.exec(text) ?? NAME_BEFORE_DAY.exec(text);
  if (!match?.groups) return text;
  const { day, name = "", year } = match.groups;
  return `${year}-${monthNamed(name, locale) ?? 0}-${day}${text.slice(match[0].length)}`;
}

/**
 * A day typed in the language's order, year first or with its month's name, and the text after it; null when there is
 * no such day.
 */
export function readTypedDay(typed: string, locale: string): { day: Date; rest: string } | null {
  const text = withMonthInDigits(typed.normalize("NFKC").trim(), locale);
  const match = /^(\d+)\D+(\d+)\D+(\d+)(?:日| ?г\.)?[.,T]?(.*)$/.exec(text);
  if (!match) return null;
  const isYearFirst = match[1]?.length === 4;
  const order: string[] = isYearFirst
    ? ["year", "month", "day"]
    : numericDay(locale)
        .formatToParts()
        .flatMap(({ type }) => (type === "literal" ? [] : [type]));
  const part = (type: string) => Number(match[order.indexOf(type) + 1]);
  const year = part("year");
  // "14/03" can only be one day, whichever order the language has.
  const isSwapped = !isYearFirst && part("month") > 12;
  const [month, day] = isSwapped ? [part("day"), part("month")] : [part("month"), part("day")];
  // A year of fewer digits is half typed, or of any century.
  if (year < 1000 || year > 9999 || !isExists(year, month - 1, day)) return null;
  return { day: new Date(year, month - 1, day), rest: match[4]?.trim() ?? "" };
}

const SUNDAY_FIRST = new Set(["US", "MX", "JP", "ID", "CA", "BR"]);

export const firstWeekday = (locale: string): 0 | 1 =>
  SUNDAY_FIRST.has(new Intl.Locale(locale).maximize().region ?? "") ? 0 : 1;
