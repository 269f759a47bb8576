/*
 * Drives group bookings from the form to invoice, payment, refund and cancellation, partly through
 * the rendered screen and partly by direct calls to the local API. Both sides share one `world`: a
 * test either takes it from `openScreen` or signs in first and passes its world on, so that a
 * change behind the user's back reaches the same data. Stock, orders, invoices and sent messages
 * are then read straight from that world. Ticket type 202 starts with 212 sold, which the stock
 * figures below build on.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import type { Network } from "@/test/network";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { bulkInvoices } from "../../../local-api/banking/bulk-invoices.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { findOrder, soldOf } from "../../../local-api/sales/ledger.ts";
import { changeOrder, changeTickets, refundOrder } from "../../../local-api/sales/writes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { createApi } from "../../../local-api/server.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { OrderDetail, refundableTotal } from "../detail/order";

const PATH = "events/101/group-bookings";
/**
 * Has no company, so the list shows such a booking as "Jo Marsh". Tests that add `company_name`
 * look for "Harbour" instead.
 */
const BUYER = { purchaser_first_name: "Jo", purchaser_last_name: "Marsh", purchaser_email: "jo@harbour.example" };
/**
 * One cart line for ticket type 202. A `null` price leaves the line unpriced, as the lump sum test
 * needs; the default makes `passes(10)` worth £200.
 */
const passes = (quantity: number, unit_price: string | null = "20") => [
  { item_type: "ticket", reference_id: 202, quantity, unit_price },
];

test("40 passes are booked, signed off, invoiced and cancelled, and the stock follows", async () => {
  const { world, user } = await openScreen("/event/101/group-bookings");
  // Reads the count afresh at each call, so the same helper serves before and after the
  // cancellation.
  const sold = () => soldOf(world, { id: "202", eventId: "101" });
  await press("New group booking");
  const form = await findDialog();
  // Not everybody has a last name.
  await fill({ Company: "Harbour", "First name": "Jo", Email: "jo@harbour.example" }, form);
  await press("Save", form);
  await screen.findByText(/^Choose an item and enter/);
  await choose("Ticket", /General Admission/, form);
  // More than the stock holds: 400 against 118 left. The refusal keeps the form open, and
  // correcting the quantity alone is enough to save.
  await fill({ Quantity: "400", "Price each (GBP)": "20" }, form);
  await user.click(within(form).getByLabelText("Needs sign-off"));
  await press("Save", form);
  await screen.findByText("Only 118 of General Admission left");
  await fill({ Quantity: "40" }, form);
  await press("Save", form);

  await screen.findByText("Waiting for a decision");
  // Stock is taken as soon as the booking is saved, before anybody signs it off: 212 + 40 = 252.
  // The buyer hasn't been written to by then.
  expect([sold(), lastMessageTo(world, "jo@harbour.example")]).toEqual([252, undefined]);
  expect(screen.queryByRole("button", { name: "Raise invoice" })).toBeNull();
  await press("Sign off");
  // The dialog's button has the same name as the one that opened it, so the press is limited to
  // the dialog.
  await press("Sign off", await screen.findByRole("dialog", { name: "Sign this booking off?" }));
  await press("Raise invoice");
  const invoice = await screen.findByRole("dialog", { name: "Raise an invoice" });
  await within(invoice).findByText(/^This is due after the event/);
  await press("Raise invoice", invoice);
  await screen.findByText("Invoice sent.");
  // 40 passes at £20 make 800, in pounds here and not in pence. The filter leaves out bulk
  // invoices that don't belong to a booking.
  expect(bulkInvoices(world).all((row) => !!row.isForBooking)).toMatchObject([
    { status: "open", items: [{ quantity: 40, total_price: 800 }] },
  ]);
  expect(lastMessageTo(world, "jo@harbour.example")?.text).toContain("Total: £800.00");

  await press("Cancel booking");
  await screen.findByText(/It already has an invoice/);
  await press("Cancel booking", await findDialog());
  await screen.findByText("Booking cancelled.");
  // Cancelling gives all 40 passes back, 252 - 40 = 212, although an invoice had gone out.
  expect(sold()).toBe(212);
});

