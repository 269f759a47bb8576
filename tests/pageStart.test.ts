import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("the sign-in's check and the frame don't wait for the dashboard's code", async () => {
  const page = await dashboard.openSignedIn("/get-app");
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  await page.route("**/assets/dashboard-*.js", async (route) => held.then(() => route.continue()));
  const early = Promise.all([page.waitForRequest("**/api/auth"), page.waitForRequest("**/assets/frame-*.js")]);
  await page.goto(`${dashboard.server.url}/event/101/tickets`, { waitUntil: "commit" });
  await expect(early).resolves.toHaveLength(2);
  release();
  await page.getByRole("main").getByRole("heading", { level: 1 }).waitFor();
});

test.each(["hover", "focus"] as const)("%s fetches the code and texts of the page behind a link", async (sign) => {
  const page = await dashboard.openSignedIn("/account");
  await page.getByRole("main").getByRole("heading", { level: 1 }).waitFor();
  const link = page.locator('a[href="/"]:visible').first();
  await Promise.all([page.waitForRequest(/assets\/[\w-]{7}\.js$/), page.waitForRequest(/\/home\.json$/), link[sign]()]);
  expect(page.url()).toMatch(/account$/);
});

test("the home loads neither the sign-in nor the forms: the group START in vite.config.ts names what they share", async () => {
  const page = await dashboard.openSignedIn("/");
  await page.getByText("The Velvet Foxes").first().waitFor();
  const files = await page.evaluate(() => performance.getEntriesByType("resource").map(({ name }) => name));
  expect(files.filter((file) => /assets\/(sign-in|other-ways-in|form)-/.test(file))).toEqual([]);
});

test("a page that shares code with the sign-in is still laid out by the dashboard's styles", async () => {
  const page = await dashboard.openSignedIn("/events/new");
  const gallery = page.locator("[data-walkthrough=wizard-template-grid]");
  await gallery.getByRole("button", { name: /Festival/ }).waitFor();
  const columns = await gallery.evaluate((grid) => getComputedStyle(grid).gridTemplateColumns.split(" "));
  expect(columns).toHaveLength(3);
});
