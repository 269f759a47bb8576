// What an event orders from suppliers, and how their invoices match.
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { inFull } from "../events/event-day.ts";
import { dayAt } from "../events/event-rules.ts";
import { sendMessage } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { may, userFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { toMinor } from "../sales/figures.ts";
import { dayText } from "../times.ts";
import { showRecord } from "../workspace/changes.ts";
import { addCollection, amend } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { writeMoney } from "./contract-parties.ts";
import { purchaseOrderFields, purchaseOrders, type OrderInvoice, type PurchaseOrderRow } from "./deals.ts";
import { fileIn, readableText } from "./document-files.ts";
import { itemText } from "./hire/line-view.ts";
import { hireLines } from "./hire/records.ts";
import { factsIn } from "./paper-reader.ts";
import { paidFor } from "./payables.ts";

const KIND = "purchase_order";

/**
 * A status that isn't listed here, such as "cancelled", allows nothing. Each route that acts on an
 * order asks this table through allowedActions, so a new status needs an entry before anything can
 * be done with it.
 */
const ACTIONS: Record<string, string[]> = {
  draft: ["edit", "approve", "cancel"],
  approved: ["edit", "send", "add_invoice", "cancel"],
  // Its supplier may have lost it, or never got it.
  sent: ["edit", "send", "add_invoice", "cancel"],
};

const paidOf = (world: World, { id, eventId, currency }: PurchaseOrderRow): number =>
  paidFor(world, { eventId, payable_kind: KIND, payable_id: Number(id) }, currency);

/** What is paid in full stays; of an order that is cancelled after its deposit, no more is owed. */
function allowedActions(world: World, row: PurchaseOrderRow, user: UserRow): string[] {
  // The right comes first: without "event.edit" the list is empty, whatever the status. With a
  // total of 50000 and 20000 paid, "cancel" is still offered; with 50000 paid it is filtered out.
  if (!may(world, user, "event.edit", row.eventId)) return [];
  return (ACTIONS[row.status] ?? []).filter((action) => action !== "cancel" || paidOf(world, row) < row.total_cents);
}

/**
 * Null until the order is sent, as nothing can have arrived before that.
 */
function goodsCheck({ status, lines }: PurchaseOrderRow) {
  if (status !== "sent") return null;
  // One counted line is enough to treat the whole delivery as counted. From then on a line without
  // a count is taken as 0 arrived: with 10 of 10 on one line and nothing entered for 5 on another,
  // the order is short. Before any count it is neither short nor complete.
  const counted = lines.some(({ arrived }) => arrived !== undefined);
  return {
    counted,
    short: counted && lines.some(({ arrived = 0, quantity }) => arrived < quantity),
    damaged: lines.some(({ damaged }) => !!damaged),
    lines: lines.map(({ id, name, quantity, arrived = null, returned = null, damaged = 0 }) => ({
      line_id: id,
      name,
      ordered: quantity,
      arrived,
      returned,
      damaged,
    })),
  };
}

/**
 * Line ids are only places, numbered anew from 1 at each save, so they shift when a line is
 * removed. The total is derived here as well, whatever was sent: 3 at 1250 and 1 at 500 give 4250.
 */
const priced = (row: PurchaseOrderRow) => ({
  lines: row.lines.map((line, place) => ({ ...line, id: place + 1 })),
  total_cents: sum(row.lines, ({ quantity, unit_cents }) => quantity * unit_cents),
});

/**
 * A text to compare two versions of an order by. Line ids and what has arrived are left out, so
 * counting goods doesn't look like a changed order.
 */
const orderedIn = ({ supplier_name, lines, delivery_date }: PurchaseOrderRow) =>
  JSON.stringify([
    supplier_name,
    lines.map(({ name, quantity, unit_cents }) => [name, quantity, unit_cents]),
    delivery_date,
  ]);

/** What a line was before it was saved, also where it has another name now, or another line has the same. */
const storedOf = ({ lines }: PurchaseOrderRow, { id, name, hire_line_id }: PurchaseOrderRow["lines"][number]) =>
  lines.find((line) => hire_line_id && line.hire_line_id === hire_line_id) ??
  lines.find((line) => line.name === name && line.id === id) ??
  lines.find((line) => line.name === name);

/** Whoever has another name or another address may still be the same. */
const isAnothers = (before: PurchaseOrderRow, after: PurchaseOrderRow): boolean =>
  (["supplier_name", "supplier_email"] as const).every((name) => before[name] && before[name] !== after[name]);

/**
 * Both must agree: 10000 in another currency than the order's is a mismatch.
 */
const matched = (order: PurchaseOrderRow, invoice: Pick<OrderInvoice, "amount_cents" | "currency">) => ({
  match_status:
    invoice.amount_cents === order.total_cents && invoice.currency === order.currency ? "matched" : "mismatch",
});

/** The order with one invoice changed. */
const withInvoice = (order: PurchaseOrderRow, id: number, changes: Partial<OrderInvoice>) => ({
  invoices: order.invoices.map((invoice) => {
    if (invoice.id !== id) return invoice;
    const next = { ...invoice, ...changes };
    // The match is worked out after the changes, so it replaces any older status. Without an
    // amount the status stays as the changes or the invoice have it, which is how "reading" and
    // "unreadable" survive. The version goes up by one each time, and the route that corrects an
    // amount compares it.
    return { ...next, ...(next.amount_cents !== null && matched(order, next)), version: invoice.version + 1 };
  }),
});

/** For the event's next order. */
export const nextOrderNumber = (world: World, eventId: string, before = 0): string =>
  `PO-${String(purchaseOrders(world).all((row) => row.eventId === eventId).length + 1 - before).padStart(4, "0")}`;

export function addPurchaseOrderRoutes(api: Api): void {
  const { app, world } = api;
  const { supplier_name, supplier_email, lines, currency, delivery_date } = purchaseOrderFields;

  const { addAction, rowFor } = addCollection<PurchaseOrderRow>(api, {
    path: "purchase-orders",
    kind: KIND,
    table: purchaseOrders,
    readers: "event.finances",
    only: ["list", "read", "create", "change"],
    fields: { supplier_name, supplier_email, lines, currency, delivery_date },
    also: (_, row, user) => ({ allowed_actions: allowedActions(world, row, user), goods_check: goodsCheck(row) }),
    // On creation there is no earlier row, so the checks on payments are skipped. The row isn't
    // priced yet at this point, which is why the total is worked out here before it is held
    // against what was paid. A falsy value means that the field has no complaint.
    check(row, { before, user }) {
      if (before && !allowedActions(world, before, user).includes("edit"))
        throw new Refusal(409, "This order can't be changed any more");
      return {
        supplier_name:
          (!row.supplier_name.trim() && "Required") ||
          (!!before &&
            isAnothers(before, row) &&
            paidOf(world, before) > 0 &&
            `${before.supplier_name} was paid part of this. Cancel it and make a new order`),
        supplier_email: row.supplier_email && !row.supplier_email.includes("@") && "Enter an email address",
        lines:
          ((!row.lines.length ||
            row.lines.some(({ name, quantity, unit_cents }) => !name || !(quantity * unit_cents))) &&
            "Enter what you order, how many and at what price") ||
          (!!before && priced(row).total_cents < paidOf(world, before) && "More than this has been paid already"),
      };
    },
    // The order matters: defaults, then what was sent, then the derived ids and total, which must
    // win. With three earlier orders the count is 4 with this one, and 4 + 1 - 1 gives PO-0004.
    onCreate: (row) => ({
      ...purchaseOrderFields,
      ...row,
      ...priced(row),
      // The new row is among them already.
      po_number: nextOrderNumber(world, row.eventId, 1),
      invoices: [],
    }),
    // A new total can make or break a match: an invoice of 5000 that matched becomes a mismatch
    // once the order comes to 6000. Those without an amount keep their status.
    onChange(row) {
      const next = { ...row, ...priced(row) };
      const invoices = row.invoices.map((each) => ({
        ...each,
        ...(each.amount_cents !== null && matched(next, each)),
      }));
      return { ...next, invoices };
    },
    onWritten({ before, after }) {
      // The pages don't send what has arrived.
      if (before && after) after.lines = after.lines.map((line) => ({ ...storedOf(before, line), ...line }));
      // What was approved is no longer what it says.
      if (before && after && /^(approved|sent)$/.test(after.status) && orderedIn(before) !== orderedIn(after))
        Object.assign(after, { status: "draft", settled_cents: undefined });
      // Taken as another supplier only if both name and address were filled in and both have
      // changed. The new one never had this order, so the next email must not say that it replaces
      // an earlier one.
      if (before && after && isAnothers(before, after)) after.sent_on = null;
    },
  });

  // The same list that the pages get as allowed_actions is checked again when the action is
  // carried out, since the order may have changed in between.
  const checkAllowed = (row: PurchaseOrderRow, user: UserRow, action: string) => {
    if (!allowedActions(world, row, user).includes(action))
      throw new Refusal(409, "This can't be done with the order any more");
  };

  addAction("approve", (row, { user }) => {
    checkAllowed(row, user, "approve");
    return { status: "approved" };
  });
  addAction(
    "send",
    (row, { user, sent }) => {
      checkAllowed(row, user, "send");
      const { po_number, supplier_email: to } = row;
      // An order can be saved without an address, so this is the first place that insists on one.
      if (!to) throw new Refusal(422, "Enter the supplier's email address first", { code: "no_email" });
      const items = row.lines.map(({ quantity, name, hire_line_id }) => {
        // A line that comes from a hire line is described by itemText, but under the name that the
        // order gives it. Others read like "3 × Cable".
        const line = hireLines(world).find(hire_line_id ?? "");
        return line ? itemText(world, { ...line, name }, quantity) : `${quantity} × ${name}`;
      });
      const about = `For ${inFull(world.events.find(row.eventId)!)}:`;
      const total = writeMoney(row.total_cents, row.currency);
      // Whatever is empty is dropped before the lines are joined. On the first sending sent_on is
      // empty, so the first sentence is left out; later it names the previous day, as the new one
      // is only set by what this action returns.
      const text = [
        row.sent_on && `This replaces the order that we sent on ${dayText(row.sent_on)}.`,
        sent.message,
        about,
        ...items,
        total && `Total: ${total}`,
        row.delivery_date && `Deliver by ${row.delivery_date}`,
      ];
      sendMessage(world, { to, subject: `Purchase order ${po_number}`, text: text.filter(Boolean).join("\n") });
      return { status: "sent", sent_on: dayAt(world, row.eventId) };
    },
    undefined,
    (order) => ({ data: { order } }),
  );
  addAction("cancel", (row, { user, sent }) => {
    checkAllowed(row, user, "cancel");
    // A reason of mere spaces is refused, but what is stored is the text as it was sent.
    if (!String(sent.reason ?? "").trim()) throw new Refusal(400, "Enter a reason");
    return { status: "cancelled", cancel_reason: String(sent.reason) };
  });

  const path = "/api/event/:eventId/purchase-orders";
  app.post(`${path}/:id/invoices`, async (c) => {
    const order = await rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const file = await fileIn(c);
    const { due_date = null, amount_cents } = await c.req.parseBody<{ due_date?: string; amount_cents?: string }>();
    const text = await readableText(file);
    // The upload has been read in full before this runs, so nothing is awaited between checking
    // the order and adding the invoice to it.
    const add = () => {
      checkAllowed(order, user, "add_invoice");
      // Made from the order's id, as the route below looks an invoice up without naming its order.
      // The third invoice of order 12 is 12 * 100 + 2 + 1 = 1203.
      const id = Number(order.id) * 100 + order.invoices.length + 1;
      const invoice: OrderInvoice = {
        id,
        filename: file.name,
        amount_cents: null,
        currency: order.currency,
        amount_source: null,
        match_status: "reading",
        due_date,
        version: 1,
      };
      amend(world, KIND, order, { invoices: [...order.invoices, invoice] }, user);
      // An amount that was typed in is matched at once and the file isn't read for one. This
      // second change needs the invoice to be in the order already, because withInvoice only goes
      // through those that are there.
      if (amount_cents)
        amend(world, KIND, order, withInvoice(order, id, { amount_cents: +amount_cents, amount_source: "user" }), user);
      else world.clock.after(4 * SECOND, () => readInvoice(world, order, id, text));
      return order;
    };
    const row = oncePerRequestKey(c, world, add, { name: file.name, size: file.size });
    return c.json({ data: showRecord(world, user, row, KIND) }, 201);
  });

  app.patch(`${path}/invoices/:invoiceId`, async (c) => {
    const { eventId, invoiceId } = c.req.param();
    const user = userFor(c, "event.edit", eventId);
    const sent = await c.req.json<{ amount_cents: number; expected_version?: number }>();
    // Only orders of the event in the path are searched, the one for which the right was checked.
    const order = purchaseOrders(world)
      .all((row) => row.eventId === eventId)
      .find(({ invoices }) => invoices.some(({ id }) => id === Number(invoiceId)));
    const invoice = order?.invoices.find(({ id }) => id === Number(invoiceId));
    if (!order || !invoice) throw new Refusal(404, "This invoice doesn't exist any more");
    // The version must be sent: a missing one is unequal too and is refused.
    if (sent.expected_version !== invoice.version) throw new Refusal(409, "Somebody else has changed this");
    // Whole minor units, and 0 is accepted.
    if (!Number.isSafeInteger(sent.amount_cents) || sent.amount_cents < 0) throw new Refusal(400, "Enter an amount");
    const changes = { amount_cents: sent.amount_cents, amount_source: "user" };
    amend(world, KIND, order, withInvoice(order, invoice.id, changes), user);
    return c.json({ data: showRecord(world, user, order, KIND) });
  });
}

/** Takes the total, or else the first amount that an invoice names, and by when it is to be paid. */
function readInvoice(world: World, order: PurchaseOrderRow, id: number, text = ""): void {
  const invoice = order.invoices.find((each) => each.id === id);
  // Somebody may have typed the amount in while the file waited to be read. The status is no
  // longer "reading" then, and what they entered stays.
  if (invoice?.match_status !== "reading") return;
  const facts = factsIn(text);
  const amounts = facts.filter(({ entity_type }) => entity_type === "amount");
  const deadline = facts.find(({ entity_type }) => entity_type === "deadline")?.entity_value.date as string | undefined;
  const found = amounts.find(({ entity_key }) => entity_key === "total") ?? amounts[0];
  const { amount, currency = "" } = (found?.entity_value ?? {}) as { amount?: number; currency?: string };
  // With an amount, no status is given here, as withInvoice sets "matched" or "mismatch" itself.
  // Without one, "unreadable" ends the reading and the amount stays null.
  const read =
    amount === undefined
      ? { match_status: "unreadable" }
      : { amount_cents: toMinor(amount, currency), currency, amount_source: "orin" };
  // A due date given with the upload wins over a deadline found in the text.
  amend(world, KIND, order, withInvoice(order, id, { ...read, due_date: invoice.due_date ?? deadline ?? null }));
}
