/*
 * Runs the organisation's page against a local API whose records live in a `World`, and checks
 * both what the screen says and what is stored. Passing the same world to a second `openScreen`
 * lets another team act on the same records. Some tests change a record directly while a dialog is
 * open, which stands for somebody else's change that the page hasn't read yet. Others make a
 * request fail, to see that nothing is sent twice.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { hireQuotes, hireReplies } from "../../../../local-api/artists/hire/goods.ts";
import { hireLines } from "../../../../local-api/artists/hire/records.ts";
import { organisations } from "../../../../local-api/people/organisations.ts";
import { bookDelivery, deliveryBookings, deliveryWindows } from "../../../../local-api/site/arrivals/deliveries.ts";
import { equipmentOrders } from "../../../../local-api/site/kit.ts";
import { World } from "../../../../local-api/world.ts";

const VISITOR = { as: "visitor" } as const;
const SUPPLIER = "/organisation/demo-supplier";
/**
 * Matches the read of the page by its link, and not the writes, which start with another method.
 */
const READ = /^GET .*links\/organisation/;

const pick = async (name: string) => (await screen.findByRole("menuitem", { name })).click();

// Follows one booking through three screens: the supplier books, the event team approves, and the
// supplier moves it, which puts its status back to "requested".
test("a team books a delivery, which the event team approves, and its move waits for a yes again", async () => {
  const world = new World();
  // Of whose vehicles the event's rules ask somebody.
  organisations(world).change("4", { kind: "contractor" });
  const { failNext } = await openScreen(SUPPLIER, { ...VISITOR, world });
  const booked = () => deliveryBookings(world).all(({ organisation_id }) => organisation_id === 4);
  await press("Book a delivery");
  await choose("Arrives", /Gate A.*08:00.*10:00/, await findDialog());
  await fill({ "What it brings": "The PA" }, await findDialog());
  // The booking is carried out although its answer is a failure. The code must still appear, and
  // the list with exactly one entry below shows that it wasn't booked a second time.
  failNext(`POST /api/links${SUPPLIER}/deliveries`, { status: 0, isCarriedOut: true });
  await press("Book", await findDialog());
  await screen.findByText(/^Your code is D-/);
  expect(booked()).toMatchObject([{ status: "requested", contents: "The PA" }]);

  // The event team's page and the menu both find the booking by this code.
  const { reference_code: code } = booked()[0]!;
  await openScreen("/event/101/management/arrivals?view=bookings", { world });
  await press("Approve", (await screen.findByText(code)).closest("article")!);
  await waitFor(() => expect(booked()).toMatchObject([{ status: "approved" }]));

  await openScreen(SUPPLIER, { ...VISITOR, world });
  await press(`More actions: ${code}`);
  await pick("Move to another time");
  await choose("New time", /Gate B.*10:00/, await findDialog());
  await press("Move", await findDialog());
  await screen.findByText("Your delivery is moved.");
  expect(booked()).toMatchObject([{ status: "requested", window_id: 5 }]);
});

test("nobody books a time that is another one since they opened the page", async () => {
  const { world } = await openScreen(SUPPLIER, VISITOR);
  const booked = () => deliveryBookings(world).all(({ organisation_id }) => organisation_id === 4);
  await press("Book a delivery");
  await choose("Arrives", /Gate B.*10:00–12:00/, await findDialog());
  // Changes the window in the store while the dialog still shows 10:00–12:00, so the choice rests
  // on hours that no longer hold.
  Object.assign(deliveryWindows(world).find("5")!, { start_time: "16:00", end_time: "18:00" });
  await press("Book", await findDialog());
  await within(await findDialog()).findByText(/^Someone else changed this first/);
  await within(await findDialog()).findByText(/16:00–18:00/);
  // The first press must not have booked anything. The dialog shows the new hours by now, so the
  // second press is a choice made with them in view and goes through.
  expect(booked()).toEqual([]);
  await press("Book", await findDialog());
  await waitFor(() => expect(booked()).toMatchObject([{ window_id: 5 }]));
});

test("a delivery's new carrier leaves the number plate that the event team has just entered", async () => {
  const world = new World();
  const booking = bookDelivery(world, "101", "Ida", { organisation_id: 4, window_id: 5, vehicle_plate: "OLD 1" });
  await openScreen(SUPPLIER, { ...VISITOR, world });
  await press(`More actions: ${booking.reference_code}`);
  await pick("Edit delivery");
  const dialog = await findDialog();
  await fill({ Carrier: "Quayside Haulage" }, dialog);
  // An edit by the event team while the dialog is open. The higher version makes the one that the
  // page still holds out of date, which is what brings up the choice to keep one's changes.
  Object.assign(booking, { vehicle_plate: "NEW 2", version: booking.version + 1 });
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  // Both edits survive: the carrier from the dialog, and the plate that it never touched. Sending
  // the whole form would have put "OLD 1" back.
  await waitFor(() => expect(booking).toMatchObject({ carrier: "Quayside Haulage", vehicle_plate: "NEW 2" }));
});

