/** How the console's line about a missing text begins. The tests fail on it. */
export const MISSING_TEXT = "Missing text:";

/** The keys that were shown in place of a text. */
export const missingTexts = new Set<string>();

/** The key was made from a field that the server left out, such as `states.${state}`. */
const isOfNothing = (key: string) => /(^|\.)(undefined|null)?$/.test(key);

/** A word of the server's that is new to the catalogues: "states.newly_invented" shows as "Newly invented". */
function inWords(key: string): string {
  const [word = ""] = key.split(/[.:]/).slice(-1);
  const words = word.replaceAll(/([a-z\d])([A-Z])|[_-]+/g, "$1 $2").toLowerCase();
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** Options for i18next: a key that no catalogue has is reported once, and shown in words. A missing value is "—". */
export const reportingMissingTexts = {
  parseMissingKeyHandler(key: string, fallback?: string): string {
    if (fallback !== undefined) return fallback;
    if (isOfNothing(key)) return "—";
    if (!missingTexts.has(key)) console.error(`${MISSING_TEXT} ${key}`);
    missingTexts.add(key);
    return inWords(key);
  },
  /** A text that the server chose, without the value for it. One that is given as undefined leaves nothing. */
  missingInterpolationHandler: (_text: string, [, name]: RegExpMatchArray, options: object): string =>
    name!.trim() in options ? "" : "—",
};
