import { capitalised } from "@/kit/values/capitalised";
import { additionKey, editTemplateRow } from "../templates/edits";
import type { RowAddition, RowOverride, TemplateEdits } from "../templates/edits";
import type { RowKind } from "../templates/template";
import {
  addedQuantity,
  anyPrice,
  cutAmount,
  freePrice,
  rowQuantity,
  statedPrice,
  isPriceOfSeat,
  TABLE_SIZE,
  tableSeats,
} from "./amounts";
import { offerIn } from "./price-list";
import { findNamedRow, withWholeName } from "./rows";
import type { NamedRow } from "./rows";
import { asTyped, isNegated, normalise, textAfter, wordsOf } from "./text";
import {
  afterAddVerb,
  AGES,
  hasVerb,
  isAddClause,
  isNotASetting,
  isRemoveClause,
  isRenameClause,
  kindNamedIn,
  ROW_NOUN,
} from "./words";

interface RowEdits {
  edits: TemplateEdits;
  changedKeys: string[];
  /** The clauses that changed nothing. */
  unread: string[];
}

/** Reads clauses as changes to the rows: new figures and names, removals, rows that come back, new rows. */
export function applyRowEdits(
  startEdits: TemplateEdits,
  clauses: readonly string[],
  rows: readonly NamedRow[],
  message: string,
  topic: ReadonlySet<string>,
): RowEdits {
  let edits = startEdits;
  const changedKeys: string[] = [];
  const unread: string[] = [];
  const change = (key: string, override: RowOverride) => {
    edits = editTemplateRow(edits, key, override);
    changedKeys.push(key);
  };

  for (const clause of clauses) {
    const row = isNotASetting(clause) ? undefined : targetRow(clause, rows, topic);
    const override = row && readRowChange(clause, row, message);
    if (row && override) {
      change(row.key, override);
      continue;
    }
    const added = row || isNotASetting(clause) ? undefined : readAddedRow(clause, message);
    const isThere = added && rows.some((other) => !other.isRemoved && isSameRow(other, added));
    if (!added || isThere) {
      unread.push(clause);
      continue;
    }
    const position = edits.additions.findIndex((addition) => isSameRow(addition, added));
    const { price, quantity } = added;
    if (position < 0) {
      changedKeys.push(additionKey(edits.additions.length));
      edits = { ...edits, additions: [...edits.additions, added] };
    } else if (edits.additions[position]?.removed) change(additionKey(position), { removed: false, price, quantity });
    else unread.push(clause);
  }
  return { edits, changedKeys, unread };
}

const isSameRow = (one: { kind: RowKind; name: string }, other: { kind: RowKind; name: string }) =>
  one.kind === other.kind && normalise(one.name) === normalise(other.name);

/** The row that a clause is about; an added row that only resembles it is a new one. */
export function targetRow(clause: string, rows: readonly NamedRow[], topic: ReadonlySet<string>): NamedRow | undefined {
  const row = findNamedRow(clause, rows, topic);
  // "Kids under 3 free" isn't about all kids.
  if (!row || clause.match(AGES)?.some((age) => !row.spoken.includes(age))) return undefined;
  const kind = kindNamedIn(clause);
  const isAdding = isAddClause(clause);
  if (kind && kind !== row.kind && (isAdding || kind === "tables") && kindNamedIn(row.spoken) !== kind)
    return undefined;
  if (!isAdding) return row;
  const rowWords = wordsOf(row.spoken);
  const isRow = wordsOf(normalise(readAddedRow(clause, clause)?.name ?? "")).every((word) => rowWords.includes(word));
  return isRow ? row : undefined;
}

function readRowChange(clause: string, row: NamedRow, message: string): RowOverride | undefined {
  const isUnwanted = isRemoveClause(clause) || (!isAddClause(clause) && isNegated(clause, row.spoken));
  if (isUnwanted) return row.isRemoved ? undefined : { removed: true };
  const figures = readRowFigures(clause, row);
  if (isAddClause(clause) && row.isRemoved) return { removed: false, ...figures };
  const name = readNewName(clause, row, message);
  const override = { ...figures, ...(name !== undefined && normalise(name) !== row.spoken && { name }) };
  return Object.keys(override).length > 0 ? override : undefined;
}

