import type { RowKind } from "../templates/template";
import { splitStatements } from "./clauses";
import { PRICE, readFigures, SAYS_PRICE } from "./figures";
import { goodsNamed } from "./goods";
import { mentions, wordsOf } from "./text";
import { ANYBODY, FILLERS, isEvent, isIncluded, isNotASetting, PEOPLE } from "./words";

/** Something that a description puts a price on. */
export interface Offer {
  /** What it is called, in normalised words; nothing for "tickets £20" and "£20 each". */
  name: string;
  kind: RowKind;
  price: string;
  quantity?: string;
  seats?: string;
  /** The piece of the description that says so. */
  text: string;
}

export interface PriceList {
  offers: Offer[];
  /** What the description says besides. */
  prose: string[];
  /** The pieces whose price isn't surely that of a known thing. */
  unread: string[];
}

const AMOUNT = new RegExp(PRICE);

/** Reads what a description sells at which price, and leaves the rest as prose. */
export function readPriceList(text: string): PriceList {
  let offers: Offer[] = [];
  const prose: string[] = [];
  const unread: string[] = [];
  const areMarked = AMOUNT.test(text);
  splitStatements(text).forEach((piece, i) => {
    const { price, isBarePrice } = readFigures(piece);
    const isPriced = AMOUNT.test(piece) || (price === "0" && !isIncluded(piece));
    const offer = areMarked && isBarePrice ? undefined : readOffer(piece, i === 0);
    const same = offers.find(({ name }) => name === offer?.name);
    const isNameless = offer?.name === "" && !SAYS_PRICE.test(piece);
    if (!offer && !isPriced) prose.push(piece);
    // After a price that wasn't understood, one without a name may belong to it.
    else if (!offer || same || (isNameless && unread.length > 0)) unread.push(piece);
    else if (offer.kind !== "addons" || offer.price !== "0") {
      offers.push(offer);
      // "Jazz night for 200 people £20" says more than a price.
      if (!offer.name && !offer.quantity && !isBarePrice) prose.push(piece.replace(AMOUNT, " "));
    }

    // Of "£12/£8" neither is everybody's.
    if (same && isNameless && !SAYS_PRICE.test(same.text)) {
      offers = offers.filter((other) => other !== same);
      unread.push(same.text);
    }
  });
  return { offers, prose: prose.filter((piece) => !countsOffer(piece, offers)), unread };
}

/** "12 tables of 8, £480 a table", "16 teams, £60 per team": one piece counts what another prices. */
function countsOffer(piece: string, offers: readonly Offer[]): boolean {
  const { quantity, seats, before, isUnclear } = readFigures(piece);
  const name = nameIn(before);
  const [offer, another] = offers.filter((each) => mentions(name, each.name) || mentions(each.name, name));
  if (!offer || another || isUnclear || !(quantity ?? seats)) return false;
  Object.assign(offer, { ...(quantity && { quantity }), ...(seats && { seats, name }) });
  return true;
}

const IS_EXTRA = /\b(?:extra|add-?ons?|optional)\b/;

/** What a clause puts a price on, if all its words and numbers are understood. A description opens with the event. */
export function readOffer(text: string, isOpening = false): Offer | undefined {
  const { price, people, seats, isBarePrice, isUnclear, ...said } = readFigures(text);
  if (price === undefined || isUnclear || isNotASetting(text)) return undefined;
  const [before = "", after = ""] = [said.before, said.after].map((part) => {
    const without = (words: RegExp) => nameIn(people ? part.replace(words, " ") : part);
    // "Chess tournament 64 players €25"
    const event = without(IS_PEOPLE);
    const goods = goodsNamed(event);
    const isTheEvent = isOpening && !said.quantity && isEvent(event) && !(goods?.isPlain && goods.kind === "tickets");
    return isTheEvent ? "" : without(IS_ANYBODY);
  });
  // "£10 per child", "16 teams at £40 a team"; but a night isn't all that is sold at "£40 per night".
  const unit = /^\s*(?:per|an?) (.*\S)/.exec(said.after)?.[1];
  const isUnitKnown = !unit || goodsNamed(unit)?.isPlain;
  const isNamedTwice = before !== "" && after !== "" && !(unit && mentions(before, unit));
  if (!isUnitKnown || isNamedTwice) return undefined;

  const name = before || unit || after;
  const goods = IS_EXTRA.test(text) ? { kind: "addons" as const, isPlain: true } : goodsNamed(name);
  const isKnown = name === "" ? !isBarePrice || SAYS_PRICE.test(text) : goods && (!isBarePrice || goods.isPlain);
  const kind = goods?.kind ?? "tickets";
  // "Saturday and Sunday tickets £20 each" are two tickets, and "table £800 (10 seats)" isn't ten tables.
  const isSeveral = kind !== "addons" && /[a-z] (?:and|or) [a-z]/.test(name);
  // Of "festival 3 days £90 weekend pass" the days would be lost.
  const saysMore = name !== "" && said.days !== undefined;
  if (!isKnown || isSeveral || saysMore || (kind === "tables" && people)) return undefined;

  const firstOnes = /^(?:the )?((?:first|next|last) \d+)/.exec(text)?.[1] ?? "";
  const quantity = said.quantity ?? (name && people);
  return { name: name || firstOnes, kind, price, ...(quantity && { quantity }), seats, text };
}

const IS_PEOPLE = new RegExp(`\\b${PEOPLE}\\b`);
const IS_ANYBODY = new RegExp(`\\b${ANYBODY}\\b`);
const IS_NO_NAME = new RegExp(`^(?:${ANYBODY}|after(?:wards| that)?)$`);
const NAME_START = /^(?:on|at) the (?:door|night|day)$/;
const NAME_END = /\b(?:general admission|full price|day (?:ticket|pass)(?:es|s)?)$/;

/** The words that name what is sold, without those that only lead to the price. */
export function nameIn(text: string): string {
  const words = wordsOf(
    text.replace(/(?<=\b(?:table|booth)s?) for \d+(?: people)?/, "").replace(/\b(table|booth|team)s\b/, "$1"),
  );
  const isFiller = (word = "") => FILLERS.has(word) || IS_EXTRA.test(word);
  while (isFiller(words.at(-1)) && !NAME_END.test(words.join(" "))) words.pop();
  while (isFiller(words[0]) && !NAME_START.test(words.join(" "))) words.shift();
  const name = words.join(" ");
  return IS_NO_NAME.test(name) ? "" : name;
}
