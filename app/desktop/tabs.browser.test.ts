/*
 * Drives the shell through its strip, its menu and the pages in its tabs, and checks what the user
 * would see. Each test starts a shell of its own, mostly with a few named tabs, and compares the
 * strip's titles, in which an asterisk marks the tab in front. Dialogs and outside addresses are
 * recorded by the shell's desk, where a test also queues the buttons to be pressed. Since messages
 * between strip, shell and pages take time, most checks are repeated until they hold.
 */
import { expect, test } from "vitest";
import type { StripBridge } from "./bridges/strip-bridge";
import type { DesktopBridge } from "./bridges/tab-bridge";
import { PLAIN_PAGES, startShell, type TestShell, until } from "./test-shell";

declare const shell: StripBridge;
declare const desktop: DesktopBridge;

const expectTabs = (app: TestShell, titles: string[]) => until(async () => expect(await app.titles()).toEqual(titles));

/** Opens a tab of each name beside "Home", the way a page does. */
async function startWithTabs(...names: string[]): Promise<TestShell> {
  const app = await startShell({ pages: PLAIN_PAGES });
  const { page } = await app.tab();
  // Each opened tab comes to the front, so the last name ends up there: "A" and "B" give Home, A,
  // *B.
  await page.evaluate((paths) => paths.forEach((path) => window.open(`/${path}`)), names);
  const titles = ["Home", ...names];
  await expectTabs(app, titles.with(-1, `*${titles.at(-1)}`));
  return app;
}

test("tabs open, switch and close by pointer, and the last one takes its window with it", async () => {
  const app = await startWithTabs("A", "B", "C");
  const strip = await app.strip();
  const tab = (name: string) => strip.getByRole("tab", { name, exact: true });

  await tab("A").click();
  await expectTabs(app, ["Home", "*A", "B", "C"]);
  // One entry for each tab in their order; just the view of A, the second, may be shown.
  expect(app.views().map(({ isShown }) => isShown)).toEqual([false, true, false, false]);

  // Closing the tab in front brings up its right neighbour.
  await tab("A").getByTitle("Close tab").click();
  await expectTabs(app, ["Home", "*B", "C"]);
  // Home lies behind here, so closing it leaves B in front.
  await tab("Home").click({ button: "middle" });
  await expectTabs(app, ["*B", "C"]);

  await strip.getByRole("button", { name: "New tab" }).click();
  await expectTabs(app, ["B", "C", "*Home"]);
  // The new tab is the last in the row, so its left neighbour takes over.
  app.chooseFromMenu("CmdOrCtrl+W");
  await expectTabs(app, ["B", "*C"]);

  // Window and pages are fetched while they still exist, to be asked afterwards whether they are
  // gone.
  const window = app.window();
  const pages = app.views().map(({ contents }) => contents);
  app.chooseFromMenu("Close Tab");
  app.chooseFromMenu("Close Tab");
  expect([window, ...pages].map((each) => each.isDestroyed())).toEqual([true, true, true]);
});

test("tabs are switched and closed by keyboard", async () => {
  const app = await startWithTabs("A", "B");
  // B is the last tab, so the next one is the first again; the step back then wraps the other way.
  app.chooseFromMenu("Ctrl+Tab");
  await expectTabs(app, ["*Home", "A", "B"]);
  app.chooseFromMenu("Ctrl+Shift+Tab");
  await expectTabs(app, ["Home", "A", "*B"]);
  // The numbers count from 1, which makes 2 the tab after Home.
  app.chooseFromMenu("CmdOrCtrl+2");
  await expectTabs(app, ["Home", "*A", "B"]);

  const strip = await app.strip();
  await strip.getByRole("tab", { selected: true }).focus();
  // The arrow moves just the focus from A to Home; Enter is what brings Home to the front.
  for (const key of ["ArrowLeft", "Enter"]) await strip.keyboard.press(key);
  await expectTabs(app, ["*Home", "A", "B"]);
  // End puts the focus on B, and Delete closes that one, not the tab in front.
  for (const key of ["End", "Delete"]) await strip.keyboard.press(key);
  await expectTabs(app, ["*Home", "A"]);
  // B had no right neighbour, so the focus passed to A on its left, although Home is in front.
  expect(await strip.locator(":focus").getAttribute("title")).toBe("A");
});