test("whoever books and bills a line without a price, next to others that have one, reads which", async () => {
  await openScreen("/event/101/group-bookings");
  await press("New group booking");
  const form = await findDialog();
  await fill({ Company: "Harbour", "First name": "Jo", "Last name": "Marsh", Email: "jo@harbour.example" }, form);
  await choose("Ticket", /General Admission/, form);
  await fill({ Quantity: "5", "Price each (GBP)": "20" }, form);
  // The line has its price by now, so there is nothing to warn about. The note has to wait for the
  // second line.
  expect(within(form).queryByText(/^Without a price/)).toBeNull();
  await press("Add a line", form);
  // Both rows have fields with the same labels. The parent of the second row's remove button
  // narrows the next steps to that row.
  const line = within(form).getByRole("button", { name: "Remove row 2" }).parentElement!;
  await choose("Ticket", /Balcony/, line);
  await fill({ Quantity: "10" }, line);
  await within(form).findByText("Without a price: Balcony (10)");
  await press("Save", form);
  await press("Raise invoice");
  const invoice = await screen.findByRole("dialog", { name: "Raise an invoice" });
  // The invoice dialog repeats the note, since whoever bills may not be the one who booked.
  await within(invoice).findByText("Without a price: Balcony (10)");
});

// Both halves follow one pattern: the data changes while the screen shows the old state, the first
// confirmation is held back with a notice, and the next one goes through.
test("a booking that has changed since is billed, or cancelled, once that is read", async () => {
  const api = signIn(USERS.admin);
  const { id } = (await api.post(PATH, { ...BUYER, company_name: "Harbour", line_items: passes(10) })).data;
  const { user, world } = await openScreen("/event/101/group-bookings", { world: api.world });
  await user.click(await screen.findByText("Harbour"));
  await press("Raise invoice");
  const invoice = await screen.findByRole("dialog", { name: "Raise an invoice" });
  // Lowers the total from 10 × £20 = £200 to 10 × £2 = £20 while the invoice dialog is open.
  await api.patch(`${PATH}/${id}`, { line_items: passes(10, "2") });
  await press("Raise invoice", invoice);
  await within(invoice).findByText(/^This has changed since/);
  await within(invoice).findByText("£20.00");
  // The first press must not have sent anything, or the buyer would hold a bill that nobody here
  // had read.
  expect(lastMessageTo(world, "jo@harbour.example")).toBeUndefined();
  await press("Raise invoice", invoice);
  await screen.findByText("Invoice sent.");

  // Pays as the buyer would, through the link in the message. The request goes past the screen,
  // which therefore still takes the booking for unpaid when it is cancelled next.
  const payment = lastMessageTo(world, "jo@harbour.example")!.link!.path;
  await createApi(world).request(payment, { method: "POST", body: "payment=paid" });
  await press("Cancel booking");
  await press("Cancel booking", await screen.findByRole("dialog", { name: "Cancel this booking?" }));
  await screen.findByText(/^This has changed since/);
  await press("Cancel booking");
  await screen.findByText(/You keep £20.00 until you refund it/);
});

test("a booking and its invoice say for which time slot they are, and it is due before that", async () => {
  const { world } = signIn();
  // Moves the event's start to today, while the slot chosen below lies in 2027. A due date
  // measured against the event's start would then bring up the warning, so its absence shows that
  // the slot's own time counts.
  world.events.change("104", { startDate: world.now().toISOString().slice(0, 10) });
  await openScreen("/event/104/group-bookings", { world });
  await press("New group booking");
  const form = await findDialog();
  await fill({ Company: "Hillside", "First name": "Jo", "Last name": "Marsh", Email: "jo@harbour.example" }, form);
  await choose("Ticket", "Pottery Wheel", form);
  await choose("Day", /2027/, form);
  await choose("Time", "11:00", form);
  await fill({ "Price each (GBP)": "12" }, form);
  await press("Save", form);
  await press("Raise invoice");
  // Waits for the dialog before the check that follows; a missing text would prove nothing while
  // the dialog itself is missing.
  const invoice = await screen.findByRole("dialog", { name: "Raise an invoice" });
  expect(within(invoice).queryByText(/^This is due after the event/)).toBeNull();
  await press("Raise invoice", invoice);
  await screen.findByText("Invoice sent.");
  expect(lastMessageTo(world, "jo@harbour.example")?.text).toMatch(/Pottery Wheel: Workshop Place, .* 2027, 11:00/);

  // Finds the 11:00 slot by the end of its check-in time and moves it by half an hour, to see
  // whether the booking follows its ticket type.
  const [slot] = ticketTypes(world).all(({ checkInStart }) => !!checkInStart?.endsWith("11:00:00"));
  ticketTypes(world).change(slot!.id, { checkInStart: slot!.checkInStart!.replace("11:00", "11:30") });
  // The change went straight into the world, so the screen's cached answers are stale until they
  // are invalidated.
  await queryClient.invalidateQueries();
  await screen.findByText(/Pottery Wheel: Workshop Place, .* 2027, 11:30/);
});

