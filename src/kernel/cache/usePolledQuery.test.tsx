/*
 * Drives `usePolledQuery` through a small component on a fake clock, counting looks per stretch of
 * time.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { usePolledQuery } from "./usePolledQuery";

test("polling stops at its limit, goes on when asked to, and ends with the work", async () => {
  const look = vi.fn(async () => "drawing");
  function Draw() {
    const draw = usePolledQuery({ queryKey: ["draw"], queryFn: look }, { isBusy: (state) => state === "drawing" });
    return <button onClick={draw.keepWaiting}>{draw.hasTimedOut ? "slow" : draw.data}</button>;
  }
  // The clock also moves by itself, so that `findByText` can go on polling.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  async function looksIn(seconds: number) {
    look.mockClear();
    await act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
    return look.mock.calls.length;
  }
  await showPiece(<Draw />);
  await screen.findByText("drawing");
  // One look every 2 seconds makes about 60 before the limit of 120 seconds.
  expect(await looksIn(121)).toBeGreaterThan(50);
  expect(await looksIn(60)).toBe(0);

  fireEvent.click(screen.getByText("slow"));
  // The click looks at once, but `mockClear` drops that one; those at 2 and 4 seconds remain.
  expect(await looksIn(5)).toBe(2);
  look.mockResolvedValue("done");
  expect(await looksIn(200)).toBe(1);
  await screen.findByText("done");
});
