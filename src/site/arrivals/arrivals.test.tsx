/*
 * Runs the arrivals page and the delivery endpoints against a local `World` whose records the
 * tests can read and change directly. Most tests prepare or alter a record, press through the
 * screen as a manager would, and then check both the texts shown and the record itself. They hold
 * on to record objects across requests, so they count on the server changing these in place. Codes
 * such as D-4107 and the window ids come from what a new `World` starts with.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { bookDelivery, deliveryBookings, deliveryWindows } from "../../../local-api/site/arrivals/deliveries.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const ARRIVALS = "/event/101/management/arrivals";

/**
 * Looks the card up afresh at each call, so that a press doesn't land on an element that a refresh
 * has replaced. The code must be on the screen just once, since `findByText` rejects several
 * matches.
 */
const card = async (code: string) => (await screen.findByText(code)).closest("article")!;

test("a late lorry is let in with a reason and, after a lost answer, only once; the toast takes it back", async () => {
  const world = new World();
  // Moves the window to the first five minutes of its day, which is what the "Late" on the card
  // below depends on.
  Object.assign(deliveryWindows(world).find("1")!, { start_time: "00:00", end_time: "00:05" });
  const { failNext, user } = await openScreen(ARRIVALS, { world });
  const [lorry] = deliveryBookings(world).all(({ reference_code }) => reference_code === "D-4107");
  within(await card("D-4107")).getByText("Late");
  await press("Check in", await card("D-4107"));
  const dialog = await findDialog();
  within(dialog).getByText("This delivery is later than it was booked for.");
  await fill({ "Why are you letting them in?": "Stuck on the M32" }, dialog);
  // Status 0 with `isCarriedOut` plays a lost answer: the server has checked the lorry in, but the
  // screen hears only a failure. The dialog must stay open with its alert, so that the same button
  // can be pressed again.
  failNext("bookings/1/arrive", { status: 0, isCarriedOut: true });
  await press("Check in anyway", dialog);
  await within(dialog).findByRole("alert");
  await press("Check in anyway", dialog);
  await screen.findByText("D-4107 is checked in");
  // Two presses must leave one "arrived" entry. If the repeat were taken for a new check-in, the
  // history would have a third row.
  expect(lorry!.history.map(({ kind, note }) => [kind, note])).toEqual([
    ["requested", null],
    ["arrived", "Stuck on the M32"],
  ]);
  await user.click(screen.getByRole("button", { name: "Undo" }));
  await waitFor(() => expect(lorry).toMatchObject({ status: "approved", arrived_at: null }));
});

test("a lorry that was checked in by mistake is found by its driver's number, and put back later", async () => {
  const world = new World();
  const [lorry] = deliveryBookings(world).all(({ reference_code }) => reference_code === "D-4107");
  // The number is stored with its country code and searched for in its national form below. "07700
  // 900123" is no part of "+44 7700 900123", so comparing the plain strings would find nothing.
  Object.assign(lorry!, { status: "arrived", arrived_at: "2027-01-01 10:00:00", driver_phone: "+44 7700 900123" });
  const { user } = await openScreen(`${ARRIVALS}?view=bookings`, { world });
  await user.type(await screen.findByRole("searchbox"), "07700 900123");
  await waitFor(() => expect(screen.getAllByRole("article")).toHaveLength(1));
  await press(/More actions/, await card("D-4107"));
  (await screen.findByRole("menuitem", { name: "Undo" })).click();
  await waitFor(() => expect(lorry).toMatchObject({ status: "approved", arrived_at: null }));
});

test("a delivery that was let in before anybody agreed waits for them again once that is undone", async () => {
  const { world, post } = signIn();
  // Booked in the name of an outside organisation, so it begins as a request that needs an answer.
  // The override reason below is what lets it arrive before that.
  const booked = bookDelivery(world, "101", "Duncan Rhee", { organisation_id: 2, window_id: 4 });
  const act = (action: string, sent = {}) => post(`event/101/deliveries/bookings/${booked.id}/${action}`, sent);
  await act("arrive", { override_reason: "The road must be clear" });
  await act("depart");
  // Each undo takes back one step. The first turns departed into arrived; the second goes from
  // arrived to requested, not to approved, and the approval has to be pending again.
  await act("undo");
  expect(booked.status).toBe("arrived");
  const { data } = await act("undo");
  expect(data).toMatchObject({ status: "requested", arrived_at: null, approval: { status: "pending" } });
});

test.each(["outside_window", "conflict"])(
  "a refusal called %s also asks for a reason, in the server's words, but not a colleague's change",
  async (code) => {
    const { failNext } = await openScreen(ARRIVALS);
    const lorry = await card("D-4107");
    // Both refusals in this test have status 409, so only the code tells them apart. This one ends
    // in a message about somebody else's change, and the check-in is simply pressed again.
    failNext("bookings/1/arrive", { status: 409, code: "version_conflict" });
    await press("Check in", lorry);
    await screen.findByText(/^Someone else changed this first/);
    // Neither code in the table above is among `GATE_REFUSALS`, so the dialog is expected to
    // repeat the server's message word for word.
    failNext("bookings/1/arrive", { status: 409, code, message: "Gate A closed at 10:00" });
    await press("Check in", lorry);
    const dialog = await findDialog();
    within(dialog).getByText("Gate A closed at 10:00");
    await fill({ "Why are you letting them in?": "Stuck on the M32" }, dialog);
    await press("Check in anyway", dialog);
    await screen.findByText("D-4107 is checked in");
  },
);

