/*
 * Plays through holds, offers and settlements on the real screens, against a local API whose
 * records live in a World. A test opens an address, presses and fills what a user would, and then
 * checks the text on screen, the stored records or both. Handing the same world to a later
 * openScreen continues with what has happened so far, while signIn acts on a world without a
 * screen, as a colleague or to prepare records. Changes made directly on the stores have to come
 * before the screen or step that is to meet them.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { HOUR } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { venueHolds } from "../../../local-api/venue-operations/holds.ts";
import { venueOffers } from "../../../local-api/venue-operations/offers.ts";
import { venueSettlements } from "../../../local-api/venue-operations/settlements/settlements.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/event-operations";

test("the third in line challenges the first, gets the date once the time is over, and confirms", async () => {
  // Hold 3 starts as the third in line, which is why the rank of 1 at the end proves that it has
  // moved up.
  const { world } = await openScreen(`${PAGE}/holds?hold=3`);
  await press("Challenge the first hold", await findDialog());
  await press("Send the challenge", await findDialog());
  await screen.findByText("The first hold has been challenged.");
  await screen.findByText("Challenge sent");

  // After 49 hours the unanswered challenge has lapsed, so the attention list reports it.
  world.clock.advance(49 * HOUR);
  // The same world again: a new one would know neither the challenge nor the moved clock.
  await openScreen(PAGE, { world });
  await screen.findByText(/^Marlow & the Tides was challenged on .* and didn't answer in time\.$/);
  // Pressed twice, as the button in the list only asks and the one of the same name in the dialog
  // carries it out.
  await press("Give the date to Quay Street Dental");
  await press("Give the date to Quay Street Dental", await findDialog());
  await screen.findByText("Date given to the challenger. They are now the first hold.");

  await openScreen(`${PAGE}/holds?hold=3`, { world });
  await screen.findByText("Moved up to 1st hold");
  await press("Confirm", await findDialog());
  const dialog = await findDialog();
  await within(dialog).findByText("Keep them as backups");
  await press("Confirm", dialog);
  await screen.findByText("Hold confirmed.");
  expect(venueHolds(world).find("3")).toMatchObject({ status: "confirmed", rank: 1 });
});

test("who let a challenge run out can't confirm any more, only give the date away", async () => {
  const world = new World();
  // A time limit in 2020 is long over, so the challenge has lapsed without moving the clock.
  venueHolds(world).change("1", { status: "challenged", challenger_id: 3, respond_by: "2020-01-01T00:00:00Z" });
  await openScreen(`${PAGE}/holds?hold=1`, { world });
  const drawer = await findDialog();
  await within(drawer).findByRole("button", { name: "Give the date to Quay Street Dental" });
  // Checked only after the other button has been found, as an absence proves nothing while the
  // drawer is still loading.
  expect(within(drawer).queryByRole("button", { name: "Confirm" })).toBeNull();

  // The same hold without its challenger, otherwise unchanged: it is still marked as challenged,
  // and yet Confirm has to come back.
  const { challenger_id: _, ...hold } = venueHolds(world).find("1")!;
  await openScreen(`${PAGE}/holds?hold=1`, {
    world,
    // The word boundary keeps the pattern to hold 1; /holds/10 doesn't match.
    before: ({ answerWith }) => answerWith(/^GET .*\/holds\/1\b/, { data: hold }),
  });
  await within(await findDialog()).findByRole("button", { name: "Confirm" });
});

test("the calendar of one space says how many events may need it as well", async () => {
  await openScreen(PAGE);
  // Main Hall is matched by its beginning, so that the option may say more than the name.
  await choose("Show one space", /^Main Hall/);
  await screen.findByText("1 event has no space held, so it isn't shown here.");
});

test("a date is held from its day in the calendar, and a lost answer holds it once", async () => {
  const { world, user, failNext } = await openScreen(PAGE);
  // Counted before anything is sent, to show at the end that two attempts have added one hold.
  const count = venueHolds(world).all().length;
  // The pattern takes the weekday with or without a comma, and several days can match, so the
  // first is used.
  await user.click((await screen.findAllByRole("button", { name: /^Hold \w+,? 25/ }))[0]!);
  const dialog = await findDialog();
  // Sent while empty on purpose: both missing fields have to be named at once.
  await press("Hold this date", dialog);
  await within(dialog).findByText("Choose the space to hold.");
  within(dialog).getByText("Enter who the date is held for.");
  await user.click(within(dialog).getByRole("combobox", { name: /Space/ }));
  await user.click(await screen.findByRole("option", { name: "Terrace" }));
  await fill({ "Held for": "Night Swim" }, dialog);
  // The server carries out the write, but its answer never arrives, so the user sees a failure
  // although the hold exists.
  failNext("POST /api/brand/10/venue-ops/holds", { status: 0, isCarriedOut: true });
  await press("Hold this date", dialog);
  await within(dialog).findByRole("alert");
  // The second attempt must be recognised as the same one; otherwise the hold would be there twice
  // and rank behind itself.
  await press("Hold this date", dialog);
  await screen.findByText("Date held. This is the 1st hold on these dates.");
  expect(venueHolds(world).all()).toHaveLength(count + 1);
});

test("somebody else's change of the same hold leaves what was typed, and it can be saved over theirs", async () => {
  const { world } = await openScreen(`${PAGE}/holds?hold=1`);
  await press("Edit", await findDialog());
  const dialog = await findDialog();
  await fill({ "Contact name": "Liv Aasen" }, dialog);
  // The colleague's change comes while the form is open, and raises the version that the form
  // started from.
  venueHolds(world).change("1", { hold_for: "Marlow", contact_name: "Owen Tasker", version: 2 });
  await press("Save", dialog);
  await within(dialog).findByText(/^Someone else saved this while you were editing/);
  await press("Save my changes over theirs", dialog);
  await screen.findByText("Hold updated.");
  // Both changes survive: the colleague's hold_for, which wasn't touched in the form, and the
  // contact name that was typed over theirs.
  expect(venueHolds(world).find("1")).toMatchObject({ hold_for: "Marlow", contact_name: "Liv Aasen" });
});

test("a page left open neither releases what a colleague has confirmed nor takes the event off that they linked", async () => {
  const { world } = await openScreen(`${PAGE}/holds?hold=8`);
  const colleague = signIn(USERS.admin, world);
  // A function, so that each check reads the record as it is by then.
  const hold = () => venueHolds(world).find("8");
  await press("Confirm", await findDialog());
  // The event is linked after the question has opened. Confirming goes through all the same, and
  // must not put back the empty link that the open page knows.
  await colleague.patch("brand/10/venue-ops/holds/8", { event_id: 101 });
  await press("Confirm", await findDialog());
  await screen.findByText("Hold confirmed.");
  expect(hold()).toMatchObject({ status: "confirmed", event_id: 101 });
  await press("Release", await findDialog());
  // Even a changed contact name is enough to stop the release, as the page then asks about a hold
  // that is no longer the one it shows.
  await colleague.patch("brand/10/venue-ops/holds/8", { contact_name: "Tobias" });
  await press("Release", await findDialog());
  await screen.findByText(/^Someone else just changed this/);
  expect(hold()).toMatchObject({ status: "confirmed" });
});

test("whoever is about to confirm a hold reads for which room, and who holds the date first by now", async () => {
  const { world } = await openScreen(`${PAGE}/holds?hold=2`, { sendsNamedOnly: true });
  await press("Confirm", await findDialog());
  // Found by its name, which has to say both who the hold is for and which room it takes.
  const question = await screen.findByRole("dialog", { name: "Confirm Harbour Choir at Main Hall" });
  await within(question).findByText("Keep them as backups");
  await screen.findByText("The first hold on this space on these dates is for Marlow & the Tides.");
  await press("Cancel");
  // The first hold is confirmed behind the open page. Asking again has to show this instead of
  // repeating what was read before.
  await signIn(USERS.admin, world).post("brand/10/venue-ops/holds/1/confirm", {});
  await press("Confirm", await findDialog());
  await screen.findByText("This space is already confirmed for Marlow & the Tides on these dates.");
});

test("a hold that lapses says that its event loses the space", async () => {
  const world = new World();
  // Only a hold with an event gets the second sentence, so the link is added before the screen
  // opens.
  venueHolds(world).change("1", { event_id: 101 });
  await openScreen(PAGE, { world });
  await screen.findByText(/^Marlow & the Tides's hold at Main Hall lapses .*\. Its event then loses this space\.$/);
});

test("a show without a settlement is settled from the list of what needs attention", async () => {
  const world = new World();
  // A copy of an existing offer keeps the fields that don't matter here valid. Its status is
  // expired, and still the dialog has to name the performer as one without an answer.
  venueOffers(world).add({
    ...venueOffers(world).all()[0]!,
    id: "dj",
    event_id: 107,
    status: "expired",
    performer_name: "DJ Marigold",
  });
  await openScreen(PAGE, { world });
  // The list starts with a single row, so the rest has to be unfolded before the supper can be
  // found.
  await press(/^And \d+ more$/);
  const supper = await screen.findByText(/^Harvest Supper ended on .* and has no settlement yet\.$/);
  await press("Settle", supper.closest("li")!);
  await screen.findByText(/^Not counted, as the offer has no answer yet: DJ Marigold\./);
  await press("Start the settlement", await findDialog());
  // Once settled, the show has to leave the list by itself, without the page being opened again.
  await waitFor(() => expect(screen.queryByText(/^Harvest Supper ended on/)).toBeNull());
});

// The typed 500 becomes 50,000 cents, and the sign follows the wrong amount. A fee of 0 has no
// sign, so its kind makes it a cost: -50,000. A fee of 12,345 is above zero and stays there:
// 50,000.
test.each([
  ["a fee of nothing", 0, /^-?£0\.00$/, -50_000],
  ["a fee that came back", 12_345, "£123.45", 50_000],
])("%s is corrected on its own side of the settlement", async (_, cents, shown, corrected) => {
  const world = new World();
  const settlement = venueSettlements(world).all(({ lines }) => lines[0]?.currency === "GBP")[0]!;
  const fee = settlement.lines.find(({ kind }) => kind === "deal")!;
  // Changes the stored line itself, which is why it has to happen before the screen loads it.
  fee.amount_cents = cents;
  await openScreen(`${PAGE}/settlements?settlement=${settlement.id}`, { world });
  const amount = await within(await findDialog()).findByText(shown);
  await press("Reverse this line", amount.closest("li")!);
  const dialog = await findDialog();
  await fill({ "What was wrong?": "Forgotten", "The right amount": "500" }, dialog);
  await press("Reverse this line", dialog);
  // The correction is added as the last line, under the label of the fee that it corrects.
  await waitFor(() => expect(settlement.lines.at(-1)).toMatchObject({ label: fee.label, amount_cents: corrected }));
  const correction = (await screen.findByText("Forgotten")).closest("li")!;
  // The correct amount can't be reversed in turn: its line has no button.
  expect(within(correction).queryByRole("button")).toBeNull();
});

test("a settlement is headed by the deal of its own performer, also where others played for a share", async () => {
  const { world, post } = signIn();
  const offerOf = (name: string) => venueOffers(world).all(({ performer_name }) => performer_name === name)[0]!;
  // Another act at the same show now plays for 70 percent of the gross. The heading must not pick
  // up these terms.
  Object.assign(offerOf("Orchid & Iron"), { deal_kind: "percentage", backend_percent: 70, backend_basis: "gross" });
  // The settlement is made for Juniper Vale's offer, so the fixed fee of £1,800.00 is what the
  // heading has to show.
  await post("brand/10/venue-ops/settlements", { event_id: 101, offer_id: Number(offerOf("Juniper Vale").id) });
  const { id } = venueSettlements(world).all(({ event_id }) => event_id === 101)[0]!;
  await openScreen(`${PAGE}/settlements?settlement=${id}`, { world });
  await screen.findByText("Juniper Vale · £1,800.00 · Version 1");
});

test("a settlement says which bonuses were agreed beside the fee, until the fee was raised by them", async () => {
  const { world, post } = signIn();
  const deal = { performer_name: "Paper Comets", event_id: 111, show_date: "2026-11-17", guarantee_cents: 30_000 };
  const { data: offer } = await post("brand/10/venue-ops/offers", { ...deal, bonuses: "£50 at 200 sold" });
  // One after the other, as an offer has to be sent before it can be accepted.
  for (const step of ["send", "accept"]) await post(`brand/10/venue-ops/offers/${offer.id}/${step}`);
  const { data: first } = await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: offer.id });
  await openScreen(`${PAGE}/settlements?settlement=${first.id}`, { world });
  const fee = await screen.findByText("The agreed fee is £300.00. Bonuses: £50 at 200 sold");
  await press("Reverse this line", fee.closest("li")!);
  await fill({ "The right amount": "350" }, await findDialog());
  await press("Reverse this line", await findDialog());
  // £350 as a cost is -35,000 cents. Waiting for it makes sure that the correction is stored
  // before the show is settled again.
  await waitFor(() => expect(venueSettlements(world).find(first.id)!.lines.at(-1)?.amount_cents).toBe(-35_000));
  const { data: second } = await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: offer.id });
  await openScreen(`${PAGE}/settlements?settlement=${second.id}`, { world });
  // The text has to match as a whole, so a sentence about bonuses left behind the fee would fail
  // here.
  await screen.findByText("The agreed fee is £350.00.");
});

/**
 * Lines without a calculation, be it null or absent, are simply no share.
 */
