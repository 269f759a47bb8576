// The tabs of every window: which there are, in which order, and which one shows.
import { app, autoUpdater, type BrowserWindow, WebContentsView, type WebContents } from "electron";
import { DASHBOARD_ROOT } from "./addresses";
import { isDriven } from "./driven-pages";
import { rememberTabs, saveTabs } from "./open-tabs";
import { admitTab, tellStrip } from "./page-channels";
import type { LeaveQuestion, TabState } from "./records";
import {
  goBack,
  goForward,
  loadPage,
  mayLoseChanges,
  navStateOf,
  tabTitle,
  wireTabHistory,
  wireTabPage,
} from "./tab-page";

/** Height of the tab strip above the pages; the strip's own style sheet has the same figure. */
const STRIP_HEIGHT = 40;

interface Tab {
  readonly id: string;
  readonly view: WebContentsView;
  /** Kept apart, since a view forgets its page once that is gone. */
  readonly page: WebContents;
  title: string;
  url: string;
  /** There while closing the tab would lose input. */
  leaveQuestion: LeaveQuestion | null;
  /** The assistant's run in it has asked its user something. */
  isAsking: boolean;
}

interface TabWindow {
  readonly window: BrowserWindow;
  readonly tabs: Tab[];
  activeTabId: string | null;
}

interface TabConfiguration {
  /** The bridge script that places `desktop` in the pages. */
  preloadPath: string;
  /** Called with the page of every new tab before it loads anything. */
  onNewPage: (page: WebContents) => void;
}

/** The one used last comes last. */
const tabWindows = new Map<number, TabWindow>();
let configuration: TabConfiguration | undefined;
let lastTabNumber = 0;
/** The windows then close one after the other, and the tabs of all are to come back. */
let isQuitting = false;

export function configureTabs(given: TabConfiguration): void {
  configuration = given;
  const quit = (): void => {
    keepTabs();
    saveTabs();
    isQuitting = true;
  };
  app.on("before-quit", quit);
  // An update closes the windows first.
  autoUpdater.on("before-quit-for-update", quit);
}

export function registerTabWindow(window: BrowserWindow): void {
  const id = window.id;
  const record: TabWindow = { window, tabs: [], activeTabId: null };
  tabWindows.set(id, record);

  const layOut = (): void => layOutTabs(record);
  window.on("resize", layOut);
  window.on("enter-full-screen", layOut);
  window.on("leave-full-screen", layOut);

  // The keyboard belongs in the page, and would come back to the strip, which is the window's own.
  window.on("focus", () => {
    tabWindows.delete(id);
    tabWindows.set(id, record);
    focusPage(window);
  });

  // The side buttons of a mouse, and the keys of some keyboards.
  window.on("app-command", (_event, command) => {
    const page = activeTabPage(window);
    if (page && command === "browser-backward") goBack(page);
    if (page && command === "browser-forward") goForward(page);
  });

  window.on("close", (event) => {
    if (record.tabs.every((tab) => mayClose(record, tab))) return;
    event.preventDefault();
    isQuitting = false;
    keepTabs();
  });
  window.on("closed", () => {
    tabWindows.delete(id);
    for (const { page } of record.tabs) closePage(page);
    keepTabs();
  });
}

export function createTab(window: BrowserWindow, url: string = DASHBOARD_ROOT): Tab {
  if (!configuration) throw new Error("configureTabs() must be called before createTab()");
  const record = tabWindows.get(window.id);
  if (!record) throw new Error(`window ${window.id} not registered for tabs`);

  const view = new WebContentsView({
    webPreferences: {
      preload: configuration.preloadPath,
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      webSecurity: true,
      spellcheck: true,
      // The viewer of PDF files, such as tickets and contracts.
      plugins: true,
    },
  });
  const page = view.webContents;
  const tab: Tab = {
    id: `tab-${++lastTabNumber}`,
    view,
    page,
    title: "New Tab",
    url,
    leaveQuestion: null,
    isAsking: false,
  };

  admitTab(page);
  wireTabPage(page, (address) => (isDriven(page) ? openTabsBehind(window, [address]) : createTab(window, address)));
  wireTabHistory(page, window, () => record.activeTabId === tab.id);
  followPage(window, tab);
  configuration.onNewPage(page);

  window.contentView.addChildView(view);
  record.tabs.push(tab);
  activateTab(window, tab.id);
  loadPage(page, url);
  return tab;
}

/** Keeps the tab's title and address in step with its page. */
function followPage(window: BrowserWindow, tab: Tab): void {
  const { page } = tab;
  page.on("page-title-updated", (_event, title) => {
    tab.title = tabTitle(title, page.getURL());
    pushTabState(window);
  });
  const moved = (): void => {
    tab.url = page.getURL();
    keepTabs();
  };
  page.on("did-navigate", moved);
  page.on("did-navigate", () => (tab.leaveQuestion = null));
  page.on("did-navigate-in-page", moved);
  // The runtime would keep a page with unsaved changes open without a word.
  page.on("will-prevent-unload", (event) => {
    if (mayLoseChanges(window, tab.leaveQuestion)) event.preventDefault();
  });
  // A page can close itself.
  page.on("destroyed", () => window.isDestroyed() || closeTab(window, tab.id));
}

