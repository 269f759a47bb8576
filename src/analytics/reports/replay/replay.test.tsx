/*
 * Tests the on-sale replay at three levels: totals worked out from a parsed payload, the playback
 * hook run on faked animation frames, and the whole screen opened by its path. The screen tests
 * press buttons and choose ticket types, then read the counters by their labels.
 */
import { act, renderHook, screen, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, openScreen, press } from "@/test/screen";
import { OnSaleReplayPayload, replayTotalsAt } from "./on-sale-replay";
import { useReplayPlayback } from "./useReplayPlayback";

/**
 * The figure is the element just before its label, so swapping or wrapping the two in the markup
 * breaks the screen tests.
 */
const counter = (label: string) => screen.getByText(label).previousElementSibling!.textContent;

test("a type without figures counts with its baseline, and one is sold out from its bucket on", () => {
  const ticket_types = { 1: { baseline_sold: 40 }, 2: { cumulative_sold: [1, 3], sold_out_bucket: 1 } };
  const payload = parse(OnSaleReplayPayload, { ticket_types });
  // Bucket 0 gives 40 + 1 = 41. Bucket 1 gives 40 + 3 = 43 and reaches `sold_out_bucket`.
  expect([0, 1].map((index) => replayTotalsAt(payload, index))).toMatchObject([
    { cumulativeSold: 41, soldOutTypeCount: 0 },
    { cumulativeSold: 43, soldOutTypeCount: 1 },
  ]);
  expect(() => parse(OnSaleReplayPayload, {})).toThrow("missing its data");
});

test("a second of playing covers a minute of the sale; at the end it stops, and starts again from the beginning", () => {
  vi.useFakeTimers({ toFake: ["requestAnimationFrame", "cancelAnimationFrame", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const { result } = renderHook(() => useReplayPlayback(5, 60));
  // 7.6 rounds to 8, which is held to 4, the last of five buckets.
  act(() => result.current.seek(7.6));
  expect(result.current.cursor).toBe(4);
  act(() => result.current.play());
  // Playing from the end began again at 0, and 2.5 seconds at 60 seconds of sale each pass 2.5
  // buckets of a minute, so two are complete.
  act(() => void vi.advanceTimersByTime(2500));
  expect(result.current).toMatchObject({ cursor: 2, isPlaying: true });
  act(() => void vi.advanceTimersByTime(9000));
  expect(result.current).toMatchObject({ cursor: 4, isPlaying: false });
});

test("the replay narrows to the chosen ticket types and keeps its place", async () => {
  await openScreen("/event/105/insights/on-sale-replay");
  await press("Teen Weekend sold out");
  expect(counter("Tickets sold so far")).not.toBe("118");
  await choose("Ticket types", "Teen Weekend");
  // The earlier figures stand in until the narrowed ones arrive, hence the wait.
  await waitFor(() => expect(counter("Tickets sold so far")).toBe("118"));
});

test("the replay leads to its sell-out, and the live view follows the newest minute", async () => {
  const { sent } = await openScreen("/event/105/insights/on-sale-replay");
  await screen.findByRole("img", { name: "Teen Weekend sold out" });
  expect(counter("Ticket types sold out")).toBe("0");
  await press("Teen Weekend sold out");
  expect(counter("Ticket types sold out")).toBe("1");

  // Faked only once the screen has loaded. `shouldAdvanceTime` lets the fake clock also run along
  // with real time.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  await press("Live");
  await screen.findByText(/^2,4\d\d$/);
  expect(screen.queryByRole("slider")).toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  // Pressing "Live" made the first request, and the minute that passed moved the window and made
  // the second. Both ends are whole minutes in seconds, so they end in 0.
  await waitFor(() => expect(sent(/GET .*onsale-replay\?from=\d+0&to=\d+0&bucket=60/)).toHaveLength(2));
});
