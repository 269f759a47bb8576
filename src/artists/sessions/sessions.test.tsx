/*
 * Exercises the session screens together with the local API, both working on one world object that
 * a test can also read and change directly. Some tests open a screen and act as a user would;
 * others sign in and call the API without a screen. Direct changes to the world play the part of
 * ticket holders and colleagues, and an open screen has to pick them up by itself. Outcomes are
 * checked in the visible text, in the stored records, or in both.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { linkClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { programmingItems } from "../../../local-api/artists/programme.ts";
import { giveBack, picksOf, pickSession, sessions } from "../../../local-api/artists/sessions.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { links } from "../../../local-api/portals/links.ts";
import { isGood } from "../../../local-api/sales/figures.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { amend } from "../../../local-api/workspace/collection.ts";
import type { World } from "../../../local-api/world.ts";

const SESSIONS = "/event/101/management/schedule?view=sessions";
/**
 * Collects the tickets of event 101 that isGood accepts, across all its orders. Tests take the
 * first few as separate ticket holders.
 */
const ticketsOf = (world: World) => salesOf(world, "101").orders.flatMap(({ tickets }) => tickets.filter(isGood));
/**
 * Looked up anew on each call, so that a check made after a change reads the current record.
 */
const workshop = (world: World) => sessions(world).find("1")!;
test("a workshop with 30 places takes 30: the next is told that it is full, and the door refuses them", async () => {
  const { answerWith, world, user } = await openScreen(SESSIONS);
  // The first ticket is held back as the one that comes too late. The 30 after it fill the
  // workshop exactly, so any further pick must be refused.
  const [late, ...others] = ticketsOf(world);
  for (const { id } of others.slice(0, 30)) pickSession(world, workshop(world), id);
  await screen.findByText("30 of 30 places picked");
  within(await rowOf("Songwriting in an hour")).getByText("Full");

  await user.click(await screen.findByRole("tab", { name: "Ticket holders" }));
  await user.click(await screen.findByRole("searchbox"));
  await user.paste(late!.id);
  await user.click(await screen.findByRole("button", { name: /^More actions/ }));
  await user.click(await screen.findByText("Add to a session"));
  const adding = await findDialog();
  await choose("Session", /Songwriting/, adding);
  await press("Add to a session", adding);
  await within(adding).findByText("This session is full.");
  await press("Cancel", adding);
  // Cancelling a form with a choice in it asks whether to drop the changes, and that question has
  // to be answered before the tabs can be used.
  await press(/^(Leave|Discard)/);

  await user.click(await screen.findByRole("tab", { name: "Sessions", selected: false }));
  await press("Door", await rowOf("Songwriting in an hour"));
  const door = await findDialog();
  // The field is disabled while a scan is being answered, so the helper waits until it is enabled
  // again. Without that, the next code would be pasted into a field that ignores it.
  const scan = async (code: string) => {
    const field = within(door).getByLabelText("Scan a ticket or enter its code");
    await waitFor(() => expect(field).toHaveProperty("disabled", false));
    await user.click(field);
    await user.paste(code);
    await user.keyboard("{Enter}");
  };
  // With 30 of 30 places taken, a ticket without a pick is told that the session is full. The same
  // ticket gets another answer further down, once a place is free.
  await scan(late!.id);
  await within(door).findByText("This session is full.");
  await scan(others[0]!.id);
  await within(door).findByText(/^Let in: /);
  await scan(others[0]!.id);
  await within(door).findByText("This ticket was already scanned here.");
  // Not paid, so that its place is free again.
  others[1]!.status = "pending";
  // The ticket had picked the session, yet its unpaid order keeps it out.
  await scan(others[1]!.id);
  await within(door).findByText("This ticket can't go in. Ask the event team.");
  // Now 29 of the 30 places count, so the reason is no longer a full session but the missing pick.
  await scan(late!.id);
  await within(door).findByText("They haven't picked this session.");
  // Of all these scans only the first one of others[0] let somebody in; the repeated and refused
  // ones must leave no attendance behind.
  expect(picksOf(world, workshop(world)).filter(({ attended_at }) => attended_at)).toHaveLength(1);

  // A reply without the expected content is treated like no reply: staff are asked to scan again,
  // not told that the ticket was let in or refused.
  answerWith(/^POST .*scan$/, { data: {} });
  await scan(late!.id);
  await within(door).findByText("No answer came. Scan this ticket again.");
});