test("what an outside team books waits for a yes, and is moved and cancelled with word to the team", async () => {
  const world = new World();
  const booked = bookDelivery(world, "101", "Duncan Rhee", { organisation_id: 2, window_id: 4, contents: "Fencing" });
  await openScreen(`${ARRIVALS}?view=bookings`, { world });
  const { reference_code: code } = booked;
  await press("Approve", await card(code));
  await waitFor(async () => within(await card(code)).getByText("Booked"));

  // Opens the card's menu, picks an entry and hands back the dialog that follows. The card is
  // looked up again here because its contents change between the two uses.
  const choice = async (name: string) => {
    await press(/More actions/, await card(code));
    (await screen.findByRole("menuitem", { name })).click();
    return findDialog();
  };
  const move = await choice("Move to another time");
  await choose("New time", /Gate B.*10:00/, move);
  await press("Move to another time", move);
  await screen.findByText(`${code} is moved`);
  const cancel = await choice("Cancel delivery");
  await fill({ Reason: "The site is closed" }, cancel);
  await press("Cancel delivery", cancel);
  await within(await card(code)).findByText("Reason: The site is closed");
  // The cancelled delivery keeps the window it was moved to, so both steps can be read from the
  // one record.
  expect(booked).toMatchObject({ window_id: 5, status: "cancelled" });
});

test("a trader's page follows its delivery when the team moves it, changes its time and cancels it", async () => {
  const { world, get, post, patch } = signIn();
  const [delivery] = deliveryBookings(world).all(({ sales_vendor_id }) => sales_vendor_id === 1);
  // Reads the version when it is called, not once at the start, so that a later action takes
  // account of what the earlier ones did to the delivery.
  const act = (action: string, sent: object) =>
    post(`event/101/deliveries/bookings/${delivery!.id}/${action}`, { ...sent, expected_version: delivery!.version });
  // Reads the trader's page and finds the slot it points to. Characters 11 to 15 of "2027-06-12
  // 08:00:00" give "08:00". An id that matches no slot would throw here, so the page must still
  // name one after the delivery is cancelled.
  const page = async () => {
    const { load_in_slots: slots, load_in_slot_id, vehicles } = (await get("links/trader/demo")).data;
    const { label, starts_at } = slots.find(({ id }: { id: number }) => id === load_in_slot_id);
    return { label, starts_at: starts_at.slice(11, 16), vehicles: vehicles.length };
  };
  await act("move", { window_id: 4 });
  expect(await page()).toEqual({ label: "Gate A", starts_at: "08:00", vehicles: 1 });
  await act("move", { window_id: 5 });
  // Expects the window to be at version 1 still, although a delivery has just been moved into it.
  await patch("event/101/deliveries/windows/5", { start_time: "10:30", expected_version: 1 });
  expect(await page()).toEqual({ label: "Gate B", starts_at: "10:30", vehicles: 1 });
  await act("cancel", {});
  expect(await page()).toMatchObject({ vehicles: 0 });
});

test("whoever is second hears what became of a delivery or of an arrival time", async () => {
  const { world } = await openScreen(`${ARRIVALS}?view=bookings`);
  const [booking] = deliveryBookings(world).all(({ reference_code }) => reference_code === "D-4114");
  await press(/More actions/, await card("D-4114"));
  (await screen.findByRole("menuitem", { name: "Cancel delivery" })).click();
  const cancel = await findDialog();
  await fill({ Reason: "Not needed" }, cancel);
  // Changes the record while the dialog is open, as a colleague would. Raising the version makes
  // the one the screen is about to send out of date.
  Object.assign(booking!, { status: "cancelled", version: booking!.version + 1 });
  await press("Cancel delivery", cancel);
  await within(cancel).findByText("Status: Cancelled");
  expect(within(cancel).getByRole<HTMLButtonElement>("button", { name: "Cancel delivery" }).disabled).toBe(true);
  // A reason has been typed, so closing the dialog brings up a second one that asks whether to
  // leave.
  await press("Keep it", cancel);
  await press("Leave", await findDialog());

  (await screen.findByRole("tab", { name: "Arrival times" })).click();
  const { start_time, end_time } = deliveryWindows(world).find("3")!;
  // Built with an en dash, as the table writes a range. The same text first finds the row and
  // later proves that it is gone.
  const hours = `${start_time}–${end_time}`;
  (await screen.findByText(hours)).click();
  const edit = await findDialog();
  await fill({ "Gate or note": "Yard" }, edit);
  deliveryWindows(world).remove("3");
  await press("Save", edit);
  await within(edit).findByText(/^Someone else has removed this/);
  await waitFor(() => expect(screen.queryByText(hours)).toBeNull());
});

test("an event without arrival times starts with them, and stays there once the first is added", async () => {
  const world = new World();
  // Deliveries go before the windows they refer to, so that none is left pointing at a window that
  // no longer exists.
  for (const { id } of deliveryBookings(world).all()) deliveryBookings(world).remove(id);
  for (const { id } of deliveryWindows(world).all()) deliveryWindows(world).remove(id);
  await openScreen(ARRIVALS, { world });
  await press("Add an arrival time");
  const form = await findDialog();
  await fill({ Day: "12/06/2027", From: "08:00", Until: "07:00" }, form);
  await press("Save", form);
  await within(form).findByText("Must be after the start");
  // From 23:00 until 02:00 is accepted as running past midnight, while 08:00 until 07:00 was
  // refused just above. An end before the start is therefore not an error in itself.
  await fill({ From: "23:00", Until: "02:00" }, form);
  await press("Save", form);
  await screen.findByText("23:00–02:00");
  expect(screen.getByRole("tab", { name: "Arrival times" }).getAttribute("aria-selected")).toBe("true");
});
