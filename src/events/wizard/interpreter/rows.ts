import type { AppliedTemplate } from "../templates/apply-template";
import type { RowKind } from "../templates/template";
import { ROW_KINDS } from "../templates/template";
import { readFigures } from "./figures";
import { kindNamedIn } from "./goods";
import { normalise } from "./normalise";
import { mentions, replacePhrase, wordsOf } from "./text";

/** Other names for the templates' rows, by the last part of their keys. */
export const ROW_ALIASES: Readonly<Record<string, readonly string[]>> = {
  generalAdmission: ["ga", "gen admission", "general entry", "full price"],
  standard: ["ga", "general admission", "regular", "full price"],
  earlyBird: ["earlybird"],
  firstRelease: ["1st release", "tier 1", "phase 1", "first tier"],
  secondRelease: ["2nd release", "tier 2", "phase 2", "second tier"],
  finalRelease: ["third release", "3rd release", "last release", "tier 3", "phase 3", "final tier"],
  singleDay: ["day pass", "single day"],
  child: ["children", "kid"],
};

/** A row as a message can name it; removed rows stay nameable, so that they can come back. */
export interface NamedRow {
  key: string;
  kind: RowKind;
  /** As shown, and as compared. */
  name: string;
  spoken: string;
  aliases: readonly string[];
  seats?: number;
  isRemoved: boolean;
}

export function namedRows(applied: AppliedTemplate): NamedRow[] {
  const shown = ROW_KINDS.flatMap((kind) => applied[kind]).map((row) => ({ row, isRemoved: false }));
  const removed = applied.removedRows.map((row) => ({ row: { ...row, seats: undefined }, isRemoved: true }));
  return [...shown, ...removed].map(({ row: { key, kind, name, seats }, isRemoved }) => {
    const aliases = ROW_ALIASES[key.split(".").at(-1) ?? ""] ?? [];
    return { key, kind, name, spoken: normalise(name), aliases, seats, isRemoved };
  });
}

/** A "3 day pass" is no day pass. */
const aliasIn = (clause: string, { aliases }: NamedRow) =>
  aliases.find((alias) => mentions(clause.replace(/\b[2-9][\s-]day\b/, ""), alias));

const MIN_NICKNAME = 4;
const firstWord = ({ spoken }: NamedRow) => wordsOf(spoken)[0] ?? "";

/** "20 sofas" as "20 sofa seat", where the row is named so. */
export function withWholeName(clause: string, row: NamedRow): string {
  if (mentions(clause, row.spoken)) return clause;
  const alias = aliasIn(clause, row) ?? (firstWord(row).length >= MIN_NICKNAME ? firstWord(row) : undefined);
  return alias ? replacePhrase(clause, alias, row.spoken) : clause;
}

/**
 * The row that a clause names: by its whole name, the longest that fits, else by another name for it ("GA") or a
 * first word that only it has ("General"), else as the only table there is of that size.
 */
export function findNamedRow(clause: string, all: readonly NamedRow[], topicWords: ReadonlySet<string>) {
  const whole = all
    .filter((row) => row.spoken !== "" && mentions(clause, row.spoken))
    .toSorted((a, b) => b.spoken.length - a.spoken.length || Number(a.isRemoved) - Number(b.isRemoved));
  if (whole[0]) return whole[0];

  const { seats } = readFigures(clause);
  const rows = all.filter((row) => !seats || row.seats === Number(seats));
  const byAlias = rows.find((row) => aliasIn(clause, row));
  if (byAlias) return byAlias;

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
