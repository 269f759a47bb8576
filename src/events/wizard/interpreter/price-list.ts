import type { RowKind } from "../templates/template";
import { amountIn, BEFORE_SEATING, CURRENCY_WORD, EACH, isPriceOfSeat, NUMBER, tableSeats } from "./amounts";
import { wordsOf } from "./text";
import { endsInSold, isNotASetting, isNotForSale, MONTH, NAME_EDGE, PEOPLE, saleKindOf, UNIT, WEEKDAY } from "./words";

/** Something that a description puts a price on. */
export interface Offer {
  /** What it is called, in normalised words; nothing for "tickets £20" and "£20 each". */
  name: string;
  kind: RowKind;
  price: number;
  quantity?: number;
  seats?: string;
  /** The piece of the description that says so. */
  text: string;
}

export interface PriceList {
  offers: Offer[];
  /** What the description says besides. */
  prose: string[];
  /** Amounts that aren't the price of a thing, like a deposit. */
  payments: Offer[];
  /** Amounts and counts that found no place. */
  unread: string[];
}

interface Item {
  text: string;
  before: string;
  after: string;
  price: number;
}

const LONGEST_NAME = 4;
export const IS_EXTRA = /\b(?:extra|add-?ons?|optional)\b|\+\s?[$£€¥₹]/;

/** Reads what a description sells at which price, and leaves the rest as prose. */
export function readPriceList(text: string, isEvent: (text: string) => boolean): PriceList {
  const offers: Offer[] = [];
  const unsure: Offer[] = [];
  const payments: Offer[] = [];
  const prose: string[] = [];
  const unread: string[] = [];
  const areMarked = new RegExp(PRICE).test(text);
  const countsSeveral = [...text.matchAll(COUNTED_PRICE)].length > 1;

  splitPieces(text).forEach((piece, i) => {
    const prices = findPrices(piece, areMarked);
    if (prices.length === 0) prose.push(piece);
    else if (IS_RANGE.test(piece)) unread.push(piece);
    else
      for (const [position, item] of splitItems(piece, prices).entries()) {
        // Of "£12/£8" the second is for somebody who isn't named.
        const isNobodys = position > 0 && `${item.before}${item.after}` === "";
        const isForTwo = /\bfor (?:two|2)$/.test(item.before || item.after) && !IS_PARTY.test(item.text);
        // "Raffle tickets £1 or 6 for £5"
        const isBundle = position > 0 && /^\d\d? for$/.test(item.before);
        if (isNobodys || isForTwo || isBundle || isNotASetting(item.text)) {
          unread.push(item.text);
          continue;
        }
        const { offer, nameAfter, leftOver } = readOffer(item, countsSeveral);
        const kind = IS_EXTRA.test(item.text) ? "addons" : saleKindOf(offer.name);
        if (kind === "tables" && isPriceOfSeat(item.text)) {
          unread.push(item.text);
          continue;
        }
        const isIncluded = kind === "addons" && offer.price === 0;
        // What a description opens with is the event itself: "Jazz night for 200 people £20".
        const isLong = wordsOf(offer.name).length > LONGEST_NAME;
        const isTheEvent = offer.name === "" || (i === 0 && (isLong || isEvent(offer.name)));
        if (isNotForSale(item.text)) payments.push({ ...offer, kind: "tickets" });
        else if (isTheEvent) {
          // "Golf club dinner £45 members £55 guests"
          const name = saleKindOf(nameAfter) === "tickets" && !/\d/.test(nameAfter) ? nameAfter : "";
          offers.push({ ...offer, name, kind: "tickets" });
          const before = offer.quantity ? "" : item.before;
          prose.push([before, offer.price === 0 && "free", !name && item.after].filter(Boolean).join(" "));
        } else if (!isIncluded) {
          (kind ? offers : unsure).push({ ...offer, kind: kind ?? "tickets" });
          if (leftOver) unread.push(leftOver);
        }
      }
  });

  // An event sells something to get in by, whatever that is called. Of several things, any may be an extra.
  const isEntry = ({ name }: Offer) => unsure.length === 1 || isEvent(name);
  const entries = offers.every(({ kind }) => kind === "addons") ? unsure.filter(isEntry) : [];
  offers.unshift(...entries.map((offer) => (unsure.length === 1 ? { ...offer, name: "" } : offer)));
  unread.push(...unsure.filter((offer) => !entries.includes(offer)).map(({ text: unplaced }) => unplaced));
  return { offers, prose: prose.filter((piece) => !countsOffer(piece, offers)), payments, unread };
}

