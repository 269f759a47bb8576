/*
 * Turns a stored recurrence rule into a phrase in the current language. The rule is parsed first,
 * then the phrase grows from the inside out: the interval, the weekdays around it, and the ending
 * around both.
 */
import { getI18n } from "react-i18next";
import type { Format } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import { parseRecurrenceRule, WEEKDAYS, type Weekday } from "./recurrence";

/** "Mon", for one of the codes. */
export const weekdayName = (code: Weekday, format: Format): string =>
  // 1 January 2024 was a Monday.
  format.venueDay(`2024-01-0${WEEKDAYS.indexOf(code) + 1}`, { weekday: "short" });

/**
 * An invalid date gives null from toJSON and so false. Comparing the start also rejects a day that
 * rolled over into the next month.
 */
const isDay = (date: string) => new Date(`${date}T00:00:00Z`).toJSON()?.startsWith(date) ?? false;

/** "Every month", or "Every 2 weeks on Fri until 05 Mar 2027". */
export function describeRecurrenceRule(rule: string | null | undefined, format: Format): string {
  if (!rule) return "";
  const t = (key: string, values: object) => getI18n().t(`eventManagement:tasks.repeat.${key}`, { ...values });
  const { frequency, interval, byDay, end } = parseRecurrenceRule(rule);
  // Separate keys for an interval of 1 and above, since plural forms can't separate them in all
  // languages. INTERVAL=2 gives "Every 2 weeks", which then goes into the next text as `every`.
  let text = t(interval > 1 ? `every.${frequency}` : `each.${frequency}`, { count: interval });
  if (frequency === "weekly" && byDay.length)
    text = t("on", { every: text, days: byDay.map((day) => weekdayName(day, format)).join(comma()) });
  if (end.kind === "count") return t("times", { every: text, count: end.count });
  if (end.kind === "never") return text;
  const look = { day: "2-digit", month: "short", year: "numeric" } as const;
  // Only an "until" ending is left here.
  return t("until", { every: text, date: isDay(end.date) ? format.venueDay(end.date, look) : end.date });
}
