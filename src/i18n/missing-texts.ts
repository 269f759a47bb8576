/** How the console's line about a missing text begins. The tests fail on it. */
export const MISSING_TEXT = "Missing text:";

/** The keys that were shown in place of a text. */
export const missingTexts = new Set<string>();

/** Options for i18next: a key that no catalogue has is still shown, and reported once. */
export const reportingMissingTexts = {
  parseMissingKeyHandler(key: string, fallback?: string): string {
    if (fallback !== undefined) return fallback;
    if (!missingTexts.has(key)) console.error(`${MISSING_TEXT} ${key}`);
    missingTexts.add(key);
    return key;
  },
};
