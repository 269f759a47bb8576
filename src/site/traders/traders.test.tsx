/*
 * Drives an event's traders screen as an organiser, a crew member or a visitor would, against a
 * local API whose records live in a `World`. Tests typically open the screen, open a trader's
 * drawer, press through its dialogs, and then compare what the page says with what the world
 * holds. Some prepare the world before the screen opens; others change it while a drawer is open,
 * as a colleague would, so that the page holds an old version. Two tests call the API without a
 * page, and one checks a plain function. Names, ids and amounts rest on the seeded records, so a
 * change to the seed can break expectations here.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { links } from "../../../local-api/portals/links.ts";
import { USERS } from "../../../local-api/seed.ts";
import { deliveryBookings } from "../../../local-api/site/arrivals/deliveries.ts";
import { mapPlaces } from "../../../local-api/site/map-places.ts";
import { listedTraders, listingOf } from "../../../local-api/site/trader-directory.ts";
import { traders } from "../../../local-api/site/traders.ts";
import { loadInSlots, vehicleBookings } from "../../../local-api/site/traders/load-in.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { papersToChase, traders as sentTraders } from "../traders";

/**
 * Tests append `view`, `show`, `filter` or `search` to this address to start on another part of
 * the screen.
 */
const ADDRESS = "/event/101/management/traders";

/**
 * Finds the trader by the exact text of their name, which must be on the page once: `findByText`
 * rejects when there are several matches as well as when there are none. The drawer is a dialog
 * named after the trader, so waiting for it also proves that the right one has opened.
 */
async function openTrader(name: string) {
  const row = await screen.findByText(name);
  row.click();
  return screen.findByRole("dialog", { name });
}

test("an application is accepted, and the trader told in the organiser's words", async () => {
  const { world } = await openScreen(ADDRESS);
  // The drawer and the question both have an "Approve" button, so each press is told where to
  // look.
  await press("Approve", await openTrader("Dough & Co"));
  const question = await screen.findByRole("dialog", { name: "Approve Dough & Co?" });
  await fill({ Message: "Come at eight." }, question);
  await press("Approve", question);
  await screen.findByText("Dough & Co is approved");
  expect(lastMessageTo(world, "maisie@dough-co.example")).toMatchObject({
    subject: "Your place at Winter Lights: Opening Night",
    text: "Come at eight.",
  });
  // The drawer stays, and now has the pitch.
  expect(await screen.findByText("Not on the site map yet.")).toBeTruthy();
});

test("whoever approves an application reads that the event is cancelled", async () => {
  const world = new World();
  world.events.change("101", { flagCancelled: true });
  await openScreen(ADDRESS, { world });
  const drawer = await openTrader("Dough & Co");
  await press("Decline", drawer);
  const refusal = await screen.findByRole("dialog", { name: "Decline Dough & Co?" });
  // The warning belongs to approval alone. The refusal is awaited first, so its absence is judged
  // in a dialog that is already there.
  expect(within(refusal).queryByText("Your event is cancelled")).toBeNull();
  await press("Cancel", refusal);
  await press("Approve", drawer);
  // `getByText` throws when the text is missing, so this line is the check itself, without an
  // `expect`.
  within(await screen.findByRole("dialog", { name: "Approve Dough & Co?" })).getByText("Your event is cancelled");
});

test("whoever looks for a trader who has a pitch already sees under which tab they are", async () => {
  const { user } = await openScreen(ADDRESS);
  await fill({ "Search traders": "Ember" });
  // Waiting for the empty result makes sure that the search has taken effect before the tab is
  // looked for by its count.
  await screen.findByText(/^No trader matches/);
  await user.click(screen.getByRole("tab", { name: "Trading (1)" }));
  await openTrader("Ember & Ash Pizza");
});

// The paper goes through the same schema as an answer from the server, so this covers the parsing
// as well as `papersToChase`. Comparing arrays with `toMatchObject` also compares their length:
// the paper must neither be dropped nor doubled.
test("a paper that is only asked for is owed also without an id", () => {
  const paperwork = [{ label: "Food hygiene", status: "missing" }];
  expect(papersToChase(parse(sentTraders.of, { id: 1, paperwork }).paperwork)).toMatchObject(paperwork);
});

test("whoever has chosen no pitch fee doesn't pass for somebody with nothing to pay", async () => {
  await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Quayside Brewing bar");
  expect(within(drawer).getByText("No fee")).toBeTruthy();
  // `textContent` joins the label and its value without a space. A dash means that nothing has
  // been chosen, which must read differently from the "No fee" option.
  expect(within(drawer).getByText("Pitch fee").parentElement?.textContent).toBe("Pitch fee—");
});