test("a talk of the programme becomes a session at the same time, which is entered by the event's clock", async () => {
  const { world } = await openScreen("/event/107/management/schedule?view=sessions");
  await press("Let people pick this: Cider and cheese");
  const dialog = await findDialog();
  await fill({ Places: "20" }, dialog);
  await press("Add a session", dialog);
  await screen.findByText("0 of 20 places picked");
  const [made] = sessions(world).all(({ eventId }) => eventId === "107");
  // Title, kind and room were never typed: they come from the programme item. Only the 20 places
  // were filled in.
  expect(made).toMatchObject({ title: "Cider and cheese", kind: "workshop", room: "Barn", capacity: 20 });
  within(await rowOf("Cider and cheese")).getByText("17:00 to 17:45");
  // A session just made from its item has the same time and room, so it mustn't count as moved,
  // and the item is no longer offered for picking.
  expect(screen.queryByText("Moved on the agenda")).toBeNull();
  expect(screen.queryByRole("button", { name: "Let people pick this: Cider and cheese" })).toBeNull();
  await press("Open for picking", await rowOf("Cider and cheese"));
  await press("Open for picking", await findDialog());
  await screen.findByText("Cider and cheese is open for picking.");
  // The item's id is a string and the session's programming_item_id a number, hence the conversion
  // before comparing.
  const [item] = programmingItems(world).all(({ id }) => Number(id) === made?.programming_item_id);
  // Kept from before the changes, so that each round can put the original end back.
  const { end_at } = item!;
  // First only the room differs, then only the end, 17:30 in place of 17:45. Either must raise the
  // notice, and restoring the item must remove it.
  for (const moved of [{ venue_label: "Bakehouse" }, { venue_label: "Barn", end_at: end_at!.replace(":45", ":30") }]) {
    amend(world, "programming_item", item!, moved);
    await screen.findByText("Moved on the agenda");
    amend(world, "programming_item", item!, { venue_label: "Barn", end_at });
    await waitFor(() => expect(screen.queryByText("Moved on the agenda")).toBeNull());
  }
});

test("calling a session off is asked first, frees its places and closes its door's link", async () => {
  const { world } = await openScreen(SESSIONS);
  pickSession(world, workshop(world), ticketsOf(world)[0]!.id);
  await press("Door", await rowOf("Songwriting in an hour"));
  await press("Share a door link", await findDialog());
  await screen.findByText("Copy the address or scan the code now. We show it only once.");
  await press("Done");
  // The link is found by its person, which holds the session's title. The same object is checked
  // again after the cancellation, so it has to be fetched before.
  const [link] = links(world).all(({ person }) => person === "Songwriting in an hour");
  // Finished too early, it is opened again.
  for (const move of ["finish", "open"]) await signIn(USERS.owner, world).post(`event/101/sessions/1/${move}`);
  expect(link?.stoppedAt).toBeFalsy();
  within(await findDialog())
    .getAllByRole("button", { name: "Close" })[0]!
    .click();
  await press("Cancel session", await rowOf("Songwriting in an hour"));
  await within(await findDialog()).findByText(/Everyone who picked it loses their place/);
  await press("Cancel session", await findDialog());
  await screen.findByText("Songwriting in an hour is called off.");
  expect(picksOf(world, workshop(world))).toEqual([]);
  expect(link?.stoppedAt).toEqual(expect.any(Date));
  // A cancelled session can't be edited, opened or scanned for; deleting is all that remains.
  const left = within(await rowOf("Songwriting in an hour")).getAllByRole("button");
  expect(left.map(({ textContent }) => textContent)).toEqual(["Delete"]);
  await press("Delete", await rowOf("Songwriting in an hour"));
  await press("Delete", await findDialog());
  await waitFor(() => expect(sessions(world).find("1")).toBeUndefined());
});

