/*
 * Drives an event's tickets and settings screens through their visible controls, then checks the
 * texts shown, the requests sent or the records left in the simulated server's World. A test
 * either seeds a World and passes it to openScreen, or works with the one that openScreen returns.
 * Changing that World while a form is open plays a colleague who saves at the same time, so the
 * order of opening, changing and saving is what these tests are about. failNext spoils a coming
 * request; with status 0 and isCarriedOut, the change is stored but the page gets no answer. Ids,
 * names and figures such as 101, Balcony or 80 come from the seed data and must agree with it.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { writeDraft } from "@/kernel/session/drafts";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { alternativeViews } from "../../../local-api/events/event-rules.ts";
import { promotions } from "../../../local-api/marketing/promotions.ts";
import { campaigns } from "../../../local-api/messaging/records.ts";
import { ordersWithType } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { auctions } from "../../../local-api/tickets/auctions.ts";
import { addOns, addOnStockOf, stockOf, ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { seatMaps } from "../../../local-api/tickets/seat-maps.ts";
import { World } from "../../../local-api/world.ts";
import { buy } from "../../../tests/buy.ts";
import { slotDayLabel } from "../slot-groups";

/**
 * Opens the create dialog and fills in the fields that these tests need, but doesn't send it.
 * Callers can thus add settings or arrange a failure before they press Create themselves. They
 * find the result again by the name "Door". The price is a string because it is typed as a user
 * would type it, a decimal comma included.
 */
async function draftTicketType(price: string): Promise<HTMLElement> {
  await press("Create Ticket Type", await screen.findByRole("tabpanel"));
  const dialog = await findDialog();
  await fill({ Name: "Door", Price: price, "Max number of sales": "120" }, dialog);
  return dialog;
}

// 0 is a price like any other and must not count as a missing one. In the second row the comma is
// a decimal separator: 12,50 becomes 12.5 × 100 = 1250.
test.each([
  ["0", 0],
  ["12,50", 1250],
])("a ticket type priced %s is stored in minor units", async (typed, faceValue) => {
  const { world } = await openScreen("/event/106/tickets");
  await press(/^Create/, await draftTicketType(typed));
  await screen.findByRole("heading", { name: "Door" });
  // Matching against an array also checks its length, so a ticket type that was stored twice would
  // fail here too.
  expect(ticketTypes(world).all((row) => row.displayName === "Door")).toMatchObject([{ faceValue }]);
});

test("an event gets its first ticket type where the server leaves out an empty list", async () => {
  const { answerWith } = await openScreen("/event/101/tickets");
  answerWith("GET /api/events/101/relationships/tickets/", {});
  // The screen has already loaded its ticket types by now. Resetting the cache drops them and
  // makes the mounted queries ask again, so that they meet the answer without a list.
  await queryClient.resetQueries();
  await screen.findByText("No Ticket Types Yet");
  await press("Create Ticket Type");
  await findDialog();
});

