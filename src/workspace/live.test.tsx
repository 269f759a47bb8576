/*
 * Checks that what colleagues change reaches an open screen and the query cache. In most tests a
 * second client writes to the same `World` as the screen, and the change has to arrive by the
 * stream or, after a gap, by a new read. Others call `applyLiveEntityChange`, `mapStreamFrame` or
 * `takeRow` directly, for cases that are hard to time over a connection. The query client is
 * shared, so the tests without a screen use an event of their own, number 9.
 */
import { focusManager, QueryObserver } from "@tanstack/react-query";
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { stages } from "@/artists/stages";
import { failureStatus } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { looksAgainAfter, queryClient } from "@/kernel/cache/query-client";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { traders } from "@/site/traders";
import { loseConnection, openScreen } from "@/test/screen";
import { stages as stageTable } from "../../local-api/artists/stages.ts";
import { USERS } from "../../local-api/seed.ts";
import { traders as traderTable } from "../../local-api/site/traders.ts";
import { signIn } from "../../local-api/test-client.ts";
import { World } from "../../local-api/world.ts";
import { collectionQuery, takeRow } from "./collection-rows";
import { writesOf } from "./collection-writes";
import { mapStreamFrame } from "./live/event-stream";
import { applyLiveEntityChange } from "./live/live-changes";

const STAGES = "/event/103/management/stages";

/**
 * The stage is made before the screen opens, so it comes with the first read of the list. The
 * tests go on only once the stream has been asked for and has had time to answer; a change made
 * sooner could be in that first read and prove nothing about the stream.
 */
async function openWithColleague() {
  const world = new World();
  const callum = signIn(USERS.producer, world);
  const { data: stage } = await callum.post("event/103/stages", { name: "Harbour", capacity: 900 });
  const network = await openScreen(STAGES, { world });
  await screen.findByText("Harbour");
  await waitFor(() => expect(network.sent("GET /api/event/103/intelligence/stream")).toHaveLength(1));
  // The stream answers a moment after it was asked for.
  await new Promise((done) => setTimeout(done, 50));
  return { ...network, callum, stage, path: `event/103/stages/${stage.id}` };
}

test("a colleague's changes show by themselves", async () => {
  const { callum, path } = await openWithColleague();
  await callum.patch(path, { name: "Quay" });
  await screen.findByText("Quay");
  await callum.post("event/103/stages", { name: "Dock", capacity: 50 });
  await screen.findByText("Dock");
  await callum.delete(path);
  await waitFor(() => expect(screen.queryByText("Quay")).toBeNull());
});

test("a change of what a colleague has deleted meanwhile isn't taken for saved", async () => {
  const { callum, path, stage } = await openWithColleague();
  await callum.delete(path);
  // The deletion has to have reached the list first: the test is about saving a record that is
  // already gone from it.
  await waitFor(() => expect(screen.queryByText("Harbour")).toBeNull());
  const typed = { ...parse(stages.of, stage), name: "Quay" };
  await expect(writesOf(stages, "103").change(typed, { name: "Quay" })).rejects.toSatisfy(
    (failure) => failureStatus(failure) === 404,
  );
  await screen.findByText("Someone else has removed this. The page now shows the latest version.");
});

test("one's own new record, which the stream announces before it is answered, isn't doubled", async () => {
  const { callum, path } = await openWithColleague();
  await writesOf(stages, "103").add({ name: "Dock", capacity: 50 });
  // Harbour's new name serves as a marker. It is announced after Dock, so once it shows, Dock's
  // own announcement has had its turn and the count is final.
  await callum.patch(path, { name: "Quay" });
  await screen.findByText("Quay");
  expect(screen.getAllByText("Dock")).toHaveLength(1);
});

test("a list follows the records of other lists that count in it", async () => {
  const world = new World();
  await openScreen("/event/101/management/accreditation?view=groups", { world });
  await screen.findByText("1 of 4 named");
  // What is added is a pass, while the screen shows groups: their count moves only if the groups
  // follow the passes too.
  await signIn(USERS.producer, world).post("event/101/passes", { person_name: "Mo Sand", group_id: 1 });
  await screen.findByText("2 of 4 named");
});

