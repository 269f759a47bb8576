import "@/auth/handoff/capture-at-start";
import "./front-door.css";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { startTranslations } from "@/i18n/config";
import { captureAcquisition } from "@/kernel/acquisition/at-start";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { appConfig } from "@/kernel/config";
import { checkSessionInTurn } from "@/kernel/session/useSessionCheck";
import { appStore } from "@/kernel/store/store";
import { comesToFrontDoor, FrontDoor } from "./FrontDoor";
import { loadFrame } from "./load-frame";
import { loadWhiteLabel } from "./services/load-white-label";
import { initErrorReporting } from "./services/outside-services";

const root = createRoot(document.getElementById("app")!);
const show = (page: ReactNode) => root.render(<Provider store={appStore}>{page}</Provider>);

const loadDashboard = () => import("./AppRoot");
const preloadDashboard = () => void loadDashboard().catch(() => {});

// Other pages may not want the sign-in checked: their routes say so, once the table of routes is there.
const SURELY_IN_FRAME = /^\/($|(events?|brands?|tours?|account)(\/|$))/;

/** The dashboard, the page and, for who seems to be signed in, the frame and the check: none waits to be drawn. */
function fetchAllAtOnce(): void {
  loadDashboard().then(
    ({ prefetchThisPage }) => prefetchThisPage(),
    () => {},
  );
  if (!getCookie(SESSION_COOKIE) || !SURELY_IN_FRAME.test(location.pathname)) return;
  void loadFrame();
  void appStore.dispatch(checkSessionInTurn());
}

async function showDashboard(): Promise<void> {
  const { AppRoot } = await loadDashboard();
  show(<AppRoot />);
}

function showFrontDoor(): void {
  // A module that failed to load fails again until the page is loaded anew.
  const enter = () => void showDashboard().catch(() => location.reload());
  addEventListener("input", preloadDashboard, { once: true });
  show(<FrontDoor onEnter={enter} />);
}

async function start(): Promise<void> {
  await captureAcquisition();
  const reporter = initErrorReporting();
  const isClosed = appConfig.MAINTENANCE === "true";
  const isAtFrontDoor = !isClosed && comesToFrontDoor();
  if (!isAtFrontDoor && !isClosed) fetchAllAtOnce();
  const [isConfigured] = await Promise.all([
    loadWhiteLabel(),
    startTranslations(
      (message, extras) => void reporter.then((running) => running?.reportInformation(message, extras)),
    ),
  ]);
  if (isClosed || !isConfigured) {
    const { ClosedDashboard } = await import("./ClosedDashboard");
    show(<ClosedDashboard isConfigured={isConfigured} />);
  } else if (isAtFrontDoor) showFrontDoor();
  else await showDashboard();
}

void start();
