import type { Context } from "hono";
import type { Table } from "../../table.ts";
import { bankFor } from "../account.ts";
import type { Owned } from "../invoices.ts";
import { bankRefusal } from "../wire.ts";

/** The brand's rows, newest first. Reading takes the right to look, anything else that to manage. */
export function ownRows<Row extends Owned>(c: Context, of: Table<Row>): Row[] {
  const { world, brand } = bankFor(c, c.req.method === "GET" ? "read" : "manage");
  return of(world)
    .all((row) => row.brandId === brand.id)
    .toReversed();
}

export function ownRow<Row extends Owned>(c: Context, of: Table<Row>, id: unknown = c.req.param("id")): Row {
  const row = ownRows(c, of).find((each) => each.id === id);
  if (!row) throw bankRefusal(404, "NOT_FOUND", "This record doesn't exist");
  return row;
}

export const picked = (sent: Record<string, unknown>, names: string[]) =>
  Object.fromEntries(Object.entries(sent).filter(([name]) => names.includes(name)));

/** What a PUT leaves out. */
export const emptied = (names: string[]) => Object.fromEntries(names.map((name) => [name, null]));

/** Whether a time lies within the request's `name[gte]` and `name[lte]`, which are days or moments as it is. */
export function isWithin(c: Context, name: string, at: string | null | undefined): boolean {
  const [from = "", to = ""] = [c.req.query(`${name}[gte]`), c.req.query(`${name}[lte]`)];
  if (!at) return !from && !to;
  return at.slice(0, from.length) >= from && (!to || at.slice(0, to.length) <= to);
}
