/*
 * Tests the offline queue from its store up to the words on the panel, with an in-memory
 * IndexedDB. The first test calls `flushDeskQueue` directly with a made-up server answer. The
 * others open a small desk, reach its queue through the shared variable `queue`, and have the
 * local server lose answers or end the link. A desk must therefore be open before `giveOut` or
 * `queue.keep` is called.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { screen, waitFor } from "@testing-library/react";
import { useEffect } from "react";
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { press } from "@/test/screen";
import { showPiece } from "@/test/piece";
import { handOvers } from "../../../local-api/desks/hand-overs.ts";
import { stopLink, links } from "../../../local-api/portals/links.ts";
import { passes } from "../../../local-api/people/passes.ts";
import { mealsGiven } from "../../../local-api/site/meals-given.ts";
import type { World } from "../../../local-api/world.ts";
import { linkDoor } from "./desk-door";
import { deskQueueStore, flushDeskQueue, type DeskAction, type DeskQueueRecord } from "./desk-queue";
import { deskTransport } from "./desk-transport";
import { DeskOfflinePanel, LeftUnsent } from "./DeskOfflinePanel";
import { queueStore } from "./queue-store";
import { DeskTransportProvider } from "./useDeskTransport";
import { useDeskOfflineQueue, type DeskOfflineQueue } from "./useDeskOfflineQueue";

// Files of one worker share the browser's databases.
beforeAll(() => void vi.stubGlobal("indexedDB", new IDBFactory()));

/**
 * The key doubles as the last digit of the time, so "3" was done at 10:00:03. Keys must stay
 * single digits for `at` to be valid.
 */
const kept = (request_key: string, more: Partial<DeskQueueRecord> = {}): DeskQueueRecord => ({
  request_key,
  queue: "a",
  at: `2026-01-01T10:00:0${request_key}Z`,
  state: "waiting",
  action: "give_meal",
  pass_id: "31",
  label: "Ada Birch",
  ...more,
});

test("each action of a batch is settled by itself, in the order in which they were done", async () => {
  const store = queueStore<DeskQueueRecord>("flushing", "request_key");
  // Stored out of order, and with "4" in another queue, so that both the sorting and the
  // separation are put to the test.
  for (const one of [kept("3"), kept("1"), kept("2"), kept("4", { queue: "b" })]) await store.put(one);
  const batches: string[][] = [];
  const answer = { code: "no_meals_left", pass: { personName: "" } };
  // The answer is deliberately untidy. The second result for "1" is ignored because its key is
  // already settled, "4" because it wasn't sent, and "3" gets no result, which makes the one
  // retry.
  const tally = await flushDeskQueue(store, "a", async (items) => {
    batches.push(items.map(({ request_key }) => request_key));
    return {
      results: [
        { requestKey: "1", status: "done", ...answer },
        { requestKey: "1", status: "refused", ...answer },
        { requestKey: "2", status: "refused", ...answer },
        { requestKey: "4", status: "done", ...answer },
      ],
    };
  });
  expect(batches).toEqual([["1", "2", "3"]]);
  expect(tally).toMatchObject({ done: [{ requestKey: "1" }], refused: [{ requestKey: "2" }], retry: 1 });
  // The refused "2" keeps its label because the answer's `personName` is empty.
  expect(await store.all("a")).toMatchObject([
    { request_key: "2", state: "refused", refusal: "no_meals_left", label: "Ada Birch" },
    { request_key: "3", state: "waiting" },
  ]);
  expect(await store.all("b")).toHaveLength(1);
});

let queue: DeskOfflineQueue;
function Desk({ eventId }: { eventId?: string }) {
  const own = useDeskOfflineQueue(eventId, "hand_out");
  // Without a dependency list this runs after each render, so the tests act on the latest queue
  // and not on the first.
  useEffect(() => void (queue = own));
  return <DeskOfflinePanel queue={own} />;
}
/**
 * The key follows from the pass, so a second call for the same pass repeats it unless `more`
 * brings another.
 */
const giveOut = (pass_id: string, more: Partial<DeskAction> = {}) =>
  queue.act({ request_key: `key-${pass_id}`, action: "hand_over", pass_id, label: `Pass ${pass_id}`, ...more });

/**
 * Uses the app's own query client, since the desk's client invalidates on that one when a link has
 * ended.
 */
