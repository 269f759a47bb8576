import i18next from "i18next";
import { lazy } from "react";
import { asyncComponent } from "@/kernel/async-component";
import { PageWrapper } from "@/kernel/frame/PageWrapper";
import { DesktopDeepLinkRouter } from "./services/DesktopDeepLinkRouter";

/** Fetches the signed-in frame together with its texts. */
export async function loadSignedInLayer() {
  const [{ SignedInLayer }] = await Promise.all([
    import("./SignedInLayer"),
    i18next.loadNamespaces(["nav", "whatsNew"]),
  ]);
  return { default: SignedInLayer };
}

const SignedInLayer = lazy(loadSignedInLayer);
const PageServices = asyncComponent(async () => (await import("./services/PageServices")).PageServices);

export const RootLayout = () => (
  <>
    <PageWrapper SignedInLayer={SignedInLayer} />
    <PageServices />
    <DesktopDeepLinkRouter />
  </>
);
