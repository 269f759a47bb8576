/*
 * Tests when the guided tours start, how they are left and replayed, and that trouble with their
 * API doesn't block the page. Steps are found as dialogs by title, and `expectNoWalkthrough`
 * proves that none comes up by moving the page's clock forward.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

const step = (page: Page, title = "Welcome to your dashboard") => page.getByRole("dialog", { name: title });
/**
 * Focus may arrive after the card has appeared, so this polls until the focused element is the
 * card or lies inside it.
 */
const hasFocus = (page: Page, title: string) =>
  expect
    .poll(() => step(page, title).evaluate((card) => card.contains(document.activeElement)), { timeout: 10_000 })
    .toBe(true);

/** Lets the page's clock run past the moment at which a walkthrough would have started. */
async function expectNoWalkthrough(page: Page): Promise<void> {
  // The clock is replaced before the reload, so that the timers of the reloaded page already obey
  // it and `runFor` can fire them.
  await page.clock.install();
  // Listening starts before the reload, because an answer that came earlier would be missed.
  const seen = page.waitForResponse("**/api/me/walkthroughs");
  await page.reload();
  await seen;
  await page.getByRole("region", { name: "Quick Actions" }).waitFor();
  await page.clock.runFor(5000);
  await page.waitForLoadState("networkidle");
  // `count` doesn't wait, which is why the clock and the network have to be done first.
  expect(await page.getByRole("dialog").count()).toBe(0);
}

test("the first visit starts the home's walkthrough, which is left and replayed by keyboard and then stays seen", async () => {
  const page = await dashboard.openSignedIn("/", { walkthroughs: true });
  await step(page).getByText("1 of 5").waitFor();
  await hasFocus(page, "Welcome to your dashboard");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await hasFocus(page, "Manage your events");
  // The tour is left at its second step. Waiting for this answer makes sure that the server has
  // noted it before the replay.
  const marked = page.waitForResponse("**/me/walkthroughs/seen");
  await page.keyboard.press("Escape");
  await marked;
  await page.getByRole("dialog").waitFor({ state: "detached" });

  await page.getByRole("button", { name: "Show me around" }).press("Enter");
  // Four steps with "Next" and one with "Done" make up the five that "1 of 5" promised.
  for (const title of ["Welcome to your dashboard", "Manage your events", "Manage your brands", "Quick actions"])
    await step(page, title).getByRole("button", { name: "Next" }).press("Enter");
  await step(page, "Your events").getByRole("button", { name: "Done" }).press("Enter");
  await page.getByRole("dialog").waitFor({ state: "detached" });

  // Sharing the context carries cookies and storage over. The next line signs in without handing a
  // context on.
  await expectNoWalkthrough(await dashboard.open("/", { context: page.context(), walkthroughs: true }));
  await expectNoWalkthrough(await dashboard.openSignedIn("/", { walkthroughs: true }));
  expect(dashboard.problems).toEqual([]);
}, 60_000);

test.each(["fails", "never answers"])("when the walkthroughs' API %s, nothing blocks the page", async (trouble) => {
  const context = await dashboard.browser.newContext();
  // A handler that returns without settling its route leaves the request hanging, which plays the
  // API that never answers.
  await context.route("**/api/me/walkthroughs**", (route) => (trouble === "fails" ? route.abort() : undefined));
  const page = await dashboard.openSignedIn("/", { email: "ines@promoters.example", context, walkthroughs: true });
  await page.getByText("The Velvet Foxes").first().waitFor();
  await step(page).getByRole("button", { name: "End the tour" }).click();
  await page.getByRole("link", { name: "View all events" }).click();
  await page.getByRole("searchbox").waitFor();
  // Alert regions without a word in them don't count.
  expect(await page.getByRole("alert").filter({ hasText: /\w/ }).count()).toBe(0);
  expect(dashboard.problems).toEqual([]);
});

test("a new brand's first step is explained, outside the dashboard's frame too", async () => {
  const page = await dashboard.openSignedIn("/brands/new", { walkthroughs: true });
  await step(page, "Name your brand").getByText("1 of 4").waitFor();
  expect(dashboard.problems).toEqual([]);
});
