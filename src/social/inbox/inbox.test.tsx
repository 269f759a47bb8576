/*
 * Runs the inbox on screen against the local API and checks both what the user sees and what the
 * API's world holds. Most tests open a conversation by `thread_id`, act through labels and
 * buttons, and then look at the screen or the world. One works on the query cache alone, to
 * control the exact order of two writes.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { addMessageAtOnce } from "@/messaging/message-at-once";
import { SupportThreadDetail, supportThreadQuery } from "@/messaging/support-thread";
import { parse } from "@/kernel/api/record";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { accounts } from "../../../local-api/social/network/accounts.ts";
import {
  accountOf,
  conversations,
  fanOf,
  suggestReply,
  threadOf,
} from "../../../local-api/social/network/conversations.ts";
import { writeTo } from "../../../local-api/social/network/fan-acts.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/inbox";
const REPLY = "POST /api/brand/10/social/inbox/threads/6/reply";

/**
 * Reads the messages from the API's side, so it can tell what really arrived from what the screen
 * merely shows.
 */
const saidIn = (world: World, id = "6") =>
  threadOf(world, conversations(world).find(id)!).notes.map(({ content }) => content);

test("a reply whose answer is lost keeps its text, and sent again the fan gets it once", async () => {
  const { world, failNext } = await openScreen(`${PAGE}?thread_id=6`, { as: USERS.socialSupport });
  await fill({ "Your reply": "By 22:45." });
  // The API carries the request out, but its answer never arrives. The first press has thus
  // already delivered the reply, and the second must not deliver it again.
  failNext(REPLY, { status: 0, isCarriedOut: true });
  await press("Send reply");
  await screen.findByText(/the fan gets it only once/);
  expect(screen.getByLabelText("Your reply")).toHaveProperty("value", "By 22:45.");
  // The message shown at once has to be gone from the log while its text stays in the box, ready
  // to be sent again.
  expect(within(screen.getByRole("log")).queryByText("By 22:45.")).toBeNull();
  await press("Send reply");
  await within(screen.getByRole("log")).findByText("By 22:45.");
  await waitFor(() => expect(screen.getByLabelText("Your reply")).toHaveProperty("value", ""));
  // Two requests were made, yet the world holds the text exactly once.
  expect(saidIn(world).filter((text) => text === "By 22:45.")).toHaveLength(1);
});

