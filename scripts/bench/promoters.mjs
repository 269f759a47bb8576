import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The list that `addManyApplications` made, and the report on the team of `addLargeSalesTeam`. */
export const measurePromoters = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/101/team/applications`, { waitUntil: "commit" });
    const applications = await drawn(page, "Instagram");
    await page.goto(`${url}/brand/10/promoters`, { waitUntil: "commit" });
    return { applications, report: await drawn(page, "What stands out") };
  });
