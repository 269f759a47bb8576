/*
 * Opens the pages that are reached by a link without signing in, and checks what they show, what
 * they send and how much they load. Several tests reach into `dashboard.server.world`, the data of
 * the local server running in the same process, and change it before the page asks for it. Others
 * listen to requests or read the browser's own timing entries. Listeners and init scripts have to
 * be set up before the navigation they are meant for, so most tests first open a light page and
 * then go to the link.
 */
import { brotliCompressSync } from "node:zlib";
import { expect, test } from "vitest";
import { areaRoutes } from "@/app/route-table";
import { formatZonedDateTime } from "@/kernel/format/zoned-time";
import { isLinkPage } from "@/kernel/link-pages";
import { SESSION } from "../local-api/api.ts";
import { DAY } from "../local-api/clock.ts";
import { putOnShift } from "../local-api/people/rota/staffing.ts";
import { shifts } from "../local-api/people/shifts.ts";
import { links } from "../local-api/portals/links.ts";
import { toApiDay } from "../local-api/times.ts";
import { DESK_LIMIT } from "../scripts/bench/first-page.mjs";
import { useDashboard } from "./dashboard.ts";
import { addressOf } from "./sweep/samples.ts";

const dashboard = useDashboard();

test.each(["a visitor", "the signed-in owner"])("a link opens for %s, and stays out of any session", async (who) => {
  const isOwner = who !== "a visitor";
  // The chosen function is called without `dashboard` in front of it, so neither of the two may
  // rely on `this`.
  const page = await (isOwner ? dashboard.openSignedIn : dashboard.open)("/get-app", { width: 380 });
  const leaks: string[] = [];
  const checks: Promise<void>[] = [];
  page.on("request", (request) => {
    async function check() {
      // Header names come in lower case here, hence `SESSION.toLowerCase()` below.
      const { referer, cookie = "", ...headers } = await request.allHeaders();
      const isForApi = new URL(request.url()).pathname.startsWith("/api/");
      const hasSession = SESSION.toLowerCase() in headers || cookie.includes(SESSION);
      const isElsewhere = !request.url().startsWith(dashboard.server.url);
      // Three things count as a leak: a referer that gives away the link's id, a session sent to
      // the API, and a request to any other server. A session cookie on a request for a page or a
      // file is let pass.
      if (referer?.includes("demo") || (isForApi && hasSession) || isElsewhere) leaks.push(request.url());
    }
    // Headers are read asynchronously. The promises are kept and awaited before `leaks` is
    // compared, or a late one would go unnoticed.
    checks.push(check());
  });
  const headingAt = async (path: string) => {
    await page.goto(dashboard.server.url + path);
    return page.getByRole("heading", { level: 1 }).textContent();
  };

  expect(await headingAt("/approver/demo")).toBe("Requests for you");
  await page.getByRole("button", { name: "Approve" }).first().click();
  await page.getByText("You approved this").last().waitFor();
  expect(await headingAt("/approver/ended")).toBe("This link has ended");
  expect(await headingAt("/approver/stopped")).toBe("This link was stopped");
  expect(await headingAt("/approver/dem")).toBe("This link doesn't work");
  await Promise.all(checks);
  expect(leaks).toEqual([]);

  // "/account" may use the session, so it isn't watched. It shows that the owner is still signed
  // in after visiting the links, and that a visitor hasn't become so.
  page.removeAllListeners("request");
  expect(await headingAt("/account")).toMatch(isOwner ? /account/i : /welcome back/i);
});

test("a page that was closed and is open again opens for whoever saw it closed", async () => {
  const link = links(dashboard.server.world).find("lost-property/winter-lights")!;
  const page = await dashboard.open("/get-app", { width: 380 });
  // Closed first, then open, in the same page: an answer kept from the first visit must not be
  // shown at the second.
  for (const [stoppedAt, heading] of [
    [new Date(), "This page is not open"],
    [null, "Report something lost"],
  ] as const) {
    link.stoppedAt = stoppedAt;
    await page.goto(`${dashboard.server.url}/${link.id}`);
    expect(await page.getByRole("heading", { level: 1 }).textContent()).toBe(heading);
  }
});

test("a link opens on a phone from 2022", async () => {
  const page = await dashboard.open("/get-app", { width: 380 });
  // Runs before the page's own scripts at each navigation, so they find a browser without these
  // newer functions.
  await page.addInitScript(() => {
    for (const name of ["canParse", "parse"]) Reflect.deleteProperty(URL, name);
    Reflect.deleteProperty(AbortSignal, "any");
    Reflect.deleteProperty(Element.prototype, "checkVisibility");
  });
  await page.goto(`${dashboard.server.url}/organisation/demo-exhibitor`);
  expect(await page.getByText(/@paper-moon-records/).textContent()).toMatch(/^nora@/);
});

