import { mkdirSync } from "node:fs";
import { chromium, type Browser, type BrowserContext, type Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, onTestFailed } from "vitest";
import { DEMO } from "../local-api/seed.ts";
import { start, type LocalServer, type ServerOptions } from "../local-api/server.ts";
import { findChromium } from "../scripts/install.mjs";

const quiet = [
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-sync",
  "--disable-quic",
  "--no-first-run",
];

export interface Dashboard {
  server: LocalServer;
  browser: Browser;
  /** A page of a browser of its own; what goes wrong in it is kept in `problems`. */
  open: (path?: string, options?: OpenOptions) => Promise<Page>;
  /** The same, signed in as the demo organiser or somebody else. */
  openSignedIn: (path?: string, options?: OpenOptions & { email?: string }) => Promise<Page>;
  problems: string[];
}

interface OpenOptions {
  /** Lets walkthroughs start by themselves; otherwise all of them count as seen in this page's browser. */
  walkthroughs?: boolean;
  context?: BrowserContext;
  width?: number;
  height?: number;
}

/** Runs in the page. The browser's own marks count for signed-out pages too, which the API's list would not. */
export function countWalkthroughsAsSeen(): void {
  const { getItem } = Storage.prototype;
  Storage.prototype.getItem = function (key) {
    return String(key).startsWith("__walkthrough_seen__:") ? "1" : getItem.call(this, key);
  };
}

/** The built dashboard with a fresh local API, for all tests of one file. */
export function useDashboard(options: ServerOptions = {}): Dashboard {
  const dashboard = { problems: [] as string[] } as Dashboard;

  beforeAll(async () => {
    dashboard.server = await start({ pages: process.env.PAGES_DIR ?? "dist", ...options });
    dashboard.browser = await chromium.launch({ executablePath: findChromium(), args: quiet });
  });
  // Not after the test that opened them, which may still want a picture of its failure.
  beforeEach(async () => {
    await Promise.all(dashboard.browser.contexts().map((context) => context.close()));
  });
  afterAll(async () => {
    await dashboard.browser?.close();
    await dashboard.server?.stop();
  });

  dashboard.open = async (path = "/", { context, walkthroughs = false, width = 1280, height = 800 } = {}) => {
    const page = await (context ?? (await dashboard.browser.newContext({ viewport: { width, height } }))).newPage();
    page.setDefaultTimeout(20_000);
    if (!walkthroughs) await page.context().addInitScript(countWalkthroughsAsSeen);
    page.on("pageerror", (error) => dashboard.problems.push(String(error.stack ?? error)));
    onTestFailed(async ({ task }) => {
      mkdirSync("shots", { recursive: true });
      await page.screenshot({ path: `shots/${task.name.replaceAll(/\W+/g, "-")}.png` }).catch(() => {});
    });
    await page.goto(dashboard.server.url + path);
    return page;
  };

  dashboard.openSignedIn = async (path = "/", { email = DEMO.email, ...rest } = {}) => {
    const { server, browser } = dashboard;
    const context =
      rest.context ??
      (await browser.newContext({ viewport: { width: rest.width ?? 1280, height: rest.height ?? 800 } }));
    const answer = await context.request.post(`${server.url}/api/auth`, { data: { email, password: DEMO.password } });
    if (!answer.ok()) throw new Error(`${email} could not sign in`);
    return dashboard.open(path, { ...rest, context });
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
  await page.getByRole("menuitem", { name: "Log out" }).click();
}
