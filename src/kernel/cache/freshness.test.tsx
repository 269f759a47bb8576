import { expect, test, vi } from "vitest";
import { freshFor } from "./freshness";

test("what was read before a change in another tab isn't fresh", async () => {
  vi.resetModules();
  const otherTab = await import("./freshness");
  const readAt = (dataUpdatedAt: number) => freshFor(30_000)({ state: { dataUpdatedAt } });
  const before = Date.now() - 1;
  expect(readAt(before)).toBe(30_000);
  otherTab.noteChange();
  expect(readAt(before)).toBe(0);
  expect(readAt(Date.now())).toBe(30_000);
});
