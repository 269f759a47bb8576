import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

const PAGES_OF_100 = 2;

/** The team of `addLargeSalesTeam`, who sold for this event. Each run makes statements for people who have none yet. */
export const measureCommission = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    // Only the first run's is taken. It has the local API work out its ledger, which is no part of what is measured.
    await page.request.put(`${url}/api/promoter-commission/brand/10/sign-offs/${eventId}`, {
      data: { state: "signed_off", expected_version: 0, confirm_warnings: true },
      timeout: 0,
    });
    await page.goto(`${url}/brand/10/team/commission`, { waitUntil: "commit" });
    const list = await drawn(page, "Brand default");

    await page.goto(`${url}/brand/10/team/commission/payouts?filter=ready&currency=GBP&size=100`);
    for (let turn = 1; turn <= PAGES_OF_100; turn++) {
      const first = await page
        .getByRole("checkbox", { name: /in GBP$/ })
        .first()
        .elementHandle();
      await page.getByRole("checkbox").first().click();
      await page.getByRole("button", { name: "Next page" }).click();
      await page.waitForFunction((box) => !box.isConnected, first);
    }
    await page.getByRole("button", { name: "Create statements" }).click();
    const start = performance.now();
    await page.getByRole("dialog").getByRole("button", { name: "Create statements" }).dblclick();
    await page.getByText("200 statements made").waitFor();
    return { list, statements: performance.now() - start };
  });
