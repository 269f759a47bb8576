/*
 * Checks which queries `refresh` reads again and when its promise settles, by counting calls of
 * the query functions. Subscribed observers stand for what is on screen. The query client is
 * shared, so each test keeps to an event id of its own.
 */
import { QueryObserver } from "@tanstack/react-query";
import { expect, test } from "vitest";
import { queryClient } from "./query-client";
import { refresh } from "./refresh";

test("what changes while a list is read for the first time is on it too", async () => {
  const answers: ((rows: string[]) => void)[] = [];
  const queryFn = () => new Promise<string[]>((resolve) => void answers.push(resolve));
  const list = new QueryObserver(queryClient, { queryKey: ["event", "101", "advances"], queryFn });
  const stop = list.subscribe(() => {});
  const refreshed = refresh({ path: "event/101/advances" });
  // The empty answer belongs to the first read, begun before `refresh`, so a second read must
  // follow it.
  answers[0]!([]);
  await expect.poll(() => answers.length).toBe(2);
  answers[1]!(["Paper Comets"]);
  await refreshed;
  expect(list.getCurrentResult().data).toEqual(["Paper Comets"]);
  stop();
});

test("what is being read, or has been since somebody came back, isn't read again", async () => {
  const reads: string[] = [];
  const follow = (name: string, answer: () => Promise<unknown>) =>
    new QueryObserver(queryClient, {
      queryKey: ["event", "102", name],
      queryFn: () => (reads.push(name), answer()),
    }).subscribe(() => {});
  const stops = [follow("older", async () => 1)];
  await expect.poll(() => queryClient.isFetching()).toBe(0);
  // `since` is compared with `>=` in whole milliseconds, so the pause keeps "older" strictly
  // before it.
  await new Promise((resolve) => setTimeout(resolve, 5));
  const since = Date.now();
  stops.push(follow("read", async () => 1));
  await expect.poll(() => queryClient.isFetching()).toBe(0);
  stops.push(follow("underWay", () => new Promise(() => {})));
  reads.length = 0;
  await refresh({ eventId: "102", since });
  expect(reads).toEqual(["older"]);
  // Not awaited, because the read under way never answers.
  void refresh({ eventId: "102" });
  expect(reads).toEqual(["older", "older", "read"]);
  stops.forEach((stop) => stop());
});
