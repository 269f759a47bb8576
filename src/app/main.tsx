import "@/auth/handoff/capture-at-start";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { startTranslations } from "@/i18n/config";
import { captureAcquisition } from "@/kernel/acquisition/at-start";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { noteFirstReads } from "@/kernel/api/early-answers";
import { startAgainSoon } from "@/kernel/boot-loader";
import { appConfig } from "@/kernel/config";
import { isDesktop } from "@/kernel/desktop";
import { isLinkPage } from "@/kernel/link-pages";
import { buildAuthQuery } from "@/kernel/session/next-path";
import { checkSessionInTurn } from "@/kernel/session/useSessionCheck";
import { appStore } from "@/kernel/store/store";
import { SURELY_IN_FRAME } from "./boot/head-start";
import { followTranslation } from "./browser-translation";
import { loadFrame } from "./load-frame";
import { loadWhiteLabel } from "./services/load-white-label";
import { initErrorReporting } from "./services/outside-services";

followTranslation();
const root = createRoot(document.getElementById("app")!);
const show = (page: ReactNode) => root.render(<Provider store={appStore}>{page}</Provider>);

const loadFrontDoor = () => import("./FrontDoor");
const loadLinkedPage = async () => (await import("./TokenDoor")).openTokenDoor();
const loadDashboard = () => import("./AppRoot");
const preloadDashboard = () => void loadDashboard().catch(() => {});

/** A signed-out visitor's first sight is the sign-in, which needs neither the router nor the query cache. */
function comesToFrontDoor(): boolean {
  const { pathname, search } = location;
  if (getCookie(SESSION_COOKIE) || isDesktop() || appConfig.WHITE_LABEL_URL) return false;
  if (pathname === "/") history.replaceState(null, "", `/signin?${buildAuthQuery({ next: pathname + search })}`);
  return location.pathname === "/signin";
}

/** The dashboard, the page and, for who seems to be signed in, the frame and the check: none waits to be drawn. */
function fetchAllAtOnce(): void {
  loadDashboard().then(
    ({ prefetchThisPage }) => prefetchThisPage(),
    () => {},
  );
  if (!getCookie(SESSION_COOKIE) || !SURELY_IN_FRAME.test(location.pathname)) return;
  noteFirstReads();
  void loadFrame();
  // Drawing the frame takes as long as an answer does, so what it will ask for is asked before.
  Promise.all([import("./SignedInLayer"), appStore.dispatch(checkSessionInTurn())]).then(
    ([{ prefetchRecords }]) => appStore.getState().auth.user && prefetchRecords(location.pathname),
    () => {},
  );
}

async function showDashboard(): Promise<void> {
  const { AppRoot } = await loadDashboard();
  show(<AppRoot />);
}

async function showFrontDoor(): Promise<void> {
  const { FrontDoor } = await loadFrontDoor();
  // A module that failed to load fails again until the page is loaded anew.
  const enter = () => void showDashboard().catch(() => location.reload());
  addEventListener("input", preloadDashboard, { once: true });
  show(<FrontDoor onEnter={enter} />);
}

async function start(): Promise<void> {
  const isClosed = appConfig.MAINTENANCE === "true";
  const isByLink = isLinkPage(location.pathname);
  const linkedPage = isByLink && !isClosed ? loadLinkedPage() : undefined;
  linkedPage?.catch(() => {});
  // Nobody's link is measured.
  if (!isByLink) await captureAcquisition();
  const reporter = initErrorReporting();
  const isAtFrontDoor = !isClosed && comesToFrontDoor();
  if (isAtFrontDoor) void loadFrontDoor().catch(() => {});
  else if (!isClosed && !isByLink) fetchAllAtOnce();
  const [isConfigured] = await Promise.all([
    loadWhiteLabel(),
    startTranslations(
      (message, extras) => void reporter.then((running) => running?.reportInformation(message, extras)),
    ),
  ]);
  if (isClosed || !isConfigured) {
    const { ClosedDashboard } = await import("./ClosedDashboard");
    show(<ClosedDashboard isConfigured={isConfigured} />);
  } else if (linkedPage) show(await linkedPage);
  else if (isAtFrontDoor) await showFrontDoor();
  else await showDashboard();
}

start().catch((failure: unknown) => {
  reportError(failure);
  startAgainSoon();
});