test("a session gets another room while people pick it, and not unasked once a colleague has called it off", async () => {
  const { world } = await openScreen(SESSIONS);
  await press("Edit", await rowOf("Songwriting in an hour"));
  await fill({ Room: "Quay Room" });
  // Somebody picks the session while its editor is open. The test waits until the new count is on
  // screen before saving, so the save happens after the list was read again, and it must still go
  // through.
  pickSession(world, workshop(world), ticketsOf(world)[0]!.id);
  // A platform may count that as a change.
  amend(world, "session", workshop(world), {});
  await screen.findByText("1 of 30 places picked");
  await press("Save");
  await waitFor(() => expect(workshop(world).room).toBe("Quay Room"));

  await press("Edit", await rowOf("Songwriting in an hour"));
  await fill({ Room: "Main Hall" });
  // This time the colleague's change matters: the session is called off while the form is open, so
  // saving must stop with a message and not overwrite it.
  amend(world, "session", workshop(world), { status: "cancelled" });
  await screen.findByText("Called off");
  await press("Save");
  await screen.findByText(/^This has changed since/);
});

test("ticket holders hear that they were given a place, that it is gone, where it has moved, and that it is called off", async () => {
  const { world, patch, post, delete: remove } = signIn();
  const [first, second] = ticketsOf(world);
  // Placing the ticket and removing it both go through the API, which accounts for the first two
  // messages.
  const { data } = await post("event/101/sessions/1/picks", { ticket_id: first!.id });
  await remove(`event/101/sessions/1/picks/${data.id}`);
  // Picked directly in the world, which adds no message of its own but leaves somebody to be told
  // about the move and the cancellation.
  pickSession(world, workshop(world), second!.id);
  // A new track is no reason to write to anyone. Only the change of room that follows adds a
  // message, so four are expected in all.
  await patch("event/101/sessions/1", { track: "Songs" });
  await patch("event/101/sessions/1", { room: "Quay Room" });
  await post("event/101/sessions/1/cancel");
  const told = messagesOf(world).all(({ subject }) => subject === "Songwriting in an hour");
  expect(told.map(({ text }) => text)).toEqual([
    expect.stringContaining(`has a place for your ticket ${first!.id}. `),
    expect.stringContaining(`no longer has a place for your ticket ${first!.id}`),
    expect.stringMatching(/has moved: .* · Quay Room/),
    expect.stringContaining("is called off"),
  ]);
});

test("whoever gives a place back and takes it again is listed with it once", async () => {
  const { world, get } = signIn();
  const { id } = ticketsOf(world)[0]!;
  giveBack(world, [pickSession(world, workshop(world), id)]);
  pickSession(world, workshop(world), id);
  // toMatchObject also compares the length of arrays, so a leftover entry for the returned pick
  // would fail here.
  expect((await get(`event/101/session-holders?search=${id}`)).data[0].picks).toMatchObject([{ status: "picked" }]);
});

test("a session that was finished too early opens again, with everybody's place", async () => {
  const { world, get, post } = signIn();
  pickSession(world, workshop(world), ticketsOf(world)[0]!.id);
  await post("event/101/sessions/1/finish");
  await post("event/101/sessions/1/open");
  // The count of 1 shows that finishing didn't release the pick, and reopening didn't ask for a
  // new one.
  expect((await get("event/101/sessions/1")).data).toMatchObject({ status: "open", picked_count: 1 });
});

