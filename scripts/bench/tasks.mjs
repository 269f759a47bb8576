/*
 * Counts page elements instead of time, in a single run, for two views of the same tasks.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { oneRun } from "./timing.mjs";

/** How much is drawn of the tasks that `addManyTasks` made. */
export const measureTasks = (browser, url, eventId) =>
  oneRun(browser, async (page) => {
    await signIn(page, url);
    // Both calls navigate the same page, so the second must wait until the first has its count.
    const elementsOf = async (section) => {
      await page.goto(`${url}/event/${eventId}/management/${section}`, { waitUntil: "commit" });
      await drawn(page, "Task 1");
      return page.evaluate(() => document.querySelectorAll("*").length);
    };
    return { timeline: await elementsOf("timeline"), board: await elementsOf("tasks?view=board") };
  });
