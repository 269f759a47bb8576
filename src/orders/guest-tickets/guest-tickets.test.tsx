/*
 * Drives the guest ticket page as a user would, against a local API whose world is kept in memory.
 * `openScreen` hands each test that world, the requests sent so far, and ways to fail or hold the
 * next answer. Tests compare what the page shows with what was sent and with the orders the world
 * has entered. Several hold an answer so that a colleague's order or a lost reply falls between
 * two steps, and there the order of the lines matters.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import type { Network } from "@/test/network";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { joinTeam } from "../../../local-api/teams.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";
import { forgetReservation, keepReservation } from "../guest-seating";

const PAGE = "/event/101/guest-tickets";
/**
 * Method and path together pick out the requests that `sent`, `failNext` and `hold` deal with.
 */
const UPLOAD = "POST /api/events/101/guest-tickets";
const ISSUED = "GET /api/events/101/guest-tickets";
const ADA = { Email: "ada@x.example", "Confirm Email": "ada@x.example" };
const group = (name: string) => screen.findByRole("group", { name });

/** The page also reads by itself, even for a list that an earlier test has issued, and would tell before the press. */
const holdIssued = (hold: Network["hold"]) =>
  waitFor(() => {
    // `waitFor` tries again while this throws, so the hold is placed only once nothing is being
    // read. What it returns lets the held answer through.
    expect(queryClient.isFetching()).toBe(0);
    return hold(ISSUED);
  });

/**
 * Posts as the admin and not through the page, so the page has to read the list again to learn of
 * it. Type 204 is the one the screen calls "Student".
 */
async function issueAsColleague(world: World, holder: { first_name: string; last_name: string }, email: string) {
  const item = { ...holder, email, ticketTypeID: "204", quantity: 1, ticketHolders: [holder] };
  await signIn(USERS.admin, world).post("events/101/guest-tickets", { items: [item] });
}

