/*
 * Draws placeholder lines of uneven width, with a text for screen readers that says the rows are
 * loading.
 */
import { useTranslation } from "react-i18next";
import { Skeleton } from "../status/Skeleton";

/**
 * Also caps the count, as rows merely slices this list: 3 gives three lines, 8 still gives five.
 * The widths double as React keys and must stay distinct.
 */
const WIDTHS = ["70%", "45%", "60%", "35%", "55%"];

/** Stands for the rows while the first of them load. */
export function TableSkeleton({ rows = 5 }: { rows?: number }) {
  const { t } = useTranslation();
  return (
    <output className="tw:block">
      {WIDTHS.slice(0, rows).map((width) => (
        <span
          key={width}
          className="tw:flex tw:h-12 tw:items-center tw:gap-8 tw:border-line tw:px-4 tw:not-first:border-t tw:md:px-5"
        >
          <Skeleton className="tw:h-3" style={{ width }} />
          <Skeleton className="tw:ml-auto tw:h-3 tw:w-20 tw:shrink-0" />
        </span>
      ))}
      <span className="tw:sr-only">{t("loading")}</span>
    </output>
  );
}
