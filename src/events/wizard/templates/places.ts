import type { RowKind, TemplateRow } from "./template";

/** How many places a table takes until the organiser has said how many it is for. */
export const USUAL_TABLE = 6;

/** How many places one takes until the organiser has said how many it is for. */
export function usualSeats(kind: RowKind, name: string): number {
  if (kind === "tables") return USUAL_TABLE;
  return /\bfamil(?:y|ies)\b/i.test(name) ? 4 : /\bcouples?\b/i.test(name) ? 2 : 1;
}

/** Whoever watches from home takes no place in the room. */
export const isAtHome = (name: string) => /online|stream|virtual/i.test(name);

interface Room {
  /** How many a table is for. */
  seats: number;
  capacity?: number;
  /** Whether nothing else is sold in it. */
  isAlone: boolean;
}

/** Tables have their share of the room, or else take half of it at most, unless all guests come by the table. */
export function tableCount(
  { quantity, capacityShare }: TemplateRow,
  { seats, capacity, isAlone }: Room,
): number | undefined {
  if (!capacity) return quantity;
  if (isAlone) return Math.max(1, Math.floor(capacity / seats));
  if (capacityShare) return Math.round((capacity * capacityShare) / seats);
  return quantity && Math.min(quantity, Math.max(1, Math.floor(capacity / 2 / seats)));
}

interface Guests extends Pick<TemplateRow, "capacityShare"> {
  key: string;
  /** Without one they have their share of the places that the others leave. */
  quantity?: number;
  /** How many people one ticket or table is for. */
  seats: number;
  isAtHome?: boolean;
}

/** How many there are of each ticket that has no quantity of its own. */
export function shareRoom(capacity: number | undefined, guests: Guests[]): Map<string, number> {
  const taken = guests.reduce((sum, { quantity = 0, seats, isAtHome }) => sum + (isAtHome ? 0 : quantity * seats), 0);
  const places = allocateCapacity(capacity && capacity - taken, guests);
  const counts = new Map<string, number>();
  const singles: string[] = [];
  let over = 0;
  for (const [i, { key, seats }] of guests.entries()) {
    const part = places[i];
    if (part === undefined) continue;
    counts.set(key, Math.floor(part / seats));
    over += part % seats;
    if (seats === 1) singles.push(key);
  }
  // A ticket for four takes four places; the largest type for one has what that leaves.
  const countOf = (key: string) => counts.get(key) ?? 0;
  const [largest] = singles.toSorted((one, other) => countOf(other) - countOf(one));
  if (largest) counts.set(largest, countOf(largest) + over);
  return counts;
}

/**
 * Divides the capacity among the ticket rows: each gets its share, rows without one divide the rest evenly, and what
 * rounding leaves goes to the rows that lost most by it. Rows with a quantity of their own take no part.
 */
export function allocateCapacity(
  capacity: number | undefined,
  rows: readonly Partial<TemplateRow>[],
): (number | undefined)[] {
  const taking = rows.flatMap((row, i) => (row.quantity === undefined ? [i] : []));
  const seats = Math.floor(capacity ?? 0);
  const result: (number | undefined)[] = rows.map(() => undefined);
  if (seats <= 0 || taking.length === 0) return result;

  const shares = taking.map((i) => rows[i]?.capacityShare);
  const given = shares.reduce<number>((sum, share) => sum + (share ?? 0), 0);
  const open = shares.filter((share) => share === undefined).length;
  const evenShare = given < 1 ? (1 - given) / (open || 1) : given / shares.length;
  const weights = shares.map((share) => share ?? evenShare);
  const total = weights.reduce((sum, weight) => sum + weight, 0);

  const exact = weights.map((weight) => (seats * weight) / total);
  const left = seats - exact.reduce((sum, part) => sum + Math.floor(part), 0);
  const loss = (i: number) => (exact[i] ?? 0) % 1;
  const roundedUp = new Set([...exact.keys()].toSorted((a, b) => loss(b) - loss(a)).slice(0, left));

  taking.forEach((row, i) => (result[row] = Math.floor(exact[i] ?? 0) + (roundedUp.has(i) ? 1 : 0)));
  return result;
}
