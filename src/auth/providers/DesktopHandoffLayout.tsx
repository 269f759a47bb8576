/*
 * Frames one sign-in control and sends the browser back to the desktop application once the person
 * is accepted. The page begins at asking when a stored request is found and at invalid otherwise.
 * Acceptance moves it to returning, or to invalid when the return address fails the loopback
 * check.
 */
import { useState, type ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthProgress } from "../AuthProgress";
import { desktopRequest } from "../handoff/link-tokens";
import { usePageTitle } from "../page/usePageTitle";
import { isDesktopLoopbackCallback } from "./desktop-handoff";
import type { SignInOutcome } from "../oauth";
import type { ProviderProps } from "./provider-props";

interface DesktopHandoffLayoutProps {
  /** The section of the page's texts. */
  texts: "appleSignIn.desktop" | "passkeys.desktop";
  Control: ComponentType<ProviderProps>;
}

/** A page that the desktop application opens in the person's own browser, and that leads back to it. */
export function DesktopHandoffLayout({ texts, Control }: DesktopHandoffLayoutProps) {
  const { t } = useTranslation("auth", { keyPrefix: texts });
  // Read once at the first render, so the control keeps its request although goBack clears the
  // stored one.
  const [request] = useState(desktopRequest.read);
  const [state, setState] = useState<"asking" | "returning" | "invalid">(request ? "asking" : "invalid");
  usePageTitle(t("title"));

  function goBack({ returnUrl = "" }: SignInOutcome): void {
    desktopRequest.keep("");
    if (!isDesktopLoopbackCallback(returnUrl)) return setState("invalid");
    setState("returning");
    // Replacing leaves this page out of the history, so Back does not lead to a request already
    // used.
    location.replace(returnUrl);
  }

  return (
    <AuthLayout title={t("title")} subtitle={t("subtitle")}>
      {state === "asking" && <Control desktopRequest={request} onAccepted={goBack} />}
      {state === "returning" && <AuthProgress>{t("returning")}</AuthProgress>}
      {state === "invalid" && <AuthLayoutWarning>{t("invalidReturn")}</AuthLayoutWarning>}
    </AuthLayout>
  );
}
