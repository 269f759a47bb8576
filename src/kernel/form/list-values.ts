// How the rows that the user has changed go together with somebody else's.
import { readRecord } from "../api/loose-values";
import { mergeMoments } from "./moment-values";
import { movedPeriods, namedAsOne } from "./one-choice";
import { isGroup, isSame, isSameOnceSaved, lists } from "./same-values";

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

/** Without keys, the text that the fewest rows share, such as a name or a flight's number, tells them apart. */
function namingFieldOf(saved: unknown[]): string | undefined {
  const textsOf = (name: string) => saved.map((row) => readRecord(row)[name]);
  return Object.keys(readRecord(saved[0]))
    .filter((name) => textsOf(name).every((text) => typeof text === "string" && text.trim()))
    .toSorted((one, other) => new Set(textsOf(other)).size - new Set(textsOf(one)).size)[0];
}

/** Without keys, a row is the saved one that it equals, or that has its name, or a changed one where that stood, or new. */
function placesIn(saved: unknown[], rows: unknown[], haveOneName: typeof isSame): unknown[] {
  const left = new Set(saved.keys());
  const found = new Map<number, number>();
  for (const isOne of [isSame, haveOneName])
    for (const [at, row] of rows.entries()) {
      const place = found.has(at) ? undefined : [at, ...left].find((each) => left.has(each) && isOne(saved[each], row));
      if (place !== undefined && left.delete(place)) found.set(at, place);
    }
  let last = -1;
  return rows.map((_, at) => {
    const place = found.get(at);
    if (place === undefined && !left.delete(last + 1)) return {};
    return (last = place ?? last + 1);
  });
}

const isEmptyRow = (row: unknown) => isRow(row) && Object.values(row).every((value) => value === "" || value == null);

/** Somebody else's changes of a list's other rows stay. */
const withOwnRows: typeof lists.merge = (newer, before, after, mergeRows) => {
  if (!Array.isArray(newer) || !Array.isArray(before) || !Array.isArray(after))
    return mergeMoments(newer, before, after);
  // The empty row that a form shows in a list without any isn't the one that somebody else has added.
  if (before.length && before.every(isEmptyRow) && !newer.some(isEmptyRow)) {
    const added = after.filter((row) => !isEmptyRow(row));
    return withOwnRows(newer, [], added, mergeRows);
  }
  const haveKeys = [newer, before].every(
    (rows: unknown[]) => new Set(rows.flatMap((row) => keyOf(row) ?? [])).size === rows.length,
  );
  const areRows = [...newer, ...before].some((row) => typeof row === "object");
  const markOf = (row: unknown) => (haveKeys ? keyOf(row) : row);
  const naming = namingFieldOf(before);
  const haveOneName = (one: unknown, other: unknown) =>
    !!naming && readRecord(one)[naming] === readRecord(other)[naming];
  const namesOf = (rows: unknown[]) => (haveKeys || !areRows ? rows.map(markOf) : placesIn(before, rows, haveOneName));
  const byName = (rows: unknown[]) => {
    const names = namesOf(rows);
    return new Map(rows.map((row, place) => [names[place], row]));
  };

  const [theirs, saved, names] = [byName(newer), byName(before), namesOf(after)];
  const left = new Set([...theirs].flatMap(([name, row]) => (saved.has(name) ? [] : [row])));
  const own = after.map((row: unknown, place): unknown[] => {
    const name = names[place];
    if (!saved.has(name)) {
      const there = [...left].find((each) => markOf(each) === markOf(row) || isSameNewRow(each, row));
      left.delete(there);
      return [isSameNewRow(there, row) ? there : row];
    }
    const [current, known] = [theirs.get(name), saved.get(name)];
    if (isSame(row, known)) return theirs.has(name) ? [current] : [];
    if (isSameNewRow(current, row)) return [current];
    const isEdited = haveKeys || (haveOneName(known, current) && haveOneName(known, row));
    return [isEdited && isRow(current) && isRow(known) && isRow(row) ? mergeRows(current, known, row) : row];
  });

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
  const inTheirOrder = [...theirs].flatMap(([name, row]) => behind.get(name) ?? (left.has(row) ? [row] : []));
  return [...behind.get(undefined)!, ...inTheirOrder];
};

Object.assign(lists, { merge: withOwnRows, namedAsOne, movedPeriods });
