/*
 * Plays successive visits to the page against one in-memory store, checking what
 * `keepQuerySnapshot` saves, what it restores and that stopping it ends both. The last table tests
 * the `placeholderData` helpers on their own, without a client.
 */
import { QueryClient } from "@tanstack/react-query";
import { beforeEach, expect, test, vi } from "vitest";
import { keepOffline, keepSameEventData, keepWithinBrand, OFFLINE_MAX_AGE_MS } from "./query-options";
import { keepQuerySnapshot, type OfflineQuerySnapshot } from "./query-snapshot";

let written: OfflineQuerySnapshot[];
const store = {
  read: async () => written.at(-1),
  write: async (snapshot: OfflineQuerySnapshot) => written.push(snapshot) > 0,
};

/**
 * Each visit gets a new `QueryClient`, so data can pass from one to the next only through
 * `written`. The defaults make two plain visits the same user and build.
 */
function visit(who: { owner?: string; version?: string } = {}) {
  const client = new QueryClient();
  const stop = keepQuerySnapshot(client, store, { owner: "1", version: "a", ...who });
  const load = (name: string, data: string, options: object = keepOffline) =>
    client.fetchQuery({ queryKey: [name], queryFn: () => data, ...options });
  return { client, stop, load };
}

beforeEach(() => {
  vi.useFakeTimers();
  written = [];
});

test("a burst of answers is saved once, only the marked ones, and not again while nothing changes", async () => {
  const { load } = visit();
  await load("guests", "Ann");
  await vi.advanceTimersByTimeAsync(500);
  await load("crew", "Bo");
  // The empty options replace `keepOffline`, so this query lacks the `persist` mark and must not
  // appear in the snapshot.
  await load("payouts", "£5", {});
  await vi.advanceTimersByTimeAsync(1500);
  expect(written.map(({ state }) => state.queries.map(({ queryKey }) => queryKey[0]))).toEqual([["guests", "crew"]]);
  // The default stale time is 0, so this really runs the query again; the same answer must not
  // cause a second write.
  await load("guests", "Ann");
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toHaveLength(1);
});

test.each([
  ["the same user and build", {}, 0, "Ann"],
  ["another user", { owner: "2" }, 0, undefined],
  ["another build", { version: "b" }, 0, undefined],
  ["more than a week later", {}, OFFLINE_MAX_AGE_MS + 1, undefined],
])("what comes back for %s", async (_case, who, later, data) => {
  await visit().load("guests", "Ann");
  // The first 2000 ms let the save happen; the rest is the time the user stays away.
  await vi.advanceTimersByTimeAsync(2000 + later);
  const { client } = visit(who);
  await vi.advanceTimersByTimeAsync(0);
  expect(client.getQueryData(["guests"])).toBe(data);
});

test("when the user goes, nothing more is saved or restored", async () => {
  const first = visit();
  await first.load("guests", "Ann");
  await vi.advanceTimersByTimeAsync(2000);
  // "Bo" is loaded but `stop` comes before its save is due, so the count stays at one.
  await first.load("guests", "Bo");
  first.stop();
  const second = visit();
  // Stopped before the store's promise has resolved, so the "Ann" it delivers must not reach this
  // client.
  second.stop();
  await vi.advanceTimersByTimeAsync(5000);
  expect(written).toHaveLength(1);
  expect(second.client.getQueryData(["guests"])).toBeUndefined();
});

// The brand id stands at position 1 of a key and the event id at position 2, so "5" in `["orders",
// "5", "6"]` doesn't match. In the third case the missing brand equals the missing key part, and
// only the `!!brandId` check refuses it.
test.each([
  [keepWithinBrand("10"), ["social", "10"], "rows"],
  [keepWithinBrand("11"), ["social", "10"], undefined],
  [keepWithinBrand(undefined), ["social"], undefined],
  [keepWithinBrand("10", (key) => key[2] === "posts"), ["social", "10", "fans"], undefined],
  [keepSameEventData("5"), ["orders", "list", "5"], "rows"],
  [keepSameEventData("5"), ["orders", "5", "6"], undefined],
])("earlier data stays only within its brand or event (%#)", (keep, queryKey, kept) =>
  expect(keep("rows", { queryKey })).toBe(kept),
);