test("a booking whose passes were moved to another day stays there when it is edited, and is billed for it", async () => {
  const { world, ...api } = signIn();
  const slot = ticketTypes(world).find("302")!;
  // Puts slot 302 on the 28th. The pattern's first match is the two digits before the space, which
  // are the day in a "date time" text; the time stays 11:00.
  ticketTypes(world).change("302", { checkInStart: slot.checkInStart!.replace(/\d\d /, "28 ") });
  const line_items = [{ item_type: "ticket", reference_id: 301, quantity: 4, unit_price: "12" }];
  const path = "events/104/group-bookings";
  const booking = (await api.post(path, { ...BUYER, requires_approval: true, line_items })).data;
  // Signs the booking off first, since an invoice is refused while a decision is pending.
  await api.post(`${path}/${booking.id}/decide`, { approval_id: booking.approvals[0].id, decision: "approved" });
  const { tickets } = findOrder(world, String(booking.shop_order_id))!;
  // Moves the tickets one by one and leaves the booking alone. It was made for 301, while its four
  // tickets now belong to 302.
  for (const { id } of tickets) await api.patch(`event/104/ticket/${id}`, { ticketTypeID: "302" });

  const { user, sent } = await openScreen("/event/104/group-bookings", { world });
  await user.click(await screen.findByText("Jo Marsh"));
  await press("Edit");
  const form = await screen.findByRole("dialog", { name: "Edit group booking" });
  await fill({ Notes: "By coach" }, form);
  await press("Save", form);
  // The platform may know nothing of the move.
  expect(sent(/^PATCH .*group-bookings/)).toEqual([expect.not.objectContaining({ line_items: expect.anything() })]);
  // The bill has to name the 28th. Had the edit sent the cart along, the tickets could have gone
  // back to the day that was booked.
  await press("Raise invoice");
  await press("Raise invoice", await screen.findByRole("dialog", { name: "Raise an invoice" }));
  await screen.findByText("Invoice sent.");
  expect(lastMessageTo(world, BUYER.purchaser_email)?.text).toMatch(/-28 11:00/);
  expect(tickets).toMatchObject(Array(4).fill({ typeId: "302", status: "pending" }));

  // A bill stays as it is. Once it is void, the next one names where the passes are by then.
  for (const { id } of tickets) await api.patch(`event/104/ticket/${id}`, { ticketTypeID: "301" });
  // Loads the booking anew at each call, because its lines are compared before and after the
  // invoice is voided.
  const now = async () => (await api.get(`${path}/${booking.id}`)).data;
  const { line_items: billed, bulk_invoice_id } = await now();
  await api.post(`event/104/bulk-invoices/${bulk_invoice_id}/void`, { reason: "Another day" });
  // While the bill stands, the lines keep 302, which it was made for, although the tickets are
  // back at 301. After voiding they follow the tickets again.
  expect([billed, (await now()).line_items]).toMatchObject([[{ reference_id: 302 }], [{ reference_id: 301 }]]);
});

