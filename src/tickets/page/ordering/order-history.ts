import { compareNames } from "@/kit/values/compare-names";
export interface Orderable {
  id: string;
  displayName: string;
  sortOrder?: number | string | null;
}

/** Orders of ids, oldest first, and the one that is shown. Position 0 is the order as loaded or last saved. */
export interface OrderHistory {
  snapshots: readonly (readonly string[])[];
  position: number;
}

const placeOf = ({ sortOrder }: Orderable): number => Math.trunc(Number(sortOrder)) || 0;

export const inSavedOrder = <Row extends Orderable>(rows: readonly Row[]): Row[] =>
  rows.toSorted((a, b) => placeOf(a) - placeOf(b) || compareNames(a.displayName, b.displayName));

/** The rows in the order of the ids; those that have appeared since follow at the end. */
export function inOrderOf<Row extends Orderable>(ids: readonly string[], rows: readonly Row[]): Row[] {
  const places = new Map(ids.map((id, place) => [id, place]));
  return rows.toSorted((a, b) => (places.get(a.id) ?? ids.length) - (places.get(b.id) ?? ids.length));
}

function exchanged(ids: readonly string[], from: number, to: number): readonly string[] {
  const [first, second] = [ids[from], ids[to]];
  return first === undefined || second === undefined ? ids : ids.with(from, second).with(to, first);
}

/** A dragged row changes places with each row that it passes, one snapshot each; what could be redone is gone. */
export function withMove(history: OrderHistory, shown: readonly string[], from: number, to: number): OrderHistory {
  const snapshots = [...history.snapshots.slice(0, history.position), shown];
  const step = Math.sign(to - from);
  for (let at = from, ids = shown; at !== to; at += step) {
    ids = exchanged(ids, at, at + step);
    snapshots.push(ids);
  }
  return { snapshots, position: snapshots.length - 1 };
}

export const atPosition = ({ snapshots }: OrderHistory, position: number): OrderHistory => ({
  snapshots,
  position: Math.max(0, Math.min(position, snapshots.length - 1)),
});

export const numbered = (ids: readonly string[]) => ids.map((id, place) => ({ id, sortOrder: place + 1 }));

interface SaleTurn {
  id: string;
  flagAlwaysAvailable?: boolean;
}

/** On sale only once the type before it has sold out. */
const isWaiting = (row: SaleTurn | undefined) => row?.flagAlwaysAvailable === false;

/**
 * The order with a new duplicate after its source, and also after those that wait for the source to sell out: else they
 * would wait for the duplicate. Nothing when the source has gone.
 */
export function withDuplicateAfterSource(
  rows: readonly SaleTurn[],
  sourceId: string,
  id: string,
): string[] | undefined {
  const others = rows.filter((row) => row.id !== id);
  let place = others.findIndex((row) => row.id === sourceId) + 1;
  if (!place) return undefined;
  if (!isWaiting(rows.find((row) => row.id === id))) while (isWaiting(others[place])) place++;
  return others.map((row) => row.id).toSpliced(place, 0, id);
}