const PRICE = `(?:[$£€¥₹]\\s?${NUMBER}|(?<![\\w.,])${NUMBER}\\s?${CURRENCY_WORD})`;
const PIECE_END = new RegExp(
  [
    "\\n+",
    "[.!?;](?=\\s|$)",
    "(?:(?<!\\d),|,(?!\\d))(?![^()]*\\))",
    // "Prices: adults £10" are two pieces, "Early bird: £8" is one.
    "(?::|\\s-)\\s(?![$£€¥₹]?[\\d.,]*\\d(?:[,;.\\s]*$|[,;\\n]|\\.\\s))",
    // "Tickets £30 with an early bird"
    "(?<=[$£€¥₹]\\s?[\\d.,]*\\d)\\s(?=with (?!(?:[a-z]+ )?(?:id|card)\\b))",
    // "£15 members £20 others 25 places"
    `(?<=[$£€¥₹]\\s?[\\d.,]*\\d[^,;\\n]*)(?<!\\b(?:for|of|with|and|or|to|first|only|max|family|group))\\s(?=\\d+ ${PEOPLE}\\s*(?:$|[,;.\\n]))`,
    "\\s(?=with (?:\\d+ |an? |some )?(?:few )?(?:[a-z-]+ ){0,2}(?:tickets?|tables?|add-?ons?)\\b)",
    BEFORE_SEATING,
  ].join("|"),
);
/** "VIP £45, only 30" */
const LIMIT_PIECE = /,\s(?=(?:only|just|limited to) \d+(?: (?:available|of them|left))?(?:[,;.\n]|$))/g;

/** "£10 before midnight, £15 after", "£25 until 1 December, £35 after" */
const AFTER_THAT = new RegExp(
  `(\\b(?:before|until|till|by) (\\d\\d? ${MONTH}|${MONTH} \\d\\d?|\\S+)\\b.*\\bafter)(?:wards| that)?(?=\\s*(?:$|[,;.\\n$£€¥₹]))`,
  "g",
);

/** "£800 per table (10 seats)" */
const TABLE_SIZE_IN_BRACKETS = new RegExp(`\\b(table|booth)s? \\((?:for )?(\\d\\d?) ${PEOPLE}\\)`, "g");

/** "Family (2 adults + 2 children) £25", "family ticket £25 (2+2)", "family (up to 5) £25" */
const FAMILY_MEMBERS =
  /\bfamily(?: tickets?)?( [$£€¥₹][\d.,]*\d)?,? (?:(?:of |for )?\(?(\d) ?(?:adults?|a)?(?: and |[,+& ]+)(?:up to )?(\d) ?(?:children|child|kids?|c)?\b\)?|\((?:up to|max) (\d)(?: people)?\))/g;
const nameBySize = (_: string, price = "", adults = "", children = "", all = "") =>
  `family of ${Number(adults) + Number(children) + Number(all)}${price}`;

/** "Saturday and Sunday tickets at £20 each" are a ticket for each of the days. */
const DAYS_EACH = new RegExp(
  `(?:\\bday (?:tickets?|pass(?:es)?) (?:for|on) )?\\b${WEEKDAY}(?:(?:,? (?:and|or)|,) ${WEEKDAY})+(?: (?:tickets?|pass(?:es)?))?(?: (?:at|for|are|cost))? ${PRICE} (?:each|(?:a|per) day)\\b`,
  "g",
);

