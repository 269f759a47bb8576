/*
 * Reads a sentence about a site into a rule that the survey can test, by patterns alone. It first
 * looks for places the sentence means, then tries the kinds of rule in a fixed order, and the
 * first that fits wins. What remains after fillers, numbers and, for most kinds, the places' names
 * is taken as words for traders.
 */
import { isPitch } from "../../../src/site/pitches.ts";
import type { MapPlaceRow } from "../map-places.ts";

interface Words {
  words: string[];
}

export interface RuleParams {
  traders?: Words;
  others?: Words;
  /** Ids of places. */
  items?: number[];
  zone_id?: number | null;
  metres?: number | null;
  max?: number;
  amps?: number;
}

/**
 * The order matters: a word's index plus one is its value.
 */
const NUMBERS = ["one", "two", "three", "four", "five", "six", "seven", "eight", "nine", "ten"];
/**
 * Words that say nothing about which traders are meant. They are in lower case, so text must be
 * too before wordsIn sees it.
 */
const FILLERS = new Set(
  `a all allow allowed and any apart are at away be by can clear close each every for from have in is keep least let max
  maximum metre metres more most must near need next no not of on only or other our put site stall stalls stand stands
  than that the their them there to together trader traders truck trucks up van vans we with within`.split(/\s+/),
);

const wordsIn = (text: string): Words => ({
  words: (text.match(/[\p{L}&']{2,}/gu) ?? []).filter((word) => !FILLERS.has(word) && !NUMBERS.includes(word)),
});

/** "Coffees" and "coffee" are one word. */
export const stemOf = (word: string): string => word.toLowerCase().replace(/(?<=\w{2})s$/, "");

/** The number that stands between two patterns, in figures or in words. */
function numberIn(text: string, before: string, after = ""): number | undefined {
  const [, found] = new RegExp(`${before}\\b(\\d+|${NUMBERS.join("|")})\\s*${after}\\b`).exec(text) ?? [];
  // "three" has index 2 and gives 3. "250" isn't in the list, so -1 + 1 is 0 and the figures are
  // read instead.
  return found === undefined ? undefined : NUMBERS.indexOf(found) + 1 || Number(found);
}

/** What Orin makes of a rule in somebody's own words; nothing where she finds no trader or place in it. */
export function readRule(text: string, places: MapPlaceRow[]): { kind: string; params: RuleParams } | undefined {
  const said = text.toLowerCase();
  // A place's name says more than a word that means all places with a symbol, such as "the bars".
  const named = places.filter(({ name }) => said.includes(name.toLowerCase()));
  // An icon's first underscore is read as a space. Pitches are left out, so they can be meant only
  // by name.
  const shown = places.filter(
    (place) => !isPitch(place) && said.includes(stemOf(place.icon?.replace("_", " ") ?? "—")),
  );
  const meant = named.length ? named : shown;
  const items = meant.map(({ id }) => Number(id));
  // Takes the places out of the sentence, or "market" in "drink traders in the Market lane" would
  // pass for a kind of trader; only "drink" is left.
  const rest = meant.reduce((left, { name, icon }) => {
    return left.replace(name.toLowerCase(), "").replace(stemOf(icon?.replace("_", " ") ?? "—"), "");
  }, said);

  const zone = meant.find(({ kind }) => kind === "area");
  if (zone) {
    const zone_id = Number(zone.id);
    // Asked before the cap, because "up to 20 amps" would also read as at most 20 traders.
    const amps = numberIn(said, "", "(?:a|amps?)");
    if (amps !== undefined) return { kind: "power_supply", params: { zone_id, amps } };
    const max = numberIn(said, "(?:no more than|at most|up to|max|maximum|only|limit.*) ");
    if (max !== undefined) return { kind: "zone_cap", params: { zone_id, traders: wordsIn(rest), max } };
  }

  // Null means that no distance was given; the survey then uses its own limit.
  const metres = numberIn(said, "", "(?:m|met(?:re|er)s?)") ?? null;
  // Comes before nearness, so a sentence with both "nothing" and "within" keeps the place clear.
  if (items.length && /\b(clear|free|block|nothing|nobody)\b/.test(said))
    return { kind: "keep_clear", params: { items } };
  if (items.length && /\b(near|next to|close to|beside|by|within)\b/.test(said))
    return { kind: "keep_near", params: { traders: wordsIn(rest), items, metres } };

  // "mulled wine at least 30 m from coffee" gives mulled and wine on one side and coffee on the
  // other. Without "from" the second side stays empty.
  const [some = "", others = ""] = said.split(/\bfrom\b/);
  const traders = wordsIn(some);
  return /\b(apart|away|from|together)\b/.test(said) && traders.words.length
    ? { kind: "keep_apart", params: { traders, others: wordsIn(others), metres } }
    : undefined;
}
