// No map is drawn here, as nothing has a size: these go by the lists beside it.
import { runInNewContext } from "node:vm";
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { appConfig } from "@/kernel/config";
import { forgetReservation } from "@/orders/guest-seating";
import type { Network } from "@/test/network";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { channels, chartLinks, seasonEvents } from "../../../local-api/tickets/seating/charts.ts";
import { addSeatedEvents, SEATED_EVENTS } from "../../../local-api/tickets/seating/seed.ts";
import { World } from "../../../local-api/world.ts";
import type { DesignerSettings, EventManagerOptions } from "./chart/seatsio";

/**
 * Each call gets a world of its own, so tests don't see each other's reservations. The second
 * argument is appended to the path and may be a deeper path or a query, such as "/invitations" or
 * "?tab=plx".
 */
function openSeating(eventId: string, below = "") {
  const world = new World();
  addSeatedEvents(world);
  return openScreen(`/event/${eventId}/seating${below}`, { world });
}

test("seats of one tier are reserved, also over a lost answer, and released singly or all at once", async () => {
  const { user, failNext } = await openSeating(SEATED_EVENTS.blocks);
  await choose("Add the next free seat in…", "Block 108");
  // The list is still open after the first choice, so clicking Block 108 again takes its next free
  // seat. That makes two seats in the block and one on the floor, which is what brings up the
  // message about price tiers.
  for (const name of ["Block 108", "Floor"]) await user.click(screen.getByRole("option", { name }));
  await screen.findByText("Seats that are reserved together must be of one price tier.");
  await press(/Remove Floor/);
  // The server does the work but its answer never arrives. The screen must still find out that the
  // seats are held and show the timer.
  failNext("/seats/reservations", { status: 0, isCarriedOut: true });
  await press("Reserve 2 seats");
  // Either minute is accepted, as a moment may already have passed since the hold began.
  expect((await screen.findByRole("timer")).textContent).toMatch(/^Held for 1[45]:/);

  await press(/Remove Block 108 A1/);
  await waitFor(() => expect(screen.queryByText("Block 108 A1")).toBeNull());
  // Releasing A1 must leave its neighbour held, so A2 is looked for before everything is released.
  screen.getByText("Block 108 A2");
  await press("Release all seats");
  await waitFor(() => expect(screen.queryByRole("timer")).toBeNull());
  // The stored id has to go with the timer, or a later visit would start from a reservation that
  // is already released.
  expect(localStorage.getItem("reservationId")).toBeNull();
});

// Naming guests can take longer than the hold lasts. Issuing then has to reserve the chosen seats
// again instead of failing.
test("guests who were named for longer than their seats were held still get these", async () => {
  const { sent } = await openSeating(SEATED_EVENTS.blocks);
  await choose("Add the next free seat in…", "Block 108");
  await press("Reserve 1 seat");
  await press("Issue guest tickets");
  const email = "choir@post.example";
  await fill({ Email: email, "Confirm Email": email, "First Name": "Ada", "Last Name": "Pell" });
  // Dropping the reservation while the form is open stands for a hold that ran out.
  forgetReservation();
  await press("Issue Tickets");
  await screen.findByText("Guest tickets have been sent");
  // The first request comes from the Reserve button, the second from issuing the tickets without a
  // reservation.
  expect(sent("POST /api/event/122/seats/reservations")).toHaveLength(2);
});

test("seats that became tickets over a lost answer are no longer held", async () => {
  const { failNext } = await openSeating(SEATED_EVENTS.blocks);
  await choose("Add the next free seat in…", "Block 108");
  await press("Reserve 1 seat");
  await press("Issue guest tickets");
  const email = "choir@post.example";
  await fill({ Email: email, "Confirm Email": email, "First Name": "Ada", "Last Name": "Pell" });
  // The tickets are made although the answer is lost, so the organiser reads an error while the
  // seats are in fact used up.
  failNext("POST /api/events/122/guest-tickets", { status: 0, isCarriedOut: true });
  await press("Issue Tickets");
  await screen.findByText(/We got no answer/);
  await press("Cancel");
  await press("Leave");
  // Leaving the form must not bring the old hold back: its seats belong to tickets now, and a
  // running timer would be wrong.
  await waitFor(() => expect(screen.queryByRole("timer")).toBeNull());
});