function priceByDay(listed: string): string {
  const [price] = new RegExp(PRICE).exec(listed) ?? [];
  return [...listed.matchAll(new RegExp(WEEKDAY, "g"))].map(([day]) => `, ${day} ${price}`).join("");
}

const splitPieces = (text: string) =>
  text
    .replace(FAMILY_MEMBERS, nameBySize)
    .replace(LISTED_PRICES, (prices) => prices.replaceAll(/, ?(?=\D)| ?\/ ?/g, " & "))
    .replace(TABLE_SIZE_IN_BRACKETS, "$1 of $2")
    .replace(DAYS_EACH, priceByDay)
    .replace(LISTED_DAYS, (days) => days.replaceAll(",", " and"))
    .replace(AFTER_THAT, "$1 $2")
    .replace(LIMIT_PIECE, " ")
    .split(PIECE_END)
    .flatMap((piece) => piece.trim() || []);

interface Price {
  start: number;
  end: number;
  value: number;
}

const MONEY = new RegExp(`${PRICE}|(?<![\\w-]|feel )free\\b(?!-)`, "g");
const BARE = new RegExp(
  `(?<![\\w.,:/-])${NUMBER}(?! (?:and|or) (?:under|below|younger)\\b)(?=\\s*(?:$|[/()&]|(?:and|or|${EACH}|incl|including)\\b))`,
  "g",
);
const IS_EACH = new RegExp(`^\\s*${EACH}\\b`);
/** "Marathon, half and 10k: £60, £40, £25" */
const LISTED_PRICES = new RegExp(
  `${PRICE}(?:(?:, ?${PRICE})+|(?: ?/ ?${PRICE}){2,})(?=\\s*(?:$|[,;\\n]|\\.(?!\\d)))`,
  "g",
);
/** "£10 to £25", "from £10", "£8/10", "£60 & £40" */
const IS_RANGE = new RegExp(`${PRICE} & ${PRICE}|\\bfrom ${PRICE}|${PRICE}\\s?(?:(?:-|to)\\s?[$£€¥₹]?|/\\s?)\\d`);

const WHOLE_DATE = /^\d\d?\/\d\d?\/\d/;

/** "17 and 18 April", "5, 12 and 19 March", "Friday 22 and Saturday 23 January" */
const DAYS = `\\d\\d?(?:(?:,| ?(?:and|or|&|/)) ?(?:[a-z]+day )?\\d\\d?)+ (?:of )?${MONTH}\\b`;
const ARE_DAYS = new RegExp(`^${DAYS}`);
const LISTED_DAYS = new RegExp(`\\b${DAYS}`, "g");

/** "Friday 12", "evening at 8", "doors 7", "over 21", "session 2"; but "on the door 14". */
const IS_TIME_OR_AGE =
  /\b(?:(?:mon|tues|wednes|thurs|fri|satur|sun)?day|fri|sat|sun|morning|afternoon|evening|night|matinee|session|before|after|over|under|first|last|final|next|(?<!(?:on|at) the )(?:door|gate))s?(?: open| entry)?$/;

/**
 * Amounts of money. Where a description marks none of its prices, also numbers that stand where a price would: "girls
 * 15", "VIP tables at 300", "45 each". Beside marked ones they are times, dates and places.
 */
function findPrices(piece: string, areMarked = false): Price[] {
  const toPrice = (match: RegExpExecArray): Price => ({
    start: match.index,
    end: match.index + match[0].length,
    value: amountIn(match[0]) ?? 0,
  });
  const marked = [...piece.matchAll(MONEY)].map(toPrice);
  if (marked.length > 0 || areMarked) return marked;
  return [...piece.matchAll(BARE)].map(toPrice).filter(({ start, end }) => {
    const rest = piece.slice(start);
    if (ARE_DAYS.test(rest) || WHOLE_DATE.test(rest)) return false;
    const named = piece
      .slice(0, start)
      .replace(/(?:\b(?:seats|places|spaces))?:?\s+(?:(?:at|from|is|are|pay|costs?)\s+)?$/, "");
    return IS_EACH.test(piece.slice(end)) || (endsInSold(named) && !IS_TIME_OR_AGE.test(named));
  });
}

