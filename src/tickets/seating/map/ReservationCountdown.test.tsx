/*
 * Checks on a faked clock that the countdown follows the time rather than its ticks, starts again
 * on a renewal and reports its end once.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ReservationCountdown } from "./ReservationCountdown";

beforeEach(() => void vi.useFakeTimers());
// Unmounts while the clock is still faked, so the interval is cleared by the same timers that set
// it.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * 15 minutes are 900 seconds, so a start 355 seconds ago leaves 545, shown as 09:05.
 */
const countdown = (secondsAgo: number, timeOnFinish = () => {}) => (
  <ReservationCountdown
    ttl={15}
    ttlStart={String(Date.now() - secondsAgo * 1000)}
    text="{{time}} left"
    timeOnFinish={timeOnFinish}
  />
);
const tick = (seconds = 1) => act(() => void vi.advanceTimersByTime(seconds * 1000));

test("it follows the clock, however few ticks it gets, and turns red in the last minute", () => {
  render(countdown(355));
  expect([screen.getByRole("timer").textContent, screen.getByRole("timer").style.color]).toEqual(["09:05 left", ""]);
  // Moves the clock without firing a timer; with the next tick 500 seconds are gone and 45 are
  // left.
  vi.setSystemTime(Date.now() + 499_000);
  tick();
  expect([screen.getByRole("timer").textContent, screen.getByRole("timer").style.color]).toEqual([
    "00:45 left",
    "#d9534f",
  ]);
});

test("a renewal starts it again, and only its real end is told, once", () => {
  const finish = vi.fn<() => void>();
  const { rerender } = render(countdown(898, finish));
  // The first start left 2 seconds, this one leaves 10: five seconds pass the old end but not the
  // new one.
  rerender(countdown(890, finish));
  tick(5);
  expect(finish).not.toHaveBeenCalled();
  tick(20);
  expect(finish).toHaveBeenCalledOnce();
  expect(screen.queryByRole("timer")).toBeNull();
});