test("a pitch that somebody has is taken from them only when the organiser says so", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Churro Club");
  // Looks the pitch up anew at each call, by the trader's id, and gives undefined for a trader who
  // has none. That lets the same helper check the state before, during and after a move.
  const pitchOf = (id: number) => mapPlaces(world).all(({ sales_vendor_id }) => sales_vendor_id === id)[0]?.name;
  const churros = Number(traders(world).all(({ business_name }) => business_name === "Churro Club")[0]!.id);

  await choose("Pitch to give them", "Pitch A1 · Ember & Ash Pizza", drawer);
  await press("Place Churro Club on Pitch A1", drawer);
  const question = await screen.findByRole("dialog", { name: "Pitch A1 is taken" });
  // Asking must change nothing yet: the churros get the pitch only after "Put them there".
  expect(pitchOf(churros)).toBeUndefined();
  within(question).getByText(/Let them know/);
  await press("Put them there", question);
  await within(drawer).findByText("On Pitch A1 in Food yard");
  // Trader 1 is Ember & Ash Pizza, who had Pitch A1. The move must take it from them as well as
  // give it to Churro Club.
  expect([pitchOf(churros), pitchOf(1)]).toEqual(["Pitch A1", undefined]);
  await screen.findByText("Churro Club is on Pitch A1");
  // Nobody is named beside Pitch A5 in the list, and placing the trader there goes through without
  // a question. The drawer moves them straight from one pitch to the other.
  await choose("Pitch to give them", "Pitch A5", drawer);
  await press("Place Churro Club on Pitch A5", drawer);
  await screen.findByText("Churro Club is on Pitch A5. Let them know, as they may not be told automatically.");

  await press("Take off the pitch", drawer);
  // The same label is on the drawer's button and on the one that confirms, so the second press is
  // confined to the question.
  await press("Take off the pitch", await screen.findByRole("dialog", { name: "Take Churro Club off their pitch?" }));
  await within(drawer).findByText("Not on the site map yet.");
  expect(pitchOf(churros)).toBeUndefined();
});

test("an accepted trader who drops out leaves their pitch, and the gate waits for them no more", async () => {
  const { world, user } = await openScreen(`${ADDRESS}?view=pitches`);
  // Serves both the map's places and the delivery bookings, as both refer to a trader by
  // `sales_vendor_id`.
  const isTheirs = ({ sales_vendor_id }: { sales_vendor_id: number | null }) => sales_vendor_id === 1;
  // Shows that there is a delivery to begin with; otherwise the empty list at the end would prove
  // nothing about it.
  expect(deliveryBookings(world).all(isTheirs)).toHaveLength(1);
  await press("More actions: Ember & Ash Pizza", await openTrader("Ember & Ash Pizza"));
  await user.click(await screen.findByRole("menuitem", { name: "Decline" }));
  await press("Decline", await screen.findByRole("dialog", { name: "Decline Ember & Ash Pizza?" }));
  await screen.findByText("Ember & Ash Pizza is declined");
  expect(lastMessageTo(world, traders(world).find("1")!.email!)?.text).toContain("you no longer have a place");
  expect([...mapPlaces(world).all(isTheirs), ...deliveryBookings(world).all(isTheirs)]).toEqual([]);
});

test("a trader who has withdrawn by mistake can be taken back, but neither declined nor put on the waiting list", async () => {
  const { world } = await openScreen(`${ADDRESS}?show=all`);
  const drawer = await openTrader("Waffle House on Wheels");
  // The drawer is already open here, so `queryByRole` can look at once, and null means that the
  // button isn't offered.
  for (const name of ["Decline", "Waiting list"]) expect(within(drawer).queryByRole("button", { name })).toBeNull();
  await press("Approve", drawer);
  await press("Approve", await screen.findByRole("dialog", { name: "Approve Waffle House on Wheels?" }));
  await screen.findByText("Waffle House on Wheels is approved");
  // One trader is still withdrawn: approving Waffle House on Wheels must leave the other's status
  // alone.
  expect(traders(world).all(({ status }) => status === "withdrawn")).toHaveLength(1);
});