test("with more tabs than fit, the row scrolls and keeps the tab in front in view", async () => {
  const app = await startWithTabs(..."ABCDEFGH");
  const strip = await app.strip();
  const isInView = () =>
    strip.getByRole("tab", { selected: true }).evaluate((tab) => {
      // Asks what is really painted near both ends of the tab. A tab that is cut off or covered by
      // a scroll button fails, even though it has a position.
      const { left, right, top } = tab.getBoundingClientRect();
      return [left + 8, right - 8].every((x) => tab.contains(document.elementFromPoint(x, top + 15)));
    });

  // Nine tabs don't fit in this width, and the one in front is the last, so the row has to scroll
  // after the resize.
  app.window().setBounds({ width: 1024 });
  await strip.getByRole("button", { name: "Show earlier tabs" }).waitFor();
  await until(async () => expect(await isInView()).toBe(true));
  app.chooseFromMenu("CmdOrCtrl+1");
  // This button is disabled only once the row has scrolled back to its start.
  await strip.getByRole("button", { name: "Show earlier tabs", disabled: true }).waitFor();
  expect(await isInView()).toBe(true);
});

test("the buttons move the tab in front, and show what that tab can do", async () => {
  const app = await startWithTabs("A");
  const strip = await app.strip();
  const button = (name: string, disabled = false) => strip.getByRole("button", { name, disabled });
  const { page } = await app.tab();

  // A fresh tab has no history to go back to.
  await button("Back", true).waitFor();
  await page.getByRole("link", { name: "Orders" }).click();
  await expectTabs(app, ["Home", "*Orders"]);
  await button("Back").click();
  await expectTabs(app, ["Home", "*A"]);
  await button("Forward").waitFor();

  // The tab of A could still go forward, but the buttons now speak for Home, which can't.
  await strip.getByRole("tab", { name: "Home" }).click();
  await button("Forward", true).waitFor();
  // This page is behind now. Its new title reaches the strip, while its history must leave the
  // buttons alone.
  await page.getByRole("link", { name: "Orders" }).click();
  await expectTabs(app, ["*Home", "Orders"]);
  expect(await button("Back", true).count()).toBe(1);

  await strip.getByRole("tab", { name: "Orders" }).click();
  await button("Home").click();
  // The second tab has loaded the start page, so two tabs bear the same title.
  await expectTabs(app, ["Home", "*Home"]);
  await button("Back").waitFor();
  // Stands for the back key of a mouse or keyboard, which reaches the window as a command and not
  // the page.
  app.window().emit("app-command", {}, "browser-backward");
  await expectTabs(app, ["Home", "*Orders"]);

  // The wait for the load begins before the click, so that a quick reload can't be missed.
  await Promise.all([page.waitForEvent("load"), button("Reload").click()]);
  // A reload makes a new document, so the class has to be added once more.
  await page.locator("body.ks-desktop-tab").waitFor();
});

test("dashboard links open tabs, outside ones go to the browser, and anything else goes nowhere", async () => {
  const app = await startShell({ pages: PLAIN_PAGES });
  const { page, contents } = await app.tab();
  const click = (name: string, button?: "middle") =>
    page.getByRole("link", { name, exact: true }).click({ button, noWaitAfter: true });

  // The clicks all happen in the first page, which has to survive each of them; noWaitAfter keeps
  // a refused navigation from holding up the test.
  for (const name of ["Share", "Outside", "Outside in a window", "Write to us", "Guests"]) await click(name);
  await expectTabs(app, ["Home", "*Guests"]);
  await click("Orders", "middle");
  await expectTabs(app, ["Home", "Guests", "*Orders"]);

  // The comparison is exact, so it also shows that "Share" and the dashboard links were not passed
  // on.
  expect(app.desk.opened).toEqual([
    "https://outside.example/here",
    "https://outside.example/new",
    "mailto:help@outside.example",
  ]);
  expect(contents.getURL()).toBe("ze-rariravo://-/");
  expect(app.runtime.BrowserWindow.getAllWindows()).toHaveLength(1);
});

