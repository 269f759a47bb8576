import { useLayoutEffect, useRef, type MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { tabStopsIn } from "../dialogs/focus-trap";

interface ShowMoreButtonProps {
  of: { hasMore: boolean; isLoadingMore: boolean; showMore: () => void };
  label?: string;
}

/** Stands below a list for as long as the server has more of it. */
export function ShowMoreButton({ of: list, label }: ShowMoreButtonProps) {
  const { t } = useTranslation();
  /** The last control above the button when it was pressed by keyboard. */
  const above = useRef<HTMLElement>(undefined);
  // Whoever asked for more goes on with the first of it, not below it.
  useLayoutEffect(() => {
    if (list.isLoadingMore || !above.current) return;
    const stops = tabStopsIn(document.body);
    const at = stops.indexOf(above.current);
    above.current = undefined;
    if (at >= 0) stops[at + 1]?.focus();
  });

  function showMore({ detail, currentTarget }: MouseEvent<HTMLElement>) {
    const stops = tabStopsIn(document.body);
    if (!detail) above.current = stops[stops.indexOf(currentTarget) - 1];
    list.showMore();
  }

  if (!list.hasMore) return null;
  return (
    <div className="tw:flex tw:justify-center">
      <Button variant="tertiary" isLoading={list.isLoadingMore} onClick={showMore}>
        {label ?? t("showMore")}
      </Button>
    </div>
  );
}
