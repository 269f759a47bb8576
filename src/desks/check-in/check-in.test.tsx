/*
 * Runs the check-in page and its endpoints against a simulated venue, a World that holds events,
 * orders, scans and a clock of its own. Most tests first shape that world by placing orders and
 * scanning tickets directly, then open the screen or call the API as some user and compare what
 * comes back. The page and the test share one world, so a change made after the page has opened
 * stands for a colleague at the door and shows only once the page fetches again. Opening the
 * screen anew with the same world keeps all that happened in it.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import type { Network } from "@/test/network";
import { findDialog, openScreen, press } from "@/test/screen";
import { HOUR, MINUTE } from "../../../local-api/clock.ts";
import { isLive } from "../../../local-api/sales/figures.ts";
import { addLargeEvent, sellOneMore } from "../../../local-api/sales/large-event.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { placeOrder, refundOrder, scanTicket, unscanTicket } from "../../../local-api/sales/writes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { permissions } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { entryPasses, scanPass } from "../../../local-api/tickets/passes/entry-passes.ts";
import { seasonEvents } from "../../../local-api/tickets/seating/charts.ts";
import { fromApiTime, toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

/** Two tickets, of which the first is let in. */
function worldWithArrival(firstName = "Robin") {
  // The first name is a parameter for the test on copying, which needs an awkward one. Both
  // tickets belong to one order, so a search for the buyer finds two rows.
  const world = new World();
  const event = world.events.find("101")!;
  const buyer = { firstName, lastName: "Quill", email: "rq@post.example" };
  const [ticket, other] = placeOrder(world, event, { buyer, tickets: [{ typeId: "202", quantity: 2 }] }).tickets;
  // Scans in the world itself and not through the page, so an open page learns of it only by
  // fetching. Scanning a ticket that is already in is allowed here and ends as a refusal.
  const scan = (code: string) => scanTicket(world, event, { code, staff: "Rhys Morgan", zone: "Main gate" });
  scan(ticket!.id);
  // scanOther waits to be called, so a test can let the second ticket in while the page is open.
  return { world, ticket: ticket!, scan, scanOther: () => scan(other!.id) };
}

/**
 * Each tab with the label beside its total. The figure is looked for in the label's parent, so a
 * label has to stand in one element with its number.
 */
const VIEWS = {
  Date: "Total Check-Ins",
  Hourly: "Total Check-Ins",
  "Ticket Type": "Checked In Tickets",
  "By Staff Member": "Total Check-Ins",
};

test("whoever looks after a festival's door reads which tickets let in only once, for lack of a rule or door times", async () => {
  const world = new World();
  const event = world.events.find("101")!;
  // Opens the page afresh each time, so changes to the event or its ticket types count. It waits
  // for the figures first, because queryByText answers at once and would find nothing on a page
  // still loading.
  const readNotice = async () => {
    await openScreen("/event/101/checkin", { world });
    await screen.findByText("Not arrived yet");
    return screen.queryByText(/let in only once/);
  };
  expect(await readNotice()).toBeNull();

  // From here the event lasts 22 hours. Each ticket type is then put in one of three cases: the
  // first may come in from start to end but has no rule, the second has a door time that ends
  // early, and the others have a scan rule of their own.
  event.endDate = toApiTime(fromApiTime(event.startDate) + 22 * HOUR);
  const ticketScanRules = [{ period: "day", quantity: 2 }];
  const [first, ofOneDay, ...others] = ticketTypes(world).all(
    (type) => type.eventId === "101" && type.kind === "ticket",
  );
  ticketTypes(world).change(first!.id, { checkInStart: event.startDate, checkInEnd: event.endDate });
  ticketTypes(world).change(ofOneDay!.id, { checkInEnd: event.startDate });
  for (const { id } of others) ticketTypes(world).change(id, { ticketScanRules });
  await readNotice();
  // The full stop right after the name matters: it shows that the first type is the only one
  // listed, with the second and the others left out.
  await screen.findByText(new RegExp(`any day of the event: ${first!.displayName}\\.`));
  expect(screen.getByRole("link", { name: "Open tickets" }).getAttribute("href")).toBe("/event/101/tickets");

  // On a season's seat map a ticket is for one night, or for all of them, however long it lasts.
  event.seatProvider = "seats_io";
  // The end of the first type's door time has to move along with the event, or it would no longer
  // cover the whole event and would drop out of the notice.
  event.endDate = toApiTime(fromApiTime(event.startDate) + 100 * 24 * HOUR);
  ticketTypes(world).change(first!.id, { checkInEnd: event.endDate });
  await readNotice();
  await screen.findByText(new RegExp(`^Tickets for all days let in only once: ${first!.displayName}\\.`));

  // A rule on the event itself covers every ticket type, so the notice goes although the first
  // type still has no rule.
  event.eventRules = { ticket_scan_rules: ticketScanRules };
  expect(await readNotice()).toBeNull();
});

