import { screen } from "@testing-library/react";
import { test, vi } from "vitest";
import { openScreen } from "@/test/screen";

test("the events are shown also where the platform leaves out some of their figures", async () => {
  function before() {
    const ask = globalThis.fetch;
    const stats = { data: { 101: { ticketsSold: { total: 7321 }, revenue: null } } };
    vi.stubGlobal("fetch", async (address: string, init?: RequestInit) =>
      address.includes("/event-stats") ? Response.json(stats) : ask(address, init),
    );
  }
  await openScreen("/events", { before });
  await screen.findByText("7,321");
});
