/*
 * Mounts the helpers that accompany the pages: toasts, the update notice, the help button where
 * the path offers it, and a diagnostics dialog opened by key.
 */
import { useEffect, useState } from "react";
import { AfterDrawing } from "@/kernel/AfterDrawing";
import { asyncComponent } from "@/kernel/async-component";
import { ToastRegion } from "@/kit/popups/ToastRegion";
import { AppUpdateNotifier } from "./AppUpdateNotifier";
import { offersHelp } from "./help-desk";
import { loadGoogleTagManager } from "./outside-services";

const HelpButton = asyncComponent(async () => (await import("./HelpButton")).HelpButton);
const DiagnosticsPanel = asyncComponent(async () => (await import("./DiagnosticsPanel")).DiagnosticsPanel);

/** What works beside every page. */
export function PageServices({ pathname }: { pathname: string }) {
  const [showsDiagnostics, setShowsDiagnostics] = useState(false);

  // `void` keeps the call's result from being returned, since React would take it for a clean-up
  // function.
  useEffect(() => void loadGoogleTagManager(), [pathname]);
  useEffect(() => {
    function toggleByKey(event: KeyboardEvent) {
      // Ctrl+Shift+E toggles the panel. With Shift held the key usually arrives as "E", hence the
      // lower case.
      if (!event.ctrlKey || !event.shiftKey || event.key.toLowerCase() !== "e") return;
      event.preventDefault();
      setShowsDiagnostics((isShown) => !isShown);
    }
    window.addEventListener("keydown", toggleByKey);
    // The listener is added once, which works because the toggle gets the current state from its
    // updater.
    return () => window.removeEventListener("keydown", toggleByKey);
  }, []);

  return (
    <>
      <ToastRegion />
      <AfterDrawing>
        <AppUpdateNotifier />
      </AfterDrawing>
      {offersHelp(pathname) && <HelpButton />}
      {showsDiagnostics && <DiagnosticsPanel onClose={() => setShowsDiagnostics(false)} />}
    </>
  );
}
