// The forms in which the API writes a moment, all in UTC.

export const toIso = (at: number | Date): string => new Date(at).toISOString();

export const toIsoOrNull = (at: number | undefined): string | null => (at === undefined ? null : toIso(at));

/** "2025-03-01 18:30:00" */
export const toApiTime = (at: number | Date): string => toIso(at).slice(0, 19).replace("T", " ");

/** "2025-03-01" */
export const toApiDay = (at: number | Date): string => toIso(at).slice(0, 10);

/** The milliseconds of "2025-03-01 18:30:00"; NaN for what is no such time. */
export const fromApiTime = (text = ""): number => Date.parse(`${text.replace(" ", "T").slice(0, 19)}Z`);

export type Mover = <Time extends string | null | undefined>(time: Time) => Time | string;

/**
 * Moves other times as far as this one has been moved. What ends long before it, such as an early bird at midnight,
 * keeps its hour and goes by whole days.
 */
export function movedLike(from = "", to = ""): Mover {
  const distance = fromApiTime(to) - fromApiTime(from) || 0;
  const days = Date.parse(to.slice(0, 10)) - Date.parse(from.slice(0, 10)) || 0;
  const nearFrom = fromApiTime(from) - 12 * 3600_000;
  return (time) => time && toApiTime(fromApiTime(time) + (fromApiTime(time) < nearFrom ? days : distance));
}

/** The day of "2025-03-01 18:30:00" in words: "Saturday 1 March". */
export const nameDay = (time: string): string =>
  new Date(time.slice(0, 10)).toLocaleDateString("en-GB", {
    weekday: "long",
    day: "numeric",
    month: "long",
    timeZone: "UTC",
  });

/** "1 March". */
export const dayText = (day: string | number): string =>
  new Date(day).toLocaleDateString("en-GB", { day: "numeric", month: "long", timeZone: "UTC" });

const DAY_AND_TIME = new Intl.DateTimeFormat("en-GB", {
  timeZone: "UTC",
  weekday: "short",
  day: "numeric",
  month: "long",
  hour: "2-digit",
  minute: "2-digit",
});

/** A venue's clock time in words, and where: "Sat 12 June at 20:45 · Main Hall". */
export const whenAndWhere = (time: string | null | undefined, place?: string): string =>
  [time && DAY_AND_TIME.format(fromApiTime(time)), place].filter(Boolean).join(" · ");
