/*
 * Plays sittings at the order panel: a test prepares records in a World, opens an order's address
 * as some user, presses and fills what that user would, and reads the screen as well as the
 * records. openOrder hands back the World's own record, so a test can act as a colleague by
 * changing it or calling the writes directly, while the page still holds what it read before. That
 * makes the sequence of steps matter: several tests first wait until queryClient has nothing under
 * way, as a late reload would show the colleague's change too early. Requests are watched through
 * sent, and upset through failNext and answerWith.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press, type OpenScreen } from "@/test/screen";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { customers } from "../../../local-api/sales/customers.ts";
import { owedOf, returnableOf, toMoneyText } from "../../../local-api/sales/figures.ts";
import { salesOf, soldOf } from "../../../local-api/sales/ledger.ts";
import type { Order } from "../../../local-api/sales/records.ts";
import {
  addToOrder,
  cancelOrder,
  changeTickets,
  placeOrder,
  refundOrder,
  scanTicket,
} from "../../../local-api/sales/writes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { addOns, ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { blockSeats, seatingOf } from "../../../local-api/tickets/seating/seats.ts";
import { addSeatedEvents } from "../../../local-api/tickets/seating/seed.ts";
import { World } from "../../../local-api/world.ts";
import { orderQuery } from "../order-service";

/**
 * Picks orders that are simple enough to reckon with: paid, sold online, exactly two tickets, no
 * add-ons, dispute or refunds. The tests lean on the two tickets when they use tickets[0]! and
 * tickets[1]!. Charges aren't looked at here, so a test that needs an exact sum asks for an order
 * without them as well.
 */
const isPlain = ({ status, tickets, addOns, channel, dispute, refunds }: Order) =>
  status === "Paid" && channel === "online" && tickets.length === 2 && !addOns.length && !dispute && !refunds.length;

/**
 * Opens the page at one order and resolves once its panel has loaded. Pass in a world to prepare
 * records beforehand; without one the order comes from a new World. The order in the result is the
 * live record, so a later expect on it sees what the page has written.
 */
async function openOrder(
  test = isPlain,
  {
    eventId = "101",
    world = new World(),
    as = USERS.owner as { email: string },
    query = "",
    sendsNamedOnly = false,
  } = {},
) {
  // The predicate runs after the test's preparations. An order that was set to Pending no longer
  // passes isPlain, which is why such tests find it first and then pass a comparison by identity.
  // If nothing matches, the next line fails on order.id.
  const order = salesOf(world, eventId).orders.findLast(test)!;
  const opened = await openScreen(`/event/${eventId}/orders/all/${order.id}${query}`, { world, as, sendsNamedOnly });
  await screen.findByText("Order Notes");
  return { ...opened, order, panel: await findDialog() };
}

/**
 * Opens a menu by its button and chooses an entry. The entry is searched for on the whole screen
 * rather than near the button, and awaited because it appears only after the click.
 */
async function pick({ user }: Pick<OpenScreen, "user">, menu: HTMLElement, entry: string) {
  await user.click(menu);
  await user.click(await screen.findByRole("menuitem", { name: entry }));
}

/**
 * The menu for the whole order sits in the panel's footer. A ticket's own menu is named "More
 * actions: Ticket" and its id, which the exact name asked for here doesn't match.
 */
const footerMenu = (panel: HTMLElement) =>
  within(panel.querySelector("footer")!).getByRole("button", { name: "More actions" });

// Approving takes the order out of the list that the address filters by pending, yet the arrow key
// still has to find a neighbour from there. Two pending orders are made for this, so that one is
// left to go on to.
test("an approved order leaves the pending ones, and the panel goes on to the next", async () => {
  const world = new World();
  const pending = salesOf(world, "101").orders.filter(isPlain).slice(-2);
  for (const order of pending) Object.assign(order, { status: "Pending", paymentMethod: "Invoice" });
  const { order, user, failNext } = await openOrder((one) => one === pending[1], { world, query: "?status=pending" });
  // Reckoned before the approval: the last other pending order is the one that the arrow key
  // should lead to once the open one has dropped out.
  const next = salesOf(world, "101").orders.findLast((one) => one.status === "Pending" && one !== order)!;

  await press("Approve", await findDialog());
  await screen.findByText("This marks its invoice as paid and sends the tickets.");
  // With the question open, the arrow key must not turn the panel to another order. If it did, the
  // approvals below would miss this order and its status would not become Paid.
  await user.keyboard("{ArrowRight}");
  // One request fails, and the dialog has to survive it: the reason is shown, and the same button
  // works at the second press.
  failNext("/mark-as-paid", { status: 422, message: "The card was declined" });
  await press("Approve", await findDialog());
  await screen.findByText("The card was declined");
  await press("Approve", await findDialog());
  await screen.findByText("Order approved");
  expect(order.status).toBe("Paid");

  // The order's number has to be gone from the screen first. Pressing the arrow key earlier would
  // test the list as it was before the approval.
  await waitFor(() => expect(screen.queryByText(`#${order.id}`)).toBeNull());
  await user.keyboard("{ArrowRight}");
  await screen.findByRole("dialog", { name: `Order #${next.id}` });
});

// Both ways of taking money late share one rule, so each row gives a status and the button that
// goes with it. The button's name appears twice, first in the panel and then in the question,
// hence the two presses.
test.each([
  ["Pending", "Approve"],
  ["Need Id Verification", "Capture & verify"],
] as const)(
  "after the event, whoever takes the money of an order that is %j is asked whether its buyer was there",
  async (status, action) => {
    const world = new World();
    const order = salesOf(world, "107").orders.findLast(isPlain)!;
    // Placed just now, so that the hold on the card is still good for the second row. The test of
    // an expired hold further down leaves the seeded placedAt alone and gets a refusal instead.
    Object.assign(order, { status, placedAt: Date.now() });
    const { panel } = await openOrder((one) => one === order, { world, eventId: "107" });
    await press(action, panel);
    await screen.findByText("Its tickets are for a time that has passed. Go on only if the buyer was there.");
    await press(action, await findDialog());
    await waitFor(() => expect(order.status).toBe("Paid"));
  },
);

// Each row names a kind of ticket, an event and two of its ticket types: the first is given a time
// that has passed, the second one that is still to come.
test.each([
  ["time slots", "110", "321", "322"],
  ["day tickets", "105", "252", "251"],
  ["tables", "101", "211", "212"],
])("while an event goes on, the same is asked once all %s of an order have passed", async (_, eventId, past, later) => {
  const world = new World();
  const order = salesOf(world, eventId).orders.findLast(isPlain)!;
  // The event runs from 2020 to 2090, so it is under way on whatever day the test runs. What has
  // passed is then decided by the check-in times of the ticket types alone.
  world.events.change(eventId, { startDate: "2020-01-01 10:00:00", endDate: "2090-01-01 10:00:00" });
  ticketTypes(world).change(past, { checkInStart: "2020-01-02 10:00:00", checkInEnd: "2020-01-02 11:00:00" });
  ticketTypes(world).change(later, { checkInStart: "2089-01-02 10:00:00", checkInEnd: "2089-01-02 11:00:00" });
  Object.assign(order, { status: "Pending", placedAt: Date.now() });
  // The first ticket gets the past type and the second the later one. With one of two still to
  // come, the usual question has to appear and the one about the time must not.
  for (const [at, typeId] of [past, later].entries()) order.tickets[at]!.typeId = typeId;
  const { panel } = await openOrder((one) => one === order, { world, eventId });
  const question = /^Its tickets are for a time that has passed\./;

  await press("Approve", panel);
  await screen.findByText("Are you sure you want to approve this order?");
  expect(screen.queryByText(question)).toBeNull();
  await press("Cancel");
  // Now both tickets are past, and the question changes. The record is altered while the panel is
  // open, so the second question has to go by newer data than the panel was opened with.
  order.tickets[1]!.typeId = past;
  await press("Approve", panel);
  await screen.findByText(question);
  await press("Approve", await findDialog());
  await waitFor(() => expect(order.status).toBe("Paid"));
});

