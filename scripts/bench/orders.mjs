/*
 * Times an event's orders page as its list fills, in a signed-in browser. The smaller event gives
 * two load times and then, through `narrow`, the time for a tab and for a search, with every
 * figure a median over the runs. The larger one runs once and yields a sum of long tasks and a
 * count of requests. The functions handed to `evaluate` and `addInitScript` run inside the page,
 * so they can use only its globals, such as the stopwatch that `medianOfRuns` installs.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns, oneRun } from "./timing.mjs";

/** The orders page of an event with 10,000 orders, opened with an empty cache. */
export const measureOrders = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/orders`, { waitUntil: "commit" });
    const first = await drawn(page, " x Balcony");
    await page.locator("main output", { hasText: /^10,000 orders$/ }).waitFor();
    const all = await drawn(page, "10,000 orders");
    return { first, all, ...(await page.evaluate(narrow)) };
  });

/** The same of an event with 80,000 orders, and what the open page asks for when one more is placed. */
export const measureManyOrders = (browser, url, eventId, sellOneMore) =>
  oneRun(browser, async (page) => {
    await page.addInitScript(addUpFreezes);
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/orders`, { waitUntil: "commit" });
    const isThere = (count) => page.locator("main output", { hasText: count }).waitFor({ timeout: 180_000 });
    await isThere(/^80,000 orders$/);
    // Read before the sale, so only the freezes up to the full count are in the figure.
    const freezes = await page.evaluate(() => window.freezes);

    let requests = 0;
    // `Number` turns the test into 1 or 0, so three matching requests and five others add 3.
    // Listening starts once the list is complete, which keeps the loading requests out.
    page.on("request", (request) => (requests += Number(request.url().includes("/relationships/orders"))));
    sellOneMore();
    await page.waitForTimeout(60_000);
    await isThere(/^80,001 orders$/);
    return { freezes, requests };
  });

// Runs in the page.
function addUpFreezes() {
  // Set before the page's own scripts run. Browsers report a task as long from 50 ms, so tasks of
  // 80 and 120 ms add 200 and one of 30 ms adds nothing.
  window.freezes = 0;
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) window.freezes += duration;
  }).observe({ type: "longtask" });
}

async function narrow() {
  const main = document.querySelector("main");
  const count = () => main.querySelector("output").textContent;
  const tab = main.querySelectorAll("[role=tab]")[1];
  const field = main.querySelector("input");
  const before = count();
  // `insertText` goes to whatever has the focus, so the field must be focused first.
  const type = () => {
    field.focus();
    document.execCommand("insertText", false, "garc");
  };
  return {
    tab: await window.timeUntilDrawn(
      () => tab.click(),
      () => tab.ariaSelected === "true",
    ),
    search: await window.timeUntilDrawn(type, () => count() !== before),
  };
}
