import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Callout } from "./Callout";
import { cn } from "../cn";

/** Whether a query still shows the data of its previous key while the new one loads. */
export const isRefreshingPlaceholder = (query: { isPlaceholderData: boolean; isError: boolean }): boolean =>
  query.isPlaceholderData && !query.isError;

interface RefreshingSectionProps {
  isRefreshing: boolean;
  className?: string;
  children?: ReactNode;
}

/** Dims content that is about to be replaced, and keeps it from being used meanwhile. */
export function RefreshingSection({ isRefreshing, className, children }: RefreshingSectionProps) {
  return (
    <div
      aria-busy={isRefreshing}
      inert={isRefreshing}
      className={cn("tw:min-w-0 tw:transition-opacity", isRefreshing && "tw:opacity-50", className)}
    >
      {children}
    </div>
  );
}

export function RefreshFailedAlert({ onRetry, message }: { onRetry: () => unknown; message?: ReactNode }) {
  const { t } = useTranslation();
  return (
    <Callout iconName="warning" role="alert">
      {message ?? t("refreshFailed")}
      <Button variant="tertiary" size="sm" onClick={() => void onRetry()}>
        {t("tryAgain")}
      </Button>
    </Callout>
  );
}
