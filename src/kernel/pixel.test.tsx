import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.doUnmock("./config");
});

test.each([
  ["goes out at once with consent", "allowed", undefined, 1, 1],
  ["waits for a consent that is being confirmed", "pending", "granted", 0, 1],
  ["is dropped with a refusal, whatever is granted later", "pending", "denied", 0, 0],
  ["isn't kept for a visitor who was never asked", "unasked", "granted", 0, 0],
])("a step %s", async (_, consent, choice, atOnce, inTheEnd) => {
  vi.resetModules();
  vi.doMock("./config", () => ({ isProd: true }));
  const { trackPixelEvent } = await import("./pixel");
  const pixel = vi.fn();
  vi.stubGlobal("fbq", pixel);
  vi.stubGlobal("__ksrAdvertisingAllowed", consent === "allowed");
  vi.stubGlobal("__ksrAcquisitionConsentPending", consent === "pending");

  trackPixelEvent("CreatedBrand", { brandId: "7" });
  expect(pixel).toHaveBeenCalledTimes(atOnce);
  for (const each of choice ? [choice, "granted"] : []) {
    vi.stubGlobal("__ksrAdvertisingAllowed", each === "granted");
    window.dispatchEvent(new CustomEvent("ksr:advertising-choice", { detail: { choice: each } }));
  }
  expect(pixel).toHaveBeenCalledTimes(inTheEnd);
});