test("a volunteer's page opens with the sheet of the night that it is where they are", async () => {
  const { world } = dashboard.server;
  const timezoneId = "Pacific/Pago_Pago";
  // Today's date in the volunteer's time zone. `Date.parse` reads a date without a time as
  // midnight UTC, whatever zone the tests run in.
  const today = Date.parse(formatZonedDateTime(timezoneId, world.now()).slice(0, 10));
  const days = [today - DAY, today].map(toApiDay);
  // The same volunteer is put on a shift on both days, so the page has to choose between them. It
  // must ask for the earlier one, `days[0]`.
  for (const [index, day] of days.entries()) {
    const shift = shifts(world).all(({ eventId }) => eventId === "101")[index]!;
    Object.assign(shift, { starts_at: `${day} 18:00:00`, ends_at: `${day} 22:00:00` });
    putOnShift(world, shift, { person_kind: "volunteer", person_id: 2 });
  }
  const context = await dashboard.browser.newContext({ timezoneId });
  // Waiting starts before the page is opened; afterwards the request might already have gone by.
  const sheet = context.waitForEvent("request", (request) => request.url().includes("day-sheet"));
  await dashboard.open("/volunteer/demo", { context });
  expect(new URL((await sheet).url()).searchParams.get("day")).toBe(days[0]);
});

test("no page behind a link brings the dashboard along: scripts/build/code-groups.ts names what they share", async () => {
  const page = await dashboard.open("/approver/dem", { width: 380 });
  const heavy: string[] = [];
  // Reports are as large as the dashboard's own.
  const pages = areaRoutes.filter(({ path }) => isLinkPage(path) && !/^\/(recap|sales-tracking)/.test(path));
  for (const path of pages.map(addressOf)) {
    await page.goto(dashboard.server.url + path);
    await page.getByRole("heading", { level: 1 }).first().waitFor();
    // A new document starts with an empty list of entries, so these are the files of this page and
    // not of the one before.
    const files = await page.evaluate(() => performance.getEntriesByType("resource").map(({ name }) => name));
    if (files.some((file) => /assets\/(dashboard|frame)-/.test(file))) heavy.push(path);
  }
  expect(heavy).toEqual([]);
});

test("a hand-out desk weighs at most 260 kB until it is drawn", async () => {
  const page = await dashboard.open("/get-app", { width: 380 });
  await page.addInitScript(() => {
    const isDrawn = () => document.querySelector("main")?.textContent.includes("Scan a code");
    // Looks once per frame and sets the mark in the first one that shows the text. Until `main`
    // exists, `isDrawn` gives undefined, which counts as no.
    const look = () => (isDrawn() ? performance.mark("drawn") : requestAnimationFrame(look));
    look();
  });
  await page.goto(`${dashboard.server.url}/desk/demo`);
  await page.waitForFunction(() => performance.getEntriesByName("drawn").length);
  // Its dialogs and the camera's code come later.
  const files = await page.evaluate(() => {
    const drawnAt = performance.getEntriesByName("drawn")[0]!.startTime;
    // The document itself is listed under "navigation", not under "resource", and counts too. What
    // matters is the start: a file asked for before the mark is weighed even if it arrived later.
    const loaded = ["navigation", "resource"].flatMap((type) => performance.getEntriesByType(type));
    return loaded.filter(({ startTime }) => startTime < drawnAt).map(({ name }) => name);
  });
  const weigh = async (file: string) => {
    // `body` gives the content unpacked, so it is compressed here and the weight doesn't depend on
    // how the local server sends it.
    const body = await (await page.request.get(file)).body();
    // With the headers, as a browser counts them.
    return { file, bytes: brotliCompressSync(body).length + 300 };
  };
  const weights = await Promise.all(files.map(weigh));
  const list = weights.map(({ file, bytes }) => `${bytes} ${file}`).join("\n");
  const total = weights.reduce((sum, { bytes }) => sum + bytes, 0);
  expect(total, `The desk loads:\n${list}\n`).toBeLessThanOrEqual(DESK_LIMIT);
});

test("a steward whose phone scans passes sees on its screen who may go in", async () => {
  const page = await dashboard.openSignedIn("/event/101/management/desks?view=gate", { width: 380, height: 664 });
  await page.evaluate(() => {
    // The promise stays pending, so the camera neither starts nor fails, and the test needs no
    // device.
    navigator.mediaDevices.getUserMedia = () => new Promise(() => {});
  });
  await page.getByRole("button", { name: "Scan with the camera" }).click();
  // The code is typed, with Enter at its end, while the camera's view is open.
  await page.keyboard.type("PASS-101-31\n");
  const verdict = await page.getByText("Go in", { exact: true }).boundingBox();
  // 664 is the height of the window, so the whole verdict is seen without scrolling.
  expect(verdict!.y + verdict!.height).toBeLessThan(664);
});
