import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The promotions that `addManyPromotions` made, and the editor of the one with all the codes. */
export const measurePromotions = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/promotions`, { waitUntil: "commit" });
    const shown = await drawn(page, "Partners");
    return { shown, editor: await page.getByText("Partners", { exact: true }).evaluate(open) };
  });

const open = (name) =>
  window.timeUntilDrawn(
    () => name.click(),
    () => document.querySelector("#promotion-edit-form"),
  );