test("a reply that the network refuses doesn't look sent", async () => {
  const { world } = await openScreen(`${PAGE}?thread_id=6`);
  // Revoked on the API's side after the screen has opened, so the page still offers the reply box
  // and only the sending fails.
  accounts(world).find(conversations(world).find("6")!.account_id)!.status = "revoked";
  await fill({ "Your reply": "By 22:45." });
  await press("Send reply");
  await screen.findByText(/network didn't pass your message on/);
  // The request itself gets an answer here; it is the status in it that has to take the message
  // back.
  expect(within(screen.getByRole("log")).queryByText("By 22:45.")).toBeNull();
  expect(screen.getByLabelText("Your reply")).toHaveProperty("value", "By 22:45.");
});

test("of two quick messages the one that fails is taken back, and the other stays", async () => {
  const query = supportThreadQuery("10", "6");
  // Fills the cache by hand with an empty thread, so that no screen and no request is involved.
  queryClient.setQueryData(query.queryKey, parse(SupportThreadDetail, { id: 6, notes: [] }));
  const shown = () => queryClient.getQueryData(query.queryKey)!.messages;
  const message = { visibility: "public", audience: "both" } as const;
  // Replaced by the `reject` of the first write's promise as soon as its request starts, which
  // lets the test choose the moment of failure.
  let fail = () => {};
  // Not awaited: it has to be still pending while the second message goes through.
  const first = addMessageAtOnce(
    query,
    { ...message, content: "one" },
    () => new Promise<object>((_, no) => (fail = no)),
  );
  await addMessageAtOnce(query, { ...message, content: "two" }, async () => ({}));
  expect(shown().map(({ content }) => content)).toEqual(["one", "two"]);
  // Messages shown at once carry temporary ids below zero. Two different ones make a set of 2; a
  // shared id would make 1, and taking one message back could then hit the other.
  expect(new Set(shown().map(({ id }) => id < 0 && id)).size).toBe(2);
  fail();
  // Swallows the expected rejection and also waits for it, so the cache is read after the message
  // has been taken back.
  await first.catch(() => {});
  // Only the failed message goes. Restoring the whole list from before the first write would have
  // lost "two" as well.
  expect(shown().map(({ content }) => content)).toEqual(["two"]);
});

test("a suggested reply goes into the reply box, and a note stays with the team", async () => {
  const world = new World();
  // The suggestion has to be in the world before the screen opens, as the page loads it from
  // there.
  suggestReply(world, conversations(world).find("6")!, "It ends at 22:45.");
  await openScreen(`${PAGE}?thread_id=6`, { world });
  await fill({ "Your reply": "I'll ask the box office" });
  // Each press swaps the two texts. From the typed text the box goes to the suggestion, back, to
  // the suggestion, back, and the last two undos swap it there and back once more.
  for (const button of ["Use this reply", "Undo", "Use this reply", "Undo", "Undo", "Undo"]) {
    const before = screen.getByLabelText<HTMLTextAreaElement>("Your reply").value;
    await press(button);
    // The expected text follows from the one before the press: whichever of the two was in the
    // box, the other has to be there now.
    const after = before === "It ends at 22:45." ? "I'll ask the box office" : "It ends at 22:45.";
    expect(screen.getByLabelText("Your reply")).toHaveProperty("value", after);
  }
  await press(/More actions: Finn/);
  await screen.findByRole("menuitem", { name: "Assign" });
  (await screen.findByRole("menuitem", { name: "Add a note" })).click();
  const dialog = await findDialog();
  // Three spaces trim to a length of 0, so the note counts as empty.
  await fill({ Note: "   " }, dialog);
  // Accepts both ways of disabling a button, the native attribute and `aria-disabled`.
  expect(within(dialog).getByRole("button", { name: "Save note" }).matches(":disabled, [aria-disabled=true]")).toBe(
    true,
  );
  await fill({ Note: "A regular" }, dialog);
  await press("Save note", dialog);
  await screen.findByText("Only your team sees this");
  // The notice on screen isn't enough: the message that the API stored last has to be private too.
  expect(threadOf(world, conversations(world).find("6")!).notes.at(-1)).toMatchObject({ visibility: "private" });
});

test("once the network's window is closed there is no reply box until the fan writes again, and a conversation that is gone says so", async () => {
  const { world } = await openScreen(`${PAGE}?thread_id=150`);
  await screen.findByText("It's too late to reply here.");
  expect(screen.queryByLabelText("Your reply")).toBeNull();
  const conversation = conversations(world).find("150")!;
  await screen.findByRole("log");
  // The fan writes directly into the world, which the open page doesn't notice by itself, hence
  // the refresh that follows.
  writeTo(world, accountOf(world, conversation), fanOf(world, conversation), "Are you still there?");
  // Only the thread's key is refreshed by hand; the reply box has to come back as a result of
  // that.
  await refresh({ queryKey: supportThreadQuery("10", "150").queryKey });
  await screen.findByLabelText("Your reply");
  await screen.findByRole("button", { name: "Mark as done" });
  await openScreen(`${PAGE}?thread_id=1`, { world });
  await screen.findByText("We could not open this item");
});

test("a like is taken back, also where the network doesn't tell of it", async () => {
  // Both fixed answers tell only that the window is open and nothing about a like, so the page has
  // to remember by itself that it was given.
  const { sent } = await openScreen(`${PAGE}?thread_id=6`, {
    before({ answerWith }) {
      answerWith("inbox/window-state", { is_open: true });
      answerWith(/POST .*\/react/, { window_state: { is_open: true } });
    },
  });
  await press(/Like$/);
  await press(/Liked$/);
  // The pattern ends in "Like", which "Liked" doesn't match, so finding it shows that the button
  // is back in its first state.
  await screen.findByRole("button", { name: /Like$/ });
  // Compares the whole list, so an extra or repeated request would fail the test as well.
  expect(sent(/POST .*\/react/)).toEqual([{ remove: false }, { remove: true }]);
});

test("the fan's story leads to the conversation below it, and closes", async () => {
  const { user } = await openScreen(`${PAGE}?thread_id=6`);
  await press(/^Fan story/);
  // The story can hold several such links, so the first one is taken.
  await user.click((await within(await findDialog()).findAllByRole("link", { name: "Open the conversation" }))[0]!);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});

test("who else answers a conversation is named before those who only look", async () => {
  const api = signIn(USERS.socialSupport);
  const at = (typing: boolean) => ({ thread_id: 6, typing });
  await api.post("brand/10/social/inbox/presence", at(false));
  // A second viewer under another account, so that one is named and the other is counted.
  await api.as(USERS.platformStaff).post("brand/10/social/inbox/presence", at(false));
  await openScreen(`${PAGE}?thread_id=6`, { world: api.world });
  // With two who look, the number is 1, because the named viewer isn't counted. The selector picks
  // the line above the reply box; the compact one in the list is a `span`.
  await screen.findByText(/and 1 other are looking at this/, { selector: "output" });
  await api.post("brand/10/social/inbox/presence", at(true));
  await openScreen(`${PAGE}?thread_id=6`, { world: api.world });
  // Once one of them types, the line leaves out the one who only looks, so no number of others
  // remains.
  await screen.findByText("Noor Rahman is replying", { selector: "output" });
});