test("once the hold on a card has expired, no payment is said to be taken", async () => {
  const world = new World();
  const order = salesOf(world, "101").orders.find(isPlain)!;
  // Only the status is changed. The seeded placedAt is old enough for the hold to have run out, so
  // there is a warning before the attempt, a refusal after it, and a status that stays as it was.
  order.status = "Need Id Verification";
  const { panel } = await openOrder((one) => one === order, { world });
  await press("Capture & verify", panel);
  await screen.findByText("The hold on the buyer's card has expired, so the payment may fail.");
  await press("Capture & verify", await findDialog());
  await screen.findByText("The hold on the buyer's card has expired, so no payment can be taken");
  expect(order.status).toBe("Need Id Verification");
});

// An unpaid order can be called off by Decline or by the menu's Cancel order, and both must remind
// of the invoice. The first dialog is left by Cancel, so that the order is still pending when the
// second way is tried.
test("whoever calls off an unpaid order is reminded of its invoice", async () => {
  const world = new World();
  const order = salesOf(world, "101").orders.find(isPlain)!;
  Object.assign(order, { status: "Pending", paymentMethod: "Invoice" });
  const { panel, user } = await openOrder((one) => one === order, { world });
  const reminder = /^If it has an invoice, make sure that the invoice is void/;
  await press("Decline", panel);
  await screen.findByText(reminder);
  await press("Cancel", await findDialog());
  await pick({ user }, footerMenu(panel), "Cancel order");
  await screen.findByText(reminder);
  await press("Cancel order", await findDialog());
  await screen.findByText(/has been cancelled/);
});

test("tickets move to a time slot only as far as its stock goes, or by override", async () => {
  const world = new World();
  const order = salesOf(world, "110").orders.findLast(isPlain)!;
  const slot = ticketTypes(world).find(order.tickets[0]!.typeId)!;
  // Looks for another slot of the same group on the same day. The first ten characters of
  // checkInStart are the date, so "2030-05-01 14:00:00" is compared as "2030-05-01", and only the
  // time differs between the two slots.
  const other = ticketTypes(world).all(
    (one) =>
      one.slotGroupId === slot.slotGroupId &&
      one !== slot &&
      one.checkInStart!.slice(0, 10) === slot.checkInStart!.slice(0, 10),
  )[0]!;
  // Leaves room for exactly one more ticket where two are to move. With 7 sold the stock becomes
  // 8, so the move is one ticket short and needs the override.
  other.maxInventory = soldOf(world, other) + 1;
  // The scanned ticket and the second ticket's own holder each call forth a hint in the dialog:
  // one about letting a checked-in ticket in again, one that names Finn's address next to the
  // other.
  scanTicket(world, world.events.find("110")!, { code: order.tickets[0]!.id, staff: "Jonas", zone: "Gate" });
  order.tickets[1]!.holder = { firstName: "Finn", lastName: "Late", email: "finn@post.example" };
  const { user, panel } = await openOrder((one) => one === order, { world, eventId: "110" });

  await press("Change Time Slot", panel);
  const dialog = await findDialog();
  // The time may be written in twelve or twenty-four hours, and the pattern takes either. A slot
  // at 14:00 gives "2:|14:00"; at noon 12 % 12 is 0, so the fallback makes it "12:|12:00".
  await choose(
    "Time",
    new RegExp(`${Number(other.checkInStart!.slice(11, 13)) % 12 || 12}:|${other.checkInStart!.slice(11, 16)}`),
    dialog,
  );
  await screen.findByText("Only 1 ticket of this type is left, and 2 would move.");
  // A button can be disabled by the attribute or by aria-disabled alone, which leaves it
  // focusable. The selector accepts both, so the test doesn't depend on which one the button uses.
  expect(within(dialog).getByRole("button", { name: "Save" }).matches(":disabled, [aria-disabled=true]")).toBe(true);
  await user.click(within(dialog).getByRole("switch", { name: "Override stock" }));
  within(dialog).getByText(/^Resend the tickets afterwards to .+ and finn@post\.example\./);
  within(dialog).getByText(/^To let a checked-in ticket in again/);
  await press("Save", dialog);
  await screen.findByText("Successfully updated");
  expect(order.tickets.map(({ typeId }) => typeId)).toEqual([other.id, other.id]);
});

