/*
 * Opens the events screen with a stubbed figures request for event 101, and checks that partial
 * figures still show and that they are asked for again after five minutes.
 */
import { act, screen } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { openScreen } from "@/test/screen";

test("the events are shown also where the platform leaves out some of their figures", async () => {
  function before() {
    const ask = globalThis.fetch;
    // Revenue is null and the carts are left out, yet the sold total must still appear.
    const stats = { data: { 101: { ticketsSold: { total: 7321 }, revenue: null } } };
    vi.stubGlobal("fetch", async (address: string, init?: RequestInit) =>
      /event-stats.*\b101\b/.test(address) ? Response.json(stats) : ask(address, init),
    );
  }
  await openScreen("/events", { before });
  await screen.findByText("7,321");
});

test("a screen that stays on shows the sales of the last five minutes", async () => {
  const stats = vi.fn(() => ({ data: { 101: { ticketsSold: { total: 7321 } } } }));
  // Time also runs on by itself, so the waiting finders still work.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  function before() {
    const ask = globalThis.fetch;
    vi.stubGlobal("fetch", async (address: string, init?: RequestInit) =>
      /event-stats.*\b101\b/.test(address) ? Response.json(stats()) : ask(address, init),
    );
  }
  await openScreen("/events", { before });
  await screen.findByText("7,321");
  // The first load is cleared from the count, so the final check sees only the refetch.
  stats.mockClear().mockReturnValue({ data: { 101: { ticketsSold: { total: 7322 } } } });
  await act(() => vi.advanceTimersByTimeAsync(5 * 60_000 + 1000));
  await screen.findByText("7,322");
  expect(stats).toHaveBeenCalledOnce();
});