test("blocking sends the free seats of each tier by themselves, and unblocking the blocked ones", async () => {
  const { user, sent } = await openSeating(SEATED_EVENTS.tables);
  await press("Manage Seats Blocking");
  const dialog = await findDialog();
  await choose("Whole sections", "Booth 1", dialog);
  await user.click(screen.getByRole("option", { name: "Table 3" }));
  // None of the chosen seats is blocked yet, so there is nothing that could be unblocked.
  expect(within(dialog).getByRole("button", { name: "Unblock" })).toHaveProperty("disabled", true);
  await press("Block", dialog);
  await screen.findByText("Successfully Blocked!");
  // One request takes one tier, so the two sections lead to two of them: four seats of the booth
  // and two of the table. The length of the list is compared too, so a third request would fail
  // the test.
  expect(sent("POST /api/event/123/seats/block")).toMatchObject([
    { data: { attributes: { tierId: 12310, seats: ["10-1-3", "10-1-4", "10-1-5", "10-1-6"] } } },
    { data: { attributes: { tierId: 12320, seats: ["22-1-1", "22-1-2"] } } },
  ]);
  // Seat 1 of the booth was not among the ids sent, so it stays in the selection, with a note that
  // says why. Seat 3 was blocked and has left it.
  within(dialog).getByRole("button", { name: "Remove Booth 1 seat 1" });
  within(dialog).getByText(/^Sold seats can't be blocked/);
  expect(within(dialog).queryByRole("button", { name: "Remove Booth 1 seat 3" })).toBeNull();

  // This seat is 22-1-1, which was blocked a moment ago; its option now carries the new status.
  await choose("Find a seat", "Table 3 seat 1 (Blocked)", dialog);
  await press("Unblock", dialog);
  await screen.findByText("Successfully Unblocked!");
  // The booth's leftover seat is still selected, yet it causes no request of its own.
  expect(sent("DELETE /api/event/123/seats/unblock")).toHaveLength(1);
});

test("whole sections stay marked beside a seat that is added", async () => {
  const { user } = await openSeating(SEATED_EVENTS.hall);
  await press("Manage Seats Blocking");
  const dialog = await findDialog();
  await user.click(await within(dialog).findByRole("combobox", { name: "Whole sections" }));
  // Every section of the Circle is clicked, and only together do they make up the 800 seats
  // expected below.
  for (const section of await screen.findAllByRole("option", { name: /Circle/ })) await user.click(section);
  await within(dialog).findByText("800 seats selected");
  await user.type(within(dialog).getByRole("combobox", { name: "Find a seat" }), "wheelchair");
  await user.click(await screen.findByRole("option", { name: "Stalls X1 (Wheelchair place)" }));
  // The single seat lies in the Stalls, outside the marked sections. A count of 801 shows that it
  // was added to them; had it replaced them, the count would be 1.
  await within(dialog).findByText("801 seats selected");
});

test("an invitation keeps its seat until it is withdrawn", async () => {
  const { world, user, sent } = await openSeating(SEATED_EVENTS.tables, "/invitations");
  await choose("Find a free seat", "Booth 1 seat 3");
  await press("Invite to this seat");
  await fill({ "Recipient email": "ada@example.com" }, await findDialog());
  await choose("Promoter", /Ines/, await findDialog());
  await press("Send invitation");
  // The pattern follows the order of the cells: recipient, seat, promoter.
  const row = await screen.findByRole("row", { name: /ada@example.com.*Booth 1 seat 3.*ines/ });
  // The guest's link has to carry the seat, or the invitation would lead to the event alone.
  expect(lastMessageTo(world, "ada@example.com")?.link?.path).toContain("seat=");

  await user.click(within(row).getByRole("button", { name: /More actions/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Withdraw invitation" }));
  await press("Withdraw invitation", await findDialog());
  await screen.findByText("No invitations yet");
  // The seat's id is enough to withdraw an invitation, and the exact comparison makes sure that
  // nothing else is sent.
  expect(sent("DELETE /api/event/123/reserved-seat")).toEqual([{ data: { seat_id: "10-1-3" } }]);
});

test("whoever invites to a seat before the event is published is asked first, also for the link alone", async () => {
  const { world, user, sent } = await openSeating(SEATED_EVENTS.tables, "/invitations");
  // The screen has already loaded the event as it was. The change is made in the world behind it,
  // so the cached queries must be invalidated before the draft status can show.
  Object.assign(world.events.find(SEATED_EVENTS.tables)!, { published: false, status: "draft" });
  await queryClient.invalidateQueries();
  const question = "This event is not published yet";
  // Looking the dialog up by its question keeps it apart from the invitation form, which is open
  // at the same time.
  const answer = async (name: string) => press(name, await screen.findByRole("dialog", { name: question }));
  await choose("Find a free seat", "Booth 1 seat 3");
  await press("Invite to this seat");
  await fill({ "Recipient email": "ada@example.com" }, await findDialog());
  await press("Send invitation");
  await answer("Cancel");
  // Cancelling the question sends nothing. The form keeps its recipient, as the next press sends
  // it without filling it in again.
  expect(sent("POST /api/event/123/reserved-seat")).toEqual([]);
  await press("Send invitation");
  await answer("OK");

  const row = await screen.findByRole("row", { name: /ada@example.com/ });
  // Both entries hand the guest a way to an unpublished event, so each of them has to ask.
  for (const entry of ["Resend invitation", "Copy link"]) {
    await user.click(within(row).getByRole("button", { name: /More actions/ }));
    await user.click(await screen.findByRole("menuitem", { name: entry }));
    await answer("Cancel");
  }
  // Still the one request from the confirmed invitation: a cancelled resend adds none.
  expect(sent("POST /api/event/123/reserved-seat")).toHaveLength(1);
});

test("a chart key that can't be attached keeps the form, and one of the venue's is attached", async () => {
  const world = new World();
  addSeatedEvents(world);
  // Event 101 has no seat map in use by default, so it is given the permission and the provider
  // before the screen loads it.
  world.events.change("101", { flagSeatMapAllowed: true, seatProvider: "seats_io" });
  await openScreen("/event/101/seating", { world });
  await press("Attach Existing Map");
  await fill({ "Chart Key": "nowhere", "Chart Name": "Main house" }, await findDialog());
  await press("Set Event");
  await screen.findByText(/We could not find a seat map with that chart key/);
  // Only the key is corrected. The name typed before the failed attempt must survive, as the
  // heading below is made from it.
  await fill({ "Chart Key": "chart-124" }, await findDialog());
  await press("Set Event");
  await screen.findByRole("heading", { name: "Main house" });
});

test("a season names its nights after the end of sales; whoever gives one another start is asked to tell its buyers", async () => {
  const { world, user } = await openSeating(SEATED_EVENTS.season);
  const night = { eventId: SEATED_EVENTS.season, name: "Late show", eventStartsAt: "2027-05-08 19:00:00" };
  // The new night lies after the end of ticket sales, which is what the notice below complains
  // about.
  seasonEvents(world).create({ ...night, isEnabled: true });
  await queryClient.invalidateQueries();
  await user.click(await screen.findByRole("tab", { name: "Manage Seat Map Events" }));
  await screen.findByText(/^Ticket sales end on .*, but these are later: .*Late show\.$/);
  await press(/^More actions/, await rowOf("Late show"));
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  // One hour later than the stored 19:00 is enough to count as another start.
  await fill({ "Seat Map Date and Time": "8 May 2027 20:00" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText(/The start has changed\..* so name the day that has changed\./);
});

test("whoever unlinks a type's last category is asked first, and reads what is sold without seats and on which wrong days", async () => {
  const { world, user } = await openSeating(SEATED_EVENTS.season, "?tab=ticket-types");
  await press(/^More actions/, await screen.findByRole("row", { name: /Stalls/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Unlink" }));
  within(await findDialog()).getByText("Stalls is then sold without seats.");
  // The notice must not appear while the question is still open, so that its later appearance can
  // only come from the confirmed unlinking.
  expect(screen.queryByText(/^Sold without seats/)).toBeNull();
  await press("Unlink", await findDialog());
  await screen.findByText("Sold without seats: Stalls.");

  const [first] = seasonEvents(world).all();
  // The first night is moved to a day on which the event doesn't take place, which adds a second
  // complaint to the one about Stalls.
  seasonEvents(world).change(first!.id, { eventStartsAt: "2026-01-02 19:00:00" });
  await queryClient.invalidateQueries();
  // One pattern from start to end covers both complaints, so they have to stand in one text and in
  // this order.
  await screen.findByText(
    /^Sold without seats: Stalls. Seats are on sale for days outside .*: First night \(2 Jan 2026, 19:00\).$/,
  );
});

test("whoever publishes a play from the list of events reads what is sold without seats", async () => {
  const world = new World();
  addSeatedEvents(world);
  const { displayName } = world.events.change(SEATED_EVENTS.season, { status: "unpublished" })!;
  // Without links no ticket type belongs to a category of the chart, so both types of the play are
  // named in the notice.
  chartLinks(world).change(SEATED_EVENTS.season, { ticketLinks: [] });
  const { user } = await openScreen("/events", { world });
  // Other events on the list have a More button as well, so the search is narrowed to this event's
  // card.
  const card = (await screen.findByText(displayName)).closest("article")!;
  await press("More", card);
  await user.click(await screen.findByRole("menuitem", { name: "Publish" }));
  await screen.findByText("Sold without seats: Stalls and Gallery.");
});

test("an invitation names the night that it is for, to the organiser and to the guest", async () => {
  const { world, user } = await openSeating(SEATED_EVENTS.season, "/invitations");
  // The channel itself is created without a night. The night comes from the choice made on the
  // screen below.
  channels(world).create({ eventId: SEATED_EVENTS.season, name: "Friends", seats: ["Stalls-F-3"] });
  await queryClient.invalidateQueries();
  await choose("Seat map event", /^Second night/);
  await press(/^More actions/, await rowOf("Friends"));
  await user.click(await screen.findByRole("menuitem", { name: /invitation/ }));
  // The organiser reads the channel and the night before sending, and the guest's message must end
  // with the same two names.
  await screen.findByRole("dialog", { name: /^Invite to Friends · Second night \(/ });
  await fill({ "Recipient email": "ada@example.com" }, await findDialog());
  await press("Send invitation");
  await screen.findByRole("row", { name: /ada@example.com/ });
  expect(lastMessageTo(world, "ada@example.com")?.text).toMatch(/ at \d\d:\d\d · Second night · Friends$/);
});

test("an invitation that comes back as it was sent is named by the map, the event's tickets and its promoters", async () => {
  const world = new World();
  addSeatedEvents(world);
  // The promoter is read through the API to get a real id and email, which the fixed answer and
  // the expected row then share.
  const api = signIn(USERS.owner, world);
  const [promoter] = (await api.get("event/123/promoters")).data;
  const [type] = ticketTypes(world).all(({ eventId }) => eventId === SEATED_EVENTS.tables);
  const own = { id: 1, email: "olu@mail.example", seat_id: "10-1-3", ticket_type_id: type!.id };
  const before = ({ answerWith }: Network) => {
    // The answer holds ids only. The seat's name, the ticket type and the promoter's email must
    // therefore be looked up elsewhere by the screen.
    answerWith("GET /api/event/123/reserved-seat", { data: { attributes: [{ ...own, promoter_id: promoter.id }] } });
    // The first seat has an active_id of "main" and is shown as being for all nights; the second
    // has none and is shown by its id alone.
    const seats = [
      { id: 2, email: "olu@mail.example", seat_id: "Stalls-F-3", active_id: "main" },
      { id: 3, email: "ada@mail.example", seat_id: "Stalls-F-4" },
    ];
    answerWith("GET /api/event/124/reserved-seat", { data: { attributes: seats } });
  };
  await openScreen("/event/123/seating/invitations", { world, before });
  const row = await rowOf("olu@mail.example");
  for (const name of ["Booth 1 seat 3", type!.displayName, promoter.email]) await within(row).findByText(name);

  await openScreen("/event/124/seating/invitations", { world, before });
  await within(await rowOf("olu@mail.example")).findByText("Stalls-F-3 · All nights");
  within(await rowOf("ada@mail.example")).getByText("Stalls-F-4");
  // Neither row has a promoter, and a search for a single match would throw on two.
  screen.getAllByText("No promoter");
});

test("an event that sells no seats leads its organiser to the tickets instead of refusing them", async () => {
  await openScreen("/event/101/seating");
  await screen.findByText("No seat map in use yet");
  // The link is the way out for an organiser who came here without needing a seat map.
  expect(screen.getByRole("link", { name: "Open tickets" }).getAttribute("href")).toBe("/event/101/tickets");
});

test("an event that was brought up to date with PLX is shown as it is now", async () => {
  const { world, user } = await openSeating(SEATED_EVENTS.plx);
  await user.click(await screen.findByRole("button", { name: "More actions: Touring Ballet chart" }));
  await user.click(await screen.findByRole("menuitem", { name: "Update PLX seat availability" }));
  await findDialog();
  // The name changes only after the update has been started, so it can reach the screen only if
  // the event is loaded again.
  world.events.change(SEATED_EVENTS.plx, { displayName: "Touring Ballet, second night" });
  // This moves the world's clock by five seconds and not the browser's, so the screen still needs
  // real time to notice.
  world.clock.advance(5000);
  // The default wait of one second would be too short for that, hence the eight. The name may also
  // stand in several places at once.
  await screen.findAllByText("Touring Ballet, second night", {}, { timeout: 8000 });
});

test("the PLX report counts what is wrong, and narrows to it", async () => {
  const { user } = await openSeating(SEATED_EVENTS.plx, "?tab=plx");
  await screen.findByText("Errors: 12 • Warnings: 1 • Capacity: 172");
  screen.getByText("GA");
  await user.click(screen.getByText("Errors"));
  // The whole report was shown at first. After the click on the errors, a section without any must
  // be gone.
  expect(screen.queryByText("Section Upper gallery")).toBeNull();
  await press("Section Stalls");
  await press("Row B");
  // Narrowing reaches down to the seats: row B lists just these two, in this order.
  expect(screen.getAllByText(/^Seat \d/).map((seat) => seat.textContent)).toEqual(["Seat 21", "Seat 22"]);
});

/** The provider's script, and what it was asked to draw. */
function drawCharts() {
  appConfig.SEAT_CHART_SCRIPT = "https://provider.example/chart.js";
  // Each chart that is constructed adds its options here, so the last entry belongs to the chart
  // on screen and its callbacks can be called by hand.
  const drawn: (EventManagerOptions & DesignerSettings)[] = [];
  class Drawing {
    constructor(options: EventManagerOptions | DesignerSettings) {
      drawn.push(options as EventManagerOptions & DesignerSettings);
    }
    render = () => {};
    destroy = () => {};
  }
  // One class stands for both the seat picker and the designer, so their options land in the same
  // list.
  window.seatsio = { EventManager: Drawing, SeatingChartDesigner: Drawing };
  // The configuration and the window are shared by the tests of this file. This runs after a
  // failed test too, so the next one starts without the script.
  onTestFinished(() => {
    appConfig.SEAT_CHART_SCRIPT = "";
    delete window.seatsio;
  });
  return drawn;
}

test("a guest's seat at a play reads for which night it is, and stays there through a reload", async () => {
  const drawn = drawCharts();
  const world = new World();
  addSeatedEvents(world);
  await openScreen(`/event/${SEATED_EVENTS.season}/guest-tickets`, { world });
  await press("Send Guest Tickets");
  await screen.findByText("Seats that you choose here are taken on every night.");
  // The chart is looked up at each pick, not once, because choosing a night draws a new one.
  const pick = () => {
    const seat = { id: "Stalls-A-9", label: "Stalls-A-9", category: { key: "Stalls" }, status: "free" };
    act(() => drawn.at(-1)!.onObjectSelected(seat));
  };
  // Until the first chart is drawn the list is empty, and a pick would fail on undefined.
  await waitFor(() => expect(drawn).toHaveLength(1));
  pick();
  await screen.findByText("Stalls-A-9 · All nights");
  await choose("Seat map event", /^Second night/);
  expect(screen.queryByText(/taken on every night/)).toBeNull();
  // Without this wait the second pick could go to the chart of the previous choice, and the seat
  // would be taken for all nights.
  await waitFor(() => expect(drawn).toHaveLength(2));
  pick();
  await screen.findByText(/^Stalls-A-9 · Second night/);
  await fill({ Email: "ada@x.example" });

  // The session's entries are copied now and put back before the screen opens a second time, which
  // is how a reload of the same tab is played through.
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  await openScreen(`/event/${SEATED_EVENTS.season}/guest-tickets`, { world, before });
  await press("Send Guest Tickets");
  await screen.findByText(/^Stalls-A-9 · Second night/);
  // What was typed comes back along with the seat and its night.
  expect(screen.getByLabelText<HTMLInputElement>(/^Email/).value).toBe("ada@x.example");
});

test("with the provider's script a free seat is picked, blocked and let go of, and the designer opens", async () => {
  const drawn = drawCharts();
  const { user, sent } = await openSeating(SEATED_EVENTS.season);
  await waitFor(() => expect(drawn.at(-1)).toMatchObject({ event: SEATED_EVENTS.season, mode: "select" }));
  const { isObjectSelectable, onObjectSelected, secretKey } = drawn.at(-1)!;
  // The provider runs it in a frame, by its text.
  const isSelectable = runInNewContext(`(${isObjectSelectable})`) as typeof isObjectSelectable;
  const seat = { id: "Stalls-A-9", label: "Stalls-A-9", category: { key: "Stalls" } };
  // A blocked seat has to be selectable too, or it could never be unblocked; a booked one is not.
  // As the function runs from its text in an empty context, it would throw if it used anything
  // from outside itself.
  expect(["free", "blocked", "booked"].map((status) => isSelectable({ ...seat, status }))).toEqual([true, true, false]);
  act(() => onObjectSelected({ ...seat, status: "free" }));
  await press("Block");
  await screen.findByText("0 seats selected");
  expect(sent(`POST /api/event/${SEATED_EVENTS.season}/seat-chart/block`)).toHaveLength(1);
  // The chart must be told of the empty selection as well, or it would go on marking a seat that
  // the list has let go of.
  expect(drawn.at(-1)!.selectedObjects).toEqual([]);

  await user.click(screen.getByRole("button", { name: "Edit Seat Map" }));
  // The designer gets the chart's key instead of the event's, together with the same secret key
  // that the picker was given.
  await waitFor(() => expect(drawn.at(-1)).toMatchObject({ chartKey: `chart-${SEATED_EVENTS.season}`, secretKey }));
  expect(secretKey).toBeTruthy();
});