// The order mixes two adults and a child at one time, an adult at noon and a ticket of type 311.
// Moving the two adults must leave the other three tickets with the types they had.
test("another time for a workshop leaves the children's places and the order's other visits", async () => {
  const world = new World();
  // The child's type is a copy of 301 under another name. It shares the adults' time, so time
  // alone can't tell the two groups apart in the list of tickets to move.
  const child = ticketTypes(world).create({ ...ticketTypes(world).find("301")!, displayName: "Child" });
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  const tickets = ["301", "301", "303", child.id, "311"].map((typeId) => ({ typeId, quantity: 1 }));
  const order = placeOrder(world, world.events.find("104")!, { buyer, tickets });
  const noon = ticketTypes(world).find("303")!;
  // The stock is set after the order was placed, so its own noon ticket is already among those
  // sold. One place is left at noon, and the two adults don't fit.
  noon.maxInventory = soldOf(world, noon) + 1;
  const { panel, user } = await openOrder((one) => one === order, { world, eventId: "104" });

  await press("Change Time Slot", panel);
  await user.click(await screen.findByRole("combobox", { name: "Tickets to move" }));
  // The "(2)" at the end is the number of tickets in the group. findByRole fails on more than one
  // match, so this also shows that the adults at 301 form a single choice.
  const adults = await screen.findByRole("option", { name: /Workshop Place, .*\(2\)$/ });
  expect(screen.queryByRole("option", { name: /^All/ })).toBeNull();
  await user.click(adults);
  await choose("Time", /^12:00/, await findDialog());
  await screen.findByText(/^Only 1 ticket .+ 2 would move\. Raise its stock under Tickets first\.$/);
  // Unlike the time slots in the test above, a workshop offers no switch to go over its stock. The
  // text sends the user to the stock itself, and the way on is another time.
  expect(screen.queryByRole("switch", { name: "Override stock" })).toBeNull();
  await choose("Time", "11:00 (Workshop Place)", await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Successfully updated");
  expect(order.tickets.map(({ typeId }) => typeId)).toEqual(["302", "302", "303", child.id, "311"]);
});

// Three places of one type move in one go while the order is still Pending. The hint about
// resending is absent here, as the order isn't paid.
test("a group that hasn't paid yet moves to another time together", async () => {
  const world = new World();
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  const tickets = [{ typeId: "301", quantity: 3 }];
  const order = placeOrder(world, world.events.find("104")!, { buyer, tickets, status: "Pending" });
  const { panel, sent } = await openOrder((one) => one === order, { world, eventId: "104" });
  await press("Change Time Slot", panel);
  await choose("Time", "11:00", await findDialog());
  await screen.findByText(/^3 tickets of this order will move/);
  expect(screen.queryByText(/^Resend the tickets/)).toBeNull();
  await press("Save", await findDialog());
  await screen.findByText("Successfully updated");
  expect(order.tickets.map(({ typeId }) => typeId)).toEqual(["302", "302", "302"]);
  // None of the requests went to an address with /ticket-type, although all three tickets have the
  // new type. For an unpaid order the move has to take another way.
  expect(sent("/ticket-type")).toEqual([]);
});

// Types 202 and 203 are tickets and 211 is a table. A table may become another table but not a
// seat in a row, so it has to stay out of a change that covers the whole order.
test("tickets of several types move only to one that was chosen, and a table stays one", async () => {
  const world = new World();
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  const tickets = ["202", "203", "211"].map((typeId) => ({ typeId, quantity: 1 }));
  const order = placeOrder(world, world.events.find("101")!, { buyer, tickets });
  const tables = ticketTypes(world).all(({ eventId, kind }) => eventId === "101" && kind === "table");
  const tableNames = tables.map(({ displayName }) => displayName);
  const { panel, user } = await openOrder((one) => one === order, { world });
  await pick(
    { user },
    within(panel).getByRole("button", { name: `More actions: Ticket ${order.tickets[2]!.id}` }),
    "Edit Ticket",
  );
  await user.click(await within(await findDialog()).findByRole("combobox", { name: "Ticket Type" }));
  // The comparison is exact, in content and sequence: the table's own menu offers the event's
  // tables and no ticket type beside them.
  expect(screen.getAllByRole("option").map((option) => option.textContent)).toEqual(tableNames);
  await press("Cancel", await findDialog());

  await press("Change Ticket Type", panel);
  const save = within(await findDialog()).getByRole("button", { name: "Save" });
  // With tickets of two types in the order there is no obvious group to move, so Save stays
  // disabled until one is chosen. The table isn't counted: "All" stands for 2 of the 3.
  expect(save.matches(":disabled, [aria-disabled=true]")).toBe(true);
  await screen.findByText("1 ticket can't be changed and stays as it is.");
  await choose("Tickets to move", "All (2)", await findDialog());
  await choose("Ticket Type", /Balcony/, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Successfully updated");
  // The ticket that already had 203 keeps it, the one with 202 joins it, and the table is still
  // 211.
  expect(order.tickets.map(({ typeId }) => typeId)).toEqual(["203", "203", "211"]);
});

test("whoever moves a part of an order's tickets reads that a holder still has to agree", async () => {
  const world = new World();
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  const tickets = ["202", "202", "204"].map((typeId) => ({ typeId, quantity: 1 }));
  const order = placeOrder(world, world.events.find("101")!, { buyer, tickets });
  const { panel, answerWith } = await openOrder((one) => one === order, { world });
  // Replaces the answer for the first of the two tickets only. One change that waits for its
  // holder is enough for the final message to say so.
  answerWith(`/ticket/${order.tickets[0]!.id}`, { changeStatus: "pending_user_confirmation" });
  await press("Change Ticket Type", panel);
  await choose("Tickets to move", /\(2\)$/, await findDialog());
  await choose("Ticket Type", /Balcony/, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Successfully updated. The ticket holder still has to confirm the change.");
});

// The counterpart to the table that stays behind in a mixed order: where a table is all there is,
// the order's own button moves it, and offers the other tables to choose from.
test("an order of one table moves to another kind of table", async () => {
  const world = new World();
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  const [table, larger] = ticketTypes(world).all(({ eventId, kind }) => eventId === "101" && kind === "table");
  const tickets = [{ typeId: table!.id, quantity: 1 }];
  const order = placeOrder(world, world.events.find("101")!, { buyer, tickets });
  const { panel } = await openOrder((one) => one === order, { world });
  await press("Change Ticket Type", panel);
  await choose("Ticket Type", larger!.displayName, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Successfully updated");
  expect(order.tickets[0]!.typeId).toBe(larger!.id);
});

test("tickets that a colleague is just moving to another type aren't moved again unseen", async () => {
  const { order, panel, world } = await openOrder();
  await press("Change Ticket Type", panel);
  await choose("Ticket Type", /Balcony/, await findDialog());
  // The colleague's change comes after the choice and before Save. The dialog is thus built on the
  // old types, and saving must be refused rather than overwrite 204 with the type chosen here.
  changeTickets(world, order.tickets.slice(0, 1), { typeId: "204" });
  await press("Save", await findDialog());
  await screen.findByText(/^This has changed since you last saw it/);
  expect(order.tickets[0]!.typeId).toBe("204");
  // The refusal also brings the panel up to date by itself: the colleague's type is shown without
  // the page being opened again.
  await within(panel).findByText("Student");
});

test("a ticket gets another holder and a seat, but not one that is taken", async () => {
  const world = new World();
  // The answers are on the record before the page loads, so the dialog can say that they stay with
  // the ticket when its holder changes.
  salesOf(world, "101").orders.findLast(isPlain)!.tickets[0]!.answers = { Diet: "Vegan" };
  const { order, panel, ...opened } = await openOrder(isPlain, { world });
  // Finds the button anew at each call instead of keeping it, as the panel is redrawn between the
  // steps.
  const menuOf = (at: number) =>
    within(panel).getByRole("button", { name: `More actions: Ticket ${order.tickets[at]!.id}` });
  // Set after the page has read the order, so the page can't know that A1 is taken. The refusal
  // has to come when the seat is saved.
  order.tickets[1]!.seatName = "A1";

  await pick(opened, menuOf(0), "Edit Ticket");
  await fill({ "First name": "Wren", "Last name": "Ash", "Email address": "wren@post.example" }, await findDialog());
  screen.getByText(/^These answers stay with the ticket: Diet: Vegan\./);
  screen.getByText(`Let ${order.billing.email} know that this ticket is no longer theirs.`);
  await press("Save", await findDialog());
  await within(panel).findByText("Wren Ash");
  // The new holder is sent their own ticket and not the other one of the same order.
  expect(lastMessageTo(opened.world, "wren@post.example")?.text).toContain(order.tickets[0]!.id);
  expect(lastMessageTo(opened.world, "wren@post.example")?.text).not.toContain(order.tickets[1]!.id);
  // The panel is a dialog too, so one dialog left means that the edit dialog has closed. Pressing
  // Resend tickets before that could reach the wrong one.
  await waitFor(() => expect(screen.getAllByRole("dialog")).toHaveLength(1));
  await press("Resend tickets", panel);
  await press("Resend");
  await screen.findByText("Successfully sent");
  // Once a ticket has another holder, resending to the buyer's address has to leave it out.
  // Otherwise two people would hold the same ticket.
  expect(lastMessageTo(opened.world, order.billing.email)?.text).not.toContain(order.tickets[0]!.id);

  await pick(opened, menuOf(0), "Assign Seat");
  await fill({ Seat: "A1" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Somebody else has this seat");
  await fill({ Seat: "A2" }, await findDialog());
  // The seat is refused and then accepted within the same dialog. In between the second ticket is
  // marked as checked in, which the last part of the test needs.
  order.tickets[1]!.status = "checked in";
  await press("Save", await findDialog());
  await within(panel).findByText("Seat: A2");

  // The order keeps a mistyped address, and whoever gets a ticket that somebody went in with would come in vain.
  await pick(opened, menuOf(1), "Edit Ticket");
  await fill({ "Email address": "right@post.example" }, await findDialog());
  screen.getByText(`Emails about a refund still go to ${order.billing.email}.`);
  expect(screen.queryByText(/may not be told/)).toBeNull();
  // Changing the address alone counts as a correction, and the hint is about where refund emails
  // go. A new first name makes it another person, who couldn't get in with a ticket that is
  // already used.
  await fill({ "First name": "Kit" }, await findDialog());
  screen.getByText("To let a checked-in ticket in again, unscan it under Check-in.");
});

test("a ticket sold at the door without an address has no old one that emails would still go to", async () => {
  const world = new World();
  const sold = salesOf(world, "101").orders.findLast(isPlain)!;
  // The order and its customer each hold an address, and both are emptied. With either left in
  // place there would be an old address for the hints to name.
  sold.billing.email = "";
  customers(world).find(sold.customerId)!.email = "";
  const { panel, ...opened } = await openOrder(isPlain, { world });
  await press("Resend tickets", panel);
  await fill({ Email: "late@post.example" });
  // The pattern fits the hint of the resend dialog as well as the one of the edit dialog further
  // down, so the same check serves for both.
  expect(screen.queryByText(/still go to/)).toBeNull();
  await press("Resend");
  await screen.findByText("Successfully sent");
  const menu = within(panel).getByRole("button", { name: `More actions: Ticket ${sold.tickets[0]!.id}` });
  await pick(opened, menu, "Edit Ticket");
  await fill({ "Email address": "late@post.example" }, await findDialog());
  expect(screen.queryByText(/still go to/)).toBeNull();
});

// The list of seats is read when the dialog opens and can be out of date by the time of saving.
// The seat is refused then, and has to vanish from the list too.
test("a seat that somebody else has taken meanwhile isn't offered any more", async () => {
  const world = new World();
  addSeatedEvents(world);
  const { order, panel, ...opened } = await openOrder(isPlain, { eventId: "121", world });
  const [ticket] = order.tickets;
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` }), "Change Seat");
  const seating = seatingOf(world, world.events.find("121")!);
  const [free] = seating.freeFor(ticket!.typeId);
  await choose("Seat", free!.name);
  // Blocked after it was chosen. Blocked any earlier, the seat might not be offered at all, and
  // the refusal would go untested.
  blockSeats(world, world.events.find("121")!, [free!.id]);
  await press("Save", await findDialog());
  await screen.findByText("Somebody else has this seat");
  await waitFor(() => expect(screen.queryByText(free!.name)).toBeNull());
});

test("a wheelchair place is known by its name where a ticket gets another seat", async () => {
  const world = new World();
  addSeatedEvents(world);
  const { order, panel, ...opened } = await openOrder(isPlain, { eventId: "121", world });
  const [ticket] = order.tickets;
  const menu = within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` });
  await pick(opened, menu, "Change Seat");
  // The addition in brackets belongs to the choice alone: the ticket afterwards shows "Stalls X1"
  // without it, so the label must not be saved as the seat's name.
  await choose("Seat", "Stalls X1 (Wheelchair place)");
  await press("Save", await findDialog());
  await within(panel).findByText("Seat: Stalls X1");
});

test("a standing ticket is given a seat that the map has, and nobody else gets it", async () => {
  const world = new World();
  addSeatedEvents(world);
  const event = world.events.find("121")!;
  // Makes a ticket type of its own for standing, so that a ticket without a seat exists in an
  // event that has a seat map.
  const about = { eventId: "121", kind: "ticket", displayName: "Standing", active: true, faceValue: 900 } as const;
  const standing = ticketTypes(world).create({ ...about, maxInventory: 9, sortOrder: 9 });
  const [ticket] = salesOf(world, "121").orders.findLast(isPlain)!.tickets;
  // The seat is taken away along with the type. The menu then says "Assign Seat", where a ticket
  // that has a seat says "Change Seat".
  Object.assign(ticket!, { typeId: standing.id, seatName: undefined });
  const { panel, ...opened } = await openOrder(isPlain, { eventId: "121", world });
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` }), "Assign Seat");
  const free = seatingOf(world, event).seats.find(
    ({ name }) => seatingOf(world, event).statusOf(name) === "available",
  )!;
  await choose("Seat", free.name);
  await press("Save", await findDialog());
  await within(panel).findByText(`Seat: ${free.name}`);
  // The seating is asked for again after the save. The seat went from available to booked, so the
  // map knows of it and won't give it to the next buyer.
  expect(seatingOf(world, event).statusOf(free.name)).toBe("booked");
});

test("a note and a tag on a ticket leave it with whoever has got it meanwhile, and its other tags", async () => {
  const { order, panel, ...opened } = await openOrder();
  const [ticket] = order.tickets;
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` }), "Edit Ticket");
  const holder = { firstName: "Wren", lastName: "Ash", email: "wren@post.example" };
  // The colleague's holder and tag arrive while the dialog is open with the old ones. Saving must
  // send what was changed here and not the whole form, or the former holder would come back and
  // VIP would be lost.
  Object.assign(ticket!, { holder, tags: ["VIP"] });
  await fill({ Notes: "Front row", Tags: "Press" }, await findDialog());
  // Typing a tag isn't enough: Add turns the text into a tag, and Save then stores it.
  await press("Add", await findDialog());
  await press("Save", await findDialog());
  await within(panel).findByText("Wren Ash");
  // toMatchObject compares arrays whole, so both tags have to be there, in this sequence and with
  // nothing else.
  expect(ticket).toMatchObject({ note: "Front row", holder, tags: ["Press", "VIP"] });
});

// One user changes the first name while a colleague names Wren Ash. Merging field by field, as
// with notes and tags, would make a "Robin Ash" whom nobody meant, so the holder counts as one
// piece and the user is shown the other version.
test("two people who name another holder make no third one", async () => {
  const { order, panel, ...opened } = await openOrder();
  const [ticket] = order.tickets;
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` }), "Edit Ticket");
  await fill({ "First name": "Robin" }, await findDialog());
  const theirs = { firstName: "Wren", lastName: "Ash", email: "wren@post.example" };
  Object.assign(ticket!, { holder: theirs });
  await press("Save", await findDialog());
  await press("Load their version");
  await screen.findByDisplayValue("wren@post.example");
  // Loading the other version only fills the form. The record still holds exactly what the
  // colleague entered.
  expect(ticket!.holder).toEqual(theirs);
});

test("after the event a refund takes a mailed code; a part of the price leaves the tickets valid", async () => {
  const { order, panel, sent, world } = await openOrder(isPlain, { eventId: "107" });
  await press("Refund Code", panel);
  // The dot accepts both spellings, authorisation and authorization.
  await press(/Get authori.ation code/);
  // Code and amount are both wrong. The amount is complained about first, and the code is only
  // reported once the amount has become 2.50.
  await fill({ "Authorisation code": "000000x", "Partial amount": "9999" });
  const dialog = await findDialog();
  await press(/^Refund £/, dialog);
  await screen.findByText(/Enter an amount above 0 and no higher than/);
  await fill({ "Partial amount": "2.50" });
  await screen.findByText(/^The chosen tickets stay valid/);
  await press("Refund £2.50", dialog);
  await screen.findByText("This code is wrong, or has expired");
  // The code is read from the latest message to the owner, who is the user that openOrder signs in
  // unless told otherwise.
  const code = lastMessageTo(world, USERS.owner.email)!.code!;
  // As a Japanese keyboard writes it.
  await fill({ "Authorisation code": code.replace(/\d/g, (digit) => "０１２３４５６７８９"[Number(digit)]!) });
  await press("Refund £2.50", dialog);
  await screen.findByText("£2.50 refunded");
  // The record counts in pence while the request carries a decimal text: £2.50 is stored as 250
  // and sent as "2.50". A part of the price leaves the order Paid.
  expect(order).toMatchObject({ status: "Paid", refunds: [{ amount: 250 }] });
  expect(sent("/refund").at(-1)).toMatchObject({ amount: "2.50" });
});

test("a refund that a code is needed for since the page was read asks for it first", async () => {
  const { panel, world } = await openOrder();
  // The flag is set once the page is open, so the panel still shows the plain Refund button. The
  // need for a code has to come to light when that button is pressed.
  world.events.change("101", { flagFundsRemitted: true });
  await press("Refund", panel);
  await press("Get authorisation code");
  await fill({ "Authorisation code": lastMessageTo(world, USERS.owner.email)!.code! });
  await press(/^Refund £/, await findDialog());
  await screen.findByText(/^£\S+ refunded$/);
});

// Runs twice, with sendsNamedOnly off and on, and expects the same outcome from both.
test.each([false, true])(
  "one ticket is refunded from its own menu, and the others stay valid (named fields only: %s)",
  async (sendsNamedOnly) => {
    const { order, panel, ...opened } = await openOrder(
      (one) => isPlain(one) && !!one.charges.length && one.tickets.every(({ price, discount }) => price > discount),
      { sendsNamedOnly },
    );
    const [kept, refunded] = order.tickets;
    await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${refunded!.id}` }), "Refund");
    const hint = /^Charges such as VAT are for the whole order/;
    await screen.findByText(hint);
    // A sum for the ticket and its share of the charge would leave the ticket valid.
    const dialog = await findDialog();
    // The charge's box is taken to be the last one in the dialog, after the tickets.
    const charge = within(dialog).getAllByRole<HTMLInputElement>("checkbox").at(-1)!;
    // The charge goes back with the whole order, and not all of it with some tickets.
    const others = within(dialog).getAllByRole("checkbox", { checked: false }).slice(0, -1);
    for (const other of others) fireEvent.click(other);
    await waitFor(() => expect(charge.checked).toBe(true));
    for (const other of others) fireEvent.click(other);
    await waitFor(() => expect(charge.checked).toBe(false));
    // Ticked by hand this time, with one ticket chosen and an amount entered. That mixture is
    // refused: the hint then stands there twice, once as information and once as the reason.
    fireEvent.click(charge);
    await fill({ "Partial amount": "1" });
    await press("Refund £1.00", dialog);
    expect(await screen.findAllByText(hint)).toHaveLength(2);
    fireEvent.click(charge);
    await fill({ "Partial amount": "" });
    // With the charge unticked and the amount empty, the sum is the ticket's price less its
    // discount. A price of 2000 with a discount of 500 gives £15.00.
    await press(`Refund ${toMoneyText(refunded!.price - refunded!.discount, "GBP")}`);
    await screen.findByText(/^£\S+ refunded$/);
    expect([kept!.status, refunded!.status, order.status]).toEqual(["valid", "refunded", "Paid"]);
  },
);

