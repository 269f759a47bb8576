import { countryName, findCountry } from "@/kernel/places/countries";
import { groupBy } from "@/kit/values/group-by";
import type { Position } from "../map/map-points";

export type PlaceLevel = "city" | "region" | "country";
export type Located = Position & Record<PlaceLevel, string>;

export interface Place {
  key: string;
  name: string;
  /** The region and the country, where another place of the list has the same name. */
  within: string;
  total: number;
  positions: Position[];
}

/** Buyers type "bristol " and "BRISTOL". Short capitals, such as "USA", are meant. */
function normalizeLocationName(typed: string): string {
  const name = typed.trim().replaceAll(/\s+/g, " ");
  const isCareless = name === name.toLowerCase() || (name === name.toUpperCase() && name.length > 3);
  return isCareless ? name.toLowerCase().replaceAll(/(?<=^|[ -])\p{L}/gu, (letter) => letter.toUpperCase()) : name;
}

const LEVELS: PlaceLevel[] = ["city", "region", "country"];

/**
 * The places of one level, the busiest first, with the countries in the user's language. Namesakes in different regions
 * or countries stay apart.
 */
export function placesOf(records: readonly Located[], level: PlaceLevel, locale: string): Place[] {
  const levels = LEVELS.slice(LEVELS.indexOf(level));
  const keyOf = (record: Located) =>
    levels.map((each) => record[each].trim().replaceAll(/\s+/g, " ").toLowerCase()).join("|");
  function nameOf(record: Located, each: PlaceLevel): string {
    const country = each === "country" && findCountry(record.country);
    return country ? countryName(country, locale) : normalizeLocationName(record[each]);
  }
  const named = records.filter((record) => record[level].trim());
  const places = groupBy(named, keyOf).map(([key, positions]) => {
    const [name = "", ...around] = levels.map((each) => nameOf(positions[0]!, each));
    return { key, name, within: around.filter(Boolean).join(", "), total: positions.length, positions };
  });
  return groupBy(places, ({ name }) => name)
    .flatMap(([, same]) => (same.length > 1 ? same : { ...same[0]!, within: "" }))
    .sort((a, b) => b.total - a.total);
}

export const fullNameOf = ({ name, within }: Place): string => (within ? `${name}, ${within}` : name);
