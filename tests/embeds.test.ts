import type { Page } from "playwright-core";
import { expect, test, vi } from "vitest";
import { salesOf } from "../local-api/sales/ledger.ts";
import { embedSnippet } from "../src/events/form/embed-snippet.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard({ isDemo: true });

/** Pastes a snippet into a website of this name, and opens that. */
async function paste(page: Page, snippet: string, name = "my-club") {
  await page.goto(`${dashboard.server.url}/_outside/your-website`);
  await page.getByLabel("Name").fill(name);
  await page.getByLabel("Snippet").fill(snippet);
  await page.getByRole("button", { name: "Put it on the website" }).click();
  // The port may be any, but the host must match before the test goes on; otherwise the next step
  // could still act on the form.
  await page.waitForURL(`http://${name}.localhost:*/`);
}

async function buyInFrame(page: Page) {
  const shop = page.frameLocator("iframe");
  await shop.getByRole("spinbutton").first().fill("1");
  await shop.getByRole("button", { name: "Buy" }).click();
  // The caller gets the frame to look for the answer in it, since a page's own locators do not
  // search inside frames.
  return shop;
}

test("an embed sells on its own site in all three forms, until it is switched off or has a new key", async () => {
  const page = await dashboard.openSignedIn("/event/101/embeds");
  // This has to be the live list: it is taken once, and its length is read again after the sales.
  const { orders } = salesOf(dashboard.server.world, "101");
  const before = orders.length;
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const openTab = (name: string) => page.getByRole("tab", { name }).click();
  const snippetOf = (view: string) =>
    page
      .locator("code")
      .filter({ hasText: `"${view}"` })
      .innerText();

  await page.getByRole("link", { name: "Create embed" }).click();
  await page.getByLabel("Name").fill("Club night");
  await openTab("Appearance");
  await page.getByLabel("Buy button").fill("Get in");
  await page.getByRole("tab", { name: /Behaviou?r/ }).click();
  await page.getByLabel("Message", { exact: true }).fill("See you at the door");
  await openTab("Security");
  await press("Only allow my sites");
  // The allowed site is named with its port, which is the one the dashboard runs on. The keys go
  // to the field that the press before has focused.
  await page.keyboard.type(`http://my-club.localhost:${new URL(page.url()).port}`);
  await press("Create embed");
  await page.waitForURL(/\/event\/101\/embeds\/\d+\/edit\/install$/);

  const site = await page.context().newPage();
  // Kept for later: the same snippet is pasted on a site that is not allowed, and again before the
  // embed is switched off.
  const button = await snippetOf("button");
  await paste(site, button);
  // The button form shows its shop after a click, the inline form has it at once, and the listing
  // needs a click on the event's card first.
  await site.getByRole("button", { name: "Get in" }).click();
  await buyInFrame(site);
  await site.getByText("See you at the door").waitFor();
  await paste(site, await snippetOf("inline"));
  await buyInFrame(site);
  await site.getByText("See you at the door").waitFor();
  await paste(site, await snippetOf("listing"));
  await site.getByRole("article").filter({ hasText: "Winter Lights: Opening Night" }).getByRole("button").click();
  await buyInFrame(site);
  await site.getByText("See you at the door").waitFor();
  expect(orders).toHaveLength(before + 3);
  // The order records where it was sold, with the site's host name and no port.
  expect(orders.at(-1)?.traffic).toMatchObject({ medium: "embed", source: "my-club.localhost" });

  await paste(site, button, "another-club");
  await site.getByText("This embed may not be shown on this site.").waitFor();

  await paste(site, button);
  await site.getByRole("button", { name: "Get in" }).click();
  // The shop must be loaded while the embed is still on. The purchase that follows then shows that
  // the switch counts at the order itself, and the reload that it counts at the start too.
  await site.frameLocator("iframe").getByRole("button", { name: "Buy" }).waitFor();
  await page.getByLabel("Turn this embed on or off").click();
  await page.getByText("Embed turned off").first().waitFor();
  await (await buyInFrame(site)).getByText("This embed is switched off.").waitFor();
  await site.reload();
  await site.getByText("This embed is switched off.").waitFor();

  // Turned on again so that the last refusal can come from the new key alone.
  await page.getByLabel("Turn this embed on or off").click();
  await page.getByText("Embed turned on").first().waitFor();
  await openTab("Security");
  await press("Advanced");
  await press("Change the key");
  // The dialog's button has the same name as the one that opened it, so the search stays inside
  // the dialog.
  await page.getByRole("dialog").getByRole("button", { name: "Change the key" }).click();
  await page.getByText("The embed has a new key").first().waitFor();
  await site.reload();
  await site.getByText("This embed's key isn't valid.").waitFor();
  // Still three: the purchase tried while the embed was off left no order.
  expect(orders).toHaveLength(before + 3);
});

test("the ready-made snippet, the older one and the line-up's work as they are", async () => {
  const page = await dashboard.openSignedIn("/event/102/embeds");
  const { orders } = salesOf(dashboard.server.world, "102");
  const before = orders.length;
  const site = await page.context().newPage();
  await paste(site, await page.locator("code").first().innerText());
  await site.getByRole("button", { name: "Buy tickets" }).click();
  await (await buyInFrame(site)).getByText(/, paid/).waitFor();

  const slug = dashboard.server.world.events.find("102")!.slug!;
  // This snippet is made from the event's slug and the shop's address by the function itself, not
  // copied from the page. Its frame is there without a click.
  await paste(site, embedSnippet(slug, `${dashboard.server.url}/_outside/shop`));
  await (await buyInFrame(site)).getByText(/, paid/).waitFor();

  expect(orders).toHaveLength(before + 2);

  await page.goto(`${dashboard.server.url}/event/101/embeds`);
  // The line-up sells nothing here; it is enough that it shows an article on the site.
  await paste(site, await page.locator("code").filter({ hasText: "timetable" }).innerText());
  await site.getByRole("article").first().waitFor();
});
