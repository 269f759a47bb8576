/*
 * Tests the frame around the pages: who sees which menus, how the sidebar and the focus behave,
 * and what the switcher, the task tracker and the news do. Tests sign in as accounts with
 * different rights and mostly look for things by their accessible names, so a renamed label breaks
 * them. Some reach behind the page, by changing the server's world, answering a request
 * themselves, moving the clock or using the page's own store. Pages and collected problems are
 * cleared after each test, so nothing carries over to the next that way.
 */
import type { Page } from "playwright-core";
import { afterEach, describe, expect, test } from "vitest";
import { startTask } from "../local-api/kernel/tasks.ts";
import { joinTeam } from "../local-api/teams.ts";
import { button, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();
const PROMOTER = "ines@promoters.example";
const DOOR_STAFF = "jonas@door.example";
const STAFF = "priya@kestrune.example";

/**
 * Used with polls, whose default of one second is short for a page that is still loading.
 */
const patiently = { timeout: 10_000 };
/**
 * The exact name keeps one menu from being taken for another whose name merely contains it.
 */
const menu = (page: Page, name: string) => page.getByRole("navigation", { name, exact: true });
const mainMenu = (page: Page) => menu(page, "Main menu");
const tabs = (page: Page) => menu(page, "Pages of this section");
const link = (page: Page, name: string) => mainMenu(page).getByRole("link", { name, exact: true });
/**
 * Compares the complete list in its order, so a section too many fails as well as one that is
 * missing.
 */
const expectSections = (page: Page, names: string[]) =>
  expect.poll(() => menu(page, "Sections").getByRole("link").allInnerTexts(), patiently).toEqual(names);

afterEach(async () => {
  // Pages are closed first. Taking the problems out with splice then empties the shared list, so
  // that one test's trouble is not reported again by the next.
  await dashboard.closePages();
  if (dashboard.problems.length) throw new Error(dashboard.problems.splice(0).join("\n"));
});

describe("roles", () => {
  const all = ["Statistics", "Edit", "Interact", "Marketing", "Website", "Event Operations", "Travel", "Support"];
  test.each([
    ["an owner", undefined, all, "performance", "notes"],
    ["a promoter", PROMOTER, ["Statistics", "Interact", "Marketing"], "performance", "settings"],
    ["door staff", DOOR_STAFF, ["Interact"], "checkin", "orders"],
  ])("%s sees their menus and is refused the rest", async (_, email, sections, first, refused) => {
    // The address names no page of the event, so the frame has to choose the first one that the
    // role may open: door staff land on checkin, the others on performance.
    const page = await dashboard.openSignedIn("/event/101", { email });
    await expectSections(page, sections);
    await page.waitForURL(`**/event/101/${first}`);
    // Safe to count at once, because the sections have been drawn by now.
    expect(await mainMenu(page).getByText("Finance").count()).toBe(0);
    await page.goto(`${dashboard.server.url}/event/101/${refused}`);
    await page.getByRole("heading", { name: "Permission Denied" }).waitFor();
  });

  test("somebody else's brand is refused, and an unknown address is not found inside the frame", async () => {
    const page = await dashboard.openSignedIn("/brand/11/customers", { email: DOOR_STAFF });
    await page.getByRole("heading", { name: "Permission Denied" }).waitFor();
    await page.goto(`${dashboard.server.url}/nowhere`);
    // The main menu shows that the frame still stands around the page that was not found.
    await link(page, "Home").waitFor();
    expect(await page.getByRole("main").getByRole("heading", { level: 1 }).innerText()).toBe("404");
  });

  test("a tab that needs a verified account says so instead of opening", async () => {
    // The server's world is changed directly, before signing in, so the page finds the new role
    // when it loads.
    joinTeam(dashboard.server.world, "3", "event", "102", "admin");
    const page = await dashboard.openSignedIn("/event/102/orders", { email: PROMOTER });
    // This tab is looked up as a button, not a link, because it opens an explanation instead of an
    // address.
    await tabs(page).getByRole("button", { name: "Messaging" }).click();
    await page.getByRole("dialog", { name: "Verified accounts only" }).waitFor();
    expect(page.url()).toMatch(/orders$/);
  });

  test("staff see more, can look as a regular user does, and come back", async () => {
    const page = await dashboard.openSignedIn("/event/104/notes?tab=2", { email: STAFF });
    // The frame adds the type to the address and must keep the tab that was already there.
    await page.waitForURL("**/event/104/notes?tab=2&type=experience");
    await tabs(page).getByText("Internal Notes").waitFor();
    await button(page, /^Account menu/).click();
    await page.getByRole("menuitem", { name: "View as a regular user" }).click();
    // The notes are open to staff only, so the page on screen is refused as soon as the view
    // changes.
    await page.getByRole("heading", { name: "Permission Denied" }).waitFor();
    // The chosen view has to outlast a reload. The banner is awaited before the menu entries are
    // counted as gone.
    await page.reload();
    await page.getByText("Viewing as a regular user").waitFor();
    expect(
      await mainMenu(page)
        .getByText(/Finance|Experiences/)
        .count(),
    ).toBe(0);
    await button(page, "Restore staff view").click();
    await mainMenu(page).getByText("Finance").waitFor();
  });
});

test("the chosen language names the menus and writes the dates, though most catalogues are still English", async () => {
  const page = await dashboard.openSignedIn("/event/101/orders");
  await page.locator("button.account-row").click();
  await page.getByRole("menuitem", { name: "Language" }).click();
  await button(page, "Deutsch").click();
  await menu(page, "Hauptmenü").waitFor();
  // The language is remembered too: after the reload the menus come up in German without another
  // choice.
  await page.reload();
  await menu(page, "Bereiche").waitFor();
  await page.keyboard.press("Control+k");
  // German dates have the form 24.12.2025, with the day first and full stops between.
  expect(await page.getByRole("option").first().innerText()).toMatch(/\d\d\.\d\d\.\d{4}/);
});

describe("sidebar", () => {
  test("a group's pages fly out for the pointer and for the keyboard", async () => {
    const page = await dashboard.openSignedIn("/event/101/orders", { height: 560 });
    await link(page, "Marketing").hover();
    await link(page, "Marketing Assets").click();
    await page.waitForURL("**/marketing-assets/download");
    // After a choice the focus must move to the page, and the flyout must close although the
    // pointer has not left it.
    await page.locator("main:focus").waitFor();
    await link(page, "Marketing Assets").waitFor({ state: "hidden" });

    // Takes the pointer off the menu, so that only the keyboard can open the next flyout.
    await page.mouse.move(900, 400);
    await link(page, "Event Operations").focus();
    // Going back and forth by key makes the focus arrive from the keyboard rather than from the
    // script.
    await page.keyboard.press("Shift+Tab");
    await page.keyboard.press("Tab");
    await link(page, "Workspace").waitFor();
    await page.keyboard.press("ArrowRight");
    await page.keyboard.press("Enter");
    await page.waitForURL("**/event/101/management**");
    await expect.poll(() => tabs(page).locator("[aria-current=page]").innerText(), patiently).toBe("Workspace");
  });

  test.each([
    ["wide", "Statistics", "Insights", "Statistics"],
    ["thin", "Events", "Edit", "Events"],
  ])(
    "the arrow keys walk into a flyout of the %s sidebar, and Escape leads back",
    async (width, from, reached, back) => {
      const page = await dashboard.openSignedIn("/event/101/orders");
      // Gives the text of the link that holds the focus, or undefined when the focus is elsewhere.
      const focused = () => page.evaluate(() => document.activeElement?.closest("a")?.textContent);
      await tabs(page).waitFor();
      if (width === "thin") await button(page, "Narrow the sidebar").click();
      // Waits until the change of width is over, since the sidebar is still moving while the body
      // has this class.
      await page.locator("body:not(.sidebar-toggling)").waitFor();
      // With a key as the latest input, browsers treat the scripted focus that follows like one
      // from the keyboard.
      await page.keyboard.press("Tab");
      await link(page, from).focus();
      await link(page, reached).waitFor();
      // Right goes into the flyout and Down moves on inside it. In the wide sidebar this leads
      // from Statistics to Insights, in the thin one from Events to Edit.
      await page.keyboard.press("ArrowRight");
      await page.keyboard.press("ArrowDown");
      expect(await focused()).toBe(reached);
      await page.keyboard.press("Escape");
      await link(page, reached).waitFor({ state: "hidden" });
      expect(await focused()).toBe(back);
    },
  );

  test.each([1280, 380])("at %i px a choice in the menu hands the focus to the page", async (width) => {
    const page = await dashboard.openSignedIn("/account", { width });
    // On a narrow screen the menu is a closed drawer and has to be opened first.
    if (width === 380) await page.locator('[aria-controls="sidebar"]').click();
    await link(page, "Events").press("Enter");
    await page.getByRole("heading", { name: "Events", level: 1 }).waitFor();
    // One Tab must land on the first control of the page. Had the focus stayed in the menu,
    // nothing inside main would have it.
    await page.keyboard.press("Tab");
    expect(await page.locator("main :focus").innerText()).toMatch(/^Create/);
  });

  test("it stays thin once narrowed, but not on a phone, where it is a drawer", async () => {
    const page = await dashboard.openSignedIn("/event/101/orders");
    await button(page, "Narrow the sidebar").click();
    // The width is remembered across the reload.
    await page.reload();
    await button(page, "Widen the sidebar").waitFor();
    await tabs(page).waitFor();
    // In the thin sidebar, Travel is reached through the flyout of Events.
    await link(page, "Events").hover();
    await link(page, "Travel").click();
    await page.waitForURL("**/travel/hotels");
    await page.locator("main:focus").waitFor();

    await page.setViewportSize({ width: 380, height: 700 });
    // The remembered narrow width must not leave a strip of menu on a phone.
    await mainMenu(page).waitFor({ state: "hidden" });
    await button(page, "Open the menu").click();
    await link(page, "Flights").click();
    await page.waitForURL("**/travel/flights");
    await page.locator("main:focus").waitFor();
    await mainMenu(page).waitFor({ state: "hidden" });
    await button(page, "Open the menu").click();
    // Opening the drawer puts the focus on its closing button, and Escape gives it back to the
    // button that opened it.
    await page.locator('[aria-label="Close the menu"]:focus').waitFor();
    await page.keyboard.press("Escape");
    await page.locator('[aria-label="Open the menu"]:focus').waitFor();
    // The document is exactly as wide as the screen, so nothing can be scrolled sideways.
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(380);

    await page.setViewportSize({ width: 1280, height: 800 });
    // Using the drawer has not overwritten the choice: back on a wide screen the sidebar is still
    // thin.
    await button(page, "Widen the sidebar").waitFor();
  });
});

test("a reload keeps the place on a page, and an address that is typed opens at the top", async () => {
  const page = await dashboard.openSignedIn("/events", { width: 380 });
  const place = () => page.evaluate(() => scrollY);
  // The ninth article stands for a list long enough to scroll. On a shorter page the browser would
  // cut 600 down to what is there.
  const isDrawn = () => page.getByRole("article").nth(8).waitFor();
  await isDrawn();
  await page.evaluate(() => scrollTo(0, 600));
  await page.reload();
  // The place can be restored only once the list has its height again, hence the poll.
  await expect.poll(place, patiently).toBe(600);
  await page.goto(`${dashboard.server.url}/brand/10/events`);
  // Read after the list is drawn, when the page would be tall enough for an old place to be
  // restored.
  await isDrawn();
  expect(await place()).toBe(0);
});

test("the switcher opens the same page of another event, which then counts as recently viewed", async () => {
  const page = await dashboard.openSignedIn("/event/101/invitations");
  await tabs(page).waitFor();
  await page.keyboard.press("Control+k");
  // Neither the order of the words nor their endings match the event's name, and the search still
  // has to find it.
  await page.getByRole("combobox", { name: "Search events..." }).fill("fox velvet");
  await page.getByRole("option", { name: "The Velvet Foxes" }).waitFor();
  // Set up before Enter, so that the request can't slip past.
  const view = page.waitForRequest("**/me/recent-events/102/view");
  await page.keyboard.press("Enter");
  await page.waitForURL("**/event/102/invitations");
  expect((await view).postDataJSON()).toEqual({ section: "invitations" });
});

test("a new version is announced once, and an unreadable version file never", async () => {
  const context = await dashboard.browser.newContext();
  // Installed before the page opens, so that the page's timers run on this clock from the start.
  await context.clock.install();
  const answers = [{ status: 503, json: { message: "Down" } }, { json: { version: "next" } }];
  let checks = 0;
  // The first check gets the 503, and each later one the new version: the index goes 0, 1, 1 while
  // checks keeps counting.
  await context.route("**/version.json*", (route) => route.fulfill(answers[Math.min(checks++, 1)]));
  const page = await dashboard.openSignedIn("/event/101/orders", { context });
  const notice = page.getByRole("button", { name: "A new version is available." });
  // Each round moves the page's clock on by ten seconds, until the failed check has been followed
  // by one that succeeds.
  await expect.poll(() => context.clock.fastForward(10_000).then(() => notice.count()), { timeout: 20_000 }).toBe(1);
  await context.clock.fastForward(60_000);
  await tabs(page).getByText("Invitations").click();
  await page.waitForURL("**/invitations");
  // Two checks in all: the failure and the answer. Neither another minute nor a change of page
  // leads to a third check or a second notice.
  expect([checks, await notice.count()]).toEqual([2, 1]);
  // Waiting and clicking start together, because the reload could finish before a later wait
  // began.
  await Promise.all([page.waitForEvent("load"), notice.click()]);
});

describe("task tracker", () => {
  /** Hands a task to the tracker as a page's button does: through the store, which React's root leads to. */
  async function enqueue(page: Page, payload: { taskId: string; openModal: boolean }) {
    // The menu proves that React has drawn the page, so its root is there to be found.
    await tabs(page).waitFor();
    await page.evaluate((entry) => {
      // React stores its root on the container element under a key with a random ending, so only
      // the beginning can be matched.
      const root = Object.entries(document.getElementById("app")!).find(([key]) => key.startsWith("__reactContainer"));
      let fiber = root![1].stateNode.current;
      // Goes down by first children to the component that was given the store. If there were none,
      // this would end in an error on null.
      while (!fiber.memoizedProps?.store) fiber = fiber.child;
      fiber.memoizedProps.store.dispatch({ type: "ENQUEUE_TASK_ID", payload: entry });
    }, payload);
  }
  // An hour is far longer than the test, so a task ends only when the test moves its start.
  const plan = { userId: "1", type: "plx_performance_import", eventId: "102", durationMs: 3_600_000 };

  test("a failed task is retried in its dialog, goes on in the background and reports its end", async () => {
    const task = startTask(dashboard.server.world, { ...plan, failure: "PLX did not answer" });
    const page = await dashboard.openSignedIn("/event/101/orders");
    await enqueue(page, { taskId: task.id, openModal: true });
    const dialog = page.getByRole("dialog", { name: "Task Progress" });
    await dialog.getByText("Import from PLX").waitFor();
    // The test holds the server's own task object. With its start in 1970 the hour is long over,
    // so the task ends, here with the planned failure.
    task.startedAt = 0;
    await dialog.getByText("PLX did not answer").waitFor();
    await button(page, "Retry").click();
    await button(page, "Move to background").click();
    await dialog.waitFor({ state: "hidden" });
    await page.getByRole("progressbar", { name: "Task Progress" }).waitFor();
    // The same step once more, after the retry: this time the task ends as completed.
    task.startedAt = 0;
    await page.getByText("Import from PLX: Completed").waitFor();
    await button(page, "View details").click();
    await dialog.waitFor();
    // Opening the details takes the report away, so the same news isn't shown twice.
    expect(await page.getByText("Import from PLX: Completed").count()).toBe(0);
    await dialog.getByRole("link", { name: "Go to event" }).click();
    // Leads to the event that the task belongs to, not the one whose page is open.
    await page.waitForURL("**/event/102/details");
  });

  test("a background task that the server doesn't know is reported as failed", async () => {
    const page = await dashboard.openSignedIn("/event/101/orders");
    // No task was started under this id. The report therefore has only a general name to show, and
    // without openModal no dialog may appear.
    await enqueue(page, { taskId: "gone", openModal: false });
    await page.getByText("Background Task: Failed").waitFor();
    expect(await page.getByRole("dialog").count()).toBe(0);
  });
});

describe("what's new", () => {
  test("unread releases are counted, marked for one opening, and then seen in every tab", async () => {
    const page = await dashboard.openSignedIn("/tours");
    // The page writes a value of its own on the first visit. Writing before that has happened
    // would risk being overwritten.
    await page.waitForFunction(() => localStorage.getItem("ksr_whats_new_last_seen"));
    await page.evaluate(() => localStorage.setItem("ksr_whats_new_last_seen", "2019-04-15-india-support"));
    // A second tab in the same context, and therefore with the same local storage.
    const other = await dashboard.open("/tours", { context: page.context() });
    await button(other, /^What's new, \d+ new updates since your last visit$/).waitFor();
    await page.reload();
    await button(page, /^What's new, /).click();
    const dots = page.getByRole("img", { name: "New since your last visit" });
    await dots.first().waitFor();
    // The other tab is not reloaded, so its button must lose the count because of what happened in
    // the first.
    await button(other, "What's new").waitFor();
    await page.keyboard.press("Escape");
    await button(page, "What's new").click();
    // With an article on screen, the missing dots mean that nothing is new, and not that nothing
    // has been drawn.
    await page.getByRole("article").first().waitFor();
    expect(await dots.count()).toBe(0);
  });

  test("a partner confirms their address and then reads of what is coming", async () => {
    // Changed before signing in, so the first load already knows that the address is unconfirmed.
    dashboard.server.world.users.change("4", { whatsNewEarlyAccess: "unconfirmed" });
    const context = await dashboard.browser.newContext();
    // A fixed day keeps the line between released and planned from moving with the calendar.
    await context.clock.setSystemTime("2019-05-01");
    const page = await dashboard.openSignedIn("/tours", { email: DOOR_STAFF, context });
    await button(page, "What's new").click();
    await button(page, "Send code").click();
    expect(await page.getByText("Planned for everyone").count()).toBe(0);
    // The refused code comes first, which shows that the form can still be used after a failure.
    for (const [code, answer] of [
      ["000000", "That code didn't work"],
      ["123456", "Your email address is confirmed"],
    ] as const) {
      await page.getByLabel("Code from the email").fill(code);
      await button(page, "Confirm").click();
      await page.getByText(answer).waitFor();
    }
    await page.reload();
    await button(page, "What's new").click();
    await page.getByText("Planned for everyone").first().waitFor();
  });
});

test("the phone app is not offered on a host that isn't the product's own", async () => {
  const page = await dashboard.openSignedIn("/get-app");
  // The menu is awaited first, since an absent button proves nothing on an empty page.
  await link(page, "Home").waitFor();
  expect(await button(page, "Get the app").count()).toBe(0);
});

test("on the product's own host the app's page offers a code to scan, and sends a phone to its store", async () => {
  async function visit(userAgent?: string) {
    const context = await dashboard.browser.newContext({ userAgent });
    await context.route("**/*", async (route) => {
      const { host, pathname } = new URL(route.request().url());
      if (host !== "www.kestrune.example") return route.fulfill({ contentType: "text/html", body: "A store" });
      return route.fulfill({ response: await route.fetch({ url: dashboard.server.url + pathname }) });
    });
    const page = await context.newPage();
    // Returns as soon as the answer begins, because on a phone the page leaves for the store and a
    // longer wait could be interrupted.
    await page.goto("https://www.kestrune.example/get-app", { waitUntil: "commit" });
    return page;
  }
  const computer = await visit();
  await computer.getByRole("img", { name: /^QR code/ }).waitFor();
  expect(await computer.getByRole("link", { name: /App Store|Google Play/ }).count()).toBe(2);
  const phone = await visit("Mozilla/5.0 (Linux; Android 15)");
  await expect.poll(() => new URL(phone.url()).host, patiently).toBe("play.google.com");
  // Requests may still be in flight when the test ends, and their handlers would fail once the
  // pages close.
  await computer.context().unrouteAll({ behavior: "ignoreErrors" });
  await phone.context().unrouteAll({ behavior: "ignoreErrors" });
});