const isShare = ({ calculation }: { calculation?: { code: string } | null }) => calculation?.code === "deal_versus";

test("whoever corrects what a show took reads who may get a share of it", async () => {
  const world = new World();
  // Any settlement with such a line will do; the label of the share is read from the record
  // instead of being written out.
  const { id, lines } = venueSettlements(world).all((settlement) => settlement.lines.some(isShare))[0]!;
  await openScreen(`${PAGE}/settlements?settlement=${id}`, { world });
  const sales = await within(await findDialog()).findByText(/^Sales of/);
  await press("Reverse this line", sales.closest("li")!);
  // The sales line is the one being reversed, but the warning has to name the share that was
  // worked out from it.
  const share = lines.find(isShare)!.label;
  await within(await findDialog()).findByText(`Check these lines too, as they may be a share of this one: ${share}.`);
});

test("a show that is settled again says whose corrected share it has worked out anew", async () => {
  const { world, post } = signIn();
  const { id, event_id, lines } = venueSettlements(world).all((settlement) => settlement.lines.some(isShare))[0]!;
  const { id: line_id, label } = lines.find(isShare)!;
  // The share is corrected by hand in the first version, which the next one won't take over.
  await post(`brand/10/venue-ops/settlements/${id}/reverse`, { line_id, amount_cents: -100_000 });
  const takings = { sectionKey: "ticket_sales", label: "Cash", amountCents: 50_000, currency: "GBP" };
  // New takings of £500.00 come in before the show is settled again, so the share is worked out
  // from other figures.
  await post(`event/${event_id}/intelligence/budget/actuals`, takings);
  const { data } = await post("brand/10/venue-ops/settlements", { event_id, offer_id: null });
  await openScreen(`${PAGE}/settlements?settlement=${data.id}`, { world });
  await screen.findByText(`Version 1 had corrections that aren't in this one. Check these lines: ${label}.`);
});

