/*
 * Tests the support inbox through the rendered screen against the local API, and the transcript
 * builder by calling it directly. A screen test opens an address, if needed as another user or
 * with a prepared world, acts through visible labels, and then checks what is shown, what was sent
 * or what reached the world. `failNext` and `hold` affect requests still to come, so they are set
 * up before the press that sends one.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { parse } from "@/kernel/api/record";
import { shownToasts } from "@/kit/popups/toast";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { madeUpCustomer } from "../../../local-api/sales/customers.ts";
import { addNote, supportThreads } from "../../../local-api/messaging/support/threads.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { SupportThreadDetail } from "../support-thread";
import { buildSupportTranscript } from "./support-transcript";

const INBOX = "/brand/10/support-inbox";
const STAFF_NOTE = "Our mail provider is delaying this domain.";

test("a failed reply is taken back and keeps its text; sent again, it reaches the mailbox", async () => {
  const { world, failNext } = await openScreen(`${INBOX}/1`);
  const log = within(await screen.findByRole("log"));
  // Thread 1 does hold this note, as the next test shows for staff. The check waits for the log to
  // render, since before that the absence would prove nothing.
  expect(log.queryByText(STAFF_NOTE)).toBeNull();
  await fill({ "Your reply": " Sent again. " });
  failNext("POST /api/brand/10/support/threads/1/notes", { status: 500 });
  await press("Send reply");
  // The message enters the log before the server answers. Waiting for the alert makes sure the
  // failure has been handled before its absence is checked.
  await screen.findByRole("alert");
  expect(log.queryByText("Sent again.")).toBeNull();

  // Nothing is typed again: this press sends the text that the failed attempt left in the field.
  await press("Send reply");
  await waitFor(() => expect(screen.getByLabelText<HTMLTextAreaElement>("Your reply").value).toBe(""));
  // Exactly one, because the message shown in advance and the server's saved one must not both
  // stay. The mailbox check also shows that the surrounding spaces were trimmed.
  expect(log.getAllByText("Sent again.")).toHaveLength(1);
  expect(lastMessageTo(world, madeUpCustomer(1).email)?.text).toBe("Sent again.");
});

test("staff see and write staff-only notes, which a reply never is", async () => {
  const { user, sent } = await openScreen(`${INBOX}/1`, { as: USERS.platformStaff });
  await screen.findByText(STAFF_NOTE);
  const modes = within(screen.getByLabelText("Reply or note"));
  await user.click(modes.getByText("Internal note"));
  // Staff-only is chosen for a note, then the mode goes back to reply. The request must still
  // carry the audience "both", so the choice may not leak from one mode into the other.
  await user.click(screen.getByLabelText("Kestrune staff only"));
  await user.click(modes.getByText("Reply"));
  await fill({ "Your reply": "Hello" });
  await press("Send reply");
  await waitFor(() =>
    expect(sent("POST /api/brand/10/support")).toEqual([{ content: "Hello", visibility: "public", audience: "both" }]),
  );
});

test("an internal note that isn't saved never becomes a reply, also once its writer has left", async () => {
  const { user, failNext, hold } = await openScreen(`${INBOX}/1`);
  // Keeps the answer back until `release()`, which leaves time to switch modes and threads while
  // the note is still on its way. The answer is then the 500 set up in the next line.
  const release = hold("POST /api/brand/10/support/threads/1/notes");
  failNext("POST /api/brand/10/support/threads/1/notes", { status: 500 });
  await fill({ "Your reply": "Difficult customer, no refund" });
  const modes = within(screen.getByLabelText("Reply or note"));
  await user.click(modes.getByText("Internal note"));
  await press("Add note");
  await user.click(modes.getByText("Reply"));
  // An assertion in itself: `getByLabelText` throws unless the field is still the note's, so the
  // click on "Reply" had no effect while the note was being saved.
  screen.getByLabelText("Your note");
  await user.click(screen.getByText("A second card reader"));
  await screen.findByRole("heading", { name: "A second card reader" });
  release();
  // The writer's conversation is no longer on the screen, yet the failure still has to be
  // reported, and just once.
  await waitFor(() => expect(shownToasts()).toHaveLength(1));
  await user.click(screen.getByText(/^Paid for two tickets/));
  await screen.findByRole("heading", { name: "Tickets haven't arrived" });
  // The unsaved text must not come back as a reply. It waits under "Internal note", where the last
  // step finds it.
  expect(screen.getByLabelText<HTMLTextAreaElement>("Your reply").value).toBe("");
  await user.click(within(screen.getByLabelText("Reply or note")).getByText("Internal note"));
  await waitFor(() =>
    expect(screen.getByLabelText<HTMLTextAreaElement>("Your note").value).toBe("Difficult customer, no refund"),
  );
});

test("an email under the contact's name shows its address, unless that is the contact's own", async () => {
  const world = new World();
  const thread = supportThreads(world).find("1")!;
  const { contact_name = "", contact_email = "" } = thread;
  // The first address is the contact's own in capitals, so the comparison has to ignore case. The
  // second belongs to someone else, though the name is the same.
  for (const external_from_email of [contact_email.toUpperCase(), "someone@spy.example"])
    addNote(
      thread,
      { author_role: "visitor", author_label: contact_name, content: "Hi", external_from_email },
      world.now(),
    );
  await openScreen(`${INBOX}/1`, { world });
  const log = within(await screen.findByRole("log"));
  // Collects every text in the log with an "@", so the equality proves both that the foreign
  // address is shown and that the contact's own is not.
  expect(log.getAllByText(/@/).map(({ textContent }) => textContent)).toEqual(["someone@spy.example"]);
});

test("an Instagram conversation takes notes only, and can be resolved", async () => {
  const { sent } = await openScreen(`${INBOX}/6`);
  await fill({ "Your note": "Asked the promoter" });
  // Without replies there is nothing to choose between, so the switch is missing and the field is
  // the note's from the start.
  expect(screen.queryByLabelText("Reply or note")).toBeNull();
  await press("Add note");
  await press("Resolve");
  await screen.findByRole("button", { name: "Reopen" });
  expect(sent("POST /api/brand/10/support/threads/6/notes")).toMatchObject([{ visibility: "private" }]);
});

test("a request for help goes without a normal priority, and opens", async () => {
  const { sent, user } = await openScreen(INBOX);
  await press("Ask for help");
  const dialog = await findDialog();
  await fill({ Subject: " Payout ", "Your question": "When?" }, dialog);
  await press("Send request", dialog);
  await screen.findByRole("heading", { name: "Payout" });
  await user.click(within(screen.getByLabelText("Reply or note")).getByText("Internal note"));
  // Throws if the placeholder differs. A request for help is read by both sides, and its notes
  // have to say so.
  screen.getByPlaceholderText("Write a note. The brand's team and Kestrune support both see it.");
  // The subject arrives trimmed, and `toEqual` would fail on a `priority` key with the value
  // "normal".
  expect(sent("POST /api/brand/10/support/threads")).toEqual([{ subject: "Payout", body: "When?" }]);
});

test("whoever looks among the open conversations for a resolved one reads where it is", async () => {
  const { user } = await openScreen(INBOX);
  await fill({ "Search conversations": "nobody of this name" });
  // The hint is added only while the status filter is "active", which is the initial one. Under
  // "All" the search still finds nothing, but the hint has to go.
  await screen.findByText(/Resolved conversations are under “All”\.$/);
  await user.click(screen.getByRole("tab", { name: "All" }));
  await waitFor(() => expect(screen.queryByText(/Resolved conversations/)).toBeNull());
});

test("a wide window opens with the latest conversation beside the list", async () => {
  // Above the 1280 px from which the page opens the first thread by itself.
  vi.stubGlobal("innerWidth", 1440);
  // Registered before the first assertion so that the width is restored even if the test fails.
  onTestFinished(() => void vi.unstubAllGlobals());
  await openScreen(`${INBOX}?channel=sms`);
  await screen.findByRole("heading", { name: "Lost property" });
  // Thread 5 comes first under this filter, and the redirect must keep the query string.
  expect(location.pathname + location.search).toBe(`${INBOX}/5?channel=sms`);
});

test("a member who is no admin is told why there is no inbox", async () => {
  await openScreen(INBOX, { as: USERS.marketing });
  await screen.findByText("You can't open this inbox.");
});

test("only staff export the server's transcript and staff-only notes", () => {
  // One note for each level: public, private to both teams, and staff-only. Passing `String` as
  // the time writer prints `created_at` as it stands, hence [1], [2] and [3].
  const notes = [
    { content: "Hi", created_at: "1", author_role: "bot" },
    { content: "Ours", created_at: "2", author_role: "brand_staff", visibility: "private" },
    { content: "Secret", author_role: "ksr_support", visibility: "private", audience: "ksr_only" },
  ];
  // The blank subject falls back to "Conversation", and the missing email drops its header line.
  const detail = parse(SupportThreadDetail, { id: 1, subject: " ", channel: "sms", contact_name: "Ana", notes });
  const sent = { transcript: [{ created_at: "3", content: "Secret" }] };
  const head = `Conversation\nChannel: sms\nStatus: open\nContact: Ana\n\n${"—".repeat(40)}\n\n`;
  // The server's transcript is handed over here too, but without staff rights it is ignored and
  // the notes are written out, minus the staff-only one.
  expect(buildSupportTranscript(detail, sent, false, String)).toBe(
    `${head}[1] Customer\nHi\n\n[2] Team (internal note)\nOurs\n`,
  );
  // For staff the server's transcript replaces the notes. Its entry has no author, so only a space
  // follows the bracket.
  expect(buildSupportTranscript(detail, sent, true, String)).toBe(`${head}[3] \nSecret\n`);
});
