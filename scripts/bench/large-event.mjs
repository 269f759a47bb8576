import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** An arena's performance page, opened with an empty cache; then its days are sorted by what they sold. */
export const measureLargeEvent = (browser, url, event) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${event.id}/performance`, { waitUntil: "commit" });
    const shown = await drawn(page, "Sales by day");
    await page.waitForLoadState("networkidle");
    return {
      shown,
      sort: await page.getByRole("button", { name: "Tickets sold", exact: true }).first().evaluate(sortBy),
    };
  });

function sortBy(heading) {
  const firstRow = () => document.querySelector("main tbody tr").textContent;
  const before = firstRow();
  return window.timeUntilDrawn(
    () => heading.click(),
    () => firstRow() !== before,
  );
}