test("the purchaser hands the passes on once they are paid, and no more are sold by that", async () => {
  const api = signIn();
  const booking = (await api.post(PATH, { ...BUYER, company_name: "Harbour", line_items: passes(4) })).data;
  // The delegation has a link for the purchaser and an allocation for each ticket type. Its id
  // arrives as text, hence the `Number` in the next check.
  const [{ id, attributes }] = (await api.get("event/101/inventory-delegation")).data;
  expect(Number(id)).toBe(booking.inventory_delegation_id);
  const al = { firstName: "Al", lastName: "Li", email: "al@x.example" };
  // Posts the purchaser's form to the access link and returns the status: 303 when the passes were
  // handed on, 422 when that was refused. By default the guest is Al and the allocation is the
  // first one.
  async function handOn(quantity: string, { allocation = attributes.types[0].id, guest = al } = {}) {
    const body = new URLSearchParams({ ...guest, allocation, quantity });
    return (await api.app.request(attributes.access[0].link, { method: "POST", body })).status;
  }
  // Refused because the order isn't paid yet; the same quantity passes once it is.
  expect(await handOn("1")).toBe(422);
  const order = findOrder(api.world, String(booking.shop_order_id))!;
  changeOrder(api.world, order, { status: "Paid" });
  const { firstName, lastName, email } = order.billing;
  // The purchaser comes, too, and keeps that pass.
  expect(await handOn("1", { guest: { firstName, lastName, email } })).toBe(303);
  // Of four passes one is the purchaser's own, so three are left. The first two go to Al, and the
  // second request asks for two when one remains.
  expect([await handOn("2"), await handOn("2")]).toEqual([303, 422]);
  expect(order.tickets.map(({ holder }) => holder.firstName)).toEqual(["Jo", "Al", "Al", "Jo"]);
  // The fourth pass is still the purchaser's, and its id must not reach Al.
  expect(lastMessageTo(api.world, "al@x.example")?.text).not.toContain(order.tickets[3]!.id);
  expect(soldOf(api.world, { id: "202", eventId: "101" })).toBe(216);

  // Takes one of Al's passes out by refund and moves the other three to type 203. The allocation
  // has to follow the tickets: 4 - 1 = 3 at most, of which two are handed on, the purchaser's own
  // and Al's remaining one.
  refundOrder(api.world, order, { parts: order.tickets.slice(1, 2) });
  changeTickets(api.world, order.tickets.toSpliced(1, 1), { typeId: "203" });
  const [now] = (await api.get("event/101/inventory-delegation")).data;
  expect(now.attributes.types).toMatchObject([{ ticketTypeId: "203", maxQuantity: 3, issuedQuantity: 2 }]);
  // With it, the purchaser has gone in.
  order.tickets[3]!.status = "checked in";
  // One pass is left by count, 3 - 2, but it has been used to get in, so it can't be given away
  // any more.
  expect(await handOn("1", { allocation: now.attributes.types[0].id })).toBe(422);
});

test("passes that left the booking before it was paid don't count towards the refund", async () => {
  const api = signIn();
  const booking = (await api.post(PATH, { ...BUYER, line_items: passes(5) })).data;
  // Drops two of five passes while nothing is paid. The order may still list them, which is what
  // could inflate the refund.
  await api.patch(`${PATH}/${booking.id}`, { line_items: passes(3) });
  const path = `event/101/order/${booking.shop_order_id}`;
  changeOrder(api.world, findOrder(api.world, String(booking.shop_order_id))!, { status: "Paid" });
  await api.post(`${path}/cancel`);
  // Counted in pence: 3 × £20 = 6000, where all five passes would give 10000.
  expect(refundableTotal(parse(OrderDetail, (await api.get(path)).data))).toBe(6000);
});

test("a corrected purchaser takes no pass from its guest, and a booking outlives its ticket type", async () => {
  const api = signIn();
  // Copies 202 under another name, so that this type has no tickets but those of the booking and
  // can be deleted later. The lines use the id that `create` returns.
  const { id: typeId } = ticketTypes(api.world).create({
    ...ticketTypes(api.world).find("202")!,
    displayName: "Choir",
  });
  const lines = [{ ...passes(2)[0], reference_id: Number(typeId) }];
  const booking = (await api.post(PATH, { ...BUYER, line_items: lines })).data;
  const { tickets } = findOrder(api.world, String(booking.shop_order_id))!;
  // The second pass gets a guest of its own; the first stays with the purchaser. That difference
  // decides which one the corrected address may reach.
  await api.patch(`event/101/ticket/${tickets[1]!.id}`, { firstName: "Al", lastName: "Li", email: "al@x.example" });
  await api.patch(`${PATH}/${booking.id}`, { ...BUYER, purchaser_email: "marsh@harbour.example" });
  expect(tickets.map(({ holder }) => holder.email)).toEqual(["marsh@harbour.example", "al@x.example"]);

  // Empties the type before it is deleted. The booking's line was made for a type that no longer
  // exists then, and the list must still load.
  changeTickets(api.world, tickets, { typeId: "202" });
  expect((await api.delete(`event/101/ticket-type/${typeId}`)).status).toBe(200);
  expect((await api.get(PATH)).data[0].id).toBe(booking.id);
});

