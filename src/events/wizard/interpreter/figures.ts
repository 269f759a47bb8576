import { hideDates } from "./dates";
import { ROW_NOUN } from "./goods";
import { CURRENCY_CODES } from "./normalise";
import { EVENT_NAMES, PEOPLE } from "./words";

/** The numbers of a clause, each with what it stands for. */
export interface Figures {
  price?: string;
  /** How many are sold. */
  quantity?: string;
  /** How many come, or fit in. */
  people?: string;
  /** How many one table or group is for. */
  seats?: string;
  days?: string;
  /** What stands around the price, without the figures. The numbers of a name stay in it. */
  before: string;
  after: string;
  /** Whether the price has neither a currency nor "free". */
  isBarePrice: boolean;
  /** Whether a number stands for nothing known. Then the others aren't sure either. */
  isUnclear: boolean;
}

const MONEY_WORD = `(?:dollars?|pounds?|quid|euros?|bucks|yen|rupees|${CURRENCY_CODES})(?![a-z])`;
/** An amount with its currency. */
export const PRICE = `(?:[$£€¥₹] ?\\d+(?:[.,]\\d+)*|\\d+(?:[.,]\\d+)* ?${MONEY_WORD})`;
/** Beside these words a number is a price also without one. */
export const SAYS_PRICE = /\b(?:tickets?|entry|admission|prices?|costs?|each|pp|per person|a head)\b/;

const NUMBER = "(\\d{1,3}(?:,\\d{3})+(?:\\.\\d+)?|\\d+(?:[.,]\\d{1,2})?)(?!(?!pp\\b)[\\w%+]|[.,:/-][^\\s,])";
const START = "(?<![\\w.,:/-]|[$£€¥₹] ?)";
const EACH = " ?(each|a pop|pp|(?:per|a) (?:person|head|ticket|seat|guest|place|spot|cover))?(?![\\w-])";

const CHANGED_PRICE = new RegExp(
  `(?<=\\b(?:change|raise|lower|increase|reduce) .*)from [$£€¥₹]?[\\d.,]+ to [$£€¥₹]?${NUMBER}`,
);
const FREE = /(?<![\w-]|feel )free(?: of charge)?(?![\w-])/;
const PRICES = [
  new RegExp(`(?<![\\w-])[$£€¥₹] ?${NUMBER}${EACH}`),
  new RegExp(`${START}${NUMBER} ?${MONEY_WORD}${EACH}`),
  FREE,
];
const BARE_PRICE = new RegExp(
  `${START}(?<!\\b(?:table|booth|group)s? for (?=\\d\\d?$))${NUMBER}${EACH}(?:$|(?= (?:in advance|(?:on|at) the)\\b))`,
);

/** "Tables of 8", "a booth for 6 people", "group of 4"; the last number of "a table for 300" is its price. */
const SEATS = new RegExp(
  `(?<=\\b(?:table|booth|family|group|team)s?(?: tickets?)? )(?:(?:of|seating) |for (?=\\d+\\b.*[\\d¤]|\\d+ ${PEOPLE}))(\\d\\d?)\\b(?: ${PEOPLE})?`,
);
const DAYS = /(?<![\w.,-])(\d+)[\s-]days?\b/;
const OF_A_PART = `(?! (?:(?:max(?:imum)?|${PEOPLE}) )?(?:per|an?|each|(?:in|to) (?:each|an? (?:team|table|group))|tickets?)\\b)`;
const SPAN =
  "(?:hours?|hrs?|minutes?|mins?|days?|evenings?|nights?|weeks?|months?|years?|sessions?|lessons?|courses?)\\b";