// The advice needs two things at once: a scan refused because the ticket is already in, and no
// rule on the event. The three readings take first neither refusal nor rule, then the refusal
// alone, then both.
test("once somebody is turned away as already in, the page says how everybody gets in again after an evacuation", async () => {
  const { world, ticket, scan } = worldWithArrival();
  const openRefusals = async () => {
    await openScreen("/event/101/checkin", { world });
    await press(/^Show zones/);
    await screen.findByText("Rhys Morgan");
    return screen.queryByText(/as after an evacuation/);
  };
  expect(await openRefusals()).toBeNull();
  // The helper has already let this ticket in, so this second scan is the one that is turned away.
  scan(ticket.id);
  const advice = await openRefusals();
  expect(within(advice!).getByRole("link").getAttribute("href")).toBe("/event/101/details#scroll-to-rules");
  world.events.find("101")!.eventRules = { ticket_scan_rules: [{ period: "day", quantity: 1 }] };
  expect(await openRefusals()).toBeNull();
});

test("every view counts a scan, and drops it after an unscan", async () => {
  const { world, scanOther } = worldWithArrival();
  const { user } = await openScreen("/event/101/checkin", { world, as: USERS.limitedSupport });
  const openTab = async (name: string) => user.click(await screen.findByRole("tab", { name }));
  // Of 359 tickets, 358 are still to come after one scan and 357 after two. That number is awaited
  // first, so the tabs are read only once the new figures are there.
  async function expectEverywhere(count: number) {
    await screen.findByText(String(359 - count));
    for (const [tab, label] of Object.entries(VIEWS)) {
      await openTab(tab);
      await waitFor(() => expect(screen.getByText(label).parentElement?.textContent).toContain(String(count)));
    }
  }
  await expectEverywhere(1);
  scanOther();
  // The second scan happened outside the page, which therefore has to be told to fetch. After the
  // unscan below no such press is needed, since the page made that change itself.
  await press("Refresh");
  await expectEverywhere(2);

  await openTab("Individual Tickets");
  await user.click((await screen.findAllByRole("button", { name: /More actions/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Unscan" }));
  await press("Unscan", await findDialog());
  await screen.findByText("The last scan is undone; any earlier ones stay");
  // Two rows were checked in before; one label left means that one row alone went back.
  await waitFor(() => expect(screen.getAllByText("Checked In")).toHaveLength(1));
  await expectEverywhere(1);
});

// The order of steps is the point. The dialog opens on the first scan, a colleague undoes that
// scan, and the holder comes in again. Confirming must then be refused, as it would undo a scan
// that the user has never seen.
test("a scan that a colleague has taken back isn't taken back again once its holder is in", async () => {
  const { world, ticket, scan } = worldWithArrival();
  const { user } = await openScreen("/event/101/checkin?tab=tickets", { world });
  await user.click((await screen.findAllByRole("button", { name: /More actions/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Unscan" }));
  unscanTicket(world, ticket);
  // A minute passes so that the new scan has another time than the one the open dialog was about.
  world.clock.advance(MINUTE);
  scan(ticket.id);
  await press("Unscan", await findDialog());
  await screen.findByText(/^This has changed since you last saw it/);
  expect(ticket.status).toBe("checked in");
});

// The pass is the only thing scanned, so no ticket counts as checked in. The name of the member of
// staff shows that the page still lists the scan and doesn't call the door empty.
test("where only the holders of a pass have come, nobody reads that nobody has", async () => {
  const world = new World();
  const [pass] = entryPasses(world).all();
  scanPass(world, world.events.find("101")!, pass!, { code: pass!.id, staff: "Rhys Morgan", zone: "Main gate" });
  const { user } = await openScreen("/event/101/checkin", { world });
  await user.click(await screen.findByRole("button", { name: /^Show zones/ }));
  await screen.findByText("Rhys Morgan");
});

// Eight tickets are sold, seven come in, and three of those seven are refunded afterwards. All
// eight must stay in the total: one missing of eight is 12.5%, which the recap rounds to 13%, and
// seven of eight is 87.5%, shown there as 88%. Dropping the refunded three would give one of five,
// or 20%.
test("whoever is refunded once they are in still counts among all tickets, here and in the recap", async () => {
  const world = new World();
  const event = world.events.find("103")!;
  const buyer = { firstName: "Robin", lastName: "Quill", email: "rq@post.example" };
  const order = placeOrder(world, event, { buyer, tickets: [{ typeId: "231", quantity: 8 }] });
  const arrived = order.tickets.slice(0, 7);
  for (const { id } of arrived) scanTicket(world, event, { code: id, staff: "Rhys Morgan", zone: "Main gate" });
  refundOrder(world, order, { parts: arrived.slice(0, 3) });
  // The end moves into the past only after the scans, so that the one ticket still missing counts
  // as a no-show. The plus sign turns the time into milliseconds.
  event.endDate = toApiTime(+world.now() - HOUR);
  await signIn(USERS.owner, world).get("events/103/recap");
  world.clock.advance(MINUTE);

  await openScreen("/event/103/checkin", { world });
  await screen.findByText("of 8 sold");
  await screen.findByText("12.5%");
  await openScreen("/event/103/recap", { world });
  await screen.findByText("88% of the tickets");
  await screen.findByText("13%");
});

// The event ran from five hours ago to one hour ago without a scan. Both the count and the rate
// must show a dash, because without scans nobody can tell who stayed away.
test("after an event at which nobody was scanned, its ticket holders aren't called no-shows", async () => {
  const world = new World();
  const endDate = toApiTime(+world.now() - HOUR);
  Object.assign(world.events.find("101")!, { startDate: toApiTime(+world.now() - 5 * HOUR), endDate });
  await openScreen("/event/101/checkin", { world });
  const label = await screen.findByText("No-shows");
  expect(label.closest("section")?.textContent).toMatch(/—No-shows—No-show rate/);
});

// The same word is searched for twice, and between the two the second ticket comes in. The second
// search has to show the new state and not the answer kept from the first.
test("who is searched for again shows as checked in once they are", async () => {
  const { world, scanOther } = worldWithArrival();
  const { user } = await openScreen("/event/101/checkin?tab=tickets", { world });
  const field = await screen.findByPlaceholderText("Name, email or order ID");
  for (const count of [1, 2]) {
    await user.clear(field);
    // More than two rows waiting to come in means that the full list is back. Without this wait
    // the rows of the last search could pass for those of the next.
    await waitFor(() => expect(screen.getAllByText("Not Yet").length).toBeGreaterThan(2));
    await user.type(field, "quill");
    await waitFor(() => expect(screen.getAllByText("Not Linked")).toHaveLength(2));
    await waitFor(() => expect(screen.getAllByText("Checked In")).toHaveLength(count));
    if (count === 1) scanOther();
  }
});

// The name begins with an equals sign, which a spreadsheet would read as a formula, and ends in a
// tab, which would start a tenth column. The copy puts an apostrophe before the first and leaves a
// single space for the second.
test("a copy of the tickets found has nine columns, and no formula", async () => {
  const { world, ticket } = worldWithArrival("=Robin\t");
  const { user } = await openScreen("/event/101/checkin?tab=tickets", { world });
  await user.type(await screen.findByPlaceholderText("Name, email or order ID"), "quill");
  await waitFor(() => expect(screen.getAllByText("Not Linked")).toHaveLength(2));
  await press(/copy/i, screen.getByRole("tabpanel"));
  const lines = (await navigator.clipboard.readText()).split("\n").map((line) => line.split("\t"));
  // A heading and the two tickets make three lines.
  expect(lines.map((cells) => cells.length)).toEqual([9, 9, 9]);
  expect(lines[1]?.slice(0, 3)).toEqual([ticket.id, ticket.orderId, "'=Robin Quill"]);
});

// Ten rows a page put the last of 5,000 tickets on page 500. Sorting by another column leads back
// to page 1, as the old place means nothing in a new order.
test("of 5,000 tickets the door reads ten at a time, and a copy has the first thousand", async () => {
  const world = new World();
  const event = addLargeEvent(world, 2500);
  sellOneMore(world, event);
  const { sent } = await openScreen(`/event/${event.id}/checkin?tab=tickets`, { world });
  const expectPage = (page: string) =>
    waitFor(() => expect(screen.getByRole("button", { current: "page" }).textContent).toBe(page));
  await press("500");
  await expectPage("500");
  await press("Ticket Holder");
  await expectPage("1");
  // One request each for the first page, for page 500 and for the sorted list; skipping 499 pages
  // costs nothing.
  expect(sent(/check-in\/tickets.*per_page=10\b/)).toHaveLength(3);

  await press(/copy/i, screen.getByRole("tabpanel"));
  await screen.findByText("Data copied: 1,000 rows");
  // A thousand rows and the heading. The copy takes a single request more, which makes four in
  // all.
  expect((await navigator.clipboard.readText()).split("\n")).toHaveLength(1001);
  expect(sent("check-in/tickets")).toHaveLength(4);
});

// The summary is answered by the test, which makes the event look large, while the rest comes from
// the small world. Nothing is pressed after the scan, so the page has to notice the arrival by its
// own fetching.
test("with 40,000 tickets, the first who come in show within a minute", async () => {
  // The faked clock also moves on with real time, as the waits inside findBy and waitFor would
  // otherwise hang. Real timers return when the test ends, even if it fails.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const { world, ticket } = worldWithArrival();
  unscanTicket(world, ticket);
  const check_in_summary = { sold: 40_000, checked_in: 0 };
  const answerSummary = ({ answerWith }: Network) => answerWith("check-in/summary", { data: { check_in_summary } });
  await openScreen("/event/101/checkin", { world, before: answerSummary });
  await screen.findByText(/^Nobody has checked in yet/);
  scanTicket(world, world.events.find("101")!, { code: ticket.id, staff: "Rhys Morgan", zone: "Main gate" });
  // The answer refers to this same object, so the next request for the summary gets the new count.
  check_in_summary.checked_in = 1;
  await act(() => vi.advanceTimersByTimeAsync(61_000));
  await waitFor(() => expect(screen.queryByText(/^Nobody has checked in yet/)).toBeNull());
});

test("add-ons are counted one by one, or in their groups", async () => {
  const world = new World();
  const event = world.events.find("101")!;
  const buyer = { firstName: "Robin", lastName: "Quill", email: "rq@post.example" };
  const [shirt] = placeOrder(world, event, { buyer, tickets: [], addOns: [{ typeId: "403", quantity: 1 }] }).addOns;
  scanTicket(world, event, { code: shirt!.id, staff: "Rhys Morgan", zone: "Main gate" });
  const { user } = await openScreen("/event/101/checkin?tab=add-ons", { world });
  const rowOf = async (name: string) => (await screen.findByText(name)).closest("tr")?.textContent;
  // Nine shirts in Small are sold and one is handed out, which leaves eight. In groups, all sizes
  // fall into one row of 28, of which 27 remain.
  expect(await rowOf("Winter Lights T-shirt · Small")).toContain("1 / 9 (8 remaining)");
  await user.click(screen.getByLabelText("Show in groups"));
  expect(await rowOf("Winter Lights T-shirt")).toContain("1 / 28 (27 remaining)");
});

test("a day of time slots opens into its times", async () => {
  const { user } = await openScreen("/event/110/checkin?tab=ticket-type");
  const slots = await screen.findByRole("table", { name: "Time slots" });
  // The search is limited to the table of time slots, since the other tables with a share column
  // have cells that end in the same word.
  await user.click(within(slots).getAllByText(/remaining\)/)[0]!);
  expect((await screen.findAllByText(/^\d\d:00$/)).length).toBeGreaterThan(1);
});

// Four tickets are bought and three get a night: two on the 9th, at 14:00 and 19:30, and one on
// the 10th. The fourth has none and counts towards neither day. Only the matinee ticket is
// scanned, so the 9th has one of two in.
test("each night of a play shows who is in, with its matinee and its evening", async () => {
  const { world, get } = signIn();
  const event = world.events.find("101")!;
  const buyer = { firstName: "Robin", lastName: "Quill", email: "rq@post.example" };
  const { tickets } = placeOrder(world, event, { buyer, tickets: [{ typeId: "202", quantity: 4 }] });
  for (const [place, start] of ["09 14:00", "09 19:30", "10 19:30"].entries()) {
    const night = { eventId: "101", name: "", eventStartsAt: `2027-01-${start}:00`, isEnabled: true };
    tickets[place]!.seatDayId = seasonEvents(world).create(night).id;
  }
  scanTicket(world, event, { code: tickets[0]!.id, staff: "Rhys Morgan", zone: "Main gate" });
  const { slot_dates } = (await get("events/101/check-in/figures")).data;
  expect(slot_dates).toMatchObject([
    { date: "2027-01-09", checkedInCount: 1, total: 2 },
    { date: "2027-01-10", checkedInCount: 0, total: 1 },
  ]);
  // The id of a day is its date, which goes into the path.
  expect((await get("events/101/check-in/slots/2027-01-09")).data).toMatchObject([
    { time: "14:00", checkedInCount: 1, total: 1 },
    { time: "19:30", checkedInCount: 0, total: 1 },
  ]);
});

// The last guest is searched for, because the first might be found by the buyer's details alone.
// The answer must be the table's one ticket, known by its code.
test("a table is found by each of its guests", async () => {
  const api = signIn();
  const tables = salesOf(api.world, "101").orders.flatMap(({ tickets }) => tickets.filter((one) => one.attendees));
  const [table] = tables.filter(isLive);
  const search = table!.attendees!.at(-1)!.email;
  expect((await api.get(`events/101/check-in/tickets?search=${search}`)).data).toMatchObject([{ qr_data: table!.id }]);
});

test("whose order still waits for its approval or payment isn't on the door's list", async () => {
  const api = signIn();
  const { id } = salesOf(api.world, "102").orders.find(({ status }) => status === "Pending")!;
  expect((await api.get(`events/102/check-in/tickets?search=${id}`)).data).toEqual([]);
});

// A promoter may read all three answers, but no ticket code and no @ sign may occur anywhere in
// them. Searching by address finds nothing either, as a hit would confirm whose address it is.
test("a promoter gets neither codes nor addresses, and can't unscan", async () => {
  const { world, ticket } = worldWithArrival();
  const api = signIn(USERS.promoter, world);
  const answers = await Promise.all(
    ["tickets", "figures", "summary"].map((name) => api.get(`events/101/check-in/${name}`)),
  );
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  expect(JSON.stringify(answers)).not.toMatch(new RegExp(`${ticket.id}|@`));
  expect((await api.get("events/101/check-in/tickets?search=rq@post")).data).toEqual([]);
  expect((await api.post(`events/101/check-in/tickets/${ticket.id}/unscan`)).status).toBe(403);
  // The owner may unscan, yet the ticket belongs to event 101, so under event 102 it isn't found.
  expect((await api.as(USERS.owner).post(`events/102/check-in/tickets/${ticket.id}/unscan`)).status).toBe(404);
});

// The permissions go while the page is open. The next fetch must replace the figures already
// shown, not just fail and leave them standing.
test("whoever is taken off the team while they look at the arrivals no longer sees them", async () => {
  const { world } = await openScreen("/event/101/checkin?tab=tickets", { as: USERS.doorStaff });
  await screen.findByText("Not arrived yet");
  for (const { id } of permissions(world).all(({ userId }) => userId === USERS.doorStaff.id))
    permissions(world).remove(id);
  await press("Refresh");
  await screen.findByText("You don't have access to this page");
  expect(screen.queryByText("Not arrived yet")).toBeNull();
});

// The same arrivals are counted in six ways: three series, paid and guest tickets by type, the
// figures and the list. Each has to equal checked_in.
test("the figures of a festival agree with one another", async () => {
  const api = signIn();
  const read = async (name: string) => (await api.get(`events/108/check-in/${name}`)).data;
  const { sold, checked_in, series, by_ticket_type } = (await read("summary")).check_in_summary;
  const add = (rows: Record<string, number>[], field: string) => rows.reduce((total, row) => total + row[field]!, 0);
  // 5,000 a page is more than the 4,434 tickets sold, so one request brings the whole list.
  const lists: { checked_in_at: string | null }[][] = [
    (await read("figures")).ticket_checkins,
    await read("tickets?per_page=5000"),
  ];
  expect([sold, ...lists.map((rows) => rows.length)]).toEqual([4434, 4434, 4434]);
  expect([
    ...["15_min", "hourly", "daily"].map((name) => add(series[name], "count")),
    add(by_ticket_type, "paid") + add(by_ticket_type, "guest"),
    ...lists.map((rows) => rows.filter((row) => row.checked_in_at).length),
  ]).toEqual(Array.from({ length: 6 }, () => checked_in));
});