test("a trader keeps what the stream leaves out when a colleague changes it", async () => {
  const { world, sent } = await openScreen("/event/101/management/traders");
  const [trader] = traderTable(world).all(({ business_name }) => business_name === "Burger Fold");
  await screen.findAllByText(trader!.business_name);
  const asked = sent("GET /api/event/101/sales-vendors").length;
  // Set on the row itself, without a request, so that the change is announced only by the call
  // below.
  trader!.business_name = "Ember & Ash";
  const payload = { id: Number(trader!.id), vendorName: "Ember & Ash", boothLabel: "A1", version: 99 };
  const change = { entityKind: "sales_vendor", entityId: payload.id, operation: "update", payload } as const;
  await applyLiveEntityChange("101", { ...change, changeId: 1, version: 99, actorCustomerId: null });
  await screen.findAllByText("Ember & Ash");
  // The payload has just a few of the trader's fields, so one more read of the list is expected,
  // and no more than one.
  expect(sent("GET /api/event/101/sales-vendors")).toHaveLength(asked + 1);
});

test("what counts a busy team's changes is read to its end before it is read again", async () => {
  const answers: (() => void)[] = [];
  const count = new QueryObserver(queryClient, {
    queryKey: keyOfPath("event/9/passes-in-use"),
    // Each read stays open until the test answers it, and gives the number of reads begun by then.
    // A final 2 therefore comes from the second read.
    queryFn: () => new Promise<number>((answer) => answers.push(() => answer(answers.length))),
    meta: { follows: ["pass"] },
    initialData: 0,
  });
  // The query needs a subscriber to count as in use; the function that `subscribe` returns ends
  // this after the test.
  onTestFinished(count.subscribe(() => {}));
  const change = { entityKind: "pass", entityId: 1, operation: "update", payload: null } as const;
  for (const changeId of [1, 2, 3])
    await applyLiveEntityChange("9", { ...change, changeId, version: changeId, actorCustomerId: null });
  // Three changes have started one read. Those that came while it was open neither cancel it nor
  // start another beside it, but are made up for by a read after it.
  expect(answers).toHaveLength(1);
  answers[0]!();
  await waitFor(() => expect(answers).toHaveLength(2));
  answers[1]!();
  await waitFor(() => expect(count.getCurrentResult().data).toBe(2));
});

// The list is asked for, then the colleague's change arrives by the stream, and only then is the
// list answered. The late answer mustn't put the old name back.
test("a list that was asked for before a colleague's change takes nothing back", async () => {
  const { callum, path, stage, world, hold, sent } = await openWithColleague();
  const answer = hold("GET /api/event/103/stages");
  const read = refresh({ path: "event/103/stages" });
  await callum.patch(path, { name: "Quay" });
  await screen.findByText("Quay");
  // Puts the table back to the old name with version 1, so that the held read answers as if it had
  // been made before the change.
  stageTable(world).change(String(stage.id), { name: "Harbour", version: 1 });
  answer();
  await read;
  expect(screen.getByText("Quay")).toBeTruthy();
  // The read at the opening and the held one: the old answer is passed over without asking a third
  // time.
  expect(sent("GET /api/event/103/stages")).toHaveLength(2);
});

test("whoever looks at another event for a moment finds what has changed meanwhile", async () => {
  const { callum, path, user } = await openWithColleague();
  await user.keyboard("{Control>}k{/Control}");
  await user.type(await screen.findByRole("combobox"), "Opening Night");
  await user.keyboard("{Enter}");
  // Waits until the other event is on the screen. Otherwise the change could still arrive while
  // the first one is shown.
  await screen.findByText("Main Hall");
  await callum.patch(path, { name: "Quay" });
  history.back();
  await screen.findByText("Quay");
});

test("after a time without a connection nothing is missing", async () => {
  const { callum, path } = await openWithColleague();
  // Only the screen is cut off; the colleague's client still reaches the world.
  loseConnection();
  await callum.patch(path, { name: "Quay" });
  await callum.post("event/103/stages", { name: "Dock", capacity: 50 });
  expect(screen.queryByText("Dock")).toBeNull();
  loseConnection(false);
  await screen.findByText("Quay");
  // Dock may come from a new read as well as from the stream, and still has to be there once.
  expect(screen.getAllByText("Dock")).toHaveLength(1);
});

