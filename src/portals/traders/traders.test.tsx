/*
 * Runs the public trader pages against a local server whose state is a World, and checks both what
 * the visitor reads and what ends up stored. A test opens a screen, fills cards by their labels,
 * presses buttons and then looks into the world's tables. Handing the same world to a second
 * openScreen shows the page anew with what has been stored so far. Some tests change the world
 * behind an open page, or have an answer replaced or lost, to see how the page copes.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, openScreen, press } from "@/test/screen";
import type { Failure, Network } from "@/test/network";
import { DAY, SECOND } from "../../../local-api/clock.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { deliveryBookings } from "../../../local-api/site/arrivals/deliveries.ts";
import { mapPlaces } from "../../../local-api/site/map-places.ts";
import { moves } from "../../../local-api/site/map/move-requests.ts";
import { listingOf } from "../../../local-api/site/trader-directory.ts";
import { tradeFees, traders, vehiclesOf } from "../../../local-api/site/traders.ts";
import { raiseTraderInvoice } from "../../../local-api/site/traders/invoices.ts";
import { loadInSlots } from "../../../local-api/site/traders/load-in.ts";
import { tradeSettingsOf } from "../../../local-api/site/traders/trade-settings.ts";
import { takings } from "../../../local-api/site/traders/takings.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

/** A card of the page, opened if it is folded. */
async function cardOf(title: string): Promise<HTMLElement> {
  // Works for cards that fold, since it looks for the button in their heading. It waits for the
  // card to appear, so it also serves as the wait for the page to load.
  const fold = await screen.findByRole("button", { name: title });
  // Clicked only while folded: a click on an open card would close it and hide its fields.
  if (fold.getAttribute("aria-expanded") === "false") fireEvent.click(fold);
  return fold.closest("section")!;
}
/**
 * Sets the files on the first file input inside the given place, so a card with its own input
 * should be passed rather than the whole page.
 */
const addFiles = (place: HTMLElement, ...files: File[]) =>
  fireEvent.change(place.querySelector("input[type=file]")!, { target: { files } });
/**
 * The content matters only to tests in which the file is read, such as the report of takings.
 */
const addFile = (place: HTMLElement, name: string, type: string, content = "Insured") =>
  addFiles(place, new File([content], name, { type }));

test("a business applies once, although the answer is lost, and follows its application by the link it is sent", async () => {
  const { world, failNext, sent } = await openScreen("/trade-application/demo", { as: "visitor" });
  // Two entries are wrong on purpose: "16 A" and "2 tables" aren't whole numbers. The spaces
  // around the business name are there to show that it is stored trimmed.
  await fill({
    "Business name": " Pie Society ",
    "What you sell": "Pies",
    "Your name": "Ann Ley",
    Email: "ann@pies.example",
    "Power needed (amps) (optional)": "16 A",
    "Trestle table · £12.00": "2 tables",
  });
  await choose("Kind of trader", "Food");
  await choose("Pitch fee", /^Food pitch/);
  // Eight photos are offered and six are kept.
  addFiles(document.body, ...Array.from({ length: 8 }, () => new File(["Pies"], "stall.jpg", { type: "image/jpeg" })));
  await waitFor(() => expect(screen.getAllByText("stall.jpg")).toHaveLength(6));
  await press("Send application");
  // One message for the amps and one for the tables; the form must stop here, before any request
  // goes out.
  expect(await screen.findAllByText(/whole number/)).toHaveLength(2);
  expect(sent("POST /api/links")).toEqual([]);

  // Zero amps is a valid answer and has to be stored as 0, not as nothing.
  await fill({ "Power needed (amps) (optional)": "0", "Trestle table · £12.00": "2" });
  // The server carries the request out, but the page gets no answer. The application is therefore
  // stored while the applicant can't know it.
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  await press("Send application");
  await screen.findByText(/may have been saved/);
  // The next attempt has the same request key but another phone number, so the server answers that
  // it already has an application and doesn't quietly take the changed one.
  await fill({ "Phone (optional)": "07700 900123" });
  await press("Send application");
  await screen.findByText(/^We already have your application/);
  // With the phone blank again the content equals the first attempt's, and the same key now leads
  // to the confirmation.
  await fill({ "Phone (optional)": "" });
  await press("Send application");
  await screen.findByText("Your application is with the event team");
  // Found by address and not by position, because the world begins with traders of its own.
  const found = traders(world).all(({ email }) => email === "ann@pies.example");
  // Matching against a list also compares its length, so this proves that three sendings left one
  // application.
  expect(found).toMatchObject([
    {
      business_name: "Pie Society",
      status: "applied",
      power_amps: 0,
      pitch_fee_id: 1011,
      extras: [{ fee_id: 1015, quantity: 2 }],
      photos: Array.from({ length: 6 }, () => ({ filename: "stall.jpg" })),
    },
  ]);

  // The link is taken from the message the applicant was sent, which checks that it leads to the
  // right page.
  await openScreen(lastMessageTo(world, "ann@pies.example")!.link!.path, { as: "visitor", world });
  await screen.findByText("Waiting for an answer");
  // Takings need a place at the event, and this trader is still waiting for an answer.
  expect(screen.queryByText("Your takings")).toBeNull();
});

