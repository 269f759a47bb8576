/*
 * Covers both halves of the freshness rules: how long an answer counts as fresh after a change or
 * a clock correction, and how long the user's own change stays under way.
 */
import { QueryClient } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { awaitOwnChange, freshFor, ownChangeUnderWay } from "./freshness";

test("what was read before a change in another tab isn't fresh", async () => {
  // A second copy of the module has its own `changedHereAt`, as another tab would, so the change
  // can reach `freshFor` only through browser storage.
  vi.resetModules();
  const otherTab = await import("./freshness");
  const readAt = (dataUpdatedAt: number) => freshFor(30_000)({ state: { dataUpdatedAt } });
  const before = Date.now() - 1;
  expect(readAt(before)).toBe(30_000);
  otherTab.noteChange();
  expect(readAt(before)).toBe(0);
  expect(readAt(Date.now())).toBe(30_000);
});

test("what was read while the computer's clock was an hour ahead is read again", async () => {
  const client = new QueryClient();
  // A stale time of 0 wouldn't do here: an hour ahead plus 0 still lies in the future and would
  // pass for fresh. `-Infinity` makes it stale at once.
  client.setQueryData(["list"], "old", { updatedAt: Date.now() + 3_600_000 });
  const list = { queryKey: ["list"], queryFn: () => "new", staleTime: freshFor(30_000) };
  expect(await client.fetchQuery(list)).toBe("new");
  expect(await client.fetchQuery({ ...list, queryFn: () => "newer" })).toBe("new");
});

test("one's own change is under way until all that it made stale is there, however long the line takes", async () => {
  vi.useFakeTimers();
  let arrive = () => {};
  awaitOwnChange(new Promise<void>((resolve) => (arrive = resolve)));
  // A later change whose lists come sooner.
  awaitOwnChange(Promise.resolve());
  await vi.advanceTimersByTimeAsync(25_000);
  expect(ownChangeUnderWay()).toBeDefined();
  arrive();
  // The promise settles only after one more `setTimeout`, so the fake clock has to move once after
  // `arrive`.
  await vi.advanceTimersByTimeAsync(1);
  expect(ownChangeUnderWay()).toBeUndefined();
  vi.useRealTimers();
});
