/*
 * Carries kit orders of outside teams from the price list through approval, hand-out and return,
 * with the invoice beside them. An order counts by its own quantities while it is requested or
 * approved; from hand-out on, the loans tied to its lines by lineKey count instead. Kit is matched
 * by name and not by item id, so prices and waiting orders must follow when a name changes. Most
 * actions check the state, do their work and return the changed fields with a longer history,
 * while some steps set the order directly because stock is worked out from it straight away.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { bankAccounts } from "../../banking/account.ts";
import { post } from "../../banking/ledger.ts";
import { momentAt } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { payPage } from "../../outside/frame.ts";
import { sendMessage, type Message } from "../../outside/messages.ts";
import { organisations } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { toMoneyText } from "../../sales/figures.ts";
import { groupBy, sum } from "../../rows.ts";
import { refuseIfCancelled } from "../../tickets/inventory.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import { addCollection, amend, enter } from "../../workspace/collection.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { UserRow, World } from "../../world.ts";
import {
  equipmentOrderFields,
  equipmentOrders,
  freeOf,
  giveUp,
  kitItems,
  kitLoans,
  kitNamed,
  lend,
  onSiteOf,
  outOf,
  stillOutOf,
  takeBack,
  type EquipmentOrderRow,
  type KitItemRow,
  type KitLoanRow,
} from "../kit.ts";
import { seedKitOffers } from "../seed-kit.ts";

/** What outside teams may order, by event and name: "101/Radio". */
interface OfferRow {
  id: string;
  /**
   * Null means that the kit is listed but can't be ordered; 0 is a real price, for kit that is
   * lent free.
   */
  price_cents: number | null;
  /**
   * Counts for one team over all its orders at the event, not for each order. Null sets no limit.
   */
  limit: number | null;
  /**
   * Goes up by one with each change of price or limit, so that an edit based on an older state can
   * be refused.
   */
  version: number;
}
const offers = table<OfferRow>(seedKitOffers);

const refuse = (code: string, status: 409 | 422 = 422, beside?: Record<string, unknown>) =>
  new Refusal(status, "This can't be done", { code, beside });
const textOrNull = (sent: unknown) => (typeof sent === "string" && sent.trim()) || null;

/** One line for all kit of a name, under the id of the first. */
export function priceListOf(world: World, eventId: string) {
  // Items not in use are left out before grouping. A name with no others has no line at all, and
  // the id of a line changes when its first item is retired or removed.
  const byName = groupBy(
    kitItems(world).all((item) => item.eventId === eventId && item.condition !== "not_in_use"),
    ({ name }) => name,
  );
  return [...byName].map(([name, items]) => {
    // A name without an offer row still gets a line, at version 1 and without a price, so that a
    // first price can be set on it.
    const { price_cents = null, limit = null, version = 1 } = offers(world).find(`${eventId}/${name}`) ?? {};
    return {
      id: Number(items[0]!.id),
      name,
      price_cents,
      limit,
      version,
      quantity: sum(items, ({ quantity }) => quantity),
      available: freeOf(world, eventId, name),
      currency: world.events.find(eventId)?.currency?.currency ?? "GBP",
    };
  });
}

/** Once the last of a name has another one, its price and the orders that wait for it go with it. */
export function followNewName(world: World, before: KitItemRow, after: KitItemRow, user: UserRow): void {
  const { eventId, name } = after;
  // Runs after the item was written, so the renamed item no longer counts under the old name. With
  // two items called "Radio", renaming the first changes nothing here; renaming the second moves
  // the offer and the orders.
  if (name === before.name || kitNamed(world, eventId, before.name).length) return;
  const offer = offers(world).find(`${eventId}/${before.name}`);
  if (offer) {
    offers(world).remove(offer.id);
    // If the new name already has an offer, that one stays and the old one is dropped.
    if (!offers(world).find(`${eventId}/${name}`)) offers(world).add({ ...offer, id: `${eventId}/${name}` });
  }
  // Orders that are handed out, declined or cancelled keep the name under which they were made.
  const isWaiting = ({ status, handed_out_at }: EquipmentOrderRow) =>
    /^(requested|approved)$/.test(status) && !handed_out_at;
  for (const order of equipmentOrders(world).all((each) => each.eventId === eventId && isWaiting(each))) {
    if (!order.lines.some(({ item_name }) => item_name === before.name)) continue;
    // Only the name changes; quantity and agreed price stay. An order may end up with two lines of
    // one name, which refuseIfShort allows for.
    const lines = order.lines.map((line) => (line.item_name === before.name ? { ...line, item_name: name } : line));
    amend<EquipmentOrderRow>(world, "equipment_order", order, { lines }, user);
  }
}

