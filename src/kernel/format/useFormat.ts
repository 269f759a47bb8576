import { getI18n } from "react-i18next";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { dateFormat } from "@/kit/values/formatters";
import { formatDistance, formatRelativeTime } from "@/kit/values/relative-time";
import { formatLocaleDate, readDate, type DateValue } from "./dates";
import { formatCompactNumber, formatNumber, formatSignedCompactDelta } from "./numbers";
import { useLocale } from "./useLocale";

type Figure = number | null | undefined;
type Currency = string | null | undefined;

interface MoneyForm extends Intl.NumberFormatOptions {
  /** The currency's number of decimals, where the server says it. */
  digits?: number | null;
}

/** Fields given here replace the usual ones; `timeZone` and `fallback` alone keep them. */
interface DateForm extends Intl.DateTimeFormatOptions {
  fallback?: string;
}

const NONE = "—";
const DAY = { dateStyle: "medium" } as const;
const CLOCK = { hour: "2-digit", minute: "2-digit" } as const;
const DAY_AND_TIME = { dateStyle: "medium", timeStyle: "short" } as const;
const SHORT_DAY = { weekday: "short", day: "numeric", month: "short" } as const;
const SHORT_DAY_AND_TIME = { ...SHORT_DAY, ...CLOCK } as const;
const BYTE_UNITS = ["byte", "kilobyte", "megabyte", "gigabyte", "terabyte"];

type MoneySum = { currency: Currency } & ({ cents: number } | { amount: number });

function makeFormat(locale: string) {
  function money(minor: Figure, currency: Currency, { digits, ...form }: MoneyForm = {}): string {
    const code = currency?.toUpperCase() ?? "";
    const places = digits ?? currencyFractionDigits(code);
    const shown = form.maximumFractionDigits ?? (form.notation ? 1 : places);
    return formatNumber(minor == null ? minor : minor / 10 ** places, locale, {
      ...(/^[A-Z]{3}$/.test(code) && { style: "currency", currency: code }),
      minimumFractionDigits: form.notation ? 0 : Math.min(places, shown),
      maximumFractionDigits: shown,
      signDisplay: "negative",
      ...form,
    });
  }

  const dateWriter =
    (usual: Intl.DateTimeFormatOptions, clockZone?: string) =>
    (value: DateValue, { timeZone = clockZone, fallback = NONE, ...fields }: DateForm = {}): string =>
      formatLocaleDate(value, locale, {
        ...(Object.keys(fields).length ? fields : usual),
        parseAsUtc: true,
        timeZone,
        fallback,
      });

  const venueClock = dateWriter(CLOCK, "UTC");
  const clock = (value: string | null | undefined, form?: { fallback: string }) =>
    venueClock(value?.replace(/^\d\d:\d\d/, "2000-01-01T$&"), form);

  const listWriter = (type: Intl.ListFormatType) => (items: readonly string[]) =>
    new Intl.ListFormat(locale, { type }).format(items);

  return {
    locale,
    /** Minor units: 2450 as "£24.50". */
    money,
    /** Sums of several currencies: "£10.00 + €5.00". */
    moneyList: (sums: readonly MoneySum[]) =>
      sums.map((sum) => money("cents" in sum ? sum.cents : sum.amount, sum.currency)).join(" + ") || "—",
    /** Minor units, for headline figures and charts: 2450 as "£25". */
    roundedMoney: (minor: Figure, currency: Currency, form?: MoneyForm) =>
      money(minor, currency, { maximumFractionDigits: 0, ...form }),
    number: (value: Figure, form?: Intl.NumberFormatOptions) => formatNumber(value, locale, form),
    /** 1234 as "1.2K". */
    compact: (value: Figure) => formatCompactNumber(value, locale),
    /** A change of 1500 as "+1.5K"; null where there is none. */
    compactDelta: (value: Figure) => formatSignedCompactDelta(value, locale),
    /** Percent points, not a share: 12.5 as "12.5%", 50 as "50%". */
    percent: (points: Figure, form?: Intl.NumberFormatOptions) =>
      formatNumber(points == null ? points : points / 100, locale, {
        style: "percent",
        maximumFractionDigits: Math.max(1, form?.minimumFractionDigits ?? 0),
        ...form,
      }),
    /** When something happened, on the viewer's clock or in `timeZone`. Text without a zone is UTC. */
    moment: dateWriter(DAY_AND_TIME),
    /** The viewer's day of a moment; a plain day ("2025-03-01") is that day everywhere. */
    day: dateWriter(DAY),
    /** One of an event's own times (doors, a slot, the start of sales): as written, wherever the viewer is. */
    venueTime: dateWriter(DAY_AND_TIME, "UTC"),
    venueDay: dateWriter(DAY, "UTC"),
    /** The hour of one of an event's own times, or of a bare "18:30". */
    clock,
    /** Two such hours as "18:30–23:00", or the one that there is. */
    clockRange: (start: string | null | undefined, end: string | null | undefined) =>
      [start, end].flatMap((each) => (each ? clock(each) : [])).join("–"),
    /** The hour of a moment. */
    momentClock: dateWriter(CLOCK),
    /** `venueDay`, `moment` and `venueTime` without the year: "Sat 12 Jun" and "Sat 12 Jun, 18:30". */
    shortDay: dateWriter(SHORT_DAY, "UTC"),
    shortMoment: dateWriter(SHORT_DAY_AND_TIME),
    shortVenueTime: dateWriter(SHORT_DAY_AND_TIME, "UTC"),
    /** Two plain days as "1–7 Mar 2025". */
    dayRange(first: DateValue, last: DateValue): string {
      const [from, to] = [first, last].map((each) => readDate(each, "UTC"));
      return from && to ? dateFormat(locale, { ...DAY, timeZone: "UTC" }).formatRange(from, to) : NONE;
    },
    /** A moment as "2 minutes ago" or "tomorrow". */
    relative: (value: DateValue, fallback = NONE) =>
      formatRelativeTime(readDate(value, "UTC")?.toISOString(), locale) || fallback,
    /** Three days from now, or minus three, as "in 3 days" or "3 days ago". */
    distance: (amount: number, unit: Intl.RelativeTimeFormatUnit) => formatDistance(amount, unit, locale),
    /** A label as it stands within a sentence: "Special guest" as "special guest". German keeps a noun's capital. */
    inSentence: (label: string) =>
      locale.startsWith("de") || /^\p{Lu}{2}/u.test(label)
        ? label
        : label.charAt(0).toLocaleLowerCase(locale) + label.slice(1),
    and: listWriter("conjunction"),
    or: listWriter("disjunction"),
    /** 1536 as "1.5 kB". */
    bytes(count: Figure): string {
      if (count == null) return NONE;
      const step = Math.min(Math.floor(Math.log2(Math.max(count, 1)) / 10), BYTE_UNITS.length - 1);
      const unit = { style: "unit", unit: BYTE_UNITS[step], unitDisplay: step ? "short" : "long" } as const;
      return formatNumber(count / 1024 ** step, locale, { ...unit, maximumFractionDigits: 1 });
    },
  };
}

/** Writes figures and dates in one language. Whatever is missing or unreadable is written "—". */
export type Format = ReturnType<typeof makeFormat>;

const formats = new Map<string, Format>();

/** The formatter outside components; by default in the interface's language. */
export function getFormat(locale = getI18n()?.language ?? "en-GB"): Format {
  const format = formats.get(locale) ?? makeFormat(locale);
  formats.set(locale, format);
  return format;
}

export const useFormat = (): Format => getFormat(useLocale());
