// Who supplies what is hired and bought: they are sent their items, and get orders for them.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { inFull } from "../../events/event-day.ts";
import { nameOf } from "../../names.ts";
import { SILENT_HOST } from "../../outside/messages.ts";
import type { OrganisationRow } from "../../people/organisations.ts";
import { workingLinkTo } from "../../people/organisations/page-link.ts";
import { knownTeamOf, teamOfCompany } from "../../people/organisations/same-company.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { dayText, toIso } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { addCollection, amend, enter } from "../../workspace/collection.ts";
import { letterOf, sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { purchaseOrderFields, purchaseOrders, type PurchaseOrderRow } from "../deals.ts";
import { nextOrderNumber } from "../purchase-orders.ts";
import { itemText, lineView, orderedFor, writeDown } from "./line-view.ts";
import {
  currencyAt,
  HIRE_LINE,
  HIRE_SUPPLIER,
  hireLines,
  hireSuppliers,
  newSupplier,
  periodText,
  supplierFields,
  type HireSupplierRow,
  type SentList,
} from "./records.ts";

const IS_EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** What a supplier brings, or all of it from one list. */
export const linesOf = (world: World, supplier: Pick<HireSupplierRow, "id">, list?: string) =>
  hireLines(world)
    .all(
      (line) =>
        line.supplier_id === Number(supplier.id) &&
        (!list || line.list === list) &&
        !line.removed &&
        line.status !== "cancelled",
    )
    .map((line) => ({ line, ...lineView(world, line) }));

/** What a supplier is told of each item. */
const itemsOf = (lines: ReturnType<typeof linesOf>) =>
  lines.map(({ line, quantity, period }) => ({
    line_id: Number(line.id),
    name: line.name,
    quantity,
    days: period ? periodText(period.starts_on, period.ends_on) : "",
  }));

/** When they bring it and fetch it, as their emails say it. */
function timesOf({ delivery_at, collection_at }: HireSupplierRow): string[] {
  // Gives a list of one text or none, so that spreading it drops a time that isn't set. Positions
  // 0 to 9 are the day, 11 to 15 the hour and minutes.
  const timeOf = (what: string, at: string | null) =>
    at ? [`${what}: ${dayText(at.slice(0, 10))}, ${at.slice(11, 16)}`] : [];
  // These texts are also kept by toldNow and compared whole by newTimes, so other wording here
  // would make times that were already sent look new.
  return [...timeOf("Delivery", delivery_at), ...timeOf("Collection", collection_at)];
}

/**
 * A list that was never sent, or whose record holds no times, as in the seeds, gives nothing:
 * there is no telling which times they knew.
 */
function newTimes(supplier: HireSupplierRow, list: string): string[] {
  const known = supplier.sent[list]?.times;
  return known ? timesOf(supplier).filter((time) => !known.includes(time)) : [];
}

/** Which items aren't as they were when their supplier was told of them. */
function itemsChanged(supplier: HireSupplierRow, list: string, lines: ReturnType<typeof linesOf>) {
  // Without a record for this list they haven't been told anything, so nothing can have changed. A
  // record with no items is different: then each present item counts as added.
  const before = supplier.sent[list]?.items;
  if (!before) return [];
  const now = itemsOf(lines);
  const changed = now.flatMap((item) => {
    const earlier = before.find(({ line_id }) => line_id === item.line_id);
    // An earlier entry with no days, missing or empty, matches any days, so such records don't
    // report a change for that alone.
    const isOnSameDays = !earlier?.days || earlier.days === item.days;
    if (earlier && earlier.quantity === item.quantity && earlier.name === item.name && isOnSameDays) return [];
    // Told of 2 and now needing 3 gives "changed" with quantity 3 and before 2. Items are matched
    // by line, so a new name is a change too, not one item gone and another added.
    return { ...item, kind: earlier ? "changed" : "added", before: earlier?.quantity ?? null };
  });
  // linesOf leaves out what was removed, cancelled or given to another supplier, so these can only
  // be found from the old list. They keep the number that was last told.
  const gone = before.filter(({ line_id }) => !now.some((item) => item.line_id === line_id));
  return [...changed, ...gone.map((item) => ({ ...item, kind: "removed", before: item.quantity }))];
}

/** Each item comes at another time once its supplier is to deliver or collect at another. */
function changesSince(supplier: HireSupplierRow, list: string, lines: ReturnType<typeof linesOf>) {
  const changed = itemsChanged(supplier, list, lines);
  if (!newTimes(supplier, list).length) return changed;
  // Items that changed by themselves are left out here, or they would be listed twice. The rest
  // have the same quantity and before, which tells that only their time is new.
  const others = itemsOf(lines).filter(({ line_id }) => !changed.some((item) => item.line_id === line_id));
  return [...changed, ...others.map((item) => ({ ...item, kind: "changed", before: item.quantity }))];
}

/** How things stand with a supplier, list by list. */
export function supplierView(world: World, supplier: HireSupplierRow) {
  const lines = linesOf(world, supplier);
  // Lists come from the record as well as from the present lines, so one that has lost its last
  // item still shows up, with that item as removed.
  const names = [...new Set([...lines.map(({ line }) => line.list), ...Object.keys(supplier.sent)])];
  return {
    sent: undefined,
    lists: names.map((list) => {
      const own = lines.filter(({ line }) => line.list === list);
      // Orders carry the supplier's name, not their id. This match holds only because the handler
      // for changed suppliers below renames the orders along with them.
      return {
        list,
        items: own.length,
        to_order: own.filter(({ to_order }) => to_order > 0).length,
        sent_at: supplier.sent[list]?.at ?? null,
        changes: changesSince(supplier, list, own),
        orders: purchaseOrders(world)
          .all(
            (order) =>
              order.eventId === supplier.eventId &&
              order.hire_list === list &&
              order.supplier_name === supplier.name &&
              order.status !== "cancelled",
          )
          .map(({ id, po_number, status }) => ({ id: Number(id), po_number, status })),
      };
    }),
  };
}

/**
 * Sets what later changes are measured against, for this list alone; the records of other lists
 * are carried over. The times are stored as timesOf words them, since newTimes compares texts.
 */
function toldNow(world: World, supplier: HireSupplierRow, list: string, items: SentList["items"], by?: UserRow) {
  const sent = { ...supplier.sent, [list]: { at: toIso(world.now()), items, times: timesOf(supplier) } };
  amend(world, HIRE_SUPPLIER, supplier, { sent }, by);
}

/** The outside team that a supplier is, which has a page of its own, from when it is first written to. */
function teamOf(world: World, supplier: HireSupplierRow, user: UserRow): OrganisationRow {
  const known = knownTeamOf(world, supplier);
  if (known) return known;
  const { eventId, name, email: contact_email } = supplier;
  const team = teamOfCompany(world, { eventId, name, contact_email, kind: "supplier" }, user);
  amend(world, HIRE_SUPPLIER, supplier, { organisation_id: Number(team.id) }, user);
  return team;
}

/** What an order held is needed again once that is cancelled or no longer names it, and no other order does. */
whenChanged<PurchaseOrderRow>("purchase_order", (world, { before }, user) => {
  // A new order has no earlier state, so nothing happens for it. The lines are those from before
  // the change, because one that was just taken out is missing from the order now.
  for (const { hire_line_id } of before?.lines ?? []) {
    const line = hireLines(world).find(hire_line_id ?? "");
    // What has arrived or gone back keeps its status whatever becomes of the order. With two
    // orders for one line, cancelling the first leaves it as it is while orderedFor still finds
    // the second.
    if (!line || !/^(ordered|confirmed)$/.test(line.status) || orderedFor(world, line).length) continue;
    amend(world, HIRE_LINE, line, { status: "needed" }, user);
    writeDown(world, line, "status_changed", user);
  }
});

/** Only what was sent is ordered, and whoever has got an order knows what is in it. */
whenChanged<PurchaseOrderRow>("purchase_order", (world, { before, after }, user) => {
  // Goes on only at the step to "sent", so a later edit of a sent order doesn't pass here again.
  // Orders without a list aren't from the hire lists.
  if (after?.status !== "sent" || before?.status === "sent" || !after.hire_list) return;
  const { eventId, supplier_name, hire_list: list, lines } = after;
  for (const { hire_line_id } of lines) {
    const line = hireLines(world).find(hire_line_id ?? "");
    // What the supplier has confirmed stays so, and what another brings by now isn't ordered from them.
    if (line?.status !== "needed" || !orderedFor(world, line).length) continue;
    amend(world, HIRE_LINE, line, { status: "ordered" }, user);
    writeDown(world, line, "status_changed", user);
  }
  const supplier = hireSuppliers(world).all((each) => each.eventId === eventId && each.name === supplier_name)[0];
  // The lines above are already marked by now; only the record of what was told needs a supplier
  // of that name.
  if (!supplier) return;
  const isOrdered = (id: number) => lines.some(({ hire_line_id }) => hire_line_id === id);
  const ordered = itemsOf(linesOf(world, supplier, list)).filter(({ line_id }) => isOrdered(line_id));
  const others = supplier.sent[list]?.items.filter(({ line_id }) => !isOrdered(line_id)) ?? [];
  toldNow(world, supplier, list, [...others, ...ordered], user);
});

/** Their orders stay theirs, go where they are reached now, and name the new day until they are sent. */
whenChanged<HireSupplierRow>(HIRE_SUPPLIER, (world, { before, after }, user) => {
  // Orders hold only a day, so a delivery moved from 08:00 to 10:00 on the same day leaves them
  // alone.
  const dayOf = ({ delivery_at }: HireSupplierRow) => delivery_at?.slice(0, 10) ?? null;
  if (!before || !after) return;
  if (before.name === after.name && before.email === after.email && dayOf(before) === dayOf(after)) return;
  // Looks for the former name, as the orders still have that one at this point.
  const isTheirs = (order: PurchaseOrderRow) =>
    order.eventId === after.eventId && !!order.hire_list && order.supplier_name === before.name;
  for (const order of purchaseOrders(world).all(isTheirs)) {
    // An order with an address other than the supplier's former one keeps it.
    const supplier_email = order.supplier_email === before.email ? after.email : order.supplier_email;
    // A day that differs from the supplier's former one is left as it is. Two missing days count
    // as equal, so an unsent order without a day gets the first one that is set.
    const isToMove = /^(draft|approved)$/.test(order.status) && order.delivery_date === dayOf(before);
    const delivery_date = isToMove ? dayOf(after) : order.delivery_date;
    amend(world, "purchase_order", order, { supplier_name: after.name, supplier_email, delivery_date }, user);
  }
});

export function addHireSupplierRoutes(api: Api): void {
  const { app, world } = api;

  addCollection<HireSupplierRow>(api, {
    path: "hire-lists/suppliers",
    kind: HIRE_SUPPLIER,
    table: hireSuppliers,
    fields: supplierFields,
    only: ["create", "change"],
    also: supplierView,
    // Each field gives a message or false. Names must differ even when case is ignored, since
    // orders find their supplier by name: "quayside backline" is refused beside "Quayside
    // Backline". The email may stay empty.
    check: ({ name, email }, { others }) => ({
      name:
        (!name.trim() && "Required") ||
        (others.some((other) => other.name.toLowerCase() === name.trim().toLowerCase()) &&
          "There is a supplier of this name already"),
      email: !!email && !IS_EMAIL.test(email) && "Enter an email address",
    }),
    // Adds the empty record of sent lists, which supplierFields doesn't have and itemsChanged
    // looks into even for a supplier who was never written to.
    onCreate: (supplier) => newSupplier({ ...supplier }),
  });
  const path = "/api/event/:eventId/hire-lists/suppliers/:id/:list";

  // The right to the event is checked before the supplier is looked up. One from another event
  // gets the same 404 as an unknown id.
  const supplierIn = (c: Context): HireSupplierRow => {
    const { id: eventId } = eventFor(c, "event.edit");
    const supplier = hireSuppliers(world).find(c.req.param("id"));
    if (supplier?.eventId !== eventId) throw new Refusal(404, "This supplier doesn't exist any more");
    return supplier;
  };

  // Shared by sending and marking as sent. With no lines left it still stores an empty list, which
  // settles the items that were reported as removed.
  const sentNow = (supplier: HireSupplierRow, list: string, user: UserRow) => {
    const lines = linesOf(world, supplier, list);
    for (const { line } of lines) writeDown(world, line, "sent", user);
    toldNow(world, supplier, list, itemsOf(lines), user);
  };

  app.get(`${path}/draft`, async (c) => {
    const supplier = supplierIn(c);
    const list = c.req.param("list");
    const event = world.events.find(supplier.eventId)!;
    const lines = linesOf(world, supplier, list);
    const items = lines.map(({ line, quantity }) => itemText(world, line, quantity));
    // Uses itemsChanged, not changesSince: new times get lines of their own in the text instead of
    // being repeated for each item. Going from 4 towels to 6 reads "Towel: 6, not 4"; with an
    // equal number the days are given.
    const changed = itemsChanged(supplier, list, lines).map(({ kind, name, quantity, before, days }) =>
      kind === "changed"
        ? `${name}: ${quantity === before ? days || quantity : `${quantity}, not ${before}`}`
        : `${name}: ${kind === "added" ? "new" : "not needed"}`,
    );
    const since = [...newTimes(supplier, list), ...changed];
    // Parts that don't apply come out as 0 or an empty text and are dropped by the filter before
    // joining, so no blank paragraphs remain.
    const text = [
      ...(items.length ? [`For ${inFull(event)}, we need from you:`, items.join("\n")] : []),
      items.length && timesOf(supplier).join("\n"),
      since.length && `Changed since our last email:\n${since.join("\n")}`,
      items.length
        ? "Could you confirm that you can supply this, and at what price?"
        : `We need nothing else from you for ${event.displayName}.`,
    ];
    return c.json({
      data: {
        to: supplier.email ? [supplier.email] : [],
        subject: `${event.displayName}: what we need from you`,
        body_text: letterOf(world, event, text.filter(Boolean).join("\n\n")),
        changes: changesSince(supplier, list, lines),
      },
    });
  });

  app.post(`${path}/send`, async (c) => {
    const supplier = supplierIn(c);
    const user = userFor(c, "signedIn");
    const list = c.req.param("list");
    const sent = await readAttributes<{ to: string[]; subject: string; body_text: string }>(c);
    const { to = [], subject = "", body_text: text = "" } = sent;
    // The length is checked as well because every() is true for an empty list.
    refuseFields({
      to: (!to.length || !to.every((address) => IS_EMAIL.test(address))) && "Enter email addresses",
      subject: !subject.trim() && "Required",
      body_text: !text.trim() && "Required",
    });
    // The page, the emails and the record are all made inside this function, so oncePerRequestKey
    // decides about them as one. The record comes last: if an email throws, the list isn't noted
    // as sent.
    const send = () => {
      const page = workingLinkTo(world, teamOf(world, supplier, user));
      const link = { label: "Answer on your page", path: `/${page.id}` };
      for (const address of to)
        sendEventEmail(world, supplier.eventId, { to: address, from: nameOf(user), subject, text, link });
      sentNow(supplier, list, user);
      // One address at the silent host makes the whole answer "uncertain", though the list is
      // recorded as sent either way.
      return { delivery: to.some((address) => address.endsWith(SILENT_HOST)) ? "uncertain" : "sent" };
    };
    return c.json({ data: oncePerRequestKey(c, world, send, sent) });
  });

  app.post(`${path}/mark-sent`, async (c) => {
    // For a list that reached them some other way: it writes the same history and record, but
    // sends no email and sets up no team.
    sentNow(supplierIn(c), c.req.param("list"), userFor(c, "signedIn"));
    return c.json({ data: {} });
  });

  // Orders what isn't ordered yet.
  app.post(`${path}/purchase-order`, async (c) => {
    const supplier = supplierIn(c);
    // Ordering takes the right to the event's finances on top of the right to edit that supplierIn
    // asks for.
    const user = userFor(c, "event.finances", supplier.eventId);
    const list = c.req.param("list");
    const order = () => {
      const lines = linesOf(world, supplier, list).filter(({ to_order }) => to_order > 0);
      if (!lines.length) throw new Refusal(409, "Everything is ordered already", { code: "nothing_to_order" });
      // A price of 0 counts as missing too. This stands before the order is made, so a refusal
      // leaves nothing behind, and the prices read below are sure to be there.
      const unpriced = lines.filter(({ line }) => !line.unit_cents).map(({ line }) => line.name);
      if (unpriced.length)
        throw new Refusal(422, "Some items have no price", { code: "price_missing", beside: { lines: unpriced } });
      const { eventId } = supplier;
      // Takes to_order, not the whole quantity, so what is ordered already isn't ordered twice: 2
      // still to order at 6_000 cents add 12_000 to the total.
      const made = enter(
        world,
        "purchase_order",
        purchaseOrders,
        {
          ...structuredClone(purchaseOrderFields),
          eventId,
          po_number: nextOrderNumber(world, eventId),
          supplier_name: supplier.name,
          supplier_email: supplier.email,
          lines: lines.map(({ line, to_order }, place) => ({
            id: place + 1,
            name: line.name,
            quantity: to_order,
            unit_cents: line.unit_cents!,
            hire_line_id: Number(line.id),
          })),
          total_cents: sum(lines, ({ line, to_order }) => line.unit_cents! * to_order),
          currency: currencyAt(world, eventId),
          delivery_date: supplier.delivery_at?.slice(0, 10) ?? null,
          hire_list: list,
        },
        user,
      );
      // Only the history is written here. The status of the lines turns to "ordered" in the
      // handler above, once the order is sent.
      for (const { line } of lines) writeDown(world, line, "ordered", user);
      return { id: Number(made.id), po_number: made.po_number };
    };
    return c.json({ data: oncePerRequestKey(c, world, order) }, 201);
  });
}
