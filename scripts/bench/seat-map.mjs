import { signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The seeded concert hall, from its address to its seats. */
export const measureSeatMap = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/121/seating`, { waitUntil: "commit" });
    const map = await page.evaluate(() =>
      window.drawnWhen(() => document.querySelector(".seatMapContainer[aria-busy=false]")),
    );
    return { map };
  });
