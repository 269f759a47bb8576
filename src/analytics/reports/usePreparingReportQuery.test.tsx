/*
 * Follows a report through its states by swapping what the mocked `ask` answers and advancing a
 * fake clock. Counting the requests in a span of seconds shows the pace of polling, and
 * `result.current` shows which figures stand in meanwhile.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { parsePreparingAnswer, usePreparingReportQuery } from "./usePreparingReportQuery";

const preparing = (retry_after?: unknown) => parsePreparingAnswer({ status: "preparing", retry_after })!;

function follow() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // A new client for each test keeps cached reports apart, and without retries a refusal shows
  // after one request.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  const ask = vi.fn<() => Promise<string | ReturnType<typeof preparing>>>(async () => "ready");
  const hook = renderHook(
    ({ tenant, key }) => usePreparingReportQuery<string>({ queryKey: [tenant, key], queryFn: ask, tenant }),
    {
      initialProps: { tenant: "a", key: 1 },
      wrapper: ({ children }) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
    },
  );
  async function asksIn(seconds: number) {
    // Clears the counted calls but keeps the answer that was set.
    ask.mockClear();
    await act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
    return ask.mock.calls.length;
  }
  return { ...hook, ask, asksIn };
}

test("the suggested wait is kept between 5 and 60 seconds", () => {
  // Missing or unreadable waits become 10, the text "20" is read as a number, and 0 and 120 are
  // moved to the limits.
  const waits = [undefined, "soon", "20", 0, 120].map((wait) => preparing(wait).retryAfterSeconds);
  expect(waits).toEqual([10, 10, 20, 5, 60]);
});

test("earlier figures stay while a report prepares, at a pace that slows after five minutes, until a refusal", async () => {
  const { result, ask, asksIn } = follow();
  await asksIn(1);
  ask.mockResolvedValue(preparing());
  void result.current.refetch();
  // The refetch itself went out before the count was cleared, so these are the requests at 10, 20
  // and 30 seconds.
  expect(await asksIn(35)).toBe(3);
  expect(result.current).toMatchObject({ data: "ready", preparing: true, preparingTooLong: false });

  // This reaches 305 seconds. The answer at 300 is the first to count as too long, and the next
  // two follow at 360 and 420.
  await asksIn(270);
  expect(result.current.preparingTooLong).toBe(true);
  expect(await asksIn(120)).toBe(2);

  ask.mockRejectedValue({ status: 403 });
  // The refusal at 480 seconds ends the polling, so the rest of the span brings no request.
  expect(await asksIn(300)).toBe(1);
  expect(result.current).toMatchObject({ data: undefined, preparing: false, problem: { kind: "role" } });
});

test("the last figures stand in for another report of the same tenant, never for another tenant's", async () => {
  const { result, rerender, ask, asksIn } = follow();
  await asksIn(1);
  ask.mockResolvedValue(preparing());
  for (const [tenant, data] of [
    ["a", "ready"],
    ["b", undefined],
  ] as const) {
    // The new key has nothing cached, so "ready" can only come from the hook's own state, which is
    // tied to tenant "a".
    rerender({ tenant, key: 2 });
    await asksIn(1);
    expect(result.current).toMatchObject({ data, preparing: true });
  }
});
