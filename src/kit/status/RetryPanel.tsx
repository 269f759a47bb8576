/*
 * Fills an `EmptyState` with a warning, a reason and a button that tries again. As an alert it is
 * announced when it appears.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { EmptyState } from "./EmptyState";

interface RetryPanelProps {
  /**
   * The result is dropped, so a promise that it returns must handle its own rejection.
   */
  onRetry: () => unknown;
  title?: ReactNode;
  /**
   * An empty string also falls back to the general message, whereas an empty title is kept.
   */
  message?: ReactNode;
  isRetrying?: boolean;
}

/** Stands in place of content that couldn't be loaded. */
export function RetryPanel({ onRetry, title, message, isRetrying = false }: RetryPanelProps) {
  const { t } = useTranslation();
  return (
    <EmptyState
      role="alert"
      iconName="warning"
      title={title ?? t("errorBoundary.sectionDidntLoad")}
      description={message || t("somethingWentWrong")}
      actions={
        <Button variant="tertiary" size="sm" isLoading={isRetrying} onClick={() => void onRetry()}>
          {t("tryAgain")}
        </Button>
      }
    />
  );
}
