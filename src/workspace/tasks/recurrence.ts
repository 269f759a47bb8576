// A task's repetition, as iCalendar writes it: "FREQ=WEEKLY;INTERVAL=2;BYDAY=FR".

export const FREQUENCIES = ["daily", "weekly", "monthly", "yearly"] as const;
/**
 * Monday must stay first: weekdayOf shifts JavaScript's Sunday-first number to match. Friday is 5,
 * (5 + 6) % 7 = 4, "FR"; Sunday is 0 and becomes 6, "SU".
 */
export const WEEKDAYS = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"] as const;
export type Weekday = (typeof WEEKDAYS)[number];

/** Of a day such as "2027-03-05". */
export const weekdayOf = (day: string): Weekday => WEEKDAYS[(new Date(day).getUTCDay() + 6) % 7] ?? "MO";

export interface TaskRecurrence {
  frequency: (typeof FREQUENCIES)[number];
  /** Every so many days, weeks, months or years. */
  interval: number;
  /** Of a weekly one. */
  byDay: Weekday[];
  end: { kind: "never" } | { kind: "until"; date: string } | { kind: "count"; count: number };
}

/**
 * Unset parts evaluate to false or "" and are filtered out before joining. The days are sorted
 * alphabetically, not by weekday, so MO and FR are written "FR,MO".
 */
export function buildRecurrenceRule({ frequency, interval, byDay, end }: TaskRecurrence): string {
  return [
    `FREQ=${frequency.toUpperCase()}`,
    interval > 1 && `INTERVAL=${interval}`,
    frequency === "weekly" && byDay.length > 0 && `BYDAY=${byDay.toSorted().join(",")}`,
    end.kind === "until" && end.date && `UNTIL=${end.date.replaceAll("-", "")}T235959Z`,
    end.kind === "count" && end.count > 0 && `COUNT=${end.count}`,
  ]
    .filter(Boolean)
    .join(";");
}

/** What can't be read gets the usual: every week, on Monday, without an end. */
export function parseRecurrenceRule(rule?: string | null): TaskRecurrence {
  // Names are stored in upper case for the lookups below. Pieces without a name or value are
  // dropped, and of a repeated name the last one counts.
  const parts = new Map<string, string>();
  for (const piece of (rule ?? "").split(";")) {
    const [name, value] = piece.split("=");
    if (name && value) parts.set(name.trim().toUpperCase(), value.trim());
  }
  // Missing, unreadable, zero and negative numbers all become 0, which the callers below take as
  // "not given".
  const wholeAbove0 = (name: string) => Math.max(0, Number.parseInt(parts.get(name) ?? "", 10) || 0);
  const named = parts.get("FREQ")?.toLowerCase();
  const frequency = FREQUENCIES.find((each) => each === named) ?? "weekly";
  // Undefined if there is no BYDAY at all, which matters below: only then does a weekly rule get
  // Monday. A BYDAY with nothing but unknown codes gives an empty list.
  const days = parts.get("BYDAY")?.split(",");
  const isWeekday = (code: string): code is Weekday => WEEKDAYS.some((day) => day === code);
  // Takes the first eight digits and ignores the time after them. The ranges aren't checked:
  // "20271345" comes out as "2027-13-45". Without a match `year` is undefined, and the end falls
  // to COUNT or never.
  const [, year, month, day] = /^(\d{4})(\d\d)(\d\d)/.exec(parts.get("UNTIL") ?? "") ?? [];
  const count = wholeAbove0("COUNT");
  return {
    frequency,
    interval: wholeAbove0("INTERVAL") || 1,
    byDay: days
      ? days.map((code) => code.trim().toUpperCase()).filter(isWeekday)
      : frequency === "weekly"
        ? ["MO"]
        : [],
    end: year
      ? { kind: "until", date: `${year}-${month}-${day}` }
      : count
        ? { kind: "count", count }
        : { kind: "never" },
  };
}