test("a paid booking says what was refunded, and whoever cancels it that the buyer's other money stays", async () => {
  const { world, ...api } = signIn();
  // Picks a booking that the local data already holds as paid, rather than taking one through
  // invoice and payment.
  const { shop_order_id } = (await api.get(PATH)).data.find(({ status }: { status: string }) => status === "paid");
  const order = findOrder(world, String(shop_order_id))!;
  // Refunds one ticket, marks another as used and sets the payment method before the screen opens,
  // so that the drawer shows all three from its first load.
  refundOrder(world, order, { parts: order.tickets.slice(0, 1) });
  order.tickets[1]!.status = "checked in";
  order.paymentMethod = "Invoice";
  const { user } = await openScreen("/event/101/group-bookings", { world });
  await user.click(await screen.findByText("Avon Print Works"));
  const refund = await screen.findByText(/^Refunded on/);
  expect(refund.parentElement?.textContent).toContain("£18.00");
  screen.getByText(/^Your own team pays back cash/);
  screen.getByText("This is what was booked. The order's tickets have changed since.");
  await press("Cancel booking");
  await screen.findByText(
    /passes go back on sale\. Cancelling doesn't pay the buyer back\. You keep £54\.00 .+ 1 of its tickets was used to get in\.$/,
  );
  // A second ticket is used while the dialog still speaks of one. Cancelling on that basis is held
  // back, and the order keeps its status.
  order.tickets[2]!.status = "checked in";
  await press("Cancel booking", await findDialog());
  await screen.findByText(/^This has changed since you last saw it/);
  expect(order.status).not.toBe("Cancelled");
});

/** The user types, a colleague saves, and the user saves after a reload. */
async function meetConflict(typed = {}) {
  // Returns what the second screen offers, its open form, and `saved`, which reads the booking as
  // the platform has it. The form then shows the conflict notice, and the caller decides how it is
  // settled.
  const api = signIn();
  const { id } = (await api.post(PATH, { ...BUYER, company_name: "Harbour", line_items: passes(10) })).data;
  // Opens the screen and the edit form; used once for typing and once for the reload. `before`
  // runs ahead of the screen's start, in time to put the draft back.
  async function edit(before?: () => void) {
    const opened = await openScreen("/event/101/group-bookings", { world: api.world, before });
    await opened.user.click(await screen.findByText("Harbour"));
    await press("Edit");
    return { ...opened, form: await screen.findByRole("dialog", { name: "Edit group booking" }) };
  }
  // This form is filled but not saved. What was typed survives in the tab's session storage alone.
  await fill({ "Budget code": "B7", ...typed }, (await edit()).form);
  await api.patch(`${PATH}/${id}`, {
    ...BUYER,
    po_number: "PO 9",
    purchaser_first_name: "Al",
    purchaser_email: "al@harbour.example",
    line_items: passes(12),
  });
  // Copies the draft before the second screen opens, because that start may clear the storage.
  // Writing it back is what makes the second opening a reload of the same tab.
  const stored = Object.entries({ ...sessionStorage });
  const opened = await edit(() => stored.forEach(([key, value]) => sessionStorage.setItem(key, value)));
  await press("Save", opened.form);
  await screen.findByText(/^Someone else changed this booking/);
  return { ...opened, saved: async () => (await api.get(`${PATH}/${id}`)).data };
}

