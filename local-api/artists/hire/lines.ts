/*
 * Keeps the items of a hire list and the needs behind them. A line's own quantity isn't among the
 * fields it accepts later: the number sent on creation becomes a first need, and lineView works
 * the total out from the needs each time. Needs therefore have to follow a line when it is merged
 * into another, and so do its order lines and counts. Changes to lines and needs end in writeDown
 * on the line, while a purchase order that goes to another supplier passes that supplier and the
 * price on to its lines.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { addCollection, amend, enter } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import type { PurchaseOrderRow } from "../deals.ts";
import { lineView, orderedFor, writeDown } from "./line-view.ts";
import {
  HIRE_LINE,
  HIRE_NEED,
  HIRE_SUPPLIER,
  hireCounts,
  hireLines,
  hireNeeds,
  hireSuppliers,
  lineFields,
  needFields,
  needsOf,
  newLine,
  newNeed,
  newSupplier,
  type HireLineRow,
} from "./records.ts";

const LISTS = ["production", "backline", "hospitality"];
const IS_DAY = /^\d{4}-\d\d-\d\d$/;
/**
 * Takes numbers only, so "3" is refused just as 0 and 1.5 are.
 */
export const isCount = (value: unknown): boolean => Number.isSafeInteger(value) && (value as number) > 0;

/** The supplier that a line names; one by a new name is added. */
function supplierFor(
  world: World,
  line: HireLineRow,
  sent: { supplier_name?: unknown; supplier_email?: unknown },
  user?: UserRow,
) {
  const name = typeof sent.supplier_name === "string" ? sent.supplier_name.trim() : "";
  // A supplier already on the line wins over the name sent. Without a name the line keeps what it
  // has, which may be null.
  if (!name || line.supplier_id) return line.supplier_id;
  const { eventId } = line;
  // Names are compared within one event and without regard to case, so "Blue Sound" and "blue
  // sound" end up as one supplier.
  const [known] = hireSuppliers(world).all(
    (each) => each.eventId === eventId && each.name.toLowerCase() === name.toLowerCase(),
  );
  const email = typeof sent.supplier_email === "string" ? sent.supplier_email : null;
  return Number((known ?? enter(world, HIRE_SUPPLIER, hireSuppliers, newSupplier({ eventId, name, email }), user)).id);
}

/** Whoever takes over an order brings what is in it, at their own price. Under the same address it is the same supplier. */
whenChanged<PurchaseOrderRow>("purchase_order", (world, { before, after }, user) => {
  if (!before || !after || before.supplier_name === after.supplier_name) return;
  // Two orders without an address don't count as the same supplier, hence the test that there is
  // one at all.
  if (after.supplier_email && after.supplier_email === before.supplier_email) return;
  for (const { hire_line_id, unit_cents } of after.lines) {
    const line = hireLines(world).find(hire_line_id ?? "");
    if (!line) continue;
    // The copy has no supplier, as supplierFor would otherwise hand back the old one. The line
    // itself stays untouched until amend.
    const supplier_id = supplierFor(world, { ...line, supplier_id: null }, after, user);
    // A name that differs only in case leads to the same supplier, and then the line's price stays
    // as it was too.
    if (line.supplier_id !== supplier_id) amend(world, HIRE_LINE, line, { supplier_id, unit_cents }, user);
  }
});

/**
 * Gives a line that can still be worked on: one that is unknown, removed or of another event is
 * refused with 404. A cancelled line passes.
 */
export function openLine(world: World, eventId: string, id: unknown): HireLineRow {
  const line = hireLines(world).find(String(id));
  if (line?.eventId !== eventId || line.removed) throw new Refusal(404, "This is no longer on the list");
  return line;
}