test("a refund tells one child's places at two times apart", async () => {
  const world = new World();
  const buyer = { firstName: "Mia", lastName: "Stone", email: "stone@post.example" };
  const tickets = ["311", "312"].map((typeId) => ({ typeId, quantity: 1 }));
  placeOrder(world, world.events.find("104")!, { buyer, tickets });
  // Any order will do, as findLast takes the one that was placed a moment ago.
  const { panel } = await openOrder(() => true, { world, eventId: "104" });
  await press("Refund", panel);
  const places = await screen.findAllByRole("checkbox", { name: /^Screen Printing: .*Mia Stone/ });
  // Both boxes bear the same type and the same name, so the time in the label is what tells them
  // apart. The first time on the hour is cut out of each label and compared in sequence.
  expect(places.map((place) => place.closest("label")?.textContent?.match(/\d\d:00/)?.[0])).toEqual(["11:00", "13:00"]);
});

test("a refund names the booking fee only where there was one, and the card reader that has to pay it back", async () => {
  const world = new World();
  const order = salesOf(world, "101").orders.findLast((one) => isPlain(one) && one.charges.length > 0)!;
  order.paymentMethod = "Card reader";
  // No ticket has a fee any more, while the order's charges remain. The text is matched in full,
  // so a further sentence about the booking fee in the same element would make the test fail.
  for (const ticket of order.tickets) ticket.fee = 0;
  const { panel } = await openOrder((one) => one === order, { world });
  await press("Refund", panel);
  await screen.findByText("We email the buyer about the refund.");
  await screen.findByText(/^If this order was paid at a card reader/);
});

