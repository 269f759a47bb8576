// Keeps an installed application current from the release feed: a folder per system with a RELEASES.json that names the
// current version, beside the files that the runtime's own updater fetches and installs.
import { app, autoUpdater, type BrowserWindow, dialog, type MessageBoxOptions, net, Notification } from "electron";
import { tellStrip } from "./page-channels";
import { PRODUCT_NAME, settings } from "./settings";
import { getActiveWindow } from "./windows";

const CHECK_EVERY = 4 * 60 * 60 * 1000;

const feed = `${settings.releaseFeed}/${process.platform}/${process.arch}`;
const manifest = `${feed}/RELEASES.json`;

/** Nothing updates itself that comes from the store or runs unpackaged. */
const updatesItself = (): boolean => app.isPackaged && !process.mas;

/** The version that is being fetched or waits to be installed. */
let pendingVersion: string | undefined;
let isDownloaded = false;

export function setupAutoUpdate(): void {
  if (!updatesItself() || !settings.releaseFeed) return;
  // The next check asks anew, also when the feed names a version whose files aren't there yet.
  const forget = (): void => void (pendingVersion = undefined);
  autoUpdater.on("update-not-available", forget);
  autoUpdater.on("error", (error) => {
    forget();
    console.error("[auto-update] error:", error.message);
  });
  autoUpdater.on("update-downloaded", () => {
    const version = pendingVersion ?? "";
    isDownloaded = true;
    console.log("[auto-update] downloaded:", version);
    const window = getActiveWindow();
    if (window) tellStrip(window, "update-downloaded", { version });
    void offerRestart(version, window);
  });

  try {
    autoUpdater.setFeedURL(process.platform === "darwin" ? { url: manifest, serverType: "json" } : { url: feed });
  } catch (error) {
    // macOS refuses an application that isn't signed, which has to start all the same.
    console.error("[auto-update] error:", error instanceof Error ? error.message : error);
    return;
  }

  const checkInBackground = (): void => {
    findUpdate().catch((error: Error) => console.warn("[auto-update] background check failed:", error.message));
  };
  checkInBackground();
  const timer = setInterval(checkInBackground, CHECK_EVERY);
  // Not earlier, since the user can take a quit back.
  app.on("will-quit", () => clearInterval(timer));
}

/** A check that the user asked for, answered in the given window. */
export async function checkForUpdatesNow(window: BrowserWindow | undefined): Promise<void> {
  if (!updatesItself()) {
    if (window) await inform(window, "Updates are managed by the App Store for this build.");
    return;
  }
  try {
    const version = await findUpdate();
    if (!version && window) await inform(window, `You're on the latest version (${app.getVersion()}).`);
    // An update that was put off isn't fetched again, so no download would end in the offer.
    if (version && isDownloaded) await offerRestart(version, window);
  } catch (error) {
    console.warn("[auto-update] manual check failed:", error);
  }
}

/** Reads the feed, and has a newer version fetched unless that is under way. */
async function findUpdate(): Promise<string | null> {
  const answer = await net.fetch(manifest, { cache: "no-store" });
  if (!answer.ok) throw new Error(`the release feed answered ${answer.status}`);
  const { currentRelease: version }: Record<string, unknown> = await answer.json();
  if (typeof version !== "string" || !isNewer(version, app.getVersion())) {
    console.log("[auto-update] up to date");
    return null;
  }
  if (version === pendingVersion) return version;
  console.log("[auto-update] update available:", version);
  const window = getActiveWindow();
  if (window) tellStrip(window, "update-available", { version });
  pendingVersion = version;
  isDownloaded = false;
  autoUpdater.checkForUpdates();
  return version;
}

const isNewer = (version: string, than: string): boolean => version.localeCompare(than, "en", { numeric: true }) > 0;

async function offerRestart(version: string, window: BrowserWindow | undefined): Promise<void> {
  const { response } = await ask(window, {
    type: "info",
    title: "Update ready",
    message: `${PRODUCT_NAME} ${version} is ready to install.`,
    detail: "The app will restart to apply the update.",
    buttons: ["Restart and update", "Later"],
    defaultId: 0,
    cancelId: 1,
  });
  if (response === 0) autoUpdater.quitAndInstall();
  else if (Notification.isSupported())
    new Notification({
      title: "Update will install on quit",
      body: `${PRODUCT_NAME} ${version} will be applied next time you quit.`,
    }).show();
}

const ask = (window: BrowserWindow | undefined, box: MessageBoxOptions) =>
  window ? dialog.showMessageBox(window, box) : dialog.showMessageBox(box);

const inform = (window: BrowserWindow, message: string) => dialog.showMessageBox(window, { type: "info", message });