test("codes that work on all time slots don't include those added later, and the organiser hears it", async () => {
  const world = new World();
  // Only types that belong to a slot group count as time slots; other ticket types of the event
  // stay out of the promo code.
  const slots = ticketTypes(world).all((type) => type.eventId === "104" && !!type.slotGroupId);
  const [code] = promotions(world).all();
  // Each item copies the code's first one and differs only in its ticket type. The code then
  // covers all the time slots that exist now, which is the condition for the notice about those
  // added later.
  const items = slots.map(({ id }) => ({ ...code!.items[0]!, ticketTypeID: id }));
  promotions(world).change(code!.id, { eventId: "104", startDate: null, endDate: null, items });
  await openScreen("/event/104/tickets", { world });
  await press("Create time slots");
  const dialog = await findDialog();
  // The group name is a new one here, and the notice is expected to name the ticket, “Tour”, not
  // the group.
  await fill({ Name: "Tour", Price: "4", "Max number of sales": "9", "Time slot group name": "Kiln Tour" }, dialog);
  await press(/^Create/, dialog);
  await screen.findByText(/Promo codes.*don't include “Tour”/);
});

test("time slots that join those of an alternative view are sold by the event's own page, and the organiser hears it", async () => {
  const world = new World();
  const slots = ticketTypes(world).all(({ slotGroupName }) => slotGroupName === "Pottery Wheel");
  // The view lists each slot of the group and shows none of them in the main event, so the group
  // is sold by the view alone until new slots join it.
  alternativeViews(world).change("501", {
    eventId: "104",
    ticketTypes: slots.map(({ id }) => id),
    ticketTypesShowInMainEvent: [],
  });
  await openScreen("/event/104/tickets", { world });
  await press("Create time slots");
  const dialog = await findDialog();
  // Using the existing group name makes the new slots join that group. Their ids aren't in the
  // view's list, which is why the event's own page would sell them.
  await fill({ Name: "Tour", Price: "4", "Max number of sales": "9", "Time slot group name": "Pottery Wheel" }, dialog);
  await press(/^Create/, dialog);
  await screen.findByText(/^The event's own page sells the new time slots of “Pottery Wheel”/);
});

test("whoever sells tickets in larger multiples than an order may hold reads that, on either side", async () => {
  const world = new World();
  // The limit of 8 is set so that one multiple can be tried exactly on it and one beyond it.
  world.events.change("101", { maxTicketsPerOrder: 8 });
  const { user } = await openScreen("/event/101/tickets", { world });
  await press("Edit General Admission");
  const dialog = await findDialog();
  await fill({ "Must be bought in multiples of": "8" }, dialog);
  // One lot of 8 still fits into an order of at most 8, so equality gives no notice. A lot of 10
  // can't fit, and the notice appears.
  expect(within(dialog).queryByText(/^This event allows/)).toBeNull();
  await fill({ "Must be bought in multiples of": "10" }, dialog);
  within(dialog).getByText("This event allows at most 8 tickets in an order.");
  // The notice informs but doesn't block: the dialog has to close, because the settings tab below
  // needs the stored multiple of 10 to warn from its side.
  await press(/^Save/, dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await user.click(await screen.findByRole("tab", { name: "Settings" }));
  await screen.findByText("Nobody could then buy these, because they are sold in larger multiples: General Admission.");
  // The notice follows what is typed, not what is stored: 10 is enough for a lot of 10, and the
  // text goes without a save.
  await fill({ "Maximum tickets per order": "10" });
  expect(screen.queryByText(/^Nobody could then buy/)).toBeNull();
});

test("whoever deletes a seat map reads which tickets are then sold without seats", async () => {
  await openScreen("/event/101/tickets");
  // The section is found through its create button, so that Delete is pressed for a seat map and
  // not for something else on the page.
  const map = (await screen.findByRole("button", { name: "Create Seat Map" })).closest("section")!;
  await press("Delete", map);
  // The text is looked for in the confirmation, before anything is deleted, since that is when the
  // organiser can still decide against it.
  within(await findDialog()).getByText("Sold without seats: Balcony.");
});

test("whoever gives a new time slot a price of its own reads what it still costs in other currencies", async () => {
  const world = new World();
  world.events.change("104", { additionalCurrencies: { EUR: { currency: "EUR", symbol: "€", decimal_places: 2 } } });
  await openScreen("/event/104/tickets", { world });
  await press("Create time slots");
  // These are the prices for all the slots being drafted: 10 in the event's currency and 12 in
  // euros.
  await fill({ Price: "10", "Price in EUR": "12" }, await findDialog());
  // The drafted slots are list items in the dialog. Editing the first one gives that slot a price
  // of its own, apart from the common one.
  await press(/^Edit /, (await findDialog()).querySelector("li")!);
  expect(screen.queryByText(/still costs/)).toBeNull();
  await fill({ Price: "30" }, await findDialog());
  // Raising this slot from 10 to 30 leaves the euro price alone, so it is still €12.00. The check
  // before the change makes sure that the notice is due to the new price.
  await screen.findByText(/^In EUR it still costs €12\.00\./);
});

test("a level of the cash back that was emptied shows the rate that buyers get", async () => {
  await openScreen("/event/106/tickets?tab=settings");
  await screen.findByLabelText("Tier 2 rebate");
  // With the stored figures in place there is nothing to explain, so the note must be absent until
  // the fields are emptied.
  expect(screen.queryByText(/usual figure/)).toBeNull();
  await fill({ "Tier 2 tickets referred": "", "Tier 2 rebate": "" });
  await screen.findByText("If a field is empty or 0, its usual figure applies.");
  // The usual rate appears as a placeholder, not as a value. The field thus stays empty and what
  // would be saved isn't mistaken for a figure that someone typed.
  expect(screen.getByLabelText("Tier 2 rebate")).toHaveProperty("placeholder", "50");
});

test("whoever removes a group of time slots reads which add-on is then for everybody, and what it holds for whom", async () => {
  const world = new World();
  const ids = ticketTypes(world)
    .all(({ slotGroupName }) => slotGroupName === "Pottery Wheel")
    .map(({ id }) => id);
  // The add-on can be had only with these slots. Once the whole group is removed, none of its
  // conditions is left and it is open to everybody.
  addOns(world).change("401", { eventId: "104", prerequisiteTicketTypeIds: ids });
  // Two slots each hold 4 under the same description but with different ids. The dialog has to add
  // them up by description: 4 + 4 gives “Press: 8 held”.
  for (const id of ids.slice(0, 2))
    ticketTypes(world).change(id, { ticketHolds: [{ id, description: "Press", quantity: 4 }] });
  const { user } = await openScreen("/event/104/tickets", { world });
  await press("Remove slots");
  await user.click(await screen.findByRole("menuitem", { name: "Remove Pottery Wheel" }));
  await screen.findByText("Everybody can then buy: Cloakroom.");
  screen.getByText("Press: 8 held");
});

test("a group of time slots stays in view when another one is the first after a change", async () => {
  const world = new World();
  await openScreen("/event/104/tickets", { world });
  // The button is taken before the slots are moved, so the press goes to the group that was first
  // when the page was loaded.
  const [first] = await screen.findAllByRole("button", { name: "Deactivate" });
  // The slots move in the World only, while the page still shows the old order. The new order
  // arrives with the reload that follows the deactivation.
  for (const { id } of ticketTypes(world).all((type) => type.slotGroupName === "Pottery Wheel"))
    ticketTypes(world).change(id, { checkInStart: "2027-02-13 16:00:00" });
  // A direct click on the element that was kept avoids searching again by name. It needs act
  // because it doesn't go through the testing library, which would otherwise wrap the updates.
  act(() => first!.click());
  await press("Deactivate", await findDialog());
  await screen.findByRole("button", { name: "Activate" });
  // Waiting for “Activate” first makes sure that the page has taken in the change. The group must
  // be there at that moment, hence no waiting for it.
  screen.getByText("Pottery Wheel");
});

test("a press on a ticket type opens it, but one on its menu doesn't", async () => {
  const { user } = await openScreen("/event/101/tickets");
  // The pattern accepts the name and the word “actions” in either order, so it doesn't depend on
  // how the menu button's label is phrased.
  await press(/actions.*Balcony|Balcony.*actions/i);
  // Escape closes the menu, but a dialog that the same press had opened by bubbling up to the row
  // might go with it or stay; none may be left.
  await user.keyboard("{Escape}");
  expect(screen.queryByRole("dialog")).toBeNull();
  const row = (await screen.findByRole("heading", { name: "Balcony" })).closest("li")!;
  // The progress bar has no action of its own, so a press on it shows that the row as a whole
  // opens the form.
  await user.click(within(row).getByRole("progressbar"));
  expect(await screen.findByDisplayValue("Balcony")).toBeTruthy();
});

test("a release that follows another in the same night says at what time", async () => {
  const world = new World();
  // Start and end fall on the same date, 90 minutes apart. With dates alone the text would read
  // from 20 Jan until 20 Jan, so both times have to be shown.
  ticketTypes(world).change("222", { salesStart: "2027-01-20 00:00:00", salesEnd: "2027-01-20 01:30:00" });
  await openScreen("/event/102/tickets", { world });
  await screen.findByText(/previous type \(First Release\).*From 20 Jan 2027, 00:00.*Until 20 Jan 2027, 01:30/);
});

test("a pass says that it lets in on each day, also where it is copied for a single one", async () => {
  const world = new World();
  // One scan for each day is what the page has to put into words as “once each day”.
  ticketTypes(world).change("222", { ticketScanRules: [{ period: "day", quantity: 1 }] });
  const { user } = await openScreen("/event/102/tickets", { world });
  const pass = (await screen.findByText(/Lets in once each day/)).closest("li")!;
  await press(/actions/i, pass);
  await user.click(await screen.findByRole("menuitem", { name: "Duplicate Ticket Type" }));
  // The copy's form has to show the number of scans at once, without a switch being turned on
  // first.
  await screen.findByRole("textbox", { name: /^Max Scans/ });
});

test("a ticket type says when its own doors open, which stay where they are when the event moves", async () => {
  const world = new World();
  // The type's own doors are on 21 January, and the event is then moved to the 22nd. The two days
  // differ so that a page that fell back on the event's date would fail.
  ticketTypes(world).change("222", { checkInStart: "2027-01-21 18:30:00", checkInEnd: "2027-01-21 19:45:00" });
  world.events.change("102", { startDate: "2027-01-22 20:00:00", endDate: "2027-01-22 23:00:00" });
  await openScreen("/event/102/tickets", { world });
  await screen.findByText(/Doors Open Time: 21 Jan 2027, 18:30/);
});

test("a ticket type says its prices in the currencies that the event still sells in", async () => {
  const world = new World();
  // Amounts are in minor units, so 3100 has to be shown as 31.00.
  const priced = (currency: string) => ({ currency, faceValue: 3100 });
  ticketTypes(world).change("222", { currencies: [priced("EUR"), priced("USD")] });
  // The type still holds a price in dollars, but the event lists only euros. Prices in a currency
  // that the event doesn't list must stay hidden.
  world.events.change("102", { additionalCurrencies: { EUR: { currency: "EUR", symbol: "€", decimal_places: 2 } } });
  await openScreen("/event/102/tickets", { world });
  await screen.findByText(/€31\.00/);
  // The euro price has been waited for above, so the list is loaded and the missing dollar price
  // means something.
  expect(screen.queryByText(/\$31\.00/)).toBeNull();
});

test("a ticket type's form names what its event sets for all of them", async () => {
  const world = new World();
  ticketTypes(world).change("222", { salesStart: "2026-12-01 10:00:00", salesEnd: "2090-01-01 10:00:00" });
  // The event's limits cut the type's own period at both ends: its sales start is after the type's
  // start, and its sales end is a day before the type's end. That start also lies after that end,
  // which lets both notices be checked in one form.
  world.events.change("102", {
    salesStartDate: "2090-01-02 10:00:00",
    salesEndDate: "2089-12-31 10:00:00",
    eventRules: { ticket_scan_rules: [{ period: "day", quantity: 3 }] },
    flagRequireOrderApproval: true,
  });
  const { user } = await openScreen("/event/102/tickets", { world });
  await press(/^Edit.*Second Release/);
  const dialog = await findDialog();
  for (const text of [/^Nothing sells before 2 Jan 2090/, /^All sales end on 31 Dec 2089/])
    await screen.findByText(text);
  for (const [label, text] of [
    [/^Tickets can be scanned/, "The event's scanning rules apply."],
    [/^Approve orders/, "The event's settings already ask for it."],
  ] as const) {
    await within(dialog).findByText(text);
    // Turning the switch on gives the type a setting of its own. The hint that the event's setting
    // applies then has to go.
    await user.click(within(dialog).getByLabelText(label));
    expect(within(dialog).queryByText(text)).toBeNull();
  }
});

test("a page that stays open shows when the next release goes on sale", async () => {
  // The fake clock goes on with real time, because waiting for elements would otherwise never get
  // to its next try. It is set before the screen opens, so that the page's timers run on it.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const world = new World();
  // Builds a start half an hour ahead in the format of the records: the first 19 characters of the
  // ISO string, with a space for the T, such as 2027-01-20 10:30:00.
  const salesStart = new Date(+world.now() + 30 * 60_000).toISOString().slice(0, 19).replace("T", " ");
  ticketTypes(world).change("222", { salesStart });
  await openScreen("/event/102/tickets", { world });
  await screen.findByText("Scheduled");
  // 31 minutes go one minute past the start. Nothing is pressed or reloaded, so the page has to
  // notice by itself; act lets the resulting updates finish before the check.
  await act(() => vi.advanceTimersByTimeAsync(31 * 60_000));
  expect(screen.queryByText("Scheduled")).toBeNull();
  vi.useRealTimers();
});

test("whoever moves a time slot is asked to tell its buyers, also those who have come meanwhile, but nobody else", async () => {
  const world = new World();
  const [slot] = ticketTypes(world).all(({ slotGroupName }) => slotGroupName === "Pottery Wheel");
  await openScreen("/event/104/tickets", { world });
  await press("Edit", (await screen.findByText("10:00")).closest("tr")!);
  await findDialog();
  // The purchase is made while the form is open, so this buyer wasn't there when the page was
  // loaded and must still be reckoned with.
  buy(world, "104", { tickets: [{ typeId: slot!.id, quantity: 1 }] });
  // The first 10 characters of the stored start are its date. The slot keeps its day and moves to
  // 09:30; the new price is saved along with it.
  await fill({ "Start time": `${slot!.checkInStart!.slice(0, 10)} 09:30`, Price: "14" }, await findDialog());
  await press("Save changes", await findDialog());
  await screen.findByText(/The start has changed\. Tell your buyers, and everybody/);
  // From here the test follows the way from the notice into messaging and on to a template, to see
  // that the draft is made ready from the moved slot.
  await press("Open messaging");
  await press("New email");
  await press(/Use this/, await screen.findByRole("listitem", { name: "See you soon" }));
  await screen.findByLabelText("Subject line");
  const audience = { type: "event_ticket_types", ticket_type_ids: [] };
  expect(campaigns(world).all().at(-1)).toMatchObject({ purpose: "service", audience });
});

test("whoever moves a time slot to the time of another is asked, since both will be sold", async () => {
  const { world } = await openScreen("/event/104/tickets");
  const [slot, next] = ticketTypes(world).all(({ slotGroupName }) => slotGroupName === "Pottery Wheel");
  await press("Edit", (await screen.findByText("10:00")).closest("tr")!);
  // The first 16 characters leave out the seconds, as in “2027-01-20 10:00”. With both start and
  // end taken from the next slot, the two occupy the same time.
  await fill(
    { "Start time": next!.checkInStart!.slice(0, 16), "End time": next!.checkInEnd!.slice(0, 16) },
    await findDialog(),
  );
  await press("Save changes", await findDialog());
  // The question comes before the save is final, since two slots at the same time aren't an error
  // but may not be intended.
  await screen.findByText(/Both will be on sale/);
  await press("Cancel", await findDialog());
  expect(ticketTypes(world).find(slot!.id)).toEqual(slot);
});

test("time slots open on today, not on the first day of the season", async () => {
  const world = new World();
  const slots = ticketTypes(world).all(({ slotGroupName }) => slotGroupName === "Pottery Wheel");
  const today = world.now().toISOString().slice(0, 10);
  // Index 0 counts as false, so the first slot gets the early day and the others get today.
  // Without an earlier day in the list, opening on the first day would pass as well.
  slots.forEach(({ id }, at) => {
    const day = at ? today : "2026-12-01";
    ticketTypes(world).change(id, { checkInStart: `${day} 10:00:00`, checkInEnd: `${day} 11:00:00` });
  });
  await openScreen("/event/104/tickets", { world });
  const day = await screen.findByRole("combobox", { name: "Day" });
  // The expected label comes from the same function that the slot groups provide, so the test
  // checks the choice of the day and not its spelling.
  expect(day.textContent).toBe(slotDayLabel(today, "en-GB"));
});

test("time slots on sale for days that an event no longer has are named, also before it is published", async () => {
  const world = new World();
  // Only the event moves, to 2090. The slots keep their days and so lie outside the new dates.
  world.events.change("104", { startDate: "2090-01-20 10:00:00", endDate: "2090-01-22 17:00:00" });
  await openScreen("/event/104/tickets", { world });
  // The pattern asks for a word, a comma and a digit after the colon. It shows that a day is named
  // without tying the test to the seed's dates.
  const notice = /^Time slots are on sale for days outside the event's dates: \w+, \d/;
  await screen.findByText(notice);
  world.events.change("104", { status: "unpublished" });
  // The same World is opened again, so the publish dialog meets the same slots and dates as the
  // tickets page did.
  await openScreen("/event/104/details", { world });
  await press(/^Publish/);
  await within(await findDialog()).findByText(notice);
});

test("whoever lets sold tickets in less often is asked to tell their buyers, but not whoever renames them", async () => {
  const world = new World();
  // Two scans a day are the starting point; the later change to 1 takes something away from people
  // who have already bought.
  ticketTypes(world).change("202", { ticketScanRules: [{ period: "day", quantity: 2 }] });
  const { user } = await openScreen("/event/101/tickets", { world });
  const edit = async (values: Record<string, string>) => {
    // The heading is matched by its beginning only, because the first edit turns “General
    // Admission” into “General” and the second has to find it too.
    await user.click(await screen.findByRole("heading", { name: /^General/ }));
    const form = await findDialog();
    await fill(values, form);
    await press("Save changes", form);
    // The wait for the confirmation belongs to each edit: looking for the notice any earlier would
    // find none, whether or not it was about to come.
    await screen.findByText(/updated/i);
  };
  await edit({ Name: "General" });
  expect(screen.queryByText(/Tell your buyers/)).toBeNull();
  await edit({ "Max Scans": "1" });
  await screen.findByText("When, where or how often people get in has changed. Tell your buyers.");
});

test("a table that lets people in several times begins with a scan for each of its guests, and says when there are too few", async () => {
  const { user } = await openScreen("/event/101/tickets");
  await press("Edit Mezzanine Table");
  const form = await findDialog();
  await within(form).findByRole("textbox", { name: /^Price per table/ });
  await user.click(within(form).getByRole("switch", { name: /^Tickets can be scanned multiple times/ }));
  // The table starts with 4 scans, one for each guest. With 8 guests and still 4 scans, some
  // couldn't get in, which is what the later notice says.
  expect(within(form).getByRole<HTMLInputElement>("textbox", { name: "Scans per table" }).value).toBe("4");
  expect(within(form).queryByText(/^More guests than that can come/)).toBeNull();
  await fill({ "Maximum Guests Per Reservation": "8" }, form);
  await within(form).findByText(/^More guests than that can come/);
});

test("a refused ticket type stays in its dialog with the reason, and can be sent again", async () => {
  const { failNext } = await openScreen("/event/106/tickets");
  const dialog = await draftTicketType("10");
  // The failure is set after the form is filled in and just before it is sent, so that it hits
  // this very request.
  failNext(/^POST .*ticket/, { status: 422, message: "Sales are closed" });
  await press(/^Create/, dialog);
  await screen.findByText("Sales are closed");
  // Nothing is filled in again before the second press. It succeeds only if the dialog has kept
  // the entries and the refusal doesn't block another try.
  await press(/^Create/, dialog);
  await screen.findByRole("heading", { name: "Door" });
});

test("a duplicate keeps its source's seat map and what the form has no field for, but not its sales, and shows its dates", async () => {
  const world = new World();
  const { startDate: checkInStart, endDate: checkInEnd } = world.events.find("101")!;
  // The record is given a field that the form doesn't offer, a sold out mark, and doors equal to
  // the event's own start and end. The first has to survive the copying, the second must not, and
  // the third has to be shown.
  Object.assign(ticketTypes(world).find("203")!, { ledgerCode: "4010", flagSoldOut: true, checkInStart, checkInEnd });
  const { user, sent } = await openScreen("/event/101/tickets", { world });
  await press(/actions.*Balcony|Balcony.*actions/i);
  await user.click(await screen.findByRole("menuitem", { name: "Duplicate Ticket Type" }));
  await screen.findByRole("combobox", { name: /^Doors Open Time/ });
  await press(/^Create/, await findDialog());
  await screen.findByRole("heading", { name: /Balcony.*copy/i });
  const [copy] = ticketTypes(world).all((row) => /Balcony.*copy/i.test(row.displayName));
  expect(copy).toMatchObject({ seatMapId: "501", ledgerCode: "4010", flagSoldOut: false });
  // The whole request is searched as text, so these names are found at any depth. They mustn't be
  // sent along merely because the source has them.
  expect(JSON.stringify(sent(/^POST .*ticket/)[0])).not.toMatch(/realStock|feeBreakdown|sortOrder/);
});

// The add-on's condition names the source by its id. The copy has an id of its own, so its buyers
// don't meet the condition until someone adds it.
test("a duplicate is said to lack the add-ons that only its source's buyers can have", async () => {
  const { user } = await openScreen("/event/101/tickets");
  await press(/actions.*Balcony|Balcony.*actions/i);
  await user.click(await screen.findByRole("menuitem", { name: /Duplicate/ }));
  await press(/^Create/, await findDialog());
  await screen.findByText(
    "These add-ons can't be bought with “Balcony (copy)” until you add it there: Interval Drinks.",
  );
});

test("a duplicate of what only an alternative view sells starts hidden, and its form shows that", async () => {
  const world = new World();
  // The view names Balcony's id, which the copy doesn't share. The copy therefore has to start
  // hidden instead of appearing on the event's own page unasked.
  alternativeViews(world).change("501", { ticketTypes: ["203"] });
  const { user } = await openScreen("/event/101/tickets", { world });
  await press(/actions.*Balcony|Balcony.*actions/i);
  await user.click(await screen.findByRole("menuitem", { name: "Duplicate Ticket Type" }));
  expect(await screen.findByRole("switch", { name: /^Hidden/ })).toHaveProperty("checked", true);
});

test("a type that has sold without a seat map tells who has no seat once it gets one", async () => {
  await openScreen("/event/101/tickets");
  await press("Edit Balcony");
  // Balcony has had its seat map from the start, so only the general rule is shown. Student gets
  // one after sales, and the sentence about earlier tickets is added.
  await screen.findByText("Each seat is sold once. Another date needs its own seat map.");
  await press("Cancel", await findDialog());
  await press("Edit Student");
  await choose("Seat map", "Balcony seats");
  await screen.findByText(/Another date needs its own seat map\. Tickets sold before have no seat\./);
});

test("approval before payment is saved with its type, and goes when orders need no approval", async () => {
  const { world, user } = await openScreen("/event/106/tickets");
  // Each call turns a switch over, whatever its state, so the order and number of the calls below
  // decide what is saved.
  const flip = async (label: RegExp) => user.click(await screen.findByLabelText(label));
  const stored = () => ticketTypes(world).all((row) => row.displayName === "Door");
  const dialog = await draftTicketType("10");
  await press(/advanced/i, dialog);
  await flip(/^Approve orders/);
  await flip(/^Approve before payment/);
  await press(/^Create/, dialog);
  await screen.findByRole("heading", { name: "Door" });
  expect(stored()).toMatchObject([{ flagRequireOrderApproval: true, flagRequirePaymentApproval: true }]);

  await press(/^Edit.*Door/);
  // Off and on again: turning off the approval of orders also clears the approval before payment,
  // and turning it back on mustn't bring that back. That is why the stored values end as true and
  // false.
  await flip(/^Approve orders/);
  await flip(/^Approve orders/);
  await press(/^Save|^Update/, await findDialog());
  await expect.poll(stored).toMatchObject([{ flagRequireOrderApproval: true, flagRequirePaymentApproval: false }]);
});

// Each row holds what is typed after the first day for the doors, what is typed as last entry, and
// the end that should be stored. “first” and “second” stand for dates that are known only once the
// event is read.
test.each([
  ["until the last one is over", "", "second", "second 23:59:00"],
  ["on the day of their doors where last entry is a time alone", " 17:30", "21:00", "first 21:00:00"],
  ["that night, too", "", "1:30", "second 01:30:00"],
])("tickets for certain days let in %s", async (_, opening, lastEntry, until) => {
  const { world, user } = await openScreen("/event/105/tickets");
  const first = world.events.find("105")!.startDate!.slice(0, 10);
  // Adds one to the day and pads it, so 2027-03-09 becomes 2027-03-10. It doesn't carry into the
  // next month, so the event mustn't start on a month's last day.
  const second = first.replace(/\d+$/, (day) => String(Number(day) + 1).padStart(2, "0"));
  const dialog = await draftTicketType("50");
  await press(/advanced/i, dialog);
  await user.click(within(dialog).getByLabelText(/different door times/));
  const dated = (text: string) => text.replace("first", first).replace("second", second);
  // A date alone as last entry lasts until 23:59 of that day. A time alone takes its day from the
  // doors: 21:00 stays on the first day, while 1:30 means the night that follows and falls on the
  // second, although the doors are stored as 00:00 of the first.
  await fill({ "Doors Open Time (optional)": first + opening, "Last Entry Time (optional)": dated(lastEntry) }, dialog);
  await press(/^Create/, dialog);
  const stored = () => ticketTypes(world).all((row) => row.displayName === "Door");
  const checkInStart = `${first}${opening || " 00:00"}:00`;
  await expect.poll(stored).toMatchObject([{ checkInStart, checkInEnd: dated(until) }]);
});

test("a ticket type that two people put on sale in different ways isn't sold in a mixture of both", async () => {
  const { world, user } = await openScreen("/event/101/tickets");
  await press("Edit Student");
  const dialog = await findDialog();
  await user.click(within(dialog).getByRole("radio", { name: "Once the previous ticket type sells out" }));
  // The colleague chooses sales by date while this form is set to follow the previous type. Merged
  // field by field, the type would have both the one and the other.
  ticketTypes(world).change("204", { salesStart: "2099-01-02 10:00:00", salesEnd: "2099-01-05 10:00:00" });
  await press("Save changes", dialog);
  await press("Keep my changes", dialog);
  // The three fields stand for one choice. Keeping one's own therefore has to clear the
  // colleague's dates as well, though this form never touched them.
  const own = { flagAlwaysAvailable: false, salesStart: null, salesEnd: null };
  await waitFor(() => expect(ticketTypes(world).find("204")).toMatchObject(own));
});

test("nor is a table for more guests at least than at most, of which each person has set one", async () => {
  const { world } = await openScreen("/event/101/tickets");
  await press("Edit Mezzanine Table");
  const dialog = await findDialog();
  await fill({ "Minimum Guests Per Reservation": "4" }, dialog);
  // Each change is valid by itself: at least 4 here, at most 3 there. Only the two together
  // contradict each other.
  ticketTypes(world).change("212", { maxGuests: 3 });
  await press("Save changes", dialog);
  await press("Keep my changes", dialog);
  await within(dialog).findByText("Value must be less than or equal to maximum guests");
  // The form has to be checked again after the colleague's value is taken in. The stored minimum
  // stays 2, because 4 at least and 3 at most mustn't be saved.
  expect(ticketTypes(world).find("212")).toMatchObject({ minGuests: 2, maxGuests: 3 });
});

test("renaming a seat map keeps what a colleague has drawn meanwhile", async () => {
  const { world } = await openScreen("/event/101/tickets");
  const row = (await screen.findByText("Balcony seats")).closest("tr")!;
  await press("Edit", row);
  const dialog = await findDialog();
  await fill({ Name: "Upper balcony" }, dialog);
  // The drawing changes after the dialog has opened. A save that sent back the whole map as it was
  // then would wipe this out; both the new name and the new drawing have to remain.
  seatMaps(world).change("501", { data: '{"sections":[]}' });
  await press("Save", dialog);
  await screen.findByText("Upper balcony");
  expect(seatMaps(world).find("501")).toMatchObject({ name: "Upper balcony", data: '{"sections":[]}' });
});

test("whoever has drawn on a seat map is asked before they replace what a colleague has drawn meanwhile", async () => {
  const own = { seatMapData: '{"sections":["Mine"]}', drawnOn: "what was there this morning" };
  const { world } = await openScreen("/event/101/tickets");
  // The draft has to be stored before the dialog opens, since that is when it is taken up. Its
  // drawnOn differs from the stored drawing, which marks the draft as begun on an older state.
  writeDraft(USERS.owner.id, "seat-map:101:501", own);
  const before = seatMaps(world).find("501")?.data;
  await press(/^(Edit|Continue)/, (await screen.findByText("Balcony seats")).closest("tr")!);
  const dialog = await findDialog();
  await press("Save", dialog);
  await within(dialog).findByText(/This has changed since you opened it/);
  // Being asked isn't enough: nothing may have been written by the first Save. Only “Keep my
  // changes” replaces the drawing.
  expect(seatMaps(world).find("501")?.data).toBe(before);
  await press("Keep my changes", dialog);
  await expect.poll(() => seatMaps(world).find("501")?.data).toBe(own.seatMapData);
});

test("a seat map whose answer was lost is created once, also when its work is continued later", async () => {
  const { world, failNext } = await openScreen("/event/106/tickets");
  await press("Create Seat Map");
  await fill({ Name: "Stalls" }, await findDialog());
  // The map is created although the page hears nothing of it. A second attempt could therefore
  // easily create another one.
  failNext(/^POST .*seat-map/, { status: 0, isCarriedOut: true });
  await press("Save", await findDialog());
  await within(await findDialog()).findByRole("alert");
  // Closing keeps the unfinished work, and “Continue” takes it up again. What was already
  // attempted has to survive this too, or the next Save would make a second map.
  await press("Close", await findDialog());
  await press("Continue");
  await press("Save", await findDialog());
  await screen.findByText("Seat map created");
  expect(seatMaps(world).all(({ name }) => name === "Stalls")).toHaveLength(1);
});

test("a ticket type whose answer was lost is listed, and its price doesn't undo a colleague's", async () => {
  const { world, failNext } = await openScreen("/event/106/tickets");
  const dialog = await draftTicketType("10");
  failNext(/^POST .*ticket/, { status: 0, isCarriedOut: true });
  await press(/^Create/, dialog);
  // The new type shows up in the list although the request seemed to fail, so the list has to be
  // loaded again after a lost answer.
  await screen.findByRole("heading", { name: "Door" });
  // The second press has to recognise the type as created and close the dialog, which is why a
  // single row is expected below.
  await press(/^Create/, dialog);
  const stored = () => ticketTypes(world).all((row) => row.displayName === "Door");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(stored()).toHaveLength(1);

  await press(/^Edit.*Door/);
  await fill({ Price: "12" }, await findDialog());
  // The colleague's 15.00 arrives while 12 is typed but not saved. Loading their version has to
  // replace the 12, so the field ends up with 1500 / 100 = 15.
  ticketTypes(world).change(stored()[0]!.id, { faceValue: 1500 });
  await press(/^Save/, await findDialog());
  await press("Load their version");
  expect((await findDialog()).querySelector<HTMLInputElement>("[data-field-name=faceValue] input")?.value).toBe("15");
});

test("whoever goes back to an old figure after a lost answer gets it", async () => {
  const { world, failNext } = await openScreen("/event/101/tickets");
  const [student] = ticketTypes(world).all(({ displayName }) => displayName === "Student");
  const [large] = addOns(world).all(({ name }) => name === "Large");
  // In each pair of figures the second one is the stored value from before the test. For Student,
  // 18 goes through unheard and 15 is then typed to go back.
  const rows = [
    {
      name: "Student",
      field: "Price",
      figures: ["18", "15"],
      // Reads the record afresh at each call, as it is compared before the edit, after the lost
      // answer and at the end.
      stored: () => ticketTypes(world).find(student!.id)?.faceValue,
    },
    { name: "Large", field: "Stock", figures: ["45", "40"], stored: () => addOns(world).find(large!.id)?.stock },
  ];
  for (const { name, field, figures, stored } of rows) {
    const before = stored();
    await press(`Edit ${name}`);
    await fill({ [field]: figures[0]! }, await findDialog());
    failNext(/^PATCH/, { status: 0, isCarriedOut: true });
    await press(/^Save/, await findDialog());
    await screen.findAllByText(/^We got no answer/);
    // Confirms that the first figure really was stored; otherwise ending on the old one would
    // prove nothing.
    expect(stored()).not.toBe(before);
    // The old figure equals what the form had when it was opened. If the form compared only with
    // that, it would see no change, send nothing and leave the first figure in place.
    await fill({ [field]: figures[1]! }, await findDialog());
    await press(/^Save/, await findDialog());
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
    expect(stored()).toBe(before);
  }
});

test("attendee tags that a colleague has added stay, also on the second try", async () => {
  const { world, user } = await openScreen("/event/101/tickets?tab=settings");
  const event = world.events.find("101")!;
  await user.type(await screen.findByLabelText("Attendee tags"), "Press{Enter}");
  // Raising the version along with the tags makes this look like a colleague's save, so that the
  // page's own version is out of date.
  Object.assign(event, { attendeeTags: ["VIP"], version: event.version + 1 });
  await press("Save");
  await screen.findByText(/^Somebody else has changed/);
  await press("Save");
  // The first Save is stopped and the second has to join both lists instead of putting one in the
  // other's place. The order is checked too.
  await waitFor(() => expect(event).toMatchObject({ attendeeTags: ["Press", "VIP"] }));
});

test("a minimum isn't saved over the maximum that a colleague has set meanwhile", async () => {
  const { world } = await openScreen("/event/103/tickets?tab=settings");
  const event = world.events.find("103")!;
  await fill({ "Minimum tickets per order": "4" });
  // A minimum of 4 was fine against the maximum that the page knew. With the colleague's 2 it no
  // longer is, and neither side's form has seen both figures.
  Object.assign(event, { maxTicketsPerOrder: 2, version: event.version + 1 });
  await press("Save");
  await screen.findByText(/^Somebody else has changed/);
  // The second Save is made with the colleague's maximum known, so now the check between the two
  // fields has to stop it. A maximum of 6 then lets 4 through.
  await press("Save");
  await screen.findByText("Must be greater than or equal to the minimum per order (4)");
  await fill({ "Maximum tickets per order": "6" });
  await press("Save");
  await waitFor(() => expect(event).toMatchObject({ minOrder: 4, maxTicketsPerOrder: 6 }));
});

test("a maximum goes back after a lost answer", async () => {
  const { world, failNext } = await openScreen("/event/103/tickets?tab=settings");
  const event = world.events.change("103", { maxTicketsPerOrder: 8 })!;
  // The second pass goes back to the 8 from before the first. It has to be sent even so, because
  // the 6 was stored although its answer was lost.
  for (const maximum of ["6", "8"]) {
    await fill({ "Maximum tickets per order": maximum });
    failNext(/^PATCH .*events/, { status: 0, isCarriedOut: true });
    await press("Save");
    // The mark goes away without an answer to the save, so the page has to find out from the
    // server that its change has arrived.
    await waitFor(() => expect(screen.queryByText("Unsaved changes")).toBeNull());
    expect(event.maxTicketsPerOrder).toBe(Number(maximum));
  }
});

test("a maximum that a colleague has set is replaced only by one who has been told, also after a reload", async () => {
  const { world } = await openScreen("/event/103/tickets?tab=settings");
  const event = world.events.find("103")!;
  await fill({ "Maximum tickets per order": "9" });
  Object.assign(event, { maxTicketsPerOrder: 6, version: event.version + 1 });
  // The copy is made while the unsaved 9 is still kept in the session storage. Putting it back
  // before the second opening plays a reload in the same tab.
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  await openScreen("/event/103/tickets?tab=settings", { world, before });
  await screen.findByDisplayValue("9");
  await press("Save");
  await screen.findByRole("button", { name: "Load their version" });
  // After the reload the page reads the colleague's 6 as the current state, yet the 9 was typed
  // before it. Pressing Save again isn't consent; only “Keep my changes” is.
  await press("Save");
  expect(event.maxTicketsPerOrder).toBe(6);
  await press("Keep my changes");
  await waitFor(() => expect(event.maxTicketsPerOrder).toBe(9));
});

test("a switch against scalping leaves a colleague's as it is, also on the second try", async () => {
  const world = new World();
  const event = world.events.change("101", { flagCollectNames: true, flagNameChecks: false })!;
  // The two values are copied before anyone changes them, so the end can be compared with the
  // start although the record itself changes.
  const { flagIDRequired, flagResaleEnabled } = event;
  const { user } = await openScreen("/event/101/tickets?tab=settings", { world });
  await press(/^Edit anti-scalping/i);
  const dialog = await findDialog();
  await user.click(within(dialog).getByLabelText(/^Require ID/));
  await user.click(within(dialog).getByLabelText(/^Collect ticket holder names/));
  // The colleague turns over one switch that this form leaves alone, and one that depends on a
  // switch this form has just turned off.
  Object.assign(event, { flagResaleEnabled: !flagResaleEnabled, flagNameChecks: true, version: event.version + 1 });
  await press("Save", dialog);
  await screen.findByText(/^Somebody else has changed/);
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(event).toMatchObject({ flagIDRequired: !flagIDRequired, flagResaleEnabled: !flagResaleEnabled });
  // Names can't be checked when none are collected. Turning off the collection therefore also
  // turns off the colleague's name checks, unlike resale, which stays as they set it.
  expect(event).toMatchObject({ flagCollectNames: false, flagNameChecks: false });
});

test("a switch against scalping goes back after a lost answer", async () => {
  const { world, user, failNext } = await openScreen("/event/102/tickets?tab=settings");
  await press(/^Edit anti-scalping/i);
  const dialog = await findDialog();
  await user.click(within(dialog).getByLabelText(/^Require ID/));
  failNext(/^PATCH .*events/, { status: 0, isCarriedOut: true });
  await press("Save", dialog);
  await screen.findByText(/^We got no answer/);
  // Waits until the page behind the dialog shows the stored state. The dt selector picks the entry
  // there and not the dialog's label of the same name.
  await waitFor(() => expect(screen.getByText("Require ID", { selector: "dt" }).nextSibling?.textContent).toBe("On"));
  await user.click(within(dialog).getByLabelText(/^Require ID/));
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // The switch is back at its first state, so the form has to send the change although it equals
  // what was there when it was opened.
  expect(world.events.find("102")?.flagIDRequired).toBe(false);
});

test("an add-on's price doesn't undo a colleague's, and a sale meanwhile is no conflict", async () => {
  const { world } = await openScreen("/event/101/tickets");
  const [drinks] = addOns(world).all(({ name }) => name === "Interval Drinks");
  // Opens the form and types a price, but stops before Save, so that the colleague's change can
  // come in between.
  const save = async (price: string) => {
    await press("Edit Interval Drinks");
    await fill({ Price: price }, await findDialog());
  };
  await save("13");
  // One piece fewer in stock is what a sale leaves behind. As only the price was edited here, it
  // must go through without a question.
  addOns(world).change(drinks!.id, { stock: drinks!.stock! - 1 });
  await press(/^Save/, await findDialog());
  await waitFor(() => expect(addOns(world).find(drinks!.id)?.faceValue).toBe(1300));
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await save("14");
  // Now the same field is changed on both sides, 14 here and 15 there, and the organiser has to
  // choose before 1400 is stored.
  addOns(world).change(drinks!.id, { faceValue: 1500 });
  await press(/^Save/, await findDialog());
  await press("Keep my changes");
  await waitFor(() => expect(addOns(world).find(drinks!.id)?.faceValue).toBe(1400));
});

test("a new number of tickets asks before it puts on sale what a colleague has marked as sold out", async () => {
  const { world } = await openScreen("/event/101/tickets");
  const [balcony] = ticketTypes(world).all(
    ({ displayName, eventId }) => displayName === "Balcony" && eventId === "101",
  );
  await press("Edit Balcony");
  await fill({ "Max number of sales": "100" }, await findDialog());
  ticketTypes(world).change(balcony!.id, { flagSoldOut: true });
  await press(/^Save/, await findDialog());
  await screen.findByText(/^It has been marked as sold out/);
  // The old number, 80, is still stored. A new number puts the type back on sale, so it has to
  // wait for the confirmation when the mark came after the form was opened.
  expect(ticketTypes(world).find(balcony!.id)).toMatchObject({ flagSoldOut: true, maxInventory: 80 });
  await press("Confirm");
  await waitFor(() => expect(ticketTypes(world).find(balcony!.id)).toMatchObject({ maxInventory: 100 }));
});

test("whoever opens what is marked as sold out reads how it goes back on sale", async () => {
  const world = new World();
  const [balcony] = ticketTypes(world).all(({ displayName }) => displayName === "Balcony");
  ticketTypes(world).change(balcony!.id, { flagSoldOut: true });
  await openScreen("/event/101/tickets", { world });
  await press("Edit Balcony");
  // The hint is there on opening, before any change, since the mark was already set when the page
  // was loaded.
  expect((await findDialog()).textContent).toContain("A new number of tickets puts it back on sale.");
});

test.each(["Interval Drinks", "Large"])("the stock of %s doesn't undo a colleague's", async (name) => {
  const { world } = await openScreen("/event/101/tickets");
  const [row] = addOns(world).all((addOn) => addOn.name === name);
  await press(`Edit ${name}`);
  await fill({ Stock: "45" }, await findDialog());
  // The stock goes up by 20, which no sale would do, so it counts as a colleague's change and
  // leads to the question.
  addOns(world).change(row!.id, { stock: row!.stock! + 20 });
  await press(/^Save/, await findDialog());
  await press("Keep my changes");
  // The stock is read through the same helper for both add-ons, so the check also holds where it
  // isn't simply the row's own figure.
  await waitFor(() => expect(addOnStockOf(world, addOns(world).find(row!.id)!)).toBe(45));

  // Nor does a colleague's "unlimited" undo one's own.
  await press(`Edit ${name}`);
  await fill({ Stock: "50" }, await findDialog());
  // A stock of null means unlimited. It has to count as a change like any number, not as a missing
  // value that one's own 50 may replace unasked.
  addOns(world).change(row!.id, { stock: null });
  await press(/^Save/, await findDialog());
  await press("Keep my changes");
  await waitFor(() => expect(addOnStockOf(world, addOns(world).find(row!.id)!)).toBe(50));
});

test("what isn't sold of a hold can go back on sale", async () => {
  const world = new World();
  const [type] = ticketTypes(world).all(
    ({ displayName, eventId }) => displayName === "First Release" && eventId === "102",
  );
  const [order] = ordersWithType(world, type!);
  // Marks one ticket that has already been sold as taken from the hold, so that the hold is partly
  // used.
  order!.tickets.find(({ typeId }) => typeId === type!.id)!.holdId = "hotel";
  type!.ticketHolds = [{ id: "hotel", description: "Quay Hotel", quantity: 8 }];
  const { user } = await openScreen("/event/102/tickets", { world });
  // Measured with the hold in place, since only the difference that its removal makes is of
  // interest.
  const left = stockOf(world, type!);
  await press("Edit First Release");
  await user.click(await within(await findDialog()).findByLabelText(/^Hold tickets/));
  await press(/^Save/, await findDialog());
  // Of the 8 held, 1 is sold, so 8 − 1 = 7 come back. Giving back all 8 would offer one ticket
  // twice.
  await waitFor(() => expect(stockOf(world, ticketTypes(world).find(type!.id)!)).toBe(left + 7));
});

test("a hold is changed as its hint says: another one is added, and it is removed", async () => {
  const { sent } = await openScreen("/event/101/tickets");
  await press("Edit General Admission");
  const dialog = await findDialog();
  await press("+ Add hold", dialog);
  // The new hold is added after the existing one, so the first button removes the old hold. That
  // leaves a single set of fields for the values typed below.
  fireEvent.click(within(dialog).getAllByRole("button", { name: "Remove hold" })[0]!);
  await fill({ "Hold for": "Artists' guests", "Quantity of tickets": "6" }, dialog);
  await press(/^Save/, dialog);
  const ticketHolds = [{ description: "Artists' guests", quantity: 6 }];
  // The list in the request must hold the new hold alone: a changed hold is a new one, and the old
  // one must not be sent again.
  await waitFor(() =>
    expect(sent("PATCH /api/event/101/ticket-type/202")).toMatchObject([{ data: { attributes: { ticketHolds } } }]),
  );
});

test("a deletion names whose tickets go with the type, what everybody can then buy and, where its answer was lost, leaves no add-on reserved", async () => {
  const world = new World();
  const [type] = ticketTypes(world).all(({ displayName, eventId }) => displayName === "Press" && eventId === "101");
  type!.ticketHolds = [{ id: "radio", description: "Radio crew", quantity: 5 }];
  // The auction keeps ids as numbers while ticket types and add-ons use strings, so finding the
  // auction takes a conversion.
  auctions(world).change("1", { ticketTypeIds: [202, Number(type!.id)] });
  addOns(world).change("401", { prerequisiteTicketTypeIds: [type!.id] });
  // This add-on also goes with 203 and thus stays reserved after the deletion. The sentence below
  // is matched in full and ends after the other add-on's name, so this one mustn't be listed.
  addOns(world).change("402", { prerequisiteTicketTypeIds: [type!.id, "203"] });
  const { user, failNext } = await openScreen("/event/101/tickets", { world });
  await press(/actions.*Press|Press.*actions/i);
  await user.click(await screen.findByRole("menuitem", { name: "Delete Ticket Type" }));
  await screen.findByText("Radio crew: 5 held");
  await screen.findByText("The auction “Meet the band” can't sell it any more.");
  await screen.findByText(`Everybody can then buy: ${addOns(world).find("401")!.name}.`);
  failNext(/^DELETE .*ticket-type/, { status: 0, isCarriedOut: true });
  await press("Delete", await findDialog());
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(ticketTypes(world).find(type!.id)).toBeUndefined();
  // The deleted id has to go from the add-on's conditions even though the answer to the deletion
  // was lost. Only 203 is left.
  expect(addOns(world).find("402")).toMatchObject({ prerequisiteTicketTypeIds: ["203"] });
});
