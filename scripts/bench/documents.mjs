/*
 * Times the documents page until "Paper 2" shows, then a click on the first View button until a
 * dialog stands.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The documents that `addManyDocuments` made, and one of them opened. */
export const measureDocuments = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/documents`, { waitUntil: "commit" });
    const shown = await drawn(page, "Paper 2");
    const view = page.getByRole("button", { name: "View", exact: true }).first();
    return { shown, opened: await view.evaluate(open) };
  });

/**
 * Runs in the page, with the button that `evaluate` hands over as its argument.
 */
const open = (view) =>
  window.timeUntilDrawn(
    () => view.click(),
    () => document.querySelector("[role=dialog]"),
  );
