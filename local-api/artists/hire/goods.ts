// What comes from the suppliers: the goods, their answers and their quotes.
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { toMinor } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { FIGURE, readWritten } from "../../written-amounts.ts";
import { fileIn, keepFile, readableText } from "../document-files.ts";
import type { EventDayRow } from "../programme.ts";
import { goodsOf, lineView, orderedFor, writeDown } from "./line-view.ts";
import { isCount, openLine } from "./lines.ts";
import {
  currencyAt,
  HIRE_LINE,
  HIRE_NEED,
  hireCounts,
  hireLines,
  hireSuppliers,
  needsOf,
  plainName,
  type HireLineRow,
} from "./records.ts";
import { linesOf } from "./suppliers.ts";

const REPLY = "hire_reply";
const QUOTE = "hire_quote";

/**
 * Items and suppliers are referred to by number here, though an item's own id is text. That is why
 * the lookups below compare with `Number(id)`.
 */
const replyFields = {
  supplier_id: 0,
  line_id: 0,
  /** How many the supplier can bring. */
  quantity: 0,
  /** For one, if they name a price. */
  unit_cents: noNumber,
  note: noText,
  /** The days for which they were asked. */
  asked_for: noText,
  /** "pending", "accepted", "declined", or "withdrawn" by the supplier. */
  status: "pending",
  answer_note: noText,
};
type ReplyRow = WorkspaceRow & typeof replyFields;
export const hireReplies = workspaceTable(replyFields, (world) => [
  {
    id: "1",
    eventId: "101",
    supplier_id: 1,
    line_id: 2,
    quantity: 1,
    unit_cents: 5_500,
    note: "The fluid is included.",
    asked_for: daysOf(world, hireLines(world).find("2")!),
  },
]);

const quoteFields = {
  supplier_id: 0,
  list: "",
  filename: "",
  url: "",
  /** "new", "reading", "read", "unreadable" or "dismissed". */
  status: "new",
  /** How many items got a price from it. */
  prices: 0,
};
type QuoteRow = WorkspaceRow & typeof quoteFields;
export const hireQuotes = workspaceTable(quoteFields, () => []);
/**
 * What was read from a quote's file, under the quote's id. It stands apart from the quote rows
 * because the list route sends those whole.
 */
const texts = table<{ id: string; text?: string }>();

/** The orders of an item say what has arrived, so that its invoice can be checked. */
function tellOrders(world: World, line: HireLineRow, user: UserRow): void {
  const { arrived, returned, damaged } = goodsOf(world, line);
  // What is still to be shared out among the orders. `take` lowers it as the loop goes on, so the
  // sequence of the orders decides who gets what.
  const left = { arrived: arrived ?? 0, returned, damaged };
  const ordered = orderedFor(world, line);
  for (const [place, { order, ordered: own }] of ordered.entries()) {
    const isLast = place === ordered.length - 1;
    const take = (name: keyof typeof left) => {
      // The last order takes the whole rest, so that the shares add up to what was counted. With
      // orders for 4 and 2, an arrival of 5 is told as 4 and 1, and one of 7 as 4 and 3.
      const share = isLast ? left[name] : Math.min(left[name], own.quantity);
      left[name] -= share;
      return share;
    };
    // Without a count of arrivals the numbers are written as undefined, which clears what an
    // earlier count had left on the order. Zero would say that somebody had counted and found
    // nothing.
    const counted =
      arrived === null
        ? { arrived: undefined, returned: undefined, damaged: undefined }
        : { arrived: take("arrived"), returned: take("returned"), damaged: take("damaged") };
    const lines = order.lines.map((each) => (each.id === own.id ? { ...each, ...counted } : each));
    amend(world, "purchase_order", order, { lines }, user);
  }
}

/**
 * Works from the totals of `goodsOf`, not from the one count that has changed, so the same steps
 * serve for a new count and for one undone. The counts table must be changed before this is
 * called.
 */
