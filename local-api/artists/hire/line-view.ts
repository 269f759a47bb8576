// An item of a hire list as the pages see it: how many, for whom, from when to when, and what has come of it.
import { nameOf } from "../../names.ts";
import { sum } from "../../rows.ts";
import { toIso } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { artists } from "../artists.ts";
import { purchaseOrders } from "../deals.ts";
import { periodFrom, periodOf, workOut } from "./quantities.ts";
import { currencyAt, hireCounts, hireSuppliers, needsOf, periodText, settingsOf, type HireLineRow } from "./records.ts";

/** Adds to a line's history: done by a user, a supplier's contact by name, or else by Orin. */
export function writeDown(world: World, { history }: HireLineRow, kind: string, by?: UserRow | string): void {
  const isContact = typeof by === "string";
  history.push({
    id: history.length + 1,
    at: toIso(world.now()),
    kind,
    actor_kind: isContact ? "contact" : by ? "user" : "orin",
    actor_name: isContact ? by : by ? nameOf(by) : null,
  });
}

/** Where a line was ordered, in the order of the orders. What another supplier was to bring before doesn't count. */
export function orderedFor(world: World, line: Pick<HireLineRow, "id" | "eventId" | "supplier_id">) {
  const isOthers = ({ supplier_name }: { supplier_name: string }) =>
    !!line.supplier_id &&
    hireSuppliers(world)
      .all(({ eventId, name }) => eventId === line.eventId && name === supplier_name)
      .some(({ id }) => Number(id) !== line.supplier_id);
  return purchaseOrders(world)
    .all((order) => order.eventId === line.eventId && order.status !== "cancelled" && !isOthers(order))
    .flatMap((order) =>
      order.lines.filter(({ hire_line_id }) => hire_line_id === Number(line.id)).map((ordered) => ({ order, ordered })),
    );
}

/** An item as its supplier reads it: how many, from when to when, and what to mind. */
export function itemText(world: World, line: HireLineRow, quantity: number): string {
  const { period } = lineView(world, line);
  const days = period && periodText(period.starts_on, period.ends_on);
  return [`${quantity} × ${line.name}`, days, line.notes].filter(Boolean).join(", ");
}

export function goodsOf(world: World, line: Pick<HireLineRow, "id">) {
  const counts = hireCounts(world).all(({ line_id }) => line_id === Number(line.id));
  const total = (direction: string) => sum(counts, (count) => (count.direction === direction ? count.quantity : 0));
  return {
    arrived: counts.some(({ direction }) => direction === "arrived") ? total("arrived") : null,
    returned: total("returned"),
    still_out: total("arrived") - total("returned"),
    damaged: sum(counts, ({ damaged }) => damaged),
  };
}

const IS_OPEN = /^(needed|confirmed)$/;

export function lineView(world: World, line: HireLineRow) {
  const { eventId, list, status, promised, unit_cents, starts_on, ends_on } = line;
  const needs = needsOf(world, line);
  const { quantity, basis } = workOut(list, needs);
  const supplier = hireSuppliers(world).find(line.supplier_id ?? "");
  const ordered = sum(orderedFor(world, line), (each) => each.ordered.quantity);
  const isSettled = status === "cancelled" || (!ordered && !IS_OPEN.test(status));
  return {
    // It comes with the line that is opened.
    history: undefined,
    promised_for: undefined,
    quantity,
    basis,
    period: starts_on && ends_on ? periodFrom(starts_on, ends_on) : periodOf(list, needs, settingsOf(world, eventId)),
    supplier: supplier ? { id: Number(supplier.id), name: supplier.name } : null,
    currency: currencyAt(world, eventId),
    cost_cents: unit_cents === null || status === "cancelled" ? null : unit_cents * quantity,
    // No more than the supplier has said they can bring.
    to_order: isSettled ? 0 : Math.max(Math.min(quantity, promised ?? quantity) - ordered, 0),
    // What was ordered comes, though fewer or more are needed by now.
    expected: promised ?? (ordered || quantity),
    ...goodsOf(world, line),
    needs: needs.map(({ removed: _, rider, talent_booking_id, ...need }) => ({
      ...need,
      id: Number(need.id),
      act: talent_booking_id
        ? { id: talent_booking_id, name: artists(world).find(talent_booking_id)?.display_name }
        : null,
      source: rider && { kind: "advance", ...rider },
    })),
  };
}