test("cancelling says who has come in and that the buyer's money stays; what the team pays back itself says so", async () => {
  const world = new World();
  const comes = salesOf(world, "101").orders.findLast((one) => isPlain(one) && !one.charges.length)!;
  // The scan comes before the page is opened, so the question about cancelling can count the used
  // ticket from the start.
  scanTicket(world, world.events.find("101")!, { code: comes.tickets[0]!.id, staff: "Jonas", zone: "Gate" });
  const { order, panel, ...opened } = await openOrder((one) => one === comes, { world });
  // What the buyer can get back is the price less the discount of each ticket. The fee is left out
  // here and added further down for what was paid in all.
  const cost = order.tickets.reduce((sum, { price, discount }) => sum + price - discount, 0);
  const money = toMoneyText(cost, order.currency);
  order.paymentMethod = "Invoice";
  await pick({ ...opened }, footerMenu(panel), "Cancel order");
  await screen.findByText(new RegExp(`You keep ${money} until you refund it`));
  screen.getByText("1 of its tickets was used to get in.");
  await press("Cancel order", await findDialog());
  await screen.findByText(/^Order #\d+ has been cancelled/);
  // Waits for the reloads after the cancellation. The tickets have a new status by then, and the
  // dialog must still say that one of them was used.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  screen.getByText("1 of its tickets was used to get in.");
  await press("Refund the buyer", await findDialog());
  // Two tickets at 2000 with a fee of 100 each come to 4200 paid, of which 4000 can be refunded.
  // The dialog names the larger sum, and the button the smaller.
  const paid = cost + order.tickets.reduce((sum, { fee }) => sum + fee, 0);
  await screen.findByText(`The buyer paid ${toMoneyText(paid, order.currency)} in all.`);
  await screen.findByText(/^If the buyer paid straight into your bank account/);
  await press(`Refund ${money}`, await findDialog());
  await screen.findByText(`${money} refunded`);
  expect(order).toMatchObject({ status: "Refunded", refunds: [{ amount: cost }] });
  // The refund is then on show in the panel itself, with its day and who made it, beside the
  // reminder that the team hands back such money on its own.
  await within(panel).findByText(/^Refunded on .+ · By /);
  within(panel).getByText(/^Your own team pays back cash/);
  expect(lastMessageTo(world, order.billing.email)!.subject).toMatch(/^Your refund/);
});

test("an add-on that was never paid for is no money to pay back once its order is cancelled", async () => {
  const { order, panel, answerWith, ...opened } = await openOrder((one) => isPlain(one) && !one.charges.length);
  const money = toMoneyText(returnableOf(order, order.tickets), order.currency);
  const kept = new RegExp(`You keep ${money} until you refund it`);
  // Takes the order as the page has it in its cache, in the form the server sends, so that an
  // answer can be built from it with a single difference.
  const known = queryClient.getQueryData(orderQuery({ eventId: order.eventId, orderId: order.id }).queryKey)!;
  const programme = { id: "programme", name: "Programme", price: "5.00", status: "pending" };
  // This object is kept, because its data is replaced further down to play the cancelled order.
  // The pattern below ends at the order's id and names GET, so cancelling and refunding still
  // reach the real handlers.
  const answer = { data: { ...known, addOns: [programme] } };
  answerWith(new RegExp(`^GET .*/order/${order.id}$`), answer);
  await pick({ ...opened }, footerMenu(panel), "Cancel order");
  // The sum comes from the tickets alone. The pending programme for 5.00 must not raise it,
  // neither before the cancellation nor after it.
  await screen.findByText(kept);
  await press("Cancel order", await findDialog());
  await screen.findByText(/^Order #\d+ has been cancelled/);
  const tickets = known.tickets.map((ticket) => ({ ...ticket, status: "cancelled" }));
  const addOns = [{ ...programme, status: "cancelled" }];
  // After the cancellation the add-on reads "cancelled" like the tickets, and its status no longer
  // tells that it was unpaid. The sum has to stay the same all the same.
  answer.data = { ...known, order: { ...known.order, status: "Cancelled" }, tickets, addOns };
  await queryClient.invalidateQueries();
  await screen.findByText(kept);
  await press("Refund the buyer", await findDialog());
  // The add-on is listed, but at nothing, so choosing it along with the tickets doesn't change
  // what is refunded.
  await screen.findByText("Programme · £0.00");
  await press(`Refund ${money}`);
  await screen.findByText(`${money} refunded`);
});

test("what a colleague has paid back meanwhile isn't promised again, and the list learns of it", async () => {
  const { order, panel, world, sent } = await openOrder((one) => isPlain(one) && !one.charges.length);
  const cost = returnableOf(order, order.tickets);
  await press("Refund", panel);
  const confirm = `Refund ${toMoneyText(cost, order.currency)}`;
  await screen.findByRole("button", { name: confirm });
  // Lets the reloads finish before the colleague acts. One that was still under way could bring
  // the new sum into the dialog, and the button would no longer bear the old one.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));

  // The colleague pays back £10.00. The button still promises the full sum, so pressing it must
  // send nothing and name what is left.
  refundOrder(world, order, { amount: 1000 });
  const left = toMoneyText(cost - 1000, order.currency);
  await press(confirm);
  await screen.findByText(`The order has changed meanwhile: ${left} can still be paid back.`);
  expect(sent("/refund")).toEqual([]);
  // The row lies behind the open dialog and is hidden from assistive technology, hence the hidden
  // option. It has to show the new sum without any refund having been sent from here.
  await within(screen.getByRole("row", { name: new RegExp(order.id), hidden: true })).findByText(left);
  // A cancellation in between takes nothing from what the buyer can get back, so the refund of the
  // rest goes through at the next press.
  cancelOrder(world, order);
  await press(`Refund ${left}`);
  await screen.findByText(`${left} refunded`);
});

test("a colleague's refund stops a second one, also where only the order's total tells of it", async () => {
  const { order, panel, answerWith, sent } = await openOrder();
  await press("Refund", panel);
  await screen.findByRole("button", { name: /^Refund £/ });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  const known = queryClient.getQueryData(orderQuery({ eventId: order.eventId, orderId: order.id }).queryKey)!;
  // The answer differs in its total alone; the list of refunds and the tickets stay as they were.
  // A comparison that looked only at those would miss the colleague's refund.
  answerWith(new RegExp(`^GET .*/order/${order.id}$`), {
    data: { ...known, order: { ...known.order, totalCost: "1" } },
  });
  await press(/^Refund £/);
  await screen.findByText(/^The order has changed meanwhile/);
  expect(sent("/refund")).toEqual([]);
});

test("two colleagues who refund the one guest who can't come leave the other's ticket valid", async () => {
  const { order, panel, world, sent, ...opened } = await openOrder();
  const [mine, theirs] = order.tickets;
  // The colleague's refund falls between the reading of the panel and the opening of the dialog.
  // The user chose on the strength of two valid tickets, so the first press has to stop and say
  // that the other is gone.
  refundOrder(world, order, { parts: [theirs!] });
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${mine!.id}` }), "Refund");
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  await press(/^Refund £/);
  await screen.findByText(/^The order has changed meanwhile/);
  // Nothing was sent and the user's own ticket is still valid: the decision to refund the last one
  // as well is left to a second press.
  expect([sent("/refund"), mine!.status]).toEqual([[], "valid"]);
  // Neither can come after all.
  await press(/^Refund £/);
  await screen.findByText(/^£\S+ refunded$/);
});

test("whoever refunds a ticket that a colleague has just refunded reads what the rest of the order is worth", async () => {
  const { order, panel, world, sent, ...opened } = await openOrder((one) => isPlain(one) && !one.charges.length);
  const [mine, ...others] = order.tickets;
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${mine!.id}` }), "Refund");
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  refundOrder(world, order, { parts: [mine!] });
  await press(/^Refund £/);
  // With the chosen ticket already paid back, what counts is the value of the others. The message
  // names that sum rather than the one the dialog was opened with.
  const left = toMoneyText(returnableOf(order, others), order.currency);
  await screen.findByText(`The order has changed meanwhile: ${left} can still be paid back.`);
  // The dialog was opened for one ticket, so the rest has to be chosen by hand before it can be
  // refunded.
  for (const box of within(await findDialog()).getAllByRole("checkbox")) box.click();
  await press(`Refund ${left}`);
  await screen.findByText(`${left} refunded`);
  // Exactly one request went out, and it names the other ticket alone. The one the colleague
  // refunded isn't sent again.
  expect(sent("/refund")).toMatchObject([{ itemIds: others.map(({ id }) => id) }]);
});

