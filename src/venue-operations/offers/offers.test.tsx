/*
 * Plays offers through as their users would, by pressing, filling in and reading what the screens
 * label, over a local API whose data sits in a `World`. Tests that need special circumstances
 * prepare a world and hand it to `openScreen`; others take the one that `openScreen` or `signIn`
 * gives back. Results are checked on the screen or straight in the world's records, with waits,
 * because writes finish later than the press that starts them. Many tests name seeded records,
 * such as offer 3 or event 101, so a change to the seed data can break them.
 */
import { screen, waitFor, waitForElementToBeRemoved, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { shiftClock } from "@/kernel/format/wall-clock";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { setsOf } from "../../../local-api/artists/advances.ts";
import { artists } from "../../../local-api/artists/artists.ts";
import { programmingItems } from "../../../local-api/artists/programme.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { venueHolds } from "../../../local-api/venue-operations/holds.ts";
import { venueOffers } from "../../../local-api/venue-operations/offers.ts";
import { venueSettlements } from "../../../local-api/venue-operations/settlements/settlements.ts";
import { World } from "../../../local-api/world.ts";

// Runs the whole life of an offer in one world, because each stage needs what the one before it
// has stored: template, draft, sent, accepted, settled.
test("an offer starts from a template, is sent and accepted, and its show is settled", async () => {
  const { world } = await openScreen("/brand/10/event-operations/offers");
  const row = (await screen.findByText("Studio night")).closest("li")!;
  await press("Use", row);
  const form = await findDialog();
  await fill({ Performer: "Ada Quill", "Show date": "2026-11-17" }, form);
  await choose("Event", /^Brass Tides/, form);
  await press("Save draft", form);

  // The form was a dialog as well, so the drawer is found by the performer's name, which tells the
  // two apart.
  const drawer = await screen.findByRole("dialog", { name: "Ada Quill" });
  await within(drawer).findByText("£600.00, plus 60% of ticket sales after tax and fees above it");
  await press("Send", drawer);
  await press("Send", await findDialog());
  // No question follows here, unlike after "Send": accepting asks only where the space has been
  // confirmed for somebody else.
  await press("Mark as accepted", drawer);
  await press("Settle the show", drawer);
  await press("Start the settlement", await findDialog());

  const settlement = await screen.findByRole("dialog", { name: "Brass Tides" });
  const lineOf = async (name: string) => (await within(settlement).findByText(name)).closest("li")!;
  // 60% of what the sales are above the guarantee.
  within(await lineOf("Ada Quill")).getByText("-£1,909.44");
  // Sales of £2,782.40 less the guarantee of £600.00 leave £2,182.40. 60% of that is £1,309.44,
  // and with the guarantee the act costs £1,909.44, the figure checked above.
  within(await lineOf("Ticket sales")).getByText("£2,782.40");
  // Passing the same world on is what lets the event's page show the settlement that was just
  // started.
  await openScreen("/event/111/performance", { world });
  const summary = await screen.findByRole("region", { name: "Summary" });
  expect(await within(summary).findByText("£2,782.40")).toBeTruthy();

  // The seed has an offer to Ada Quill already, so the last match is the one made here.
  const { id } = venueOffers(world)
    .all(({ performer_name }) => performer_name === "Ada Quill")
    .at(-1)!;
  await openScreen(`/brand/10/event-operations/offers?offer=${id}`, { world });
  // Waiting for the link first gives the next check its meaning: before the settlements are
  // loaded, the button would be absent anyway.
  await screen.findByRole("link", { name: "Open the settlement" });
  expect(screen.queryByRole("button", { name: "Settle the show" })).toBeNull();
});

// Choosing the same entry twice in a row must count as two choices, although the template's name
// is the same both times.
test("a template whose terms were undone can be chosen again", async () => {
  await openScreen("/brand/10/event-operations/offers");
  await press("Make an offer");
  const form = await findDialog();
  await fill({ Guarantee: "777" }, form);
  await choose("Start from a template", "Studio night", form);
  await press("Undo", form);
  // Undo has to bring back what was typed, not an empty field.
  expect(within(form).getByLabelText("Guarantee")).toHaveProperty("value", "777");
  await choose("Start from a template", "Studio night", form);
  // Only a departure from 777 is asked for, so the test doesn't depend on the template's own
  // figure.
  await waitFor(() => expect(within(form).getByLabelText("Guarantee")).not.toHaveProperty("value", "777"));
});

// Relies on `settlingOf` taking a settlement that names no performer as covering each act of the
// event.
test("an act of a festival that was settled as a whole leads to that settlement", async () => {
  const world = new World();
  const offer = venueOffers(world).all(({ performer_name }) => performer_name === "Ren Hoshino")[0]!;
  await openScreen(`/brand/10/event-operations/offers?offer=${offer.id}`, { world });
  await screen.findByRole("link", { name: "Open the settlement" });
});

test("an offer starts from what an artist's page knows, and leads back to it", async () => {
  const page = "/event/101/management/artists/4";
  const world = new World();
  // Keeps the day alone, the first ten characters of a start written like "2026-11-17 19:00:00".
  const night = world.events.find("101")!.startDate!.slice(0, 10);
  const sets = setsOf(world, { eventId: "101", talent_booking_id: 4 });
  const afterMidnight = shiftClock(night, { days: 1 });
  // Puts the first set at 01:00 and the second at 20:00 of the following calendar day. The early
  // one still belongs to the opening night, the late one to the next, so the two together must
  // give a first and a last show date that differ. The booking needs at least two sets for this.
  for (const [at, hour] of ["01", "20"].entries())
    programmingItems(world).change(sets[at]!.id, {
      start_at: `${afterMidnight} ${hour}:00:00`,
      end_at: `${afterMidnight} ${hour}:45:00`,
    });
  await openScreen(page, { world });
  await press("Make an offer");
  const form = await screen.findByRole("dialog", { name: "Make an offer" });
  await within(form).findByDisplayValue("Mira Solberg");
  within(form).getByDisplayValue("650.00");
  // Only the schedule has her days: one after midnight is the night's.
  const writeDay = (day: string) => new Date(day).toLocaleDateString("en-GB", { dateStyle: "medium" });
  // The field shows a written day such as "17 Nov 2026", so the expected value is put into the
  // same form before comparing.
  expect(within(form).getByLabelText("Show date")).toHaveProperty("value", writeDay(night));
  expect(within(form).getByLabelText("Last show date")).toHaveProperty("value", writeDay(afterMidnight));
  await within(form).findByText("Winter Lights: Opening Night");
  await press("Cancel", form);
  // Leaving the form changes the address a moment after the press, hence the wait.
  await waitFor(() => expect(location.pathname).toBe(page));
});

test("whoever accepts an offer to an act that is booked already reads that the booking keeps its fee", async () => {
  const world = new World();
  const { id, talent_booking_id } = venueOffers(world).all(
    ({ status, event_id }) => status === "sent" && event_id === 101,
  )[0]!;
  // Sets the booking's fee by itself, to 40,000 minor units, and leaves the offer alone, so that
  // the two are separate figures when the offer is accepted. Records are looked up by text, hence
  // the `String`.
  artists(world).change(String(talent_booking_id), { fee_amount_cents: 40_000 });
  await openScreen(`/brand/10/event-operations/offers?offer=${id}`, { world });
  await press("Mark as accepted");
  await screen.findByText(/^The event still owes what the booking says/);
});

test("whoever accepts an offer reads who has been given its space meanwhile, and can go on all the same", async () => {
  const world = new World();
  // Looks the offer up anew at each call, so the checks before and after the question both see the
  // stored status.
  const statusOf = (id: string) => venueOffers(world).find(id)?.status;
  const { id } = venueOffers(world).all(({ performer_name }) => performer_name === "Ada Quill")[0]!;
  // Writes straight onto the record that `all` returns, which works only as long as that is the
  // stored one and not a copy. This confirmed hold is what makes accepting ask a question.
  venueHolds(world).all(({ hold_for }) => hold_for === "Low Winter Film Club")[0]!.status = "confirmed";
  await openScreen(`/brand/10/event-operations/offers?offer=${id}`, { world });
  await press("Mark as accepted", await screen.findByRole("dialog", { name: "Ada Quill" }));
  const question = await screen.findByRole("dialog", { name: "Mark the offer to Ada Quill as accepted?" });
  within(question).getByText("This space is already confirmed for Low Winter Film Club on these dates.");
  // The first press may only ask. Still "sent" at this point shows that nothing was written before
  // the answer.
  expect(statusOf(id)).toBe("sent");
  await press("Mark as accepted", question);
  // The second press, inside the question, is the one that writes.
  await waitFor(() => expect(statusOf(id)).toBe("accepted"));
});

test("an offer that its agent never got goes out again, to the corrected address", async () => {
  const world = new World();
  // Needs an offer with an event, since the cancelled event in the next step is what the question
  // has to mention.
  const { id, event_id } = venueOffers(world).all((offer) => offer.status === "sent" && !!offer.event_id)[0]!;
  world.events.change(String(event_id), { flagCancelled: true });
  await openScreen(`/brand/10/event-operations/offers?offer=${id}`, { world });
  const drawer = await screen.findByRole("dialog");
  await press("Edit", drawer);
  const form = await screen.findByRole("dialog", { name: "Change the offer" });
  // Must be saved before resending: an offer that is already out gets a "Resend" entry only if it
  // has an agent's address.
  await fill({ "Agent's email": "agent@quill.example" }, form);
  await press("Save", form);
  await press(/^More actions/, drawer);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Resend" }));
  // The cancellation is a notice inside the question, not a bar: "Send" can still be pressed.
  await within(await findDialog()).findByText("Your event is cancelled");
  await press("Send", await findDialog());
  // Looks for the message under the new address, which proves that sending used the saved change
  // and not the offer as it was first opened.
  await waitFor(() => expect(lastMessageTo(world, "agent@quill.example")).toBeDefined());
});

test("an act that declines its offer is still booked, and a link leads to where it is removed", async () => {
  const world = new World();
  const sent = venueOffers(world).all(({ status, event_id }) => status === "sent" && event_id === 101)[0]!;
  await openScreen(`/brand/10/event-operations/offers?offer=${sent.id}`, { world });
  await press("Mark as declined");
  const question = await screen.findByRole("dialog", { name: `Mark the offer to ${sent.performer_name} as declined?` });
  // Declining is always confirmed first, so the offer is untouched until the button in the
  // question is pressed.
  expect(sent.status).toBe("sent");
  await press("Mark as declined", question);
  // Matches the end of the link's sentence only, which leaves its beginning free to change.
  await userEvent.click(await screen.findByRole("link", { name: /remove the performer from the event's acts\.$/ }));
  await screen.findByRole("button", { name: "Add artist" });
  // Finding the performer's row is itself a check: declining the offer must not have taken the act
  // off the event.
  await press(/^More actions/, await rowOf(sent.performer_name));
  await screen.findByRole("menuitem", { name: "Remove booking" });
});

test("whoever changes what was agreed with a booked act reads that the booking keeps its fee", async () => {
  const world = new World();
  // Contracted offers count as agreed, which is the condition for "Change agreed terms" to be
  // there.
  const agreed = venueOffers(world).all(({ status }) => status === "contracted");
  // Opens the terms of a given offer in the shared world and hands back the dialog, so the booked
  // and the unbooked act go through the same steps.
  const termsOf = async (offer: (typeof agreed)[number]) => {
    await openScreen(`/brand/10/event-operations/offers?offer=${offer.id}`, { world });
    await press("Change agreed terms", await screen.findByRole("dialog", { name: offer.performer_name }));
    return screen.findByRole("dialog", { name: "Change agreed terms" });
  };
  const booked = await termsOf(agreed.find(({ event_id }) => event_id === 101)!);
  const link = await within(booked).findByRole("link", { name: "Agent paperwork" });
  expect(link.getAttribute("href")).toBe("/event/101/management/contracts?view=paperwork");
  await fill({ Guarantee: "7000" }, booked);
  await press("Save", booked);
  // The notice searched for next has to be the one on the page behind, so the dialog must be gone
  // first.
  await waitForElementToBeRemoved(booked);
  await screen.findByText(/^The event still owes what the booking says/);

  // Nobody has booked this one for the event.
  const unbooked = await termsOf(agreed.find(({ event_id }) => event_id === 102)!);
  // A missing link proves something only when nothing is still loading, so the cache must have no
  // request under way before the check.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(within(unbooked).queryByRole("link", { name: "Agent paperwork" })).toBeNull();
});

// Prepares everything through the API, from the offer to its settlement, because only the change
// of terms and what follows from it are looked at on the screen.
test("a split after costs is agreed anew in its own words, and its show settled again", async () => {
  const { world, post } = signIn();
  // A deal of kind "other" is described by its wording alone, so "70% after costs" is both what is
  // agreed and what the drawer must show.
  const deal = { deal_kind: "other", deal_type: "70% after costs", event_id: 111, show_date: "2026-11-17" };
  const { data: offer } = await post("brand/10/venue-ops/offers", { performer_name: "Ada Quill", ...deal });
  // The order matters: accepting is a step that the screens offer after sending, not on a draft.
  for (const step of ["send", "accept"]) await post(`brand/10/venue-ops/offers/${offer.id}/${step}`);
  const { data: settlement } = await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: offer.id });

  await openScreen(`/brand/10/event-operations/offers?offer=${offer.id}`, { world });
  const drawer = await screen.findByRole("dialog", { name: "Ada Quill" });
  await within(drawer).findByText("70% after costs");
  await press("More actions", drawer);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Change agreed terms" }));
  const form = await screen.findByRole("dialog", { name: "Change agreed terms" });
  // The settlement made above is the reason for this notice. The change is still allowed.
  await within(form).findByText(/^The show is settled already/);
  await fill({ "Name of the deal": "65% after costs" }, form);
  await press("Save", form);
  await within(drawer).findByText("65% after costs");

  await openScreen(`/brand/10/event-operations/settlements?settlement=${settlement.id}`, { world });
  // Several lines can carry this note, so the first is taken.
  const [cost] = await within(await findDialog()).findAllByText("What the event's budget says was spent.");
  await press("Reverse this line", cost!.closest("li")!);
  // A share after costs depends on the costs. Reversing one must therefore point to Ada Quill's
  // line, which was worked out with it.
  await within(await findDialog()).findByText(/may be a share of this one: Ada Quill\.$/);
});

test("an agreed offer can be withdrawn until its show is settled, with what was agreed on cancelling in sight", async () => {
  const world = new World();
  const terms = "Either side may cancel in writing until 30 days before the show.";
  // Stored on the offer directly, so that the question has a known text to repeat word for word.
  venueOffers(world).change("1", { cancellation_terms: terms });
  const { user } = await openScreen("/brand/10/event-operations/offers?offer=1", { world });
  const drawer = await screen.findByRole("dialog", { name: "The Velvet Foxes" });
  await press("More actions", drawer);
  await user.click(await screen.findByRole("menuitem", { name: "Withdraw" }));
  const question = await screen.findByRole("dialog", { name: "Withdraw the offer to The Velvet Foxes?" });
  within(question).getByText(terms);
  await press("Withdraw", question);
  await screen.findByText("Offer withdrawn.");
  // Read from the world as well, since the message alone wouldn't show what was stored.
  expect(venueOffers(world).find("1")?.status).toBe("withdrawn");

  const newer = { ...venueSettlements(world).all()[0]!, event_id: 101, created_at: world.now().toISOString() };
  // Counts from 0 to 100, which makes 101 newer settlements of another event. A list cut off at
  // the hundred newest would no longer reach the one that belongs to offer 6, yet its link must
  // still be found.
  for (let count = 0; count <= 100; count++) venueSettlements(world).create(newer);
  await openScreen("/brand/10/event-operations/offers?offer=6", { world });
  const settled = await screen.findByRole("dialog", { name: "The Velvet Foxes" });
  await within(settled).findByRole("link", { name: "Open the settlement" });
  // With no such menu there is no "Withdraw" either. The link above has been awaited, so the
  // settlements are known by now.
  expect(within(settled).queryByRole("button", { name: "More actions" })).toBeNull();
});

test("a lower fee asks for a deposit that fits it, and a percentage takes the place of an amount", async () => {
  const { world } = await openScreen("/brand/10/event-operations/offers?offer=502");
  await press("Change agreed terms", await screen.findByRole("dialog", { name: "Juniper Vale" }));
  const form = await screen.findByRole("dialog", { name: "Change agreed terms" });
  // Lowers the fee below the deposit that was agreed as an amount, so saving is refused with a
  // message in the form, which stays open.
  await fill({ Guarantee: "700" }, form);
  await press("Save", form);
  await within(form).findByText("The deposit can't be more than the fee.");
  await fill({ "Deposit as a percentage": "50" }, form);
  await press("Save", form);
  // 700 is stored as 70,000 minor units. A percentage and an amount exclude each other, so setting
  // 50 has to empty `deposit_cents`; the deposit is then half of the fee, 350.
  const deal = { guarantee_cents: 70_000, deposit_percent: 50, deposit_cents: null };
  await waitFor(() => expect(venueOffers(world).find("502")).toMatchObject(deal));

  await press("Change agreed terms", await screen.findByRole("dialog", { name: "Juniper Vale" }));
  const again = await screen.findByRole("dialog", { name: "Change agreed terms" });
  await fill({ "Deposit as a percentage": "" }, again);
  await press("Save", again);
  // Without a percentage no deposit is left, so the day it was due must go too, while the fee
  // stays.
  const none = { guarantee_cents: 70_000, deposit_percent: null, deposit_due_on: null };
  await waitFor(() => expect(venueOffers(world).find("502")).toMatchObject(none));
});

test("an offer that has closed is accepted all the same, and its show isn't settled before it begins", async () => {
  const { world, post } = signIn();
  const today = world.now().toISOString().slice(0, 10);
  // Late on the same day: the show's date has come, but the show has not begun at the world's
  // time.
  world.events.find("106")!.startDate = `${today} 22:30:00`;
  // Expired offers can still be accepted, and the show date of today is what lets the settle
  // button appear.
  venueOffers(world).change("2", { status: "expired", event_id: 106, show_date: today, show_end_date: today });
  await openScreen("/brand/10/event-operations/offers?offer=2", { world });
  const drawer = await screen.findByRole("dialog", { name: "Ada Quill" });
  await press("Mark as accepted", drawer);
  await within(drawer).findByRole("button", { name: "Settle the show" });

  // Settling before the show begins gives only a forecast, which is made here through the API.
  const { data: forecast } = await post("brand/10/venue-ops/settlements", { event_id: 106, offer_id: 2 });
  expect(forecast.performer_name).toBe("Ada Quill");
  await openScreen("/brand/10/event-operations/offers?offer=2", { world });
  // From the day of the show on, a forecast no longer counts as the settlement, so the button
  // remains instead of a link.
  await screen.findByRole("button", { name: "Settle the show" });
});

test("two people change one offer, and nothing that was typed is lost", async () => {
  const { world } = await openScreen("/brand/10/event-operations/offers?offer=3");
  await press("Edit", await screen.findByRole("dialog", { name: "Marlow & the Tides" }));
  const form = await findDialog();
  await fill({ Guarantee: "3100", "Agent's email": "nadia@agents.example" }, form);
  // The colleague saves first, on version 1, which the open form still holds. That makes the
  // form's own save come too late.
  await signIn(USERS.admin, world).patch("brand/10/venue-ops/offers/3", { guarantee_cents: 290_000, version: 1 });
  await press("Save", form);
  await within(form).findByText(/Someone else saved this while you were editing/);
  // The refused save loses nothing: the typed values are still in the form and can be sent once
  // more.
  await press("Save my changes over theirs", form);
  await screen.findByText("Offer saved.");
  // The typed 3100 wins over the colleague's 290,000 minor units. Version 1 became 2 with their
  // save and 3 with this one.
  expect(venueOffers(world).find("3")).toMatchObject({
    guarantee_cents: 310_000,
    agent_email: "nadia@agents.example",
    version: 3,
  });
});

test("a new fee stays in sight where a colleague marks the offer as accepted meanwhile", async () => {
  const { world } = await openScreen("/brand/10/event-operations/offers?offer=3");
  await press("Edit", await screen.findByRole("dialog", { name: "Marlow & the Tides" }));
  const form = await findDialog();
  await fill({ Guarantee: "3100" }, form);
  const colleague = signIn(USERS.admin, world);
  // Each step raises the version, so accepting has to name 2 after sending named 1.
  await colleague.post("brand/10/venue-ops/offers/3/send", { version: 1 });
  await colleague.post("brand/10/venue-ops/offers/3/accept", { version: 2 });
  await press("Save", form);
  await within(form).findByText(/^Agree the change with the performer first/);
  // The save was refused because the offer is agreed by now, but the figure must stay in the
  // field.
  within(form).getByDisplayValue("3100");
});

test("an offer isn't sent without its fee, and amounts in a new currency are looked at first", async () => {
  const { world } = await openScreen("/brand/10/event-operations/offers?offer=3");
  const drawer = await screen.findByRole("dialog", { name: "Marlow & the Tides" });
  await press("Edit", drawer);
  const form = await findDialog();
  // Text that can't be read as an amount has to stop the save, not be stored as no fee.
  await fill({ Guarantee: "three thousand" }, form);
  await press("Save", form);
  await within(form).findByText(/Enter an amount/);
  await fill({ Guarantee: "3000" }, form);
  await choose("Currency", /^EUR/, form);
  await press("Save", form);
  // The first save with another currency is held back until the amounts are confirmed, and a
  // second press then saves.
  await within(form).findByText("Check them, then say that they're right.");
  await press("They're right", form);
  await press("Save", form);
  await screen.findByText("Offer saved.");
  // The figure is kept and not converted: 3000 typed becomes 300,000 minor units of EUR.
  expect(venueOffers(world).find("3")).toMatchObject({ currency: "EUR", guarantee_cents: 300_000 });
});
