import "@/auth/handoff/capture-at-start";
import "./front-door.css";
import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { Provider } from "react-redux";
import { startTranslations } from "@/i18n/config";
import { appConfig } from "@/kernel/config";
import { appStore } from "@/kernel/store/store";
import { comesToFrontDoor, FrontDoor } from "./FrontDoor";
import { loadWhiteLabel } from "./services/load-white-label";
import { initErrorReporting } from "./services/outside-services";

const root = createRoot(document.getElementById("app")!);
const show = (page: ReactNode) => root.render(<Provider store={appStore}>{page}</Provider>);

const loadDashboard = () => import("./AppRoot");
const preloadDashboard = () => void loadDashboard().catch(() => {});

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
  const reporter = initErrorReporting();
  const isClosed = appConfig.MAINTENANCE === "true";
  const isAtFrontDoor = !isClosed && comesToFrontDoor();
  if (!isAtFrontDoor) preloadDashboard();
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
