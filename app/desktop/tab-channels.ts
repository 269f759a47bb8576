/*
 * Connects the messages of strip and tabs to the functions that act on them. Requests of the strip
 * come with their window, from which the navigation handlers look up the tab in front at the time
 * of the call. With no such tab they do nothing, or answer with a resting state.
 */
import { DASHBOARD_ROOT } from "./addresses";
import { answerStrip, hearStrip, hearTab } from "./page-channels";
import { goBack, goForward, loadPage, navStateOf, readQuestion } from "./tab-page";
import { activateTab, activeTabPage, closeTab, createTab, tabOfPage, tabStateOf } from "./tabs";

const NOWHERE = { canGoBack: false, canGoForward: false, pathname: "/" };
let registered = false;

/** What the tab strip of a window can ask for, and what a tab tells of itself. */
export function registerTabIpc(): void {
  // A second call returns before it can connect the handlers again.
  if (registered) return;
  registered = true;

  hearTab("desktop:unsaved-input", (page, question) => {
    const tab = tabOfPage(page);
    // readQuestion gives null for anything but an object, so a page takes its question back by
    // sending such a value.
    if (tab) tab.leaveQuestion = readQuestion(question);
  });

  hearStrip("tabs:create", (window) => void createTab(window));
  hearStrip("tabs:close", closeTab);
  hearStrip("tabs:activate", activateTab);
  answerStrip("tabs:get-state", tabStateOf, { tabs: [], activeTabId: null });

  hearStrip("nav:back", (window) => {
    const page = activeTabPage(window);
    if (page) goBack(page);
  });
  hearStrip("nav:forward", (window) => {
    const page = activeTabPage(window);
    if (page) goForward(page);
  });
  hearStrip("nav:reload", (window) => activeTabPage(window)?.reload());
  hearStrip("nav:home", (window) => {
    const page = activeTabPage(window);
    if (page) loadPage(page, DASHBOARD_ROOT);
  });
  answerStrip(
    "nav:get-state",
    (window) => {
      const page = activeTabPage(window);
      return page ? navStateOf(page) : NOWHERE;
    },
    NOWHERE,
  );
}
