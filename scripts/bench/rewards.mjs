/*
 * Times a list from opening its page, then a draw from the press of its last button. The menu and
 * the form in between are worked through untimed, so only the draw itself counts in the second
 * figure.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The influencers of the event that `addManyReferrers` made, and a draw of three among its buyers. */
export const measureRewards = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/influencers`, { waitUntil: "commit" });
    const influencers = await drawn(page, "Refund Due");

    await page.goto(`${url}/event/${eventId}/rewards?tab=prizes`);
    await page.getByRole("button", { name: "More actions: Raffle" }).click();
    await page.getByRole("menuitem", { name: "Draw winners" }).click();
    await page.getByLabel("Number of winners").fill("3");
    return { influencers, draw: await page.getByRole("button", { name: "Draw", exact: true }).evaluate(draw) };
  });

/**
 * The click happens inside the page, and the clock stops once the open dialog's text tells what
 * was drawn from.
 */
const draw = (button) =>
  window.timeUntilDrawn(
    () => button.click(),
    () => document.querySelector("[aria-modal=true]").textContent.includes("Drawn from"),
  );