test("a changed order shows first that the one before arrived, and the next team hears how much is left", async () => {
  const { world, sent, failNext, hold } = await openScreen(SUPPLIER, VISITOR);
  const order = `POST /api/links${SUPPLIER}/kit-orders`;
  const ordered = () => equipmentOrders(world).all(({ organisation_id }) => organisation_id === 4);
  await press("Order kit");
  await press("Send order", await findDialog());
  await screen.findByText("Choose at least one item.");

  const tables = "Trestle table · £8.00";
  // A place of blanks only has to arrive as none, which the null further down checks.
  await fill({ [tables]: "20", "Where to bring it": "  " }, await findDialog());
  failNext(order, { status: 0, isCarriedOut: true });
  // Keeps the answer back until `loseAnswer` is called, so that the failing read can be set up
  // while the order is still under way.
  const loseAnswer = hold(order);
  await press("Send order", await findDialog());
  await waitFor(() => expect(sent(order)).toHaveLength(1));
  // With the next read failing too, the page can't find out whether the order arrived, and has to
  // say that it may have been saved.
  failNext(READ, { status: 0 });
  loseAnswer();
  await screen.findByText(/may have been saved/);
  // A changed order after an unclear one: the page must report the first, with its 20 tables, and
  // not send 21 as a second order.
  await fill({ [tables]: "21" }, await findDialog());
  await press("Send order", await findDialog());
  const [first] = ordered();
  await screen.findByText(new RegExp(`order is there already.*${first!.number}`));
  expect(ordered()).toMatchObject([{ lines: [{ quantity: 20 }], delivery_location: null }]);
  // Set by hand so that 3 tables are left once this order is approved. The 4 that the next team
  // asks for are then one too many.
  first!.lines[0]!.quantity = 21;

  await openScreen(`/event/101/management/kit?view=orders&order=${first!.id}`, { world });
  await press("Approve");
  await press("Approve", await findDialog());
  await waitFor(() => expect(first).toMatchObject({ status: "approved" }));
  // The next team had its page open since before.
  first!.status = "requested";
  await openScreen("/organisation/demo", { ...VISITOR, world });
  await press("Order kit");
  await fill({ [tables]: "4" }, await findDialog());
  // Approved again only after the other team's page has loaded, so that page still counts these
  // tables as available until its order is refused.
  first!.status = "approved";
  await press("Send order", await findDialog());
  await within(await screen.findByRole("alert")).findByText("Only 3 are left.");
  await screen.findByText("3 are available");
});

test("a kit order shows how it stands, and can be cancelled, by its status alone", async () => {
  // Each order's number repeats its status, so the rows can be told apart. Fields such as `lines`
  // and `version` are left out, and the page has to show the orders without them.
  const orders = ["declined", "requested", "approved"].map((status, place) => ({
    id: place + 1,
    number: status,
    status,
    // The one that was approved was for an earlier night.
    needed_from: status === "approved" ? "2020-05-01" : null,
  }));
  const sections = [{ key: "kit_orders", data: { items: [], orders } }];
  await openScreen("/organisation/demo", {
    as: "visitor",
    before: ({ answerWith }) => answerWith("/links/organisation", { data: { sections } }),
  });
  await screen.findByText("Declined");
  // `getAllByRole` with a length of 1: of the three orders just one may offer to be cancelled.
  expect(screen.getAllByRole("button", { name: /^Cancel order/ })).toHaveLength(1);
});

test("a supplier confirms what it brings, offers something else, and sends its quote", async () => {
  const { world } = await openScreen(SUPPLIER, VISITOR);
  await press("Confirm: PA for two days");
  await screen.findByText("You bring 2");
  expect(hireLines(world).find("1")).toMatchObject({ status: "confirmed", promised: 2 });
  await press("Offer something else: PA for two days");
  await fill({ "How many you can bring": "1" }, await findDialog());
  await press("Send offer", await findDialog());
  await screen.findByText("Waiting for an answer: 1 × PA for two days");

  // The haze machine starts with an offer that is still waiting, as the button to take it back is
  // shown for a pending one only.
  await press("Take back: Haze machine");
  await press("Offer something else: Haze machine");
  const dialog = await findDialog();
  // The price is typed in pounds and comes back as £30.00 each.
  await fill({ "How many you can bring": "2", "Price for one, for the whole hire": "30" }, dialog);
  await press("Send offer", dialog);
  await screen.findByText("Waiting for an answer: 2 × Haze machine, £30.00 each");
  // Taking an offer back keeps its record: the first is the one withdrawn, the other two are the
  // new offers for the PA and the haze machine.
  expect(
    hireReplies(world)
      .all()
      .map(({ status }) => status),
  ).toEqual(["withdrawn", "pending", "pending"]);

  // No list is chosen here, so the file goes to the supplier's first one, "production".
  await chooseFile("quote.txt", "Haze machine: £30");
  await screen.findByText("Your quote: quote.txt");
  expect(hireQuotes(world).all()).toMatchObject([{ supplier_id: 1, list: "production", filename: "quote.txt" }]);
});
