import { drawn, signIn } from "./cold-page.mjs";
import { oneRun } from "./timing.mjs";

/** The check-in page of an event with 160,000 tickets, where somebody opens the list of them. */
export const measureDoor = (browser, url, eventId) =>
  oneRun(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/checkin`, { waitUntil: "commit" });
    const tab = page.getByRole("tab", { name: "Individual Tickets" });
    await tab.waitFor();
    const clickedAt = await page.evaluate(() => performance.now());
    await tab.click();
    await drawn(page, "Not Linked");
    return { kilobytes: await page.evaluate(kilobytesSince, clickedAt) };
  });

// Runs in the page. Its summary is read every few seconds, whatever it shows.
function kilobytesSince(start) {
  const fetched = performance.getEntriesByType("resource").filter((entry) => entry.startTime >= start);
  const own = fetched.filter(({ name }) => /\/check-in\/(?!summary)/.test(name));
  return own.reduce((sum, { decodedBodySize }) => sum + decodedBodySize, 0) / 1000;
}
