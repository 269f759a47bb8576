// The assistant's tools for tabs. They act on the window that holds the driven tab.
import { setTimeout as pause } from "node:timers/promises";
import type { BrowserWindow, WebContents } from "electron";
import { DASHBOARD_ROOT, isAppAddress } from "../addresses";
import { activateTab, closeTab, createTab, tabOfPage, tabStateOf, windowOfTab } from "../tabs";
import { look, type ActionResult, type DrivenTab } from "./computer";
import { inPage, unlessClosed } from "./in-page";
import type { PlainRecord } from "./run-records";
import type { DESKTOP_TOOLS } from "./tool-definitions";

type TabTool = (tab: DrivenTab, input: PlainRecord) => ActionResult | Promise<ActionResult>;

const LONGEST_LOAD_MS = 10_000;

export const tabTools: Record<(typeof DESKTOP_TOOLS)[number]["name"], TabTool> = {
  desktop_list_tabs(tab) {
    const state = tabStateOf(windowOf(tab));
    return { summary: `${state.tabs.length} open`, data: { ...state } };
  },

  desktop_open_tab(tab, { path = "/" }) {
    const { id } = createTab(windowOf(tab), dashboardAddress(path).href);
    return { summary: `opened ${id}`, data: { tab_id: id } };
  },

  desktop_switch_tab(tab, { tab_id }) {
    activateTab(windowWith(tab, tab_id), tab_id);
    return { summary: `switched to ${String(tab_id)}` };
  },

  desktop_close_tab(tab, { tab_id }) {
    if (tabOfPage(tab.page)?.id === tab_id) return { error: "That is the tab this run works in; it stays open." };
    closeTab(windowWith(tab, tab_id), tab_id);
    return { summary: `closed ${String(tab_id)}` };
  },

  async desktop_navigate(tab, { path }) {
    const { href, pathname, search, hash } = dashboardAddress(path);
    // Loading the page anew would take the panel with it, and the user could no longer follow the run.
    const isRouted = await inPage(tab.page, pushRoute, pathname + search + hash);
    if (!isRouted) await unlessClosed(tab.page, () => tab.page.loadURL(href));
    return arrived(tab, `navigate to ${pathname}`);
  },

  desktop_back(tab) {
    if (!tab.page.navigationHistory.canGoBack()) return { error: "There is no page to go back to." };
    tab.page.navigationHistory.goBack();
    return arrived(tab, "back");
  },

  desktop_forward(tab) {
    if (!tab.page.navigationHistory.canGoForward()) return { error: "There is no page to go forward to." };
    tab.page.navigationHistory.goForward();
    return arrived(tab, "forward");
  },

  desktop_reload(tab) {
    tab.page.reload();
    return arrived(tab, "reload");
  },
};

function dashboardAddress(path: unknown): URL {
  // "//host" and "/\host" begin with a slash too, and name another site.
  const isPath = typeof path === "string" && /^\/(?![/\\])/.test(path) && URL.canParse(path, DASHBOARD_ROOT);
  const address = isPath ? new URL(path, DASHBOARD_ROOT) : undefined;
  if (address && isAppAddress(address.href) && !/^\/[/\\]/.test(address.pathname)) return address;
  throw new Error('`path` must be a dashboard-relative path starting with "/". Absolute URLs are rejected.');
}

function windowOf({ page }: DrivenTab): BrowserWindow {
  const window = windowOfTab(page);
  if (!window) throw new Error("The tab was closed.");
  return window;
}

function windowWith(tab: DrivenTab, tabId: unknown): BrowserWindow {
  const window = windowOf(tab);
  if (tabStateOf(window).tabs.some(({ id }) => id === tabId)) return window;
  throw new Error(`There is no tab ${String(tabId)} in this window. Take its id from desktop_list_tabs.`);
}

/** Runs in the page, whose assistant panel lends its router. */
function pushRoute(path: string): boolean {
  const router = Reflect.get(window, "__ksRouter");
  if (typeof router?.push !== "function") return false;
  router.push(path);
  return true;
}

async function arrived(tab: DrivenTab, summary: string): Promise<ActionResult> {
  const giveUpAt = Date.now() + LONGEST_LOAD_MS;
  do await pause(300, undefined, { signal: tab.signal });
  while (isLoading(tab.page) && Date.now() < giveUpAt);
  return look(tab, summary);
}

const isLoading = (page: WebContents): boolean => !page.isDestroyed() && page.isLoading();
