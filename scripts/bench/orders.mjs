import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The orders page of an event with 10,000 orders, opened with an empty cache. */
export const measureOrders = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/orders`, { waitUntil: "commit" });
    const first = await drawn(page, " x Balcony");
    await page.locator("main output", { hasText: /^10,000 orders$/ }).waitFor();
    const all = await drawn(page, "10,000 orders");
    return { first, all, ...(await page.evaluate(narrow)) };
  });

async function narrow() {
  const main = document.querySelector("main");
  const count = () => main.querySelector("output").textContent;
  const tab = main.querySelectorAll("[role=tab]")[1];
  const field = main.querySelector("input");
  const before = count();
  const type = () => {
    field.focus();
    document.execCommand("insertText", false, "garc");
  };
  return {
    tab: await window.timeUntilDrawn(
      () => tab.click(),
      () => tab.ariaSelected === "true",
    ),
    search: await window.timeUntilDrawn(type, () => count() !== before),
  };
}
