import "@/auth/handoff/capture-at-start";
import "./main.css";
import { createRoot } from "react-dom/client";
import { startTranslations } from "@/i18n/config";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { appConfig } from "@/kernel/config";
import { AppRoot } from "./AppRoot";
import { loadSignedInLayer } from "./RootLayout";
import { loadWhiteLabel } from "./services/load-white-label";
import { initErrorReporting } from "./services/outside-services";

const reporter = initErrorReporting();
const [isConfigured] = await Promise.all([
  loadWhiteLabel(),
  startTranslations((message, extras) => void reporter.then((running) => running?.reportInformation(message, extras))),
]);
const root = createRoot(document.getElementById("app")!);

if (isConfigured && appConfig.MAINTENANCE !== "true") {
  // Who seems to be signed in gets the frame while the server is asked.
  if (getCookie(SESSION_COOKIE)) void loadSignedInLayer();
  root.render(<AppRoot />);
} else {
  const { ClosedDashboard } = await import("./ClosedDashboard");
  root.render(<ClosedDashboard isConfigured={isConfigured} />);
}