test("whoever names another holder reads that the one before has just come in", async () => {
  const { order, panel, world, ...opened } = await openOrder();
  const { id } = order.tickets[0]!;
  // Scanned after the panel was read, and the panel isn't reloaded by the test. The dialog has to
  // find out for itself that the ticket was used.
  scanTicket(world, world.events.find(order.eventId)!, { code: id, staff: "Jonas Weber", zone: "Main entrance" });
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${id}` }), "Edit Ticket");
  await fill({ "First name": "Uwe" }, await findDialog());
  await screen.findByText(/^To let a checked-in ticket in again/);
});

test("whoever refunds a ticket that has just let its holder in looks again, and reads which one did", async () => {
  const { order, panel, world, sent } = await openOrder();
  await press("Refund", panel);
  await screen.findByRole("button", { name: /^Refund £/ });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  const read = { code: order.tickets[0]!.id, staff: "Jonas Weber", zone: "Main entrance" };
  // No money has moved here, only a ticket was used, and that too is reason to stop the refund
  // once. The dialog then marks the one ticket that is checked in.
  scanTicket(world, world.events.find(order.eventId)!, read);
  await press(/^Refund £/);
  await screen.findByText(/^The order has changed meanwhile/);
  expect(sent("/refund")).toEqual([]);
  expect(within(await findDialog()).getAllByRole("checkbox", { name: /Checked in/ })).toHaveLength(1);
  // The same button works now, since the user has seen the new state: the stop is a warning and
  // doesn't forbid the refund.
  await press(/^Refund £/);
  await screen.findByText(/^£\S+ refunded$/);
});

test("a refused change shows what a colleague has made of the order", async () => {
  const { order, user, panel, world } = await openOrder();
  await pick({ user }, footerMenu(panel), "Cancel order");
  // Makes sure that the dialog is open before the colleague acts, so that it rests on the order as
  // it was.
  await findDialog();
  refundOrder(world, order);
  await press("Cancel order", await findDialog());
  await screen.findByText(/^This has changed since you last saw it/);
  // getAllByText throws while nothing is found, which makes waitFor try again until the panel
  // shows the refund.
  await waitFor(() => expect(within(panel).getAllByText("Refunded")).not.toHaveLength(0));
});

test("an order isn't cancelled over a ticket that a colleague has just handed to somebody else", async () => {
  const { order, user, panel, world, sent } = await openOrder();
  await pick({ user }, footerMenu(panel), "Cancel order");
  await findDialog();
  const [ticket] = order.tickets;
  // Keeps the holder's other fields and changes the first name alone. Status and prices are
  // untouched, so the check before cancelling has to look at holders as well.
  changeTickets(world, [ticket!], { holder: { ...ticket!.holder, firstName: "Mira" } });
  await press("Cancel order", await findDialog());
  await screen.findByText(/^This has changed since you last saw it/);
  // The change is noticed before a request to cancel goes out. The second attempt, made with Mira
  // in view, succeeds.
  expect(sent("/cancel")).toEqual([]);
  await within(panel).findByText(/^Mira /);
  await pick({ user }, footerMenu(panel), "Cancel order");
  await press("Cancel order", await findDialog());
  await screen.findByText(/has been cancelled/);
});

test("two colleagues don't both give a guest the same free add-on unseen", async () => {
  const { order, panel, world, ...opened } = await openOrder();
  const [ticket] = order.tickets;
  await pick(opened, within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` }), "Issue Add-on");
  await opened.user.click((await screen.findAllByRole("button", { name: /^One more/ }))[0]!);
  const typeId = addOns(world).all(({ eventId, active }) => eventId === "101" && !!active)[0]!.id;
  // The colleague's add-on goes to the same ticket at a price of 0, while the user has one chosen
  // in the open dialog but not yet issued.
  addToOrder(world, order, { addOns: [{ typeId, quantity: 1, price: 0, ticketId: ticket!.id }] });
  await press("Issue Add-on", await findDialog());
  await screen.findByText(/^This has changed since you last saw it/);
  // One add-on means that the colleague's is there and the user's was held back. Pressing again
  // issues it knowingly, and only then are there two.
  expect(order.addOns).toHaveLength(1);
  await press("Issue Add-on", await findDialog());
  await waitFor(() => expect(order.addOns).toHaveLength(2));
});

