import i18next from "i18next";
import { useEffect, useState, type ComponentType, type ReactNode } from "react";
import { useLocation } from "react-router";
import { PageWrapper } from "@/kernel/frame/PageWrapper";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { DesktopDeepLinkRouter } from "./services/DesktopDeepLinkRouter";
import { PageServices } from "./services/PageServices";

type Loaded = { SignedInLayer: ComponentType<{ children: ReactNode }> } | { failure: unknown };

/** Fetches the signed-in frame together with its texts. */
export const loadSignedInLayer = (): Promise<Loaded> =>
  Promise.all([import("./SignedInLayer"), i18next.loadNamespaces(["nav", "whatsNew"])]).then(
    ([module]) => module,
    (failure: unknown) => ({ failure }),
  );

// Not React's `lazy`, which would keep the loader up for 300 ms however quickly the frame arrives.
function LazySignedInLayer({ children }: { children: ReactNode }) {
  const [loaded, setLoaded] = useState<Loaded>();
  useEffect(() => void loadSignedInLayer().then(setLoaded), []);
  if (!loaded) return <PreLoader />;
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
