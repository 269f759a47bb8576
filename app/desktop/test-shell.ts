// The whole shell in a test: bundled for the stand-in, run in the test's own process, over Chromium and a local API.
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, symlinkSync } from "node:fs";
import { createServer, type RequestListener } from "node:http";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import type { BrowserWindow, WebContents } from "electron";
import type { Page } from "playwright-core";
import { onTestFinished, vi } from "vitest";
import { type LocalServer, outsideSettings, start } from "../../local-api/server.ts";
import { findChromium } from "../../scripts/install.mjs";
import { countWalkthroughsAsSeen } from "../../tests/browser.ts";
import { signInThroughForm } from "../../tests/dashboard.ts";
import { buildShell, localSettings, type ShellBuild } from "./build.mjs";
import type { MachineSetup } from "./stand-in/machine";
import { TestClock } from "./test-clock";

// Each test starts a Chromium, and a process for every page.
vi.setConfig({ testTimeout: 120_000 });
const PATIENCE = 45_000;

type Bundle = typeof import("./stand-in/run");

export interface TestTab {
  /** The shell's side of the tab. */
  contents: WebContents;
  /** Chromium's side, to use it as a user does. */
  page: Page;
}

export interface ShellOptions
  extends
    Pick<ShellBuild, "settings" | "signInSettings">,
    Partial<Pick<MachineSetup, "isPackaged" | "hasProtectedStorage" | "playedOrigins" | "userData">> {
  /** The folder of the pages; the built dashboard when none is given. */
  pages?: string;
  /** The API; a fresh local one when none is given. */
  server?: LocalServer;
}

/** One small page with links, a picture and a field, titled by its path: for tests of the shell alone. */
export const PLAIN_PAGES = join(import.meta.dirname, "test-pages");

/** Waits for something to hold, however busy the machine is. */
export const until = <Result>(check: () => Result | Promise<Result>): Promise<Result> =>
  vi.waitFor(check, { timeout: PATIENCE, interval: 20 });

/** A folder that is removed after the test. */
export function scratchFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "shell-test-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));
  return folder;
}

/** A server on this machine for the running test; answers its origin. */
export async function serve(answer: RequestListener): Promise<string> {
  const server = createServer(answer).listen(0, "127.0.0.1");
  await once(server, "listening");
  onTestFinished(() => {
    server.close();
    server.closeAllConnections();
  });
  const address = server.address();
  return `http://127.0.0.1:${typeof address === "object" ? address?.port : address}`;
}

/** Starts the shell for the running test, which it ends with. Answers once the first tab has loaded. */
export async function startShell(options: ShellOptions = {}): Promise<TestShell> {
  const { pages = process.env.PAGES_DIR ?? "dist", settings, signInSettings, server: given, ...machine } = options;
  const server = given ?? (await start({ pages }));
  if (!given) onTestFinished(() => server.stop());
  const userData = machine.userData ?? scratchFolder();

  // Among the packages Node itself loads the bundle, and finds what it leaves out.
  mkdirSync("node_modules/.cache", { recursive: true });
  const appPath = resolve(mkdtempSync("node_modules/.cache/shell-"));
  onTestFinished(() => rmSync(appPath, { recursive: true }));
  symlinkSync(resolve(pages), join(appPath, "dist-desktop"));
  const local = localSettings(server.url, outsideSettings);
  await buildShell(appPath, {
    onStandIn: true,
    settings: { ...local.settings, ...settings },
    signInSettings: { ...local.signInSettings, ...signInSettings },
    intro: "const { setTimeout, setInterval, clearTimeout, clearInterval } = globalThis.shellTimers;",
  });

  const clock = new TestClock();
  Object.assign(globalThis, { shellTimers: clock.timers });
  const bundle: Bundle = await import(pathToFileURL(join(appPath, "main.mjs")).href);
  const shell = new TestShell(bundle, server, userData, clock);
  await bundle.runShell({ chromium: findChromium(), hasNetwork: false, ...machine, userData });
  onTestFinished(() => shell.quit());
  await shell.tab();
  return shell;
}

export class TestShell {
  /** The runtime as the shell sees it. */
  readonly runtime: Bundle["runtime"];
  /** What the system was asked to show, and what its user answers next. */
  readonly desk: Bundle["desk"];
  readonly #ended: Promise<unknown>;

  constructor(
    private readonly bundle: Bundle,
    readonly server: LocalServer,
    readonly userData: string,
    readonly clock: TestClock,
  ) {
    this.runtime = bundle.runtime;
    this.desk = bundle.desk;
    this.#ended = new Promise((ended) => this.runtime.app.once("quit", ended));
  }

  /** An open window, by the order of their opening. */
  window(index = 0): BrowserWindow {
    const window = this.runtime.BrowserWindow.getAllWindows()[index];
    if (!window) throw new Error(`There is no window ${index}`);
    return window;
  }

  /** The pages of a window's tabs in the order of their opening, and whether each is the one that shows. */
  views(window = this.window()): { contents: WebContents; isShown: boolean }[] {
    return window.contentView.children
      .filter((view) => view instanceof this.runtime.WebContentsView)
      .map((view) => ({ contents: view.webContents, isShown: view.getVisible() }));
  }

  /** The tab that a window shows, once it has loaded. */
  async tab(window?: BrowserWindow): Promise<TestTab> {
    const contents = await until(() => {
      const shown = this.views(window).find(({ isShown }) => isShown)?.contents;
      if (!shown?.getURL() || shown.isLoadingMainFrame()) throw new Error("No tab has loaded");
      return shown;
    });
    const page = await this.#pageOf(contents);
    // For the page as it is, and for every later load of it. It may be on its way to another just now.
    await page.addInitScript(countWalkthroughsAsSeen);
    await page.evaluate(countWalkthroughsAsSeen).catch(() => {});
    return { contents, page };
  }

  strip(window = this.window()): Promise<Page> {
    return this.#pageOf(window.webContents);
  }

  /** The titles in a window's strip, with a star before that of the tab in front. */
  async titles(window?: BrowserWindow): Promise<string[]> {
    const tabs = (await this.strip(window)).getByRole("tab");
    return tabs.evaluateAll((all) =>
      all.map((tab) => (tab.ariaSelected === "true" ? "*" : "") + tab.textContent.trim()),
    );
  }

  async openTab(): Promise<TestTab> {
    this.chooseFromMenu("New Tab");
    return this.tab(this.runtime.BrowserWindow.getFocusedWindow() ?? undefined);
  }

  /** An item of the application's menu, by its label or its keys. */
  chooseFromMenu(labelOrKeys: string): void {
    this.desk.menuBar?.choose(labelOrKeys);
  }

  /** The address at which a browser shows the shell's windows. */
  screen(): Promise<string> {
    return this.bundle.serveScreen();
  }

  async quit(): Promise<void> {
    this.runtime.app.quit();
    await this.#ended;
    this.clock.stop();
  }

  async #pageOf(contents: WebContents): Promise<Page> {
    const page = await this.bundle.chromiumPage(contents);
    page.setDefaultTimeout(PATIENCE);
    return page;
  }
}

/** Signs the demo organiser in on the sign-in page, and waits for their events. */
export async function signIn({ page }: TestTab): Promise<void> {
  await signInThroughForm(page);
  await page.getByText("The Velvet Foxes").first().waitFor();
}