function afterCount(world: World, line: HireLineRow, kind: string, user: UserRow): void {
  const { arrived, returned, still_out } = goodsOf(world, line);
  const { expected } = lineView(world, line);
  const isBack = returned > 0 && still_out <= 0;
  const isHere = (arrived ?? 0) >= expected;
  // Where the counts no longer bear out "arrived" or "returned", the item falls back to "ordered";
  // another status, such as "confirmed", stays. With 4 expected, a count of 3 leaves "confirmed"
  // alone and a count of 4 makes it "arrived".
  const before = /^(arrived|returned)$/.test(line.status) ? "ordered" : line.status;
  const status = isBack ? "returned" : isHere ? "arrived" : before;
  amend(world, HIRE_LINE, line, { status }, user);
  writeDown(world, line, kind, user);
  tellOrders(world, line, user);
}

/**
 * "Monitor wedge: £25" gives the item of that name its price, and so does "4 Monitor wedge £25 £100", which ends with what
 * all of them cost. One in another currency is left to people.
 */
function takePrices(world: World, { eventId, list, supplier_id }: QuoteRow, text: string): number {
  const currency = currencyAt(world, eventId);
  const money = { style: "currency", currency, currencyDisplay: "narrowSymbol" } as const;
  // Formats a zero and strips digits, points and spaces, so that "£0.00" leaves "£".
  const symbol = new Intl.NumberFormat("en-GB", money).format(0).replaceAll(/[\d.\s]/g, "");
  // Rows with neither the symbol nor the code of the event's currency are dropped here, before a
  // name is looked for.
  const rows = text.split("\n").filter((row) => row.includes(symbol) || row.includes(currency));
  // The filter does the pricing as it goes: it returns true for an item whose price it has
  // written, and the length of the result is the number of items priced.
  const priced = linesOf(world, { id: String(supplier_id) }, list).filter(({ line }) => {
    const row = rows.find((each) => each.toLowerCase().includes(plainName(line.name)));
    const written = row?.match(new RegExp(FIGURE, "g")) ?? [];
    const amounts = written.map((figure) => toMinor(readWritten(figure, currency) ?? NaN, currency));
    const last = amounts.at(-1) ?? NaN;
    // A row that wasn't found has no figures and ends here as well, so its item keeps the price
    // that it had.
    if (Number.isNaN(last)) return false;
    const { quantity } = lineView(world, line);
    // Amounts are in minor units. For "4 Monitor wedge £25 £100" with 4 needed, 2500 times 4 is
    // the last figure, 10000, so 2500 is the price for one. If no figure fits like that, the last
    // one is taken as it stands.
    amend(world, HIRE_LINE, line, { unit_cents: amounts.find((each) => each * quantity === last) ?? last });
    writeDown(world, line, "priced");
    return true;
  });
  return priced.length;
}

/** The days that a supplier is asked for, as one text. */
function daysOf(world: World, line: HireLineRow): string | null {
  const { period } = lineView(world, line);
  // This text is stored in `asked_for` and `promised_for` and later compared as a whole. If its
  // form changed, stored promises would look as if they were for other days. It is null for an
  // item without a period.
  return period && `${period.starts_on}/${period.ends_on}`;
}

/** The supplier will bring so many. `said` is who its history names for it. */
export function confirmLine(
  world: World,
  line: HireLineRow,
  { promised, unit_cents }: { promised: number; unit_cents?: number | null },
  by: UserRow | string,
  said = by,
): void {
  // An item that has already arrived or gone back keeps its status, since a late yes doesn't undo
  // what was counted.
  const status = /^(needed|ordered)$/.test(line.status) ? "confirmed" : line.status;
  // A missing or null price leaves the item's own in place. The days are kept with the promise, so
  // that `askForNewDays` can tell later whether it still fits.
  const values = { status, unit_cents: unit_cents ?? line.unit_cents, promised, promised_for: daysOf(world, line) };
  amend(world, HIRE_LINE, line, values, typeof by === "string" ? undefined : by);
  writeDown(world, line, "confirmed", said);
}

type Offer = Pick<ReplyRow, "quantity" | "unit_cents" | "note">;

/** The supplier can bring another number, or names a price: that waits for a yes, in place of what they said before. */
export function offerInstead(world: World, line: HireLineRow, offer: Offer): ReplyRow {
  const { id, eventId, supplier_id } = line;
  const isBefore = (reply: ReplyRow) => reply.line_id === Number(id) && reply.status === "pending";
  // Must come before the new reply is entered, which would otherwise match and be withdrawn too.
  for (const before of hireReplies(world).all(isBefore)) withdrawReply(world, before);
  const asked_for = daysOf(world, line);
  // The item must have a supplier by now; the callers have to see to that.
  const values = { ...offer, eventId, supplier_id: supplier_id!, line_id: Number(id), asked_for };
  return enter<ReplyRow>(world, REPLY, hireReplies, { ...replyFields, ...values });
}

