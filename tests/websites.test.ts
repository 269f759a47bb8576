/*
 * Buys tickets on published websites and builds a page in the editor to do so. Sales are read from
 * the server's ledger, counted before and after, so that seeded orders don't disturb the result.
 * `buyTickets` serves both purchases, since the checkout sits in a frame on either site.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, test, vi } from "vitest";
import { salesOf } from "../local-api/sales/ledger.ts";
import { sites, visits } from "../local-api/websites/records.ts";
import { publish } from "../local-api/websites/sites.ts";
import { press, useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();
// Runs after each test here, so the tests themselves don't repeat this check.
afterEach(() => expect(dashboard.problems).toEqual([]));

async function buyTickets(page: Page, count: number): Promise<void> {
  const checkout = page.frameLocator("iframe");
  await checkout.getByRole("spinbutton").first().fill(String(count));
  await checkout.getByLabel("First name").fill("Ada");
  await checkout.getByLabel("Last name").fill("Crane");
  await checkout.getByLabel("Email").fill("ada@crane.example");
  await checkout.getByRole("button", { name: "Buy" }).click();
  // Callers read the ledger right afterwards, so the purchase has to be through by the time this
  // returns.
  await checkout.getByText(", paid").waitFor();
}

test("an event's link leads to its website, where a visitor buys two tickets", async () => {
  const { world } = dashboard.server;
  publish(world, sites(world).find("3")!, "Mara Lindqvist");
  const before = salesOf(world, "102").orders.length;

  const page = await dashboard.open("/_outside/shop/event/the-velvet-foxes", { width: 380 });
  // The address that was opened is another one, so this host shows that the link led on to the
  // event's own website.
  expect(new URL(page.url()).hostname).toBe("event-102.localhost");
  expect(await page.getByText("Seconds").locator("..").textContent()).toMatch(/\d/);

  await buyTickets(page, 2);

  // Orders from `before` onwards are the new ones. With `others` empty, exactly one was added.
  const [order, ...others] = salesOf(world, "102").orders.slice(before);
  expect(others).toEqual([]);
  // Empty objects match any ticket, but the array's length has to fit: two tickets.
  expect(order).toMatchObject({ traffic: { source: "website" }, tickets: [{}, {}] });
  expect(
    visits(world)
      .all(({ siteId }) => siteId === "3")
      .map(({ kind }) => kind),
  ).toEqual(["page", "checkout"]);
});

test("a page is made of sections, published, and sells a ticket", async () => {
  const { world } = dashboard.server;
  const before = salesOf(world, "102").orders.length;
  const editor = await dashboard.openSignedIn("/brand/10/websites/1");
  await editor.getByRole("button", { name: "Add page" }).click();
  // A locator is looked up anew at each use, so this one also finds the publishing dialog further
  // down.
  const dialog = editor.getByRole("dialog");
  await dialog.getByLabel("Title").fill("Tickets");
  await dialog.getByRole("button", { name: "Add page" }).click();

  // Without `exact`, the name would also match "Add a section here".
  await editor.getByRole("button", { name: "Add a section", exact: true }).click();
  await editor.getByRole("button", { name: "Text", exact: true }).click();
  await editor.getByRole("button", { name: "Edit text" }).first().click();
  await editor.keyboard.type("One night only");
  await editor.keyboard.press("Enter");
  await editor.getByRole("button", { name: "Add a section here" }).last().click();
  await editor.getByRole("button", { name: "Checkout" }).click();
  const inspector = editor.getByRole("complementary", { name: "Checkout" });
  await inspector.getByRole("combobox", { name: "Event" }).click();
  // Looked up in the whole page, so it is found even if the list of options opens outside the
  // inspector.
  await editor.getByRole("option", { name: "The Velvet Foxes" }).click();
  await inspector.getByRole("button", { name: "Save changes" }).click();
  await editor.getByText("Visitors buy their tickets here.").waitFor();

  await editor.getByRole("button", { name: "Publish changes" }).click();
  await dialog.getByRole("button", { name: "Publish changes" }).click();
  const address = await dialog.getByRole("link", { name: "Open website" }).getAttribute("href");
  // A path with a leading slash replaces the link's own path and keeps its host, so this opens the
  // new page on the published website.
  await editor.goto(new URL("/tickets", address!).href);
  await editor.getByRole("heading", { name: "One night only" }).waitFor();
  await buyTickets(editor, 1);
  expect(salesOf(world, "102").orders).toHaveLength(before + 1);
});

test("a hidden section shows again, also once Firefox has translated the editor", async () => {
  const editor = await dashboard.openSignedIn("/brand/10/websites/1");
  // Matches the label in both states, so the same locator works before and after hiding.
  const label = editor.getByRole("button", { name: /^News( · Hidden)?$/ });
  await label.press("Enter");
  await press(editor, "Hide section");
  await expect.poll(() => label.innerText()).toBe("News · Hidden");
  // `normalize` merges neighbouring text nodes. If "News" and " · Hidden" were two nodes, they are
  // one now, and code that still held the second could no longer take it off the screen.
  await editor.evaluate(() => document.body.normalize());
  await press(editor, "Show section");
  await expect.poll(() => label.innerText()).toBe("News");
});
