/*
 * Checks when steps and brand conversions reach the two advertising pixels, depending on the
 * visitor's consent. `openPage` builds a fresh page from stubbed globals and freshly imported
 * modules, and `choose` then plays the visitor's answer through the real loaders. Both pixels are
 * mock functions, so `heard` can count the calls that carry a given name.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.doUnmock("./config");
});

async function openPage(consent: string) {
  // Waiting steps and conversions live in module variables, so without this reset one test's
  // entries would leak into the next.
  vi.resetModules();
  const appConfig = { META_PIXEL_ID: "1", OPENAI_ADS_PIXEL_ID: "2", OPENAI_ADS_SCRIPT: "/ads.js" };
  vi.doMock("./config", () => ({ isProd: true, appConfig }));
  const [fbq, oaiq] = [vi.fn(), vi.fn()];
  const globals = {
    fbq,
    oaiq,
    __ksrAdvertisingAllowed: consent === "allowed",
    __ksrAcquisitionConsentPending: consent === "pending",
    __ksrMetaPixelSdkRequested: true,
    __ksrOpenAIAdsSdkRequested: true,
    __ksrB2BMetaPixels: undefined,
    __ksrAcquisitionMetaPixelReady: false,
    __ksrOpenAIAdsPixelInitialized: false,
  };
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value);
  const loaders = await import("./acquisition/pixel-loaders");

  function choose(choice: string): void {
    vi.stubGlobal("__ksrAdvertisingAllowed", choice === "granted");
    const event = new CustomEvent("ksr:advertising-choice", { detail: { choice } });
    loaders.loadAcquisitionMetaPixel(event);
    loaders.loadOpenAIAdsPixel(event);
  }
  if (consent === "allowed") choose("granted");
  const heard = (...names: string[]) =>
    names.map((name) => [...fbq.mock.calls, ...oaiq.mock.calls].filter((call) => call.includes(name)).length);
  // Imported from the same module registry as the loaders, so a later `choose` can release what
  // the test has queued here.
  return { ...(await import("./pixel")), oaiq, choose, heard };
}

test("a pixel reports steps, not the addresses that the user goes on to", async () => {
  await openPage("allowed");
  expect(Reflect.get(window.fbq ?? {}, "disablePushState")).toBe(true);
});

const CONVERSIONS = ["CustomerCreatedBrandSuccessfully", "registration_completed"];

test.each([
  ["goes out at once with consent", "allowed", undefined, 1, 1],
  ["waits for a consent that is being confirmed", "pending", "granted", 0, 1],
  ["is dropped with a refusal, whatever is granted later", "pending", "denied", 0, 0],
  ["isn't kept for a visitor who was never asked", "unasked", "granted", 0, 0],
])("a step or a conversion %s", async (_, consent, choice, atOnce, inTheEnd) => {
  const page = await openPage(consent);
  page.trackPixelEvent("CreatedBrand", { brandId: "7" });
  expect(page.trackBrandCreatedConversion("7")).toBe(!!atOnce);
  expect(page.heard("CreatedBrand", ...CONVERSIONS)).toEqual([atOnce, atOnce, atOnce]);
  if (choice) page.choose(choice);
  // A grant after the refusal must find nothing left to send.
  if (choice === "denied") page.choose("granted");
  expect(page.heard("CreatedBrand", ...CONVERSIONS)).toEqual([inTheEnd, inTheEnd, inTheEnd]);
});

test("only the pixel that threw is told again, and neither is initialised twice", async () => {
  const page = await openPage("allowed");
  page.oaiq.mockImplementationOnce(() => {
    throw new Error("blocked");
  });
  page.trackBrandCreatedConversion("7");
  page.choose("granted");
  page.choose("granted");
  // The mock also records the call that threw, so `registration_completed` counts 2: the failure
  // and one retry. Meta's conversion stays at 1, and the two inits are one per pixel.
  expect(page.heard(...CONVERSIONS, "init")).toEqual([1, 2, 2]);
});
