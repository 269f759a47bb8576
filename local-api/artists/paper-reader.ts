// Orin's reading of contracts, riders and invoices, by rules simple enough to be written for.
import { inferDocumentKind, type DocumentKind } from "../../src/artists/document-kinds.ts";
import { capitalised } from "../../src/kit/values/capitalised.ts";
import { currencyFractionDigits } from "../../src/kit/values/currency-digits.ts";
import { FIGURE, readWritten } from "../written-amounts.ts";

/**
 * One thing read from one line. The key is null where the line names nothing known, and the label
 * is what stands before the first colon or full stop, cut to 60 characters.
 */
interface Fact {
  entity_type: string;
  entity_key: string | null;
  entity_label: string;
  entity_value: Record<string, unknown>;
  confidence: number;
}

interface Reading {
  kind: DocumentKind;
  summary: string;
  facts: Fact[];
}

const SYMBOLS: Record<string, string> = { "£": "GBP", "€": "EUR", $: "USD", "¥": "JPY" };
/**
 * A currency counts only in front of its figure, as a symbol or as three capitals, with at most
 * one space between.
 */
const AMOUNT = new RegExp(String.raw`(£|€|\$|¥|\b[A-Z]{3}\b)\s?(${FIGURE})`);
const MONTHS = "january february march april may june july august september october november december".split(" ");

/**
 * Gives a day as "2027-01-02", from that form or from "2 January 2027" and "2 Jan 2027". If a line
 * has both forms, the first one wins.
 */
function dayIn(line: string): string | undefined {
  const [iso] = /\b20\d\d-\d\d-\d\d\b/.exec(line) ?? [];
  const [, day = "", month = "", year] = /\b(\d{1,2}) ([A-Z][a-z]+) (20\d\d)\b/.exec(line) ?? [];
  // The length test matters for lines without a date: every name starts with an empty string, so
  // they would otherwise count as January. A word that is no month gives 0, and so no day.
  const number = MONTHS.findIndex((name) => month.length > 2 && name.startsWith(month.toLowerCase())) + 1;
  return iso ?? (number ? `${year}-${String(number).padStart(2, "0")}-${day.padStart(2, "0")}` : undefined);
}

/**
 * The first pattern that fits decides, so a line with both "deposit" and "total" is a deposit. A
 * sub-total gets no key from its "total".
 */
const AMOUNT_KEYS: [RegExp, string][] = [
  [/deposit/i, "deposit"],
  [/balance/i, "balance"],
  [/\bfee\b|guarantee/i, "fee"],
  [/(?<!sub.?)total|amount due/i, "total"],
];
const NEED_KEYS: [RegExp, string][] = [
  [/^(accommodation|hotel)/i, "accommodation"],
  [/^flights?/i, "flights"],
  [/^(ground transport|transfers?|pickup)/i, "ground_transport"],
];
const keyIn = (keys: [RegExp, string][], line: string) => keys.find(([pattern]) => pattern.test(line))?.[1];

