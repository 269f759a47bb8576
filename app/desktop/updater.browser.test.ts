/*
 * Runs the shell against a local server that plays the release feed or the report service, and
 * checks what its user is told and what is sent. The desk records dialogs and notifications, and
 * takes the buttons to press before the step that brings up the question.
 */
import { text } from "node:stream/consumers";
import { expect, test } from "vitest";
import { PLAIN_PAGES, serve, startShell, until } from "./test-shell";

const FOUR_HOURS = 4 * 60 * 60 * 1000;

async function startWithFeed(version: string, isPackaged = true) {
  // The server reads this object at each request, so setting another version changes what the next
  // check finds.
  const feed = { version, checks: 0 };
  const releaseFeed = await serve((_request, response) => {
    feed.checks++;
    response.end(JSON.stringify({ currentRelease: feed.version }));
  });
  const shell = await startShell({ pages: PLAIN_PAGES, isPackaged, settings: { releaseFeed } });
  const { page } = await shell.tab();
  const messages = () => shell.desk.messageBoxes.map(({ message }) => message);
  return { shell, feed, messages, checkNow: () => page.evaluate(() => window.desktop?.checkForUpdates()) };
}

test("an installed application checks every four hours, and an update that is put off waits for the quit", async () => {
  const { shell, feed, messages, checkNow } = await startWithFeed("0.0.1");
  await checkNow();
  expect(messages()).toEqual([`You're on the latest version (${shell.runtime.app.getVersion()}).`]);
  // One check comes from the start and one from the request above; only the latter shows a message
  // when nothing is newer.
  await until(() => expect(feed.checks).toBe(2));

  feed.version = "99.0.0";
  shell.desk.buttonsToPress.push("Later");
  shell.clock.advance(FOUR_HOURS);
  await until(() => expect(shell.desk.notifications).toMatchObject([{ title: "Update will install on quit" }]));
  expect(messages().at(-1)).toBe("Kestrune Varivuvi 99.0.0 is ready to install.");
  expect(shell.desk.restartsIntoUpdate).toBe(false);

  // Whoever asks again is offered the restart again.
  shell.desk.buttonsToPress.push("Restart and update");
  // The version is still pending and already downloaded, so this check fetches nothing again and
  // makes the offer itself.
  await checkNow();
  await until(() => expect(shell.desk.restartsIntoUpdate).toBe(true));
});

test("a run that isn't installed never reads the feed", async () => {
  const { feed, messages, checkNow } = await startWithFeed("99.0.0", false);
  await checkNow();
  expect(messages()).toEqual(["Updates are managed by the App Store for this build."]);
  expect(feed.checks).toBe(0);
});

test("the start and a failure of the main process are reported, with what identifies the build", async () => {
  const reports: string[] = [];
  const service = await serve(async (request, response) => {
    reports.push(await text(request));
    response.end("{}");
  });
  await startShell({ pages: PLAIN_PAGES, settings: { crashReportDsn: `${service.replace("//", "//key@")}/1` } });

  await until(() => expect(reports.join()).toContain('"init":true'));
  // The shell shares the test's process, so emitting the event reaches its listener without a real
  // crash.
  process.emit("uncaughtExceptionMonitor", new Error("The shell stumbled"));
  // The JSON is looked for on the report's third line; until it is there, parsing the empty text
  // throws and the wait goes on.
  const report = await until(() => JSON.parse(reports.find((each) => each.includes("stumbled"))?.split("\n")[2] ?? ""));
  expect(report).toMatchObject({
    user: { id: expect.any(String) },
    tags: { process: "main", platform: process.platform, package_type: "dev" },
  });
});
