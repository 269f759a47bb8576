/*
 * Words a drawing error for `RetryPanel`. Without a label the panel's own title is used, and an
 * error with an empty message, which `ErrorBoundary` makes when null is thrown, gets the general
 * text.
 */
import { useTranslation } from "react-i18next";
import { RetryPanel } from "./RetryPanel";

interface SectionErrorFallbackProps {
  error?: Error | null;
  reset: () => void;
  label?: string;
}

export function SectionErrorFallback({ error, reset, label }: SectionErrorFallbackProps) {
  const { t } = useTranslation();
  return (
    <RetryPanel
      title={label ? t("errorBoundary.couldntLoadSection", { label }) : undefined}
      message={error?.message || t("errorBoundary.renderError")}
      onRetry={reset}
    />
  );
}
