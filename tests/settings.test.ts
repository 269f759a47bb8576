// What a deployment switches on by its settings: a partner's domain, maintenance, and the outside services.
import type { Page } from "playwright-core";
import { afterEach, describe, expect, test } from "vitest";
import { button, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();
const DOOR_STAFF = "jonas@door.example";

/**
 * Without its own timeout, expect.poll gives up after one second. Titles, alerts and reports here
 * follow a page load or an outside script, so those polls get ten seconds.
 */
const patiently = { timeout: 10_000 };
/**
 * The exact name matters because Playwright otherwise matches any part of a name, in any case, and
 * a page here holds several navigations.
 */
const linksOf = (page: Page, name: string) => page.getByRole("navigation", { name, exact: true }).getByRole("link");
const heading = (page: Page, name: string) => page.getByRole("heading", { level: 1, name });

/** A browser whose boot page carries these settings, and in which the named addresses answer as given. */
async function browserWith(settings: Record<string, string>, files: Record<string, string | object> = {}) {
  // Each call makes its own context, so the settings and routes of one test can't reach another.
  const context = await dashboard.browser.newContext();
  // The real boot page is fetched before the route below exists, and requests made through
  // context.request don't pass through routes anyway. The copy is then reused for every page load
  // in this context.
  const bootPage = await (await context.request.get(dashboard.server.url)).text();
  await context.route("**/*", (route) => {
    // Only the path is compared, not host or query, so "/help.js?key=k" is answered by the entry
    // "/help.js".
    const file = files[new URL(route.request().url()).pathname];
    // A string goes out as it stands, such as a script, and an object as JSON.
    if (file) return route.fulfill(typeof file === "string" ? { body: file } : { json: file });
    // Whatever is neither a named file nor a page load goes on to the server. Playwright tries the
    // newest route first, so a route that a test adds after this call gets a request before this
    // handler does.
    if (!route.request().isNavigationRequest()) return route.fallback();
    // Everything between the opening tag and the next "<" is replaced, so the settings given here
    // are the whole set and nothing of the server's own remains. $1 puts the matched tag back.
    const body = bootPage.replace(/(id="app-config">)[^<]*/, `$1${JSON.stringify(settings)}`);
    return route.fulfill({ contentType: "text/html", body });
  });
  return context;
}

// The list of problems is shared by all tests here. Pages are closed first, so what they report
// until then still counts, and splice empties the list so that one test's problems don't fail the
// next.
afterEach(async () => {
  await dashboard.closePages();
  if (dashboard.problems.length) throw new Error(dashboard.problems.splice(0).join("\n"));
});

describe("a partner's domain", () => {
  // Both flags are off for a closed page. The check-in entry below turns off only
  // alwaysDisplaySection, and its menu entry stays.
  const closed = { appearance: { alwaysDisplaySection: false, displaySection: false } };
  // Texts for a route win over those under "*". The invitations page is titled "… - Guest desk",
  // while Delegations, which has no entry of its own, falls back to "… - Quillhaven Ticketing".
  const partner = {
    global: { appearance: { fontFamily: "Georgia" } },
    "*": {
      domain: "quillhaven",
      appearance: { assets: { headerLogo: "/resources/images/vl-logo.svg" }, icons: { favicon: "/partner.ico" } },
      messages: { documentTitle: "{page} - Quillhaven Ticketing", copyright: "Quillhaven" },
    },
    "/marketplace": closed,
    "/event/:id/orders": closed,
    "/event/:id/site": closed,
    "/event/:id/invitations": { messages: { documentTitle: "{page} - Guest desk" } },
    "/event/:id/checkin": {
      appearance: { alwaysDisplaySection: false },
      messages: { permissionDeniedHeader: "Managers only" },
    },
  };
  // Further settings are merged with the partner's address, so a test can combine the domain with,
  // say, maintenance.
  const onDomain = (more = {}) =>
    browserWith({ WHITE_LABEL_URL: "/partner.json", ...more }, { "/partner.json": partner });

  test("wears the partner's logo, icon, typeface and titles", async () => {
    const page = await dashboard.openSignedIn("/event/101/invitations", { context: await onDomain() });
    const logo = page.getByRole("img", { name: "Quillhaven" });
    expect(await logo.getAttribute("src")).toBe("/resources/images/vl-logo.svg");
    expect(await page.locator("#favicon").getAttribute("href")).toBe("/partner.ico");
    expect(await logo.evaluate((element) => getComputedStyle(element).fontFamily)).toMatch(/^Georgia/);
    await expect.poll(() => page.title(), patiently).toMatch(/Winter Lights.* - Guest desk$/);
    // Moving on inside the app, without a new page load, shows that the title is chosen anew for
    // each route.
    await linksOf(page, "Pages of this section").getByText("Delegations").click();
    await expect.poll(() => page.title(), patiently).toMatch(/Winter Lights.* - Quillhaven Ticketing$/);
  });

  test("offers no menu entry that leads to a closed page", async () => {
    const page = await dashboard.openSignedIn("/event/101/orders", { context: await onDomain() });
    await heading(page, "Permission denied").waitFor();
    // Orders is closed, so the section's link has to lead to a page that is still open, here the
    // invitations.
    await linksOf(page, "Sections").getByText("Interact").click();
    await page.waitForURL("**/event/101/invitations");
    const offered = () => page.getByRole("navigation").locator("a").allTextContents();
    // Waiting for an entry that must be there comes first: a menu not drawn yet would pass the
    // next check with an empty list.
    await expect.poll(offered).toContain("Check-in");
    expect((await offered()).filter((name) => ["Orders", "Website", "Marketplace"].includes(name))).toEqual([]);
  });

  test("refuses a page to a role in the partner's words", async () => {
    const page = await dashboard.openSignedIn("/event/101/checkin", { context: await onDomain(), email: DOOR_STAFF });
    expect(await page.getByRole("heading", { level: 1 }).innerText()).toBe("Managers only");
  });

  test("opens nothing when its configuration can't be read", async () => {
    // No file is given for this address, so the request reaches the server, which has to fail it.
    // The app must then show neither its own look nor any navigation.
    const context = await browserWith({ WHITE_LABEL_URL: "/api/no-such-partner" });
    const page = await dashboard.openSignedIn("/events", { context });
    await heading(page, "Something went wrong").waitFor();
    expect(await page.getByRole("navigation").count()).toBe(0);
  });

  test("keeps its name and icon during maintenance", async () => {
    const page = await dashboard.open("/", { context: await onDomain({ MAINTENANCE: "true" }) });
    await heading(page, "We'll be back soon").waitFor();
    // With no page to name, the title loses its first part: "{page} - Quillhaven Ticketing"
    // becomes "Quillhaven Ticketing".
    await expect.poll(() => page.title(), patiently).toBe("Quillhaven Ticketing");
    expect(await page.locator("#favicon").getAttribute("href")).toBe("/partner.ico");
  });
});

test("during maintenance there is only the notice, and the help desk on request", async () => {
  const context = await browserWith(
    { MAINTENANCE: "true", MAINTENANCE_UNTIL: "6 pm", KSR_PUBLIC_ZENDESK_KEY: "k", HELP_DESK_SCRIPT: "/help.js" },
    { "/help.js": "window.zE = (...call) => (document.title = call.join(' '))" },
  );
  const page = await dashboard.openSignedIn("/events", { context });
  await page.getByText("6 pm").waitFor();
  expect(await page.locator("#ze-snippet, #ks-boot-loader, nav").count()).toBe(0);
  // Two quick clicks must still add one script. A second #ze-snippet would make the last check
  // throw, since getAttribute accepts a single match only.
  await button(page, "Help").dblclick();
  await expect.poll(() => page.title(), patiently).toBe("messenger open");
  expect(await page.locator("#ze-snippet").getAttribute("src")).toBe("/help.js?key=k");
});

test("the help desk's button never lies over the button that saves", async () => {
  const context = await browserWith({ KSR_PUBLIC_ZENDESK_KEY: "k" });
  const page = await dashboard.openSignedIn("/brand/10/details", { context });
  await page.setViewportSize({ width: 390, height: 800 });
  await button(page, "Help").waitFor();
  await page.getByRole("main").getByRole("textbox").first().fill("Lantern Hall & Garden");
  // The box is measured after the edit and in viewport coordinates, which elementFromPoint expects
  // as well.
  const save = await button(page, "Save").boundingBox();
  // elementFromPoint returns the topmost element at the middle of the button. If the help button
  // covered that point, the text found would be "Help".
  const found = await page.evaluate(
    ({ x, y, width, height }) => document.elementFromPoint(x + width / 2, y + height / 2)?.closest("button")?.innerText,
    save!,
  );
  expect(found).toBe("Save");
});

test.each([390, 820])("nor over the website editor's last section, in a window of %i px", async (width) => {
  const context = await browserWith({ KSR_PUBLIC_ZENDESK_KEY: "k" });
  const page = await dashboard.openSignedIn("/brand/10/websites/1", { context });
  await page.setViewportSize({ width, height: 800 });
  await button(page, "Help").waitFor();
  const settings = page.locator("[data-walkthrough=site-rail-settings]");
  const isFree = await settings.evaluate((element) => {
    const bar = element.closest("nav")!;
    // The browser cuts scrollLeft down to the largest possible value, so this scrolls to the very
    // end. The item is measured only afterwards, as scrolling moves it.
    bar.scrollLeft = bar.scrollWidth;
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isFree).toBe(true);
});

test("the tag manager loads once, and finds consent denied before its own start", async () => {
  const context = await browserWith(
    { GTM_CONTAINER_ID: "GTM-1", TAG_MANAGER_SCRIPT: "/tags.js" },
    {
      "/tags.js":
        "document.body.dataset.tags = dataLayer.flatMap((each) => each.event ?? each[2].ad_storage ?? []).join()",
    },
  );
  const page = await dashboard.openSignedIn("/events", { context });
  expect(await page.locator("body[data-tags]").getAttribute("data-tags")).toBe("denied,denied,gtm.js");
  await linksOf(page, "Main menu").getByText("Tours").click();
  await page.waitForURL("**/tours");
  expect(await page.locator('script[src="/tags.js?id=GTM-1"]').count()).toBe(1);
});

test.each(["/promo-code-sales?token=winter-newsletter", "/Approver/demo"])(
  "the tag manager isn't told of the private link %s",
  async (path) => {
    const context = await browserWith(
      { GTM_CONTAINER_ID: "GTM-1", TAG_MANAGER_SCRIPT: "/tags.js" },
      { "/tags.js": "1" },
    );
    const page = await dashboard.open(path, { context });
    await page.getByRole("heading", { level: 1 }).waitFor();
    // A script added late would slip past an immediate count, so the network has to fall quiet
    // first.
    await page.waitForLoadState("networkidle");
    expect(await page.locator('script[src^="/tags.js"]').count()).toBe(0);
  },
);

test("a booking widget that fails to load says so, and the next click books the call", async () => {
  const context = await browserWith(
    { MEETING_BOOKING_SCRIPT: "/booking.js", MEETING_BOOKING_ACCOUNT: "house", MEETING_BOOKING_FIELD: "topic" },
    {
      "/booking.js": "window.ChiliPiper = { submit: (...call) => (document.body.dataset.call = JSON.stringify(call)) }",
    },
  );
  // Being newer, this route takes the first request and aborts it. After that one time it is gone,
  // and the retry gets the stub.
  await context.route("**/booking.js", (route) => route.abort(), { times: 1 });
  const page = await dashboard.openSignedIn("/events", { context });
  const alerts: string[] = [];
  // With a listener in place Playwright no longer closes dialogs itself, and an open one blocks
  // the page. The message is noted after the dismissal, so the second click finds the page free.
  page.on("dialog", (dialog) => void dialog.dismiss().then(() => alerts.push(dialog.message())));
  await button(page, "Book a training call").click();
  await expect.poll(() => alerts, patiently).toHaveLength(1);

  await button(page, "Book a training call").click();
  const call = await page.locator("body[data-call]").getAttribute("data-call");
  // Extra properties in the lead are allowed, but the arguments must be these three. The lead's
  // key "topic" comes from MEETING_BOOKING_FIELD.
  expect(JSON.parse(call ?? "")).toMatchObject([
    "house",
    "onboarding-router",
    { trigger: "InAppButton", lead: { PersonEmail: "mara@lanternhall.example", PersonFirstName: "Mara", topic: "" } },
  ]);
});

describe("error reports", () => {
  // Collects the bodies of all requests to the reporting host, and returns once a first known text
  // has arrived, so reporting is at work before a test goes on.
  async function openReporting(path: string) {
    const reports: string[] = [];
    const context = await browserWith({ SENTRY_DSN: "https://public@reports.example/1" });
    await context.route("https://reports.example/**", (route) => {
      reports.push(route.request().postData() ?? "");
      return route.fulfill({ json: {} });
    });
    // Every page load is then among the traced ones.
    await context.addInitScript(() => {
      // The original function is taken out first, or the new one would call itself without end. A
      // draw of 0.73 becomes 0.0073: below 0.01, yet still different from call to call.
      const { random } = Math;
      Math.random = () => random() / 100;
    });
    const page = await dashboard.open(path, { context });
    const sent = () => reports.join("\n");
    await expect.poll(sent, patiently).toContain("i18n: language auto-detected");
    return { page, sent };
  }

  test("carry a fault and the session it spoilt, but not the noise that is known", async () => {
    const { page, sent } = await openReporting("/signin");
    // The known noise is raised first, so once the real fault has arrived, the noise has had its
    // chance to be sent.
    await page.evaluate(() => ["Network Error", "A real fault"].forEach((text) => reportError(new Error(text))));
    await expect.poll(sent, patiently).toContain("A real fault");
    expect(sent()).not.toContain('"value":"Network Error"');
    await expect.poll(sent, patiently).toContain('"type":"session"');
    // The faults were raised on purpose, and afterEach would throw for anything they left in the
    // list.
    dashboard.problems.length = 0;
  });

  test.each([
    "/invitation?token=s3cret",
    "/reset-password?token=s3cret&email=s3cret@mail.example",
    "/signin?next=%2Finvitation%3Ftoken%3Ds3cret",
    "/passkeys/add#enrollment=s3cret",
    `/organiser-setup/${"a".repeat(64)}/payout#payout=s3cret`,
  ])("never carry the secret of %s, in a fault or in a trace", async (path) => {
    const { sent } = await openReporting(path);
    // The trace comes later than the first report, so the search has to wait for it. A match takes
    // up to 120 characters before the secret along, which shows in a failure where it leaked.
    await expect.poll(sent, { timeout: 20_000 }).toContain("pageload");
    expect(sent().match(/.{0,120}s3cret.{0,20}/g)).toBeNull();
  });
});