test("the prices of a trader without a pitch fee are in the event's currency", async () => {
  const world = new World();
  world.events.change("101", { currency: { currency: "EUR", decimal_places: 2, symbol: "€" } });
  const [trader] = traders(world).all(({ business_name }) => business_name === "Quayside Brewing bar");
  // Set before the screen opens, so the first load has it. With two decimal places, 450 cents read
  // as €4.50, although this trader has no fee from which a currency could be taken.
  trader!.products = [{ id: 1, name: "Soup", price_cents: 450 }];
  await openScreen(`${ADDRESS}?view=pitches`, { world });
  await within(await openTrader("Quayside Brewing bar")).findByText("Soup €4.50");
});

test("a pitch that a colleague renames can be given by its new name", async () => {
  const { world, sent } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Churro Club");
  // The page must have asked for the stream of changes before the colleague renames the pitch, or
  // the rename could happen before anything is listening for it.
  await waitFor(() => expect(sent("intelligence/stream")).toHaveLength(1));
  const [pitch] = mapPlaces(world).all(({ name }) => name === "Pitch A5");
  // The rename is sent with the pitch's present version, as a colleague with an up-to-date page
  // would send it.
  const changes = { name: "Pitch Z9", expected_version: pitch!.version };
  await signIn(USERS.producer, world).patch(`event/101/site-map/items/${pitch!.id}`, changes);
  await choose("Pitch to give them", "Pitch Z9", drawer);
  await press("Place Churro Club on Pitch Z9", drawer);
  await within(drawer).findByText("On Pitch Z9 in Food yard");
});

test("a pitch that a colleague has given away a moment ago is taken from a trader with a name", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Churro Club");
  // Pitch A5 is chosen while it is still free. The colleague's request below gives it to Green Pan
  // before the button is pressed, so the page acts on what it knew earlier.
  await choose("Pitch to give them", "Pitch A5", drawer);
  const [pitch] = mapPlaces(world).all(({ name }) => name === "Pitch A5");
  const [other] = traders(world).all(({ business_name }) => business_name === "Green Pan");
  // Placing a trader touches two records, so the request carries the versions of both the trader
  // and the pitch.
  const versions = { expected_version: other!.version, item_version: pitch!.version };
  const colleague = signIn(USERS.producer, world);
  await colleague.post(`event/101/sales-vendors/${other!.id}/place`, { map_item_id: Number(pitch!.id), ...versions });
  await press("Place Churro Club on Pitch A5", drawer);
  const question = await screen.findByRole("dialog", { name: "Pitch A5 is taken" });
  // The page can't have known this name when the pitch was chosen, so the question must draw on
  // newer data than the list did.
  within(question).getByText(/On this pitch now: Green Pan/);
  await press("Put them there", question);
  await within(drawer).findByText("On Pitch A5 in Food yard");
});

test("whoever may not run the event reads the list", async () => {
  await openScreen(ADDRESS, { as: USERS.crew });
  // Opening the drawer first proves that crew can read the list, and that it has loaded before
  // buttons are found missing.
  const drawer = await openTrader("Dough & Co");
  expect(within(drawer).queryByRole("button", { name: "Approve" })).toBeNull();
  expect(screen.queryByRole("button", { name: "Add a trader" })).toBeNull();
});

test("applications are open for as long as the organiser wants, and a trader can be added by hand", async () => {
  const { world } = await openScreen(ADDRESS);
  await press("Set up trading");
  const setup = await screen.findByRole("dialog", { name: "Set up trading" });
  await press("Open applications", setup);
  await press("Close applications", setup);
  await screen.findByText("Applications are closed.");
  await press("Close", setup);

  await press("Add a trader");
  const form = await screen.findByRole("dialog", { name: "Add a trader" });
  await fill({ "Business name": "Soup Stop", "Power needed (amps)": "16" }, form);
  await press("Add trader", form);
  // The record is polled for, since the request may still be under way after the press. The typed
  // "16" must be stored as a number, and a trader added by hand is approved from the start, with
  // no application to decide.
  await waitFor(() =>
    expect(traders(world).all(({ business_name }) => business_name === "Soup Stop")).toMatchObject([
      { power_amps: 16, status: "approved" },
    ]),
  );
  // Nobody clicks on the new trader: their drawer must open by itself, with the insurance already
  // in it.
  within(await screen.findByRole("dialog", { name: "Soup Stop" })).getByText("Public liability insurance");
});

