import { mkdirSync } from "node:fs";
import type { Browser, BrowserContext, Locator, Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, beforeEach, expect, onTestFailed } from "vitest";
import { DEMO } from "../local-api/seed.ts";
import { start, type LocalServer, type ServerOptions } from "../local-api/server.ts";
import type { World } from "../local-api/world.ts";
import { countWalkthroughsAsSeen, launchBrowser, MISSING_TEXT } from "./browser.ts";
import { KeptContext } from "./kept-context.ts";

export const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole("button", { name, exact: true });
export const press = (within: Page | Locator, name: string | RegExp): Promise<void> => button(within, name).click();

export interface Dashboard {
  server: LocalServer;
  browser: Browser;
  /** A page with cookies and storage of its own; what goes wrong in it is kept in `problems`. */
  open: (path?: string, options?: OpenOptions) => Promise<Page>;
  /** The same, signed in as the demo organiser or somebody else. */
  openSignedIn: (path?: string, options?: OpenOptions & { email?: string }) => Promise<Page>;
  /** Closes all pages and forgets what they stored. It happens by itself before each test. */
  closePages: () => Promise<void>;
  problems: string[];
}

interface OpenOptions {
  /** Lets walkthroughs start by themselves; otherwise all of them count as seen in this page's browser. */
  walkthroughs?: boolean;
  context?: BrowserContext;
  width?: number;
  height?: number;
}

interface DashboardOptions extends ServerOptions {
  /** Takes the whole Chromium, at twice the cost: the headless shell has no PDF viewer. */
  wholeBrowser?: boolean;
  /** Adds to the world that the tests begin with. */
  seed?: (world: World) => void;
}

/** The built dashboard with a fresh local API, for all tests of one file. */
export function useDashboard({ wholeBrowser, seed, ...options }: DashboardOptions = {}): Dashboard {
  const dashboard = { problems: [] as string[] } as Dashboard;
  const missingTexts: string[] = [];
  let kept: KeptContext;

  async function startServer(port?: number) {
    dashboard.server = await start({ pages: process.env.PAGES_DIR, ...options, port });
    seed?.(dashboard.server.world);
  }

  beforeAll(async () => {
    [, dashboard.browser] = await Promise.all([startServer(), launchBrowser({ wholeBrowser })]);
    kept = new KeptContext(dashboard.browser, dashboard.server.url);
  });
  // Not after the test that opened them, which may still want a picture of its failure.
  beforeEach(async ({ task }) => {
    await dashboard.closePages();
    if (!task.result?.retryCount) return;
    // A second try finds a fresh world at the same address, and not the problems of the first.
    await dashboard.server.stop();
    await startServer(Number(new URL(dashboard.server.url).port));
    dashboard.problems.length = 0;
  });
  afterEach(() => void expect(missingTexts.splice(0)).toEqual([]));
  afterAll(async () => {
    await dashboard.browser?.close();
    await dashboard.server?.stop();
  });

  async function contextFor({ context, walkthroughs, width = 1280, height = 800 }: OpenOptions) {
    const viewport = { width, height };
    const free = context || walkthroughs ? undefined : await kept.take();
    const chosen = context ?? free ?? (await dashboard.browser.newContext({ viewport, reducedMotion: "reduce" }));
    if (!walkthroughs && !kept.is(chosen)) await chosen.addInitScript(countWalkthroughsAsSeen);
    return chosen;
  }

  async function openIn(context: BrowserContext, path: string, { width = 1280, height = 800 }: OpenOptions) {
    const page = await context.newPage();
    if (kept.is(context)) await page.setViewportSize({ width, height });
    page.setDefaultTimeout(20_000);
    page.on("pageerror", (error) => dashboard.problems.push(String(error.stack ?? error)));
    page.on("console", (line) => line.text().startsWith(MISSING_TEXT) && missingTexts.push(line.text()));
    onTestFailed(async ({ task }) => {
      mkdirSync("shots", { recursive: true });
      await page.screenshot({ path: `shots/${task.name.replaceAll(/\W+/g, "-")}.png` }).catch(() => {});
    });
    await page.goto(dashboard.server.url + path);
    return page;
  }

  dashboard.open = async (path = "/", how = {}) => openIn(await contextFor(how), path, how);

  dashboard.openSignedIn = async (path = "/", { email = DEMO.email, ...how } = {}) => {
    const context = await contextFor(how);
    const data = { email, password: DEMO.password };
    const answer = await context.request.post(`${dashboard.server.url}/api/auth`, { data });
    if (!answer.ok()) throw new Error(`${email} could not sign in`);
    return openIn(context, path, how);
  };

  dashboard.closePages = async () => {
    const others = dashboard.browser.contexts().filter((context) => !kept.is(context));
    await Promise.all([kept.clear(), ...others.map((context) => context.close())]);
  };

  return dashboard;
}

/** Signs in on the sign-in page that the page shows, as a person would. */
export async function signInThroughForm(page: Page, email = DEMO.email, password = DEMO.password): Promise<void> {
  await page.getByLabel("Email", { exact: true }).fill(email);
  await page.getByLabel("Password", { exact: true }).fill(password);
  await page.getByRole("button", { name: "Sign in", exact: true }).click();
}

export async function signOutThroughMenu(page: Page): Promise<void> {
  await page.locator("button.account-row").click();
  await page.getByRole("menuitem", { name: "Sign out" }).click();
}
