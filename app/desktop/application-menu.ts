/*
 * Builds the application's menu from one template and installs it. The items hold no window or
 * page of their own: each click looks up the active window, and page commands go on from there to
 * the page of its front tab. A command without a target does nothing, apart from the few that also
 * work without a window. Platform and packaging are read while the template is built and decide
 * which items it has.
 */
import { app, type BrowserWindow, clipboard, Menu, type MenuItemConstructorOptions, type WebContents } from "electron";
import { DASHBOARD_ROOT, shareableAddress } from "./addresses";
import { PRODUCT_NAME } from "./settings";
import { goBack, goForward, loadPage } from "./tab-page";
import { activateTab, activeTabPage, closeTab, createTab, cycleTab, tabStateOf } from "./tabs";
import { checkForUpdatesNow } from "./updater";
import { getActiveWindow, spawnWindow } from "./windows";

const isMac = process.platform === "darwin";

/**
 * Turns an action into a click handler that takes no arguments, so what Electron passes to a click
 * is dropped. The window is looked up at the click and not when the menu is built, because one
 * menu serves windows that come and go.
 */
const withWindow = (act: (window: BrowserWindow) => void) => (): void => {
  const window = getActiveWindow();
  if (window) act(window);
};

/** For the page of the tab in front: the runtime's own commands would reach the tab strip, which is the window's page. */
const withPage = (act: (page: WebContents) => void) =>
  withWindow((window) => {
    // With no page in front the command ends here, just as it does without a window.
    const page = activeTabPage(window);
    if (page) act(page);
  });

export function setUpApplicationMenu(): void {
  // A step of 0 means "back to level 0" and not "no change". Other steps add to the current level:
  // from level 1, zoomBy(0.5) gives 1.5. Electron's level 0 is the original size.
  const zoomBy = (step: number) => withPage((page) => page.setZoomLevel(step === 0 ? 0 : page.getZoomLevel() + step));

  // On macOS the application lives on without a window.
  const newTab = (): void => {
    const window = getActiveWindow();
    if (window) createTab(window);
    else spawnWindow();
  };

  // One definition for two places: the application's own menu on macOS, the Help menu elsewhere.
  const checkForUpdates: MenuItemConstructorOptions = {
    label: "Check for Updates…",
    // Unlike the handlers made by withWindow, this one also runs when there is no active window.
    click: () => void checkForUpdatesNow(getActiveWindow()),
  };

  // Ctrl+1 to Ctrl+8 go to a tab by its place, Ctrl+9 to the last one.
  const tabPlaces = [0, 1, 2, 3, 4, 5, 6, 7, -1].map((place, index): MenuItemConstructorOptions => ({
    label: `Tab ${index + 1}`,
    accelerator: `CmdOrCtrl+${index + 1}`,
    visible: false,
    click: withWindow((window) => activateTab(window, tabStateOf(window).tabs.at(place)?.id)),
  }));

  // An empty array spread into a menu leaves no gap, which is how items for one platform or for
  // development drop out. Items with visible: false are there for their shortcut alone, such as F5
  // beside CmdOrCtrl+R. In tabPlaces the place -1 makes at() count from the end; with three tabs,
  // Ctrl+5 asks for at(4) and hands activateTab undefined as the id.
  const template: MenuItemConstructorOptions[] = [
    ...(isMac
      ? [
          {
            label: PRODUCT_NAME,
            submenu: [
              { role: "about" },
              checkForUpdates,
              { type: "separator" },
              { role: "services" },
              { type: "separator" },
              { role: "hide" },
              { role: "hideOthers" },
              { role: "unhide" },
              { type: "separator" },
              { role: "quit" },
            ],
          } satisfies MenuItemConstructorOptions,
        ]
      : []),
    {
      label: "File",
      submenu: [
        { label: "New Tab", accelerator: "CmdOrCtrl+T", click: newTab },
        { label: "New Window", accelerator: "CmdOrCtrl+N", click: () => spawnWindow() },
        { type: "separator" },
        {
          label: "Close Tab",
          accelerator: "CmdOrCtrl+W",
          click: withWindow((window) => closeTab(window, tabStateOf(window).activeTabId)),
        },
        { label: "Close Window", accelerator: "CmdOrCtrl+Shift+W", click: withWindow((window) => window.close()) },
        { type: "separator" },
        {
          label: "Copy Link to Page",
          accelerator: "CmdOrCtrl+Shift+C",
          click: withPage((page) => void clipboard.writeText(shareableAddress(page.getURL()))),
        },
        { label: "Print…", accelerator: "CmdOrCtrl+P", click: withPage((page) => page.print()) },
        ...(isMac ? [] : [{ type: "separator" } as const, { role: "quit" } as const]),
      ],
    },
    { role: "editMenu" },
    {
      label: "View",
      submenu: [
        { label: "Reload", accelerator: "CmdOrCtrl+R", click: withPage((page) => page.reload()) },
        { label: "Reload", accelerator: "F5", visible: false, click: withPage((page) => page.reload()) },
        { type: "separator" },
        { label: "Actual Size", accelerator: "CmdOrCtrl+0", click: zoomBy(0) },
        { label: "Zoom In", accelerator: "CmdOrCtrl+Plus", click: zoomBy(0.5) },
        { label: "Zoom In", accelerator: "CmdOrCtrl+=", visible: false, click: zoomBy(0.5) },
        { label: "Zoom Out", accelerator: "CmdOrCtrl+-", click: zoomBy(-0.5) },
        { type: "separator" },
        { role: "togglefullscreen" },
        { label: "Go to Tab Strip", accelerator: "F6", click: withWindow((window) => window.webContents.focus()) },
        ...(app.isPackaged
          ? []
          : [{ label: "Developer Tools", accelerator: "F12", click: withPage((page) => page.toggleDevTools()) }]),
      ],
    },
    {
      label: "History",
      submenu: [
        { label: "Back", accelerator: isMac ? "Cmd+[" : "Alt+Left", click: withPage(goBack) },
        { label: "Forward", accelerator: isMac ? "Cmd+]" : "Alt+Right", click: withPage(goForward) },
        {
          label: "Home",
          accelerator: isMac ? "Cmd+Shift+H" : "Alt+Home",
          click: withPage((page) => loadPage(page, DASHBOARD_ROOT)),
        },
      ],
    },
    {
      label: "Window",
      submenu: [
        { label: "Next Tab", accelerator: "Ctrl+Tab", click: withWindow((window) => cycleTab(window, 1)) },
        { label: "Previous Tab", accelerator: "Ctrl+Shift+Tab", click: withWindow((window) => cycleTab(window, -1)) },
        ...tabPlaces,
        { type: "separator" },
        { role: "minimize" },
        ...(isMac ? [{ role: "zoom" } as const, { role: "front" } as const] : []),
      ],
    },
    ...(isMac ? [] : [{ label: "Help", submenu: [checkForUpdates, { role: "about" } as const] }]),
  ];
  // The items are made from the template at this moment, so changing the template afterwards has
  // no effect on the menu. The handlers still see current windows and tabs, since they look them
  // up at each click.
  Menu.setApplicationMenu(Menu.buildFromTemplate(template));
}