const lineKey = (order: EquipmentOrderRow, lineId: number) => `${order.id}/${lineId}`;
/**
 * Lost loans are left out. What a team has lost no longer counts towards its limit and doesn't
 * keep the order from being "returned".
 */
const loansOf = (world: World, order: EquipmentOrderRow, lineId: number): KitLoanRow[] =>
  kitLoans(world).all((loan) => loan.order_line === lineKey(order, lineId) && stillOutOf(loan) > 0 && !loan.lost_at);

/** How many of a line its team has, or is to get. */
function heldBy(world: World, order: EquipmentOrderRow, { id, quantity }: EquipmentOrderRow["lines"][number]): number {
  // Ten handed out and four brought back count as six, so returned kit makes room under the limit
  // for a new order.
  if (order.handed_out_at) return sum(loansOf(world, order, id), stillOutOf);
  return /^(requested|approved)$/.test(order.status) ? quantity : 0;
}

/**
 * The status stays "approved" after hand-out, so the later stages are read from handed_out_at and
 * the open loans. "returned" also covers an order whose last pieces were reported lost.
 */
export function progressOf(world: World, order: EquipmentOrderRow): string {
  if (!order.handed_out_at) return order.status;
  return order.lines.some(({ id }) => loansOf(world, order, id).length) ? "handed_out" : "returned";
}

/**
 * Uses the prices copied into the lines when the order was placed, so a later change of the price
 * list doesn't alter it. Three at 250 and one at 1000 make 1750 cents.
 */
export const totalOf = ({ lines }: EquipmentOrderRow) =>
  sum(lines, ({ price_cents, quantity }) => price_cents * quantity);
const teamOf = (world: World, { organisation_id }: EquipmentOrderRow) => organisations(world).find(organisation_id);

/**
 * Makes one entry of an order's history. A plain string is the name of a contact outside; a user
 * row stands for one of the organiser's people. The caller appends the entry.
 */
function told(world: World, kind: string, by: UserRow | string, note: string | null = null) {
  const actor = typeof by === "string" ? { actor_kind: "contact", actor_name: by } : { actor_kind: "user" };
  const actor_name = typeof by === "string" ? by : nameOf(by);
  return { kind, ...actor, actor_name, note, created_at: toApiTime(world.now()) };
}

export interface SentOrder {
  /**
   * item_id is the id of a price list line, which stands for all kit of that name.
   */
  lines?: { item_id: number; quantity: number }[];
  needed_from?: string | null;
  needed_until?: string | null;
  delivery_location?: string | null;
  note?: string | null;
}

