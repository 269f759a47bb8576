/*
 * Takes ad networks, a CRM and the Meta pixel through their consent pages and checks what the
 * dashboard says after each outcome. Refusal and failure come before permission, so each round
 * ends with a connection in place. Expiry and syncing hang on the server's clock, which the tests
 * push forward by hand instead of waiting.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { MINUTE } from "../local-api/clock.ts";
import { press, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

async function consent(page: Page, card: string, choice: string): Promise<void> {
  await page
    .getByRole("region", { name: card, exact: true })
    .getByRole("button", { name: /^(Re)?connect/i })
    .click();
  await press(page, choice);
}

test("a network's consent page is declined, fails and is allowed, and Meta's choice of an account expires", async () => {
  const page = await dashboard.openSignedIn("/brand/10/ads/accounts");
  for (const [choice, said] of [
    ["Decline", "You didn't connect TikTok"],
    ["Fail", /couldn't .*TikTok/],
    ["Allow", "TikTok is connected"],
  ] as const) {
    await consent(page, "TikTok", choice);
    await page.getByText(said).waitFor();
    // The next round presses a button on this page, so the browser must be back from the consent
    // page first.
    await page.waitForURL("**/ads/accounts");
  }

  await consent(page, "Meta", "Allow");
  await page.getByText("Festival season").click();
  // The time runs out between picking the account and confirming it, while the old list is still
  // on screen.
  dashboard.server.world.clock.advance(16 * MINUTE);
  await press(page, "Use this account");
  await page.getByText("This choice has expired").waitFor();
  await press(page, "Cancel");
  await consent(page, "Meta", "Allow");
  // No account is picked this time, so the one the page has selected by itself is used: Main ad
  // account.
  await press(page, "Use this account");
  await page.getByText("Main ad account is connected.").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a CRM is connected by signing in and synced, and the Meta pixel is set up after an expired choice", async () => {
  const { world } = dashboard.server;
  world.brands.change("10", { flagEnableMarketingPlatform: true });
  const page = await dashboard.openSignedIn("/brand/10/marketing-platform");
  for (const [choice, said] of [
    ["Decline", "Connection canceled."],
    ["Fail", "We couldn't finish connecting"],
    ["Allow", "Your marketing tool is connected."],
  ] as const) {
    await consent(page, "HubSpot", choice);
    await page.getByText(said).waitFor();
  }
  await press(page, "Sync now");
  // The sync must be seen running before the clock moves, or the minute could pass before it has
  // begun.
  await page.getByRole("img", { name: "Syncing" }).waitFor();
  world.clock.advance(MINUTE);
  await page.getByRole("img", { name: "Finished" }).waitFor();

  // An earlier try may have connected it already.
  const connectWithMeta = () => page.getByRole("button", { name: /^(Connect with Meta|Start over)$/ }).click();
  await connectWithMeta();
  await press(page, "Allow");
  await page.getByRole("radio", { name: "Lantern Hall Ads" }).check();
  world.clock.advance(11 * MINUTE);
  await press(page, "Use this account");
  await page.getByText("This choice has expired").waitFor();
  // Loading the page again drops the expired choice, so consent and the account have to be given
  // once more.
  await page.reload();
  await connectWithMeta();
  await press(page, "Allow");
  await page.getByRole("radio", { name: "Lantern Hall Ads" }).check();
  await press(page, "Use this account");
  await page.getByText("Ticket shop (7001001)").waitFor();
  expect(dashboard.problems).toEqual([]);
});