export function readRowFigures(said: string, row: NamedRow): { price?: string; quantity?: string } {
  if (isRenameClause(said) || (row.kind === "tables" && isPriceOfSeat(said))) return {};
  const withoutAges = said.split(row.spoken).map((part) => part.replace(AGES, " "));
  const clause = withWholeName(withoutAges.join(row.spoken), row).replace(TABLE_SIZE, " ");
  const quantity = rowQuantity(clause, row.spoken);
  const afterName = textAfterName(clause, row);
  const price = quantity
    ? anyPrice(cutAmount(cutName(clause, row), quantity))
    : (anyPrice(afterName) ?? statedPrice(clause));
  const amount = price?.value ?? freePrice(cutName(clause, row));
  return { ...(amount !== undefined && { price: amount }), ...(quantity && { quantity: quantity.value }) };
}

/** The numbers of a name are no figures; blanks keep the positions of the rest. */
const cutName = (clause: string, row: NamedRow) => clause.replace(row.spoken, (name) => " ".repeat(name.length));

const textAfterName = (clause: string, row: NamedRow) =>
  [row.spoken, ...row.aliases, wordsOf(row.spoken)[0] ?? ""].map((name) => textAfter(clause, name)).find(Boolean) ?? "";

function readNewName(clause: string, row: NamedRow, message: string): string | undefined {
  if (!isRenameClause(clause)) return undefined;
  const after = textAfterName(clause, row);
  const quoted = /"([^"]+)"/.exec(clause)?.[1];
  const name = (quoted ?? /\b(?:to|as)\s+(.+)$/.exec(after)?.[1] ?? after)
    .replace(/^(?:(?:the|tier|tickets?|row|type)\s+)+/, "")
    .replaceAll('"', "")
    .trim();
  return name === "" ? undefined : asTyped(name, message);
}

const PRICE_START = /\b(?:at|for|priced|costing|costs?)\s+-?\s*[$£€¥₹]?\s*\d|(?:\bof )?-?\s*[$£€¥₹]\s*\d|\bfor free\b/;
const PRICE_AT_END = /\s[\d.,]+\s*(?:[$£€¥₹]|dollars?|pounds?|quid|euros?|bucks)?$/;
const PARTY_SIZE =
  /\bfor\s+\d+(?:\s+(?:people|persons?|guests|seats))?\b(?=.*\d)|\bfor\s+\d+\s+(?:people|persons?|guests)\b/;
const NOT_A_NAME =
  /\b(?:a|an|(?<!\b(?:on|at) )the|another|new|called|named|with|x|some|also|too|please|extra|each|of them|to it|as well)\b|"/g;
// A pass keeps its noun: "Weekend pass".
const ROW_NOUNS = new RegExp(`\\b(?!pass)${ROW_NOUN}\\b`, "g");
const ROW_NOUNS_BUT_TIER = new RegExp(`\\b(?!tier)${ROW_NOUN}\\b`, "g");

/** A new row: what is added by a verb, or simply priced ("backstage £80", "£15 on the door"). */
function readAddedRow(clause: string, message: string): RowAddition | undefined {
  const text = afterAddVerb(clause);
  if (text === undefined) return hasVerb(clause) ? undefined : readPricedRow(clause, message);
  const quantity = addedQuantity(text);
  const seats = tableSeats(text);
  const item = cutAmount(text, quantity).replace(TABLE_SIZE, " ").replace(PARTY_SIZE, " ");
  const start = PRICE_START.exec(item) ?? PRICE_AT_END.exec(item);
  const said = item.slice(start?.index ?? item.length);
  const price = anyPrice(said)?.value ?? freePrice(said);
  const called = collapse(item.slice(0, start?.index).replace(NOT_A_NAME, " "));
  const name = nameWithoutNouns(called);
  if (name === "") return undefined;
  return {
    kind: kindNamedIn(called) ?? "tickets",
    name: capitalised(seats ? `${asTyped(name, message).replace(/s$/, "")} of ${seats}` : asTyped(name, message)),
    ...(price && { price }),
    ...(quantity && { quantity: quantity.value }),
    ...(seats && { seats }),
  };
}

function readPricedRow(clause: string, message: string): RowAddition | undefined {
  const offer = offerIn(clause.replace(/^.*\bsell(?:ing)? /, ""));
  if (!offer?.name || !offer.kind) return undefined;
  const { kind, name, price, quantity, seats } = offer;
  return {
    kind,
    name: capitalised(asTyped(name, message)),
    price: String(price),
    ...(quantity !== undefined && { quantity: String(quantity) }),
    ...(seats && { seats }),
  };
}

function nameWithoutNouns(called: string): string {
  const name = collapse(called.replace(ROW_NOUNS, " "));
  if (/[^\d\s]/.test(name)) return name;
  const numbered = collapse(called.replace(ROW_NOUNS_BUT_TIER, " "));
  // "A booth" has no other name than what it is.
  return numbered === "" ? called : numbered;
}

const collapse = (text: string) => text.replace(/\s+/g, " ").trim();