test("a page with unsaved changes is left only when the user says so", async () => {
  const app = await startWithTabs("Form");
  const { page } = await app.tab();
  // The click is needed: Chromium ignores a beforeunload listener in a page that the user hasn't
  // touched.
  await page.getByLabel("Name").click();
  await page.evaluate(() => addEventListener("beforeunload", (event) => event.preventDefault()));

  // One button for each attempt, in order: the first click on the link is refused, the second goes
  // through.
  app.desk.buttonsToPress.push("Stay", "Leave");
  await page.getByRole("link", { name: "Orders" }).click({ noWaitAfter: true });
  await until(() => expect(app.desk.messageBoxes).toHaveLength(1));
  expect(await page.evaluate(() => location.pathname)).toBe("/Form");
  await page.getByRole("link", { name: "Orders" }).click();
  await expectTabs(app, ["Home", "*Orders"]);
});

test("a tab with unsaved input, or its window, closes only when the user says so", async () => {
  const app = await startWithTabs("Form", "Other");
  const strip = await app.strip();
  const form = strip.getByRole("tab", { name: "Form" });
  await form.click();
  const { page } = await app.tab();
  // The answer comes once the shell has heard what was told before.
  await page.evaluate(() => {
    // Texts unlike the built-in ones show that the dialog uses what the page has sent.
    const texts = {
      title: "Ohne Speichern verlassen?",
      message: "Es ginge verloren.",
      leave: "Verlassen",
      stay: "Bleiben",
    };
    desktop.holdsUnsavedInput(texts);
    return desktop.secureStore.available();
  });
  await strip.getByRole("tab", { name: "Other" }).click();
  await expectTabs(app, ["Home", "Form", "*Other"]);

  // No button is queued yet, and the tab stays. It also comes to the front, so the user sees which
  // page the question is about.
  await form.getByTitle("Close tab").click();
  await expectTabs(app, ["Home", "*Form", "Other"]);
  app.chooseFromMenu("Close Window");
  app.runtime.app.quit();
  expect(app.window().isDestroyed()).toBe(false);
  // One box each for the tab, the window and quitting. The page's title is the box's message.
  expect(app.desk.messageBoxes.map(({ message }) => message)).toEqual(Array(3).fill("Ohne Speichern verlassen?"));

  // The queued button bears the page's own label for leaving.
  app.desk.buttonsToPress.push("Verlassen");
  app.chooseFromMenu("Close Tab");
  await expectTabs(app, ["Home", "*Other"]);
});

test("a page that ends by itself leaves no dead tab", async () => {
  const app = await startWithTabs("A");
  // The page closes itself here, without the strip or the menu being asked.
  await (await app.tab()).page.close();
  await expectTabs(app, ["*Home"]);
  expect(app.views()).toMatchObject([{ isShown: true }]);
});

test("each page has its own bridge and nothing else, and the strip's ignores what it doesn't know", async () => {
  const app = await startWithTabs("A");
  const strip = await app.strip();
  // Runs inside the pages, so it can use nothing from outside its own body.
  const globals = () => ["desktop", "shell", "require", "process"].filter((name) => name in window);
  expect(await (await app.tab()).page.evaluate(globals)).toEqual(["desktop"]);
  expect(await strip.evaluate(globals)).toEqual(["shell"]);

  await expect(strip.evaluate("shell.on('update-available', () => {})")).rejects.toThrow(
    'shell.on: unknown channel "update-available"',
  );
  // The same listener is added twice and the first remover called twice, which must leave the
  // second registration in place. Unknown ids must cause no push, and closing the first tab causes
  // one. One listener times one push makes 1; a remover that took both would give 0, and one that
  // took none would give 2.
  const pushes = await strip.evaluate(async () => {
    let count = 0;
    const listener = () => count++;
    const remove = shell.on("tabs:state", listener);
    shell.on("tabs:state", listener);
    remove();
    remove();
    shell.tabs.close("no such tab");
    shell.tabs.activate("no such tab");
    shell.tabs.close((await shell.tabs.getState()).tabs[0]?.id ?? "");
    // Another round trip gives the push time to arrive before the count is read.
    await shell.tabs.getState();
    return count;
  });
  expect(pushes).toBe(1);
  await expectTabs(app, ["*A"]);
});