/** Orders kit for an outside team, whoever enters it: one of the organiser's, or a contact by name. */
export function placeEquipmentOrder(
  world: World,
  {
    eventId,
    organisationId,
    by,
    requestKey = null,
  }: { eventId: string; organisationId: number; by: UserRow | string; requestKey?: string | null },
  { lines = [], needed_from = null, needed_until = null, delivery_location = null, note = null }: SentOrder,
): EquipmentOrderRow {
  // An organisation that doesn't exist and one of another event are refused alike.
  if (organisations(world).find(organisationId)?.eventId !== eventId) throw refuse("unknown_organisation");
  const prices = priceListOf(world, eventId);
  // What the team already has or is to get, by name, gathered before the new order exists so that
  // it doesn't count itself.
  const earlier = equipmentOrders(world)
    .all((order) => order.eventId === eventId && order.organisation_id === organisationId)
    .flatMap((order) => order.lines.map((line) => ({ name: line.item_name, held: heldBy(world, order, line) })));
  // Lines with zero are dropped, so a form may send its whole list with only some quantities
  // filled in.
  const ordered = lines.filter(({ quantity }) => quantity > 0);
  if (!ordered.length) throw refuse("nothing_ordered");
  const priced = ordered.map(({ item_id, quantity }, index) => {
    const item = prices.find(({ id }) => id === item_id);
    if (!item || item.price_cents === null) throw refuse("not_offered", 409);
    const held = sum(
      earlier.filter(({ name }) => name === item.name),
      (line) => line.held,
    );
    // With a limit of 10 and 6 held, 4 more are accepted and 5 are refused. The limit goes along
    // in the answer so that it can be shown.
    if (item.limit !== null && held + quantity > item.limit) throw refuse("over_limit", 409, { limit: item.limit });
    if (quantity > item.available) throw refuse("not_enough_stock", 409, { available: item.available });
    // Name and price are copied into the line, which from here on stands apart from the price
    // list.
    return { id: index + 1, item_name: item.name, quantity, price_cents: item.price_cents };
  });
  const values = { needed_from, needed_until, delivery_location, note, lines: priced, request_key: requestKey };
  // The clone keeps orders from sharing nested default values with each other. Numbers count the
  // event's orders whatever their status: after three of them, the next is K-104.
  return enter(world, "equipment_order", equipmentOrders, {
    ...structuredClone(equipmentOrderFields),
    ...values,
    eventId,
    organisation_id: organisationId,
    number: `K-${101 + equipmentOrders(world).all((order) => order.eventId === eventId).length}`,
    currency: prices[0]!.currency,
    history: [told(world, "requested", by)],
  });
}

/**
 * The action doesn't fit the order's present state, often because somebody else acted first; hence
 * the code for a version conflict.
 */
const refuseUnless = (isPossible: boolean) => {
  if (!isPossible) throw refuse("version_conflict", 409);
};

/** Lines of different names may have come to the same one. */
function refuseIfShort({ lines }: EquipmentOrderRow, availableOf: (name: string) => number): void {
  // Adds up lines of one name before comparing. Lines of 4 and 3 would each fit into 6 available,
  // but together they need 7 and are refused.
  for (const [name, alike] of groupBy(lines, ({ item_name }) => item_name)) {
    const available = availableOf(name);
    if (sum(alike, ({ quantity }) => quantity) > available) throw refuse("not_enough_stock", 409, { available });
  }
}

function showStockAnew(world: World, { eventId, lines }: EquipmentOrderRow): void {
  // An order that changes how much is free changes no field of the items themselves, so each one
  // is amended with nothing to pass the new figures on.
  for (const { item_name } of lines)
    for (const item of kitNamed(world, eventId, item_name)) amend(world, "kit_item", item, {});
}

/**
 * Once kit is handed out or the invoice is paid, cancelling is no longer possible.
 */
export const canCancel = ({ status, handed_out_at, invoice }: EquipmentOrderRow): boolean =>
  /^(requested|approved)$/.test(status) && !handed_out_at && invoice?.status !== "paid";

/** What it changes in an order that it is cancelled; its kit is free for others at once. */
export function cancelledOrder(world: World, order: EquipmentOrderRow, by: UserRow | string, reason?: unknown) {
  refuseUnless(canCancel(order));
  // Set here and not in the result, because the stock shown on the next line is worked out from
  // orders as they stand. The caller still has to save the fields that are returned.
  order.status = "cancelled";
  showStockAnew(world, order);
  return {
    invoice: order.invoice && { status: "void" },
    history: [...order.history, told(world, "cancelled", by, textOrNull(reason))],
  };
}