test("door staff scan by their link, without an account, and for their session only", async () => {
  const { world } = await openScreen(SESSIONS);
  const [ticket, next] = ticketsOf(world);
  for (const { id } of [ticket!, next!]) pickSession(world, workshop(world), id);
  await press("Door", await rowOf("Songwriting in an hour"));
  await press("Share a door link", await findDialog());
  const { href } = await screen.findByRole<HTMLAnchorElement>("link", { name: "Open" });
  // The second screen is opened as a visitor on the same world, so the link and the picks made
  // before are known to it.
  const { user, failNext } = await openScreen(new URL(href).pathname, { as: "visitor", world });
  // Types without clicking first, so the scan field has to hold the focus when the page opens and
  // keep it after each scan.
  const scan = ({ id }: { id: string }) => user.keyboard(`${id}{Enter}`);
  await screen.findByLabelText("Scan a ticket or enter its code");
  // The scan is carried out but its answer is lost. The server has the ticket as let in while the
  // door staff don't know it.
  failNext("sessions/1/scan", { status: 0, isCarriedOut: true });
  await scan(ticket!);
  await screen.findByText("No answer came. Scan this ticket again.");
  await scan(next!);
  await screen.findByText(/^Let in: /);
  // Whose answer was lost hasn't come in twice, though somebody else has come in since.
  await scan(ticket!);
  await screen.findByText(`Let in: ${ticket!.holder.firstName} ${ticket!.holder.lastName}`);
  // Session 2 is asked for through the link of session 1. The catch turns the rejection into its
  // code, so a call that succeeded would fail the comparison.
  const answer = await linkClient.post(`links${new URL(href).pathname}/sessions/2/scan`, {}).catch(failureCode);
  expect(answer).toBe("not_this_desk");
});

test("a refused move leaves the session, and says why", async () => {
  const { failNext } = await openScreen(SESSIONS);
  // The refusal is set for session 2's open request. The row must keep its old status, as nothing
  // was changed.
  failNext("POST /api/event/101/sessions/2/open", { status: 409, code: "not_possible" });
  await press("Open for picking", await rowOf("Mixing for small rooms"));
  await press("Open for picking", await findDialog());
  await screen.findByText("A colleague has moved this session on already.");
  within(await rowOf("Mixing for small rooms")).getByText("Not open yet");
});

test("the crew sees the sessions, and neither doors nor ticket holders", async () => {
  await openScreen(SESSIONS, { as: USERS.crew });
  // The crew gets the row itself but not a single button in it, so no move, door, edit or deletion
  // is on offer.
  expect(within(await rowOf("Songwriting in an hour")).queryByRole("button")).toBeNull();
  expect(screen.queryByRole("tab", { name: "Ticket holders" })).toBeNull();
});

test("a session can be opened, and names its room, where the platform says neither what can be done nor more of a room", async () => {
  // The draft has no allowed_actions at all, and its room is a plain string. Both edit and open
  // must still be offered for it.
  const draft = { id: 2, title: "Mixing for small rooms", status: "draft", room: "Quay Room" };
  // An empty allowed_actions is a statement, unlike a missing one: nothing may be done, so this
  // open session gets no edit button.
  const workshopWithoutActions = {
    ...draft,
    id: 1,
    title: "Songwriting in an hour",
    status: "open",
    allowed_actions: [],
  };
  await openScreen(SESSIONS, {
    before: ({ answerWith }) =>
      answerWith(/^GET .*\/event\/101\/sessions\b/, { data: [draft, workshopWithoutActions] }),
  });
  const row = await rowOf(draft.title);
  within(row).getByText("Talk · Quay Room");
  within(row).getByRole("button", { name: "Edit" });
  await press("Open for picking", row);
  await press("Open for picking", await findDialog());
  await screen.findByText("Mixing for small rooms is open for picking.");
  expect(within(await rowOf("Songwriting in an hour")).queryByRole("button", { name: "Edit" })).toBeNull();
});
