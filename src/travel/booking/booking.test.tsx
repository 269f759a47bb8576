/*
 * Plays through the team travel screens as a user would, against a World that stands in for the
 * server. openScreen mounts a route and hands back the world, the store, the requests sent and
 * failNext, which spoils a coming request. The helpers search, choose a hotel and type travellers,
 * and the tests then compare what the screen says with what the world has stored. Time moves
 * through world.clock, apart from the browser's own clock. The cases at the end call
 * returnAddressOf directly, without a screen.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { appConfig } from "@/kernel/config";
import { FETCH_SESSION_FAIL } from "@/kernel/session/session-actions";
import { runSignOutSteps } from "@/kernel/session/sign-out-steps";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { bookings } from "../../../local-api/travel/booking/bookings.ts";
import { offers } from "../../../local-api/travel/booking/offers.ts";
import { World } from "../../../local-api/world.ts";
import { returnAddressOf } from "./mount-travel-payment";

const TRAVEL = "/event/101/travel";
/**
 * A confirmed hotel booking among the world's seeded ones.
 */
const REFERENCE = "0123456789abcdef0123456789";
const STAY = `${TRAVEL}/hotels/${REFERENCE}`;

/** From the search to the last step before the hold. */
async function chooseHotel(name: string): Promise<void> {
  // The order is that of the screens, since each press waits for what the one before brings up.
  await press("Search", await screen.findByRole("form", { name: "Search" }));
  await press(`Choose: ${name}`);
  await press(/^Book this hotel: Twin room/, await findDialog());
  const [form] = await screen.findAllByRole("form", { name: "Who is travelling" });
  // Only empty fields are filled, in the travellers and the contact alike, so names that are there
  // already survive. Labels are matched by their beginning, as more text may follow it.
  for (const [label, text] of [
    ["First name", "Ida"],
    ["Last name", "Berg"],
  ] as const)
    for (const field of within(form!).getAllByLabelText(new RegExp(`^${label}`)))
      if (!(field as HTMLInputElement).value) await typeInto(field, text);
  await fill({ "Phone number": "7700900123" }, form);
  await press("Review", form);
}

/**
 * Pasting puts the text in with one change instead of one per key. It goes to whichever element
 * has the focus, so the click has to come first.
 */
async function typeInto(field: HTMLElement, text: string): Promise<void> {
  const { default: userEvent } = await import("@testing-library/user-event");
  await userEvent.setup({ delay: null }).click(field);
  await userEvent.setup({ delay: null }).paste(text);
}

test("while a place's name is still typed, nothing says that there is no such place", async () => {
  const { user } = await openScreen(`${TRAVEL}/hotels`);
  await user.click(await screen.findByRole("combobox", { name: "Where to stay" }));
  await user.keyboard("Be");
  await screen.findByRole("option", { name: /^Berlin/ });
  await user.keyboard("r");
  // Asked at once, without waiting, because the moment right after the key press is the one that
  // counts.
  expect(screen.queryByText("No place matches that name.")).toBeNull();
  await screen.findByRole("option", { name: /^Berlin/ });
});

test("a festival keeps its nights in the search while buyers may not know its new day yet", async () => {
  const world = new World();
  // The new day is known to the organiser though hidden from buyers. Check-in is expected on 9
  // September, the day before the postponed start, and not around the old date.
  const hidden = { flagPostponed: true, flagPostponedDateHidden: true, postponedStart: "2027-09-10 12:00:00" };
  world.events.change("105", hidden);
  await openScreen("/event/105/travel/hotels", { world });
  expect(await screen.findByLabelText(/^Check-in/)).toHaveProperty("value", "9 Sept 2027");
  expect(screen.getByLabelText(/^Check-out/)).toHaveProperty("value", "13 Sept 2027");
});