test("a settlement says that its show was settled again since, and is corrected there", async () => {
  const { world, post } = signIn();
  // Settled twice in a row, first without an offer and then with one. Both count as versions of
  // the same show, so the first is replaced.
  for (const offer_id of [null, 4]) await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id });
  const { id } = venueSettlements(world).all(({ event_id }) => event_id === 111)[0]!;
  const { user } = await openScreen(`${PAGE}/settlements?settlement=${id}`, { world });
  await screen.findByText("This show has been settled again since. Version 2 is the one that counts.");
  // A replaced settlement can be read but not corrected; its link leads to the one where the
  // buttons are.
  expect(screen.queryByRole("button", { name: "Reverse this line" })).toBeNull();
  await user.click(screen.getByRole("link", { name: "Open the settlement" }));
  await screen.findAllByRole("button", { name: "Reverse this line" });
});

test("a link to one event's holds shows only those, until the filters are cleared", async () => {
  await openScreen(`${PAGE}/holds?event=102`);
  const table = await screen.findByRole("table", { name: "Holds" });
  // Waits for a row that belongs to the event, so that the absence checked next isn't just an
  // unfilled table.
  await within(table).findByText("Confirmed");
  expect(within(table).queryByText("Harbour Choir")).toBeNull();
  await press("Clear filters");
  await screen.findByText("Harbour Choir");
});

