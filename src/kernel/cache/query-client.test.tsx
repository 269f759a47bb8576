/*
 * Follows one observed query through a failed refetch to its recovery, using the shared
 * `queryClient` and its default retry and interval rules on a fake clock.
 */
import { QueryObserver } from "@tanstack/react-query";
import { expect, test, vi } from "vitest";
import { queryClient } from "./query-client";

test("a list that a waking computer couldn't read again yet is read once the line is back", async () => {
  vi.useFakeTimers();
  let isLineBack = true;
  let sold = 12;
  const queryFn = () => (isLineBack ? Promise.resolve(sold) : Promise.reject(new TypeError("Failed to fetch")));
  const list = new QueryObserver(queryClient, { queryKey: ["sold"], queryFn });
  const stop = list.subscribe(() => {});
  await vi.advanceTimersByTimeAsync(1);
  [isLineBack, sold] = [false, 30];
  void list.refetch();
  // Long enough for the retry to fail as well; the error then stands beside the old 12.
  await vi.advanceTimersByTimeAsync(5000);
  expect(list.getCurrentResult()).toMatchObject({ status: "error", data: 12 });
  isLineBack = true;
  // Nobody refetches here: the 15-second interval from `looksAgainAfter`, which applies only to
  // data with a passing failure, brings in the 30.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(list.getCurrentResult()).toMatchObject({ status: "success", data: 30 });
  stop();
  vi.useRealTimers();
});
