import { MONTH, PEOPLE, ROW_NOUN, SPAN, UNIT, WEEKDAY } from "./words";
import { CURRENCY_CODES, isNegated, mentions, wordsOf } from "./text";

/** A number as people write it: 1,500 or 12.50 or 12,50 or 2k. */
export const NUMBER = "(\\d{1,3}(?:,\\d{3})+(?:\\.\\d+)?|\\d+[.,]\\d{1,2}(?!\\d)|\\d+(?:\\.\\d+)?)(?!\\d)(k\\b)?";
const SIGN = "[$£€¥₹]";
export const CURRENCY_WORD = `(?:dollars?|pounds?|quid|euros?|bucks|yen|rupees|${CURRENCY_CODES})\\b`;
const NOT_A_UNIT = `(?!\\d|[.,:/]\\d|\\s*-?\\s*${UNIT}(?![a-z]))`;
/** "February 1", "1 February 2027": the last number is no price. */
const NOT_IN_A_DATE = `(?<!\\b${MONTH} (?:\\d+ )?)`;
/** Filler between the words of a pattern that can't hide another number. */
const GAP = "[^\\d]{0,24}?";

const pattern = (source: string) => new RegExp(source, "d");

interface FoundAmount {
  value: string;
  index: number;
  length: number;
}

/** The first match of the patterns, in their order. A number behind a minus sign counts only when signs are allowed. */
function findAmount(text: string, patterns: readonly RegExp[], { signed = false } = {}): FoundAmount | undefined {
  for (const each of patterns) {
    const match = each.exec(text);
    const written = match?.[1];
    const index = match?.indices?.[1]?.[0];
    if (!written || index === undefined) continue;
    const isNegative = text
      .slice(0, index)
      .trimEnd()
      .replace(/[$£€¥₹]$/, "")
      .endsWith("-");
    if (isNegative && !signed) continue;
    const length = written.length + (match[2]?.length ?? 0);
    const value = readNumber(written) * (match[2] ? 1000 : 1);
    return { value: `${isNegative ? "-" : ""}${value}`, index, length };
  }
  return undefined;
}

function readNumber(written: string): number {
  const isDecimalComma = /^\d+,\d{1,2}$/.test(written);
  return Number(isDecimalComma ? written.replace(",", ".") : written.replaceAll(",", ""));
}

/** The first number of a text, as a number. */
export function amountIn(text: string): number | undefined {
  const [, written, thousands] = new RegExp(NUMBER).exec(text) ?? [];
  return written === undefined ? undefined : readNumber(written) * (thousands ? 1000 : 1);
}

const FROM_TO = `\\bfrom\\s+${SIGN}?[\\d.,]+\\s+to\\s+${SIGN}?${NUMBER}${NOT_A_UNIT}`;
const MARKED_PRICE = [pattern(`${SIGN}\\s?${NUMBER}`), pattern(`${NUMBER}\\s?(?:${SIGN}|${CURRENCY_WORD})`)];
const SPOKEN_PRICE = [
  pattern(`\\b(?:at|for|to|priced?(?: at)?|costs?|costing|is|are|=)\\s+-?${NUMBER}${NOT_A_UNIT}(?!\\s*${ROW_NOUN})`),
];
const BARE_PRICE = [
  pattern(`(?<![\\w.,:/-])${NOT_IN_A_DATE}(?!\\d+k\\b)-?${NUMBER}${NOT_A_UNIT}(?!\\s*x?\\s*${ROW_NOUN})`),
];

const ANY_PRICE = [pattern(FROM_TO), ...MARKED_PRICE, ...SPOKEN_PRICE, ...BARE_PRICE];
/** Where a count can start: not inside a number, and not behind a currency sign. */
const COUNT = `(?<![\\w$£€¥₹.,])${NUMBER}`;

export const EACH = "(?:each|pp|per (?:person|head|ticket)|a (?:head|ticket|pop))";
const ENTRY_PRICE = [
  pattern(`\\b(?:change|raise|lower|increase|reduce)\\b.*${FROM_TO}`),
  ...MARKED_PRICE,
  pattern(
    `\\b(?:tickets?|entry|admission|prices?|priced|costs?|costing)\\b${GAP}(?<![\\d-])${NOT_IN_A_DATE}${NUMBER}${NOT_A_UNIT}`,
  ),
  pattern(`${NUMBER}\\s+${EACH}\\b`),
  // "The concert is at 8"
  pattern(`\\bat\\s+(?!(?:\\d|1[0-2])(?!\\d))${NUMBER}${NOT_A_UNIT}(?!\\s*[a-z])`),
];