export function withdrawReply(world: World, reply: ReplyRow): void {
  if (reply.status !== "pending") throw new Refusal(409, "This was already answered");
  amend<ReplyRow>(world, REPLY, reply, { status: "withdrawn" });
}

export const pendingFor = (world: World, { id }: HireLineRow) =>
  hireReplies(world).all(({ line_id, status }) => line_id === Number(id) && status === "pending");

function forgetPromise(world: World, line: HireLineRow, user?: UserRow): void {
  // Without the promise, an order that was sent still stands, so the item goes back to "ordered"
  // where there is one and to "needed" where there isn't.
  const status = orderedFor(world, line).some(({ order }) => order.status === "sent") ? "ordered" : "needed";
  // Items that have arrived or gone back are left alone, and so is one that already has the status
  // it would fall back to.
  if (status === line.status || !/^(needed|ordered|confirmed)$/.test(line.status)) return;
  amend(world, HIRE_LINE, line, { status, promised: null, promised_for: null }, user);
  writeDown(world, line, "status_changed", user);
}

/** What a supplier has said holds for their own items: for one that another brings, or nobody, it is forgotten. */
whenChanged<HireLineRow>(HIRE_LINE, (world, { before, after: line }, user) => {
  // New and deleted rows have nothing to compare, and other edits of an item aren't the concern of
  // this listener.
  if (!before || !line || (before.supplier_id === line.supplier_id && before.removed === line.removed)) return;
  for (const reply of pendingFor(world, line)) withdrawReply(world, reply);
  // Removing an item withdraws open replies but leaves the promise. That goes only when there was
  // a supplier before and it is no longer the same one.
  if (before.supplier_id && before.supplier_id !== line.supplier_id) forgetPromise(world, line, user);
});

/** They have confirmed what it was called then, such as a smaller tent. */
whenChanged<HireLineRow>(HIRE_LINE, (world, { before, after: line }, user) => {
  // An item that is merely "ordered" isn't touched by a new name, since nobody has confirmed it
  // under the old one.
  if (before?.supplier_id && line?.status === "confirmed" && plainName(before.name) !== plainName(line.name))
    forgetPromise(world, line, user);
});

/** Who marks an item as confirmed has heard from its supplier, as on the phone, that they bring what is needed now. */
whenChanged<HireLineRow>(HIRE_LINE, (world, { before, after: line }) => {
  if (!before || !line || before.status === line.status) return;
  // Clearing the old promise here lets a later "confirmed" take the quantity of that day. Had 5
  // been confirmed and 3 are needed now, 5 would otherwise stay.
  if (line.status === "needed") Object.assign(line, { promised: null, promised_for: null });
  if (line.status !== "confirmed") return;
  // Fills in only what is empty, so a smaller number that `confirmLine` has written, such as 1 of
  // 3, isn't raised to what is needed.
  line.promised ??= lineView(world, line).quantity;
  line.promised_for ??= daysOf(world, line);
});

/**
 * It holds for the days that they were asked for, too: for others they are asked anew. What nobody needs any more, they
 * still count on bringing.
 */