test("one guest gets a ticket for each holder, with their add-ons and the running reservation", async () => {
  const { world, user, sent } = await openScreen(PAGE);
  // The reservation must carry the id of the signed-in owner, since it counts only for its own
  // user and event.
  keepReservation("r1", { eventId: "101", userId: USERS.owner.id, expiresAt: Date.now() + 600_000 });
  await press("Send Guest Tickets");
  // The confirmation differs from the address by its capital A alone, and that is enough to be
  // refused.
  await fill({ ...ADA, "Confirm Email": "Ada@x.example", "Ticket/Table Quantity": "2" });
  await choose(/^Ticket\/Table Type/, "Student");
  await fill({ "First Name": "Ada", "Last Name": "Byron" }, await group("Ticket Holder #1"));
  await press("Copy Details Below");
  // Copying has given the second holder the name Ada Byron, so replacing the first name leaves "Bo
  // Byron", as expected further down.
  await fill({ "First Name": "Bo" }, await group("Ticket Holder #2"));
  await press("Attach Add-on", await group("Ticket Holder #2"));
  await choose(/^Add On #1/, "Cloakroom");
  await press("Issue Tickets");
  await screen.findByText("Please confirm the email address for this ticket");

  await fill(ADA);
  await press("Issue Tickets");
  await screen.findByText("Guest tickets have been sent");
  await screen.findByText("1 × Cloakroom");
  expect(screen.getByText(/^Number of Matching Tickets/).textContent).toMatch(/Tickets: \d/);
  // The list must have exactly one entry, so this also shows that the refused press sent nothing.
  expect(sent(UPLOAD)).toMatchObject([{ items: [{ ticketTypeID: "204", quantity: 2, reservation_id: "r1" }] }]);
  // A reservation is used up by the order it went into and mustn't be attached to a later one.
  expect(sessionStorage.getItem("reservationId")).toBeNull();
  const { id, tickets, addOns } = salesOf(world, "101").orders.at(-1)!;
  expect(tickets.map(({ holder }) => `${holder.firstName} ${holder.lastName}`)).toEqual(["Ada Byron", "Bo Byron"]);
  // The add-on belongs to the second ticket because it was attached within the second holder's
  // group.
  expect(addOns).toMatchObject([{ ticketId: tickets[1]!.id }]);

  await user.click(screen.getByText("1 × Cloakroom"));
  await press("Close", await screen.findByRole("dialog", { name: `Order #${id}` }));
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // `getByText` throws when nothing matches, so this line alone checks that the row is still shown
  // after the dialog has closed.
  screen.getByText("1 × Cloakroom");
});

test("once the seats that were held are free again, the guest isn't given any others", async () => {
  const { world } = signIn();
  // The flag is set before the screen opens, so that the page reads an event with a seat map from
  // the start.
  world.events.change("101", { flagSeatMapAllowed: true });
  const { sent } = await openScreen(PAGE, { world });
  const tickets = { ticketTypeID: "203", quantity: 1 };
  keepReservation("r1", { eventId: "101", userId: USERS.owner.id, expiresAt: Date.now() + 600_000, tickets });
  await press("Send Guest Tickets");
  await fill({ ...ADA, "First Name": "Ada", "Last Name": "Byron" });
  // The reservation disappears while the dialog is already filled in, so the press has to notice
  // it. Sending the order regardless could give the guest other seats than the ones that were
  // held.
  forgetReservation();
  await press("Issue Tickets");
  await screen.findByText("Your reservation has run out, and its seats are free again");
  expect(sent(UPLOAD)).toEqual([]);
});

/**
 * Addresses are numbered from 0, so a longer list contains every shorter one: `guests(3)` is
 * `guests(2)` and jo2.
 */
const guests = (count: number) => Array.from({ length: count }, (_, at) => `Jo,Plaster,jo${at}@email.com,1,Student`);

test("a list with bad rows is mended, refused for stock, and with the override issued once", async () => {
  const { world, user, sent } = await openScreen(PAGE);
  await press("Upload CSV");
  await chooseFile("guests.xlsx", "");
  await screen.findByText("Please upload a CSV file instead of an Excel format file");
  // The 44 good rows and the one with a broken address make 45, which is why the row to mend is
  // called "Row 45".
  await chooseFile("guests.csv", [...guests(44), "Cy,Ng,nowhere,1,Student"].join("\n"));
  await press("OK");
  await fill({ Email: "cy@x.example" }, await group("Row 45"));
  await press("Import Row");

  await screen.findByText("Student (requested 45, available 40)");
  await press("Issue Tickets");
  await screen.findByText(/^Insufficient stock for selected ticket/);
  // The shortage, 45 against 40, is caught on the page before any request goes out.
  expect(sent(UPLOAD)).toEqual([]);

  await user.click(screen.getByLabelText("Override stock levels"));
  // Enter in the search field must only search. If it submitted the surrounding form, the list
  // would be issued here.
  await user.type(within(await findDialog()).getByRole("searchbox"), "jo1{Enter}");
  expect(sent(UPLOAD)).toEqual([]);
  // The second click of the pair must not issue the list again, or the counts below would be 90.
  await user.dblClick(screen.getByRole("button", { name: "Issue Tickets" }));
  await screen.findByText("Successfully Uploaded!");
  expect(messagesOf(world).all(({ subject }) => subject.startsWith("Your tickets"))).toHaveLength(45);
  expect(salesOf(world, "101").orders.filter(({ tickets }) => tickets[0]?.typeId === "204")).toHaveLength(45);
});

test("closing the upload leads back to the page, unless it has brought somebody", async () => {
  await openScreen(PAGE);
  await press("Upload CSV");
  await press("Close", await screen.findByRole("dialog", { name: "Upload CSV File" }));
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // Focus goes back to the button that opened the dialog, so keyboard users keep their place.
  expect(document.activeElement?.textContent).toBe("Upload CSV");

  await press("Upload CSV");
  await chooseFile("guests.csv", "Cy,Ng,nowhere,1,Student");
  await press("OK");
  // The file's only row is bad. Once mended it counts as a recipient, so this time the upload ends
  // in a list and not back on the page.
  await fill({ Email: "cy@x.example" }, await group("Row 1"));
  await press("Import Row");
  await screen.findByText(/^1 recipient loaded/);
});

test("a list that has grown since it was issued can go to its new guests alone", async () => {
  const { sent } = await openScreen(PAGE);
  // The first round issues to jo0 and jo1. The second file repeats both and adds jo2, hence the
  // notice about 2 recipients.
  for (const count of [2, 3]) {
    await press("Upload CSV");
    await chooseFile("guests.csv", guests(count).join("\n"));
    await press("OK");
    if (count > 2) {
      await screen.findByText("2 recipients already have guest tickets and will get more.");
      await press("Remove from list");
    }
    await press("Issue Tickets");
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  }
  // The empty object accepts whatever the first request held, while the second must carry a single
  // item.
  expect(sent(UPLOAD)).toMatchObject([{}, { items: [{ email: "jo2@email.com" }] }]);

  // The form for a single guest gives the same notice, and it already knows of the ticket issued a
  // moment ago.
  await press("Send Guest Tickets");
  await fill({ Email: "jo2@email.com", "First Name": "Jo", "Last Name": "Plaster" });
  await screen.findByText("1 recipient already has guest tickets and will get more.");
});

test("a list that was kept through a reload is seen before another file joins it", async () => {
  await openScreen(PAGE);
  await press("Upload CSV");
  await chooseFile("guests.csv", guests(2).join("\n"));
  await press("OK");
  await screen.findByText(/^2 recipients loaded/);
  // The entries are copied out and written back before the second opening, which is how the reload
  // is played.
  const stored = Object.entries({ ...sessionStorage });
  await openScreen(PAGE, { before: () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value)) });
  await press("Upload CSV");
  await screen.findByText(/^2 recipients loaded/);
  // Absence needs time to prove: the search goes on for half a second and has to fail, where a
  // single look could come before a dialog opens.
  const uploader = screen.findByRole("dialog", { name: "Upload CSV File" }, { timeout: 500 });
  await expect(uploader).rejects.toThrow("Unable to find");
});