test("what traders pay, agree to and are sent is set up once", async () => {
  const { sent } = await openScreen("/event/105/management/traders");
  await press("Set up fees");
  const setup = await screen.findByRole("dialog", { name: "Set up trading" });
  await press("Add a fee", setup);
  const fee = await screen.findByRole("dialog", { name: "Add a fee" });
  // A deposit of 120 on a price of 100 is refused, and the dialog stays open with its error.
  // Lowering the deposit to 20 in the same dialog is then enough to save the fee.
  await fill({ Name: "Food pitch", Price: "100", Deposit: "120" }, fee);
  await press("Save", fee);
  await within(fee).findByText("The deposit can't be higher than the price.");
  await fill({ Deposit: "20" }, fee);
  await press("Save", fee);
  await within(setup).findByText("£100.00 · Deposit £20.00");

  await press("Add a fee", setup);
  const extra = await screen.findByRole("dialog", { name: "Add a fee" });
  // The deposit and the share are filled in before the fee is made an extra. Neither applies to an
  // extra, so what was typed must be sent as null rather than carried along unseen.
  await fill({ Name: "Table", Price: "10", Deposit: "5", "Share of sales (%)": "5" }, extra);
  await choose("What it is for", "An extra", extra);
  await press("Save", extra);
  await within(setup).findByText("£10.00");
  // `at(-1)` takes the latest request, as the pitch fee above was sent to the same address.
  expect(sent("trade-setup/fees").at(-1)).toMatchObject({ kind: "extra", deposit_cents: null, share_percent: null });

  await press("Terms and emails", setup);
  await press("Edit terms and emails", setup);
  const terms = await screen.findByRole("dialog", { name: "Terms and emails" });
  await fill({ "Trading terms": " No glass. " }, terms);
  await press("Save", terms);
  await within(setup).findByText("No glass.");
  // `toEqual` on the whole list allows one request with exactly these fields. The spaces typed
  // around the terms are gone by then.
  expect(sent("trade-setup/settings")).toEqual([
    { contract_terms: "No glass.", email_templates: {}, expected_version: 1 },
  ]);
});

test("a trader isn't invoiced for more than the page says, after a colleague has raised the price", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("North Quay Cider");
  within(drawer).getByText("Deposit: £80.00");
  const { patch } = signIn(USERS.admin, world);
  // 10,000 cents are £100.00, while the open drawer still says £80.00. The fee's version moves on
  // without the page having a part in it.
  await patch("event/101/trade-setup/fees/1012", { deposit_cents: 10_000, expected_version: 1 });
  await press("Send invoice", drawer);
  await within(drawer).findByText("Deposit: £100.00");
  // The first press must send nothing and show the new amount instead. The second press then
  // agrees to a figure that the organiser has seen, and that figure is in the subject of the
  // email.
  expect(lastMessageTo(world, "rob@north-quay-cider.example")).toBeUndefined();
  await press("Send invoice", drawer);
  await within(drawer).findByText("To pay");
  expect(lastMessageTo(world, "rob@north-quay-cider.example")?.subject).toMatch("£100.00");
});

test("load-in times are the event's own, and stay while a vehicle comes then", async () => {
  const world = new World();
  // Moves a vehicle's booking to slot 3 before the page loads, so that this time has a booking to
  // count.
  vehicleBookings(world).change("1", { load_in_slot_id: 3 });
  world.events.change("101", { timezone: "America/New_York" });
  await openScreen(ADDRESS, { world });
  await press("Set up trading");
  const setup = await screen.findByRole("dialog", { name: "Set up trading" });
  await press("Load-in", setup);
  // The hours are shown in the event's zone, whatever the zone of the machine that runs the test.
  // New York is five hours behind UTC in winter, so 03:00 there is 08:00 UTC.
  await within(setup).findByText(/03:00 – .*05:00 · Food and drink, yard gate/);
  within(setup).getByText("Booked 1 of 8");
  expect(within(setup).queryByText("Booked 0 of 8")).toBeNull();
});

