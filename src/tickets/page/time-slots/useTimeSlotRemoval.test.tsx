import { act, renderHook } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { loadTexts, withTexts } from "@/test/texts";
import { useTimeSlotRemoval } from "./useTimeSlotRemoval";

const wrapper = withTexts(await loadTexts(["events"]));
const toasts = () => shownToasts().map(({ message }) => message);
/**
 * The async variant also lets promise callbacks run between timers, and `act` applies the state
 * updates they cause.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(apiClient, "delete").mockResolvedValue({ status: 202, headers: new Headers(), data: {} });
  // Toasts live outside the hook, so those left by one test would show up in the next.
  for (const { id } of shownToasts()) closeToast(id);
});

/** A table of three slots, of which the first two go with the given reload. */
function table(goneAtReload = Infinity) {
  const reload = vi.fn();
  // With `goneAtReload` at 2, the first reload still shows all three ids and the second leaves
  // only "3". The default of infinity means nothing ever goes.
  const shown = () => (reload.mock.calls.length >= goneAtReload ? ["3"] : ["1", "2", "3"]);
  return { reload, ...renderHook(() => useTimeSlotRemoval("101", reload, shown), { wrapper }) };
}

// At 1200 ms one reload (400) and one check (1000) have passed, with both slots still there. The
// reload at 1500 removes them, the check at 2100 notices, and the three later reloads are
// cancelled, hence exactly 2.
test("reloading stops once the slots have gone", async () => {
  const { result, reload } = table(2);
  await act(() => result.current.deleteSlots(["1", "2"]));
  await pass(1200);
  expect(result.current).toMatchObject({ pendingSlotIds: ["1", "2"], pendingScope: "slots", isDeleting: true });
  await pass(60_000);
  expect([toasts(), reload.mock.calls.length, result.current.isDeleting]).toEqual([["2 time slots removed"], 2, false]);
});

// Slot "3" never goes, and a date counts as removed only when nothing is shown, so the check at
// 10,600 ms gives up.
test("a date of which a slot is still shown at the last check is reported as under way", async () => {
  const { result } = table(1);
  await act(() => result.current.deleteDate("2031-05-14"));
  await pass(60_000);
  expect(toasts()).toEqual([expect.stringContaining("still being removed")]);
  expect(result.current.isDeleting).toBe(false);
});

// Only the first of the two requests is refused. The single reload counted is the late one after a
// failure.
test.each([
  [422, "2 of these slots have sales", "Time slots that already have sales can't be removed."],
  [403, "Your role can't change this event", "Your role can't change this event"],
  [500, "", "We couldn't remove the time slots. Please try again."],
])("one refusal (%s) ends a group's removal without waiting", async (status, message, shown) => {
  vi.mocked(apiClient.delete).mockRejectedValueOnce({ response: { status, data: { message } } });
  const { result, reload } = table();
  await act(() => result.current.deleteGroup(["7", "8"], "Tours"));
  await pass(60_000);
  expect([toasts(), reload.mock.calls.length, result.current.isDeleting]).toEqual([[shown], 1, false]);
});

test("nothing runs once the table has gone", async () => {
  const { result, reload, unmount } = table(1);
  await act(() => result.current.deleteSlots(["1"]));
  unmount();
  await pass(60_000);
  expect([toasts(), reload.mock.calls.length]).toEqual([[], 0]);
});
