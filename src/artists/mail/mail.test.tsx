/*
 * Tests the inbox and the meetings through whole screens against the local API, whose world can be
 * given new email and have its clock moved on. Most tests press and type as a user would, then
 * look at the screen, the requests sent or the messages that left. The last three check the
 * helpers for mailboxes, call links and transcript times directly, by tables of input and expected
 * result.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { fileEmail } from "../../../local-api/artists/mail/email-threads.ts";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { connectionStatus, knownProvider, mailboxName } from "./mailbox-connections";
import { meetingPlatform } from "./meeting-link";
import { clockFrom } from "./MeetingTranscript";

const INBOX = "/event/101/management/inbox";
const MEETINGS = "/event/101/management/meetings";
const AGENT = "nadia.brandt@northlight-agency.example";

// Takes back the window width that one test sets, so the others run with the default.
afterEach(() => vi.unstubAllGlobals());

test("an agent is answered from the inbox, and the answer comes back with its file", async () => {
  const { world, user } = await openScreen(`${INBOX}?thread=902`);
  await fill({ "Reply by email": "Load-in is at 15:00." });
  await press("Send reply");
  await screen.findByText("Load-in is at 15:00.", { selector: "p" });
  // The id of the email that went out. The agent's answer is posted to it below, which ties the
  // two together.
  const { id, subject } = lastMessageTo(world, AGENT)!;
  expect(subject).toBe("Re: Rider for Juniper Vale");

  // Sent as form data because the answer carries a file beside its text.
  const body = new FormData();
  body.append("text", "Thank you. Could you sign the rider today?");
  body.append("files", new File(["Towels: 6"], "New rider.txt", { type: "text/plain" }));
  await signIn(USERS.owner, world).app.request(`/_outside/agents/${id}/reply`, { method: "POST", body });
  // Eleven minutes on the world's clock, in milliseconds. The file is looked for only after this.
  world.clock.advance(11 * 60_000);
  const file = await screen.findByRole("link", { name: "New rider.txt" });
  // `getAllByText` throws when it finds nothing, so this holds for exactly one: the follow-up is
  // there and isn't doubled.
  expect(screen.getAllByText("Sign the rider today").length).toBe(1);
  await user.click(file);
  await screen.findByRole("heading", { name: "Documents", level: 1 });
});

test("a follow-up becomes a task, and a new email has only its own follow-ups suggested", async () => {
  const { world, sent } = await openScreen(`${INBOX}?thread=902`);
  await press("Add as task: Confirm the load-in time");
  await screen.findByText("Task created");
  // A function, so that each call reads the requests sent up to then.
  const asked = () => sent("POST /api/event/101/tasks/suggestions");
  const before = asked().length;
  const from = { name: "Harbour Office", email: "permits@harbour-office.example" };
  // Put straight into the world, without any action on the screen, as email from outside would
  // arrive.
  fileEmail(world, { eventId: "101", subject: "Crane", from, body: "Please book the crane." });
  await screen.findByText("Crane");
  // The request follows some time after the email appears, hence the wait. One more than before
  // means the new email led to a single request.
  await waitFor(() => expect(asked()).toHaveLength(before + 1));
  // Looks at the newest request alone: it names one follow-up, and none from the thread opened at
  // the start.
  expect(asked().at(-1)).toMatchObject({ source_entity_child_ids: ["1"] });
});

test("a reply waits for its writer, whatever arrives or is read in between", async () => {
  // `ListAndOpened` opens the first row by itself only from 1280 pixels. Below that this address,
  // which names no thread, would show just the list and no field to reply in.
  vi.stubGlobal("innerWidth", 1440);
  const { world, user } = await openScreen(INBOX);
  // Looked up anew each time, because the opened thread is keyed by its id and another thread
  // brings another field.
  const reply = () => screen.getByRole<HTMLTextAreaElement>("textbox", { name: /^Reply by email/ });
  await fill({ "Reply by email": "Sixty people" });
  const from = { name: "Harbour Office", email: "permits@harbour-office.example" };
  fileEmail(world, { eventId: "101", subject: "Crane", from, body: "It is booked." });
  await screen.findByText("Crane");
  // The new email is in the list by now, yet the thread that was open must still be the open one.
  // `getByRole` doesn't wait, so it has to be true at this moment.
  screen.getByRole("heading", { name: "Late menu for the opening night" });
  expect(reply().value).toBe("Sixty people");

  await user.click(screen.getByRole("button", { name: /Crane/ }));
  await screen.findByRole("heading", { name: "Crane" });
  // The draft belongs to its thread and doesn't follow the user into the next one.
  expect(reply().value).toBe("");
  // Saves a change to one thread while the draft for the other is waiting.
  await press("Mark as handled");
  await screen.findByRole("button", { name: /Crane.*Handled/ });
  await user.click(screen.getByRole("button", { name: /Late menu/ }));
  await waitFor(() => expect(reply().value).toBe("Sixty people"));
});

test("a reply whose answer was lost goes out once, also where something else was saved before the next try", async () => {
  const { world, failNext } = await openScreen(`${INBOX}?thread=902`);
  // The reply is carried out, but the screen is told that it failed, as when a connection breaks
  // before the answer arrives.
  failNext("/reply", { status: 0, isCarriedOut: true });
  await fill({ "Reply by email": "Load-in is at 15:00." });
  await press("Send reply");
  await screen.findByRole("alert");
  // Another save between the two tries, which must not make the second one count as a new reply.
  await press("Mark as handled");
  await screen.findByText("Marked as handled");
  await press("Send reply");
  await screen.findByText("Reply sent");
  // Send was pressed twice, but one message reached the agent.
  expect(messagesOf(world).all(({ to }) => to === AGENT)).toHaveLength(1);
});

test("spam leaves the list, and can be moved back", async () => {
  const { user } = await openScreen(`${INBOX}?thread=904`);
  await press("Mark as spam");
  // The count of 2 is this thread and one that was spam before.
  await press("Show spam (2)");
  await user.click(await screen.findByRole("button", { name: /Harbour Office/ }));
  await press("Not spam");
  // Back to the usual list, where the sender must show up again.
  await press("Hide spam");
  await screen.findByRole("button", { name: /Harbour Office/ });
});

test("whoever may only read doesn't reply, and the crew has no inbox", async () => {
  await openScreen(`${INBOX}?thread=902`, { as: USERS.readOnly });
  // Waits for the conversation first. The checks below look for what is absent and would also pass
  // on a page that hasn't loaded.
  await screen.findByRole("heading", { name: "Messages" });
  for (const name of ["Send reply", "Mark as spam", /^Add as task/])
    expect(screen.queryByRole("button", { name })).toBeNull();
  await openScreen("/event/101/management/today", { as: USERS.crew });
  expect(screen.queryByRole("link", { name: "Inbox" })).toBeNull();
});

test("the notetaker joins a call, writes it up, and can be called off", async () => {
  const { world, user } = await openScreen(MEETINGS);
  // Doesn't wait for an outcome, so it serves for the refused link as well as for the accepted
  // ones.
  const send = async (link: string, name: string) => {
    await press("Send the notetaker");
    await fill({ "Call link": link, "Name of the call": name }, await findDialog());
    await press("Send the notetaker", await findDialog());
  };
  await send("https://example.com/call", "Advance call");
  await within(await findDialog()).findByText("Paste a Zoom, Google Meet or Microsoft Teams link.");
  // Only the link is filled in again. The dialog stayed open with the name "Advance call", by
  // which the call is found next.
  await fill({ "Call link": "https://meet.google.com/abc" }, await findDialog());
  await press("Send the notetaker", await findDialog());
  await user.click(await screen.findByRole("button", { name: /Advance call/ }));
  await screen.findByText("The notetaker will join when the call starts.");
  // Forty minutes later the call is over and written up, which the page shows without being
  // reloaded.
  world.clock.advance(40 * 60_000);
  await screen.findByText("Orin's notes are ready.");

  await send("https://zoom.us/j/12", "Second call");
  await user.click(await screen.findByRole("button", { name: /Second call/ }));
  // Offered because this call is still waiting. It only opens the question; the press in the
  // dialog answers it.
  await press("Call off the notetaker");
  await press("Call it off", await findDialog());
  await screen.findByText("The notetaker was called off for this call.");
});

// The second row holds the fallbacks: an unknown provider gives undefined, a status of "lost"
// counts as "error", and without an address or display name there is no mailbox name.
test.each([
  ["google", "Google", "active", "a@b.example", ["google", "active", "a@b.example"]],
  ["another provider", "Postfach", "lost", null, [undefined, "error", undefined]],
])("a mailbox of %s is named and judged", (_, provider, status, emailAddress, expected) => {
  const connection = {
    id: "1",
    provider,
    status,
    emailAddress,
    displayName: null,
    lastSyncedAt: "",
    recallCalendarState: null,
  };
  expect([knownProvider(connection), connectionStatus(connection), mailboxName(connection)]).toEqual(expected);
});

// What counts is the host and its ending: "eu02.zoom.us" lies below zoom.us, whereas
// "zoom.us.example.com" merely begins with it. The last link has the name only in its tail.
test.each([
  ["https://eu02.zoom.us/j/1", "zoom"],
  ["https://teams.microsoft.com/l/meetup-join/1", "teams"],
  ["https://zoom.us.example.com/j/1", undefined],
  ["javascript:alert(1)//zoom.us", undefined],
])("the notetaker takes %s for %s", (link, platform) => expect(meetingPlatform(link)).toBe(platform));

test("a transcript's times go on after an hour", () => {
  // 1260 seconds are 21 full minutes, still without an hour. `map` also passes the index, which
  // `clockFrom` ignores as it takes one argument.
  expect([6, 1260, 3870].map(clockFrom)).toEqual(["0:06", "21:00", "1:04:30"]);
});
