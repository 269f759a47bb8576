import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("the first answers and the frame don't wait for any code, and no answer is asked for twice", async () => {
  const page = await dashboard.openSignedIn("/get-app");
  const asked: string[] = [];
  page.on("request", (request) => asked.push(new URL(request.url()).pathname));
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  await page.route("**/assets/vendor-*.js", async (route) => held.then(() => route.continue()));
  const answers = ["/api/auth", "/api/events/101/", "/api/events/"];
  const early = [...answers, "/assets/frame-"].map((path) =>
    page.waitForRequest((request) => new URL(request.url()).pathname.startsWith(path)),
  );
  await page.goto(`${dashboard.server.url}/event/101/tickets`, { waitUntil: "commit" });
  await Promise.all(early);
  release();
  await page.getByRole("main").getByRole("heading", { level: 1 }).waitFor();
  expect(asked.filter((path) => answers.includes(path)).toSorted()).toEqual(answers.toSorted());
});

test("a page that is loaded anew asks for its own answers with the first bytes too, and only once", async () => {
  const page = await dashboard.openSignedIn("/event/101/orders");
  const rows = page.getByRole("main").getByRole("row");
  await rows.nth(1).waitFor();
  const asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  await page.route("**/assets/vendor-*.js", async (route) => held.then(() => route.continue()));
  const orders = /relationships\/orders\/\?offset=0&limit=100$/;
  const first = page.waitForRequest(orders);
  await page.reload({ waitUntil: "commit" });
  await first;
  release();
  await rows.nth(1).waitFor();
  expect(asked.filter((address) => orders.test(address))).toHaveLength(1);
});

test("a page whose code is lost on the way starts again by itself", async () => {
  const page = await dashboard.openSignedIn("/get-app");
  let isLost = true;
  page.on("load", () => (isLost = false));
  await page.route("**/assets/*.js", (route) => (isLost ? route.abort() : route.continue()));
  await page.goto(`${dashboard.server.url}/account`);
  expect(await page.getByRole("main").getByRole("heading", { level: 1 }).innerText()).toMatch(/account/i);
});

test("a page that a link opens asks again for its code, which is lost on the way", async () => {
  const page = await dashboard.open();
  const asked: string[] = [];
  await page.route("**/assets/*.js", async (route) => {
    const response = await route.fetch();
    const isItsOwn = (await response.text()).includes("portal.greeting");
    if (isItsOwn) asked.push(route.request().resourceType());
    return isItsOwn && asked.length === 1 ? route.abort() : route.fulfill({ response });
  });
  await page.goto(`${dashboard.server.url}/volunteer/demo`);
  await page.getByRole("heading", { name: "Your shifts", exact: true }).waitFor();
  // Safari would answer the second script from the lost preload, had nothing else fetched the file.
  expect(asked).toEqual(["script", "fetch", "script"]);
});

test("a page whose code and texts were lost comes with both at its next visit", async () => {
  const page = await dashboard.openSignedIn("/account");
  const visit = (path: string) => page.locator(`a[href="${path}"]:visible`).first().click();
  let isLost = true;
  await page.route("**/assets/**", (route) => (isLost ? route.abort() : route.continue()));
  await visit("/brands");
  await page.getByText("Something went wrong").waitFor();
  isLost = false;
  await visit("/events");
  await page.getByRole("heading", { name: "Events", level: 1 }).waitFor();
  await visit("/brands");
  await expect.poll(() => page.getByRole("heading", { level: 1 }).innerText()).toBe("Brands");
});

test.each(["hover", "focus"] as const)("%s fetches the code and texts of the page behind a link", async (sign) => {
  const page = await dashboard.openSignedIn("/account");
  await page.getByRole("main").getByRole("heading", { level: 1 }).waitFor();
  const link = page.locator('a[href="/"]:visible').first();
  await Promise.all([page.waitForRequest(/assets\/[\w-]{7}\.js$/), page.waitForRequest(/\/home\.json$/), link[sign]()]);
  expect(page.url()).toMatch(/account$/);
});

test("the home loads neither the sign-in nor the forms: START in scripts/build/code-groups.ts names what they share", async () => {
  const page = await dashboard.openSignedIn("/");
  await page.getByText("The Velvet Foxes").first().waitFor();
  const files = await page.evaluate(() => performance.getEntriesByType("resource").map(({ name }) => name));
  expect(files.filter((file) => /assets\/(sign-in|form)-/.test(file))).toEqual([]);
});

test("a page that shares code with the sign-in is still laid out by the dashboard's styles", async () => {
  const page = await dashboard.openSignedIn("/events/new");
  const gallery = page.locator("[data-walkthrough=wizard-template-grid]");
  await gallery.getByRole("button", { name: /Festival/ }).waitFor();
  const columns = await gallery.evaluate((grid) => getComputedStyle(grid).gridTemplateColumns.split(" "));
  expect(columns).toHaveLength(3);
});
