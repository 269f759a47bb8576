/*
 * Shows a warning with the caller's message and a button that runs the failed query again.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

interface RetryCalloutProps {
  /**
   * Asks for these two members only, so a React Query result fits whatever data it holds; the
   * button stays busy while `isFetching`.
   */
  of: { isFetching: boolean; refetch: () => unknown };
  children: ReactNode;
}

/** A failed read, told beside whatever stays on screen. */
export function RetryCallout({ of: query, children }: RetryCalloutProps) {
  const { t } = useTranslation();
  return (
    <Callout iconName="warning" role="alert">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        {children}
        <Button variant="tertiary" size="sm" isLoading={query.isFetching} onClick={() => void query.refetch()}>
          {t("tryAgain")}
        </Button>
      </div>
    </Callout>
  );
}
