/*
 * Puts a frame around an embedded Stripe component and shows its loading, denied and failed
 * states. The parent passes the session's instance and error, and a function that draws the
 * component with two callbacks. Through these the component reports back that it has started or
 * failed, which removes the loading bar or replaces the component with an error.
 */
import { useEffect, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { isAccessDeniedError } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { ConnectComponentsProvider, type StripeConnectInstance } from "./stripe-connect";

interface SurfaceCallbacks {
  onLoaderStart: () => void;
  onLoadError: (event: { error?: object }) => void;
}

interface EmbeddedSurfaceFrameProps {
  connectInstance: StripeConnectInstance | undefined;
  sessionError: unknown;
  errorTitle: string;
  children: (callbacks: SurfaceCallbacks) => ReactNode;
}

export function EmbeddedSurfaceFrame({
  connectInstance,
  sessionError,
  errorTitle,
  children,
}: EmbeddedSurfaceFrameProps) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod.stripeEmbedded" });
  // The component has to be mounted to report its start, so the loading bar lies over it instead
  // of taking its place. It also covers the wait for connectInstance.
  const [hasStarted, setStarted] = useState(false);
  const [loadError, setLoadError] = useState<object>();
  // A session error goes before a load error; without a session there is nothing to load.
  const failure = sessionError ?? loadError;
  const isDenied = isAccessDeniedError(sessionError);
  const { message } = readRecord(failure);

  // An effect, so that a message is logged when it changes and not on each render. A denial has
  // its own screen and isn't logged.
  useEffect(() => {
    if (message && !isDenied) console.error("[stripe-connect] embedded surface failed to load:", message);
  }, [message, isDenied]);

  // A denial is a failure too, so it must be tested first. Either one unmounts the provider with
  // the component inside it. A load error reported without details is stored as an empty object,
  // which is still truthy and so still shows the callout.
  function content() {
    if (isDenied)
      return <EmptyState iconName="lock" title={t("accessDeniedTitle")} description={t("accessDeniedBody")} />;
    if (failure)
      return (
        <Callout role="alert" iconName="error-circle">
          <p className="tw:font-semibold">{errorTitle}</p>
          <p>{t("errorBody")}</p>
        </Callout>
      );
    return (
      <>
        {connectInstance && (
          <ConnectComponentsProvider connectInstance={connectInstance}>
            {children({ onLoaderStart: () => setStarted(true), onLoadError: ({ error }) => setLoadError(error ?? {}) })}
          </ConnectComponentsProvider>
        )}
        {!hasStarted && <LoadingBar title={t("loading")} className="tw:absolute tw:inset-0 tw:bg-surface" />}
      </>
    );
  }

  return <div className="tw:relative tw:min-h-70">{content()}</div>;
}
