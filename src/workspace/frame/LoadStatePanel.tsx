/*
 * Shows a bar during loading, an empty state when all failed, a callout when something is lacking,
 * and nothing once everything is there. Both failure forms share a retry button, which calls
 * `onRetry` and is disabled for a fixed time after a click. That time doesn't depend on the
 * outcome: the panel changes only when the caller passes another status.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";

const RETRYING_MS = 1500;

interface WorkspaceLoadState {
  /** "partial" when only some of it arrived. */
  status: "loading" | "ready" | "failed" | "partial";
  /** What didn't arrive; "listEventVerticals" is the event's type. */
  failed: string[];
}

interface LoadStatePanelProps {
  loadState: WorkspaceLoadState;
  onRetry: () => unknown;
}

/** Says how far the workspace has loaded, above its sections. */
export function LoadStatePanel({ loadState: { status, failed }, onRetry }: LoadStatePanelProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "loadState" });
  if (status === "ready") return null;
  if (status === "loading") return <LoadingBar title={t("loading")} size="sm" />;
  const retry = <RetryButton onRetry={onRetry} />;
  if (status === "failed")
    return <EmptyState iconName="warning" title={t("failedTitle")} description={t("failedBody")} actions={retry} />;
  return (
    <Callout role="alert" iconName="warning">
      <p>{t(failed.includes("listEventVerticals") ? "eventTypeFailed" : "partialBody")}</p>
      {retry}
    </Callout>
  );
}

function RetryButton({ onRetry }: Pick<LoadStatePanelProps, "onRetry">) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "loadState" });
  const [isRetrying, setRetrying] = useState(false);
  // Enables the button again after 1500 ms. The cleanup clears the timer if the button goes
  // earlier, as when a quick retry makes the status "ready".
  useEffect(() => {
    if (!isRetrying) return undefined;
    const timer = setTimeout(() => setRetrying(false), RETRYING_MS);
    return () => clearTimeout(timer);
  }, [isRetrying]);
  return (
    <Button
      variant="tertiary"
      size="sm"
      disabled={isRetrying}
      onClick={() => {
        setRetrying(true);
        void onRetry();
      }}
    >
      {t(isRetrying ? "retrying" : "retry")}
    </Button>
  );
}
