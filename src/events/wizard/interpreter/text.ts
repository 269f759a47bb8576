/**
 * Finds, replaces and cuts phrases in text as whole words, by way of phrasePattern. That matching
 * minds upper and lower case, so text and phrase must be normalised alike first; asTyped leads
 * back to the spelling of the message and ignores case.
 */
const escape = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");

const patterns = new Map<string, RegExp>();

/** Finds a phrase as whole words, in singular or plural, hyphenated or not. */
function phrasePattern(phrase: string, before = ""): RegExp {
  const id = `${before}|${phrase}`;
  let pattern = patterns.get(id);
  if (!pattern) {
    const words = phrase
      .split(/[\s-]+/)
      .filter(Boolean)
      .map(escape);
    // "vip table" also finds "vips-tables". The lookarounds stand in for \b, which doesn't count
    // "é" as a letter.
    pattern = new RegExp(`(?<![\\p{L}\\p{N}])${before}${words.join("(?:e?s)?[\\s-]+")}(?:e?s)?(?![\\p{L}\\p{N}])`, "u");
    patterns.set(id, pattern);
  }
  return pattern;
}

export const mentions = (text: string, phrase: string): boolean => phrase !== "" && phrasePattern(phrase).test(text);

export const mentionsAny = (text: string, phrases: readonly string[]): boolean =>
  phrases.some((phrase) => mentions(text, phrase));

/**
 * A function as the replacement keeps "$&" in a name from being read as a pattern. Only the first
 * match is replaced.
 */
export const replacePhrase = (text: string, phrase: string, by: string): string =>
  text.replace(phrasePattern(phrase), () => by);

export const cutPhrase = (text: string, phrase: string): string => replacePhrase(text, phrase, " ");

export const textAfter = (text: string, phrase: string): string | undefined => {
  const match = phrasePattern(phrase).exec(text);
  return match ? text.slice(match.index + match[0].length) : undefined;
};

/**
 * Up to three words may stand between, but not "and", "but" or "with": "no parking but vip"
 * doesn't negate "vip".
 */
const NEGATION =
  "(?:no|not|without|never|skip|except|minus|isn't|aren't|won't|don't|doesn't|didn't|can't|cannot)(?:\\s+(?!and\\b|but\\b|with\\b)[\\p{L}']+){0,3}\\s+";

/** "no VIP tables", "we don't need parking": the phrase is named to say that it isn't wanted. */
export const isNegated = (text: string, phrase: string): boolean => phrasePattern(phrase, NEGATION).test(text);

export const wordsOf = (text: string): string[] => text.match(/[\p{L}\p{N}][\p{L}\p{N}'&-]*/gu) ?? [];

/** The organiser's own spelling of a piece of the normalised message. */
export function asTyped(piece: string, message: string): string {
  const found = sliceOf(message, piece);
  if (found !== undefined) return found;
  // Without a match for the whole piece, each word is looked up on its own.
  return piece
    .split(" ")
    .map((word) => sliceOf(message, word) ?? word)
    .join(" ");
}

function sliceOf(message: string, piece: string): string | undefined {
  const at = new RegExp(`(?<![\\p{L}\\p{N}])${escape(piece)}(?![\\p{L}\\p{N}])`, "iu").exec(message);
  return at?.[0];
}
