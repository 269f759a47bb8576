/*
 * Works out what clauses do to the ticket and table rows. For each clause, applyRowEdits looks for
 * the row it is about, then for a change to that row; only where no row is meant does it try the
 * clause as a new one. Edits build up from clause to clause, while the list of rows stays as it
 * was given, so rows added on the way are looked up in the edits instead. A clause that leads to
 * nothing is handed back as unread.
 */
import { capitalised } from "@/kit/values/capitalised";
import { additionKey, editTemplateRow } from "../templates/edits";
import type { RowAddition, RowOverride, TemplateEdits } from "../templates/edits";
import type { RowKind } from "../templates/template";
import { AGES, readFigures } from "./figures";
import { kindNamedIn, ROW_NOUN } from "./goods";
import { normalise } from "./normalise";
import { nameIn, readOffer } from "./offers";
import { findNamedRow, withWholeName } from "./rows";
import type { NamedRow } from "./rows";
import { asTyped, cutPhrase, isNegated, textAfter, wordsOf } from "./text";
import { afterAddVerb, FILLERS, hasVerb, isAddClause, isNotASetting, isRemoveClause, isRenameClause } from "./words";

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
    // A row without a readable change doesn't end in an addition: added stays undefined and the
    // clause is unread.
    const added = row || isNotASetting(clause) ? undefined : readAddedRow(clause, message);
    const isThere = added && rows.some((other) => !other.isRemoved && isSameRow(other, added));
    if (!added || isThere) {
      unread.push(clause);
      continue;
    }
    // Covers rows that earlier clauses of this call added, so naming a new row twice adds it once.
    const position = edits.additions.findIndex((addition) => isSameRow(addition, added));
    const { price, quantity } = added;
    if (position < 0) {
      // Uses the length before the row is appended, which is the index it will get: with two
      // additions so far, the third has index 2.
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
  // "Add a VIP table" isn't about a VIP ticket, unless that row has the noun in its own name.
  if (kind && kind !== row.kind && (isAdding || kind === "tables") && kindNamedIn(row.spoken) !== kind)
    return undefined;
  if (!isAdding) return row;
  const rowWords = wordsOf(row.spoken);
  // An addition is this row only if its name has no word beyond the row's: beside "VIP", a "VIP
  // lounge" is new. Without a name, the empty list passes and the row is kept.
  const isRow = wordsOf(normalise(readAddedRow(clause, clause)?.name ?? "")).every((word) => rowWords.includes(word));
  return isRow ? row : undefined;
}

function readRowChange(clause: string, row: NamedRow, message: string): RowOverride | undefined {
  const isUnwanted = isRemoveClause(clause) || (!isAddClause(clause) && isNegated(clause, row.spoken));
  if (isUnwanted) return row.isRemoved ? undefined : { removed: true };
  const figures = readRowFigures(clause, row);
  // Comes before renaming: a removed row returns by a figure or an add verb, and no new name is
  // read with it.
  if (row.isRemoved && (figures || isAddClause(clause))) return { removed: false, ...figures };
  const name = readNewName(clause, row, message);
  const override = { ...figures, ...(name !== undefined && normalise(name) !== row.spoken && { name }) };
  return Object.keys(override).length > 0 ? override : undefined;
}

/** What a clause sets of a row, where it says nothing else that could matter. */
export function readRowFigures(clause: string, row: NamedRow): RowOverride | undefined {
  if (isRenameClause(clause)) return undefined;
  const said = withWholeName(clause, row);
  const { price, quantity, people, seats, before, after, isUnclear } = readFigures(said, [row.spoken]);
  const others = wordsOf(cutPhrase(`${before} ${after}`, row.spoken));
  // One word that nothing accounts for voids all the figures, since it may change what they apply
  // to.
  const isUnderstood = others.every((word) => FILLERS.has(word) || hasVerb(word) || isRowWord(word));
  const count = quantity ?? people;
  if (isUnclear || !isUnderstood || !(price ?? count ?? seats)) return undefined;
  return { ...(price && { price }), ...(count && { quantity: count }), ...(seats && { seats }) };
}

const isRowWord = (word: string) => new RegExp(`^${ROW_NOUN}$`).test(word);

/**
 * Tries the whole name, then the aliases, then the first word, and takes the first that has text
 * after it.
 */
const textAfterName = (clause: string, row: NamedRow) =>
  [row.spoken, ...row.aliases, wordsOf(row.spoken)[0] ?? ""].map((name) => textAfter(clause, name)).find(Boolean) ?? "";

function readNewName(clause: string, row: NamedRow, message: string): string | undefined {
  if (!isRenameClause(clause)) return undefined;
  const after = textAfterName(clause, row);
  const quoted = /"([^"]+)"/.exec(clause)?.[1];
  // Quotes win, then what follows "to" or "as", then all that follows the name: " to front row"
  // gives "front row".
  const said = quoted ?? /\b(?:to|as)\s+(.+)$/.exec(after)?.[1] ?? after;
  // Strips these leading words only when more follows: "the tier gold" becomes "gold", but a lone
  // "tier" stays.
  const name = said.trim().replace(/^(?:(?:the|tier|tickets?|row|type)\s+)+/, "");
  return name === "" ? undefined : asTyped(name, message);
}

/** A new row: what is added by a verb, or simply priced ("backstage £80", "£15 on the door"). */
function readAddedRow(clause: string, message: string): RowAddition | undefined {
  const said = afterAddVerb(clause);
  if (said === undefined && hasVerb(clause)) return undefined;
  const { isUnclear, before, after, price, quantity, people, seats } = readFigures(said ?? clause);
  const offer = said === undefined ? readOffer(clause) : undefined;
  const name = said === undefined ? offer?.name : nameIn(before) || nameIn(after);
  if (!name || isUnclear) return undefined;
  const count = quantity ?? people;
  // Without a kind from the offer or the clause, the row becomes a ticket.
  return {
    kind: offer?.kind ?? kindNamedIn(said ?? "") ?? "tickets",
    name: capitalised(asTyped(name, message)),
    ...(price && { price }),
    ...(count && { quantity: count }),
    ...(seats && { seats }),
  };
}
