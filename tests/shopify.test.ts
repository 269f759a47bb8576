/*
 * Connects a brand, an event or a tour to a Shopify store by clicking through the form, the
 * store's consent page under _outside and the way back. The first test follows a connection
 * through its whole life; the others break one step each, such as the state carried in the address
 * or the request remembered in localStorage. Each test opens the form through openConnectForm, and
 * askToConnect sends a store address from it.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import { untilSaved } from "./event-form.ts";

const dashboard = useDashboard();

/**
 * A dialog can repeat the name of a button on the page beneath, and the last match is then taken.
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();

async function askToConnect(page: Page, address: string) {
  await page.getByLabel("Shopify store address").fill(address);
  await press(page, "Connect");
}

async function openConnectForm(path: string) {
  const page = await dashboard.openSignedIn(`${path}#shopify`);
  await press(page, "Connect to Shopify");
  return page;
}

test("a store is connected, its products are offered, removed and synced, and it is disconnected", async () => {
  const page = await openConnectForm("/brand/10/details");
  // A scheme without a host is no store address, so the form refuses it and stays open for the
  // next try.
  await askToConnect(page, "http://");
  await page.getByText("Enter a valid store address").waitFor();
  // This edit is left unsaved, which is why leaving for the store asks for "Leave" below.
  await page.getByLabel(/^Name/).fill("Lantern Rooms");
  await askToConnect(page, "https://lantern.example");
  await press(page, "Leave");
  await press(page, "Allow");
  await page.getByText("Connected to lantern.example").waitFor();

  await press(page, "Add new products");
  for (const id of [7001, 7002, 7003]) await page.locator(`#a_p${id}`).check();
  await page.getByRole("dialog").getByRole("button", { name: "Save" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // A function, so that each poll reads the list afresh.
  const offered = () => page.locator("#shopify li p:first-child").allTextContents();
  await page.getByRole("group", { name: "Lantern Hoodie" }).getByRole("button", { name: "Delete" }).click();
  // Of the three products added, the hoodie was deleted by hand. The sync then takes the T-shirt
  // away too, which leaves the tote bag.
  await expect.poll(offered).toEqual(["Lantern T-shirt", "Lantern Tote bag"]);
  await press(page, "Sync products");
  await expect.poll(offered).toEqual(["Lantern Tote bag"]);

  await press(page, "Disconnect Shopify");
  await page.getByRole("dialog").getByRole("button", { name: "Disconnect Shopify" }).click();
  await page.getByRole("button", { name: "Connect to Shopify" }).waitFor();
});

const OTHER_PAGES = ["/event/101/details", "/tour/20/details"];

test.each(OTHER_PAGES)("on %s a forged state connects nothing, and a second try does", async (path) => {
  const page = await openConnectForm(path);
  await askToConnect(page, "lantern");
  await page.waitForURL(/_outside\/shopify/);
  // The pattern is the encoded form of nonce":" and $& puts it back, so a nonce "abc" becomes
  // "forgedabc" while the rest of the state stays intact.
  await page.goto(page.url().replace(/nonce%22%3A%22/, "$&forged"));
  await press(page, "Allow");
  await page.getByText("This link wasn't made for this connection").waitFor();

  await page.getByRole("link", { name: "Back to details" }).click();
  await press(page, "Connect to Shopify");
  await askToConnect(page, "lantern");
  await press(page, "Allow");
  await page.getByText("Connected to lantern").waitFor();
  // The connection must end on the page where it began, whether event or tour.
  expect(new URL(page.url()).pathname).toBe(path);
});

test("a return that this browser didn't ask for connects nothing until the user has confirmed the store", async () => {
  const page = await openConnectForm("/event/102/details");
  await askToConnect(page, "lantern");
  await page.waitForURL(/_outside\/shopify/);
  // The browser forgets its own request while the store's page is open, so the return looks like
  // one begun elsewhere.
  await page.evaluate(() => localStorage.removeItem("ksr_shopify_request"));
  await press(page, "Allow");
  await page.getByText("Connect the store lantern?").waitFor();
  expect(new URL(page.url()).pathname).toBe("/shopify/event/redirect-url");
  await press(page, "Connect store");
  await page.getByText("Connected to lantern").waitFor();
});

test("a wrong address keeps the event from being saved until it is given up", async () => {
  const page = await openConnectForm("/event/103/details");
  await page.getByLabel("Event Name", { exact: true }).fill("Comedy Attic");
  await page.getByLabel("Shopify store address").fill("http://");
  await press(page, "Save Event");
  await page.getByText("Enter a valid store address").waitFor();
  await page.locator("#shopify_url:focus").waitFor();
  await page.getByText("Some fields need your attention").waitFor();
  // Reads the name from the server's data, not from the form, which shows the typed one either
  // way.
  const nameOf = () => dashboard.server.world.events.find("103")?.displayName;
  expect(nameOf()).not.toBe("Comedy Attic");
  // Cancelling drops the wrong address, and the same save then goes through with the name still
  // typed in.
  await page.locator("#shopify").getByRole("button", { name: "Cancel" }).click();
  await press(page, "Save Event");
  await untilSaved(page);
  expect(nameOf()).toBe("Comedy Attic");
});
