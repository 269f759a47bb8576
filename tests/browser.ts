// Chromium for the tests and for `npm run shot`.
import { chromium, type Browser } from "playwright-core";
import { findChromium, findHeadlessShell } from "../scripts/install.mjs";
import { clockAhead, moveClock } from "../scripts/test-day.ts";

export { MISSING_TEXT } from "../src/i18n/missing-texts.ts";

const QUIET = [
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-gpu",
  "--disable-sync",
  "--disable-quic",
  "--no-first-run",
  // A test's pages are gone before optimised code pays for its compilation, which takes a sixth of the work.
  "--js-flags=--no-maglev --no-turbofan",
];

/** A browser whose pages have this process's time. */
export async function launchBrowser({ wholeBrowser = false } = {}): Promise<Browser> {
  const executablePath = wholeBrowser ? findChromium() : findHeadlessShell();
  const browser = await chromium.launch({ executablePath, args: QUIET });
  const newContext = browser.newContext.bind(browser);
  browser.newContext = async (options) => {
    const context = await newContext(options);
    await context.addInitScript(moveClock, clockAhead());
    return context;
  };
  return browser;
}

/** Runs in the page. The browser's own marks count for signed-out pages too, which the API's list would not. */
export function countWalkthroughsAsSeen(): void {
  const { getItem } = Storage.prototype;
  Storage.prototype.getItem = function (key) {
    return String(key).startsWith("__walkthrough_seen__:") ? "1" : getItem.call(this, key);
  };
}
