/*
 * Drives the event details page as a user would and checks what it says before and after a change,
 * and what ends up in the stored event. Each test opens a screen on a World of demo data,
 * sometimes altered first, fills in fields, presses buttons and waits for texts. Changing the
 * World after the page has opened plays a colleague or a buyer who acts meanwhile; the page learns
 * of it through refresh or when it saves. failNext makes chosen requests fail, to test lost
 * answers and retries.
 */
import { act, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { paymentMethods } from "../../../local-api/banking/payment-methods/methods";
import { addDemoBrands } from "../../../local-api/brands/demo-brands";
import { campaigns } from "../../../local-api/messaging/records";
import { USERS } from "../../../local-api/seed";
import { permissions } from "../../../local-api/teams";
import { World } from "../../../local-api/world";
import { refresh } from "@/kernel/cache/refresh";
import * as storage from "@/kernel/uploads/upload-to-storage";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";

/**
 * Reads what the input shows, which may be formatted differently from what was typed or stored.
 */
const valueOf = (label: RegExp) => screen.getByLabelText<HTMLInputElement>(label).value;

test("another country empties the address, and says what becomes of the prices before it is saved", async () => {
  const { world, user } = await openScreen("/event/103/details");
  await user.click(await screen.findByRole("combobox", { name: /^Country/ }));
  await user.keyboard("Japan");
  await user.click(await screen.findByRole("option", { name: "Japan" }));
  // Checked before anything else is typed, so the empty fields can only come from choosing the
  // country.
  expect([/^Street$/, /^City/, /^Postal Code/].map(valueOf)).toEqual(["", "", ""]);

  await fill({ City: "Tokyo", "Postal Code": "150-0002" });
  await press("Save Event");
  const question = await findDialog();
  // In the smallest unit the figure is the same: £12.00 is 1200 pence, and ¥1,200 is 1200 yen. The
  // currency may be written with or without JP, which the pattern leaves open.
  expect(question.textContent).toMatch(/a ticket at £12\.00 will cost (JP)?¥1,200/);
  // The stored currency is still the old one while the question is open, so nothing has been saved
  // before the answer.
  expect(world.events.find("103")?.currency?.currency).toBe("GBP");
  await press("Save in JPY", question);
  // The save button goes away once there is nothing left to save. Several tests wait for this
  // before they look at the result.
  await waitFor(() => expect(screen.queryByRole("button", { name: "Save Event" })).toBeNull());
  // The street was emptied by the new country and not filled in again, and is saved as empty
  // instead of keeping the old one.
  expect(world.events.find("103")).toMatchObject({ currency: { currency: "JPY" }, venue: { street: "" } });
});

test("the short name follows the name until the user chooses one", async () => {
  await openScreen("/event/103/details");
  // Emptying the short name first makes it follow the name again, whatever the demo event had.
  await fill({ "Short Event Name": "", "Event Name": "Comedy Cellar Late Show" });
  // The name is cut after 17 characters, in the middle of "Late". The shorter "Comedy Attic" below
  // fits whole.
  expect(valueOf(/^Short Event Name/)).toBe("Comedy Cellar Lat");
  await fill({ "Event Name": "Comedy Attic" });
  expect(valueOf(/^Short Event Name/)).toBe("Comedy Attic");
  // Once a short name has been typed, a later change of the name leaves it alone.
  await fill({ "Short Event Name": "Attic", "Event Name": "Comedy Attic Live" });
  expect(valueOf(/^Short Event Name/)).toBe("Attic");
});

test("an event says when its sales end before it or go on after last entry, and that other dates stay as it moves", async () => {
  await openScreen("/event/104/details");
  await fill({ "Start Date": "2090-01-20 13:00", "Ticket Sales End": "2090-01-20 12:00", "Event Name": "Comedy" });
  await screen.findByText(/^Dates and times set elsewhere stay/);
  // The end was never typed. It has followed the start to the new day and stands four hours after
  // 13:00.
  expect(valueOf(/^End Date/)).toBe("20 Jan 2090 17:00");
  const hint = await screen.findByText("Ticket sales end before the event starts.");
  await fill({ "Ticket Sales End": "2090-01-20 20:00", "Event Name": "Comedy Attic" });
  // Holds on to the element found before, so this waits for that very hint to leave the page.
  // Sales now end at 20:00, seven hours after the start.
  await waitFor(() => expect(hint.isConnected).toBe(false));

  // Last entry at 15:00 comes five hours before the end of sales at 20:00, which is what brings up
  // the second hint.
  await fill({ "Last Entry Time (optional)": "2090-01-20 15:00", "Event Name": "Comedy" });
  await screen.findByText(/^Tickets stay on sale after last entry/);
});

test("whoever puts off the start of ticket sales reads that scheduled messages don't move with it", async () => {
  await openScreen("/event/104/details");
  await fill({ "Ticket Sales Start (optional)": "2027-01-14 12:00", "Event Name": "Comedy" });
  await screen.findByText(/^Scheduled messages, posts and ads/);
});

test("whoever begins an hour earlier reads that times set elsewhere don't follow", async () => {
  const { world } = await openScreen("/event/102/details");
  // Takes the day from the stored start, the first ten characters, so that only the hour changes
  // and the notice can't be due to a new date.
  const day = world.events.find("102")!.startDate!.slice(0, 10);
  await fill({ "Start Date": `${day} 19:00`, "Event Name": "Foxes" });
  await screen.findByText(/^Dates and times set elsewhere stay/);
});

test("whoever opens the doors at another time is sent to check their cue, too", async () => {
  const world = new World();
  // The stored doors time is set before the page opens, so the 18:30 typed below is half an hour
  // earlier than a known value.
  Object.assign(world.events.find("102")!, { checkInStart: "2027-01-21 19:00:00", checkInEnd: "2027-01-21 22:00:00" });
  await openScreen("/event/102/details", { world });
  await fill({ "Doors Open Time": "2027-01-21 18:30", "Event Name": "Foxes" });
  await screen.findByText(/^If the run of show has a cue for the doors/);
});

// Each row gives the end of the test's name, whether the event has time slots, and the audience
// that the new message should have.
test.each([
  ["writes to them all", false, "event_all"],
  ["chooses which visitors to write to, where each has their own time", true, "event_ticket_types"],
])("whoever gives an event with buyers a new start is asked to tell them, and %s", async (_, hasSlots, type) => {
  const world = new World();
  world.events.find("102")!.flagTimeSlotsEnabled = hasSlots;
  await openScreen("/event/102/details", { world });
  await fill({ "Start Date": "2090-01-20 13:00", "Event Name": "Foxes" });
  await press("Save Event");
  // The notice comes after the save, and its button leads on to messaging, where the test starts
  // an email to see whom it is meant for.
  await screen.findByText(/The start has changed\. Tell your buyers, and everybody/);
  await press("Open messaging");
  await userEvent.click(await screen.findByRole("link", { name: "Messages" }));
  await screen.findByText(/^Every email and text/);
  await press("New email");
  await press(/Start from a blank message/);
  await screen.findByLabelText("Subject line");
  // Looks at the last campaign in the list, the one just begun. The purpose is the same in both
  // rows; only the audience depends on the slots.
  expect(campaigns(world).all().at(-1)).toMatchObject({ purpose: "service", audience: { type } });
});

test("whoever cancels a run of performances reads all its days, not when the first begins", async () => {
  const world = new World();
  // The run covers several days, from 2 to 13 January, so a text that named only the start would
  // miss the end.
  world.events.change("104", { startDate: "2090-01-02 14:00:00", endDate: "2090-01-13 20:30:00" });
  await openScreen("/event/104/details", { world });
  await press("Cancel Event");
  // Nothing but non-digits may stand between 2 and 13, so a text with the first day's time or year
  // in between fails. The kind of dash is left open.
  await screen.findByText(/ · 2\D+13 Jan 2090$/);
});

test("whoever fills in an event that a colleague cancels isn't taken to the end of the page", async () => {
  const { world } = await openScreen("/event/102/details");
  // Waits until the page shows the event as still on. Otherwise the cancellation below could
  // already be part of the first load.
  await screen.findByRole("button", { name: "Cancel Event" });
  world.events.change("102", { flagCancelled: true });
  // The change above is made in the stored data alone; refreshing makes the open page read the
  // event again.
  await refresh({ eventId: "102" });
  await screen.findByText("Tell your buyers before you refund any.");
});

test("whoever has cancelled an event reads that messages still go out, and can tell fans", async () => {
  const world = new World();
  // Cancelled before the page opens, so the notice has to come from the event's state and not from
  // pressing the button to cancel.
  world.events.change("102", { flagCancelled: true });
  await openScreen("/event/102/details", { world });
  await screen.findByText(/^Messages that are already scheduled still go out\./);
  await userEvent.click(await screen.findByRole("link", { name: "Post an update" }));
  await screen.findByRole("dialog", { name: "Post an update" });
});

test("whoever moves an event that a colleague has just cancelled isn't asked to tell buyers a new start", async () => {
  const { world } = await openScreen("/event/102/details");
  await fill({ "Start Date": "2090-01-20 13:00", "Event Name": "Foxes" });
  // No refresh follows, so the page still takes the event for one that goes ahead when the save is
  // pressed.
  world.events.change("102", { flagCancelled: true });
  await press("Save Event");
  // Waiting for the save to be done gives the last check its meaning: a notice that is absent
  // before the answer arrives would prove nothing.
  await screen.findByText("Saved");
  await screen.findByText("Tell your buyers before you refund any.");
  expect(screen.queryByText(/The start has changed/)).toBeNull();
});

test("whoever takes the last day off an event with buyers is asked to tell them", async () => {
  await openScreen("/event/102/details");
  // The first save only sets the stage, with an end on 20 January 2090. The second takes one day
  // off, to 19 January, and is the one that must bring up the notice.
  await fill({ "End Date": "2090-01-20 13:00", "Event Name": "Foxes" });
  await screen.findByText(/^Dates and times set elsewhere stay/);
  await press("Save Event");
  // Without this wait the second change could be typed while the first is still being saved.
  await waitFor(() => expect(screen.queryByRole("button", { name: "Save Event" })).toBeNull());
  await fill({ "End Date": "2090-01-19 13:00", "Event Name": "Velvet Foxes" });
  await press("Save Event");
  await screen.findByText(/^When, where or how often people get in has changed/);
});

test("whoever raises the minimum age of an event with buyers is asked to tell them, but not who lowers it", async () => {
  const world = new World();
  // Keeps the stored record itself, which the loop below reads again after each save.
  const event = world.events.change("102", { minimumAge: 18 });
  await openScreen("/event/102/details", { world });
  for (const age of ["16", "21"]) {
    // Runs at the start of each round, so the second time it checks what the first save did: going
    // from 18 to 16 brings no notice. Going from 16 to 21 must bring one, which is looked for
    // after the loop.
    expect(screen.queryByText(/^The minimum age has gone up/)).toBeNull();
    await choose("Minimum Age", age);
    await press("Save Event");
    await waitFor(() => expect(event.minimumAge).toBe(Number(age)));
    // The stored age changes before the page has settled, so both are waited for before the next
    // round.
    await waitFor(() => expect(screen.queryByRole("button", { name: "Save Event" })).toBeNull());
  }
  await screen.findByText(/^The minimum age has gone up/);
  await screen.findByRole("button", { name: "Open messaging" });
});

test("whoever moves an event is asked to tell those who have bought since the page was opened", async () => {
  const { world } = await openScreen("/event/103/details");
  await fill({ City: "Bath", "Start Date": "2090-01-20 13:00", "Event Name": "Comedy Attic" });
  // The first sale happens after the page was opened and isn't refreshed, so the page's own copy
  // may not know of any buyers when the save is pressed.
  world.events.find("103")!.hasSales = true;
  await press("Save Event");
  // A change of place makes the page ask before it saves. This answer saves and also emails the
  // ticket holders.
  await press("Save and email them", await findDialog());
  await screen.findByText(/The start has changed\. Tell your buyers, and everybody/);
});

test("whoever emails ticket holders a new venue is asked to tell the crew, too", async () => {
  await openScreen("/event/102/details");
  await fill({ "Venue name": "The Tram Depot", "Event Name": "Foxes" });
  await press("Save Event");
  await press("Save and email them", await findDialog());
  // The email goes to ticket holders only, so the notice that remains is about everybody else.
  await screen.findByText(/^Tell your crew, acts and traders\. Write to exhibitors/);
});

test("whoever moves an event to a secret place is asked to tell buyers, who know the old one", async () => {
  const { user } = await openScreen("/event/102/details");
  // The disclosure date lies in 2090, and the location is hidden in the same save that changes the
  // venue, so buyers couldn't learn of the new place by themselves.
  await fill({ "Location Disclosure Date (optional)": "2090-01-01 12:00", "Venue name": "The Tram Depot" });
  await user.click(screen.getByRole("switch", { name: "Hide the location from buyers" }));
  await press("Save Event");
  await screen.findByText(/^When, where or how often people get in has changed/);
});

test("whoever puts a postponed event back on its old day reads that sales outlast it, and is asked to tell buyers", async () => {
  const world = new World();
  // Sales were prolonged for the postponement, and taking the status away leaves that end in
  // place. The two dates are years apart, so the warning is certain to apply.
  const prolonged = { postponedUntil: "2027-01-30 12:00:00", salesEndDate: "2090-01-20 12:00:00" };
  Object.assign(world.events.find("102")!, { flagPostponed: true, ...prolonged });
  await openScreen("/event/102/details", { world });
  await press("Remove Postponed Status");
  // The warning has to stand in the question, before the second press confirms it.
  await screen.findByText(/Ticket sales still end on 20 Jan 2090/);
  await press("Remove Postponed Status", await findDialog());
  await screen.findByText(/The start has changed\. Tell your buyers, and everybody/);
});

test("whoever announces the new day of a postponed event is asked to tell buyers", async () => {
  const world = new World();
  // The new day is already stored but kept hidden, so disclosing it changes no date and must still
  // count as a new start for buyers.
  const hidden = { flagPostponedDateHidden: true, postponedStart: "2090-01-20 19:00:00" };
  Object.assign(world.events.find("102")!, { flagPostponed: true, ...hidden });
  await openScreen("/event/102/details", { world });
  await press("Disclose Event Date");
  // The first press only opens the question; this one carries it out.
  await press("Yes, disclose date", await findDialog());
  await screen.findByText(/The start has changed\. Tell your buyers, and everybody/);
});

test("whoever postpones an event without a new day reads when its sales end, and that the refunds are theirs to make", async () => {
  const { world } = await openScreen("/event/102/details");
  await press("Postpone Event");
  const dialog = await findDialog();
  await fill({ "Postponement banner will be shown until": "2090-03-01" }, dialog);
  (await screen.findByRole("radio", { name: "Refund all tickets" })).click();
  await screen.findByText(/^This only promises refunds/);
  await press("Postpone Event", dialog);
  // Appears after the form's own button was pressed, and a second dialog then asks for
  // confirmation.
  await screen.findByText(/^Ticket sales still end on /);
  await press("Confirm postponement", await findDialog());
  // The sentence may stand in more than one place by now, so one match or more will do.
  await screen.findAllByText(/Refund Policy: Refund all tickets\. This only promises refunds/);
  // The end of sales is an ordinary field of the page. This goes on from the warning to show that
  // it can be changed and saved while the event is postponed.
  await fill({ "Ticket Sales End": "2090-01-20 12:00", "Event Name": "Foxes" });
  await press("Save Event");
  await waitFor(() => expect(world.events.find("102")!.salesEndDate).toBe("2090-01-20 12:00:00"));
});

test("whoever gives an event a new day reads that its own deadline for deposits needs another", async () => {
  const world = new World();
  // The deadline is a fixed time, not one counted from the start, so it can't move along with the
  // new day.
  world.events.change("102", { flagFundlarkEnabled: true, fundlarkDeadlineMode: "specific_time" });
  await openScreen("/event/102/details", { world });
  await press("Postpone Event");
  const dialog = await findDialog();
  const dates = { "New start date (optional)": "2090-02-15 20:00" };
  await fill({ ...dates, "Postponement banner will be shown until": "2090-03-01" }, dialog);
  await press("Postpone Event", dialog);
  await screen.findByText("Update its deposit, location and reminder dates, too.");
});

test("guests who have only said that they come are to hear of a new start and a cancellation, too", async () => {
  const world = new World();
  // Only the flag for guests who replied is set here; the test is about them and not about ticket
  // buyers.
  world.events.change("103", { hasRsvpCustomer: true });
  await openScreen("/event/103/details", { world });
  await fill({ "Start Date": "2090-01-20 13:00", "Event Name": "Comedy Attic" });
  await press("Save Event");
  await screen.findByText(/The start has changed\./);
  // The page's button opens a dialog whose own button has the same name, so the second press is
  // limited to the dialog.
  await press("Cancel Event");
  await press("Cancel Event", await findDialog());
  await screen.findAllByText(/^Tell your guests\./);
});

test("an online event that begins at the same hour of another time zone has another start for its buyers", async () => {
  const world = new World();
  world.events.change("109", { hasSales: true });
  await openScreen("/event/109/details", { world });
  // No date is touched. The hour on the clock stays, but the moment moves: eight in the evening in
  // London and in New York are five hours apart in winter.
  await choose(/^Timezone/, "America/New York");
  await press("Save Event");
  await screen.findByText(/The start has changed\./);
});

// The first row has an account of the event's own under another name. The second has none stored,
// and the notice names Lantern Hall instead.
test.each([
  ["Chess Society", { accountName: "Chess Society" }],
  ["Lantern Hall", {}],
])("an event that goes to another brand may still pay its ticket money to %s", async (account, bankingDetails) => {
  const world = new World();
  world.events.change("101", { flagPaymentDetails: true, bankingDetails });
  const { user } = await openScreen("/event/101/details", { world });
  await user.click(await screen.findByRole("combobox", { name: /^Brand/ }));
  // Takes the last brand in the list, whichever it is; the test needs only another one than the
  // present.
  await user.click((await screen.findAllByRole("option")).at(-1)!);
  await screen.findByText(`Ticket money may still go to ${account}. Check Payout Details.`);
});

test("an event that goes to a sub-brand says that its promoters may earn less", async () => {
  const world = new World();
  // Commission is switched on for brand 10 before the demo brands are added, so that there is
  // something for the promoters to lose.
  world.brands.change("10", { flagEnablePromoterCommission: true });
  addDemoBrands(world);
  const { user } = await openScreen("/event/101/details", { world });
  await user.click(await screen.findByRole("combobox", { name: /^Brand/ }));
  await user.click(await screen.findByRole("option", { name: "Lantern Comedy Club" }));
  await screen.findByText("Its promoters may earn less, or nothing: let them know.");
  // Moving to this sub-brand must not also claim that the team loses access. The line above has
  // already waited for the notices to appear.
  expect(screen.queryByText(/team loses access/)).toBeNull();
});

test("an event's own payout account says that it may get nothing where an account at a provider does", async () => {
  const world = new World();
  world.events.change("105", { flagPaymentDetails: true, bankingDetails: { accountName: "Chess Society" } });
  await openScreen("/event/105/details", { world });
  const notice = await screen.findByText(/^Ticket money may go straight to Northlight instead/);
  // Once the payment method is embedded, the warning no longer applies and must leave the open
  // page after a refresh, without a reload.
  paymentMethods(world).change("3", { is_embedded: true });
  await refresh({ eventId: "105" });
  await waitFor(() => expect(notice.isConnected).toBe(false));
});

test("whoever moves an event with seats reads that they are still the old hall's", async () => {
  const world = new World();
  world.events.change("102", { flagSeatMapAllowed: true });
  await openScreen("/event/102/details", { world });
  await fill({ "Venue name": "The Tram Depot", "Event Name": "Foxes" });
  await press("Save Event");
  // The reminder about the seats is part of the question asked before the new venue is saved.
  expect((await findDialog()).textContent).toContain("Their seats are still those on the present seat map.");
});

test("the new day that a colleague has just announced outlives a postponement without one", async () => {
  const { world } = await openScreen("/event/102/details");
  await press("Postpone Event");
  const dialog = await findDialog();
  // Only the refund text and the banner's end are typed; the new start is left empty on purpose.
  await fill({ "Refund policy text": "Write to us.", "Postponement banner will be shown until": "2090-03-01" }, dialog);
  const theirs = { flagPostponed: true, postponedStart: "2027-02-15 20:00:00", postponedUntil: "2027-02-15 23:00:00" };
  // The colleague postpones the same event while the dialog is open, and gives it a new day.
  world.events.change("102", theirs);
  await refresh({ eventId: "102" });
  await press("Save Changes", dialog);
  await press("Yes, update postponement");
  await press("Keep my changes", dialog);
  // Keeping one's own changes covers the fields that were typed. The start wasn't, so it shows the
  // colleague's 15 February and not the emptiness it had before.
  expect(valueOf(/^New start date/)).toBe("15 Feb 2027 20:00");
  // All three of the colleague's values are still stored, the banner's end included, although the
  // form has another date for it.
  expect(world.events.find("102")).toMatchObject(theirs);
});

test("whoever sets the new day of a match that was broken off reads that its tickets have been used", async () => {
  const world = new World();
  // The match took place in 2020, so its tickets could have been scanned before it was broken off.
  const old = { startDate: "2020-01-08 19:30:00", endDate: "2020-01-08 22:00:00" };
  Object.assign(world.events.find("102")!, { ...old, flagPostponed: true, postponedUntil: "2090-03-01 12:00:00" });
  await openScreen("/event/102/details", { world });
  await press("Update Postponement");
  const dialog = await findDialog();
  await fill({ "New start date (optional)": "2090-02-15 20:00" }, dialog);
  await press("Save Changes", dialog);
  // The advice comes after the new day has been entered and saved.
  await screen.findByText(/^Tickets already checked in need a scanning rule/);
});

test("a house number that is corrected doesn't go to the hall to which a colleague has moved the event", async () => {
  const { world, user } = await openScreen("/event/103/details");
  // This and the switch below are both part of the venue, the group of values that the colleague
  // is about to change.
  await fill({ "Street Number": "11a" });
  await user.click(screen.getByRole("switch", { name: "Disabled access available" }));
  // Spreads the stored venue, so the colleague's version keeps the old street number and differs
  // only in name and street.
  const theirs = { ...world.events.find("103")!.venue, displayName: "The Tram Depot", street: "Station Road" };
  world.events.change("103", { venue: theirs });
  await refresh({ eventId: "103" });
  // The page shows where the colleague has moved the event, so the user can choose between the two
  // versions.
  await screen.findByText(/^The Tram Depot · .*Station Road/);
  await press("Use their version");
  // The number is the stored one and not 11a, which belonged to the old address.
  expect(valueOf(/^Street Number/)).toBe(theirs.streetNumber);
  // Throws unless the switch is off, so it also checks that the second edit was given up.
  screen.getByRole("switch", { name: "Disabled access available", checked: false });
  expect(screen.queryByText(/Yours are not saved yet/)).toBeNull();
});

test("an event that a colleague has just moved isn't postponed to yet another day unasked", async () => {
  const { world } = await openScreen("/event/102/details");
  await press("Postpone Event");
  const dialog = await findDialog();
  const until = { "Postponement banner will be shown until": "2090-03-01" };
  await fill({ "New start date (optional)": "2027-02-15 20:00", ...until }, dialog);
  // Moved without a refresh, so the dialog still works from the old dates when it is confirmed.
  world.events.change("102", { startDate: "2027-02-08 20:00:00", endDate: "2027-02-08 23:00:00" });
  await press("Postpone Event", dialog);
  await press("Confirm postponement", await findDialog());
  await screen.findByText(/^This has changed since you opened it/);
  // The colleague's day is still stored, so the postponement was held back and not written over
  // it.
  expect(world.events.find("102")).toMatchObject({ startDate: "2027-02-08 20:00:00" });
});

test("a postponed event that moves to an earlier day keeps its length", async () => {
  const world = new World();
  // The event is already postponed to 15 February, with an end at 23:00, which the dialog takes
  // up.
  const [postponedStart, postponedEnd] = ["2027-02-15 20:00:00", "2027-02-15 23:00:00"];
  Object.assign(world.events.find("102")!, { flagPostponed: true, postponedStart, postponedEnd });
  await openScreen("/event/102/details", { world });
  await press("Update Postponement");
  await fill({ "New start date (optional)": "", "Refund policy text": "Write to us." });
  // Emptying the start empties the end as well, so no end is left without a start.
  expect(valueOf(/^New end date/)).toBe("");
  await fill({ "New start date (optional)": "2027-02-08 19:30", "Refund policy text": "Call us." });
  // The end comes back together with the start although it wasn't typed: still 23:00, and now on 8
  // February, a week before the old one.
  expect(valueOf(/^New end date/)).toBe("8 Feb 2027 23:00");
});

test("a time typed alone for the end of a postponed event is on its new day", async () => {
  await openScreen("/event/102/details");
  await press("Postpone Event");
  await fill({
    "New start date (optional)": "2027-01-15 20:00",
    "New end date (optional)": "23:30",
    "Refund policy text": "Write to us.",
  });
  // The typed 23:30 had no date. It takes the day of the new start entered just before, 15
  // January, and not the event's old day.
  expect(valueOf(/^New end date/)).toBe("15 Jan 2027 23:30");
});

test("a date that can't be read holds back the save, and is gone once it is mended", async () => {
  const { world } = await openScreen("/event/103/details");
  await fill({ "Event Name": "Comedy Attic", "End Date": "21/1/27 1:00" });
  await press("Save Event");
  // The message quotes the text exactly as it was typed.
  await screen.findByText(/“21\/1\/27 1:00” isn't a date/);
  // The unreadable text stays in the field to be corrected, instead of being replaced by the
  // stored date.
  expect(valueOf(/^End Date/)).toBe("21/1/27 1:00");
  // The valid name in the same form isn't saved either: one bad field holds back the whole save.
  expect(world.events.find("103")?.displayName).not.toBe("Comedy Attic");

  const { endDate = "" } = world.events.find("103")!;
  // Rebuilds what a user would type from the stored end: characters 0 to 10 are the day, 11 to 16
  // the hour and minute. The seconds are left out, yet the stored value must come out the same in
  // the end.
  await fill({ "End Date": `${endDate.slice(0, 10)} ${endDate.slice(11, 16)}` });
  await press("Save Event");
  await waitFor(() => expect(screen.queryByRole("button", { name: "Save Event" })).toBeNull());
  expect(world.events.find("103")).toMatchObject({ displayName: "Comedy Attic", endDate });
});

test("a poster on its way is waited for: neither a save nor leaving loses it", async () => {
  let finish = (_address: string) => {};
  // The upload never ends by itself, so the test can try to leave and to save while it is still
  // under way, and end it when it likes.
  vi.spyOn(storage, "uploadToStorage").mockImplementation(() => new Promise((resolve) => (finish = resolve)));
  const { world, user } = await openScreen("/event/103/details");
  await user.upload(
    await screen.findByLabelText(/poster/i, { selector: "[type=file]" }),
    new File([], "poster.png", { type: "image/png" }),
  );
  await user.click(screen.getByRole("link", { name: "Home" }));
  // Leaving with an upload under way brings up a question, and staying keeps the page with the
  // file.
  await press("Stay", await findDialog());

  await fill({ "Event Name": "Comedy Attic" });
  await press("Save Event");
  await screen.findByText("Wait until the file is uploaded.");
  // The name is held back with the poster: nothing was stored by the press that was told to wait.
  expect(world.events.find("103")?.displayName).not.toBe("Comedy Attic");
  // Ends the upload with the file's address. act lets React take in the result before the next
  // press.
  await act(async () => finish("/media/poster.png"));
  await press("Save Event");
  // The poster is stored under en, the language that was shown when it was chosen.
  await waitFor(() => expect(world.events.find("103")?.imageURLs?.en).toBe("/media/poster.png"));
});

test("whoever saves and leaves at once is asked only if the save fails", async () => {
  const { world, user, failNext } = await openScreen("/event/103/details");
  // Doesn't wait for the answer between the two steps, so the link is clicked while the save may
  // still be running.
  const saveAndLeave = async () => {
    await press("Save Event");
    await user.click(screen.getByRole("link", { name: "Home" }));
  };
  await fill({ "Event Name": "Comedy Attic" });
  // Only the next save fails. The first attempt to leave therefore ends in a question, while the
  // second goes through to the home page unasked.
  failNext(/PATCH .*events/, { status: 500 });
  await saveAndLeave();
  await press("Stay", await findDialog());
  await saveAndLeave();
  await waitFor(() => expect(location.pathname).toBe("/"));
  expect(world.events.find("103")?.displayName).toBe("Comedy Attic");
});

test("a donation typed as 10.000 isn't offered as ten", async () => {
  const { user } = await openScreen("/event/109/details");
  await user.click(await screen.findByRole("switch", { name: "Allow Donations" }));
  await user.click(await screen.findByRole("switch", { name: "Fixed amounts" }));
  const amounts = screen.getByRole("textbox", { name: "Fixed amounts" });
  // The first amount becomes a tag and is shown in pounds. The second is refused, and the last
  // line checks that it stays in the box as typed, to be corrected.
  await user.type(amounts, "12.50{Enter}10.000{Enter}");
  await screen.findByText("£12.50");
  await screen.findByText("Please enter a valid amount");
  expect(amounts).toHaveProperty("value", "10.000");
});

test("an event described in one language alone, which isn't the default, opens with that text", async () => {
  const world = new World();
  // The English text is there but empty, which must count the same as having none. Nobody chooses
  // a language here, so the card has to open in German by itself.
  world.events.change("103", { descriptions: { en: "", de: "<p>Wir brauen ein Helles.</p>" } });
  await openScreen("/event/103/details", { world });
  await screen.findByText("Wir brauen ein Helles.");
});

test("a partner who runs one evening can't take it to a brand of their own", async () => {
  const world = new World();
  // The user is an admin of this event only, but owns another brand, number 17. That ownership
  // must not make the brand a choice here.
  permissions(world).change("10152", { role: "admin" });
  permissions(world).create({ userId: USERS.crew.id, scope: "brand", scopeId: "17", role: "owner", enabled: true });
  const { user } = await openScreen("/event/101/details", { world, as: USERS.crew });
  await user.click(await screen.findByRole("combobox", { name: /^Brand/ }));
  // The list holds the event's present brand and nothing else, so there is nowhere to move it.
  expect(screen.getAllByRole("option").map(({ textContent }) => textContent)).toEqual(["Lantern Hall"]);
  expect(screen.queryByRole("button", { name: "Create Brand" })).toBeNull();
});

// The number says how many of the page's next attempts to read the event fail: none in the first
// row, two in the second.
test.each([
  ["is read again", 0],
  ["can't be read either", 2],
])(
  "whoever types on after the answer to a save is lost meets no other editor, also where the event %s",
  async (_, times) => {
    const { world, failNext } = await openScreen("/event/103/details");
    // Status 0 with isCarriedOut plays a lost answer: the change reaches the stored event, but the
    // page isn't told. The wait for "Gala" below confirms that it arrived.
    failNext(/PATCH .*events/, { status: 0, isCarriedOut: true });
    failNext(/GET .*events\/103/, { status: 0, times });
    await fill({ "Event Name": "Gala" });
    await press("Save Event");
    await waitFor(() => expect(world.events.find("103")?.displayName).toBe("Gala"));
    await fill({ "Event Name": "Gala Night" });
    // The stored event now differs from what the page last read, but only through its own lost
    // save. Taking that for somebody else's edit would stop this second save.
    await press("Save Event");
    await waitFor(() => expect(world.events.find("103")?.displayName).toBe("Gala Night"));
    await waitFor(() => expect(screen.queryByRole("button", { name: "Save Event" })).toBeNull());
    // Comes last, after the save button has gone, so a message about another editor would have had
    // time to appear.
    expect(screen.queryByText(/^Somebody else/)).toBeNull();
  },
);

test("whoever moves an event is asked to tell its buyers, also where the answer to the save was lost", async () => {
  const { failNext } = await openScreen("/event/102/details");
  // The new start is stored although the page sees a failure, so the next save changes the name
  // alone. The notice must still come, which means that the start is compared with the one from
  // before the lost save.
  failNext(/PATCH .*events/, { status: 0, isCarriedOut: true });
  await fill({ "Start Date": "2090-01-20 13:00", "Event Name": "Foxes" });
  await press("Save Event");
  await fill({ "Event Name": "Velvet Foxes" });
  await press("Save Event");
  await screen.findByText(/The start has changed\. Tell your buyers, and everybody/);
});

test("a draft whose save failed is saved by the next press, also where nothing was typed", async () => {
  const { world, failNext, sent } = await openScreen("/event/106/details");
  // The failed save leaves the event a draft. Pressing the button on a draft is itself a change,
  // since it ends the draft, so it must work with nothing typed.
  failNext(/PATCH .*events/, { status: 503 });
  await press("Save Event");
  // Makes sure that the first request has gone out before the second press. Otherwise the failure
  // might be used up by the wrong attempt.
  await waitFor(() => expect(sent(/PATCH .*events/)).toHaveLength(1));
  await press("Save Event");
  await waitFor(() => expect(world.events.find("106")?.flagDraft).toBe(false));
});