export function askForNewDays(world: World, line: HireLineRow, user?: UserRow): void {
  const days = daysOf(world, line);
  // A promise or reply that was stored without days can't be out of date by this test; the
  // listener on event days sees to those.
  const isPast = (asked: string | null) => !!asked && asked !== days;
  // Open replies go even if the item has no days left, whereas the promise below is kept in that
  // case.
  for (const reply of pendingFor(world, line)) if (isPast(reply.asked_for)) withdrawReply(world, reply);
  if (days && isPast(line.promised_for)) forgetPromise(world, line, user);
}
whenChanged<HireLineRow>(HIRE_LINE, (world, { after: line }, user) => line && askForNewDays(world, line, user));
whenChanged<ReturnType<typeof needsOf>[number]>(HIRE_NEED, (world, { after: need }, user) => {
  const line = hireLines(world).find(need?.line_id ?? "");
  if (line) askForNewDays(world, line, user);
});
/** What has no days of its own is there on the event's. */
whenChanged<EventDayRow>("event_day", (world, { before, after: day }, user) => {
  // Only a show day that has moved to another date matters; a new day or another edit of one
  // changes nothing here.
  if (!before || day?.day_kind !== "show" || day.date === before.date) return;
  for (const line of hireLines(world).all(({ eventId }) => eventId === day.eventId)) {
    // Items with a period are skipped, because the event's date doesn't decide when they are
    // needed.
    if (daysOf(world, line)) continue;
    for (const reply of pendingFor(world, line)) withdrawReply(world, reply);
    // One marked "ordered" without a confirmation stays as it is, since there is no supplier's
    // word to take back.
    if (line.status === "confirmed") forgetPromise(world, line, user);
  }
});

type NewQuote = Pick<QuoteRow, "eventId" | "supplier_id" | "list">;

/** `text` is what stands in the file, as `readableText` gives it. */
export function addQuote(world: World, quote: NewQuote, file: File, text: string | undefined, user?: UserRow) {
  // The file is stored first, and the quote's row holds the address that comes back.
  const values = { ...quoteFields, ...quote, filename: file.name, url: keepFile(world, file) };
  const { id } = enter(world, QUOTE, hireQuotes, values, user);
  texts(world).add({ id, text });
  // The id goes out as a number, though the table keeps it as text.
  return { id: Number(id) };
}

