import { countryOf } from "./event-currency";

/** The time zones of a country, where the browser knows them. */
function zonesOf(country: string): string[] {
  const locale = new Intl.Locale("und", { region: countryOf(country)?.cca2 });
  // Older browsers have a property in place of the method.
  const older = "timeZones" in locale && locale.timeZones;
  const zones: unknown =
    "getTimeZones" in locale && typeof locale.getTimeZones === "function" ? locale.getTimeZones() : older;
  return Array.isArray(zones) ? zones.map(String) : [];
}

/** The zone starts as the organiser's own or the copied event's, which is wrong for a venue abroad. */
export function isZoneElsewhere(timezone: string, country: string): boolean {
  const zones = zonesOf(country);
  return zones.length > 0 && !zones.includes(timezone);
}

/** Whether the clocks of a country differ from place to place. */
export function hasSeveralClocks(country: string): boolean {
  const seasons = [0, 6].map((month) => new Date(new Date().getFullYear(), month));
  const clocks = zonesOf(country).map((timeZone) =>
    seasons.map((day) => day.toLocaleString("en", { timeZone })).join(),
  );
  return new Set(clocks).size > 1;
}

/** The zone for a venue in a country: the country's where all its clocks agree. Else nobody but the organiser knows it. */
export function zoneFor(country: string, timezone: string): string {
  if (!isZoneElsewhere(timezone, country)) return timezone;
  return hasSeveralClocks(country) ? "" : (zonesOf(country)[0] ?? "");
}
