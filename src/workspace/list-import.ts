import { isEventPast, type Dated } from "@/kernel/events/event-time";
import { claimFailure } from "@/kernel/form/untold-failures";
import { inCurrency } from "@/kernel/format/minor-units";
import { shiftClock } from "@/kernel/format/wall-clock";
import { plainLetters } from "@/kit/values/slug";
import type { WorkspaceRecord } from "./collection";
import { CSV_COLUMNS, keyColumnsOf, TIMES, type CsvColumn } from "./csv-columns";
import { readSetTime } from "./sheets/set-time";
import type { CsvFile, CsvRow } from "./sheets/csv-lists";

type Row = WorkspaceRecord & Record<string, unknown>;

/** A row of the file that isn't in the list, or not as the file has it. */
interface LeftOut {
  line: number;
  /** "" where the row has none. */
  name: string;
  /** "repeated" (the file has it before), "unclear" (it could be several records) or "elsewhere". */
  reason?: string;
  /** What the server said against it. It can be tried again. */
  refusal?: string;
  row?: CsvRow;
}

interface Step {
  row: CsvRow;
  /** The record that the row is about, unless it is a new one. */
  record?: Row;
  changes: Record<string, unknown>;
  /** The headings of cells that can't be about this event. */
  outdated: string[];
}

/** Names are one however they are spaced, and phone numbers also without any blank. */
const evenly = (value: unknown) =>
  typeof value === "string" ? value.trim().replaceAll(/[^\S\n]+/g, /^\+[\d ]+$/.test(value) ? "" : " ") : value;
const plain = (value: unknown) => (typeof value === "string" ? String(evenly(value)).toLowerCase() : "");

/** What the list has in a field, in the form in which a file's cell is read. */
const listed = (record: Record<string, unknown>, field: string) =>
  field === "setTime" ? readSetTime(String(record[field] ?? "")) : record[field];

/**
 * What each row of a file means for the list. A row changes the one record that has the same keys, such as a person's
 * name and email, as far as the file has them, or the one whose keys it corrects; all other records are new ones.
 * `kept` is what a copy of the list has lost: the list keeps it.
 */
export function planImport(rows: readonly Row[], file: CsvFile, list: string, event?: Dated) {
  const keys = keyColumnsOf(list).map(({ field }) => field);
  const keysIn = (record: Record<string, unknown>, { given }: CsvRow) =>
    String(keys.map((key) => (key in given ? plain(record[key]) : "")));
  const timesIn = (record: Record<string, unknown>, { given }: CsvRow) =>
    String(TIMES.map((field) => (field in given ? plain(listed(record, field)) : "")));
  const isNamed = (row: CsvRow) => (each: Row) => keysIn(each, row) === keysIn(row.given, row);
  /** With the same keys but for their accents, which spreadsheets lose and people put right. */
  const isRespelt = (row: CsvRow) => (each: Row) =>
    plainLetters(keysIn(each, row)) === plainLetters(keysIn(row.given, row));
  const sameAs = (row: CsvRow) =>
    rows.filter(isNamed(row)).filter((each) => timesIn(each, row) === timesIn(row.given, row));
  const steps: Step[] = [];
  const leftOut: LeftOut[] = file.unnamed.map((line) => ({ line, name: "" }));
  const met = new Set<unknown>();
  const spokenFor = new Set(file.rows.flatMap(sameAs));
  const isCopy = spokenFor.size * 2 >= Math.max(rows.length, file.rows.length);
  for (const row of file.rows) {
    const { entry, given, line, name } = row;
    const same = sameAs(row);
    const [record, another] = same.length
      ? same
      : rows.filter((each) => !spokenFor.has(each) && (isRespelt(row)(each) || isCorrected(each, given, list, isCopy)));
    // Two people may have one name, but not one email too.
    const names = [record, keys.every((key) => entry[key]) && keysIn(given, row) + timesIn(given, row)].filter(Boolean);
    const said = record ? differences(record, inItsCurrency(record, row, list)) : entry;
    const outdated = outdatedColumns(row, record, list, event).filter(
      ({ field, fallback }) => field in said && (record || said[field] !== fallback),
    );
    const changes = { ...said };
    for (const { field, fallback } of outdated)
      if (record) delete changes[field];
      else changes[field] = fallback;
    const isRepeated = names.some((who) => met.has(who));
    const reason = another ? "unclear" : isRepeated ? "repeated" : isElsewhere(record, changes) && "elsewhere";
    if (reason) leftOut.push({ line, name, reason });
    else steps.push({ row, record, changes, outdated: outdated.map(({ heading }) => heading) });
    for (const who of names) met.add(who);
    if (record && !another) spokenFor.add(record);
  }
  return { steps, leftOut, isCopy, kept: spokenFor.size ? rows.filter((each) => !spokenFor.has(each)) : [] };
}

