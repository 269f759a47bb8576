import { medianOfRuns } from "./timing.mjs";

// The local API's demo organiser.
const ORGANISER = { email: "mara@lanternhall.example", password: "lantern-hall" };

const LINE = { offline: false, latency: 40, downloadThroughput: 2_500_000, uploadThroughput: 2_500_000 };

/** Signs the demo organiser in, who has seen the walkthroughs. */
export async function signIn(page, url) {
  const answer = await page.request.post(`${url}/api/auth`, { data: ORGANISER });
  if (!answer.ok()) throw new Error("The demo organiser could not sign in.");
  await page.addInitScript(() => {
    const { getItem } = Storage.prototype;
    Storage.prototype.getItem = function (key) {
      return key.startsWith("__walkthrough_seen__") ? "1" : getItem.call(this, key);
    };
  });
}

/** The same, on a line of 40 ms and 20 Mbit. */
export async function signInOnSlowLine(page, url) {
  await signIn(page, url);
  const devTools = await page.context().newCDPSession(page);
  await devTools.send("Network.enable");
  await devTools.send("Network.emulateNetworkConditions", LINE);
}

export const drawn = (page, text) =>
  page.evaluate((shown) => window.drawnWhen(() => document.querySelector("main")?.textContent.includes(shown)), text);

/** A page that shows `text`, opened with an empty cache and then reloaded. */
export const measureColdPage = (browser, url, { path, text, language }, width = 1440) =>
  medianOfRuns(
    browser,
    async (page) => {
      await page.setViewportSize({ width, height: 900 });
      await signInOnSlowLine(page, url);
      await page.goto(url + path, { waitUntil: "commit" });
      const cold = await drawn(page, text);
      await page.evaluate(untilQuiet);
      const load = await page.evaluate(describeLoad, cold);
      await page.reload({ waitUntil: "commit" });
      return { cold, ...load, reload: await drawn(page, text) };
    },
    language,
  );

// Runs in the page. An open stream of changes would never count as idle.
async function untilQuiet() {
  const count = () => performance.getEntriesByType("resource").length;
  let known;
  do {
    known = count();
    await new Promise((resolve) => setTimeout(resolve, 700));
  } while (count() > known);
}

// Runs in the page. Requests and weight are all that the page fetches; round trips are those that it waits for.
function describeLoad(drawnAt) {
  const requests = [...performance.getEntriesByType("navigation"), ...performance.getEntriesByType("resource")];
  const roundTrips = [];
  for (const { startTime, responseEnd } of requests.filter((request) => request.responseEnd <= drawnAt))
    if (startTime >= (roundTrips.at(-1) ?? 0)) roundTrips.push(responseEnd);
    else roundTrips.push(Math.max(roundTrips.pop(), responseEnd));
  const shifts = new PerformanceObserver(() => {});
  shifts.observe({ type: "layout-shift", buffered: true });
  return {
    roundTrips: roundTrips.length,
    requests: requests.length,
    kilobytes: requests.reduce((sum, { transferSize }) => sum + transferSize, 0) / 1000,
    layoutShift: shifts.takeRecords().reduce((sum, { value }) => sum + value, 0),
  };
}
