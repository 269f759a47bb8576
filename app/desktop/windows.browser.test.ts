/*
 * Starts the shell, arranges windows and tabs, quits, and starts it again on the same user data
 * folder to see what comes back. That shared folder is the only thing handed from one start to the
 * next, so each quit has to finish before the next start. Further cases cover unusable saved
 * bounds and a link that opens the application.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { PLAIN_PAGES, scratchFolder, startShell, until } from "./test-shell";

test("two windows keep their own tabs, and the first one comes back where it was", async () => {
  const userData = scratchFolder();
  const shell = await startShell({ pages: PLAIN_PAGES, userData });
  const first = shell.window();
  expect(first.getBounds()).toMatchObject({ width: 1440, height: 900 });
  await until(() => expect(first.isVisible()).toBe(true));

  shell.chooseFromMenu("New Window");
  const second = shell.window(1);
  // The new tab below goes by the focused window, so the focus has to arrive first.
  await until(() => expect(second.isFocused()).toBe(true));
  expect(second.getPosition()).toEqual(first.getPosition().map((at) => at + 28));
  await shell.openTab();
  await until(async () => expect(await shell.titles(second)).toEqual(["Home", "*Home"]));
  expect(await shell.titles(first)).toEqual(["*Home"]);

  first.setBounds({ x: 210, y: 70, width: 1200, height: 300 });
  second.setBounds({ x: 5, y: 5, width: 1100, height: 700 });
  const { page } = await shell.tab(first);
  // The height of 300 asked for above isn't granted: the window stays 640 high, and the strip
  // takes 40 of that, which leaves the page 600.
  await page.waitForFunction(() => innerWidth === 1200 && innerHeight === 600);
  first.maximize();
  await shell.quit();

  const again = await startShell({ pages: PLAIN_PAGES, userData });
  // The bounds are those from before maximizing, since the normal bounds are saved beside the
  // maximized flag.
  expect(again.window().getNormalBounds()).toEqual({ x: 210, y: 70, width: 1200, height: 640 });
  await until(() => expect(again.window().isMaximized()).toBe(true));
});

test("the tabs come back with the one in front, as many as were open", async () => {
  const userData = scratchFolder();
  const shell = await startShell({ pages: PLAIN_PAGES, userData });
  const { page } = await shell.tab();
  await page.evaluate(() => ["A", "signin", "B"].forEach((path) => window.open(`/${path}`)));
  await until(async () => expect(await shell.titles()).toEqual(["Home", "A", "signin", "*B"]));
  shell.clock.advance(500);
  await shell.quit();

  for (const front of ["B", "C"]) {
    const again = await startShell({ pages: PLAIN_PAGES, userData });
    // The tab in front is remembered apart from the others and comes back first, so B moves ahead
    // of Home and A. The bare sign-in page isn't among those that return.
    await until(async () => expect(await again.titles()).toEqual([`*${front}`, "Home", "A"]));
    await (await again.tab()).page.evaluate(() => location.assign("/C"));
    await until(async () => expect(await again.titles()).toEqual(["*C", "Home", "A"]));
    again.clock.advance(500);
    await again.quit();
  }
});

test("what a closed window held stays away, and a tab whose session had ended comes back to its page", async () => {
  const userData = scratchFolder();
  const shell = await startShell({ pages: PLAIN_PAGES, userData });
  const { page } = await shell.tab();
  await page.evaluate(() => window.open("/signin?next=%2FA%3Fb"));
  await until(async () => expect(await shell.titles()).toEqual(["Home", "*signin"]));
  const first = shell.window();
  for (const path of ["B", "C"]) {
    shell.chooseFromMenu("New Window");
    const opened = shell.window(path === "B" ? 1 : 2);
    await (await shell.tab(opened)).page.evaluate((to) => location.assign(`/${to}`), path);
    await until(async () => expect(await shell.titles(opened)).toEqual([`*${path}`]));
  }
  shell.window(1).close();
  // Focus moves this window to the end of the shell's list, behind the one with C. The tabs then
  // count as C, Home, signin, and with the front one taken out first they return as signin's page,
  // C, Home.
  first.focus();
  await shell.quit();

  const again = await startShell({ pages: PLAIN_PAGES, userData });
  await until(async () => expect(await again.titles()).toEqual(["*A", "C", "Home"]));
  // The sign-in address carried the page in its next parameter, where %2FA%3Fb decodes to /A?b.
  expect((await again.tab()).contents.getURL()).toBe("ze-rariravo://-/A?b");
});

// The lone brace fails to parse. The second state parses, but its left edge at 5000 is on screen
// only if a display reaches beyond 5100. Both fall back to the default size.
test.each([
  ["is damaged", "{"],
  ["names a display that has gone", JSON.stringify({ x: 5000, y: 0, width: 1100, height: 700 })],
])("the window opens at its usual size when the saved state %s", async (_, state) => {
  const userData = scratchFolder();
  writeFileSync(join(userData, "main-window-state.json"), state);
  const shell = await startShell({ pages: PLAIN_PAGES, userData });
  expect(shell.window().getBounds()).toMatchObject({ width: 1440, height: 900 });
});

test("a link that opens the application wakes its window and waits for the page to listen", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const { app, BrowserWindow } = shell.runtime;
  shell.window().minimize();
  app.emit("activate");
  // Only the last argument has the application's own scheme; the program name and the web address
  // must be passed over.
  app.emit("second-instance", {}, ["program", "https://outside.example", "ze-rariravo://brand/7?done=1"]);
  expect(shell.window().isMinimized()).toBe(false);
  expect(BrowserWindow.getAllWindows()).toHaveLength(1);

  const { page } = await shell.tab();
  const link = await page.evaluate(async () => {
    // This call goes out and back before the listener exists, so the link arrives only if the
    // shell has held it until then.
    await window.desktop?.agent.listPastRuns("");
    return new Promise((heard) => window.desktop?.on("deep-link", heard));
  });
  expect(link).toBe("ze-rariravo://brand/7?done=1");
});
