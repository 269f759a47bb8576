import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The last day of the rota that `addManyShifts` made, and one of its shifts opened. */
export const measureRota = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/shifts`, { waitUntil: "commit" });
    const shown = await drawn(page, "Post 5");
    const row = page.getByText(/^Post \d+$/).first();
    return { shown, opened: await row.evaluate(open) };
  });

/** The hours that wait for approval on the same rota, and one of their lines opened. */
export const measureHours = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/shifts?view=hours`, { waitUntil: "commit" });
    const shown = await drawn(page, "Rows per page");
    const row = page.getByText("Not checked in").first();
    return { shown, opened: await row.evaluate(open) };
  });

const open = (row) =>
  window.timeUntilDrawn(
    () => row.click(),
    () => document.querySelector("[role=dialog]"),
  );
