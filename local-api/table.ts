import { groupBy } from "./rows.ts";
import type { World } from "./world.ts";

/** Records of one kind, in memory, in the order of their making. */
export class Collection<Row extends { id: string }> {
  readonly #rows = new Map<string, Row>();
  readonly #defaults: Partial<Row>;
  #count = 0;
  #groups = new Map<keyof Row, Map<unknown, Row[]>>();

  constructor(rows: Row[] = [], defaults: Partial<Row> = {}) {
    this.#defaults = defaults;
    for (const row of rows) this.add(row);
  }
  add(row: Row): Row {
    this.#groups.clear();
    this.#rows.set(row.id, row);
    return row;
  }
  /** Adds a record under the next free number. */
  create(values: Omit<Row, "id">, above = 1000): Row {
    let id: string;
    do id = String(above + ++this.#count);
    while (this.#rows.has(id));
    return this.add({ ...structuredClone(this.#defaults), ...values, id } as Row);
  }
  find(id: string | number | undefined): Row | undefined {
    return this.#rows.get(String(id));
  }
  all(test: (row: Row) => boolean = () => true): Row[] {
    // Without a copy of them all first: some answers look through thousands of rows thousands of times.
    const found: Row[] = [];
    for (const row of this.#rows.values()) if (test(row)) found.push(row);
    return found;
  }
  /** The rows whose field holds a value, found at once among thousands. Only for a field that never changes. */
  with<Field extends keyof Row>(field: Field, value: Row[Field]): Row[] {
    const groups = this.#groups.get(field) ?? groupBy<Row, unknown>([...this.#rows.values()], (row) => row[field]);
    this.#groups.set(field, groups);
    return [...(groups.get(value) ?? [])];
  }
  change(id: string, values: Partial<Row>): Row {
    const row = this.#rows.get(id);
    if (!row) throw new Error(`There is no record ${id}.`);
    return Object.assign(row, values);
  }
  remove(id: string): boolean {
    this.#groups.clear();
    return this.#rows.delete(id);
  }
}

export type Table<Row extends { id: string }> = (world: World) => Collection<Row>;

/**
 * Declares a kind of record: `notes(world)` are that world's, seeded when they are first asked for. A record that is
 * created later has the `defaults` of whatever it leaves out.
 */
export function table<Row extends { id: string }>(
  seed: (world: World) => Row[] = () => [],
  defaults?: NoInfer<Partial<Row>>,
): Table<Row> {
  const ofWorld = new WeakMap<World, Collection<Row>>();
  return (world) => {
    const rows = ofWorld.get(world) ?? new Collection(seed(world), defaults);
    ofWorld.set(world, rows);
    return rows;
  };
}
