/*
 * Times the hire list in three steps on one page: until it shows, until it is regrouped by
 * supplier, and until a line's dialog opens. The order matters, as the line is opened from the
 * regrouped list.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The hire lines that `addManyHireLines` made, one of them opened, and all in other groups. */
export const measureHire = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    const address = `${url}/event/${eventId}/management/hire-and-shopping?view=backline`;
    await page.goto(address, { waitUntil: "commit" });
    const shown = await drawn(page, "Item 25");
    const grouped = await page.getByRole("button", { name: "Supplier", exact: true }).evaluate(group);
    const opened = await page.getByText("Item 1", { exact: true }).first().evaluate(open);
    return { shown, grouped, opened };
  });

/**
 * Runs in the page. A "No supplier" heading is the sign that the new groups are drawn, so some
 * lines must lack a supplier.
 */
const group = (button) =>
  window.timeUntilDrawn(
    () => button.click(),
    () => [...document.querySelectorAll("h3")].some(({ textContent }) => textContent === "No supplier"),
  );

const open = (name) =>
  window.timeUntilDrawn(
    () => name.click(),
    () => document.querySelector("[role=dialog]"),
  );
