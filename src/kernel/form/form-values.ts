import type { Messages } from "@/kit/form/useForm";
import { versionConflict } from "../api/failures";
import { isObject, readRecord } from "../api/loose-values";
import { noteComparison } from "./submitted-form";

export const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/** The values that differ from those before: what an update has to name. */
export function changesOf<Values extends object>(before: Values, after: Values): Partial<Values> {
  const changes: Partial<Values> = {};
  for (const name in after) {
    const isNewFile = after[name] instanceof Blob && after[name] !== before[name];
    if (isNewFile || !isSame(before[name], after[name])) changes[name] = after[name];
  }
  return changes;
}

const isGroup = (value: unknown): value is object =>
  isObject(value) && Object.getPrototypeOf(value) === Object.prototype;

const withoutOuterSpaces = (value: unknown) =>
  JSON.stringify(value, (_, each: unknown) => (typeof each === "string" ? each.trim() : each));

/** The same but for the spaces around texts, which a server takes off as it saves them. */
export const isSameOnceSaved = (one: unknown, other: unknown): boolean =>
  withoutOuterSpaces(one) === withoutOuterSpaces(other);

/** Whether somebody else has changed a value since the user first saw it, and to something else than the user. */
export function isTaken(theirs: unknown, known: unknown, own: unknown): boolean {
  noteComparison();
  return !isSameOnceSaved(theirs, known) && !isSameOnceSaved(theirs, own);
}

/**
 * The user's values without the changes of what somebody else has changed too, or of another part of the same choice:
 * those are as before.
 */
export function withoutContested<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided: PropertyKey[][] = [],
): Values {
  const own = { ...after };
  const changes = changesOf(before, after);
  for (const names of undivided as (keyof Values)[][]) {
    const [theirs, known, chosen] = [newer, before, after].map((each) => names.map((name) => each[name]));
    if (names.some((name) => name in changes) && isTaken(theirs, known, chosen))
      for (const name of names) own[name] = before[name];
  }
  for (const name in changesOf(before, own)) {
    const [theirs, known, mine] = [newer[name], before[name], after[name]];
    if (isGroup(theirs) && isGroup(known) && isGroup(mine)) own[name] = withoutContested(theirs, known, mine);
    else if (isTaken(theirs, known, mine)) own[name] = known;
  }
  return own;
}

/** A newer copy with the changes on top, also within groups of fields; nothing where some are contested. */
function merge<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided?: PropertyKey[][],
): Values | undefined {
  if (!isSame(withoutContested(newer, before, after, undivided), after)) return undefined;
  const changes = changesOf(before, after);
  for (const name in changes) {
    const [theirs, known, own] = [newer[name], before[name], after[name]];
    if (isGroup(theirs) && isGroup(known) && isGroup(own)) changes[name] = merge(theirs, known, own);
  }
  const merged = Object.entries({ ...newer, ...changes });
  return Object.fromEntries(merged.filter(([name]) => name in after || !(name in before))) as Values;
}

/**
 * Whether somebody else has changed something that the user has changed too, and otherwise. The names of each list in
 * `undivided` count as one thing.
 */
export const isContested = <Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided?: Undivided<Values>,
): boolean => !merge(newer, before, after, undivided);

/** Somebody else was first. The form settles it with their copy, which is in its own terms. */
export const collisionWith = (newer: object): Error => Object.assign(versionConflict(newer), { newerValues: newer });

type Check<Values> = (values: Values) => object | undefined;

/** The values, unless the form's rules object to them: two people's changes may each be sound, but not together. */
export function soundOr<Values extends object>(newer: Values, merged: Values, check?: Check<Values>): Values {
  if (Object.keys(flatMessages(check?.(merged))).length) throw collisionWith(newer);
  return merged;
}

/**
 * A newer copy with the user's changes on top: field by field, also in groups of fields. Where somebody else has changed
 * the same, or the form's rules object to the outcome, it throws a conflict, which the form settles with the newer copy.
 */
export function layOver<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  check?: Check<Values>,
  undivided?: Undivided<Values>,
): Values {
  const merged = merge(newer, before, after, undivided);
  if (!merged) throw collisionWith(newer);
  return soundOr(newer, merged, check);
}

/** What such a conflict brings: unlike a server's copy, it is in the form's own terms. */
export const newerValuesOf = <Values>(failure: unknown) => readRecord(failure).newerValues as Values | undefined;

interface Row {
  key?: unknown;
  id?: unknown;
}

const isRow = (value: unknown): value is Row => isGroup(value);
const keyOf = (row: unknown) => (isRow(row) && (row.key || row.id)) || undefined;

/** After a lost answer, a row that the user has added may be there already, by an id of the server's. */
const isSameNewRow = (theirs: unknown, own: unknown) =>
  isRow(theirs) &&
  isRow(own) &&
  !own.id &&
  isSameOnceSaved({ ...theirs, ...own, key: theirs.key, id: theirs.id }, theirs);

/** Lists of names that are one choice, of the form's fields or of those of its rows. */
export type Undivided<Values> = (keyof Values | RowField<Values[keyof Values]>)[][];
type RowField<List> = List extends readonly (infer Row extends object)[] ? keyof Row : never;

/** Without keys, the first text that no two rows share, such as a name or a flight's number, tells them apart. */
function namingFieldOf(saved: unknown[]): string | undefined {
  return Object.keys(readRecord(saved[0])).find((name) => {
    const texts = saved.map((row) => readRecord(row)[name]);
    return texts.every((text) => typeof text === "string" && text.trim()) && new Set(texts).size === texts.length;
  });
}