const open = (desk = <Desk eventId="101" />, world?: World) =>
  showPiece(desk, { world, catalogues: ["eventDesk"], cache: queryClient });
const byLink = (token: string) => (
  <DeskTransportProvider value={deskTransport(linkDoor(token, true))}>
    <Desk />
  </DeskTransportProvider>
);

// Only the query cache starts afresh; the database is set up once, so kept actions outlive a test.
beforeEach(() => queryClient.clear());

test("what is done without a connection arrives once, also after a lost answer, and what is refused is named", async () => {
  const { world, failNext, unmount } = await open(byLink("demo"));
  // The server hears of the first, but its answer is lost.
  failNext("/actions", { status: 0, isCarriedOut: true });
  // An action without an answer is kept and resolves to nothing, where a refusal would throw.
  expect(await giveOut("31")).toBeUndefined();
  await screen.findByText("No connection");
  await giveOut("32", { collected_by_name: "Duncan Rhee" });
  await giveOut("5");
  await screen.findByText("Waiting to send 3");
  // The second action was only kept, so the server doesn't know of this pass yet.
  expect(passes(world).find("32")?.handed_over_at).toBeNull();
  unmount();

  // The next page finds them.
  const next = await open(byLink("demo"), world);
  // Nobody presses the button: opening the desk sends what the earlier page left behind.
  await waitFor(() => expect(next.sent("/sync")).toHaveLength(1));
  // Pass 31 goes out again although the server has carried it out. Its `request_key` is what keeps
  // it to one hand-over below.
  expect(next.sent("/sync")).toMatchObject([{ actions: [{ pass_id: "31" }, { pass_id: "32" }, { pass_id: "5" }] }]);
  await screen.findByText("All sent: 2. Nothing is waiting.");
  await screen.findByText(/^Stefan Gruber has their badge, but it isn't valid/);
  // Of the three sent, two count as done and the third was refused, hence "All sent: 2" above.
  expect(handOvers(world).all()).toMatchObject([{ passId: "31" }, { passId: "32", collectedBy: "Duncan Rhee" }]);
  await press("Dismiss Stefan Gruber");
  await waitFor(() => expect(screen.queryByText("1 action was not recorded")).toBeNull());
});

test("a lost answer to a batch doesn't give a second meal", async () => {
  const { world, failNext, sent } = await open();
  // The meal is given, but the desk can't know it and has to send the batch again.
  failNext("/sync", { status: 0, isCarriedOut: true });
  await queue.keep({ request_key: "meal", action: "give_meal", pass_id: "31", label: "Ada Birch" });
  await screen.findByText("No connection");
  await waitFor(() => {
    // Fired anew on each try of `waitFor`, until a send has gone through.
    window.dispatchEvent(new Event("online"));
    screen.getByText("All sent: 1. Nothing is waiting.");
  });
  expect(sent("/sync")).toHaveLength(2);
  expect(mealsGiven(world).all(({ passId }) => passId === "31")).toHaveLength(1);
});

test("an ended link says at once what it can't take any more", async () => {
  const { world, unmount } = await open(byLink("demo"));
  // Stopped after the desk has opened, so the page learns of it only from its next request.
  stopLink(world, links(world).find("desk/demo")!);
  await queue.keep({ request_key: "late", action: "hand_over", pass_id: "33", label: "Cleo Dunn" });
  await screen.findByText("This desk link was stopped. Ask the team for a new one.");
  unmount();
  // The same token leads to the same kept actions, with no working link needed.
  await open(<LeftUnsent token="demo" />);
  await screen.findByText("Hand-over for Cleo Dunn");
});

test("an action that the device can't keep is refused, not lost", async () => {
  const { failNext } = await open();
  failNext("/actions", { status: 0 });
  const full = new DOMException("Full", "QuotaExceededError");
  // The store is one object shared by the whole file, so the real `put` is held to be restored at
  // the end.
  const put = deskQueueStore.put;
  deskQueueStore.put = () => Promise.reject(full);
  // Neither the server nor the device took the action. The caller gets this as a failure shaped
  // like a server's refusal, not as the undefined that stands for kept.
  await expect(giveOut("34")).rejects.toMatchObject({ response: { data: { code: "not_kept" } } });
  deskQueueStore.put = put;
});