/** A heading says for whom the lines below it are: "Hospitality" or "Technical rider". */
const categoryIn = (line: string) =>
  /^[#\s]*(technical|hospitality|catering)\b[^:\d]*:?$/i.exec(line)?.[1]?.toLowerCase();

/**
 * Reads line by line. The branches are tried in order and a line ends in one of them, but the last
 * can give two facts: "Deposit £500 due 1 January 2027" is an amount and a deadline, both under
 * "deposit".
 */
export function factsIn(text: string): Fact[] {
  const facts: Fact[] = [];
  let category = "technical";
  for (const line of text.split("\n").map((each) => each.trim())) {
    const heading = categoryIn(line);
    // Holds for the lines below until the next heading; requirements above the first heading count
    // as technical.
    if (heading) category = heading;
    const [label = ""] = line.split(/[:.]/);
    const fact = (type: string, key: string | undefined, value: object, confidence = 0.97) =>
      facts.push({
        entity_type: type,
        entity_key: key ?? null,
        entity_label: label.slice(0, 60),
        entity_value: { ...value },
        confidence,
      });
    // "Total: £35.00" has the label "Total" and the rest "£35.00". A line without a colon or full
    // stop is all label and has no rest.
    const rest = line.slice(label.length + 1).trim();
    const [, symbol = "", digits = ""] = AMOUNT.exec(line) ?? [];
    // "- 4 x Towels" gives 4 and "Towels".
    const [, quantity, item] = /^[-*•]?\s*(\d+)\s*[×x]\s+(.+)$/.exec(line) ?? [];
    const [email] = /[\w.+-]+@[\w.-]+\.\w+/.exec(line) ?? [];
    const day = dayIn(line);
    const amountKey = keyIn(AMOUNT_KEYS, line);
    const needKey = keyIn(NEED_KEYS, line);
    const [, radius] = /(\d+)\s*km/i.exec(line) ?? [];
    const [, days] = /(\d+) days/i.exec(line) ?? [];

    if (item)
      fact("requirement", undefined, {
        item,
        quantity: Number(quantity),
        category,
        description: `${quantity} × ${item}`,
      });
    else if (radius && /exclusiv/i.test(line)) {
      // Where nothing follows the label, the whole line serves as the summary.
      const clause = { summary: rest || line, clauseRef: /clause \d+/i.exec(line)?.[0] };
      fact("risk_flag", undefined, {
        ...clause,
        severity: "high",
        radiusKm: Number(radius),
        durationDays: Number(days),
      });
    } else if (needKey && rest) fact("requirement", needKey, { description: rest, category: "travel" }, 0.91);
    else if (/^(merchandise|recording|cancellation|insurance)\b/i.test(line) && rest)
      fact("contract_term", label.toLowerCase().replaceAll(/\W+/g, "_"), { category: label, term: rest }, 0.88);
    else if (email) fact("contact", undefined, { name: rest.split(/[,<]/)[0]?.trim(), role: label, email });
    else {
      const currency = SYMBOLS[symbol] ?? symbol;
      const amount = readWritten(digits, currency);
      // An amount on a line without a known key is left out, so "Sub-total: £41.67" gives no fact
      // and can't be taken for the sum owed.
      if (amount !== undefined && amountKey) fact("amount", amountKey, { amount, currency, context: label });
      if (day && /\b(due|by|before)\b/i.test(line)) fact("deadline", amountKey, { date: day, description: label });
      else if (day) fact("date", /perform|show|engagement/i.test(line) ? "performance_date" : undefined, { date: day });
    }
  }
  return facts;
}

/**
 * The kind comes from the file's name alone and the facts from its text, so the two can disagree;
 * paperKindOf weighs them.
 */
export function readPaper(name: string, text: string): Reading {
  const facts = factsIn(text);
  const kind = inferDocumentKind(name);
  // The first amount in the order of the text, whichever key it has.
  const money = facts.find(({ entity_type }) => entity_type === "amount")?.entity_value;
  const needs = facts.filter(({ entity_type }) => entity_type === "requirement").length;
  const { amount, currency } = (money ?? {}) as { amount?: number; currency?: string };
  // A whole amount is written without decimals, another with as many as its currency has: 500
  // stays "500", and 41.5 in pounds becomes "41.50".
  const digits = Number.isInteger(amount) ? 0 : currencyFractionDigits(currency ?? "");
  const places = { minimumFractionDigits: digits, maximumFractionDigits: digits };
  const found = [
    amount !== undefined &&
      `${String(money!.context).toLowerCase()} ${amount.toLocaleString("en-GB", places)} ${currency}`,
    needs > 0 && `${needs} ${needs === 1 ? "requirement" : "requirements"}`,
  ].filter(Boolean);
  const what = kind === "other" ? "Document" : capitalised(kind.replaceAll("_", " "));
  // An invoice with a total of £500 and two requirements reads "Invoice: total 500 GBP, 2
  // requirements." With nothing found, only "Invoice." is left.
  return { kind, facts, summary: `${[what, found.join(", ")].filter(Boolean).join(": ")}.` };
}

/** What a file from an agent is, by its name and text. */
export function paperKindOf(name: string, text: string | null): string | null {
  const { kind, facts } = readPaper(name, text ?? "");
  if (kind === "contract" || kind === "invoice") return kind;
  const needs = facts.filter(({ entity_type }) => entity_type === "requirement");
  // Without text nothing can be ruled out, so the answer is null and not "other".
  if (kind !== "rider" && !needs.length) return text === null ? null : "other";
  const isTechnical = needs.some(({ entity_value }) => entity_value.category === "technical");
  // One technical requirement is enough for a technical rider, and so is a rider's name with no
  // requirements in the text. Hotels and flights have the category "travel", so a list of those
  // alone counts as hospitality.
  return needs.length && !isTechnical ? "hospitality_rider" : "tech_rider";
}