/**
 * Both ways of closing a page carry the same names, so the rows below can expect the same
 * sentences.
 */
const CLOSED = { organiser: { name: "Lantern Hall" }, event: { name: "Winter Lights" } };
// Each row is the kind of link, the answer, and the words to be read. A closed link may come as an
// ordinary answer with a state or as a failure with a code, and both must end on the same kind of
// page. The two codes for a stopped trader link share one sentence, while the same code on an
// organisation's link reads differently.
test.each<[string, object | Failure, string | RegExp]>([
  ["trade-application", { data: { state: "closed", ...CLOSED } }, /Winter Lights.*Lantern Hall/],
  ["trade-application", { status: 410, code: "applications_closed", data: CLOSED }, /Winter Lights.*Lantern Hall/],
  ["trade-application", { data: { state: "not_found" } }, "We couldn't find this application"],
  ["volunteer-application", { status: 409, code: "form_closed", data: CLOSED }, /Winter Lights are closed/],
  ["site-map", { data: { state: "unavailable" } }, "This link no longer works"],
  ["trader", { data: { state: "unavailable", closed: CLOSED } }, /^Ask Lantern Hall for a new link/],
  ["trader", { status: 410, code: "link_stopped", data: CLOSED }, "This link has been stopped"],
  ["trader", { status: 410, code: "link_revoked", data: CLOSED }, "This link has been stopped"],
  ["organisation", { status: 410, code: "link_stopped", data: CLOSED }, "This link was turned off"],
])("a page of the kind %s that is answered with %j is closed", async (kind, answer, words) => {
  await openScreen(`/${kind}/demo`, {
    as: "visitor",
    // A failure has a status at its top level and an ordinary answer doesn't, which tells the two
    // apart here.
    before: ({ answerWith, failNext }) =>
      "status" in answer ? failNext(`/links/${kind}`, answer) : answerWith(`/links/${kind}`, answer),
  });
  await screen.findByText(words);
});

test("takings and insurance that a trader has sent count as sent, although nothing says how they stand", async () => {
  // The takings come without a `declared` around them and with their reports under the name
  // "evidence", and neither they nor the certificate say how they stand. The reader has to accept
  // the bare sum as a declaration and take "submitted" as its status.
  const page = {
    trader: { business_name: "Pie Society", status: "approved" },
    certificates: [{ id: 1, label: "Public liability insurance", filename: "insured.pdf" }],
    takings: { gross_cents: 120_000, currency: "EUR", evidence: [{ id: 2, filename: "till.pdf" }] },
  };
  await openScreen("/trader/demo", {
    as: "visitor",
    before: ({ answerWith }) => answerWith("/links/trader", { data: page }),
  });
  const takings = within(await cardOf("Your takings"));
  // The page itself names no currency, so the euro comes from the declaration: 120,000 cents read
  // as €1,200.00.
  await takings.findByText("€1,200.00");
  takings.getByText("till.pdf");
  // Neither the sent certificate nor the absent contract may turn into something to do.
  expect(screen.queryByText("Still to send")).toBeNull();
  within(await cardOf("Certificates")).getByText("Received");
});

