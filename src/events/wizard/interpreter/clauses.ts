import { BEFORE_SEATING, statedPrice } from "./amounts";
import { hasVerb, isAddClause, isIncluded, isPlainThing, isRenameClause, UNIT } from "./words";

interface Clause {
  text: string;
  /** What stood between it and the clause before it. */
  joint: string;
}

const OUTSIDE_QUOTES = '(?=(?:[^"]*"[^"]*")*[^"]*$)';
const SEPARATOR = new RegExp(
  `(${[
    "\\n+|[.!?;](?=\\s|$)|(?<!\\d),|,(?!\\d)",
    "\\s(?:and(?! (?:greet|bass|roll|breakfast|under|over|up|younger|older|below)\\b)|but|plus|then|also)\\s",
    BEFORE_SEATING,
    "\\s(?=with\\s+(?!\\d)|includ(?:ing|es)\\s|incl\\b|featuring\\s)",
    // Between two prices: "£10 advance / £12 door", "£20 (£15 for students)".
    "(?<=[$£€¥₹]\\d[^,;\\n]*)(?:\\s?[/|(]\\s?|\\sor\\s)(?=[^,;\\n]*[$£€¥₹]\\d)",
    "(?<=\\d|each|person)\\s\\(?(?=(?:[a-z]+ ){1,3}included)",
  ].join("|")})${OUTSIDE_QUOTES}`,
);

/** Splits a message into the pieces that each say one thing. */
export function splitClauses(message: string): Clause[] {
  const pieces = message.split(SEPARATOR);
  const clauses: Clause[] = [];
  for (let i = 0; i < pieces.length; i += 2) {
    const text = (pieces[i] ?? "").trim().replace(/^([^(]*)\)$/, "$1");
    if (text) clauses.push(...splitPriceList(text).map((item) => ({ text: item, joint: pieces[i - 1]?.trim() ?? "" })));
  }
  return clauses.map((clause, i) => ({ ...clause, text: completed(clauses, i) }));
}

/** A clause with the words that it borrows from its neighbours. */
function completed(clauses: readonly Clause[], i: number): string {
  const [previous, { text = "", joint = "" } = {}, next] = [clauses[i - 1], clauses[i], clauses[i + 1]];
  // "Lunch and drinks included", "includes lunch and drinks"
  const isListed =
    (next?.joint === "and" && next.text.endsWith("included") && isIncluded(next.text)) ||
    (joint === "and" && previous && !previous.text.endsWith("included") && isIncluded(previous.text));
  return isListed && isPlainThing(text) ? `${text} included` : text;
}

const PRICE = "[$£€¥₹][\\d.,]+";
const NO_RANGE = "(?!to |or |instead )";
const AFTER_PRICES = new RegExp(`(?<=${PRICE}) (?=${NO_RANGE}[a-z].*${PRICE}$)`);
const BEFORE_PRICES = new RegExp(`(?<=^${PRICE} ${NO_RANGE}.*[a-z]) (?=${PRICE})`);

/** A list without punctuation: "early bird £8 VIP £30", or "£8 early bird £30 VIP". */
const splitPriceList = (text: string) => text.split(/^[$£€¥₹]/.test(text) ? BEFORE_PRICES : AFTER_PRICES);

const ITEM_START = new RegExp(`^(?:an?|another|some|\\d+(?!\\s*-?\\s*${UNIT}\\b))\\s`);

const COUNT_OF_THEM = /^(?:only |just )?(\d+) (?:of them|available)$/;

/** Puts names with an "and" in them back together, and lets one "add" count for a whole list. */
export function joinContinuations(clauses: readonly Clause[], standsAlone: (clause: string) => boolean): string[] {
  const joined: string[] = [];
  for (const { text, joint } of clauses) {
    const previous = joined.at(-1) ?? "";
    const isList = isAddClause(previous) && !isIncluded(previous) && (joint === "and" || joint === ",");
    const isNewItem = ITEM_START.test(text) || (statedPrice(previous) !== undefined && statedPrice(text) !== undefined);
    const isDetail = joint === "" && text.startsWith("with ") && (isAddClause(previous) || isRenameClause(previous));
    const isRestOfName = joint === "and" && (isAddClause(previous) || isRenameClause(previous)) && !isNewItem;
    const count = isAddClause(previous) ? COUNT_OF_THEM.exec(text)?.[1] : undefined;

    if (isIncluded(text)) joined.push(text);
    else if (count) joined.splice(-1, 1, `${previous} limited to ${count}`);
    else if (isDetail) joined.splice(-1, 1, `${previous} ${text}`);
    else if (isRestOfName && !hasVerb(text) && !standsAlone(text)) joined.splice(-1, 1, `${previous} and ${text}`);
    else if (isList && isNewItem && !hasVerb(text)) joined.push(`add ${text}`);
    else joined.push(text);
  }
  return joined;
}
