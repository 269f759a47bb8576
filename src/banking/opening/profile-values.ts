// The tests of single values that the steps' rules share.
import { getCountry } from "countries-and-timezones";
import { capitalised } from "@/kit/values/capitalised";
import type { Application, ProfileRequirements } from "./profile";
import { businessOf } from "./profile";

// prettier-ignore
export const US_STATES = {
  AL: "Alabama", AK: "Alaska", AS: "American Samoa", AZ: "Arizona", AR: "Arkansas", CA: "California", CO: "Colorado",
  CT: "Connecticut", DE: "Delaware", DC: "District of Columbia", FL: "Florida", GA: "Georgia", GU: "Guam", HI: "Hawaii",
  ID: "Idaho", IL: "Illinois", IN: "Indiana", IA: "Iowa", KS: "Kansas", KY: "Kentucky", LA: "Louisiana", ME: "Maine",
  MD: "Maryland", MA: "Massachusetts", MI: "Michigan", MN: "Minnesota", MS: "Mississippi", MO: "Missouri",
  MT: "Montana", NE: "Nebraska", NV: "Nevada", NH: "New Hampshire", NJ: "New Jersey", NM: "New Mexico", NY: "New York",
  NC: "North Carolina", ND: "North Dakota", MP: "Northern Mariana Islands", OH: "Ohio", OK: "Oklahoma", OR: "Oregon",
  PA: "Pennsylvania", PR: "Puerto Rico", RI: "Rhode Island", SC: "South Carolina", SD: "South Dakota", TN: "Tennessee",
  TX: "Texas", VI: "U.S. Virgin Islands", UT: "Utah", VT: "Vermont", VA: "Virginia", WA: "Washington",
  WV: "West Virginia", WI: "Wisconsin", WY: "Wyoming",
};

/** "SHAREHOLDER_REGISTER" as "Shareholder register", for a code of the bank's that has no text here. */
export const inWords = (code: string): string => capitalised(code.replaceAll("_", " ").toLowerCase());

export const isFilled = (value: string | undefined): boolean => !!value?.trim();

/** The server sends a number that it holds back masked, and keeps it when the mask comes back. */
export const isOnFile = (number: string): boolean => /^[•*]{2,}[•*\s-]*\w{0,4}$/.test(number);

export const isSocialNumber = (number: string): boolean => /^\d{3}-?\d{2}-?\d{4}$/.test(number) || isOnFile(number);

export function isCalendarDay(text: string): boolean {
  const day = new Date(`${text}T00:00:00Z`);
  return /^\d{4}-\d{2}-\d{2}$/.test(text) && !Number.isNaN(day.getTime()) && day.toISOString().startsWith(text);
}

function dayIn(timeZone: string | undefined, now: Date): string {
  const parts = new Intl.DateTimeFormat("en", { timeZone, year: "numeric", month: "2-digit", day: "2-digit" });
  const { year, month, day } = Object.fromEntries(parts.formatToParts(now).map(({ type, value }) => [type, value]));
  return `${year}-${month}-${day}`;
}

export const isPastDay = (text: string): boolean => isCalendarDay(text) && text <= dayIn(undefined, new Date());
export const isFutureDay = (text: string): boolean => isCalendarDay(text) && !isPastDay(text);

/** A zone that is newer than the browser is left out. */
function isKnownZone(zone: string): boolean {
  try {
    return !!dayIn(zone, new Date(0));
  } catch {
    return false;
  }
}

const zonesByCountry = new Map<string, string[]>();

export function timeZonesOf(requirements: ProfileRequirements | undefined): string[] {
  const code = requirements?.countryCode ?? "";
  const zones = zonesByCountry.get(code) ?? getCountry(code)?.timezones.filter(isKnownZone) ?? [];
  zonesByCountry.set(code, zones);
  return zones;
}

/** A start date may be today anywhere in the country, unless its zone is named. */
export function latestBusinessToday(
  profile: Application,
  requirements?: ProfileRequirements,
  now = new Date(),
): string {
  const chosen = businessOf(profile).business_start_date_time_zone;
  const all = timeZonesOf(requirements);
  const days = (all.includes(chosen) ? [chosen] : all).map((zone) => dayIn(zone, now));
  return days.toSorted().at(-1) ?? dayIn("UTC", now);
}

/** A share in hundredths of a per cent, in which shares add up exactly; NaN for anything else. */
export const toHundredths = (share: string): number =>
  /^\d+(\.\d{0,2})?$/.test(share.trim()) ? Math.round(Number(share) * 100) : Number.NaN;