export function addHireGoodsRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/hire-goods";

  const supplierOf = ({ supplier_id }: { supplier_id: number }) => {
    const supplier = hireSuppliers(world).find(supplier_id);
    return { id: supplier_id, name: supplier?.name ?? "" };
  };

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.workspace");
    // Whoever may not see the event's finances still gets the replies, with the price blanked, but
    // an empty list of quotes.
    const seesAmounts = may(world, userFor(c, "signedIn"), "event.finances", id);
    const ofEvent = (row: { eventId: string }) => row.eventId === id;
    const waiting = hireReplies(world).all((reply) => ofEvent(reply) && reply.status === "pending");
    // Dismissed quotes stay in the table and are just not listed.
    const open = hireQuotes(world).all((quote) => ofEvent(quote) && quote.status !== "dismissed");
    return c.json({
      data: {
        replies: waiting.map((reply) => ({
          ...reply,
          unit_cents: seesAmounts ? reply.unit_cents : null,
          currency: currencyAt(world, id),
          supplier: supplierOf(reply),
          line: { id: reply.line_id, name: hireLines(world).find(reply.line_id)?.name },
        })),
        quotes: seesAmounts ? open.map((quote) => ({ ...quote, supplier: supplierOf(quote) })) : [],
      },
    });
  });

  app.post(`${path}/:lineId/counts`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{
      direction: string;
      quantity: number;
      damaged: number;
      note: string | null;
      request_key?: string;
    }>(c);
    // Lookup and checks stand inside the function that `oncePerRequestKey` receives. Outside of
    // it, a repeated request for a return could be refused because its first sending had already
    // taken the goods off.
    const count = () => {
      const line = openLine(world, eventId, c.req.param("lineId"));
      const { direction, quantity, damaged = 0, note = null, request_key = null } = sent;
      // Damaged pieces are part of the quantity and not in addition to it: 3 with 1 damaged is
      // accepted, 3 with 4 damaged is refused.
      const isWrong = !isCount(quantity) || !Number.isSafeInteger(damaged) || damaged < 0 || damaged > quantity;
      if (isWrong || !/^(arrived|returned)$/.test(direction))
        throw new Refusal(422, "Enter a number of 1 or more", { code: "invalid_quantity" });
      // Returns are limited to what is still here. Arrivals have no such limit, so more than was
      // expected can be counted in.
      if (direction === "returned" && quantity > goodsOf(world, line).still_out)
        throw new Refusal(422, "That is more than is here", { code: "more_than_here" });
      const row = { eventId, line_id: Number(line.id), direction, quantity, damaged, note, request_key };
      const counted = hireCounts(world).create({ ...row, at: toIso(world.now()), by: nameOf(user) });
      afterCount(world, line, "counted", user);
      return counted;
    };
    return c.json({ data: oncePerRequestKey(c, world, count, sent) }, 201);
  });

  app.delete(`${path}/counts/:id`, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const count = hireCounts(world).find(c.req.param("id"));
    if (count?.eventId !== eventId) throw new Refusal(404, "This count is gone already");
    const line = openLine(world, eventId, count.line_id);
    // With 4 arrived and 1 sent back, 3 are still out. Undoing the arrival of 4 would leave a
    // return of something that never came, so it is refused until the return is undone.
    if (count.direction === "arrived" && goodsOf(world, line).still_out < count.quantity)
      throw new Refusal(409, "Some of these have gone back", { code: "gone_back" });
    // The count has to be gone before `afterCount`, which works out status and orders from those
    // that remain.
    hireCounts(world).remove(count.id);
    afterCount(world, line, "count_undone", userFor(c, "signedIn"));
    return c.json({ data: {} });
  });

  app.post(`${path}/replies/:id/answer`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const { decision, note } = await readAttributes<{ decision: string; note: string | null }>(c);
    const reply = hireReplies(world).find(c.req.param("id"));
    if (reply?.eventId !== eventId) throw new Refusal(404, "This is no longer here");
    if (reply.status !== "pending") throw new Refusal(409, "This was already answered");
    // Whatever isn't "accept" counts as declined.
    const isAccepted = decision === "accept";
    // Looked up before the reply is changed, so that a refusal here leaves the reply waiting.
    const line = openLine(world, eventId, reply.line_id);
    // The reply is closed before the item is confirmed, so the listeners on items no longer find
    // it among those that are pending.
    amend(world, REPLY, reply, { status: isAccepted ? "accepted" : "declined", answer_note: note }, user);
    // What they bring instead, or on what condition. The item's notes are read by whoever supplies it next.
    const said = reply.note ? `${supplierOf(reply).name}: ${reply.note}` : user;
    if (isAccepted) confirmLine(world, line, { ...reply, promised: reply.quantity }, user, said);
    return c.json({ data: {} });
  });

  app.post(`${path}/quotes`, async (c) => {
    const { id: eventId } = eventFor(c, "event.finances");
    // Adding a quote takes two rights, to see the finances and to edit the event.
    const user = userFor(c, "event.edit", eventId);
    const { supplier_id, list } = await c.req.parseBody<{ supplier_id: string; list: string }>();
    const file = await fileIn(c);
    // The file is read beforehand because `add` has to run in one go, without waiting.
    const text = await readableText(file);
    const quote = { eventId, supplier_id: Number(supplier_id), list };
    const add = () => addQuote(world, quote, file, text, user);
    // The request is recognised by supplier, list and file name; the contents of the file aren't
    // compared.
    return c.json({ data: oncePerRequestKey(c, world, add, { supplier_id, list, name: file.name }) }, 201);
  });

  // Shared by reading and dismissing. A quote of another event gets the same answer as one that
  // doesn't exist.
  const quoteFor = async (c: Parameters<typeof eventFor>[0]) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const quote = hireQuotes(world).find(c.req.param("id"));
    if (quote?.eventId !== eventId) throw new Refusal(404, "This quote is gone");
    return quote;
  };
  app.post(`${path}/quotes/:id/read`, async (c) => {
    const quote = await quoteFor(c);
    amend(world, QUOTE, quote, { status: "reading" }, userFor(c, "signedIn"));
    // Runs later on the world's clock, so the answer to the request goes out while the quote is
    // still "reading".
    world.clock.after(4 * SECOND, () => {
      // Somebody may have dismissed the quote in the meantime, and then neither its status nor the
      // prices of items may change.
      if (quote.status !== "reading") return;
      const { text } = texts(world).find(quote.id) ?? {};
      // An empty text is treated like none and ends as "unreadable". A text in which no item is
      // found is "read", with 0 prices.
      const prices = text ? takePrices(world, quote, text) : 0;
      amend(world, QUOTE, quote, { status: text ? "read" : "unreadable", prices });
    });
    return c.json({ data: {} });
  });
  app.post(`${path}/quotes/:id/dismiss`, async (c) => {
    amend(world, QUOTE, await quoteFor(c), { status: "dismissed" }, userFor(c, "signedIn"));
    return c.json({ data: {} });
  });
}