/** Where the row names no currency, its amounts are in the one that the record has. */
function inItsCurrency(record: Row, { given, currency }: CsvRow, list: string): Record<string, unknown> {
  const columns = CSV_COLUMNS[list]!;
  const own = record[columns.find(({ as }) => as === "currency")?.field ?? ""];
  if (!currency || typeof own !== "string" || !own) return given;
  const amounts = columns.filter(({ as, field }) => as === "minor" && typeof given[field] === "number");
  const converted = amounts.map(({ field }) => [field, inCurrency(Number(given[field]), currency, own)]);
  return { ...given, ...Object.fromEntries(converted) };
}

const hasFinished = (status: unknown) => ["completed", "no_show"].includes(String(status));

/**
 * The columns in which the row speaks of an earlier event: of a stay that ended months before this one begins, with what
 * was agreed for it, or of what somebody has worked before it is over.
 */
function outdatedColumns({ given, entry }: CsvRow, record: Row | undefined, list: string, event?: Dated) {
  if (!event || isEventPast(event)) return [];
  const monthsBefore = shiftClock((event.startDate ?? "").slice(0, 10), { days: -92 });
  const columns = CSV_COLUMNS[list]!;
  const days = columns.filter(({ of, field }) => of === "stay" && /^\d{4}-\d\d-\d\d$/.test(String(given[field])));
  const wasEarlier =
    days.length > 0 &&
    days.every(({ field }) => String(given[field]) < monthsBefore && given[field] !== record?.[field]);
  const hasWorked = hasFinished(entry.status) && !hasFinished(record?.status);
  // A new record has its currency from the file: that alone promises nothing.
  const isEarlier = ({ of, as }: CsvColumn) => !!of && wasEarlier && (!!record || as !== "currency");
  return columns.filter((column) => (column.of === "work" ? hasWorked : isEarlier(column)));
}

/**
 * Whether the row is this record with its email, or another written key, filled in or corrected. Two people may have one
 * name, so nothing else that was written about them may differ, and something has to agree where a key was replaced. In
 * a copy of the list, whose own row for the record is missing, the name is enough.
 */
function isCorrected(record: Row, given: Record<string, unknown>, list: string, isCopy: boolean): boolean {
  const [first, ...others] = keyColumnsOf(list);
  const written = CSV_COLUMNS[list]!.filter(({ as }) => /^(text|written|phone)$/.test(as));
  const isSame = ({ field }: { field: string }) => plain(record[field]) === plain(given[field]);
  const isKept = (column: (typeof written)[number]) =>
    written.includes(column) ? !!plain(given[column.field]) : isSame(column);
  if (!others.length || !isSame(first!) || !others.every(isKept)) return false;
  if (isCopy) return true;
  const inBoth = written.filter(({ field }) => plain(record[field]) && plain(given[field]));
  const differing = inBoth.filter((column) => !isSame(column));
  return (
    differing.every((column) => others.includes(column)) && (!differing.length || differing.length < inBoth.length)
  );
}