/** Opens further tabs and leaves the one in front there. Answers their ids. */
export function openTabsBehind(window: BrowserWindow, addresses: string[]): string[] {
  const { activeTabId } = tabStateOf(window);
  const ids = addresses.map((url) => createTab(window, url).id);
  activateTab(window, activeTabId);
  return ids;
}

/** Marks a tab while the assistant's run in it waits for an answer, which runs out. */
export function markAsking(page: WebContents, isAsking: boolean): void {
  const [tab, window] = [tabOfPage(page), windowOfTab(page)];
  if (!tab || !window || tab.isAsking === isAsking) return;
  tab.isAsking = isAsking;
  pushTabState(window);
}

function keepTabs(): void {
  if (isQuitting) return;
  const windows = [...tabWindows.values()];
  const activeTabId = windows.at(-1)?.activeTabId;
  const tabs = windows.flatMap((record) => record.tabs);
  const front = tabs.find(({ id }) => id === activeTabId);
  if (front)
    rememberTabs(
      front.url,
      tabs.filter((tab) => tab !== front).map(({ url }) => url),
    );
}

/** Answers false when the user keeps the tab for its unsaved input. */
export function closeTab(window: BrowserWindow, tabId: unknown): boolean {
  const record = tabWindows.get(window.id);
  const index = record?.tabs.findIndex((tab) => tab.id === tabId) ?? -1;
  const tab = record?.tabs[index];
  if (!record || !tab) return true;
  if (!mayClose(record, tab)) return false;

  record.tabs.splice(index, 1);
  window.contentView.removeChildView(tab.view);
  closePage(tab.page);

  const next = record.tabs[Math.min(index, record.tabs.length - 1)];
  if (!next) window.close();
  else if (record.activeTabId === tabId) activateTab(window, next.id);
  else pushTabState(window);
  return true;
}

/** Shows a tab with unsaved input while the user decides about it. */
function mayClose({ window, activeTabId }: TabWindow, tab: Tab): boolean {
  if (!tab.leaveQuestion || tab.page.isDestroyed()) return true;
  activateTab(window, tab.id);
  if (!mayLoseChanges(window, tab.leaveQuestion)) return false;
  activateTab(window, activeTabId);
  return true;
}

export function activateTab(window: BrowserWindow, tabId: unknown): void {
  const record = tabWindows.get(window.id);
  const tab = record?.tabs.find(({ id }) => id === tabId);
  if (!record || !tab) return;

  record.activeTabId = tab.id;
  layOutTabs(record);
  focusPage(window);
  pushTabState(window);
  tellStrip(window, "nav:state", navStateOf(tab.page));
}

/** Moves on by so many tabs, from the last one back to the first. */
export function cycleTab(window: BrowserWindow, by: 1 | -1): void {
  const { tabs, activeTabId } = tabStateOf(window);
  const index = tabs.findIndex(({ id }) => id === activeTabId);
  activateTab(window, tabs.at((index + by) % tabs.length)?.id);
}

export function tabStateOf(window: BrowserWindow): TabState {
  const record = tabWindows.get(window.id);
  return {
    tabs:
      record?.tabs.map(({ id, title, url, isAsking }) => ({ id, title: isAsking ? `● ${title}` : title, url })) ?? [],
    activeTabId: record?.activeTabId ?? null,
  };
}

/** The focus of a page takes that of its window along, which may have gone to another one meanwhile. */
function focusPage(window: BrowserWindow): void {
  if (window.isFocused()) activeTabPage(window)?.focus();
}

function pushTabState(window: BrowserWindow): void {
  // A page can still report its title.
  if (window.isDestroyed()) return;
  tellStrip(window, "tabs:state", tabStateOf(window));
  keepTabs();
}

export function activeTabPage(window: BrowserWindow): WebContents | undefined {
  const record = tabWindows.get(window.id);
  return record?.tabs.find(({ id }) => id === record.activeTabId)?.page;
}

/** The window that holds a tab's page, such as for the dialogs that belong to it. */
export function windowOfTab(page: WebContents): BrowserWindow | undefined {
  return [...tabWindows.values()].find(({ tabs }) => tabs.some((tab) => tab.page === page))?.window;
}

/** The tab that shows a page. */
export function tabOfPage(page: WebContents): Tab | undefined {
  return [...tabWindows.values()].flatMap(({ tabs }) => tabs).find((tab) => tab.page === page);
}

function layOutTabs({ window, tabs, activeTabId }: TabWindow): void {
  const [width = 0, height = 0] = window.getContentSize();
  for (const { id, view } of tabs) {
    view.setBounds({ x: 0, y: STRIP_HEIGHT, width, height: Math.max(0, height - STRIP_HEIGHT) });
    view.setVisible(id === activeTabId);
  }
}

function closePage(page: WebContents): void {
  if (!page.isDestroyed()) page.close();
}