/** An amount with its currency. */
export const markedPrice = (text: string) => findAmount(text, MARKED_PRICE);

/** A price that the words around it mark as one. */
export const statedPrice = (text: string) => findAmount(text, [...MARKED_PRICE, ...SPOKEN_PRICE]);

/** Any number that could be a price, for text that is known to speak of one. */
export const anyPrice = (text: string) => findAmount(text, ANY_PRICE);

/** "0" where the text says that something costs nothing. */
export const freePrice = (text: string) => (mentions(text, "free") && !isNegated(text, "free") ? "0" : undefined);

export const entryPrice = (text: string) => findAmount(text, ENTRY_PRICE);

/** "For 6 year olds", "up to 2 hours", "maximum 6 per booking", "for £20" */
const NOT_GUESTS = `(?!\\s*-?\\s*(?:\\+|${SIGN}|(?:${CURRENCY_WORD}|${SPAN}|each|per|an?)\\b))`;
const CAPACITY = [
  // "10 rows of 12 seats" are more.
  pattern(`(?<!\\d (?:x|[a-z]+ of) )${COUNT}[\\s-]+(?:(?!per |a |car |parking )[a-z]+\\s+)?${PEOPLE}\\b`),
  pattern(
    `\\b(?:capacity|class size|^cap(?= (?:of |is )?\\d)|room for|space for|up to|holds|fits|expecting|expect)\\b${GAP}${NUMBER}${NOT_GUESTS}`,
  ),
];
const LOOSE_CAPACITY = [
  pattern(`\\bfor\\s+(?:about |around |roughly |some )?${NUMBER}${NOT_GUESTS}`),
  pattern(`${COUNT}[\\s-]+(?:tickets?|cap|seat(?:er)?)\\b`),
  pattern(`${COUNT}\\s+(?:[a-z]+\\s+)?(?:max|maximum|in total|on board)\\b`),
  pattern(`\\b(?:max|maximum|limit|seats)\\s+${NUMBER}${NOT_A_UNIT}${NOT_GUESTS}`),
  pattern(`^(?:please )?(?:make|set) (?:it|that) (?:to )?${NUMBER}$`),
];

/** "Teams of up to 6", "max 8 per team", "minimum 6 people": how many belong together or have to come. */
const PARTY =
  /\b(?:teams?|groups?)(?: size)?(?: of)?(?: up to| max\w*)? \d+(?: ?(?:-|to|or) ?\d+)?|(?:\bmax\w* )?\b\d+ (?:[a-z]+ )?(?:per|an?|in each|to an?) (?:team|group)\b|\bmin(?:imum)?(?: of)? \d+(?: [a-z]+(?=,| max|$))?/g;

/** How many people come. Only a clause about the event as a whole may say so loosely ("for 80 developers"). */
export const capacityIn = (text: string, isLoose: boolean) => {
  if (/\b(?:table|booth)s?\b|\bfirst \d/.test(text) && !/\bcapacity\b/.test(text)) return undefined;
  const found = findAmount(text.replace(PARTY, " "), isLoose ? [...CAPACITY, ...LOOSE_CAPACITY] : CAPACITY);
  return found && Number.isInteger(Number(found.value)) ? found.value : undefined;
};

export function daysIn(text: string): string | undefined {
  if (/\b(?:one|single)[\s-]day\b(?!\s*(?:tickets?|pass))/.test(text)) return "1";
  const counted = /(?<!\bin )\b(\d+)[\s-]+days?\b(?!\s*(?:tickets?|pass))/.exec(text);
  if (counted) return counted[1];
  return /\bweekend\b(?!\s*(?:tickets?|pass|[$£€¥₹]))/.test(text) ? "2" : undefined;
}

const ON_DAY = "(\\d\\d?)(?:st|nd|rd|th)?(?!\\d|[:.]\\d| ?[ap]m\\b)";
const TO_DAY = `\\s?(?:-|to|through|thru|until|till|and|&)\\s?(?:${WEEKDAY},? )?`;
/** Sales go on "until Friday 1 October". */
const NOT_ITS_DATE = `(?<!\\b(?:from|until|till|by|before|sale|start\\w*|begin\\w*) (?:on )?(?:${WEEKDAY},? )?)`;
const DATES = new RegExp(
  [
    `${NOT_ITS_DATE}\\b${MONTH} ${ON_DAY}(?:${TO_DAY}(?:${MONTH} )?${ON_DAY})?`,
    `${NOT_ITS_DATE}(?<!\\d(?:,| and| &| to|-)? ?)\\b${ON_DAY}(?:${TO_DAY}${ON_DAY})? (?:of )?${MONTH}\\b`,
    `${NOT_ITS_DATE}(?<![\\d/])\\d\\d?/\\d\\d?(?:/\\d+)?(?![\\d/])`,
  ].join("|"),
  "g",
);