test("a load-in time that traders have booked gets another hour, and keeps its places", async () => {
  const { world, sent } = await openScreen(ADDRESS);
  const [slot] = loadInSlots(world).all(({ eventId }) => eventId === "101");
  const { starts_at, ends_at } = slot!;
  await press("Set up trading");
  const setup = await screen.findByRole("dialog", { name: "Set up trading" });
  await press("Load-in", setup);
  const row = (await within(setup).findByText("Booked 6 of 8")).closest("li")!;
  within(row).getByText("Traders have booked this time, so it can't be removed.");
  await press("Edit", row);
  const dialog = await screen.findByRole("dialog", { name: "Edit load-in time" });
  within(dialog).getByText("Traders have booked this time: let them know.");
  // Six traders have booked, so five places are too few: the dialog stays open, and the next
  // `fill` corrects the number in it.
  await fill({ "How many traders": "5" }, dialog);
  await press("Save", dialog);
  // The first eleven characters of an ISO date end with its "T", which becomes a space:
  // "2030-01-05T" turns into "2030-01-05 ", and with the clock added "2030-01-05 23:00".
  await fill({ "How many traders": "6", Ends: ends_at.slice(0, 11).replace("T", " ") + "23:00" }, dialog);
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog", { name: "Edit load-in time" })).toBeNull());
  // One request in all, so the five places were never sent. The unchanged start isn't in it
  // either. The pattern takes 22 or 23 as the hour, since the time is sent after conversion from
  // the event's zone, which may be an hour ahead of UTC.
  expect(sent("load-in-slots")).toEqual([{ capacity: 6, ends_at: expect.stringMatching(/ 2[23]:00:00$/) }]);
  expect(loadInSlots(world).find(slot!.id)).toMatchObject({ starts_at, capacity: 6 });
});

test("a load-in time starts an hour later, but not after its end", async () => {
  const { world, patch } = signIn();
  const { id, ends_at } = loadInSlots(world).all(({ eventId }) => eventId === "101")[0]!;
  // Puts the start on the day on which the slot ends, so that the clock alone decides whether it
  // comes before the end.
  const start = (clock: string) =>
    patch(`event/101/trade-setup/load-in-slots/${id}`, { starts_at: `${ends_at.slice(0, 10)}T${clock}:00.000Z` });
  expect((await start("09:00")).status).toBe(200);
  // The error is put on `ends_at`, although `starts_at` is the field that was sent.
  expect((await start("11:00")).fields).toEqual({ ends_at: "Must be after the start" });
});

test("people see a listing as it was until its change is published, and not at all once it is hidden", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=directory`);
  // Reads what the public directory gives, not the draft in the drawer. It is undefined once the
  // trader isn't listed, which the last line relies on.
  const wine = () => listedTraders(world, "101").find(({ name }) => name === "Mulled")?.description;
  const drawer = await openTrader("Mulled");
  within(drawer).getByText(/hot apple juice/);
  // The drawer already shows the new text while the public still gets the old one.
  expect(wine()).toBe("Mulled wine");
  await press("Publish", drawer);
  await waitFor(() => expect(wine()).toContain("hot apple juice"));

  // It has left the listings to review, and is still open.
  await press("Hide from the directory", drawer);
  await press(
    "Hide from the directory",
    await screen.findByRole("dialog", { name: "Hide Mulled from the directory?" }),
  );
  await within(drawer).findByText("Hidden");
  expect(wine()).toBeUndefined();
});

test("a name that isn't among the listings to review doesn't read as if there were none", async () => {
  await openScreen(`${ADDRESS}?view=directory&search=Safron`);
  await screen.findByRole("heading", { name: "No results found" });
  // The same search under another filter, since both lists must blame the search rather than claim
  // to be empty.
  await openScreen(`${ADDRESS}?view=directory&filter=not_listed&search=Safron`);
  await screen.findByRole("heading", { name: "No results found" });
});

test("once a trader has been removed, the directory has the others, and their own page has been stopped", async () => {
  const client = signIn();
  const { version } = traders(client.world).find("1")!;
  await client.delete(`event/101/sales-vendors/1?expected_version=${version}`);
  // The array's length counts too, so trader 2 must be the one listing left. The link checked
  // below must stop working through the removal alone, as nobody stops it by hand.
  expect((await client.get("event/101/trader-directory?filter=published")).data).toMatchObject([
    { sales_vendor_id: 2 },
  ]);
  expect((await client.get("links/trader/demo")).body.code).toBe("link_revoked");
});

test("a listing's new website leaves the description that a colleague has just written", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=directory`);
  await press("Edit listing", await openTrader("Mulled"));
  const dialog = await findDialog();
  await fill({ Website: "https://mulled.example" }, dialog);
  const listing = listingOf(world, traders(world).all(({ business_name }) => business_name === "Mulled")[0]!);
  // Stands in for a colleague's save while the dialog is open: the draft and the version change
  // together, so the dialog's own save comes with an old version. `Object.assign` alters the
  // listing in place, which is why `listing` can be read again below.
  Object.assign(listing, { draft: { ...listing.draft, description: "Theirs" }, version: listing.version + 1 });
  await press("Save listing", dialog);
  // Keeping one's changes must mean the website alone. Sending the whole form again would put back
  // the old description over "Theirs".
  await press("Keep my changes", dialog);
  await waitFor(() =>
    expect(listing.draft).toMatchObject({ website: "https://mulled.example", description: "Theirs" }),
  );
});