test("over lost answers and a dead line money goes back once, and the outcome names what went back", async () => {
  const { order, panel, failNext, world } = await openOrder((one) => isPlain(one) && !one.charges.length);
  const cost = returnableOf(order, order.tickets);
  await press("Refund", panel);
  await fill({ "Partial amount": "2.50" });
  // Status 0 plays a lost answer, and isCarriedOut has the refund made nonetheless. The page can't
  // tell this from a request that never arrived.
  failNext("/refund", { status: 0, isCarriedOut: true });
  await press("Refund £2.50");
  await screen.findByText(/^We got no answer/);
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  // Now the order can't be read either. Without knowing whether the refund was made, the next
  // press must end in the same message.
  failNext(`GET /api/event/101/order/${order.id}`, { status: 0, times: 2 });
  await press("Refund £2.50");
  // The old message has to disappear first. Otherwise the search after it would be satisfied at
  // once by the one still standing from the first attempt.
  await waitFor(() => expect(screen.queryByText(/^We got no answer/)).toBeNull());
  await screen.findByText(/^We got no answer/);
  await press("Refund £2.50");
  await screen.findByText("£2.50 refunded");
  // Three presses, one refund: the later ones found the first carried out and reported it as the
  // outcome.
  expect(order.refunds).toHaveLength(1);

  await press("Refund", panel);
  const left = toMoneyText(cost - 250, order.currency);
  failNext("/refund", { status: 0, isCarriedOut: true });
  await press(`Refund ${left}`);
  await screen.findByText(/^We got no answer/);
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  // The amount is left open, because the reload may have changed the sum on the button. The
  // outcome must still name what was paid back, not what is left.
  await press(/^Refund £/);
  await screen.findByText(`${left} refunded`);
  // One message to the buyer for each of the two refunds, and none for the repeated presses.
  expect(messagesOf(world).all(({ subject }) => subject.startsWith("Your refund"))).toHaveLength(2);
});

