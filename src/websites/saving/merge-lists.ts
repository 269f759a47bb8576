import { isSame } from "@/kernel/form/form-values";

interface Keyed {
  id: string | number;
}
type Row = Record<string, unknown>;

/**
 * Merges two people's changes to a list. Both sides' additions stay, a row that either has changed outlives its deletion
 * by the other, and where both have changed one, mine goes.
 */
export function mergeKeyedLists<Item extends Keyed>(base: Item[], mine: Item[], theirs: Item[]): Item[] {
  const [inBase, inMine, inTheirs] = [base, mine, theirs].map((rows) => new Map(rows.map((row) => [row.id, row])));
  const kept = new Map<Item["id"], Item>();
  for (const id of new Set([...mine, ...theirs].map((row) => row.id))) {
    const [before, own, other] = [inBase!.get(id), inMine!.get(id), inTheirs!.get(id)];
    const isOwnNews = own && !isSame(own, before);
    const row = isOwnNews ? own : (other ?? own);
    const wasDeleted = before && (!own || !other);
    if (row && !(wasDeleted && isSame(row, before))) kept.set(id, row);
  }

  const idsOf = (rows: Item[], others: Map<Item["id"], Item>) =>
    rows.map(({ id }) => id).filter((id) => others.has(id));
  const haveTheyMoved = !isSame(idsOf(base, inTheirs!), idsOf(theirs, inBase!));
  const [leading, other] = haveTheyMoved ? [theirs, mine] : [mine, theirs];
  const order = leading.map(({ id }) => id).filter((id) => kept.has(id));
  other.forEach(({ id }, at) => {
    if (!kept.has(id) || order.includes(id)) return;
    const before = other.slice(0, at).findLast((row) => order.includes(row.id));
    order.splice(before ? order.indexOf(before.id) + 1 : 0, 0, id);
  });
  return order.map((id) => kept.get(id)!);
}

/**
 * For each row its place in the base list, or -1 for one that was added: equal rows belong together wherever they
 * stand, and a changed one belongs to the free place after that of the row before it.
 */
function placesInBase(base: Row[], rows: Row[]): number[] {
  const free = new Set(base.keys());
  const claim = (place: number | undefined) => (place !== undefined && free.delete(place) ? place : -1);
  const equal = rows.map((row) => claim([...free].find((place) => isSame(base[place], row))));
  let last = -1;
  return equal.map((found) => {
    const place = found === -1 ? claim(last + 1) : found;
    if (place !== -1) last = place;
    return place;
  });
}

/**
 * The same for rows that may have no id of their own. Rows with one identity are one row; those without (an empty text)
 * are told by what they hold and where they stand.
 */
export function mergeRowLists<Item extends object>(
  base: Item[],
  mine: Item[],
  theirs: Item[],
  identityOf: (row: Item) => string = () => "",
): Item[] {
  const isNamed = (row: Item) => identityOf(row) !== "";
  const unnamed = base.filter((row) => !isNamed(row)) as Row[];
  const keyed = (rows: Item[], side: string) => {
    const places = placesInBase(unnamed, rows.filter((row) => !isNamed(row)) as Row[]);
    const seen = new Map<string, number>();
    return rows.map((row, at) => {
      const identity = identityOf(row);
      const count = seen.get(identity) ?? 0;
      seen.set(identity, count + 1);
      // Of two rows with one identity, neither may swallow the other.
      if (identity) return { id: `value:${count}:${identity}`, row };
      const place = places.shift()!;
      return { id: place === -1 ? `new:${side}:${at}` : `base:${place}`, row };
    });
  };
  return mergeKeyedLists(keyed(base, "base"), keyed(mine, "mine"), keyed(theirs, "theirs")).map(({ row }) => row);
}
