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

/** The pieces of a pattern such as "ddd D MMM, HH:mm": the part of the date that each is, and how it is written. */
const tokens: Record<string, [Intl.DateTimeFormatPartTypes, Intl.DateTimeFormatOptions]> = {
  YYYY: ["year", { year: "numeric" }],
  YY: ["year", { year: "2-digit" }],
  MMMM: ["month", { month: "long" }],
  MMM: ["month", { month: "short" }],
  MM: ["month", { month: "2-digit" }],
  M: ["month", { month: "numeric" }],
  DD: ["day", { day: "2-digit" }],
  D: ["day", { day: "numeric" }],
  dddd: ["weekday", { weekday: "long" }],
  ddd: ["weekday", { weekday: "short" }],
  HH: ["hour", { hour: "2-digit", hourCycle: "h23" }],
  h: ["hour", { hour: "numeric", hourCycle: "h12" }],
  mm: ["minute", clock],
  ss: ["second", formats.LTS],
  A: ["dayPeriod", { hour: "numeric", hourCycle: "h12" }],
};
const TOKEN = new RegExp(Object.keys(tokens).join("|"), "g");

function writeDate(date: Date, format: string | Intl.DateTimeFormatOptions, language: string, timeZone?: string) {
  const writer = (fields: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(language, { ...fields, timeZone });
  if (typeof format !== "string") return writer(format).format(date);
  if (format in formats) return writer(formats[format as keyof typeof formats]).format(date);
  return format.replace(TOKEN, (token) => {
    const [part, fields] = tokens[token]!;
    return (
      writer(fields)
        .formatToParts(date)
        .find(({ type }) => type === part)?.value ?? ""
    );
  });
}

interface DateLabelProps {
  value: Date | string | number | null | undefined;
  /** The time zone whose clock is shown; the viewer's by default. */
  tz?: string | null;
  /** One of the named formats, or a pattern. */
  format?: string | Intl.DateTimeFormatOptions;
  className?: string;
}

export function DateLabel({ value, tz, format = "LLL", className }: DateLabelProps) {
  const { i18n } = useTranslation();
  const isDay = typeof value === "string" && /^\d{4}-\d\d-\d\d$/.test(value);
  const date = typeof value === "string" ? parseUtc(value) : new Date(value ?? NaN);
  if (Number.isNaN(date.getTime())) return null;

  const write = (timeZone?: string) => writeDate(date, format, i18n.language, timeZone);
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