test("a refund without an outcome goes out again under its key, also once its dialog was closed", async () => {
  const { order, panel, failNext, world } = await openOrder((one) => isPlain(one) && !one.charges.length);
  // The spy lets the calls through and merely records them, so that the headers can be read at the
  // end.
  const send = vi.spyOn(globalThis, "fetch");
  async function refund() {
    await press("Refund", panel);
    await fill({ "Partial amount": "2.50" });
    await waitFor(() => expect(queryClient.isFetching()).toBe(0));
    await press("Refund £2.50");
  }
  failNext("/refund", { status: 504 });
  await refund();
  await screen.findByText(/^We got no answer/);
  await press("Cancel");
  // Closing the dialog while the outcome is unknown brings up a question, and Leave answers it.
  // What is known of the attempt has to outlast the dialog.
  await press("Leave");
  // The server gets to it late, and the order's panel, like one in another tab, doesn't show it yet.
  refundOrder(world, order, { amount: 250 });
  await refund();
  await screen.findByText("£2.50 refunded");
  const refunds = send.mock.calls.filter(([address]) => String(address).endsWith("/refund"));
  const [first, again] = refunds.map(([, request]) => new Headers(request?.headers).get("Idempotency-Key"));
  // Two requests with one key, so the server can recognise the second as a repetition. The check
  // on the first key matters: two missing keys would be equal as well.
  expect([refunds.length, !!first, again]).toEqual([2, true, first]);
  send.mockRestore();
});

// Looks for an order with a guestCount, which has a deposit paid and a balance open. The balance
// was never received, so it must not be part of the refund.
test("a table is paid but for its balance, and only the deposit is refunded", async () => {
  const { order, panel } = await openOrder(({ guestCount }) => !!guestCount);
  within(panel).getByText(`Pending to Pay: ${toMoneyText(owedOf(order), "GBP")}`);
  // The amount is read from beside its label, and the same text is then expected on the button, in
  // the message and in the record.
  const deposit = within(panel).getByText("Current deposit").nextElementSibling!.textContent;
  await press("Refund", panel);
  await press(`Refund ${deposit}`);
  await screen.findByText(`${deposit} refunded`);
  expect([order.status, toMoneyText(order.refunds[0]!.amount, "GBP")]).toEqual(["Refunded", deposit]);
});

test("tickets aren't resent to an address that a colleague has corrected since the dialog was opened", async () => {
  const { order, panel, world } = await openOrder(isPlain);
  await press("Resend tickets", panel);
  const field = await screen.findByDisplayValue(order.billing.email);
  const resend = screen.getByRole("button", { name: "Resend" });
  // The button is disabled while the dialog loads. Waiting until it is enabled makes sure that the
  // correction below comes after the dialog's own reading.
  await waitFor(() => expect(resend.matches(":disabled, [aria-disabled=true]")).toBe(false));
  // The colleague corrects the address of each ticket's holder. The first press sends nothing and
  // puts the new address into the field, so that the user sees it before the mail goes out.
  for (const ticket of order.tickets) ticket.holder = { ...ticket.holder, email: "corrected@post.example" };
  await press("Resend");
  await waitFor(() => expect(field).toHaveProperty("value", "corrected@post.example"));
  expect(lastMessageTo(world, order.billing.email)).toBeUndefined();
  await press("Resend");
  await screen.findByText("Successfully sent");
  expect(lastMessageTo(world, "corrected@post.example")?.subject).toMatch(/^Your tickets/);
});

test("partial support resends tickets, and is offered nothing that moves money or stock", async () => {
  const { order, panel, user, world } = await openOrder(isPlain, { as: USERS.limitedSupport });
  expect(panel.textContent).not.toMatch(/Refund|Cancel|Change Ticket Type|Customer details/);
  await press("Resend tickets", panel);
  await fill({ Email: "nobody" });
  // The left arrow belongs to the text field here and must not turn the panel to another order.
  // Enter then submits, and the address without an @ is refused.
  await user.keyboard("{ArrowLeft}{Enter}");
  await screen.findByText("Enter a valid email address");
  await fill({ Email: "friend@post.example" });
  screen.getByText(new RegExp(`^Later emails still go to ${order.billing.email}\\. `));
  await press("Resend", await findDialog());
  await screen.findByText("Successfully sent");
  expect(lastMessageTo(world, "friend@post.example")?.subject).toMatch(/^Your tickets/);

  // The event opens at a page that is theirs.
  await press(world.events.find("101")!.displayName, panel);
  // For this user the link leads to the event's orders.
  await waitFor(() => expect(location.pathname).toBe("/event/101/orders"));
});

test("a resold order leads to its buyer's, and resale can be blocked there", async () => {
  const { order, panel, ...opened } = await openOrder(({ status }) => status === "Sold");
  await press("View order", panel);
  // The sold order points to the buyer's by resoldToOrderId, and the panel goes on to that one.
  // Blocking resale must then address the buyer's order and not the one the test began with.
  const bought = await screen.findByRole("dialog", { name: `Order #${order.resoldToOrderId}` });
  await within(bought).findByText("Bought from");
  await pick(opened, footerMenu(bought), "Block Resale");
  await screen.findByText("Resale blocked");
  expect(opened.sent(`order/${order.resoldToOrderId}/resale`)).toEqual([{ disabled: true }]);
});

test("tickets that are up for resale let their holder in again once it is blocked", async () => {
  const { order, panel, user } = await openOrder(({ status }) => status === "For sale");
  // Resending and editing both show this warning, as a buyer may turn up for a ticket that its
  // holder has just been sent.
  const mayBeSold = /^While a ticket is for sale, somebody else may buy it/;
  await press("Resend tickets", panel);
  await screen.findByText(mayBeSold);
  await press("Cancel", await findDialog());
  const [ticket] = order.tickets;
  await pick(
    { user },
    within(panel).getByRole("button", { name: `More actions: Ticket ${ticket!.id}` }),
    "Edit Ticket",
  );
  await screen.findByText(mayBeSold);
  await press("Cancel", await findDialog());
  await press("Block Resale", panel);
  await screen.findByText("Resale blocked");
  // The Set folds the tickets' statuses into distinct ones, so the single "valid" stands for all
  // of them. Blocking also takes the order from "For sale" back to Paid.
  expect([order.status, ...new Set(order.tickets.map(({ status }) => status))]).toEqual(["Paid", "valid"]);
});

test("where the server sends only the texts of an order's notes, they are read", async () => {
  const { order, panel, answerWith } = await openOrder();
  await within(panel).findByText(/^No notes yet/);
  // Takes the notes out of the known order, so that the answer holds nothing but their texts in
  // searchOrderNotes.
  const { notes: _, ...known } = queryClient.getQueryData(
    orderQuery({ eventId: order.eventId, orderId: order.id }).queryKey,
  )!;
  const answer = { ...known, order: { ...known.order, searchOrderNotes: ["Called about access"] } };
  answerWith(new RegExp(`^GET .*/order/${order.id}$`), { data: answer });
  await queryClient.invalidateQueries();
  const note = await within(panel).findByText("Called about access");
  // A note that is only a text can be read but has no buttons of its own, while adding a new one
  // is still possible.
  expect(within(note.closest("li")!).queryByRole("button")).toBeNull();
  within(panel).getByRole("button", { name: "Add Note" });
});

test("an order names no date of an event whose new one isn't known", async () => {
  const world = new World();
  // Set before the page opens, so the panel has to show "Postponed" from the first reading.
  world.events.change("101", { flagPostponed: true });
  const { panel } = await openOrder(isPlain, { world });
  expect(within(panel).queryByText("Postponed")).not.toBeNull();
});