test("a list that a colleague has just issued isn't issued again unread", async () => {
  const { world, sent, hold } = await openScreen(PAGE);
  await press("Upload CSV");
  await chooseFile("guests.csv", guests(2).join("\n"));
  await press("OK");
  await screen.findByText(/^2 recipients loaded/);
  // The hold has to be in place before the press, because pressing makes the form look at the
  // issued list again.
  const showIssued = await holdIssued(hold);
  await issueAsColleague(world, { first_name: "Jo", last_name: "Plaster" }, "jo0@email.com");

  await press("Issue Tickets");
  showIssued();
  // Only jo0 was served by the colleague, so one recipient is named, and the form stops until the
  // user has seen it.
  await screen.findByText("1 recipient already has guest tickets and will get more.");
  await screen.findAllByText(/^This has changed since/);
  expect(sent(UPLOAD)).toEqual([]);
  await press("Remove from list");
  await press("Issue Tickets");
  await waitFor(() => expect(sent(UPLOAD)).toMatchObject([{ items: [{ email: "jo1@email.com" }] }]));
});

test("a list whose answer was lost is issued once, however often it is sent", async () => {
  const { world, sent, failNext, hold } = await openScreen(PAGE);
  await press("Upload CSV");
  await chooseFile("guests.csv", guests(2).join("\n"));
  await press("OK");
  // The upload is carried out but its answer is lost, so the world has the orders while the page
  // sees a failure.
  failNext(UPLOAD, { status: 0, isCarriedOut: true });
  const loseAnswer = hold(UPLOAD);
  await press("Issue Tickets");
  await waitFor(() => expect(sent(UPLOAD)).toHaveLength(1));
  // Placed while the upload's answer is still held, so that no reading of the issued list after
  // the failure can slip past.
  const showIssued = hold(ISSUED);
  loseAnswer();
  await screen.findAllByText(/this may have been saved/);
  await press("Issue Tickets");
  showIssued();
  await screen.findAllByText(/^This has changed since/);
  // This press follows the notice, so it is a deliberate repeat. Two guests must still end with
  // two orders and not four.
  await press("Issue Tickets");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(salesOf(world, "101").orders.filter(({ tickets }) => tickets[0]?.typeId === "204")).toHaveLength(2);
});