test("the server's reason for a refusal is shown as it comes", async () => {
  await openScreen(`${PAGE}/holds?hold=5`);
  await press("Confirm", await findDialog());
  // The first press opened the question, this one sends it and is refused.
  await press("Confirm", await findDialog());
  await screen.findByText("These dates are confirmed for The Velvet Foxes. Release that booking first.");
});

test("who may only look has no buttons; a brand without spaces is asked for its first, whatever the tab is called", async () => {
  await openScreen(`${PAGE}/holds?hold=1`, { as: USERS.platformStaff });
  const drawer = await findDialog();
  await within(drawer).findByText("Marlow & the Tides");
  expect(within(drawer).queryByRole("button", { name: "Confirm" })).toBeNull();
  // Found missing after the hold has loaded, so neither the drawer nor the page around it offers
  // an action.
  expect(screen.queryByText("Hold a date")).toBeNull();

  const world = new World();
  // Neither the unknown tab nor the impossible event id may keep the page from opening.
  await openScreen("/brand/17/event-operations/nonsense?event=-3", { world });
  await screen.findByText("Add your first space");
  await press("Add a space");
  await fill({ Name: "Stalls" }, await findDialog());
  await press("Save", await findDialog());
  // The request for a first space goes away once there is one.
  await waitFor(() => expect(screen.queryByText("Add your first space")).toBeNull());
});
