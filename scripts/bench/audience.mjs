/*
 * Times an event's map and then its likes page, in one signed-in page per run.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** An arena's buyers on the map, then what they like. */
export const measureAudience = (browser, url, event) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${event.id}/geographics`, { waitUntil: "commit" });
    const map = await page.evaluate(() => window.drawnWhen(() => document.querySelector("[aria-label^='Zoom in on']")));
    await page.goto(`${url}/event/${event.id}/demographics/likes`, { waitUntil: "commit" });
    const firstLikes = await drawn(page, "All categories");
    // Waits for the progress text to go. It has to follow the wait for the first likes, since a
    // page that has not begun to show progress lacks that text too.
    const allLikes = await page.evaluate(() =>
      window.drawnWhen(() => !document.querySelector("main").textContent.includes("Records downloaded")),
    );
    return { map, firstLikes, allLikes };
  });