test("a lost answer makes no second booking, and a child needs an age", async () => {
  const { world, failNext, sent } = await openScreen(`${TRAVEL}/hotels`);
  const before = bookings(world).all().length;
  await press("Add a room");
  // Each room has its own counters, so the last "Increase" on the page belongs to the children of
  // the room just added.
  const [addChild] = (await screen.findAllByRole("button", { name: "Increase" })).slice(-1);
  addChild!.click();
  await press("Search", await screen.findByRole("form", { name: "Search" }));
  await within(screen.getByRole("form", { name: "Search" })).findAllByText("Choose the age of each child.");
  // The missing age has to stop the search in the browser, before a request goes out.
  expect(sent("travel-bookings/hotels/search")).toEqual([]);
  await choose("Child's age", "7 years");

  await chooseHotel("The Harbour Hotel");
  // Status 0 stands for an answer that never arrived, and isCarriedOut lets the world make the
  // hold all the same. The second attempt must then find that hold, hence one booking more than
  // before and not two.
  failNext("/holds", { status: 0, isCarriedOut: true });
  await press("Hold this price");
  await screen.findByText(/You won't book twice/);
  await press("Try again");
  await screen.findByText(/Price held until/);
  expect(bookings(world).all()).toHaveLength(before + 1);
  // One adult in the first room, and an adult and the child in the second.
  expect(bookings(world).all().at(-1)?.travellers).toHaveLength(3);
});

test("a refused hold may be changed and sent as a new one", async () => {
  const { world, sent } = await openScreen(`${TRAVEL}/hotels`);
  await chooseHotel("Merchant Rooms");
  await press("Hold this price");
  await screen.findByText(/Nothing is left at this price/);
  await press("Back");
  // Clears what makes the world refuse these offers, so that the second hold can succeed.
  for (const offer of offers(world).all()) offer.outcome = undefined;
  const form = await screen.findByRole("form", { name: "Who is travelling" });
  await fill({ "Special requests": "A quiet room" }, form);
  await press("Review", form);
  await press("Hold this price");
  await screen.findByText(/Price held until/);
  // The second request has to carry the new wish: repeating the refused one would send the empty
  // remark again.
  expect(sent("/holds")).toMatchObject([{ guests: [{ remarks: "" }] }, { guests: [{ remarks: "A quiet room" }] }]);
});

test("whoever's clock is 20 minutes ahead can hold a price", async () => {
  const world = new World();
  // Setting the world back leaves the browser 20 minutes ahead. Prices would look expired if their
  // end were compared with the browser's time alone.
  world.clock.advance(-20 * MINUTE);
  await openScreen(`${TRAVEL}/hotels`, { world });
  await chooseHotel("The Harbour Hotel");
  expect(screen.queryByText("These prices have expired.")).toBeNull();
  await press("Hold this price");
  await screen.findByText(/Price held until/);
});

/**
 * Goes as far as the travellers form without filling it in, so a test can see what it already
 * holds. The first match is the first traveller's, as the contact's fields come further down.
 */
async function firstTraveller(hotel: string): Promise<HTMLElement> {
  await press("Search", await screen.findByRole("form", { name: "Search" }));
  await press(`Choose: ${hotel}`);
  await press(/^Book this hotel: Twin room/, await findDialog());
  return (await screen.findAllByLabelText(/^First name/))[0]!;
}

// The form is never submitted here, so the name can only come back if it was kept on leaving the
// step. It has to outlast both the change to flights and the choice of a different hotel.
test("typed travellers stay while another room, or a flight, is looked at", async () => {
  await openScreen(TRAVEL);
  await typeInto(await firstTraveller("Garden Court"), "Ida");
  await press("Flights");
  await press("Hotels");
  await press("Back");
  await press("Choose: Station House");
  await press(/^Book this hotel: Twin room/, await findDialog());
  const [again] = await screen.findAllByLabelText(/^First name/);
  expect(again).toHaveProperty("value", "Ida");
});

test.each([
  ["are typed", async () => typeInto(await firstTraveller("Garden Court"), "Ida")],
  ["are reviewed", () => chooseHotel("Garden Court")],
])("travellers wait for whose session ends while they %s, and for nobody else", async (_, enter) => {
  let { store } = await openScreen(TRAVEL);
  await enter();
  // The other user comes first: she must find the field empty, and her visit must not wipe what
  // waits for the owner. The store is replaced on each round, so the next session to end is that
  // of the screen now open.
  for (const [as, name] of [[USERS.admin, ""] as const, [USERS.owner, "Ida"] as const]) {
    act(() => void store.dispatch(FETCH_SESSION_FAIL()));
    ({ store } = await openScreen(TRAVEL, { as }));
    expect(await firstTraveller("Station House")).toHaveProperty("value", name);
  }
});

test("travellers wait no longer once their writer has signed out", async () => {
  const { store } = await openScreen(TRAVEL);
  await typeInto(await firstTraveller("Garden Court"), "Ida");
  // Taken while the session still stands, since the sign-out steps need the id after it has ended.
  const { realUser } = store.getState().auth;
  act(() => void store.dispatch(FETCH_SESSION_FAIL()));
  // A session that merely ends keeps the travellers, as the test above shows; it is these steps
  // that must clear them.
  await runSignOutSteps(realUser!.id);
  await openScreen(TRAVEL);
  expect(await firstTraveller("Garden Court")).toHaveProperty("value", "");
});

test("nobody pays a second time without being told of the first", async () => {
  const held = "1123456789abcdef0123456789";
  const { sent, world } = await openScreen(`${TRAVEL}/hotels/${held}`);
  const pay = await screen.findByRole("button", { name: "Continue to payment" });
  // Another tab opens the payment form.
  localStorage.setItem(`travel-payment:${held}`, String(Date.now()));
  // The button was drawn before the mark was set, so the page has to look for another tab's
  // payment at the click and not only when it loads.
  pay.click();
  await screen.findByText("A payment for this booking may still be in progress.");
  expect(sent("/payment")).toEqual([]);
  // The card may have been charged in the hold's last minute.
  world.clock.advance(30 * 60_000);
  await press("Check the payment");
  await screen.findByText("Price expired");
  screen.getByText("A payment for this booking may still be in progress.");
  // The mark would otherwise still be there for the tests that follow.
  localStorage.clear();
});

test("before a payment, the team hears that the event is cancelled, and of a trip that newer bookings have pushed down", async () => {
  const world = new World();
  const [confirmed, held] = [REFERENCE, "1123456789abcdef0123456789"].map((ref) => bookings(world).find(ref)!);
  // Gives the confirmed booking the same people and trip as the held one, so the two clash, and
  // makes it the oldest of all.
  Object.assign(confirmed!, { travellers: held!.travellers, trip: held!.trip, bookedAt: 0 });
  // The 24 fillers alternate between confirmed and expired. Having no travellers, they can't clash
  // themselves, so the warning has to come from the old booking behind them.
  for (let count = 0; count < 24; count++)
    bookings(world).add({
      ...held!,
      id: `newer-${count}`,
      status: count % 2 ? "expired" : "confirmed",
      travellers: [],
    });
  world.events.change("101", { flagCancelled: true });
  await openScreen(`${TRAVEL}/hotels/${held!.id}`, { world });
  await screen.findByText(/^There is already a booking for/);
  screen.getByText("Your event is cancelled");
});

// The entry is written before the screen mounts, as a reload would find it. Its key leads to the
// seeded booking at Station House, and once that shows, the entry must be gone, or the next visit
// would be led there again.
test("after a reload, the booking of an attempt without an answer shows", async () => {
  await openScreen(`${TRAVEL}/hotels`, {
    before: () =>
      sessionStorage.setItem(
        "travel-hold:101:hotels",
        JSON.stringify({ key: "seed-1123456789abcdef0123456789", at: Date.now() }),
      ),
  });
  await screen.findByRole("heading", { name: "Station House" });
  expect(sessionStorage.getItem("travel-hold:101:hotels")).toBeNull();
});

// A plain refundable flag and the NRFN tag must read the same. Where the rate says neither, the
// page makes no claim and only points to the terms.
test.each([
  [{ refundable: false }, ["Non-refundable", "You pay the full price if you cancel."]],
  [{ cancellation_policies: { refundable_tag: "NRFN" } }, ["Non-refundable", "You pay the full price if you cancel."]],
  [{ refundable: true }, ["Refundable", "Check the terms to see what you get back."]],
  [{}, ["Check the terms to see what you get back."]],
])("a booked rate with %j reads %j", async (rate, texts) => {
  const world = new World();
  const { trip } = bookings(world).find(REFERENCE)!;
  const terms = { room_types: [{ name: "Double", rates: [{ name: "Saver", ...rate }] }] };
  bookings(world).change(REFERENCE, { trip: { ...trip, terms } });
  await openScreen(STAY, { world });
  const item = await within(await screen.findByRole("list", { name: "What you pay if you cancel" })).findByRole(
    "listitem",
  );
  // Badge and sentence stand in one list item with nothing between them, so the texts are joined
  // without a space.
  expect(item.textContent).toBe(texts.join(""));
});

test("a confirmed stay is cancelled only on the terms that were shown", async () => {
  const { world, failNext } = await openScreen(STAY);
  // Looks the booking up anew at each call, so every check sees the current record.
  const stored = () => bookings(world).find(REFERENCE);
  await press("Review cancellation");
  const dialog = await findDialog();
  await within(dialog).findByText("£264.00");
  // Opening the review only fetches the terms; the booking stays as it is until the dialog's own
  // button is pressed.
  expect(stored()?.status).toBe("confirmed");
  // The cancellation isn't carried out this time, but the page can't tell that from a lost answer,
  // so it may claim neither outcome.
  failNext("/cancel", { status: 0 });
  await press("Cancel booking", dialog);
  await within(dialog).findByText(/We don't know yet whether this booking is cancelled/);
  await press("Try again", dialog);
  await screen.findByText("Being cancelled");
  // The newest entry of the history comes first.
  expect(stored()?.history[0]?.reason).toBe("cancellation_accepted");
});

test("a booking leaves the list and comes back, and its hotel learns of a new contact", async () => {
  const { world } = await openScreen(STAY);
  await press("Edit: Hotel contact");
  await fill({ "First name": "Noor" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Hotel contact change confirmed");
  await press("Remove from the list");
  await within(await findDialog()).findByText(/stays confirmed and paid for/);
  await press("Remove from the list", await findDialog());
  await press("Put back on the list");
  await screen.findByRole("button", { name: "Remove from the list" });
  // Checked in the world as well, since the screen alone wouldn't prove that the contact and the
  // return to the list were stored.
  expect(bookings(world).find(REFERENCE)).toMatchObject({
    isOffList: false,
    holder: { first_name: "Noor" },
  });
});

test("a booking that was taken off the list can be put back at once", async () => {
  const { user } = await openScreen(`${TRAVEL}/bookings`);
  await press(/More actions.*Station House/);
  await user.click(await screen.findByRole("menuitem", { name: "Remove from the list" }));
  // Waits until the row is gone; otherwise the link found at the end could be the one that never
  // left.
  await waitFor(() => expect(screen.queryByRole("link", { name: "Station House" })).toBeNull());
  await press("Put back on the list");
  await screen.findByRole("link", { name: "Station House" });
});

test("a refusal of one list shows in the other too", async () => {
  const { failNext, user } = await openScreen(`${TRAVEL}/bookings`);
  await screen.findByRole("link", { name: "Station House" });
  // The query is part of the match, so only the hotels under "Confirmed" fail.
  failNext("travel-bookings/hotels?status=confirmed", { status: 404 });
  await user.click(screen.getByRole("tab", { name: "Confirmed" }));
  await screen.findByText("We couldn't load team travel. Try again.");
  await user.click(screen.getByRole("tab", { name: "All bookings" }));
  await screen.findByText("We couldn't load team travel. Try again.");
  // Hotels that were already loaded have to disappear after the refusal, while the flights, which
  // come from their own request, stay.
  expect(screen.queryByRole("link", { name: "Station House" })).toBeNull();
  await screen.findAllByRole("link", { name: "Edinburgh → Bristol" });
});

test("a new price is paid only once it was accepted, and an expired hold not at all", async () => {
  const held = "1123456789abcdef0123456789";
  const { world } = await openScreen(`${TRAVEL}/hotels/${held}`);
  const booking = bookings(world).find(held)!;
  // This is the stored record itself, so the change makes the world answer the coming payment with
  // a higher price.
  booking.outcome = "dearer";
  await press("Continue to payment");
  await screen.findByText("The price has changed");
  await press("Accept the new price");
  await screen.findByRole("button", { name: "Continue to payment" });
  // Accepting makes 190 the price and clears the earlier one, while the booking stays held and
  // still unpaid.
  expect(booking).toMatchObject({ status: "held", price: { amount: 190 }, priceBefore: undefined });
  // Half an hour outlasts the hold, so the same button must now be refused.
  world.clock.advance(30 * 60_000);
  await press("Continue to payment");
  await screen.findByText(/The price hold has expired/);
});

test("extra services are asked for once, and stand in the booking when they are there", async () => {
  const { world, failNext, user } = await openScreen(`${TRAVEL}/flights/6623456789abcdef0123456789`);
  await user.click(await screen.findByRole("checkbox", { name: /Checked bag/ }));
  // The world takes the order but the answer is lost, so the retry has to arrive at the same
  // order. The count at the end shows one service, not two.
  failNext("/services", { status: 0, isCarriedOut: true });
  await press("Add extra services");
  await press("Try again");
  await screen.findByText("Your extra services are being added.");
  // Moves the world past the time it needs to add the service.
  world.clock.advance(6000);
  await screen.findByText("In your booking");
  expect(bookings(world).find("6623456789abcdef0123456789")?.services).toHaveLength(1);
});

test("whoever may not see an event's travel is told so, and can ask again", async () => {
  const { user } = await openScreen(TRAVEL, {
    // Set before the screen opens, so that its first request is refused. Only that one fails,
    // which is why the refresh gets through.
    before: ({ failNext }) => failNext("travel-bookings/hotels", { status: 403, message: "You have no access" }),
  });
  await screen.findByText("You have no access");
  expect(screen.queryByText("Team bookings")).toBeNull();
  await user.click(screen.getByRole("button", { name: "Refresh" }));
  await screen.findByRole("link", { name: "The Harbour Hotel" });
});

test("team travel that isn't rolled out says so, and asks the server nothing", async () => {
  const held = appConfig.ROLLOUT_FLAGS_OFF;
  appConfig.ROLLOUT_FLAGS_OFF = "organisationTravel";
  try {
    const { sent } = await openScreen(TRAVEL);
    await screen.findByText("Team travel is not available for your account yet.");
    await waitFor(() => expect(screen.queryByRole("link", { name: "Flights" })).toBeNull());
    expect(sent("travel-bookings")).toEqual([]);
  } finally {
    // The flag belongs to a configuration shared by all tests here, so it is put back even when an
    // expectation fails.
    appConfig.ROLLOUT_FLAGS_OFF = held;
  }
});

/**
 * An address in the form returnAddressOf accepts; the refused cases below each differ from it in
 * one respect.
 */
const path = `/api/event/12/travel-bookings/hotels/${REFERENCE}/payment-return`;
const returnOf = (given: string) => returnAddressOf(given, { eventId: "12", type: "hotels", reference: REFERENCE });

// Only the path of the answer is used; the origin is always the page's own, as the second case
// shows with a foreign host.
test("a payer returns to this booking at the API, whatever host the answer names", () => {
  expect(returnOf(path)).toBe(location.origin + path);
  expect(returnOf(`https://elsewhere.example${path}`)).toBe(location.origin + path);
});

// A query, a fragment, another event, another type or another scheme each make it throw. Replacing
// "12" touches only the first match, the event's number, and leaves the reference as it is.
test.each([
  "",
  `${path}?next=1`,
  `${path}#x`,
  path.replace("12", "13"),
  path.replace("hotels", "flights"),
  `javascript:${path}`,
])("a payer isn't sent to '%s'", (given) => expect(() => returnOf(given)).toThrow("payment_unavailable"));
