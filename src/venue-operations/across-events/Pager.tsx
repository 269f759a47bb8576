/*
 * Draws previous and next buttons around a page number that the caller owns; a press only reports
 * the wanted page through onChange.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";

interface PagerProps {
  /** From 1. */
  page: number;
  hasMore: boolean;
  isLoading: boolean;
  onChange: (page: number) => void;
}

/** For a list whose server doesn't say how long it is. */
export function Pager({ page, hasMore, isLoading, onChange }: PagerProps) {
  const { t } = useTranslation("eventPeople", { keyPrefix: "actions" });
  // Only a first page with nothing after it hides the pager. A last page, even an empty one, keeps
  // it, or there would be no way back.
  if (page === 1 && !hasMore) return null;
  return (
    <div className="tw:flex tw:items-center tw:justify-center tw:gap-3">
      <Button variant="tertiary" size="sm" disabled={page === 1 || isLoading} onClick={() => onChange(page - 1)}>
        {t("previous")}
      </Button>
      <span className="tw:text-sm tw:text-ink-soft">{t("page", { page })}</span>
      <Button variant="tertiary" size="sm" disabled={!hasMore || isLoading} onClick={() => onChange(page + 1)}>
        {t("next")}
      </Button>
    </div>
  );
}
