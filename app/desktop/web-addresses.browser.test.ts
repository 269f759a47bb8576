/*
 * Walks a signed-in organiser through pages that hand links to the browser or the clipboard. The
 * pages run under the shell's own address, so each link is compared with the server's, which a
 * browser can open. The demo server is started here, and therefore stopped here too.
 */
import { expect, onTestFinished, test } from "vitest";
import { outsideSettings, start } from "../../local-api/server.ts";
import { press } from "../../tests/ticketsPage.ts";
import { localSettings } from "./build.mjs";
import { signIn, startShell, until } from "./test-shell";

test("what leaves a tab for a browser has an address on the web, and isn't taken for a blocked pop-up", async () => {
  const server = await start({ isDemo: true });
  onTestFinished(() => server.stop());
  const META_SDK_SCRIPT = "https://connect.facebook.net/en_US/sdk.js";
  const shell = await startShell({ server, ...localSettings(server.url, { ...outsideSettings, META_SDK_SCRIPT }) });
  const tab = await shell.tab();
  const { page } = tab;
  const open = (path: string) => page.goto(new URL(path, page.url()).href);
  // Takes the oldest address off the list, so each call waits for a new one. While the list is
  // empty, the URL constructor throws and the wait tries again.
  const handedOver = () => until(() => new URL(shell.desk.opened.shift() ?? "").href);
  await signIn(tab);

  await open("/brand/10/team");
  await press(page, "Invite Promoters");
  expect(await page.getByRole("dialog").getByRole("textbox").inputValue()).toContain(`${server.url}/invitation?token=`);

  await open("/brand/10/meta-ads/new");
  await press(page, "Open in browser");
  expect(await handedOver()).toBe(`${server.url}/brand/10/meta-ads/new`);

  await open("/brand/10/intelligence/concierge");
  await page.getByText("Website concierge").click();
  await press(page, "Open preview");
  await page.getByRole("button", { name: /new tab/i }).click();
  expect(await handedOver()).toContain(`${server.url}/_outside/concierge/preview/`);
  await press(page, "Close preview");
  expect(await page.getByText("Allow pop-ups").count()).toBe(0);

  await open("/my-shifts/demo");
  // The link goes to the browser, so the click must not wait for a navigation in the tab.
  await page.getByRole("link", { name: "Add all your shifts to your calendar" }).click({ noWaitAfter: true });
  expect(await handedOver()).toContain(`${server.url}/api/`);
  shell.chooseFromMenu("Copy Link to Page");
  expect(shell.desk.clipboard).toBe(`${server.url}/my-shifts/demo`);
});