test("after a colleague's change, one's own changes go over it, and their cart can be taken", async () => {
  const { form, saved, failNext, sent } = await meetConflict({ Quantity: "11" });
  // A platform that counts no versions would take the old buyer back.
  expect(sent(/^PATCH .*group-bookings/)).toEqual([expect.not.objectContaining({ customer_id: expect.anything() })]);
  // Fails the next load of this one booking. The user's changes must outlast that, so the same
  // button is pressed again and works.
  failNext(/GET .*group-bookings\/\d+/, { status: 422 });
  await press("Keep my changes");
  await screen.findByText(/couldn't load the latest version/);
  await press("Keep my changes");
  await screen.findByText("The buyer is now Al Marsh.");
  // Gives up the typed 11 passes for the colleague's 12. The budget code isn't part of the cart
  // and stays the user's own.
  await press("Use their tickets and add-ons");
  await press("Save", form);
  await screen.findByText("Group booking saved.");
  expect(await saved()).toMatchObject({
    budget_code: "B7",
    po_number: "PO 9",
    seats: 12,
    purchaser: { name: "Al Marsh" },
  });
});

test("after a colleague's change, their booking can take the form's place", async () => {
  const { form } = await meetConflict();
  const valueOf = (label: string) => within(form).getByLabelText<HTMLInputElement>(label).value;
  await press("Load the latest booking");
  // Polls, since the form changes once the booking has loaded. The colleague's quantity is in, and
  // the "B7" that was typed is gone.
  await waitFor(() => expect([valueOf("Quantity"), valueOf("Budget code")]).toEqual(["12", ""]));
  expect(screen.queryByText(/^Someone else changed/)).toBeNull();
});

test("the platform asks for sign-off again when the cart changes, and keeps a lump sum to the penny", async () => {
  const api = signIn();
  const booking = (await api.post(PATH, { ...BUYER, requires_approval: true, line_items: passes(10) })).data;
  const path = `${PATH}/${booking.id}`;
  // Takes the newest approval. A changed cart asks for another decision, and the earlier one is
  // settled by then.
  const signOff = ({ approvals }: typeof booking) =>
    api.post(`${path}/decide`, { approval_id: approvals.at(-1).id, decision: "approved" });
  const approve = () => api.post(`event/101/order/${booking.shop_order_id}/mark-as-paid`);
  // Neither an invoice nor a payment gets past a pending sign-off.
  expect([(await api.post(`${path}/invoice`)).status, (await approve()).status]).toEqual([422, 422]);
  await signOff(booking);
  // A note leaves the approval as it is. The oversized cart after it is refused.
  expect((await api.patch(path, { notes: "By coach" })).data.status).toBe("approved");
  expect((await api.patch(path, { line_items: passes(500) })).status).toBe(422);

  // Three unpriced passes for £100 in all. The new cart needs a new sign-off, and stock shrinks
  // with it: 212 + 3 = 215.
  const changed = (await api.patch(path, { line_items: passes(3, null), total_price: "100" })).data;
  expect(changed).toMatchObject({ status: "pending_approval", total_amount: "100.00" });
  expect(soldOf(api.world, { id: "202", eventId: "101" })).toBe(215);
  await signOff(changed);
  await api.post(`${path}/invoice`, { send: false });
  // £100 doesn't divide by three, so the bill has two items: 33.34 for the pass that carries the
  // odd penny, and 2 × 33.33 = 66.66. Together they make exactly 100.
  expect(bulkInvoices(api.world).all((row) => !!row.isForBooking)).toMatchObject([
    { status: "draft", items: [{ total_price: 33.34 }, { total_price: 66.66 }] },
  ]);
  // Once there is an invoice, even a draft, a note is refused as well. The curator may not list
  // bookings at all.
  expect([(await api.patch(path, { notes: "Late" })).status, (await api.as(USERS.curator).get(PATH)).status]).toEqual([
    422, 403,
  ]);
});

test("kept changes can be saved after a reload too, once a third person has saved, with the cart as it first was", async () => {
  const { saved, world } = await meetConflict({ Quantity: "11" });
  await press("Keep my changes");
  await screen.findByText("The buyer is now Al Marsh.");
  // Taken after the changes were kept, so the reloaded form starts from the colleague's version
  // with the user's changes on top.
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  const { user } = await openScreen("/event/101/group-bookings", { world, before });
  await user.click(await screen.findByText("Harbour"));
  await press("Edit");
  const form = await screen.findByRole("dialog", { name: "Edit group booking" });
  // A third save makes the reloaded form out of date again and brings a second conflict.
  await signIn(USERS.owner, world).patch(`${PATH}/${(await saved()).id}`, { cost_centre: "C9" });
  await press("Save", form);
  await press("Keep my changes");
  await screen.findByText(/^Your changes are still here/);
  // 10 is what the booking had before anyone edited it, while the colleague's version has 12. It
  // must still go out as a change, although it equals the first value.
  await fill({ Quantity: "10" }, form);
  await press("Save", form);
  await screen.findByText("Group booking saved.");
  expect(await saved()).toMatchObject({ seats: 10, po_number: "PO 9", cost_centre: "C9", budget_code: "B7" });
});

test("a booking that comes back as it was sent names its buyer, its tickets and its add-ons", async () => {
  const line_items = [
    { item_type: "ticket", reference_id: 204, quantity: 10, unit_price: "24.00" },
    { item_type: "addon", reference_id: 403, quantity: 1 },
  ];
  // Has the shape of a request: the purchaser's name in two parts and bare ids for the items, with
  // no display names. The screen has to find those itself.
  const booking = { id: 7, event_id: 101, purchaser: { first_name: "Jo", last_name: "Marsh" }, line_items };
  // Replaces the platform's answers for the list and for the single booking, as opening the drawer
  // may need either.
  const before = ({ answerWith }: Network) => {
    answerWith("GET /api/events/101/group-bookings/7", { data: booking });
    answerWith("GET /api/events/101/group-bookings", { data: [booking] });
  };
  const { user } = await openScreen("/event/101/group-bookings", { before });
  await user.click(await screen.findByText("Jo Marsh"));
  const drawer = within(await findDialog());
  for (const name of ["Jo Marsh", "Student", "Winter Lights T-shirt · Small"]) await drawer.findByText(name);
});
