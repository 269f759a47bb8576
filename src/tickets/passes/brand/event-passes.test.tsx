/*
 * Checks how pass edits become request bodies, and then drives the pass screens as a user would,
 * against a simulated API. A World holds that API's records: a test either takes the one
 * openScreen returns or prepares its own and hands it in. Changing records directly plays the part
 * of a colleague or of time passing, and looking them up afterwards shows what a save really
 * stored.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { DAY } from "../../../../local-api/clock.ts";
import { passTypes } from "../../../../local-api/tickets/passes/event-pass-records.ts";
import { redemptions } from "../../../../local-api/tickets/passes/sold-passes.ts";
import { toApiDay } from "../../../../local-api/times.ts";
import { World } from "../../../../local-api/world.ts";
import { newPassValues, toPassBody } from "./pass-values";

// Each row gives the edited fields and the whole expected body: price brings its currency along,
// and the validity mode brings both the date and the months.
test.each([
  [["maxInventory"], { max_inventory: "" }],
  [["price"], { price: "", currency: "GBP" }],
  [["validityMode"], { validity_mode: "rolling", valid_until: null, rolling_months: 6 }],
])("an edit of %j sends what goes with it and nothing else", (changed, body) => {
  // Holds a date as well as rolling months, so the third row proves that the rolling mode sends
  // valid_until as null instead of the leftover 2030-01-01.
  const values = {
    ...newPassValues("GBP"),
    validityMode: "rolling" as const,
    rollingMonths: 6,
    validUntil: "2030-01-01",
  };
  expect(toPassBody(values, changed)).toEqual(body);
});

test("a pass is checked, created over a series, and opens with the series' events; later changes say what becomes of sold ones", async () => {
  const { user } = await openScreen("/brand/11/passes/new");
  await screen.findByText("Pass name");
  // 101 is one above the limit, and the name is left out, so a single press has to bring up both
  // messages.
  await fill({ "Events per pass": "101" });
  await press("Create pass");
  await screen.findByText("Enter a whole number between 1 and 100.");
  screen.getByText("Give your pass a name so buyers know what they're getting.");
  await fill({ "Pass name": "Five summers", "Events per pass": "5" });
  await choose("Event series (optional)", "Northlight Festival");
  await press("Create pass");
  await screen.findByRole("heading", { name: "Five summers" });
  await screen.findByText("Northlight Festival 12");
  // No price was entered, which is what makes the new pass a draft.
  screen.getByText("Draft");
  expect(screen.queryByRole("button", { name: "Copy buy link" })).toBeNull();

  await user.click(screen.getByRole("link", { name: "Edit pass" }));
  await press("Clear selection");
  await screen.findByText(/^Passes that are already sold lose the earlier series/);
  await fill({ "Events per pass": "6" });
  await screen.findByText(/^Passes that are already sold may keep their earlier terms/);
});

test("choosing an event's ticket keeps the event that a colleague has just added", async () => {
  const { world, user } = await openScreen("/brand/10/passes/1");
  await press(/actions/i, await screen.findByRole("row", { name: /Winter Lights/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Choose ticket" }));
  // The change comes after the page has loaded, so the page's cached type does not have it. A save
  // built from that cache would drop event 103 again.
  passTypes(world).change("1", { eligible_events: [{ event_id: "103", ticket_type_id: null }] });
  await choose("Ticket", "General Admission", await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Sunday Comedy Cellar");
  expect(passTypes(world).find("1")?.eligible_events).toContainEqual({ event_id: "101", ticket_type_id: "202" });
});

test("whoever takes an event from a pass is asked once somebody has bought the pass", async () => {
  const world = new World();
  const manual = (event_id: string) => ({ event_id, ticket_type_id: null });
  // Two events are needed: removing 103 must leave 106 in the list, which the last expectation
  // checks.
  passTypes(world).change("1", { eligible_events: [manual("103"), manual("106")] });
  const { user } = await openScreen("/brand/10/passes/1", { world });
  await press(/actions/i, await screen.findByRole("row", { name: /Sunday Comedy Cellar/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Remove event" }));
  await screen.findByText("Passes that are already sold lose this event.");
  await press("Remove event", await findDialog());
  await screen.findByText("The pass's events are saved");
  expect(passTypes(world).find("1")?.eligible_events).toEqual([manual("106")]);
});

test("bookings of a play's evenings say for which one they are, before one is cancelled", async () => {
  const world = new World();
  const [booking] = redemptions(world).all();
  const { displayName } = world.events.find(booking!.eventId)!;
  const startDate = "2099-01-02 15:00:00";
  world.events.change(booking!.eventId, { startDate });
  // Gives event 103 the same name on the same day but at 20:00, since replace changes just the
  // first "15", the hour. The time is then what tells the two apart.
  world.events.change("103", { displayName, startDate: startDate.replace("15", "20") });
  const { user } = await openScreen("/brand/10/passes/1", { world });
  await user.click(await screen.findByRole("tab", { name: "Bookings" }));
  await press(/actions/i, (await screen.findAllByRole("row", { name: /2 Jan 2099, 15:00/ }))[0]!);
  // No name is given, so this step relies on the menu having a single entry; findByRole fails on
  // several.
  await user.click(await screen.findByRole("menuitem"));
  await screen.findByText(/^The ticket for .* · 2 Jan 2099, 15:00 is cancelled/);
});

test("a pass whose last day is over says so, and has no link to buy it", async () => {
  const world = new World();
  await openScreen("/brand/10/passes/1", { world });
  // Seeing the button first shows that its later absence comes from the expiry and not from a pass
  // without a link.
  await screen.findByRole("button", { name: "Copy buy link" });
  // One day back from the world's clock is enough, as a pass expires on the day after its last.
  passTypes(world).change("1", { validity_mode: "fixed", valid_until: toApiDay(+world.now() - DAY) });
  await openScreen("/brand/10/passes/1", { world });
  await screen.findByText("Expired");
  expect(screen.queryByRole("button", { name: "Copy buy link" })).toBeNull();
});

test("a price keeps its figure in a currency with other digits", async () => {
  const { sent } = await openScreen("/brand/10/passes/1/edit");
  await screen.findByDisplayValue("54.00");
  await choose("Currency", /^JPY/);
  await press("Save changes");
  await screen.findByText("Pass saved.");
  // A stored 5400 with two digits becomes round(5400 * 1 / 100) = 54, as yen has no decimals.
  // Comparing the whole body shows that nothing but price and currency was sent.
  expect(sent("PATCH /api/brand/10/pass-types/1")).toEqual([{ price: 54, currency: "JPY" }]);
});

test("an archived pass stays listed, as its holders go on booking with it", async () => {
  const { user } = await openScreen("/brand/10/passes");
  await press(/actions/i, await screen.findByRole("row", { name: /Three nights/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Archive" }));
  await press("Archive", await findDialog());
  await screen.findByRole("row", { name: /Three nights.*Archived/ });
});

test("a brand without the feature is told so", async () => {
  await openScreen("/brand/10/passes", {
    before: ({ failNext }) => failNext("GET /api/brand/10/pass-types", { status: 403, times: 2 }),
  });
  await screen.findByText("Event passes aren't available yet");
});
