// In development and in tests only: what can be typed and "saved" has to reach the server.
import { ShownFailure } from "@/kernel/api/failures";
import { isSame } from "@/kernel/form/form-values";
import type { Collection, WorkspaceRecord } from "../collection";

const tidy = (value: unknown): unknown => (typeof value === "string" ? value.trim() : value) || null;

/** Throws where a new value leaves what is sent as it was. `changes` has the new values where `after` has others too. */
export function refuseUnsent<Row extends WorkspaceRecord>(
  collection: Collection<Row>,
  before: Row,
  after: Row,
  changes: Partial<Row> = after,
): void {
  const body = collection.toBody(after);
  refuse(collection, Object.keys(changes), (name) => {
    const isNew = !isSame(tidy(before[name]), tidy(after[name]));
    return isNew && isSame(collection.toBody({ ...after, [name]: before[name] }), body);
  });
}

/** Throws where a form draws a field that `toBody` never reads, whether or not anything was typed there. */
export function refuseUnread<Row extends WorkspaceRecord>(collection: Collection<Row>, row: Row, fields: string[]) {
  const read = new Set<PropertyKey>();
  const watch = (values: Row, name: string) => (read.add(name), Reflect.get(values, name) as unknown);
  collection.toBody(new Proxy(row, { get: watch as ProxyHandler<Row>["get"] }));
  refuse(collection, fields, (name) => name in row && !read.has(name));
}

function refuse<Row extends WorkspaceRecord>(
  { path, shownOnly = [] }: Collection<Row>,
  names: string[],
  isLost: (name: keyof Row) => boolean,
): void {
  const known: PropertyKey[] = ["id", "version", ...shownOnly];
  const lost = names.filter((name) => !known.includes(name) && isLost(name as keyof Row));
  if (!lost.length) return;
  const words = `${path}: ${lost.join(", ")} is not sent. Name it in toBody, or in shownOnly.`;
  console.error(words);
  throw new ShownFailure(words);
}
