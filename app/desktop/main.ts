// The desktop application's main process: what starts, and in which order.
import { join } from "node:path";
import { app, session } from "electron";
import { registerAppScheme, serveAppScheme } from "./app-scheme";
import { setUpApplicationMenu } from "./application-menu";
import { registerAgentIpc } from "./assistant/run-host";
import { installContextMenu, setUpContextMenu } from "./context-menu";
import { initCrashReports } from "./crash-reports";
import { deliverFirstLink, isStartedByLink, takeDeepLinks } from "./deep-links";
import { applySessionPolicy } from "./network-policy";
import { rememberedTabs } from "./open-tabs";
import { answerTab } from "./page-channels";
import { limitPermissions } from "./permissions";
import { registerSecureStoreIpc } from "./secure-store";
import { isDev, PRODUCT_NAME, settings } from "./settings";
import { registerSignIn } from "./sign-in/register-sign-in";
import { registerTabIpc } from "./tab-channels";
import { configureTabs, openTabsBehind } from "./tabs";
import { checkForUpdatesNow, setupAutoUpdate } from "./updater";
import { configureWindows, getActiveWindow, hasWindows, spawnWindow } from "./windows";

const besideThisScript = (name: string): string => join(import.meta.dirname, name);

/**
 * Runs once the application is ready, as the default session and windows can't be used before. The
 * scheme, the session's policy and the permissions come ahead of the first window, so that what it
 * loads is already subject to them.
 */
function startShell(): void {
  serveAppScheme(isDev ? null : join(app.getAppPath(), "dist-desktop"));
  applySessionPolicy();
  limitPermissions(session.defaultSession);
  setAboutPanel();

  registerSignIn();
  registerAgentIpc();
  answerTab("desktop:check-for-updates", () => checkForUpdatesNow(getActiveWindow()));

  configureWindows({ shellPreloadPath: besideThisScript("strip-bridge.cjs") });
  configureTabs({ preloadPath: besideThisScript("tab-bridge.cjs"), onNewPage: installContextMenu });
  registerTabIpc();
  setUpContextMenu({ onOpenInNewWindow: spawnWindow });
  setUpApplicationMenu();

  // The window comes before the link: opening it asks whether a link started the application, and
  // delivering the link clears that answer.
  openFirstWindow();
  deliverFirstLink();
  setupAutoUpdate();
  app.on("activate", () => {
    if (!hasWindows()) spawnWindow();
  });
}

/** With the tabs that were open when the application ended. A link that started it takes over the tab in front. */
function openFirstWindow(): void {
  // With a, b and c remembered, shift takes a for the front and leaves b and c to open behind it.
  // After a start by link nothing is taken out, so all three open behind.
  const addresses = rememberedTabs();
  const window = spawnWindow(isStartedByLink() ? undefined : addresses.shift());
  openTabsBehind(window, addresses);
}

function setAboutPanel(): void {
  app.setAboutPanelOptions({
    applicationName: PRODUCT_NAME,
    applicationVersion: app.getVersion(),
    version: `Build ${process.versions.electron}`,
    copyright: `© ${new Date().getFullYear()} ${settings.makerNotice}`,
    website: settings.makerWebsite,
    // Where the panel has no place for a website.
    credits: settings.makerWebsite,
  });
}

// Comes before all else, so that a second instance hands over its link and quits without setting
// anything up.
if (takeDeepLinks()) {
  // Electron accepts this only before the application is ready, so it can't move into startShell.
  app.enableSandbox();
  registerAppScheme();
  // Started this early to catch failures of the start itself. Its transport holds events until the
  // network can be used.
  initCrashReports();
  registerSecureStoreIpc();
  // Listening to this event turns off Electron's default of quitting. On macOS the application
  // therefore stays without windows, until "activate" opens one.
  app.on("window-all-closed", () => {
    if (process.platform !== "darwin") app.quit();
  });
  void app.whenReady().then(startShell);
} else {
  app.quit();
}
