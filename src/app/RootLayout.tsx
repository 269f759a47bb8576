/*
 * Puts the signed-in layer, whose code is loaded separately, into the page wrapper, next to the
 * services that follow the current path. State starts from what `loadedFrame` gives, so a frame
 * that is already there is drawn without the loader first.
 */
import { useEffect, useState, type ReactNode } from "react";
import { useLocation } from "react-router";
import { PageWrapper } from "@/kernel/frame/PageWrapper";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { loadedFrame, loadFrame } from "./load-frame";
import { DesktopDeepLinkRouter } from "./services/DesktopDeepLinkRouter";
import { PageServices } from "./services/PageServices";

// Not React's `lazy`, which would keep the loader up for 300 ms however quickly the frame arrives.
function LazySignedInLayer({ children }: { children: ReactNode }) {
  const [loaded, setLoaded] = useState(loadedFrame);
  useEffect(() => void loadFrame().then(setLoaded), []);
  if (!loaded) return <PreLoader />;
  // Thrown while drawing, the failure reaches the nearest error boundary; a rejection inside the
  // effect's promise would not.
  if ("failure" in loaded) throw loaded.failure;
  return <loaded.SignedInLayer>{children}</loaded.SignedInLayer>;
}

export const RootLayout = () => (
  <>
    <PageWrapper SignedInLayer={LazySignedInLayer} />
    <PageServices pathname={useLocation().pathname} />
    <DesktopDeepLinkRouter />
  </>
);
