/*
 * Drives the guest start screen from a visitor's first typing to the moment the draft becomes an
 * event of a brand. Most tests open "/start" against the local API, type and press as a visitor
 * would, and then check what was sent, what the browser or tab storage holds, or which event and
 * ticket types came out. Storage is filled in the before hook, as the screen reads it when it
 * starts. One test calls toGuestDraft directly and needs no screen.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { browserStorage, tabStorage } from "@/kit/browser/stored";
import { fill, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { typesOfEvent } from "../../../local-api/tickets/ticket-types.ts";
import type { TicketRow } from "../wizard/rows/rows";
import { toWizardValues, type EventWizardValues } from "../wizard/wizard-values";
import { toGuestDraft } from "./guest-values";

test("an unknown template opens the empty form, and a failed save says so, holds the visitor back and is made up for", async () => {
  const { user, failNext, sent } = await openScreen("/start?template=nonsense", { as: "visitor" });
  await screen.findByText("Your event is saved as you type");
  expect(screen.queryByText(/From the template/)).toBeNull();

  // Both failures are used up on purpose: the first by the autosave after typing pauses, the
  // second by the save that the click on "Sign in" asks for.
  failNext("POST /api/guest-event-drafts/save", { status: 0, times: 2 });
  await user.type(screen.getByRole("textbox", { name: "Event Name" }), "Cellar jazz");
  await screen.findByText(/We couldn't save your event/);
  await user.click(screen.getByRole("link", { name: "Sign in" }));
  // The count shows that the click tried again; the message alone could still be the one from the
  // first failure.
  await waitFor(() => expect(sent("POST /api/guest-event-drafts/save")).toHaveLength(2));
  await screen.findByText(/We couldn't save your event/);

  // A changed field gives the draft new values, so the autosave runs once more, and this third
  // save is no longer made to fail.
  await fill({ City: "Leeds" });
  await screen.findByText("Saved");

  // The new row has no name, so the visitor is held back again, this time by the ticket and not by
  // the connection.
  await press("Add a ticket type");
  await user.click(screen.getByRole("link", { name: "Sign in" }));
  await screen.findByText(/Give each ticket type a name/);
});

test("a visitor whose draft is gone starts anew, and it counts as saved once its token has come", async () => {
  await openScreen("/start", {
    as: "visitor",
    // The stored token leads to a draft that answers 404, and the next save hands out the new
    // token "t2".
    before({ failNext, answerWith }) {
      browserStorage.write("guest-event-draft", "gone");
      failNext("guest-event-drafts/pending", { status: 404 });
      answerWith("guest-event-drafts/save", { data: { type: "draft", attributes: { token: "t2" } } });
    },
  });
  await fill({ City: "Leeds" });
  // Has to come before the storage is read: the state turns to "saved" only after saveGuestDraft
  // has resolved.
  await screen.findByText("Saved");
  expect(browserStorage.read("guest-event-draft")).toBe("t2");
});

test("what a reload kept from being sent is there again, and is sent", async () => {
  const before = () => tabStorage.write("guest-event-unsent", JSON.stringify({ displayName: "Cellar jazz" }));
  const { sent } = await openScreen("/start", { as: "visitor", before });
  await screen.findByDisplayValue("Cellar jazz");
  await screen.findByText("Saved");
  // Nothing is typed in this test, so the save comes from the autosave itself, which treats unsent
  // values as not yet saved. An array given to toMatchObject must match in length too, so exactly
  // one save went out.
  expect(sent("guest-event-drafts/save")).toMatchObject([{ data: { attributes: { displayName: "Cellar jazz" } } }]);
  expect(tabStorage.read("guest-event-unsent")).toBeNull();
});

test("a visitor's own tickets for a weekend let in each day, unless their name says one day", () => {
  // Neither row has a templateKey, so toGuestDraft treats both as the visitor's own and works out
  // their entry rules.
  const tickets = ["Adults", "Saturday"].map((displayName) => ({ displayName }) as TicketRow);
  const weekend = { startDate: "2099-06-12T18:00:00", endDate: "2099-06-14T16:00:00" };
  const draft = JSON.parse(toGuestDraft({ ...toWizardValues(), ...weekend, tickets }).values) as EventWizardValues;
  // 12 to 14 June lasts several days: "Adults" gets one scan rule, while "Saturday" names a single
  // day and gets none.
  expect(draft.tickets.map(({ ticketRules }) => ticketRules.ticket_scan_rules.length)).toEqual([1, 0]);
});

test("somebody who signs in takes the draft into the brand that they choose", async () => {
  const api = signIn();
  const values = JSON.stringify({ venueName: "The Cellar" });
  // The name is sent beside the values and not within them, so the event at the end can only have
  // it from the draft's own displayName.
  const { token } = (await api.post("guest-event-drafts/save", { displayName: "Cellar jazz", values })).data;
  await openScreen("/start", { world: api.world, before: () => browserStorage.write("guest-event-draft", token) });
  await press("Northlight Festivals");
  await screen.findByDisplayValue("The Cellar");
  expect(api.world.events.all().at(-1)).toMatchObject({ displayName: "Cellar jazz", ownerId: "11" });
});

// The first row ends on the day it starts, so there is no day ticket and no scan rule. The second
// runs from 12 to 14 June, which adds a day ticket and one entry a day to the first release.
test.each([
  ["2099-06-12 23:00", ["First release 70", "Second release 90", "Final release 108"], []],
  [
    "2099-06-14 23:00",
    ["First release 70", "Second release 90", "Final release 108", "Day ticket 41"],
    [{ period: "day", quantity: 1 }],
  ],
])("a festival until %s sells the tickets of that many days, at the prices typed", async (end, tickets, rules) => {
  const { world, user } = await openScreen("/start?template=festival", { as: "visitor" });
  const [price] = await screen.findAllByLabelText(/^Price/);
  await user.clear(price!);
  await user.paste("70");
  // This row is left blank, and the expected lists have no entry for it: an unnamed row must not
  // turn into a ticket type.
  await press("Add a ticket type");
  // The dates come after the template and the price, so the tickets have to follow a change of
  // dates and still keep the typed 70.
  await fill({ "Start Date": "2099-06-12 12:00", "End Date": end, "Event Name": "Meadow" });
  await screen.findByText("Saved");

  const claim = { brandId: "10", token: browserStorage.read("guest-event-draft") };
  const { eventId } = (await signIn(USERS.owner, world).post("guest-event-drafts/claim-into-brand", claim)).data;
  const types = typesOfEvent(world, eventId);
  // Face values are in hundredths, so 7000 reads as 70. The order of the ticket types is checked
  // as well.
  expect(types.map(({ displayName, faceValue }) => `${displayName} ${faceValue / 100}`)).toEqual(tickets);
  expect(types[0]!.ticketScanRules).toEqual(rules);
});