// Nothing subscribes, so nothing is requested. The observer's options include the defaults of the
// query client, so this holds wherever the interval is set.
test("a list that couldn't be read again is asked for again by itself", () => {
  const { options } = new QueryObserver(queryClient, collectionQuery(stages, "103"));
  expect(options.refetchInterval).toBe(looksAgainAfter);
});

test("a tab in the background leaves the stream, and has missed nothing when it is shown again", async () => {
  const { callum, path, sent } = await openWithColleague();
  act(() => focusManager.setFocused(false));
  // `undefined` gives the decision back to the browser. The focus manager is shared, and `false`
  // would leave later tests in the background.
  onTestFinished(() => focusManager.setFocused(undefined));
  await callum.patch(path, { name: "Quay" });
  act(() => focusManager.setFocused(true));
  await screen.findByText("Quay");
  // One request from the opening and one from the return.
  expect(sent("GET /api/event/103/intelligence/stream")).toHaveLength(2);
});

test("the first three who are there have a face, and the others are counted by name", async () => {
  const world = new World();
  for (const user of [USERS.producer, USERS.admin, USERS.finance, USERS.crew, USERS.readOnly])
    await signIn(user, world).post("event/101/intelligence/presence", { focus: null });
  await openScreen("/event/101/management/stages", { world });
  const [group] = await screen.findAllByRole("group", { name: "5 viewing now" });
  const faces = within(group!).getAllByRole("img");
  // The fourth image is the count: five viewers less three faces leave "+2", with the two names as
  // its label.
  expect(faces.map((face) => face.textContent)).toEqual(["CR", "TO", "MK", "+2"]);
  expect(faces.at(-1)!.getAttribute("aria-label")).toBe("Aidan Byrne, Henrik Dahl");
});

// `undefined` stands for a frame that is passed over, as with an unknown operation or one that
// lacks what it needs. A failed run is still told as complete, even where its error is a number
// instead of text.
test.each([
  [
    { event_type: "em_entity.updated", resource_id: 4, data: { entity_kind: "stage", operation: "delete" } },
    "em_entity_change",
  ],
  [{ event_type: "em_entity.updated", resource_id: 4, data: { entity_kind: "stage", operation: "swap" } }, undefined],
  [{ event_type: "em_assignment.changed", data: { entity_id: 3 } }, undefined],
  [{ event_type: "document.analyzed", data: {} }, undefined],
  [{ event_type: "action_run.failed", resource_id: 9, data: { error: 500 } }, "action_run_complete"],
  [null, undefined],
])("the frame %j is %s", (payload, event) => expect(mapStreamFrame(payload)?.event).toBe(event));

test("of three viewers, the one without a name is passed over", () => {
  const viewer = { id: 1, name: "Mara", last_seen: 1 };
  const viewers = [viewer, { ...viewer, name: null }, { ...viewer, id: 2 }];
  // `toMatchObject` wants arrays of equal length, so exactly two viewers are left. A missing focus
  // becomes null.
  expect(mapStreamFrame({ event_type: "em_presence.changed", data: { viewers } })).toMatchObject({
    data: { viewers: [{ id: 1, focus: null }, { id: 2 }] },
  });
});

test("what a colleague's change leaves out stays as it was", () => {
  const held = { id: 1, version: 1, business_name: "Ember", products: [{ id: 1, name: "Pizza" }] };
  const { queryKey } = collectionQuery(traders, "9");
  queryClient.setQueryData(queryKey, [parse(traders.of, held)]);
  // The newer version has no `products`. If it simply replaced the row in the cache, the pizza
  // would be lost.
  takeRow(traders, "9", parse(traders.of, { id: 1, version: 2, business_name: "Ember & Ash" }));
  expect(queryClient.getQueryData(queryKey)).toMatchObject([
    { businessName: "Ember & Ash", products: [{ name: "Pizza" }] },
  ]);
});