/** How many days an event lasts by its dates: one on "Saturday October 16", three on "July 16-18". */
export function daysByDate(text: string): string | undefined {
  const [date, another] = [...text.matchAll(DATES)];
  if (!date || another) return undefined;
  const [from = 0, to] = date.slice(1).flatMap((day) => (day ? Number(day) : []));
  if (to) return to > from ? String(to - from + 1) : undefined;
  const weekdays = new Set(text.match(new RegExp(WEEKDAY, "g")));
  const isOneOfSeveral = weekdays.size > 1 || /^, \d\d?(?:,| and) /.test(text.slice(date.index + date[0].length));
  return daysIn(text) ?? (isOneOfSeveral ? undefined : "1");
}

const LIMIT = pattern(`\\b(?:quantity|allocation|allocate|cap|capped at|limit|limited to)\\b[^\\d]{0,24}${NUMBER}`);
/** "For the first 50", unlike "for the first 2 weeks". */
const FIRST_ONES = pattern(`\\bfirst ${NUMBER}(?: ${PEOPLE}\\b|${NOT_A_UNIT})`);
const NAME_WORDS = "(?:(?!with |for |at )[a-zà-ÿ0-9'-]+\\s+)";
const COUNTED_ROWS = pattern(`${COUNT}${NOT_A_UNIT}\\s*x?\\s+${NAME_WORDS}{0,4}?${ROW_NOUN}\\b`);

/** How many of a row are sold: "50 VIP tickets", "limited to 50". The 2 of a row named "Tier 2" is no quantity. */
export function rowQuantity(clause: string, rowName: string): FoundAmount | undefined {
  const nameWords = wordsOf(rowName);
  const named = nameWords.length > 0 ? [pattern(`${COUNT}\\s*x?\\s+${nameWords.join("\\W+")}`)] : [];
  const found = findAmount(clause, [COUNTED_ROWS, LIMIT, FIRST_ONES, ...named]);
  return found && !nameWords.includes(clause.slice(found.index, found.index + found.length)) ? found : undefined;
}

const ADDED_ROWS = [
  pattern(`^\\s*(?:an?|another)?\\s*${NUMBER}${NOT_A_UNIT}\\s*x?\\s+${NAME_WORDS}{0,4}?${ROW_NOUN}\\b`),
  pattern(`\\bwith\\s+${NUMBER}\\s+${NAME_WORDS}{0,2}?${ROW_NOUN}\\b`),
  LIMIT,
];

export const addedQuantity = (text: string) => findAmount(text, ADDED_ROWS);

/** "tables of 8", "a booth for 6 people at 300"; the last number of "a table for 300" is its price. */
export const TABLE_SIZE =
  /(?<=\b(?:table|booth)s? )(?:(?:of|seating) (\d\d?)\b|for (\d\d?)\b(?=.*\d| (?:people|persons|guests)))(?: (?:people|persons|guests|seats))?/;

export function tableSeats(clause: string): string | undefined {
  const match = TABLE_SIZE.exec(clause);
  return match?.[1] ?? match?.[2];
}

/** Of "£85 each at tables of 10" the price is a seat's. */
export const BEFORE_SEATING =
  "\\s(?=(?:(?:seated|sitting) )?(?:at|on|around) (?:an? )?(?:[a-z]+ )?tables? (?:of|for|seating) \\d)";

/** "12 tables of 10 at £85 per person" doesn't say what a table costs. */
export const isPriceOfSeat = (clause: string): boolean =>
  /\b(?:(?:per|a) (?:person|head|seat|guest|place)|pp)\b/.test(clause);

/** One clause sets one price, unless it says which to change to which. */
export const hasSecondPrice = (clause: string): boolean =>
  (clause.match(/[$£€¥₹] ?\d/g)?.length ?? 0) > 1 && !/\bfrom\b.*\bto\b|\binstead of\b/.test(clause);

export const cutAmount = (text: string, found: FoundAmount | undefined): string =>
  found ? `${text.slice(0, found.index)} ${text.slice(found.index + found.length)}` : text;
