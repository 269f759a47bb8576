/*
 * Times two pages in turn within one signed-in browser context. The list counts from opening its
 * address, the report from the moment its data was asked for.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The list that `addManyApplications` made, and the report on `addLargeSalesTeam`'s team from its request on. */
export const measurePromoters = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/101/team/applications`, { waitUntil: "commit" });
    const applications = await drawn(page, "Instagram");
    await page.goto(`${url}/brand/10/promoters`, { waitUntil: "commit" });
    const drawnAt = await drawn(page, "What stands out");
    // Both times are on the second page's clock, so they can be subtracted: drawn at 900 ms and
    // asked for at 300 ms gives 600. `find` takes the first matching request.
    const askedAt = await page.evaluate(
      () =>
        performance.getEntriesByType("resource").find(({ name }) => name.includes("/relationships/promoters"))
          .startTime,
    );
    return { applications, report: drawnAt - askedAt };
  });
