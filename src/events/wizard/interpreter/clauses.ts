import { PRICE } from "./figures";
import { kindNamedIn } from "./goods";
import { hasVerb, isAddClause, isRenameClause, PEOPLE } from "./words";

interface Clause {
  text: string;
  /** What stood between it and the clause before it. */
  joint: string;
}

const OUTSIDE_QUOTES = '(?=(?:[^"]*"[^"]*")*[^"]*$)';
/** "Children free", "free for members"; but "free if you perform" is no price of its own. */
const FREE_END = "\\bfree(?: for [^,;.\\n]*)?(?=$|[,;.)\\n])";
const STATEMENT_END = [
  "\\n+|[.!?;](?=\\s|$)|(?<!\\d),|,(?!\\d)",
  // "Prices: adults £10" are two pieces, "Early bird: £8" is one.
  "(?::|\\s-)\\s(?![$£€¥₹]|[\\d.,]+(?:$|[,;\\n]))",
  // "Early bird £8 until Friday", "£12 + booking fee", "130 capacity 18+"
  `(?<=${PRICE}[^,;.\\n]*)\\s(?=\\(?(?:until|till|with|includ\\w+|incl|\\+)\\s|\\([^)]* included\\))|\\s(?=with \\d|\\d\\d\\+(?:$|[,;.\\n]))`,
  // "£10 advance / £12 door", "£20 (children free)"
  `(?<=${PRICE}[^,;.\\n]*)(?:\\s?[/|(&]\\s?|\\s(?:and|or|then|but|plus)\\s)(?=[^,;\\n]*(?:${PRICE}|${FREE_END}))`,
  "(?<=\\bat \\d+) and (?=[^,;.\\n]* at \\d+)",
  // "£8 adults kids free"
  `(?<=${PRICE}(?: [a-z]+)?) (?=(?:under \\d+s?|(?!go )[a-z]+) (?:go )?${FREE_END})`,
  // "Early bird £8 VIP £30", "£8 early bird £30 VIP"
  `(?<=[a-z] ${PRICE}) (?!(?:to|or|instead) )(?=[a-z](?:[^,;.\\n]|\\.\\d)* ${PRICE}(?:$|[,;\\n]|\\.(?!\\d)))|(?<=(?:^|[,;:\\n.] ?)${PRICE} [^,;\\n\\d]*[a-z]) (?=${PRICE} [a-z])`,
].join("|");
const STATEMENTS = new RegExp(`(?:${STATEMENT_END})${OUTSIDE_QUOTES}`);
/** Of "lunch and drinks included" both are. */
const NOT_INCLUDED = ["(?<!\\bincl\\w* [^,;\\n]*)", "(?![^,;\\n]*\\bincluded)"];
const CLAUSE_END = [
  `${NOT_INCLUDED[0]}\\s(?:and(?! (?:greet|bass|under|over|up)\\b|(?<=\\d [a-z]+ and) \\d+ ${PEOPLE}\\b)|but|plus|then|also)\\s${NOT_INCLUDED[1]}`,
  "\\s(?=with\\s[^,;\\n\\d]*(?:$|[,;\\n]))",
].join("|");
const CLAUSES = new RegExp(`(${STATEMENT_END}|${CLAUSE_END})${OUTSIDE_QUOTES}`);

const AFTER_PRICE = new RegExp(`(?<=${PRICE}(?: each)?) with ([^,;.\\n]*)`, "g");
/** "£45 with lunch" sells no lunch. */
const markIncluded = (text: string) =>
  text.replace(AFTER_PRICE, (said, what: string) =>
    kindNamedIn(what) === "addons" && !/\d/.test(what) ? ` incl ${what}` : said,
  );

const tidy = (text: string) => text.trim().replace(/^([^(]*)\)$/, "$1");

/** The pieces of a message, of which each has one price at most. */
export const splitStatements = (message: string): string[] =>
  markIncluded(message)
    .split(STATEMENTS)
    .flatMap((piece) => tidy(piece) || []);

/** Splits a message into the pieces that each say one thing. */
export function splitClauses(message: string): Clause[] {
  const pieces = markIncluded(message).split(CLAUSES);
  const clauses: Clause[] = [];
  for (let i = 0; i < pieces.length; i += 2) {
    const text = tidy(pieces[i] ?? "");
    if (text) clauses.push({ text, joint: pieces[i - 1]?.trim() ?? "" });
  }
  return clauses;
}

const ONLY_PRICE = new RegExp(`^(?:at |for )?${PRICE}(?: each)?$`);
const ITEM_START = /^(?:an?|another|some|\d+)\s/;

/** Puts names with an "and" in them back together, and lets one "add" count for a whole list. */
export function joinContinuations(clauses: readonly Clause[], standsAlone: (clause: string) => boolean): string[] {
  const joined: string[] = [];
  for (const { text, joint } of clauses) {
    const previous = joined.at(-1) ?? "";
    const isNewItem = ITEM_START.test(text) || (/\d/.test(previous) && /\d/.test(text));
    const isDetail = joint === "" && text.startsWith("with ") && (isAddClause(previous) || isRenameClause(previous));
    // "VIP tickets, £60 each"
    const isItsPrice = joint === "," && !/\d/.test(previous) && ONLY_PRICE.test(text);
    const isRestOfName = joint === "and" && (isAddClause(previous) || isRenameClause(previous)) && !isNewItem;

    if (isDetail || isItsPrice) joined.splice(-1, 1, `${previous} ${text}`);
    else if (isRestOfName && !hasVerb(text) && !standsAlone(text)) joined.splice(-1, 1, `${previous} and ${text}`);
    else if (isAddClause(previous) && /^(?:and|,)$/.test(joint) && isNewItem && !hasVerb(text))
      joined.push(`add ${text}`);
    else joined.push(text);
  }
  return joined;
}