export function addHireLineRoutes(api: Api): void {
  const { app, world } = api;

  const lines = addCollection<HireLineRow>(api, {
    path: "hire-lists/lines",
    kind: HIRE_LINE,
    table: hireLines,
    fields: lineFields,
    only: ["create", "change"],
    refersTo: { [HIRE_SUPPLIER]: ["supplier_id"] },
    also: lineView,
    // Each field gives false or the message to show. The quantity is asked for on creation only,
    // since later it follows from the needs. Days come as a pair or not at all, and as ISO text
    // they can be compared as strings.
    check: ({ name, list, unit_cents, starts_on, ends_on }, { sent, before }) => ({
      name: !name.trim() && "Required",
      list: !LISTS.includes(list) && "Choose a list",
      quantity: !before && !isCount(sent.quantity) && "Enter a number of 1 or more",
      unit_cents: unit_cents !== null && !(Number.isSafeInteger(unit_cents) && unit_cents >= 0) && "Enter an amount",
      ends_on: (!starts_on !== !ends_on || (starts_on ?? "") > (ends_on ?? "")) && "Enter the first and the last day",
    }),
    onCreate(line, { sent, user }) {
      const { eventId } = line;
      // A need without days counts for the whole time in workOut, so 4 sent without days makes a
      // quantity of 4.
      const { quantity, days } = sent as { quantity: number; days?: string[] };
      const need = newNeed({ eventId, line_id: Number(line.id), quantity, days: days ?? [] });
      enter(world, HIRE_NEED, hireNeeds, need, user);
      return { ...newLine({ ...line }), supplier_id: supplierFor(world, line, sent, user) };
    },
    onChange: (line, { sent, user }) => ({ supplier_id: supplierFor(world, line, sent, user) }),
    onWritten({ before, after }, { user }) {
      // The first match names the entry, so a write that both removes a line and changes its
      // status is written down as "removed". Testing for creation first also keeps the later tests
      // from reading a missing before.
      const what =
        (!before && "added") ||
        (before!.removed !== after!.removed && (after!.removed ? "removed" : "restored")) ||
        (before!.status !== after!.status && "status_changed");
      writeDown(world, after!, what || "changed", user);
    },
  });
  lines.addAction("remove", () => ({ removed: true }));
  lines.addAction("restore", () => ({ removed: false }));
  lines.addAction("merge", (line, { sent, user }) => {
    const into = openLine(world, line.eventId, sent.into_id);
    // The list decides how workOut adds needs up, so they can't move to an item of another list.
    if (into === line || into.list !== line.list) throw new Refusal(422, "Choose another item of the same list");
    const line_id = Number(into.id);
    // The other item's quantity follows from this. Needs of 2 and 3 that aren't shared make 5 on
    // the backline list; shared ones on different days make 3.
    for (const need of needsOf(world, line)) amend(world, HIRE_NEED, need, { line_id }, user);
    // What was ordered and counted of the one is the other's.
    for (const { order } of orderedFor(world, line)) {
      const isMerged = ({ hire_line_id }: { hire_line_id?: number }) => hire_line_id === Number(line.id);
      // The supplier's name stays the same, so the purchase order handler above returns at once
      // and leaves the supplier and price of the other item alone.
      const lines = order.lines.map((each) => (isMerged(each) ? { ...each, hire_line_id: line_id } : each));
      amend(world, "purchase_order", order, { lines }, user);
    }
    for (const count of hireCounts(world).all((each) => each.line_id === Number(line.id))) count.line_id = line_id;
    writeDown(world, into, "merged", user);
    // Only the emptied line is marked as removed; the entry about the merge is in the history of
    // the item that stays.
    return { removed: true };
  });

  // What has happened to an item, and how its goods were counted.
  app.get("/api/event/:eventId/hire-lists/lines/:id/record", async (c) => {
    const { id, history } = await lines.rowFor(c);
    const counts = hireCounts(world).all(({ line_id }) => line_id === Number(id));
    // Newest first, on copies: writeDown numbers entries by the length of the stored history and
    // adds at its end.
    return c.json({ data: { history: history.toReversed(), counts: counts.toReversed() } });
  });

  const needs = addCollection(api, {
    path: "hire-lists/needs",
    kind: HIRE_NEED,
    table: hireNeeds,
    fields: needFields,
    only: ["create", "change"],
    refersTo: { stage: ["stage_id"] },
    check({ eventId, line_id, quantity, days }) {
      // Throws before the fields are looked at if the line is gone. An empty list of days passes
      // below and means the whole time.
      openLine(world, eventId, line_id);
      return {
        quantity: !isCount(quantity) && "Enter a number of 1 or more",
        days: !days.every((day) => IS_DAY.test(day)) && "Choose days",
      };
    },
    onCreate: (need) => newNeed({ ...need }),
    onWritten({ after }, { user }) {
      const line = hireLines(world).find(after!.line_id);
      if (line) writeDown(world, line, "needs_changed", user);
    },
  });
  // A rider's need stays known, or the next reading of the rider would bring it back.
  needs.addAction("remove", () => ({ removed: true }));
  needs.addAction("rider-change", ({ rider, rider_change, quantity }, { sent }) => {
    // An answer clears rider_change, so a second one ends here.
    if (!rider || !rider_change) throw new Refusal(409, "This was already answered");
    const asked = rider_change.quantity;
    const seen = { rider: { ...rider, quantity: asked }, rider_change: null };
    // With 4 needed and 6 asked for, "keep" leaves 4 and any other decision makes it 6; both note
    // 6 as the rider's quantity. If 0 is asked for and taken, the need keeps its 4 but is removed.
    return sent.decision === "keep" ? seen : { ...seen, quantity: asked || quantity, removed: !asked };
  });
}
