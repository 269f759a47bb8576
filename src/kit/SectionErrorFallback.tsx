/*
 * Stands in for a section that failed to render, announcing the failure as an alert with a button
 * that calls `reset`.
 */
import { useTranslation } from "react-i18next";
import { Button } from "./Button";
import { EmptyState } from "./EmptyState";

export interface SectionErrorFallbackProps {
  error?: Error | null;
  reset: () => void;
  label?: string;
}

export function SectionErrorFallback({ error, reset, label }: SectionErrorFallbackProps) {
  // `||` rather than `??` below, so an error whose message is empty also gets the general text.
  const { t } = useTranslation();
  return (
    <EmptyState
      role="alert"
      iconName="warning"
      title={label ? t("errorBoundary.couldntLoadSection", { label }) : t("errorBoundary.sectionDidntLoad")}
      description={error?.message || t("errorBoundary.renderError")}
      actions={
        <Button variant="tertiary" size="sm" onClick={reset}>
          {t("tryAgain")}
        </Button>
      }
    />
  );
}
