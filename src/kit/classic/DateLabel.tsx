import { useTranslation } from "react-i18next";
import { parseUtc } from "../values/parse-utc";

const day = { day: "numeric", year: "numeric" } as const;
const clock = { hour: "numeric", minute: "2-digit" } as const;

/** Each language writes these in its own order and words. */
const formats = {
  LT: clock,
  LTS: { ...clock, second: "2-digit" },
  L: { day: "2-digit", month: "2-digit", year: "numeric" },
  LL: { ...day, month: "long" },
  ll: { ...day, month: "short" },
  LLL: { ...day, ...clock, month: "long" },
  lll: { ...day, ...clock, month: "short" },
  LLLL: { ...day, ...clock, month: "long", weekday: "long" },
  llll: { ...day, ...clock, month: "short", weekday: "short" },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

export interface DateLabelProps {
  value: Date | string | number | null | undefined;
  /** The time zone whose clock is shown; the viewer's by default. */
  tz?: string | null;
  format?: keyof typeof formats | Intl.DateTimeFormatOptions;
  className?: string;
}

export function DateLabel({ value, tz, format = "LLL", className }: DateLabelProps) {
  const { i18n } = useTranslation();
  const isDay = typeof value === "string" && /^\d{4}-\d\d-\d\d$/.test(value);
  const date = typeof value === "string" ? parseUtc(value) : new Date(value ?? NaN);
  if (Number.isNaN(date.getTime())) return null;

  const fields = typeof format === "string" ? formats[format] : format;
  const write = (timeZone?: string) => new Intl.DateTimeFormat(i18n.language, { ...fields, timeZone }).format(date);
  let text;
  try {
    // A plain day is read as midnight in UTC, and is that day in every zone.
    text = write(isDay ? "UTC" : tz || undefined);
  } catch {
    text = write();
  }
  return (
    <time dateTime={date.toISOString()} className={className}>
      {text}
    </time>
  );
}
