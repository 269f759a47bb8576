// Addresses of the application's scheme that other programs open, such as the way back from a payment provider.
import { app, type WebContents } from "electron";
import { APP_SCHEME, parseAddress } from "./addresses";
import { tellTab } from "./page-channels";
import { activeTabPage } from "./tabs";
import { focusOrSpawnWindow } from "./windows";

const isDeepLink = (text: string): boolean => parseAddress(text)?.protocol === `${APP_SCHEME}:`;

/** The link that started the application, until its first window is there. */
let firstLink = process.argv.find(isDeepLink);

/** Answers whether this is the running application: a second one hands its link over and ends. */
export function takeDeepLinks(): boolean {
  if (!app.requestSingleInstanceLock()) return false;
  if (app.isPackaged) app.setAsDefaultProtocolClient(APP_SCHEME);

  // macOS tells the application; other systems start it again.
  app.on("open-url", (event, url) => {
    event.preventDefault();
    deliver(url);
  });
  app.on("second-instance", (_event, args) => {
    const link = args.find(isDeepLink);
    if (link) deliver(link);
    else focusOrSpawnWindow();
  });
  return true;
}

export const isStartedByLink = (): boolean => firstLink !== undefined;

export function deliverFirstLink(): void {
  const link = firstLink;
  firstLink = undefined;
  if (link) deliver(link);
}

/** The link goes to the tab in front, which follows it once its page has loaded. */
function deliver(link: string): void {
  if (!isDeepLink(link)) return;
  if (!app.isReady()) {
    firstLink = link;
    return;
  }
  const page = activeTabPage(focusOrSpawnWindow());
  if (page) whenLoaded(page, () => tellTab(page, "deep-link", link));
}

function whenLoaded(page: WebContents, act: () => void): void {
  if (page.isLoadingMainFrame() || page.getURL() === "") page.once("did-finish-load", act);
  else act();
}