test("a certificate's date that Orin has read is confirmed, and the trader joined to an outside team", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Harbour Coffee");
  const trader = () => traders(world).all(({ business_name }) => business_name === "Harbour Coffee")[0]!;
  // Kept from before the press, to show that confirming leaves the date as it was and changes who
  // vouches for it.
  const { expires_on } = trader().paperwork[0]!;
  await press("Date is right", drawer);
  await waitFor(() => expect(within(drawer).queryByText("Read by Orin")).toBeNull());
  expect(trader().paperwork[0]).toMatchObject({ expires_on, expiry_source: "user", status: "checked" });

  await choose("Outside team", "Quayside Security", drawer);
  await waitFor(() => expect(trader().organisation_id).toBeTruthy());
  await choose("Outside team", "None", drawer);
  await waitFor(() => expect(trader().organisation_id).toBeNull());
});

test("a trader's own page opens until the organiser stops its link, and again by a new one", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Ember & Ash Pizza");
  await press("Stop link", drawer);
  await press("Stop link", await screen.findByRole("dialog", { name: "Stop this link?" }));
  await screen.findByText("The link to the trader page is stopped");
  await press("Send the trader their link", drawer);
  await screen.findByText("Ember & Ash Pizza has the link to their trader page");
  // The same world is passed on, so that the visitor meets the link that the organiser has just
  // stopped.
  await openScreen("/trader/demo", { world, as: "visitor" });
  await screen.findByRole("heading", { name: "This link has been stopped" });
  // The new address is taken from the email itself, which also proves that the trader was sent a
  // link that opens.
  await openScreen(lastMessageTo(world, "nico@ember-ash-pizza.example")!.link!.path, { world, as: "visitor" });
  await screen.findByRole("heading", { name: /^Trading at/ });
});

test("one application answers the organiser's questions for the dates that they have chosen, each with its decision", async () => {
  const { world } = await openScreen(ADDRESS);
  await press("Set up trading");
  const setup = await screen.findByRole("dialog", { name: "Set up trading" });
  const [date] = await within(setup).findAllByRole("checkbox");
  fireEvent.click(date!);
  await press("Save dates", setup);
  await screen.findByText("Saved");
  await press("Edit the page", setup);
  const page = await screen.findByRole("dialog", { name: "Application page" });
  await press("Add a question", page);
  await fill({ Question: "Do you bring bins?" }, page);
  await choose("Answer", "Yes or no", page);
  await press("Save", page);
  // The page dialog has to be gone before the setup behind it is used again.
  await waitFor(() => expect(page.isConnected).toBe(false));
  await press("Open applications", setup);
  await screen.findByText("Applications are open");
  await press("Close", setup);

  // The latest link of this kind is taken, as others may have been there before applications were
  // opened.
  const link = links(world)
    .all(({ kind }) => kind === "trade-application")
    .at(-1);
  await openScreen(`/${link!.id}`, { world, as: "visitor" });
  const dates = await screen.findByRole("group", { name: "On which dates do you want to trade?" });
  // Ticks all the dates on offer, so that one form makes an application for each of them.
  for (const each of within(dates).getAllByRole("checkbox")) fireEvent.click(each);
  await fill({
    "Business name": "Pie Society",
    "What you sell": "Pies",
    "Your name": "Ann",
    Email: "ann@pies.example",
  });
  await choose("Kind of trader", "Food");
  await choose(/^Do you bring bins/, "Yes");
  await press("Send application");
  await screen.findByText("Your application is with the event team");

  await openScreen(ADDRESS, { world });
  const drawer = await openTrader("Pie Society");
  expect(within(drawer).getByText("Do you bring bins?").parentElement!.textContent).toContain("Yes");
  // The button's name goes on after the colon, which tells it apart from the plain "Approve" used
  // in the tests above.
  await press(/^Approve: /, drawer);
  await within(drawer).findByText("Approved");
  const found = traders(world).all(({ business_name }) => business_name === "Pie Society");
  // Maps each event to the status of its application. The one form has made two records, and
  // approving the trader for event 102 must leave event 101 undecided.
  expect(Object.fromEntries(found.map(({ eventId, status }) => [eventId, status]))).toEqual({
    "101": "applied",
    "102": "approved",
  });
});