/** Without keys, a row is the saved one that it equals, or that has its name, or a changed one where that stood, or new. */
function placesIn(saved: unknown[], rows: unknown[], haveOneName: typeof isSame): unknown[] {
  const left = new Set(saved.keys());
  const found = new Map<number, number>();
  for (const isOne of [isSame, haveOneName])
    for (const [at, row] of rows.entries()) {
      const place = found.has(at) ? undefined : [...left].find((each) => isOne(saved[each], row));
      if (place !== undefined && left.delete(place)) found.set(at, place);
    }
  let last = -1;
  return rows.map((_, at) => {
    const place = found.get(at);
    if (place === undefined && !left.delete(last + 1)) return {};
    return (last = place ?? last + 1);
  });
}

/** Somebody else's changes of a list's other rows stay. */
function withOwnRows(newer: unknown, before: unknown, after: unknown, undivided: PropertyKey[][]): unknown {
  if (!Array.isArray(newer) || !Array.isArray(before) || !Array.isArray(after)) return after;
  const haveKeys = [newer, before].every(
    (rows: unknown[]) => new Set(rows.flatMap((row) => keyOf(row) ?? [])).size === rows.length,
  );
  const areRows = [...newer, ...before].some((row) => typeof row === "object");
  const markOf = (row: unknown) => (haveKeys ? keyOf(row) : JSON.stringify(row));
  const naming = namingFieldOf(before);
  const haveOneName = (one: unknown, other: unknown) =>
    !!naming && readRecord(one)[naming] === readRecord(other)[naming];
  const namesOf = (rows: unknown[]) => (haveKeys || !areRows ? rows.map(markOf) : placesIn(before, rows, haveOneName));
  const byName = (rows: unknown[]) => {
    const names = namesOf(rows);
    return new Map(rows.map((row, place) => [names[place], row]));
  };

  const [theirs, saved, names] = [byName(newer), byName(before), namesOf(after)];
  const added = [...theirs].flatMap(([name, row]) => (saved.has(name) ? [] : [row]));
  const own = after.map((row: unknown, place): unknown[] => {
    const name = names[place];
    if (!saved.has(name)) return [added.find((each) => isSameNewRow(each, row)) ?? row];
    const [current, known] = [theirs.get(name), saved.get(name)];
    if (isSame(row, known)) return theirs.has(name) ? [current] : [];
    if (isSameNewRow(current, row)) return [current];
    const isEdited = haveKeys || (haveOneName(known, current) && haveOneName(known, row));
    return [isEdited && isRow(current) && isRow(known) && isRow(row) ? withEdits(current, known, row, undivided) : row];
  });
  const taken = new Set(own.flat().map(markOf));
  const left = added.filter((row) => !taken.has(markOf(row)));

  const stayed = new Set(names);
  const order = [...saved.keys()].filter((name) => stayed.has(name));
  const isReordered = names.filter((name) => saved.has(name)).some((name, place) => name !== order[place]);
  if (isReordered) return [...own.flat(), ...left];
  // In their order, with the user's new rows behind the ones that they were put behind.
  const behind = new Map<unknown, unknown[]>([[undefined, []]]);
  let last: unknown;
  for (const [place, rows] of own.entries()) {
    if (theirs.has(names[place])) last = names[place];
    if (!behind.has(last)) behind.set(last, []);
    behind.get(last)!.push(...rows);
  }
  const inTheirOrder = [...theirs].flatMap(([name, row]) => behind.get(name) ?? (left.includes(row) ? [row] : []));
  return [...behind.get(undefined)!, ...inTheirOrder];
}

/**
 * The user's changes on top of newer values, whatever somebody else has changed. The names of each list in `undivided`
 * are one choice: where the user has changed any of them, all are the user's.
 */
export function withEdits<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided: PropertyKey[][] = [],
): Values {
  noteComparison();
  const edits = changesOf(before, after);
  const chosen = undivided.filter((names) => names.some((name) => name in edits)).flat() as (keyof Values)[];
  for (const name of chosen) edits[name] = after[name];
  for (const name in edits) {
    if (chosen.includes(name)) continue;
    const [theirs, known, own] = [newer[name], before[name], after[name]];
    const isInGroup = isGroup(theirs) && isGroup(known) && isGroup(own);
    edits[name] = isInGroup
      ? (merge(theirs, known, own) ?? withEdits(theirs, known, own))
      : (withOwnRows(theirs, known, own, undivided) as Values[typeof name]);
  }
  return { ...newer, ...edits };
}

/** The messages of a check's answer, which may be nested and have gaps, by the fields' whole names. */
export function flatMessages(found: unknown, path = ""): Messages {
  if (typeof found === "string") return found ? { [path]: found } : {};
  const inner = Object.entries(isObject(found) ? found : {});
  return Object.assign({}, ...inner.map(([key, each]) => flatMessages(each, path ? `${path}.${key}` : key)));
}

const bare = (name: string) => name.toLowerCase().replaceAll(/[^a-z\d]/g, "");

/** The server's "rows[0].unit_price" is the form's "rows.0.unitPrice". */
export const underFieldNames = (messages: Messages, names: string[]): Messages =>
  Object.fromEntries(
    Object.entries(messages).map(([said, text]) => [names.find((name) => bare(name) === bare(said)) ?? said, text]),
  );

/** Tells one form's draft from another's, without giving away what it holds. */
export function draftNameOf(place: string, saved: object): string {
  const about = "id" in saved && saved.id ? [saved.id, Object.keys(saved)] : saved;
  let hash = 0;
  for (const sign of JSON.stringify(about)) hash = (hash * 31 + sign.charCodeAt(0)) | 0;
  return `${place}:${hash}`;
}
