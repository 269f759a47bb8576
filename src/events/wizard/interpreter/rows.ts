import type { AppliedTemplate } from "../templates/apply-template";
import type { RowKind } from "../templates/template";
import { ROW_KINDS } from "../templates/template";
import { kindNamedIn } from "./words";
import { mentions, normalise, wordsOf } from "./text";

/** A row as a message can name it; removed rows stay nameable, so that they can come back. */
export interface NamedRow {
  key: string;
  kind: RowKind;
  /** As shown, and as compared. */
  name: string;
  spoken: string;
  isRemoved: boolean;
}

export function namedRows(applied: AppliedTemplate): NamedRow[] {
  const shown = ROW_KINDS.flatMap((kind) => applied[kind]).map((row) => ({ row, isRemoved: false }));
  const removed = applied.removedRows.map((row) => ({ row, isRemoved: true }));
  return [...shown, ...removed].map(({ row: { key, kind, name }, isRemoved }) => {
    return { key, kind, name, spoken: normalise(name), isRemoved };
  });
}

const MIN_NICKNAME = 4;

/**
 * The row that a clause names: by its whole name, the longest that fits, else by a first word that only it has
 * ("General" for "General admission"), else as the only table there is.
 */
export function findNamedRow(clause: string, rows: readonly NamedRow[], topicWords: ReadonlySet<string>) {
  const whole = rows
    .filter((row) => row.spoken !== "" && mentions(clause, row.spoken))
    .toSorted((a, b) => b.spoken.length - a.spoken.length || Number(a.isRemoved) - Number(b.isRemoved));
  if (whole[0]) return whole[0];

  const firstWord = (row: NamedRow) => wordsOf(row.spoken)[0] ?? "";
  const byNickname = rows.filter((row) => {
    const word = firstWord(row);
    const isOnlyOne = rows.every((other) => other === row || !mentions(other.spoken, word));
    return word.length >= MIN_NICKNAME && !topicWords.has(word) && isOnlyOne && mentions(clause, word);
  });
  if (byNickname.length === 1) return byNickname[0];

  const tables = rows.filter((row) => row.kind === "tables");
  const isAboutTables = kindNamedIn(clause) === "tables" && !/\bvip\b/.test(clause);
  return tables.length === 1 && isAboutTables ? tables[0] : undefined;
}