/** The pass of a volunteer, for one, goes by what their own record says of them, and can't be sent elsewhere. */
const isElsewhere = (record: Row | undefined, changes: Record<string, unknown>) =>
  !!record?.personKind &&
  ["personName", "email", "phone"].some((field) => changes[field] && plain(changes[field]) !== plain(record[field]));

/**
 * None and no are written alike in a cell. An empty one takes nothing away: somebody may have told it since the list was
 * downloaded, or the column was filled in for newcomers alone.
 */
const differences = (record: Row, given: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(given).filter(
      ([field, value]) => value !== "" && (evenly(value) || null) !== (evenly(listed(record, field)) || null),
    ),
  );

/** So many writes are on their way at once, so that the last of a long list doesn't wait until it is given up. */
const AT_ONCE = 20;

/** Makes the writes, and gives the words for each that failed. `onProgress` hears what share is through. */
export async function settleAll<Item>(
  items: readonly Item[],
  write: (item: Item) => Promise<unknown>,
  onProgress?: (percent: number) => void,
) {
  const refusals = new Map<Item, string>();
  for (let at = 0; at < items.length; at += AT_ONCE) {
    onProgress?.((at / items.length) * 100);
    await Promise.all(
      items.slice(at, at + AT_ONCE).map((item) =>
        write(item).catch((failure: unknown) => {
          refusals.set(item, claimFailure(failure) ?? String(failure));
        }),
      ),
    );
  }
  return refusals;
}

/** The records to which the file gives another status, such as one from before somebody has decided. */
export const otherStatuses = (rows: readonly Row[], file: CsvFile, list: string, event?: Dated): Row[] =>
  planImport(rows, file, list, event).steps.flatMap(({ record, changes }) =>
    record && "status" in changes ? record : [],
  );

/** The file, as it leaves the status of whatever is in the list. */
export const withoutStatus = (file: CsvFile): CsvFile => ({
  ...file,
  rows: file.rows.map(({ given: { status: _, ...given }, ...row }) => ({ ...row, given })),
});

interface List {
  rows: Row[];
  /** For which the list is. */
  event?: Dated;
  add: (values: object) => Promise<unknown>;
  change: (row: Row, changes: object) => Promise<unknown>;
}

export async function importRows(list: List, file: CsvFile, name: string, onProgress?: (percent: number) => void) {
  const { steps, leftOut, isCopy, kept } = planImport(list.rows, file, name, list.event);
  const isChange = ({ changes }: Step) => Object.keys(changes).length > 0;
  const refusals = await settleAll(
    steps.filter(isChange),
    ({ record, changes }) => (record ? list.change(record, changes) : list.add(changes)),
    onProgress,
  );
  for (const [{ row }, refusal] of refusals) leftOut.push({ line: row.line, name: row.name, refusal, row });
  const done = steps.filter((step) => !refusals.has(step));
  return {
    added: done.filter(({ record }) => !record).map(({ row }) => row.name),
    changed: done.filter((step) => step.record && isChange(step)).length,
    unchanged: done.filter((step) => !isChange(step)).length,
    kept,
    isCopy,
    leftOut: leftOut.toSorted((a, b) => a.line - b.line),
    unread: done
      .map(({ row: { line, unread }, outdated }) => ({ line, headings: [...unread, ...outdated] }))
      .filter(({ headings }) => headings.length),
    unknown: file.unknown,
  };
}
export type ImportOutcome = Awaited<ReturnType<typeof importRows>>;

/** What two attempts have come to, the second of which took the rows that were refused in the first. */
export const outcomeOfBoth = (first: ImportOutcome, second: ImportOutcome): ImportOutcome => ({
  added: [...first.added, ...second.added],
  changed: first.changed + second.changed,
  unchanged: first.unchanged + second.unchanged,
  kept: first.kept,
  isCopy: first.isCopy,
  leftOut: [...first.leftOut.filter(({ row }) => !row), ...second.leftOut].toSorted((a, b) => a.line - b.line),
  unread: [...first.unread, ...second.unread],
  unknown: first.unknown,
});