/** Teams at an event that is called off have nothing more to pay for kit. */
export function voidKitInvoices(world: World, eventId: string, user: UserRow): void {
  // Paid invoices are left alone, and orders without one don't match the empty text.
  const isUnpaid = ({ invoice }: EquipmentOrderRow) => /^(draft|open)$/.test(invoice?.status ?? "");
  for (const order of equipmentOrders(world).all((each) => each.eventId === eventId && isUnpaid(each)))
    amend<EquipmentOrderRow>(world, "equipment_order", order, { invoice: { status: "void" } }, user);
}

export function addEquipmentOrderRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/event/:eventId/equipment";

  const { addAction, rowFor } = addCollection<EquipmentOrderRow>(api, {
    path: "equipment/orders",
    kind: "equipment_order",
    table: equipmentOrders,
    only: ["list", "read"],
    // Worked out for each answer and not stored. The lines carry what is still out, so a client
    // can tell how much may be taken back.
    also: (_, order) => ({
      organisation: { name: teamOf(world, order)?.name ?? "", kind: teamOf(world, order)?.kind ?? "" },
      progress: progressOf(world, order),
      total_cents: totalOf(order),
      lines: order.lines.map((line) => ({ ...line, still_out: sum(loansOf(world, order, line.id), stillOutOf) })),
    }),
  });

  addTile("kit", (_, id) => ({
    count: kitItems(world).all(({ eventId }) => eventId === id).length,
    needsAttention: equipmentOrders(world).all((order) => order.eventId === id && order.status === "requested").length,
  }));

  app.post(`${base}/orders`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const by = userFor(c, "signedIn");
    const sent = await readAttributes<SentOrder & { organisation_id?: number }>(c);
    const place = () => placeEquipmentOrder(world, { eventId, organisationId: Number(sent.organisation_id), by }, sent);
    return c.json({ data: { id: Number(oncePerRequestKey(c, world, place, sent).id) } }, 201);
  });

  // A team without a contact address gets no message, and the action goes on all the same.
  const write = (order: EquipmentOrderRow, subject: string, text: string, link?: Message["link"]) => {
    const to = teamOf(world, order)?.contact_email;
    if (to) sendMessage(world, { to, subject, text, link });
  };
  const payPath = "/_outside/kit-invoice";
  // Refuses for a cancelled event before anything is sent. It returns the new state of the invoice
  // and leaves saving it to the caller.
  const sendInvoiceOf = (order: EquipmentOrderRow) => {
    refuseIfCancelled(world.events.find(order.eventId)!);
    const link = { label: "Pay the invoice", path: `${payPath}/${order.id}` };
    write(order, `Invoice for order ${order.number}`, toMoneyText(totalOf(order), order.currency), link);
    return { status: "open" };
  };
  addAction("approve", (order, { user, sent }) => {
    refuseUnless(order.status === "requested");
    // Stock is tested again although it was tested when the order was placed, since other orders
    // may have been approved in between.
    refuseIfShort(order, (name) => freeOf(world, order.eventId, name));
    order.status = "approved";
    showStockAnew(world, order);
    write(order, `Order ${order.number} is approved`, "Your kit is held for you.");
    // An order that costs nothing gets no invoice, even if one was asked for.
    const isSent = !!sent.send_invoice && totalOf(order) > 0;
    const history = [...order.history, told(world, "approved", user)];
    return { history, ...(isSent && { invoice: sendInvoiceOf(order) }) };
  });
  addAction("decline", (order, { user, sent }) => {
    refuseUnless(order.status === "requested");
    const reason = textOrNull(sent.reason);
    // The reason is required because it is the whole text of the message to the team.
    if (!reason) throw refuse("reason_required");
    write(order, `Order ${order.number} is declined`, reason);
    return { status: "declined", history: [...order.history, told(world, "declined", user, reason)] };
  });
  addAction("cancel", (order, { user, sent }) => {
    // Comes first so that a refusal stops the message too.
    const cancelled = cancelledOrder(world, order, user, sent.reason);
    write(
      order,
      `Order ${order.number} is cancelled`,
      textOrNull(sent.reason) ?? "Your kit is no longer held for you.",
    );
    return cancelled;
  });

  addAction("hand-out", (order, { user, sent }) => {
    refuseUnless(order.status === "approved" && !order.handed_out_at);
    // Approval asks what is free; here it matters what is on site to be given out.
    refuseIfShort(order, (name) => onSiteOf(world, order.eventId, name));
    // Kit that costs something goes out unpaid only if the user confirms it. Free orders pass
    // without a question.
    if (totalOf(order) > 0 && order.invoice?.status !== "paid" && !sent.confirm_unpaid) throw refuse("unpaid", 409);
    // From here on the loans count, and no longer the order.
    order.handed_out_at = toApiTime(world.now());
    const event = world.events.find(order.eventId)!;
    // The kit is due at the end of the last day it is needed, at 23:59:59 by the event's time.
    // Without such a day the loan has no due date.
    const holder = {
      holder_kind: "organisation",
      holder_id: order.organisation_id,
      holder_name: teamOf(world, order)?.name ?? "",
      due_back_at: order.needed_until && toApiTime(momentAt(event, `${order.needed_until} 23:59:59`)),
    };
    for (const { id, item_name, quantity } of order.lines) {
      let left = quantity;
      for (const item of kitNamed(world, order.eventId, item_name)) {
        // One line may be filled from several items. For 5 pieces, with 3 and 4 of two items in,
        // it takes 3 from the first and 2 from the second. What is out is asked anew for each
        // item, so a second line of the same name sees the loans of the first.
        const taken = Math.min(left, item.quantity - outOf(world, item));
        if (taken > 0) lend(world, item, { ...holder, quantity: taken, order_line: lineKey(order, id) }, user);
        left -= taken;
      }
    }
    return { history: [...order.history, told(world, "handed_out", user)] };
  });

  addAction("take-back", (order, { user, sent }) => {
    const note = textOrNull(sent.note);
    // The same line may be sent more than once with different conditions, such as 3 good and 1
    // lost. Its open loans are therefore read afresh each time.
    for (const line of sent.lines as { line_id: number; quantity: number; condition: string }[]) {
      let left = line.quantity;
      const { condition } = line;
      const loans = loansOf(world, order, line.line_id);
      if (left > sum(loans, stillOutOf)) throw refuse("version_conflict", 409);
      for (const loan of loans) {
        // Fills the loans in turn: 5 pieces over loans of 3 and 4 close the first and take 2 from
        // the second. After that the quantity is 0 and the remaining loans are left untouched.
        const quantity = Math.min(left, stillOutOf(loan));
        // "lost" is no condition of an item; it gives the pieces up instead of putting them back
        // into stock.
        if (quantity && condition === "lost") giveUp(world, loan, quantity, { by: user, note });
        else if (quantity) takeBack(world, loan, quantity, { by: user, condition, note });
        left -= quantity;
      }
    }
    return { history: [...order.history, told(world, "taken_back", user, note)] };
  });

  addAction("invoice", (order, { sent }) => {
    // A void invoice may be replaced by a new one, but a draft, open or paid one may not. As the
    // status stays "approved" after hand-out, kit can also be invoiced once it is out.
    refuseUnless(order.status === "approved" && (!order.invoice || order.invoice.status === "void"));
    return { invoice: sent.send ? sendInvoiceOf(order) : { status: "draft" } };
  });
  app.post(`${base}/orders/:id/invoice/send`, async (c) => {
    const order = await rowFor(c, "event.edit");
    const by = userFor(c, "signedIn");
    // Only a draft can be sent, so sending twice doesn't write to the team again.
    refuseUnless(order.invoice?.status === "draft");
    const history = [...order.history, told(world, "invoice_sent", by)];
    amend<EquipmentOrderRow>(world, "equipment_order", order, { invoice: sendInvoiceOf(order), history }, by);
    return c.json({ data: { id: Number(order.id) } });
  });

  app.on(["GET", "POST"], `${payPath}/:id`, (c) => {
    const order = equipmentOrders(world).find(c.req.param("id"));
    // A draft answers like an invoice that doesn't exist, as the team hasn't been sent it yet. A
    // void or paid one is still shown, with its status.
    if (!order?.invoice || order.invoice.status === "draft") throw new Refusal(404, "There is no such invoice");
    // Only an open invoice can be paid. Posting the page again after payment books nothing more.
    if (c.req.method === "POST" && order.invoice.status === "open") {
      const { ownerId } = world.events.find(order.eventId)!;
      const deposit = {
        type: "deposit",
        amount: totalOf(order),
        currency: order.currency,
        description: `${teamOf(world, order)?.name ?? ""}, order ${order.number}`,
        sourceId: `kit_invoice_${order.id}`,
      } as const;
      // The money is booked only if the organiser's account is active; the invoice becomes paid
      // either way.
      if (bankAccounts(world).find(ownerId)?.status === "ACTIVE") post(world, ownerId, deposit);
      amend<EquipmentOrderRow>(world, "equipment_order", order, { invoice: { status: "paid" } });
    }
    const amount = toMoneyText(totalOf(order), order.currency);
    // The status is read after the amend, so the page shows "paid" at once. This relies on amend
    // changing the row that is held here.
    return c.html(payPage(`Invoice for order ${order.number}`, { amount, status: order.invoice.status }));
  });

  app.get(`${base}/price-list`, (c) => c.json({ data: priceListOf(world, eventFor(c, "event.workspace").id) }));
  app.patch(`${base}/price-list/:id`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const {
      price_cents = null,
      limit = null,
      expected_version,
    } = await readAttributes<Partial<OfferRow> & object>(c).then(
      (sent) => sent as Partial<OfferRow> & { expected_version?: number },
    );
    const item = priceListOf(world, eventId).find(({ id }) => id === Number(c.req.param("id")));
    if (!item) throw new Refusal(404, "This isn't on the kit list any more");
    // The current line goes back with the refusal, so the client can show what the other person
    // set.
    if (expected_version !== item.version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: item });
    // Both values are written together: one that wasn't sent becomes null, which takes away the
    // price or the limit.
    offers(world).add({ id: `${eventId}/${item.name}`, price_cents, limit, version: item.version + 1 });
    return c.json({ data: priceListOf(world, eventId).find(({ id }) => id === item.id) });
  });

  app.get(`${base}/pick-list`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    // Only approved orders that haven't gone out. "9" stands in for a missing day and sorts after
    // dates that begin with 2, so undated orders come last.
    const waiting = equipmentOrders(world)
      .all((order) => order.eventId === id && order.status === "approved" && !order.handed_out_at)
      .toSorted((one, other) => (one.needed_from ?? "9").localeCompare(other.needed_from ?? "9"));
    // Grouped by day and then by place, with kit of one name added up across orders: two orders of
    // 2 and 3 radios for one place and day show as 5. Orders without a day or place form a group
    // of their own under null.
    const days = [...groupBy(waiting, ({ needed_from }) => needed_from)].map(([day, ofDay]) => ({
      day,
      places: [...groupBy(ofDay, ({ delivery_location }) => delivery_location)].map(([location, orders]) => ({
        location,
        items: [
          ...groupBy(
            orders.flatMap(({ lines }) => lines),
            ({ item_name }) => item_name,
          ),
        ].map(([name, lines]) => ({
          name,
          quantity: sum(lines, ({ quantity }) => quantity),
        })),
        orders: orders.map((order) => ({
          number: order.number,
          organisation_name: teamOf(world, order)?.name ?? "",
        })),
      })),
    }));
    return c.json({ data: { days, truncated: false } });
  });
}
