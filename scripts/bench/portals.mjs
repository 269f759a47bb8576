import { drawn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

const LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 200_000 };

/** A desk that a link opens on a slow phone: until its first scan shows whose pass it is. */
export const measureDesk = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await page.setViewportSize({ width: 380, height: 800 });
    const devTools = await page.context().newCDPSession(page);
    await devTools.send("Network.enable");
    await devTools.send("Network.emulateNetworkConditions", LINE);
    await devTools.send("Emulation.setCPUThrottlingRate", { rate: 4 });
    await page.goto(`${url}/desk/demo`, { waitUntil: "commit" });
    const kilobytes = await page.evaluate(weighUntil, await drawn(page, "Scan a code"));
    const field = page.getByRole("textbox");
    await field.fill("PASS-101-31");
    await field.press("Enter");
    return { firstScan: await drawn(page, "Ada Birch"), kilobytes };
  });

// Runs in the page. Its dialogs and the camera's code come after it is drawn.
const weighUntil = (drawnAt) =>
  [...performance.getEntriesByType("navigation"), ...performance.getEntriesByType("resource")]
    .filter(({ startTime }) => startTime < drawnAt)
    .reduce((sum, { transferSize }) => sum + transferSize / 1000, 0);