test("a curator can't override the stock, on the page or past it", async () => {
  await openScreen(PAGE, { as: USERS.curator });
  await press("Upload CSV");
  // With 40 tickets in stock, 41 guests are too many by one.
  await chooseFile("guests.csv", guests(41).join("\n"));
  await press("OK");
  expect((await screen.findByLabelText("Override stock levels")).matches(":disabled")).toBe(true);
  await press("Issue Tickets");
  await screen.findByText(/Please ask an Admin\/Owner/);

  const curator = signIn(USERS.curator);
  const ticketHolders = [{ first_name: "Jo", last_name: "Li" }];
  const items = [{ ...ticketHolders[0], email: "jo@x.example", ticketTypeID: "201", quantity: 1, ticketHolders }];
  const upload = async (flagOverrideStock: boolean) =>
    (await curator.post("events/101/guest-tickets", { items, flagOverrideStock })).status;
  // The same order is refused for two different reasons: without the override for its stock, and
  // with it because a curator may not use it.
  expect([await upload(false), await upload(true)]).toEqual([422, 403]);
});

test("a file of time slots issues the slot that each line names", async () => {
  const world = new World();
  // Moves one slot into the past before the page opens. The file's second line names this slot.
  ticketTypes(world).find("311")!.checkInStart = "2020-01-04 13:00:00";
  await openScreen("/event/104/guest-tickets", { world });
  await press("Upload time slots");
  // The day comes from the event itself, cut to its ten characters of date, so the test doesn't
  // depend on a fixed calendar day.
  const day = world.events.find("104")!.startDate!.slice(0, 10);
  await chooseFile("slots.csv", `Jo,,,2,Screen Printing,${day},1 pm\nLast week's,,,2,Screen Printing,2020-01-04,1 pm`);
  await press("OK");
  await press("Issue Tickets");
  await screen.findByText("Successfully Uploaded!");
  // Only the first line becomes an order, with two tickets. The line for the past slot is left out
  // without holding up the rest.
  expect(salesOf(world, "104").orders).toMatchObject([{ tickets: [{ typeId: "312" }, { typeId: "312" }] }]);
});

test("a guest without an address is known by name when their list is read again", async () => {
  const { world } = await openScreen("/event/104/guest-tickets");
  const day = world.events.find("104")!.startDate!.slice(0, 10);
  // Each guest lacks something: Ada a last name and an address, Bo an address, Cy a last name.
  const file = ["Ada,,", "Bo,Li,", "Cy,,cy@x.example"].map((who) => `${who},1,Screen Printing,${day},1 pm`);
  const upload = async (...lines: string[]) => {
    await press("Upload time slots");
    await chooseFile("slots.csv", lines.join("\n"));
    await press("OK");
  };
  await upload(...file);
  await press("Issue Tickets");
  await screen.findByText("Successfully Uploaded!");
  // The added Bo Li gives an address, so he must not be taken for the one known by name alone. The
  // count therefore stays at 3.
  await upload(...file, `Bo,Li,bo@x.example,1,Screen Printing,${day},1 pm`);
  await screen.findByText("3 recipients already have guest tickets and will get more.");
});