const GUESTS = [
  new RegExp(
    `(?<!\\bmin(?:imum)? (?:of )?)${START}${NUMBER}(?=[ -](?:(?!for |of |and |to |x )[a-z]+ )?${PEOPLE}\\b${OF_A_PART})`,
  ),
  new RegExp(
    `\\b(?:capacity|cap|room for|space for|holds|fits|expecting|(?<!\\b(?:of|for) )(?:max(?:imum)?|up to))(?: of| is)? ${NUMBER}${OF_A_PART}`,
  ),
  new RegExp(`${START}${NUMBER} (?:capacity|cap|max(?:imum)?)\\b${OF_A_PART}`),
  new RegExp(`^(?:only |just )?${NUMBER} tickets(?: available| in total)?$`),
  // "Jazz night for 200", "meetup for 50 developers"
  new RegExp(
    `(?<=\\b(?:${EVENT_NAMES.join("|")})s?[ §]+)for ${NUMBER}(?! ${SPAN})(?= (?:in|at|on|with)\\b| ?§|(?: [a-z]+)?$)`,
  ),
];
const QUANTITIES = [
  new RegExp(
    `\\b(?:first|next|last|only|just|quantity|allocation|allocate|cap(?:ped at)?|limit(?:ed to)?) ${NUMBER}(?: (?:tickets|available|of them))?`,
  ),
  new RegExp(`${START}${NUMBER} (?:x )?(?=(?:[a-z'#-]+ ){0,4}?${ROW_NOUN}\\b)`),
  new RegExp(
    `^(?:(?:add|sell|make it|with|an?|another|the) )*${NUMBER} (?:x )?(?!each|pp|per |an? |(?:in|to) |${PEOPLE}\\b|(?:on|at) the |${SPAN})(?=[a-z¤])`,
  ),
];

/** "2 tickets for £35": the price is that of all together. */
const BUNDLE = /(?<![\w.,#-])\d (?:(?!x |at |days? )[a-z]+ )+(?:¤|\d+$)/;

/** "Under 12s", "12 and under", "kids 4-12": how old somebody is. */
export const AGES =
  /\b(?:under|over|below|aged?) \d\d?(?:'?s)?|\b(?:kids|children|aged?|ages) \d\d? ?(?:-|to) ?\d\d?|\b\d\d? (?:and|&|or) (?:under|over|up|younger|older)\b|\b\d\d\+/g;

/** "Tier 2", "under 12s", "10k", "3 day pass": these numbers count nothing. */
const IN_NAMES = new RegExp(
  `${AGES.source}|\\b(?:tier|phase|wave|release|zone|block) \\d\\b|\\b\\d(?:st|nd|rd) (?=release|tier|phase|wave)|\\b\\d+ ?(?:km?|miles?)\\b(?! ${PEOPLE})|(?<![\\w$£€¥₹.,])\\d+[ -](?:day|class) (?=pass|ticket)`,
  "g",
);

/** Finds a place for every number of a clause that isn't part of one of the names. */
export function readFigures(clause: string, names: readonly string[] = []): Figures {
  const hideDigits = (name: string) => name.replace(/\d/g, "#");
  let rest = names.reduce((text, name) => text.replace(name, hideDigits), clause).replace(IN_NAMES, hideDigits);
  let isForOne = false;
  const take = (patterns: readonly RegExp[], mark = " ") => {
    const match = patterns.map((pattern) => pattern.exec(rest)).find(Boolean);
    if (!match) return undefined;
    const end = match.index + match[0].length;
    rest = `${rest.slice(0, match.index)}${mark.padEnd(match[0].length)}${rest.slice(end)}`;
    isForOne ||= match[2] !== undefined && !(match[2] === "each" && /\btables?\b/.test(clause));
    return toAmount(match[1] ?? "0");
  };

  const marked = take([CHANGED_PRICE, ...PRICES], "¤");
  rest = hideDates(rest);
  const seats = SEATS.exec(rest)?.[1] ?? (/\bcouples?\b(?! of)/.test(rest) ? "2" : undefined);
  rest = rest.replace(SEATS, hideDigits);
  const isBundle = BUNDLE.test(rest);
  const days = take([DAYS]);
  const people = take(GUESTS);
  const quantity = take(QUANTITIES);
  const price = marked ?? take([BARE_PRICE], "¤");
  const words = rest.replace(/#/g, (_, i: number) => clause.charAt(i));
  const [before = "", after = ""] = words.split("¤");
  return {
    price,
    seats,
    days,
    people,
    quantity,
    before,
    after,
    isBarePrice: price !== undefined && marked === undefined,
    // What a person pays at a table isn't what the table costs.
    isUnclear: /\d/.test(rest) || (price !== "0" && FREE.test(rest)) || isBundle || (isForOne && seats !== undefined),
  };
}

function toAmount(written: string): string {
  const isDecimalComma = /^\d+,\d{1,2}$/.test(written);
  return String(Number(isDecimalComma ? written.replace(",", ".") : written.replaceAll(",", "")));
}
