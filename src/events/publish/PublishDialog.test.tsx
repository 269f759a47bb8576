/*
 * Runs the publish dialog inside whole screens against a small world of records. Each test makes
 * its own `World`, so changes don't leak from one to the next. What is changed before `openScreen`
 * is what the page starts out with; what is changed after it shows whether the page or the dialog
 * reads again.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { refreshEvent } from "@/kernel/cache/refresh";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { addOns, ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { paymentMethods } from "../../../local-api/banking/payment-methods/methods.ts";
import { World } from "../../../local-api/world.ts";

// The second value says whether the link to the identity check is expected.
test.each([
  ["verified", false],
  ["unverified", true],
])(
  "the summary tells a %s user of the identity check: %s; its prices say that they include fees",
  async (status, isTold) => {
    const world = new World();
    Object.assign(world.users.find(USERS.owner.id)!, { verifyInfo: { status } });
    // Both rows leave Stripe unconnected, so the user's status is all that differs between them.
    world.events.change("101", { status: "unpublished", flagIsStripeConnected: false });
    await openScreen("/event/101/details", { world });
    await press(/^Publish/);
    const dialog = within(await findDialog());
    // Waits for the inventory to be there, because `queryByRole` below doesn't wait: asked too
    // early, it would find no link whatever the status.
    await screen.findAllByRole("columnheader", { name: "Price (incl. fees)" });
    expect(!!dialog.queryByRole("link", { name: "Verify your identity" })).toBe(isTold);
  },
);

test("the summary says how many come with a table, how often a pass lets in and whose sales are over", async () => {
  const world = new World();
  // Takes the first type of a kind; the `!` relies on the world starting out with a ticket and a
  // table for this event.
  const ofEvent = (kind: string) => ticketTypes(world).all((type) => type.eventId === "101" && type.kind === kind)[0]!;
  const over = { salesEnd: "2020-01-01 05:00:00" };
  // The name says 6 while the fields say 1 to 10, so the line found below can't have come from the
  // name.
  Object.assign(ofEvent("table"), { displayName: "Table for 6", minGuests: 1, maxGuests: 10, ...over });
  Object.assign(ofEvent("ticket"), { displayName: "Saturday", ticketScanRules: [{ period: "day", quantity: 1 }] });
  world.events.change("101", { status: "unpublished" });
  await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  const dialog = within(await findDialog());
  await dialog.findByText(/^1–10 guests/);
  await dialog.findByText(/^Lets in once each day/);
  await dialog.findByText("Sales ended");
});

test("whoever schedules the publishing for after the event reads that nobody can buy by then", async () => {
  const world = new World();
  world.events.change("101", { status: "unpublished" });
  await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  await press("Schedule Publish", await findDialog());
  // The year lies so far ahead that the event, whose dates are left as they are, has ended before
  // it.
  await fill({ "When do you want to publish this event?": "2090-01-20 12:00" });
  await userEvent.tab();
  await screen.findByText("The event is over by then, so nobody can buy tickets.");
});

test("the time of publishing goes out as the event's clocks show it", async () => {
  const world = new World();
  // `change` returns the event, and the first ten characters of a date such as "2090-01-08
  // 18:00:00" are its day. The time chosen below thus falls on the event's own day.
  const day = world.events.change("101", { status: "unpublished" }).startDate!.slice(0, 10);
  const { sent } = await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  await press("Schedule Publish", await findDialog());
  await fill({ "When do you want to publish this event?": `${day} 12:00` });
  await userEvent.tab();
  // "Schedule Publish" names a button in both dialogs. The first press opened the second dialog,
  // so this one is looked for in the last dialog on the page.
  await press("Schedule Publish", (await screen.findAllByRole("dialog")).at(-1));
  await screen.findByText(/^Event scheduled/);
  // The typed 12:00 must arrive as 12:00:00 on the same day, without a shift into another time
  // zone.
  expect(JSON.stringify(sent("PUT /api/events/101/status"))).toContain(`"${day} 12:00:00"`);
});

test("whoever has been verified since the page was opened can publish", async () => {
  const world = new World();
  const owner = world.users.find(USERS.owner.id)!;
  // The page opens with a user who has no verification. The status is set afterwards on the record
  // itself, so the page can't know of it unless the identity is read again.
  owner.verifyInfo = null;
  world.events.change("101", { status: "unpublished", flagIsStripeConnected: false });
  await openScreen("/event/101/details", { world });
  owner.verifyInfo = { status: "verified" };
  await press(/^Publish/);
  const dialog = within(await findDialog());
  await dialog.findAllByRole("columnheader", { name: "Price (incl. fees)" });
  // The link may be there at first, from what the page had read before, so its going is waited
  // for.
  await waitFor(() => expect(dialog.queryByRole("link", { name: "Verify your identity" })).toBeNull());
});

test.each([[500], [0]])(
  "with free tickets and an add-on for %i pence, it says where money goes if any does",
  async (faceValue) => {
    const world = new World();
    // With no payment method left and the brand's banking switched off below, the money has
    // nowhere to go, and the add-on's price alone decides whether that matters.
    for (const { id } of paymentMethods(world).all()) paymentMethods(world).remove(id);
    // Tickets and tables cost nothing here. An add-on at 500 must bring the warning by itself, and
    // at 0 there is nothing to pay out.
    for (const type of ticketTypes(world).all(({ eventId }) => eventId === "101")) type.faceValue = 0;
    for (const addOn of addOns(world).all(({ eventId }) => eventId === "101")) addOn.faceValue = faceValue;
    world.events.change("101", { status: "unpublished" });
    world.brands.change("10", { isBankingEnabled: false });
    await openScreen("/event/101/details", { world });
    await press(/^Publish/);
    const dialog = within(await findDialog());
    await dialog.findAllByRole("columnheader", { name: "Price (incl. fees)" });
    await waitFor(() => expect(!!dialog.queryByRole("link", { name: "Add a payment method" })).toBe(faceValue > 0));
  },
);

test("whoever has nowhere for the money to go is told so before publishing, and where it is afterwards", async () => {
  const world = new World();
  for (const { id } of paymentMethods(world).all()) paymentMethods(world).remove(id);
  world.events.change("101", { status: "unpublished" });
  world.brands.change("10", { isBankingEnabled: false });
  await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  const link = await within(await findDialog()).findByRole("link", { name: "Add a payment method" });
  expect(link.getAttribute("href")).toBe("/brand/10/payments");

  // From here the same world is opened again after each change, to follow where the money goes:
  // held at first, then to the event's own bank details, then to the brand's account.
  await openScreen("/event/101/payment", { world });
  await screen.findByText("We're holding this event's money for you");
  expect(screen.queryByText(/payment method is locked/)).toBeNull();
  const { user } = await openScreen("/brand/10/payments", { world });
  await screen.findByText(/we keep the money and send it once/);
  await user.click(await screen.findByRole("link", { name: "By bank transfer" }));
  await screen.findByLabelText("Account Number");

  world.events.change("101", { bankingDetails: { accountNumber: "55779911" } });
  await openScreen("/event/101/payment", { world });
  await screen.findByText(/the bank account in this event's own payout details/);

  // The brand's own account here gets it before any other.
  world.brands.change("10", { isBankingEnabled: true });
  await openScreen("/event/101/payment", { world });
  // The event still has the bank details set above, so this link also shows that the brand's
  // account comes before them.
  const statement = await screen.findByRole("link", { name: "Open Zeviz" });
  expect(statement.getAttribute("href")).toBe("/brand/10/banking/events/101");
  expect(screen.queryByText("We're holding this event's money for you")).toBeNull();
});

// Two ways of not being on sale at once: waiting for the type before it, or having a start of its
// own that is still to come. The pattern leaves open what stands between "Until" and the hour.
test.each([
  [{ flagAlwaysAvailable: false }, "On sale after the previous type"],
  [{ salesStart: "2090-01-09 02:00:00", salesEnd: "2090-01-09 05:00:00" }, /From 9 Jan 2090, 02:00 · Until .*05:00/],
])("a ticket type that buyers can't choose at once (%j) isn't taken for one that they can", async (times, said) => {
  const world = new World();
  world.events.change("101", { status: "unpublished" });
  const [type] = ticketTypes(world).all(({ eventId, kind }) => eventId === "101" && kind === "ticket");
  ticketTypes(world).change(type!.id, times);
  await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  await within(await findDialog()).findByText(said);
});

test("the summary has the day to which a colleague has moved the event since its page was opened", async () => {
  const world = new World();
  world.events.change("101", { status: "unpublished" });
  await openScreen("/event/101/details", { world });
  // The page has the old date by now, so the new one can reach the dialog only by a fresh reading,
  // which `PublishFlowDialog` starts when it mounts.
  world.events.change("101", { startDate: "2090-01-08 18:00:00" });
  await press(/^Publish/);
  await within(await findDialog()).findByText("8 Jan 2090, 18:00");
});

// The first row meets every condition: a price above 0, cash back not disabled and no sales yet.
// Each other row breaks just one of them.
test.each([
  ["rates of cash back that its first sale will fix", {}, 1200, true],
  ["nothing of cash back where there is none", { flagDisableReferral: true }, 1200, false],
  ["nothing of cash back where tickets are free", {}, 0, false],
  ["nothing of cash back once tickets are sold", { hasSales: true }, 1200, false],
])("the summary tells %s", async (_, change, faceValue, isTold) => {
  const world = new World();
  world.events.change("103", change);
  for (const { id, eventId } of ticketTypes(world).all())
    if (eventId === "103") ticketTypes(world).change(id, { faceValue });
  await openScreen("/event/103/details", { world });
  await press(/^Publish/);
  const dialog = within(await findDialog());
  await dialog.findByRole("table");
  const rates = /: 20% \(3 tickets\), 50% \(6 tickets\) and 100% \(10 tickets\)\./;
  expect(!!dialog.queryByText(rates)).toBe(isTold);
  // Only the first row goes on. Its link must lead to the rates and also close the dialog, which
  // works through the `onClose` that `PublishDialog` passes to the notice as `onLeave`.
  if (!isTold) return;
  await userEvent.click(dialog.getByRole("link", { name: "Change the rates" }));
  await screen.findByLabelText("Tier 1 rebate");
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("whoever has drawn seats, but would sell none, can do so before publishing", async () => {
  const world = new World();
  // The checks at the end read this object, so they rely on `change` handing back the world's own
  // record and not a copy.
  const event = world.events.change("101", { status: "unpublished" });
  await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  const dialog = await findDialog();
  await within(dialog).findByText(/^Tickets are sold without seats/);
  await press("Use the seat map", dialog);
  // Once the notice has gone the flag has been written, so it can be checked without waiting.
  await waitFor(() => expect(within(dialog).queryByText(/^Tickets are sold without seats/)).toBeNull());
  expect(event.flagSeatMapAllowed).toBe(true);
  await press("Publish", dialog);
  await waitFor(() => expect(event.status).toBe("published"));
});

// A country alone doesn't count as an address. With a city beside it, the country is shown too.
test.each([
  [{}, "No address specified"],
  [{ city: "Leeds" }, "Leeds, United Kingdom"],
])("a venue with a name, a country and %j reads %s", async (place, address) => {
  const world = new World();
  const venue = { displayName: "Garage", country: "United Kingdom", ...place };
  world.events.change("101", { status: "unpublished", venue });
  await openScreen("/event/101/details", { world });
  await press(/^Publish/);
  await within(await findDialog()).findByText(address);
});

test("an event that was dated in the year before isn't said to be on sale", async () => {
  const world = new World();
  // The whole event lies in 2020, so its being over has to win against any start of sales.
  world.events.change("101", {
    status: "unpublished",
    startDate: "2020-01-08 19:30:00",
    endDate: "2020-01-08 23:00:00",
  });
  await openScreen("/event/101/details", { world });
  await screen.findByText("The end date has passed, so nobody can buy tickets.");
  await press(/^Publish/);
  // The page carries the same sentence as the dialog, so the second search is kept within the
  // dialog.
  const dialog = within(await findDialog());
  await dialog.findByText("The end date has passed, so nobody can buy tickets.");
  expect(dialog.queryByText("Immediately")).toBeNull();
});

test("an event that buyers can't see yet leads to publishing, which brings the link and the start of sales", async () => {
  const world = new World();
  // The event's sales start on 5 January, but its visible types start on the 7th, and the later
  // day is the one expected after publishing.
  world.events.change("101", {
    status: "unpublished",
    salesStartDate: "2090-01-05 10:00:00",
    endDate: "2090-02-01 23:00:00",
  });
  for (const { id, eventId, flagHidden } of ticketTypes(world).all())
    if (eventId === "101" && !flagHidden) ticketTypes(world).change(id, { salesStart: "2090-01-07 10:00:00" });
  const { user } = await openScreen("/event/101/details", { world });
  // Leaves a change unsaved, so that the dialog has a reason to say what won't be published.
  await fill({ "Event Name": "Not saved yet" });
  await user.click(await screen.findByRole("link", { name: "Publish" }));
  await screen.findByText(/won't be published until you save/);
  await press("Publish", await findDialog());
  const link = await screen.findByRole("link", { name: /\/event\/winter-lights/ });
  expect(link.getAttribute("href")).not.toContain("pk=");
  await screen.findByText("Tickets on sale: 7 Jan 2090, 10:00");
  expect(screen.queryByText(/Buyers can't see this event yet/)).toBeNull();

  world.events.change("101", { flagInvitationsOnly: true });
  // The world was changed directly and not by a request of the page, so the page has to be made to
  // read the event again.
  await refreshEvent("101");
  await screen.findByRole("link", { name: "Send invitations" });
  expect(screen.queryByText(/Send buyers to/)).toBeNull();

  // The event is still by invitation only; being cancelled must take the link away all the same.
  world.events.change("101", { flagCancelled: true });
  await refreshEvent("101");
  await waitFor(() => expect(screen.queryByRole("link", { name: "Send invitations" })).toBeNull());
});
