/*
 * Drives the invitations page against a local World, and reads the outcome both from the screen
 * and from the World's mails, orders and records. Handing one World to openScreen and signIn lets
 * a colleague, a buyer or the clock act behind the open page. Purchases skip the page and are
 * posted to the shop through buy, while mailed tells who got a message with a ticket link. Some
 * tests need no page and check the query text, the reading of dates or the file rules directly.
 */
import { screen, waitFor, within } from "@testing-library/react";
import type { TFunction } from "i18next";
import { expect, onTestFinished, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { judgeRow } from "@/kernel/imports/recipient-file";
import { choose, chooseFile, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { DAY } from "../../../local-api/clock.ts";
import { unsubscribePathOf } from "../../../local-api/messaging/unsubscribe.ts";
import { invitations } from "../../../local-api/orders/invitation-records.ts";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";
import { Invitation, invitationsQueryText } from "../invitation-service";
import { invitationFile } from "./invitation-rules";

const PAGE = "/event/101/invitations";
/**
 * Picks messages by the label of their link, so invitations and reminders both count, in the order
 * in which they were sent. Tests compare whole lists, which also proves that nobody else got one.
 */
const mailed = (world: World) =>
  messagesOf(world)
    .all(({ link }) => link?.label === "Get tickets")
    .map(({ to }) => to);

/**
 * Posts the form that a shop page would send. In the tests below 303 means that the order was
 * taken and 422 that it was refused. The buyer's address need not be the invited one, because the
 * link itself carries the invitation.
 */
function buy(world: World, link: string, typeId: string, quantity: number, email = "buyer@x.example") {
  const body = new URLSearchParams({ email, [`tickets-${typeId}`]: String(quantity) });
  return signIn(USERS.owner, world).app.request(link, { method: "POST", body });
}

test("the list's query keeps its brackets, and a search can't add parameters", () => {
  // The search holds an ampersand, a space and a hash, which would end the value or the query if
  // they were not encoded.
  const request = { search: "a&b #", page: 1, pageSize: 10, sort: { key: "name", direction: "asc" as const } };
  expect(invitationsQueryText(request, { status: ["sent", "bought"] })).toBe(
    "search_query=a%26b%20%23&page=1&limit=10&options[sort_by]=name&options[sort_order]=asc" +
      "&options[filter_by][status][]=sent&options[filter_by][status][]=bought",
  );
});

test("when somebody was invited is read on the database's clock", () => {
  // A function, not a value, because the same text has to be parsed again after the time zone is
  // set.
  const createdAt = () => parse(Invitation, { id: "1", created_at: "2025-07-01 12:00:00" }).createdAt;
  expect(createdAt()).toBe("2025-07-01T12:00:00.000Z");
  // New York is four hours behind UTC in July, so 12:00 there is 16:00Z. Without a zone the text
  // was read as UTC.
  window.databaseTimezone = "America/New_York";
  // Registered before the expectation, so the setting is removed even if that fails and doesn't
  // leak into later tests.
  onTestFinished(() => void delete window.databaseTimezone);
  expect(createdAt()).toBe("2025-07-01T16:00:00.000Z");
});

// The lines cover, in turn, the mended at sign with 5 purchases cut to the 2 tickets, counts
// pulled into 1 to 50, a count that isn't a number, and a missing first name. The first also shows
// that a last name may be empty.
test.each([
  ["Jo,,jo+AEA-x.example,2,5", true, { email: "jo@x.example", maxQuantity: 2, maxUses: 2 }],
  ["Jo,Li,jo@x.example,75,0", true, { maxQuantity: 50, maxUses: 1 }],
  ["Jo,Li,jo@x.example,3 tickets,2", false, { maxQuantity: Number.NaN }],
  [",Li,jo@x.example,1,1", false, {}],
])("a recipient's line %s is good: %s", (line, isValid, recipient) => {
  const layout = invitationFile(((key: string) => key) as TFunction);
  expect(judgeRow(layout, { line: 1, cells: line.split(",") })).toMatchObject({ isValid, recipient });
});

test("typed and imported recipients are invited; who buys reads Bought, and gets no reminder, nor does who unsubscribed", async () => {
  const { world, user } = await openScreen(PAGE, { as: USERS.curator });
  await press("Send invitations");
  await press("Add Recipient");
  await fill({ "First Name": "Ada", "Last Name": "Byron", "Email Address": "ada@x.example" });
  await fill({ "Maximum number of transactions": "2" });
  await press("Add", await findDialog());
  await screen.findByText("Ada Byron");
  await press("Add Recipient");
  // Opens the dialog a second time and leaves it, which must add nobody: the mails below go to
  // three people.
  await press("Cancel", await findDialog());
  await press("Upload CSV");
  // The file has no heading line, so its first line is already a recipient.
  await chooseFile("list.csv", "Jo,Plaster,jo@email.com,2,1\nBo,,bo@x.example,1,1");
  await press("OK");
  await choose("Email Template", "Press");
  await choose(/^Unhide Hidden Ticket Type/, "Press");
  await user.keyboard("{Escape}");
  await press("Send");
  await screen.findByText("Successfully sent!");
  expect(mailed(world)).toEqual(["ada@x.example", "jo@email.com", "bo@x.example"]);

  // The link is taken from the mail, as the recipient would use it, and not put together from the
  // record.
  const link = lastMessageTo(world, "ada@x.example")!.link!.path;
  // The elements run in order: three tickets are refused first, then two are accepted. So a
  // refused attempt doesn't use up the invitation.
  expect([(await buy(world, link, "205", 3)).status, (await buy(world, link, "205", 2)).status]).toEqual([422, 303]);
  // Opens the page again on the same World, so that the list shows what was bought meanwhile.
  await openScreen(PAGE, { world });
  const row = within(await rowOf("ada@x.example"));
  row.getByText("Bought");
  row.getByRole("link", { name: salesOf(world, "101").orders.at(-1)!.id });

  // This purchase goes through the ordinary shop page, without an invitation link. The buyer still
  // has to be missing from the reminders below.
  await buy(world, "/_outside/shop/event/winter-lights-opening-night", "202", 1, "whitlock@post.example");
  const { app } = signIn(USERS.owner, world);
  // The capital letter is deliberate: unsubscribing has to match the invited address whatever its
  // case.
  await app.request(unsubscribePathOf(world, "10", "Ferrer@post.example"), { method: "POST" });
  // Counted just before the reminder, so that the slice below holds reminders alone and not the
  // earlier invitations.
  const before = mailed(world).length;
  await press("Send a Reminder");
  await press("Send");
  await screen.findByText("Successfully sent!");
  expect(mailed(world).slice(before)).toEqual(["adeyemi@post.example", "jo@email.com", "bo@x.example"]);
});

// Both cases must warn alike: with no schedule_date the colleague's invitation goes out at once,
// with one far in the future it is still waiting.
test.each([
  ["has invited", undefined],
  ["is about to invite", "2099-01-02 10:00:00"],
])("whom a colleague %s since the form opened isn't invited again unread", async (_, schedule_date) => {
  // Here sent lists what the page itself requested. The colleague's post below goes through a
  // client of its own and must not show up in it.
  const { world, sent } = await openScreen(PAGE);
  await press("Send invitations");
  await press("Upload CSV");
  await chooseFile("list.csv", "Jo,Plaster,jo@email.com,2,1");
  await press("OK");
  await choose("Email Template", "Press");
  const recipients = [{ first_name: "Jo", last_name: "Plaster", email: "jo@email.com", maxQuantity: 2, maxUses: 1 }];
  const relationships = { event: { data: { id: "101" } } };
  const sending = { subject: "Come", body: "Do", recipients, relationships, schedule_date };
  // The order matters: the form is already filled in when the colleague's invitation arrives, so
  // the page's knowledge is out of date when Send is pressed.
  await signIn(USERS.admin, world).post("invitations", sending);
  await press("Send");
  await screen.findByText("1 recipient already has one and will get another.");
  await screen.findAllByText(/^This has changed since/);
  // Pressing Send has so far brought up the warning and posted nothing, so the user gets to read
  // it first.
  expect(sent("POST /api/invitations")).toEqual([]);
});

test("whoever invites somebody anew to a cancelled event reads so, and a reminder takes a new message", async () => {
  const world = new World();
  // Changed before the page opens, so the event is cancelled from the first load.
  world.events.change("101", { flagCancelled: true });
  const { user } = await openScreen(PAGE, { world });
  await press(/^More actions/, await rowOf("ferrer@post.example"));
  await user.click(await screen.findByRole("menuitem", { name: "Resend" }));
  await within(await findDialog()).findByText("This event is cancelled.");
  await press("Cancel", await findDialog());
  await press("Send a Reminder");
  // The reminder gets a subject of its own, which the last line finds in the mail. Without it, a
  // stock text could pass unnoticed.
  await fill({ Subject: "The night is off", Message: "We're sorry." }, await findDialog());
  await press("Send");
  await screen.findByText("Successfully sent!");
  expect(lastMessageTo(world, "ferrer@post.example")?.subject).toBe("The night is off");
});

test("a scheduled sending goes out when it is due, unless it was deleted", async () => {
  const { world, user } = await openScreen(PAGE);
  // The UTC date two days on. Read as UTC, 10:00 on that day is between 34 and 58 hours ahead,
  // whatever the time is now, so a step of three days passes it.
  const day = new Date(world.now().getTime() + 2 * DAY).toISOString().slice(0, 10);
  for (const email of ["kept@x.example", "deleted@x.example"])
    await signIn(USERS.owner, world).post("invitations", {
      subject: "Come",
      body: "Do",
      recipients: [{ first_name: "Jo", last_name: "Li", email, maxQuantity: 1, maxUses: 1 }],
      schedule_date: `${day} 10:00:00`,
      relationships: { event: { data: { id: "101" } } },
    });
  // Opened anew because both sendings were posted after the first load.
  await openScreen(PAGE, { world });
  await press(/^More actions/, await rowOf("deleted@x.example"));
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await press("Confirm");
  await waitFor(() => expect(screen.queryByText("deleted@x.example")).toBeNull());
  // Nothing may have gone out before its time, neither the sending that is kept nor the deleted
  // one.
  expect(mailed(world)).toEqual([]);

  // Moving the World's clock is what makes the scheduled sending due, so the test needn't wait.
  world.clock.advance(3 * DAY);
  expect(mailed(world)).toEqual(["kept@x.example"]);
});

test("invitations for a ticket type that is deleted say so, and those that are scheduled stay", async () => {
  const { world, ...api } = signIn();
  // A copy of type 205 under another name, so that it can be deleted while 205 stays to be found
  // by name.
  const { id } = ticketTypes(world).create({ ...ticketTypes(world).find("205")!, displayName: "Friends" });
  const day = new Date(world.now().getTime() + 2 * DAY).toISOString().slice(0, 10);
  const invite = (email: string, hiddenTicketTypeIds: string[], schedule_date?: string) =>
    api.post("invitations", {
      subject: "Come",
      body: "Do",
      recipients: [{ first_name: "Jo", last_name: "Li", email, maxQuantity: 1, maxUses: 1 }],
      hiddenTicketTypeIds,
      schedule_date,
      relationships: { event: { data: { id: "101" } } },
    });
  // Three cases: sent with the doomed type alone, sent with it beside one that stays, and
  // scheduled with it alone.
  await invite("sent@x.example", [id]);
  await invite("half@x.example", [id, "205"]);
  await invite("later@x.example", [id], `${day} 10:00:00`);
  expect((await api.delete(`event/101/ticket-type/${id}`)).status).toBe(200);
  const before = mailed(world);
  // Passes the due time of the scheduled invitation. The list of mails must not grow, yet its row
  // must still be there below.
  world.clock.advance(3 * DAY);
  expect(mailed(world)).toEqual(before);

  await openScreen(PAGE, { world });
  for (const email of ["sent@x.example", "later@x.example"])
    within(await rowOf(email)).getByText("Deleted ticket type");
  // One name is left, so the deleted type goes unmentioned. The next row unlocks no particular
  // type and reads differently from a deleted one.
  within(await rowOf("half@x.example")).getByText("Press");
  within(await rowOf("ferrer@post.example")).getByText("Any ticket type");
});

test.each([false, true])(
  "a link sells held tickets as often as it allows, also once the others are sold out (named fields only: %s)",
  async (sendsNamedOnly) => {
    const { world } = await openScreen(PAGE, { sendsNamedOnly });
    // With the type sold out to the public, a purchase can succeed only out of the held tickets.
    ticketTypes(world).change("202", { flagSoldOut: true });
    await press("Create Invitation Link");
    await fill({ Description: "Band", "Maximum number of tickets": "4" });
    await choose(/^Hold Tickets/, /^Artists' guests/);
    await press("Create");
    await press("Copy Link", await rowOf("Band"));
    await screen.findByText("Link copied to clipboard");
    const link = await navigator.clipboard.readText();
    // Four tickets are allowed and each purchase takes one, so it isn't the ticket limit that
    // refuses the second. The number of purchases was left as the form had it.
    expect([(await buy(world, link, "202", 1)).status, (await buy(world, link, "202", 1)).status]).toEqual([303, 422]);
    // The order's ticket names the hold, which proves where it came from.
    expect(salesOf(world, "101").orders.at(-1)!.tickets).toMatchObject([{ holdId: "1" }]);
  },
);

test("whoever invites people to buy tickets reads which of them nobody can buy", async () => {
  const world = new World();
  // Set active as well as sold out, so that its label can't be put down to being inactive.
  ticketTypes(world).change("201", { active: true, flagSoldOut: true });
  ticketTypes(world).change("203", { active: false });
  await openScreen(PAGE, { world });
  await press("Create Invitation Link");
  const nameOf = (id: string) => ticketTypes(world).find(id)!.displayName;
  await choose(/^Select ticket type/i, `${nameOf("201")} · Sold out`);
  await screen.findByRole("option", { name: `${nameOf("203")} · Inactive` });
  // A name given as text must match in full, so this fails if an available type gets any suffix.
  screen.getByRole("option", { name: nameOf("202") });
});

test("a state of an invitation that has no text is shown as it came", async () => {
  const world = new World();
  // Writes into the record that find returns, which works because the store hands out its own
  // object. The first state has no text and appears as it is, while the second has one, with a
  // capital.
  Object.assign(invitations(world).find("3")!, { status: "bounced" });
  Object.assign(invitations(world).find("4")!, { status: "unknown" });
  await openScreen(PAGE, { world });
  await screen.findByText("bounced");
  screen.getByText("Unknown");
});

test("a cancelled invitation sells nothing", async () => {
  const { world, user } = await openScreen(PAGE);
  await press(/^More actions/, await rowOf("ferrer@post.example"));
  await user.click(await screen.findByRole("menuitem", { name: "Cancel invitation" }));
  await press("Cancel invitation", await findDialog());
  await screen.findByText("The invitation of Lucía Ferrer is cancelled");
  // Built from the record's token, since the cancelled invitation was there from the start and no
  // mail of this test holds its link.
  const link = `/_outside/shop/event/${world.events.find("101")!.slug}?invitation=${invitations(world).find("3")!.token}`;
  expect(await (await buy(world, link, "202", 1)).text()).toContain("withdrawn");
});

test("an unpublished event warns first, and a failed list doesn't look empty", async () => {
  await openScreen("/event/103/invitations", {
    // Just this one request fails, twice, while the rest of the page loads. Try again then has to
    // lead to the true empty list.
    before: ({ failNext }) => failNext("GET /api/events/103/relationships/invitations", { times: 2 }),
  });
  await press("Try again");
  await screen.findByText("No invitations have been sent");
  await press("Send invitations");
  await screen.findByText("This event is not published yet");
  // While the warning is open the form must not be there yet. It appears once OK is pressed.
  expect(screen.queryByText("No recipients added")).toBeNull();
  await press("OK");
  await screen.findByText("No recipients added");
});

test.each(["Send invitations", "Send a Reminder"])("%s before sales begin names when they do", async (action) => {
  const world = new World();
  // Far enough ahead that sales haven't begun, whatever the World's clock says.
  world.events.change("101", { salesStartDate: "2099-01-02 10:00:00" });
  await openScreen(PAGE, { world });
  await press(action);
  await screen.findByText("Tickets on sale: 2 Jan 2099, 10:00");
});

test("a link for an event with time slots is given a whole group of them at once, and names what is sold out", async () => {
  const world = new World();
  // Without any inventory these types count as sold out, which the labels below name.
  for (const id of ["241", "301", "302", "303", "304", "305"]) ticketTypes(world).change(id, { maxInventory: 0 });
  const { user } = await openScreen("/event/104/invitations", { world });
  await press("Create Invitation Link");
  await press("OK");
  await screen.findByText("Screen Printing");
  await fill({ Description: "Printers", "Maximum number of tickets": "4" });
  await user.click(await screen.findByRole("checkbox", { name: "Screen Printing" }));
  await screen.findByText("Market Entry · Sold out");
  await screen.findByText("Pottery Wheel · Sold out");
  await press("Create");
  await rowOf("Printers");
  // One tick on the group's checkbox has to store the ids of its three slots. The new link is the
  // last record.
  expect(invitations(world).all().at(-1)?.ticketTypeIds).toHaveLength(3);
});
