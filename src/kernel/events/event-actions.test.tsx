/*
 * Tests how the event list and the single events in the query cache stay in step with the server:
 * full loads page by page, saves, pins, and answers that come late, fail or say too little. Each
 * test puts known events in the cache, stubs fetch with its own answers, runs an action or a load,
 * and then reads the cache. The query client and the store are shared by all the tests, so what
 * one leaves behind must be cleared.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { shownToasts } from "@/kit/popups/toast";
import { testEvent } from "@/test/events";
import { queryClient } from "../cache/query-client";
import { SET_SHARED_STATE } from "../store/shared-state";
import { appStore } from "../store/store";
import { ADD_EVENT, FETCH_EVENT, PIN_EVENT, SELECT_CURRENCY, UPDATE_EVENT } from "./event-actions";
import { eventListQuery } from "./event-list";
import type { EventListItem } from "./event-list-item";
import { eventQuery } from "./event-query";

/**
 * The base only makes a relative path parseable, so that an answer can look at the offset and
 * limit asked for.
 */
const answerWith = (answer: (address: URL, request: RequestInit) => Response | Promise<Response>) =>
  vi.stubGlobal("fetch", async (path: string, request: RequestInit) =>
    answer(new URL(path, "http://api.example"), request),
  );

/**
 * Answers as a paged server would, with ids counted from 1: offset 50 and limit 50 give 51 to 100.
 * A page past the total is cut short or empty.
 */
function pageOf(total: number, address: URL, attributes = (_id: number) => ({})) {
  const [offset = 0, limit = 0] = ["offset", "limit"].map((name) => Number(address.searchParams.get(name)));
  const ids = Array.from({ length: total }, (_, i) => i + 1).slice(offset, offset + limit);
  const data = ids.map((id) => ({ id, attributes: attributes(id) }));
  return Response.json({ data, meta: { pagination: { offset, limit, total } } });
}

/**
 * The list as it stands before a full load, hence not fullReady.
 */
const know = (...events: EventListItem[]) =>
  queryClient.setQueryData(eventListQuery.queryKey, { events, fullReady: false });
/**
 * A prefetch doesn't reject when its query fails, so the tests read success or failure from the
 * query's state.
 */
const load = () => queryClient.prefetchQuery(eventListQuery);
const list = () => queryClient.getQueryState(eventListQuery.queryKey);
const listed = () => list()?.data?.events.map(({ id }) => id);
const cached = (id: string) => queryClient.getQueryData(eventQuery(id).queryKey);
// Without this, events cached by one test would count as known in the next.
beforeEach(() => queryClient.clear());

test("a full load drops what the server no longer lists, and keeps an event made meanwhile", async () => {
  know(testEvent("gone"));
  answerWith((address) => {
    // Runs with each page that is asked for, yet the event must be listed once: 600 from the
    // server and this one make 601.
    ADD_EVENT(testEvent("new"));
    return pageOf(600, address);
  });
  await load();
  expect(listed()).toHaveLength(601);
  expect(listed()).not.toContain("gone");
  expect(list()).toMatchObject({ status: "success", data: { fullReady: true } });
});

test("a load that breaks off says so, also after a change, and drops nothing", async () => {
  know(testEvent("300"));
  // The load breaks at offset 50, so it never gets to 300. That event is known only from before,
  // and a load that didn't finish can't tell that it is gone.
  answerWith((address) =>
    address.searchParams.get("offset") === "50" ? new Response(null, { status: 500 }) : pageOf(600, address),
  );
  await load();
  // Writing data into a query normally marks it as successful. The error must survive that, or the
  // list would pass for complete.
  ADD_EVENT(testEvent("new"));
  expect(listed()).toContain("300");
  expect(list()).toMatchObject({ status: "error", data: { fullReady: false } });
});

test("pages that arrive after their user has left are not the next user's", async () => {
  answerWith((address) => {
    // Clears the cache while the page is still on its way, as when the user leaves.
    queryClient.clear();
    return pageOf(3, address);
  });
  await load();
  // Gives a late write the time to happen; without the wait the test could pass too early.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(listed()).toBeUndefined();
});

test("a partner's domain lists only that partner's events", async () => {
  appStore.dispatch(SET_SHARED_STATE({ isVlDomain: true }));
  // The store outlives the test, so the flag has to be set back.
  onTestFinished(() => void appStore.dispatch(SET_SHARED_STATE({ isVlDomain: false })));
  answerWith((address) => pageOf(3, address, (id) => (id === 2 ? { externalEventPartner: "velmora" } : {})));
  await load();
  expect(listed()).toEqual(["2"]);
});