test("whoever manages only the event isn't offered its brand's customers", async () => {
  const world = new World();
  joinTeam(world, USERS.artistRep.id, "event", "102", "admin");
  await openScreen("/event/102/guest-tickets", { as: USERS.artistRep, world });
  // Waiting for this button shows that the page has loaded. Otherwise the missing one could just
  // be late.
  await screen.findByRole("button", { name: "Upload CSV" });
  expect(screen.queryByRole("button", { name: "Top Customers" })).toBeNull();
});

test("a failed send to the top customers keeps the form; all who opted in take one request", async () => {
  const { user, sent, failNext } = await openScreen(PAGE);
  await press("Top Customers");
  await choose(/^Ticket\/Table Type/, "Student");
  const dialog = await findDialog();
  await user.click((await within(dialog).findAllByRole("button", { name: /^More actions/ }))[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Remove" }));
  // The failure must leave the dialog open with its shortened list, so that the second press can
  // send the same four recipients.
  failNext(UPLOAD, { status: 500 });
  await press("Issue Tickets");
  await within(dialog).findByRole("alert");
  await press("Issue Tickets");
  await screen.findByText("Successfully Uploaded!");
  const item = { ticketTypeID: "204", quantity: 1 };
  expect(sent(UPLOAD).at(-1)).toMatchObject({ fromTopCustomers: true, items: [item, item, item, item] });

  await press("Top Customers");
  await choose(/^Ticket\/Table Type/, "Student");
  await choose("Number of Top Customers", "All");
  await press("Issue Tickets");
  // A fresh world has 40 Student tickets, and the four just issued leave 36.
  await screen.findByText("Only 36 of Student left");
  expect(sent("POST /api/guest_tickets_opt_ins")).toMatchObject([{ ...item, flagGeneratedList: true }]);
});

// The two counts take different routes, a list of items or one request for all who opted in, and
// both must look for new orders first.
test.each(["5", "All"])("the top customers (%s) get no second tickets from a colleague unread", async (count) => {
  const { world, sent, hold } = await openScreen(PAGE);
  await press("Top Customers");
  await choose(/^Ticket\/Table Type/, "Student");
  await choose("Number of Top Customers", count);
  const showIssued = await holdIssued(hold);
  await issueAsColleague(world, { first_name: "Noor", last_name: "Okonkwo" }, "noor.okonkwo3@inbox.example");
  await press("Issue Tickets");
  showIssued();
  await screen.findAllByText(/^This has changed since/);
  expect([...sent(UPLOAD), ...sent("POST /api/guest_tickets_opt_ins")]).toEqual([]);
});

test("who opted in gets one order, however often they have bought", async () => {
  const { world, post } = signIn(USERS.owner);
  // The event has orders already, so only what comes after this count belongs to the request.
  const before = salesOf(world, "105").orders.length;
  const relationships = { event: { data: { id: "105", type: "event" } } };
  const { data } = await post("guest_tickets_opt_ins", { ticketTypeID: "251", quantity: 1, relationships });
  const guests = salesOf(world, "105").orders.slice(before);
  // Without this check, an answer that reached nobody would pass the next line as 0 equal to 0.
  expect(guests.length).toBeGreaterThan(0);
  expect(new Set(guests.map(({ customerId }) => customerId)).size).toBe(data.count);
});

test("a list put together from two names who gets the same tickets twice", async () => {
  await openScreen(PAGE);
  await press("Upload CSV");
  // The third row repeats the first despite its letter case and its other quantity. The second
  // asks for another type and is no repeat, so two recipients remain.
  const rows = [
    "Jo,Lee,jo@email.com,2,Student",
    "Jo,Lee,jo@email.com,1,General Admission",
    "jo,lee,Jo@Email.com,1,Student",
  ];
  await chooseFile("guests.csv", rows.join("\n"));
  await press("OK");
  await screen.findByText("1 row repeats another one, so its recipient will get the same again.");
  await press("Remove from list");
  await screen.findByText(/^2 recipients loaded/);
});
