import { countryOf } from "../../form/event-currency";
import { atTimeOf, clockTime, HOUR, toFormClock } from "../../form/wall-clock";
import type { EventWizardValues } from "../wizard-values";

type Times = Pick<EventWizardValues, "startDate" | "endDate" | "startTime" | "endTime" | "days">;

const DAY = 24 * HOUR;
const onAnyDay = (time: string) => `2000-01-01T${time}:00`;

/** A first day takes the template's hours, else the usual ones; a start that moves takes the end along. */
export function chooseStart(
  times: Times,
  chosen: string,
  { isDayOnly = false, isVlDomain = false } = {},
): Pick<Times, "startDate" | "endDate"> {
  if (!chosen) return { startDate: "", endDate: times.endDate };
  const [usualStart, usualEnd] = isVlDomain ? ["21:00", "01:00"] : ["19:00", "22:00"];
  const { startTime = usualStart, endTime = usualEnd, days = 1 } = times;
  const startDate = isDayOnly && !times.startDate ? atTimeOf(chosen, onAnyDay(startTime)) : chosen;
  if (!times.startDate && clockTime(times.endDate) > clockTime(startDate)) return { startDate, endDate: times.endDate };

  const hours = (clockTime(onAnyDay(endTime)) - clockTime(onAnyDay(startTime)) + DAY) % DAY;
  const current = clockTime(times.endDate) - clockTime(times.startDate);
  const length = current > 0 ? current : hours + (days - 1) * DAY;
  return { startDate, endDate: toFormClock(clockTime(startDate) + length) };
}

/** The time zones of a country, where the browser knows them. */
function zonesOf(country: string): string[] {
  const locale = new Intl.Locale("und", { region: countryOf(country)?.cca2 });
  // Older browsers have a property in place of the method.
  const older = "timeZones" in locale && locale.timeZones;
  const zones: unknown =
    "getTimeZones" in locale && typeof locale.getTimeZones === "function" ? locale.getTimeZones() : older;
  return Array.isArray(zones) ? zones.map(String) : [];
}

/** The zone starts as the organiser's own, which is wrong for a venue abroad. */
export function isZoneElsewhere(timezone: string, country: string): boolean {
  const zones = zonesOf(country);
  return zones.length > 0 && !zones.includes(timezone);
}

/** The zone for a venue in a country: the country's where all its clocks agree, else the one chosen so far. */
export function zoneFor(country: string, timezone: string): string {
  if (!isZoneElsewhere(timezone, country)) return timezone;
  const zones = zonesOf(country);
  const seasons = [0, 6].map((month) => new Date(new Date().getFullYear(), month));
  const clocks = zones.map((timeZone) => seasons.map((day) => day.toLocaleString("en", { timeZone })).join());
  return (new Set(clocks).size === 1 && zones[0]) || timezone;
}
