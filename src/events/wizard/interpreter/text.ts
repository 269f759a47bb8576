/** Plain text functions of the interpreter: one spelling for what people type, and tests for whole words. */

const NUMBER_WORDS: Record<string, number> = {
  one: 1,
  two: 2,
  three: 3,
  four: 4,
  five: 5,
  six: 6,
  seven: 7,
  eight: 8,
  nine: 9,
  ten: 10,
  eleven: 11,
  twelve: 12,
  fifteen: 15,
  sixteen: 16,
  eighteen: 18,
  twenty: 20,
  thirty: 30,
  forty: 40,
  fifty: 50,
  sixty: 60,
  seventy: 70,
  eighty: 80,
  ninety: 90,
  hundred: 100,
  thousand: 1000,
};
export const CURRENCY_CODES = "kr|usd|gbp|eur|aud|cad|nzd|sgd|chf|sek|nok|dkk|pln|czk|zar|aed|jpy|inr";

const NUMBER_WORD = `(?:${Object.keys(NUMBER_WORDS).join("|")})`;
const COUNTED =
  "people|adults|children|kids|guests|persons|attendees|seats|places|tickets?|tables?|booths?|days?|pounds|dollars|euros|quid";
const WRITTEN_NUMBER = new RegExp(
  `\\b(?:a (?=hundred|thousand))?${NUMBER_WORD}(?:[\\s-]+(?:and[\\s-]+)?${NUMBER_WORD})*\\b(?=([\\s-]+(?:[a-z]+\\s+)?(?:${COUNTED})\\b)?)`,
  "g",
);

/** "1.250", "£1'250" */
const MARKED_THOUSANDS = /(?<![\w.,'])[1-9]\d{0,2}(?:[.']\d{3})+(?![\d'])/g;
/** "1 250"; but "£20 200 people" are two numbers. */
const SPACED_THOUSANDS = /(?<![\w$£€¥₹.,]|[$£€¥₹] )[1-9]\d{0,2}(?: \d{3})+(?!\d|[.,]\d)/g;

const AT_THE_DOOR = "\\b(?:(?:on|at) the night|door|gate)\\b";
/** "£10 online, £12 on the door": bought beforehand, and not watched at home. */
const SOLD_ONLINE = new RegExp(`\\bonline\\b(?=[^\\n]*${AT_THE_DOOR})|(?<=${AT_THE_DOOR}[^\\n]*)\\bonline\\b`, "g");

/** Lower case, straight quotes, plain dashes, plain digits for numbers and the currency sign before its amount. */
export function normalise(text: string): string {
  return text
    .normalize("NFC")
    .toLowerCase()
    .replace(/[“”„«»]/g, '"')
    .replace(/[‘’]/g, "'")
    .replace(/(^|\s)'([^'\n]+)'(?=$|[\s,.!?])/g, '$1"$2"')
    .replace(/[–—−]/g, "-")
    .replace(/^\s*[-*•]\s+/gm, "")
    .replace(/[^\S\n]+/g, " ")
    .replace(MARKED_THOUSANDS, (number) => number.replaceAll(/[.']/g, ""))
    .replace(SPACED_THOUSANDS, (number) => number.replaceAll(" ", ""))
    .replace(/(?<![\w.,/:-])(\d\d)p\b/g, "£0.$1")
    .replace(/\b(\d+) (?:and|or|&) (?:over|above|older|up)\b/g, "$1+")
    .replace(/(\d)[,.:]-(?!\d)/g, "$1")
    .replace(/\bu(\d\d?)s?\b/g, "under $1s")
    .replace(/\b(?:a )?(?:tenner|(fiver))\b/g, (_, isFive) => (isFive ? "5 quid" : "10 quid"))
    .replace(new RegExp(`\\b(${CURRENCY_CODES}) ?(\\d[\\d.,]*)(?<![.,])`, "g"), "$2 $1")
    .replace(/\bno (?:charge|cost|fee)\b/g, "free")
    .replace(SOLD_ONLINE, "advance")
    .replace(/ @ (?=[$£€¥₹\d])/g, " at ")
    .replace(/\b(incl|max|min|approx)\. (?=[a-z\d])/g, "$1 ")
    .replace(WRITTEN_NUMBER, writtenNumber)
    .replace(/(?<=\b(?:table|booth|family|group)s?(?: tickets?)? (?:of|for) )[a-z]+/g, (word) =>
      String(NUMBER_WORDS[word] ?? word),
    )
    .replace(/(?<![\w$£€¥₹.,])(\d[\d.,]*) ?([$£€¥₹])(?! ?\d)/g, "$2$1")
    .trim();
}

function writtenNumber(words: string, counted: string | undefined): string {
  const parts = words.split(/[\s-]+/).filter((word) => word !== "and" && word !== "a");
  const isLarge = parts.some((word) => word === "hundred" || word === "thousand");
  const isOne = parts.join() === "one";
  if (isOne || (!isLarge && !counted)) return words;
  let total = 0;
  let current = 0;
  for (const part of parts) {
    const value = NUMBER_WORDS[part] ?? 0;
    if (value === 1000) {
      total += (current || 1) * value;
      current = 0;
    } else current = value === 100 ? (current || 1) * value : current + value;
  }
  return String(total + current);
}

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
    pattern = new RegExp(`(?<![\\p{L}\\p{N}])${before}${words.join("(?:e?s)?[\\s-]+")}(?:e?s)?(?![\\p{L}\\p{N}])`, "u");
    patterns.set(id, pattern);
  }
  return pattern;
}

export const mentions = (text: string, phrase: string): boolean => phrase !== "" && phrasePattern(phrase).test(text);

export const mentionsAny = (text: string, phrases: readonly string[]): boolean =>
  phrases.some((phrase) => mentions(text, phrase));

export const replacePhrase = (text: string, phrase: string, by: string): string =>
  text.replace(phrasePattern(phrase), () => by);

export const cutPhrase = (text: string, phrase: string): string => replacePhrase(text, phrase, " ");

export const textAfter = (text: string, phrase: string): string | undefined => {
  const match = phrasePattern(phrase).exec(text);
  return match ? text.slice(match.index + match[0].length) : undefined;
};

const NEGATION =
  "(?:no|not|without|never|skip|except|minus|isn't|aren't|won't|don't|doesn't|didn't|can't|cannot)(?:\\s+(?!and\\b|but\\b|with\\b)[\\p{L}']+){0,3}\\s+";

/** "no VIP tables", "we don't need parking": the phrase is named to say that it isn't wanted. */
export const isNegated = (text: string, phrase: string): boolean => phrasePattern(phrase, NEGATION).test(text);

export const wordsOf = (text: string): string[] => text.match(/[\p{L}\p{N}][\p{L}\p{N}'&-]*/gu) ?? [];

/** The organiser's own spelling of a piece of the normalised message. */
export function asTyped(piece: string, message: string): string {
  const found = sliceOf(message, piece);
  if (found !== undefined) return found;
  return piece
    .split(" ")
    .map((word) => sliceOf(message, word) ?? word)
    .join(" ");
}

function sliceOf(message: string, piece: string): string | undefined {
  const at = new RegExp(`(?<![\\p{L}\\p{N}])${escape(piece)}(?![\\p{L}\\p{N}])`, "iu").exec(message);
  return at?.[0];
}