test("a slow read does not undo the save that overtook it", async () => {
  const named = (displayName: string) => Response.json({ data: { id: 1, attributes: { displayName } } });
  let answerRead = (_answer: Response) => {};
  // Keeps the read open until the test answers it: it starts before the save and ends after it,
  // with the older name.
  const slow = new Promise<Response>((resolve) => (answerRead = resolve));
  know(testEvent("1"));
  answerWith((_, { method }) => (method === "PATCH" ? named("New") : slow));
  const read = queryClient.prefetchQuery(eventQuery("1"));
  await UPDATE_EVENT("1", {});
  answerRead(named("Old"));
  await read;
  await new Promise((resolve) => setTimeout(resolve, 20));
  // Both copies must hold the saved name, the single event's and the list's.
  expect([cached("1")?.displayName, list()?.data?.events[0]?.displayName]).toEqual(["New", "New"]);
});

test("a save without an answer is in doubt only until the event, read again, is newer", async () => {
  let version = 1;
  // The save gets a 504, so nobody knows whether it was carried out; only reading the event again
  // can tell.
  answerWith((_, { method }) =>
    method === "PATCH"
      ? new Response(null, { status: 504 })
      : Response.json({ data: { id: 1, attributes: { version } } }),
  );
  const save = () => UPDATE_EVENT("1", { attributes: { version: 1 } }).catch(() => {});
  await save();
  // Version 1 is what the save was based on, so this read proves nothing and the notice stays.
  await vi.waitFor(() => expect(cached("1")?.version).toBe(1));
  expect(shownToasts()).toHaveLength(1);
  version = 2;
  // Only setTimeout is faked, so that the notice's remaining time can be run through at once.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  await save();
  await vi.waitFor(() => expect(cached("1")?.version).toBe(2));
  // The second save adds no second notice, and the one there is doesn't vanish the moment version
  // 2 arrives, but within the next five seconds.
  expect(shownToasts()).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(5000);
  expect(shownToasts()).toEqual([]);
});

test("a save keeps the list's picture and the currency being looked at, and clears what it cleared", async () => {
  // The answer has no imageURL at all but a scheduledAt of null: what is absent is kept in the
  // list, what is null is cleared.
  const attributes = { currency: { currency: "GBP" }, additionalCurrencies: { EUR: {} }, scheduledAt: null };
  answerWith(() => Response.json({ data: { id: 1, attributes } }));
  know(testEvent("1", { imageURL: "poster.png", scheduledAt: "2099-01-01 10:00:00" }));
  await FETCH_EVENT("1");
  // EUR is one of the additional currencies. The save's answer names GBP as the event's own, which
  // must not replace the choice.
  SELECT_CURRENCY("1", "EUR");
  await UPDATE_EVENT("1", {});
  const [entry] = list()?.data?.events ?? [];
  expect([entry?.imageURL, !!entry?.scheduledAt, cached("1")?.selectedCurrency]).toEqual(["poster.png", false, "EUR"]);
});

// None of these answers shows the saved event: the first three lack its attributes, and the last
// still has version 3, the one the save was based on. The cache must therefore end up with version
// 4, which only the read returns.
test.each([
  ["is empty", undefined],
  ["holds nothing", {}],
  ["holds its new state alone", { data: { id: 1, status: "published" } }],
  ["holds the event as it was before", { data: { id: 1, attributes: { displayName: "Old", version: 3 } } }],
])("an event whose save is answered with what %s is read again", async (_, answer) => {
  const saved = { data: { id: 1, attributes: { displayName: "New", version: 4 } } };
  const toSave = () => (answer ? Response.json(answer) : new Response(null, { status: 204 }));
  answerWith((_address, { method }) => (method === "PATCH" ? toSave() : Response.json(saved)));
  know(testEvent("1"));
  await UPDATE_EVENT("1", { attributes: { displayName: "New", version: 3 } });
  expect(cached("1")).toMatchObject(saved.data.attributes);
});

test("a pin shows at once and is taken back when the server refuses", async () => {
  know(testEvent("1"));
  answerWith(() => new Response(null, { status: 500 }));
  // Not awaited, so that the next line sees the list before the server has answered. False is
  // passed and the event becomes pinned, so the argument is not the state that is wanted.
  const pinning = PIN_EVENT("1", false);
  expect(list()?.data?.events[0]?.pinned).toBe(true);
  // The refusal still reaches the caller, besides the pin being taken back.
  await expect(pinning).rejects.toMatchObject({ response: { status: 500 } });
  expect(list()?.data?.events[0]?.pinned).toBe(false);
});
