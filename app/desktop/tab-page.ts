// What every dashboard page of a tab is held to: where it may go, which windows it may open, and what the strip shows of it.
import { dialog, type BrowserWindow, type WebContents } from "electron";
import { isAppAddress, parseAddress } from "./addresses";
import { openFromTab } from "./driven-pages";
import { isApiHostUrl } from "./network-policy";
import { tellStrip } from "./page-channels";
import type { LeaveQuestion, NavState } from "./records";
import { PRODUCT_NAME } from "./settings";

/** The dashboard's style sheets may tell a tab of the application by this class of the body. */
const TAB_CLASS = "ks-desktop-tab";

/** Every page's title ends in the product's name, which would crowd out what tells the tabs apart. */
export function tabTitle(pageTitle: string, url: string): string {
  const title = pageTitle.replace(/\s+[-–—|]\s+Kestrune\b[^-–—|]*$/, "").trim();
  // A page without a title reports its address.
  const isAddress = url === title || url.endsWith(`://${title}`);
  return title === "" || isAddress ? PRODUCT_NAME : title;
}

export function navStateOf(page: WebContents): NavState {
  return {
    canGoBack: page.navigationHistory.canGoBack(),
    canGoForward: page.navigationHistory.canGoForward(),
    pathname: parseAddress(page.getURL())?.pathname || "/",
  };
}

export const goBack = ({ navigationHistory }: WebContents): void => {
  if (navigationHistory.canGoBack()) navigationHistory.goBack();
};
export const goForward = ({ navigationHistory }: WebContents): void => {
  if (navigationHistory.canGoForward()) navigationHistory.goForward();
};

export function loadPage(page: WebContents, url: string): void {
  page.loadURL(url).catch((error) => console.warn("[shell] a page could not load:", error));
}

/** Keeps the strip's buttons in step with the page, while its tab is the one in front. */
export function wireTabHistory(page: WebContents, window: BrowserWindow, isActive: () => boolean): void {
  const push = (): void => {
    if (isActive()) tellStrip(window, "nav:state", navStateOf(page));
  };
  page.on("did-navigate", push);
  page.on("did-navigate-in-page", push);
  page.on("did-finish-load", push);
}

/** A page goes to a finished export's address to save the file, and stays. */
const isExportedFile = (url: string): boolean =>
  isApiHostUrl(url) && new URL(url).pathname.startsWith("/api/exports/download/");

const QUESTION: LeaveQuestion = {
  title: "Leave this page?",
  message: "Changes you made may not be saved.",
  leave: "Leave",
  stay: "Stay",
};

/** What a page wants to have asked. */
export function readQuestion(sent: unknown): LeaveQuestion | null {
  if (typeof sent !== "object" || !sent) return null;
  const texts = Object.entries(sent).filter(([, text]) => typeof text === "string");
  return { ...QUESTION, ...Object.fromEntries(texts) };
}

/** Asks the user whether a page may go with the changes that it holds. */
export function mayLoseChanges(window: BrowserWindow, question: LeaveQuestion | null): boolean {
  const { title, message, leave, stay } = question ?? QUESTION;
  const buttons = [leave, stay];
  const box = { type: "question" as const, message: title, detail: message, buttons, defaultId: 0, cancelId: 1 };
  return dialog.showMessageBoxSync(window, box) === 0;
}

export function wireTabPage(page: WebContents, openTab: (url: string) => void): void {
  page.setWindowOpenHandler(({ url }) => {
    if (isAppAddress(url)) openTab(url);
    else void openFromTab(page, url);
    return { action: "deny" };
  });

  page.on("will-navigate", (event) => {
    if (isAppAddress(event.url)) return;
    event.preventDefault();
    if (isExportedFile(event.url)) page.downloadURL(event.url);
    else void openFromTab(page, event.url);
  });

  page.on("did-finish-load", () => {
    // Fails only when the page has gone meanwhile.
    if (!page.isDestroyed())
      page.executeJavaScript(`document.body.classList.add("${TAB_CLASS}")`).catch(() => undefined);
  });
}
