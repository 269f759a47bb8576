import { differenceInCalendarDays } from "date-fns";
import { useQuery, type QueryFunction, type QueryKey } from "@tanstack/react-query";
import { listOrNone, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import type { Event } from "@/kernel/events/event";

const WeatherUnits = record({
  temperature: optional(text),
  precipitation: optional(text),
  windSpeed: optional(text),
});

const WeatherDay = record({
  /** "2027-01-05" */
  date: text,
  tempMax: number,
  tempMin: number,
  /** In English: "light rain". */
  conditions: text,
  precipitationProbabilityPct: optional(number),
  precipitationSum: optional(number),
  windSpeed: optional(number),
  sunrise: optional(text),
  sunset: optional(text),
});
export type WeatherDay = Infer<typeof WeatherDay>;

const CurrentWeather = record({
  observedAt: optional(text),
  temp: number,
  feelsLike: optional(number),
  conditions: text,
  windSpeed: optional(number),
  precipitation: optional(number),
  isDay: trueUnlessDenied,
});
type CurrentWeather = Infer<typeof CurrentWeather>;

const WeatherAlert = record({
  event: text,
  startsAt: optional(text),
  endsAt: optional(text),
  sender: optional(text),
});
export type WeatherAlert = Infer<typeof WeatherAlert>;

/** What the weather on a date is usually like. */
const Climatology = record({
  month: number,
  day: number,
  temp: record({
    averageHigh: number,
    averageLow: number,
    recordHigh: optional(number),
    recordLow: optional(number),
  }),
  units: WeatherUnits,
  precipitationMm: optional(number),
  humidityPct: optional(number),
  windSpeedMean: optional(number),
  location: text,
  sampleYears: optional(number),
});
export type Climatology = Infer<typeof Climatology>;

const EventWeather = record({
  current: optional(CurrentWeather),
  daily: listOrNone(WeatherDay),
  alerts: listOrNone(WeatherAlert),
  units: WeatherUnits,
  climatology: optional(Climatology),
});
export type EventWeather = Infer<typeof EventWeather>;

export type UnitSystem = "metric" | "imperial";

interface WeatherOptions {
  units?: UnitSystem;
  days?: number;
  forecast?: boolean;
  /** The event's first day: an answer for another one isn't shown meanwhile. */
  eventDate?: string;
  enabled?: boolean;
}

const FRESH_MS = 600_000;

export function useEventWeather(
  eventId: string | undefined,
  { units = "metric", days = 7, forecast = true, eventDate, enabled = true }: WeatherOptions,
) {
  const read = recordQuery({
    path: `event/${eventId}/weather`,
    of: EventWeather,
    params: { units, days, forecast: forecast ? undefined : false },
  });
  // Other units or days keep the old figures on screen; another event or date doesn't.
  const about = `${eventId} ${forecast} ${eventDate}`;
  return useQuery<EventWeather, Error, EventWeather, QueryKey>({
    queryKey: [...read.queryKey, about],
    queryFn: read.queryFn as QueryFunction<EventWeather>,
    enabled: !!eventId && enabled,
    retry: false,
    staleTime: FRESH_MS,
    // Today's warning may come while the page stays open.
    refetchInterval: (query) => looksAgainAfter(query) || FRESH_MS,
    placeholderData: (held, query) => (query?.queryKey.at(-1) === about ? held : undefined),
  });
}

/** So many days ahead can be forecast, today being the first. */
const REACH_DAYS = 14;

type Dated = Pick<Event, "startDate" | "endDate" | "timezone">;

/** How many days to ask for: those up to the event's last, or none where it is over or too far ahead. */
export function forecastDays({ startDate, endDate, timezone }: Dated, days: number, now = new Date()): number {
  const today = now.toLocaleDateString("sv-SE", { timeZone: timezone || "UTC" });
  const daysUntil = (date: string) => differenceInCalendarDays(date.slice(0, 10), today);
  if (!startDate || daysUntil(startDate) >= REACH_DAYS || daysUntil(endDate || startDate) < 0) return 0;
  return Math.min(REACH_DAYS, Math.max(days, daysUntil(endDate || startDate) + 1));
}

const IMPERIAL = /^(us|usa|united states.*|liberia|lr|myanmar|mm)$/i;

export const usualUnits = (country = ""): UnitSystem => (IMPERIAL.test(country) ? "imperial" : "metric");