test("a trader who may only look reads why, and once the event is cancelled not that they have a place", async () => {
  const { world } = await openScreen("/trader/demo", { as: "visitor" });
  // Proves that the badge is there to begin with; otherwise its absence further down would say
  // nothing.
  await screen.findByText("You have a place");
  // The trader's own status stays as it was, so this tests a read-only page for somebody who
  // hasn't left.
  world.events.find("101")!.flagCancelled = true;
  await openScreen("/trader/demo", { as: "visitor", world });
  await screen.findByText(/^Nothing can be changed here any more/);
  expect(screen.queryByText("You have a place")).toBeNull();
  // Now the trader is out as well, and the sentence about changes gives way to the one about no
  // longer trading.
  traders(world).change("1", { status: "declined" });
  await openScreen("/trader/demo", { as: "visitor", world });
  await screen.findByText(/^You no longer trade at this event/);
});

test("a business that applies while the event moves reads so, and books nothing that is no longer offered", async () => {
  const { world, sent } = await openScreen("/trade-application/demo", { as: "visitor" });
  await fill({ "Business name": "Oats", "What you sell": "Porridge", "Your name": "Iris", Email: "iris@oats.example" });
  await fill({ "Trestle table · £12.00": "2" });
  await choose("Kind of trader", "Food");
  await choose("Pitch fee", /^Food pitch/);
  // The date moves and both chosen fees vanish while the form is open, so the applicant still sees
  // the old offer.
  world.events.change("101", { startDate: "2090-03-01 20:00:00", endDate: "2090-03-01 23:00:00" });
  for (const id of ["1011", "1015"]) tradeFees(world).remove(id);
  // The first press loads the form again, finds it different and sends nothing; the applicant is
  // told and can look once more.
  await press("Send application");
  await screen.findByText(/^The event's date or prices have changed/);
  expect(sent("POST /api/links")).toEqual([]);
  // The second press accepts the new state. What was chosen earlier is no longer offered, so it is
  // dropped from what is sent.
  await press("Send application");
  await screen.findByText("Your application is with the event team");
  const found = traders(world).all(({ email }) => email === "iris@oats.example");
  // A null fee and an empty list show that neither the old pitch fee nor the two tables got
  // through.
  expect(found).toMatchObject([{ pitch_fee_id: null, extras: [] }]);
});

test("an application that has closed meanwhile isn't sent, and says so beside its button", async () => {
  const { sent, failNext } = await openScreen("/trade-application/demo", { as: "visitor" });
  await fill({ "Business name": "Oats", "What you sell": "Porridge", "Your name": "Iris", Email: "iris@oats.example" });
  await choose("Kind of trader", "Food");
  // The form has been loaded already, so the GET that fails is the check made just before sending.
  failNext("GET /api/links", { status: 410, code: "applications_closed", data: CLOSED });
  await press("Send application");
  const button = await screen.findByRole("button", { name: "Send application" });
  // Looking inside the button's own form makes sure that the message appears there, with the
  // entries still on the page, and not in place of them.
  await within(button.closest("form")!).findByText("Applications are closed");
  expect(sent("POST /api/links")).toEqual([]);
});

test("what a trader enters stays in sight where no currency is named", async () => {
  // No currency is named on the page, in the takings or by an invoice, so the fallbacks find
  // nothing.
  const page = {
    trader: { business_name: "Pie Society", status: "approved" },
    products: [
      { id: 1, name: "Margherita", price_cents: 950 },
      { id: 2, name: "Tap water", price_cents: null },
    ],
    takings: { gross_cents: 120_000 },
  };
  const before = ({ answerWith }: Network) => answerWith("/links/trader", { data: page });
  await openScreen("/trader/demo", { as: "visitor", before });
  const products = within(await cardOf("Your products"));
  // 950 cents are shown as a plain number, without a sign that would claim a currency.
  await products.findByText("9.50");
  // The product without a price must not be given a dash as if its price couldn't be shown.
  expect(products.queryByText("—")).toBeNull();
  await within(await cardOf("Your takings")).findByText("1,200.00");
});

test("a brand without a VAT number charges none", () => {
  const world = new World();
  world.brands.change("10", { taxId: "" });
  const trader = traders(world).find("1")!;
  // The same amount and purpose as in the next test, where the message names the VAT; the brand's
  // tax number is what differs.
  raiseTraderInvoice(world, trader, { purpose: "sales_share", amount_cents: 3000, currency: "GBP" });
  expect(lastMessageTo(world, trader.email!)?.text).toBe("");
});

test("an approved trader sees the pitch and what is to pay, asks for another, books a van, and declares takings with reports", async () => {
  const world = new World();
  const trader = traders(world).find("1")!;
  const { id } = raiseTraderInvoice(world, trader, { purpose: "sales_share", amount_cents: 3000, currency: "GBP" });
  // VAT is contained in the amount and not added to it: £30.00 at 20% is £25.00 and £5.00.
  expect(lastMessageTo(world, trader.email!)?.text).toBe("Includes VAT (20%): £5.00");
  const { user } = await openScreen("/trader/demo", { as: "visitor", world });
  // The entry in the list of things to do joins the invoice's purpose and its sum, and 3000 cents
  // read as £30.00.
  await screen.findByRole("link", { name: "Share of sales: £30.00" });
  const pay = screen.getByRole("link", { name: "Pay" });
  // A plain string matches any part of the address, so what stands before this path doesn't
  // matter.
  expect(pay.getAttribute("href")).toMatch(`/_outside/trader-invoice/1/${id}`);
  // The drawing is found by its label, which names the pitch. It appears only if the map's frame
  // has a size.
  await screen.findByRole("img", { name: "Site map with your pitch A1 marked" });

  await fill({ "Why you want to move": "The tap is far" });
  await press("Send request");
  await screen.findByText("You asked for another pitch");
  // A list of one also shows that the request was stored once.
  expect(moves(world).all(({ sales_vendor_id }) => sales_vendor_id === 1)).toMatchObject([
    { reason: "The tap is far" },
  ]);

  const vehicles = await cardOf("Your vehicles");
  // No time is chosen here: the form suggests the trader's own, which is why the vehicle is stored
  // with slot 1.
  await fill({ Vehicle: "Horsebox", "Number plate": "HB21 PIZ" }, vehicles);
  await press("Book vehicle", vehicles);
  await waitFor(() =>
    expect(vehiclesOf(world, trader).at(-1)).toMatchObject({ vehicle: "Horsebox", load_in_slot_id: 1 }),
  );
  // Booking a vehicle also books a delivery, and that is where the number plate is looked for.
  expect(deliveryBookings(world).all().at(-1)).toMatchObject({ sales_vendor_id: 1, vehicle_plate: "HB21 PIZ" });
  // Whoever comes at another time brings their vehicles then.
  const loadIn = await cardOf("Load-in");
  await user.click(within(loadIn).getByRole("radio", { name: /12:00–13:00/ }));
  const slot = loadInSlots(world).find("3")!;
  // The time is shortened on the server after the trader has picked it, so the page still shows
  // the old end.
  slot.ends_at = slot.ends_at.replace("13:00", "12:30");
  await press("Book this time", loadIn);
  // The first press books nothing; it shows the new end and keeps the choice, so the trader can
  // decide again.
  await within(loadIn).findByRole("radio", { name: /12:00–12:30/, checked: true });
  // The vehicle still has its former time, which proves that the changed slot wasn't taken unseen.
  expect(vehiclesOf(world, trader).at(-1)).toMatchObject({ load_in_slot_id: 1 });
  await press("Book this time", loadIn);
  // Two entries, as the trader had one vehicle before the horsebox. Both follow the newly chosen
  // time.
  await waitFor(() => expect(vehiclesOf(world, trader).map((each) => each.load_in_slot_id)).toEqual([3, 3]));
  expect(deliveryBookings(world).all().at(-1)).toMatchObject({ vehicle_plate: "HB21 PIZ", load_in_slot_id: 3 });

  const card = await cardOf("Your takings");
  await fill({ "Total takings (GBP)": "1250" }, card);
  // The report names 1,200.00 while 1250 is typed, so that the two disagree when the report is
  // read.
  addFile(card, "till.txt", "text/plain", "Total 1,200.00");
  await within(card).findByText("till.txt");
  await press("Send takings", card);
  await within(card).findByText("Sent");
  const [declared] = takings(world).all(({ sales_vendor_id }) => sales_vendor_id === 1);
  // Typed in pounds and stored in cents: 1250 becomes 125,000.
  expect(declared).toMatchObject({ gross_cents: 125_000, source: "trader", evidence: [{ filename: "till.txt" }] });
  // The reading is looked for after the world's clock has moved on; the stored record is changed
  // in place, so the same object can be checked again.
  world.clock.advance(5 * SECOND);
  await waitFor(() => expect(declared!.reading).toMatchObject({ state: "differs", total_cents: 120_000 }));
  // The second day's takings are added to the first's, as newer ones replace them.
  const total = within(card).getByLabelText<HTMLInputElement>("Total takings (GBP)");
  // Compared as a number, so it doesn't matter whether the field shows decimals.
  expect(Number(total.value)).toBe(1250);
});

test("details typed here stay, whatever else is sent meanwhile, and a colleague's change to them is told", async () => {
  const world = new World();
  await openScreen("/trader/demo", { as: "visitor", world });
  const details = await cardOf("Your details");
  // Typed but not saved yet. Adding a product next brings in a newer page, which must not reset
  // this field.
  await fill({ Phone: "+44 7700 900999" }, details);
  const products = await cardOf("Your products");
  await fill({ Product: "Margherita", "Price (optional)": "9.50" }, products);
  await press("Add product", products);
  await within(products).findByText("£9.50");
  await press("Save details", details);
  // The number arrives although another card was sent between typing and saving.
  await waitFor(() => expect(traders(world).find("1")?.phone).toBe("+44 7700 900999"));

  await fill({ "What you sell": "Pizza and calzone" }, details);
  // A colleague's change raises the version, so the save that follows is based on an older one.
  traders(world).change("1", { offering: "Pizza", version: 50 });
  await press("Save details", details);
  await press("Load their version", details);
  // Loading the other version gives up what was typed here, and the field shows the colleague's
  // text.
  expect(within(details).getByLabelText<HTMLInputElement>("What you sell").value).toBe("Pizza");
});

test("a vehicle is booked for a time, so that the gate expects it", async () => {
  const world = new World();
  // Neither the trader nor their van has a time, as if both had been entered before there were
  // any.
  const trader = traders(world).change("1", { load_in_slot_id: null })!;
  const [van] = vehiclesOf(world, trader);
  van!.load_in_slot_id = null;
  await openScreen("/trader/demo", { as: "visitor", world });
  const vehicles = await cardOf("Your vehicles");
  await fill({ Vehicle: "Horsebox" }, vehicles);
  await press("Book vehicle", vehicles);
  // With no time chosen the form has nothing to suggest, and the field for it is required wherever
  // times are offered.
  await within(vehicles).findByText("Required");
  // The one vehicle is the van from before; the horsebox wasn't stored.
  expect(vehiclesOf(world, trader)).toHaveLength(1);

  // One that was booked before there were times comes at the first that is chosen.
  const loadIn = await cardOf("Load-in");
  fireEvent.click(within(loadIn).getByRole("radio", { name: /12:00–13:00/ }));
  await press("Book this time", loadIn);
  // The van had no time and takes the first one chosen. The delivery refers to the vehicle by
  // number, hence the conversion of its id.
  await waitFor(() =>
    expect(deliveryBookings(world).all().at(-1)).toMatchObject({
      trader_vehicle_id: Number(van!.id),
      load_in_slot_id: 3,
    }),
  );
});

test("a vehicle can't come at a full time, and an insurance that ends before the event is still owed", async () => {
  const world = new World();
  // Room for one, which the other trader takes on the next line, so the slot is full for this one.
  loadInSlots(world).change("3", { capacity: 1 });
  traders(world).change("2", { load_in_slot_id: 3 });
  const { startDate = "" } = world.events.find("101")!;
  // Three midnights counted from the day of the start: if that is 2090-03-01, they fall on the
  // 1st, the 2nd and the 3rd. The time of day is cut off first.
  const [first, next, end] = [0, 1, 2].map((days) => toApiTime(Date.parse(startDate.slice(0, 10)) + days * DAY));
  // The event ends as the third day begins, so the second day is the last that a paper has to
  // cover.
  world.events.change("101", { endDate: end });
  const [paper] = traders(world).find("1")!.paperwork;
  // Keeps just the day, and changes the stored paper itself, so that opening the page again shows
  // the new date.
  const holdsUntil = (day = "") => Object.assign(paper!, { expires_on: day.slice(0, 10) });
  // The insurance ends on the first day and the event goes on through the second, so the paper is
  // asked for again.
  holdsUntil(first);
  await openScreen("/trader/demo", { as: "visitor", world });
  await screen.findByText(`Send a file: ${paper!.label}`);
  const vehicles = await cardOf("Your vehicles");
  fireEvent.click(within(vehicles).getByRole("combobox", { name: "Arrives" }));
  const full = await screen.findByRole("option", { name: /12:00–13:00 · Full$/ });
  // A full time stays in the list and says so, but can't be picked.
  expect(full.getAttribute("aria-disabled")).toBe("true");

  // A paper counts through the whole of its last day, so one that ends on the second day is
  // enough.
  holdsUntil(next);
  await openScreen("/trader/demo", { as: "visitor", world });
  // Waits until the page is there; without it the check for an absent text would pass on a screen
  // still loading.
  await cardOf("Your vehicles");
  expect(screen.queryByText(/^Send a file/)).toBeNull();
});

test("terms, certificates and the listing reach the event team, and a date can be given up", async () => {
  const world = new World();
  traders(world).change("1", { application_id: 9 });
  // The shared application ties this entry at another event to the first, which gives the trader
  // two dates and thus the card for them.
  traders(world).change("201", { eventId: "103", application_id: 9, status: "approved", load_in_slot_id: 3 });
  traders(world).change("1", { paperwork: [] });
  mapPlaces(world).change("101", { sales_vendor_id: 1 });
  // This open request belongs to the second date, so that giving up the date can be seen to end it
  // too.
  moves(world).change("2", { sales_vendor_id: 201 });
  await openScreen("/trader/demo", { as: "visitor", world });
  const terms = await cardOf("Trading terms");
  fireEvent.click(await within(terms).findByRole("checkbox"));
  await fill({ "Your full name": "Nico Ferrante" }, terms);
  await press("Accept terms", terms);
  await within(terms).findByText(/^Accepted by Nico Ferrante/);
  // Changed on the server without the open page knowing; it learns of it when the next thing is
  // sent.
  tradeSettingsOf(world, "101").contract_terms = "No glass.";

  const papers = await cardOf("Certificates");
  addFile(papers, "insurance.pdf", "application/pdf");
  // No label is typed: the form begins with that of the first paper owed, and that is the label
  // expected in the store.
  await press("Send certificate", papers);
  await waitFor(() =>
    expect(traders(world).find("1")?.paperwork).toContainEqual(
      expect.objectContaining({ label: "Public liability insurance", filename: "insurance.pdf", status: "received" }),
    ),
  );
  // Whoever has agreed to the terms before they changed is asked again.
  await within(terms).findByText("No glass.");
  // Fails by itself if there is no such button, so no further check is needed. The trader had
  // already signed, and the button is back because the terms are others now.
  within(terms).getByRole("button", { name: "Accept terms" });

  const listing = await cardOf("Your directory listing");
  await fill({ "What you sell": "Pizza from the oven" }, listing);
  await press("Send listing", listing);
  // The change is looked for in the draft, where a listing that was sent in is kept.
  await waitFor(() =>
    expect(listingOf(world, traders(world).find("1")!).draft).toMatchObject({ description: "Pizza from the oven" }),
  );

  // This card doesn't fold and has no button in its heading, so it is found by the heading
  // instead.
  const dates = (await screen.findByRole("heading", { name: "Your dates" })).closest("section")!;
  // The second row is the other event; withdrawing there must leave the first date alone.
  await press("Withdraw", within(dates).getAllByRole("listitem")[1]);
  // The button in the row merely opens the dialog, and the one inside it withdraws.
  await press("Withdraw", await screen.findByRole("dialog", { name: /^Withdraw from/ }));
  await within(dates).findByText(/You withdrew/);
  // Giving up a date also frees its load-in time, and the request to move ends with it.
  expect(traders(world).find("201")).toMatchObject({ status: "withdrawn", load_in_slot_id: null });
  expect(moves(world).find("2")?.status).toBe("withdrawn");
});
