import type { Page } from "playwright-core";
import { afterEach, expect, test } from "vitest";
import { signOutThroughMenu, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();
afterEach(() => dashboard.closePages());

const anEvent = (page: Page) => page.getByText("The Velvet Foxes").first();
const notice = (page: Page) => page.getByRole("status").filter({ hasText: "You are offline." });

/** The entries of the page's cache store by name, their bytes read as text. */
const keptEntries = (page: Page): Promise<Record<string, string>> =>
  page.evaluate(async () => {
    const result = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve) => request.addEventListener("success", () => resolve(request.result)));
    if (!(await indexedDB.databases()).some(({ name }) => name === "ksr-cache")) return {};
    const database = await result(indexedDB.open("ksr-cache"));
    const store = database.transaction("entries").objectStore("entries");
    const [names, entries] = await Promise.all([result(store.getAllKeys()), result(store.getAll())]);
    database.close();
    return Object.fromEntries(names.map((name, i) => [name, new TextDecoder().decode(entries[i].data)]));
  });

async function openAndKeep(): Promise<Page> {
  const page = await dashboard.openSignedIn("/events");
  await anEvent(page).waitFor();
  await expect
    .poll(async () => Object.keys(await keptEntries(page)), { timeout: 15_000 })
    .toEqual(expect.arrayContaining(["events", "session"]));
  return page;
}

/** As the desktop application starts without a connection: the pages are there, the API isn't. */
async function restartOffline(page: Page): Promise<void> {
  await page.addInitScript(() => Object.defineProperty(navigator, "onLine", { value: false }));
  await page.route("**/api/**", (route) => route.abort("internetdisconnected"));
  await page.reload();
}

test("a page that loses its connection keeps its data, with a notice for as long as that lasts", async () => {
  const page = await openAndKeep();
  await page.context().setOffline(true);
  await notice(page).waitFor();
  await anEvent(page).waitFor();
  await page.context().setOffline(false);
  await notice(page).waitFor({ state: "hidden" });
  expect(dashboard.problems).toEqual([]);
});

test("a desk that goes on without a connection isn't told that nothing can be saved", async () => {
  const page = await dashboard.openSignedIn("/event/101/management/accreditation?desk=hand-out");
  await page.getByLabel("Scan a code or enter a name").waitFor();
  await page.context().setOffline(true);
  await page.getByText("Every action is saved on this device").waitFor();
  expect(await notice(page).isVisible()).toBe(false);
  await page.context().setOffline(false);
  dashboard.problems.length = 0;
});

test("a page that can't be loaded without a connection comes as soon as there is one", async () => {
  const page = await openAndKeep();
  await page.context().setOffline(true);
  await page.getByRole("link", { name: "Tours", exact: true }).click();
  await page.getByRole("heading", { name: "Something went wrong" }).waitFor();
  await page.context().setOffline(false);
  await page.getByRole("heading", { name: "Tours", level: 1 }).waitFor();
  expect(page.url()).toMatch(/tours$/);
  dashboard.problems.length = 0;
});

test("a start without a connection shows the last data, which is kept encrypted", async () => {
  const page = await openAndKeep();
  expect(Object.values(await keptEntries(page)).join()).not.toMatch(/Velvet|lanternhall/);
  await restartOffline(page);
  await notice(page).waitFor();
  await anEvent(page).waitFor();
  await page.getByRole("link", { name: "Home", exact: true }).click();
  await page.getByRole("region", { name: "Your upcoming events" }).getByText("The Velvet Foxes").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("the last data isn't shown to another session", async () => {
  const page = await openAndKeep();
  await page.goto("about:blank");
  await page.context().addCookies([{ name: "D-DL-WSXFVNOGV", value: "made-up", url: dashboard.server.url }]);
  await page.route("**/api/**", (route) => route.abort("internetdisconnected"));
  await page.goto(dashboard.server.url);
  await restartOffline(page);
  await page.getByText("You seem to be offline").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("signing out takes the kept data off the device", async () => {
  const page = await openAndKeep();
  await signOutThroughMenu(page);
  await expect.poll(() => keptEntries(page), { timeout: 15_000 }).toEqual({});
});
