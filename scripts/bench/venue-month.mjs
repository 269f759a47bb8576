/*
 * Times the month from opening its page, then the step from one crowded day to its week.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The month that `addManyHolds` filled, and the week behind a day's "more". */
export const measureVenueMonth = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/brand/10/event-operations`, { waitUntil: "commit" });
    // The blank at the end keeps "Party 10" from passing for the first party.
    const shown = await drawn(page, "Party 1 ");
    // Matches "12 more" but not "Show more".
    const more = page.getByRole("button", { name: /^\d+ more$/ }).first();
    return { shown, week: await more.evaluate(open) };
  });

const open = (more) =>
  window.timeUntilDrawn(
    () => more.click(),
    () => document.querySelector("table"),
  );
