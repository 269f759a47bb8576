// The assistant's tools for tabs. They act on the window that holds the driven tab.
import { setTimeout as pause } from "node:timers/promises";
import type { BrowserWindow, WebContents } from "electron";
import { DASHBOARD_ROOT, isAppAddress } from "../addresses";
import { activateTab, closeTab, openTabsBehind, tabOfPage, tabStateOf, windowOfTab } from "../tabs";
import { look, type ActionResult, type DrivenTab } from "./computer";
import { inPage, unlessClosed } from "./in-page";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";
import type { DESKTOP_TOOLS } from "./tool-definitions";

/**
 * What the assistant can put right, such as a bad path or tab id, comes back as `{ error }` for it
 * to read. A closed tab throws instead, in `windowOf`.
 */
type TabTool = (tab: DrivenTab, input: PlainRecord) => ActionResult | Promise<ActionResult>;

const LONGEST_LOAD_MS = 10_000;
const NO_PATH = { error: '`path` must be a dashboard-relative path starting with "/". Absolute URLs are rejected.' };
const STAYED = { error: "The page has unsaved changes, so the user is being asked whether to leave it." };
const NO_TAB = { error: "There is no such tab in this window. Take its id from desktop_list_tabs." };

/**
 * Keyed by the names in `DESKTOP_TOOLS`, so a tool that is defined there but not carried out here
 * is a type error.
 */
export const tabTools: Record<(typeof DESKTOP_TOOLS)[number]["name"], TabTool> = {
  desktop_list_tabs(tab) {
    const state = tabStateOf(windowOf(tab));
    return { summary: `${state.tabs.length} open`, data: { ...state } };
  },

  desktop_open_tab(tab, { path = "/" }) {
    const address = dashboardAddress(path);
    if (!address) return NO_PATH;
    // What the run asks stands in its own tab, which therefore stays in front.
    const [id] = openTabsBehind(windowOf(tab), [address.href]);
    return { summary: `opened ${id}`, data: { tab_id: id } };
  },

  desktop_switch_tab(tab, { tab_id }) {
    if (!isBeside(tab, tab_id)) return NO_TAB;
    activateTab(windowOf(tab), tab_id);
    return { summary: `switched to ${String(tab_id)}` };
  },

  desktop_close_tab(tab, { tab_id }) {
    // Comes before `isBeside`, because the run's own tab is in the window's list as well and would
    // pass that check.
    if (tabOfPage(tab.page)?.id === tab_id) return { error: "That is the tab this run works in; it stays open." };
    if (!isBeside(tab, tab_id)) return NO_TAB;
    if (!closeTab(windowOf(tab), tab_id)) return { error: "The user keeps that tab open: it has unsaved changes." };
    return { summary: `closed ${String(tab_id)}` };
  },

  // Goes through the page's own router where there is one, and loads the address only where there
  // is none. A move that the page refused is reported as an error, so the assistant doesn't take
  // the old page for the new one.
  async desktop_navigate(tab, { path }) {
    const address = dashboardAddress(path);
    if (!address) return NO_PATH;
    const { href, pathname, search, hash } = address;
    // Loading the page anew would take the panel with it, and the user could no longer follow the run.
    const outcome = await inPage(tab.page, pushRoute, pathname + search + hash);
    if (outcome === "stayed") return STAYED;
    if (outcome === "no router") await unlessClosed(tab.page, () => tab.page.loadURL(href));
    return arrived(tab, `navigate to ${pathname}`);
  },

  desktop_back(tab) {
    const { navigationHistory } = tab.page;
    if (!navigationHistory.canGoBack()) return { error: "There is no page to go back to." };
    return step(tab, "back", () => navigationHistory.goBack());
  },

  desktop_forward(tab) {
    const { navigationHistory } = tab.page;
    if (!navigationHistory.canGoForward()) return { error: "There is no page to go forward to." };
    return step(tab, "forward", () => navigationHistory.goForward());
  },

  desktop_reload(tab) {
    tab.page.reload();
    return arrived(tab, "reload");
  },
};

function dashboardAddress(path: unknown): URL | undefined {
  // `new URL` throws on what it can't parse, hence `canParse` first. Undefined stands for any path
  // that is not allowed, and the tools turn it into `NO_PATH`.
  if (typeof path !== "string" || !path.startsWith("/") || !URL.canParse(path, DASHBOARD_ROOT)) return undefined;
  // The check below reads the parsed path and not the text given, since parsing can bring such a
  // start about: "/..//host" comes out as "//host".
  const address = new URL(path, DASHBOARD_ROOT);
  // "//host" and "/\host" begin with a slash too, and name another site.
  return isAppAddress(address.href) && !/^\/[/\\]/.test(address.pathname) ? address : undefined;
}

function windowOf({ page }: DrivenTab): BrowserWindow {
  const window = windowOfTab(page);
  if (!window) throw new Error("The tab was closed.");
  return window;
}

/**
 * Looks at the driven tab's window only, so the id of a tab in another window counts as unknown.
 * The run's own tab is found too.
 */
const isBeside = (tab: DrivenTab, tabId: unknown): boolean =>
  tabStateOf(windowOf(tab)).tabs.some(({ id }) => id === tabId);

/** Runs in the page, whose assistant panel lends its router. */
async function pushRoute(path: string): Promise<"no router" | "moved" | "stayed"> {
  // This body runs in the page, so it can use its argument and the page's globals, but none of
  // this module's constants or imports.
  const router = Reflect.get(window, "__ksRouter");
  if (typeof router?.push !== "function") return "no router";
  const { href } = location;
  await router.push(path);
  // "stayed" needs both: the address is unchanged, and the path asked for another one. Going to
  // the page that is already open therefore counts as "moved".
  return location.href === href && new URL(path, href).href !== href ? "stayed" : "moved";
}

async function step(tab: DrivenTab, summary: string, take: () => void): Promise<ActionResult> {
  const { navigationHistory } = tab.page;
  // Read before `take()`, to compare with the place afterwards. If the index hasn't moved once the
  // page has settled, the page was not left and the new look at it is dropped for `STAYED`.
  const place = navigationHistory.getActiveIndex();
  take();
  const result = await arrived(tab, summary);
  return navigationHistory.getActiveIndex() === place ? STAYED : result;
}

async function arrived(tab: DrivenTab, summary: string): Promise<ActionResult> {
  const giveUpAt = Date.now() + LONGEST_LOAD_MS;
  // Waits before it asks, because a load that was just set going may not show yet. It then asks
  // every 300 ms until the load ends or ten seconds are over, and looks at the page either way. An
  // aborted run makes the pause reject, which ends the tool.
  do await pause(300, undefined, { signal: tab.signal });
  while (isLoading(tab.page) && Date.now() < giveUpAt);
  return look(tab, summary);
}

/**
 * `isDestroyed` comes first, since other calls on a destroyed page throw.
 */
const isLoading = (page: WebContents): boolean => !page.isDestroyed() && page.isLoadingMainFrame();