const JOINT = /\s?[/(&]\s?|,?\s(?:and|or|then|but|plus)\s/g;

/** One item for each price: "£10 advance / £12 door", "£20 (£15 for students)", "early bird £8 VIP £30". */
function splitItems(piece: string, prices: readonly Price[]): Item[] {
  // A list that ends in a price has its names before the prices.
  const isNamedFirst = tidyName(piece.slice(prices.at(-1)?.end)) === "";
  const cuts = prices.slice(1).map(({ start }, i) => {
    const from = prices[i]?.end ?? 0;
    const joints = [...piece.slice(from, start).matchAll(JOINT)];
    const joint = isNamedFirst ? joints[0] : joints.at(-1);
    if (!joint) return isNamedFirst ? from : start;
    return from + joint.index;
  });
  return prices.map(({ start, end, value }, i) => {
    const [from, to] = [cuts[i - 1] ?? 0, cuts[i] ?? piece.length];
    const clean = (part: string) =>
      part
        .replace(/^[\s,/(&]+(?:(?:and|or|then|but|plus)\s)?/, "")
        .replace(/^([^(]*)\)$/, "$1")
        .trim();
    return {
      text: clean(piece.slice(from, to)),
      before: clean(piece.slice(from, start)),
      after: piece.slice(end, to).trim(),
      price: value,
    };
  });
}

/** What one clause of a later message prices. */
export function offerIn(clause: string) {
  const prices = findPrices(clause);
  const [item] = prices.length === 1 ? splitItems(clause, prices) : [];
  if (!item || isNotForSale(clause)) return undefined;
  const { offer } = readOffer(item);
  return { ...offer, kind: IS_EXTRA.test(clause) ? ("addons" as const) : saleKindOf(offer.name) };
}

const LEADING_COUNT = new RegExp(
  `^(?:(?:with|and|sell(?:ing)?|the|first|only|just|about) )*(\\d+) (?:x )?(?=[a-z])(?!(?!teams?\\b)${UNIT}\\b|course|class|lesson|of |(?:and|or) (?:under|over|up|younger|older|below)\\b)(?!.*(?:and|\\+|&) \\d)`,
);
const COUNTED_PRICE = new RegExp(`\\b\\d+ (?:[a-z]+ ){1,4}${PRICE}`, "g");
/** Beside "120 adults at £28", "20 students at £10" are tickets; alone, they are all who come. */
const COUNT_OF_SOME = /^(\d+) (?=(?:children|kids|students|members|seats|places)\b)/;
const NOTED_COUNT =
  /(?:(?<=\b(?:last|final|next)) |\b(?:first|only|just|limited to|max(?:imum)?) )(\d+)\b(?: (?:available|tickets?|places|seats))?/;
const COUNT_IN_BRACKETS = /\((?:only |just |max )?(\d+)(?: (?:only|max|of them|seats|places|spaces|available))?\)/;
/** Of "family (4)" and "table (10 seats)" the number says how many they are for. */
const COUNT_OF_PARTIES = /\((\d+) (?:only|of them|tickets|tables|booths|teams|available)\)/;
/** "£48 a head with three courses" */
const WHAT_COMES_WITH_IT = new RegExp(`^.*\\bincluded\\b|(?<=^${EACH}) with\\b.*`);
const IS_PARTY = /\b(?:table|booth|family|group|team|couple)s?\b/;
/** "group of 4", "family ticket for 5", "family (4)"; of "groups of 10 £12 each", each needs a ticket. */
const PARTY_SIZE = new RegExp(
  `\\b(?:family|group)(?: tickets?)? (?:(?:of|for) (\\d\\d?)\\b|\\((\\d\\d?)\\))(?!.*\\b${EACH}\\b)`,
);

function partySize(text: string): string | undefined {
  const match = PARTY_SIZE.exec(text);
  return match?.[1] ?? match?.[2];
}

function readOffer({ text, before, after, price }: Item, countsSeveral = false) {
  let quantity: number | undefined;
  const cutCount = (part: string, pattern: RegExp) =>
    part.replace(pattern, (_, count: string) => {
      quantity ??= Number(count);
      return " ";
    });
  const inBrackets = IS_PARTY.test(text) ? COUNT_OF_PARTIES : COUNT_IN_BRACKETS;
  const leadingCount = countsSeveral && COUNT_OF_SOME.test(before) ? COUNT_OF_SOME : LEADING_COUNT;
  const [first = "", last = ""] = [cutCount(before, leadingCount), after.replace(WHAT_COMES_WITH_IT, "")]
    .map((part) => cutCount(cutCount(part, inBrackets), NOTED_COUNT))
    .map(tidyName);
  // "Tickets £5 redeemable at the bar" names no ticket, "tickets £8 in advance" does.
  const isNamedLast = before === "" || saleKindOf(last) !== undefined;
  const name = first || (isNamedLast && last) || (/^(?:the )?(first \d+)/.exec(text)?.[1] ?? "");
  // "£199 until Friday", "£12+VAT"
  const leftOver = first !== "" && /\d|\b(?:until|till|vat)\b/.test(last) ? last : undefined;
  const offer = { name, price, quantity, seats: tableSeats(text) ?? partySize(text), text };
  return { offer, nameAfter: last, leftOver };
}

const EDGE = `(?:${NAME_EDGE})(?![\\p{L}\\p{N}'-])`;
const BEFORE_NAME = new RegExp(`^(?:${EDGE}|[^\\p{L}\\p{N}])+`, "u");
const AFTER_NAME = new RegExp(`(?:(?<![\\p{L}\\p{N}'-])${EDGE}|[^\\p{L}\\p{N})]|(?<!\\([^)]*)\\))+$`, "u");
const IS_ANYBODY = new RegExp(
  `^(?:.*\\b\\d+ (?:[a-z]+ )?${PEOPLE}|(?:seat|place|space|spot|plate|cover|people|person)s?|cover charge)$`,
);

/** The words that name what is sold, without those that only lead to the price. */
function tidyName(words: string): string {
  const name = words
    .replace(/\b(?:includ(?:ing|es|ed)|incl)\b.*$/, "")
    .replace(/\b(table|booth)s\b/, "$1")
    .replace(/(?<=\b(?:table|booth)) for \d+.*$/, "")
    .replace(BEFORE_NAME, "")
    .replace(AFTER_NAME, "");
  return IS_ANYBODY.test(name) ? "" : name;
}

/** "3 day festival" and "10 sessions", unlike "3 day tickets" */
const IS_LENGTH = /^\d+ (?:day|night|hour|week|session|evening|lesson|class)(?:e?s)?\b(?!.*\b(?:ticket|pass))/;

/** "16 teams" beside "£60 per team" says how many of them there are, "12 tables of 8" how many sit at them too. */
function countsOffer(piece: string, offers: Offer[]): boolean {
  const seats = tableSeats(piece);
  // "5,000 per day" counts no day tickets, and "10 to a table" no tables.
  const [start = "", count] = /^\W*(\d[\d,]*) (?!per |(?:to )?an? )/.exec(piece) ?? [];
  const words = wordsOf(piece.slice(start.length));
  if (!(count || seats) || words.length > 3 || IS_LENGTH.test(piece)) return false;
  const named = offers.filter(({ name }) => words.some((word) => wordsOf(name).includes(word.replace(/s$/, ""))));
  const counted = named.find(({ quantity }) => quantity === undefined) ?? named[0];
  if (!counted) return false;
  if (count) counted.quantity ??= amountIn(count);
  if (seats && !counted.seats) Object.assign(counted, { seats, name: `${counted.name} of ${seats}` });
  return true;
}
