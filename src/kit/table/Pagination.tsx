/*
 * Draws the bar of a paged list: a page-size select at one end, and buttons for the previous,
 * numbered and next pages at the other. Page and size stay with the caller, who hears of a choice
 * through callbacks and passes the new values back as props. The bar's measured width decides
 * whether page numbers or a short position text stands between the arrows.
 */
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { Select } from "../select/Select";
import { useWidthBelow } from "../browser/useElementWidth";
import { pageLinks } from "./page-links";

export type PageSize = number | "all";

/** What the size menu holds for "all". */
const ALL = "__all__";

interface PaginationProps {
  /** From 1. */
  current: number;
  /** The number of pages, not of rows. */
  total: number;
  onChange: (page: number) => void;
  /**
   * A size that is not among the options still shows, as the placeholder of the select.
   */
  pageSize?: PageSize;
  pageSizeOptions?: readonly PageSize[];
  /**
   * Without this callback, or without sizes, an empty span takes the select's place, so that
   * justify-between keeps the page buttons at the far end.
   */
  onPageSizeChange?: (size: PageSize) => void;
  /** Narrower than this, the control shows no page numbers. */
  mobileBreakpoint?: number;
  /** How many page numbers and gaps are shown at most. */
  panelSize?: number;
  /** When given, the control shows only while there is, or one of its sizes would make, more than one page. */
  rowCount?: number;
  className?: string;
}

export function Pagination({
  current,
  total,
  onChange,
  pageSize,
  pageSizeOptions = [],
  onPageSizeChange,
  mobileBreakpoint = 500,
  panelSize,
  rowCount,
  className,
}: PaginationProps) {
  const { t } = useTranslation();
  const [measure, isNarrow] = useWidthBelow(mobileBreakpoint);
  // A size counts only when it is smaller than rowCount. With 30 rows on one page, the sizes 25
  // and 50 keep the control, because 25 would make two pages; 50 alone would not.
  const canPage = total > 1 || pageSizeOptions.some((size) => size !== "all" && size < (rowCount ?? 0));
  // Has to come after the hooks, which must run in the same order on every render. Without a
  // rowCount the control shows even for a single page.
  if (rowCount !== undefined && !canPage) return null;

  // The select knows "all" as the ALL string. Its change handler turns that back into "all" and
  // puts the other values through Number.
  const sizes = pageSizeOptions.map((size) => ({
    value: size === "all" ? ALL : size,
    label: size === "all" ? t("all") : String(size),
  }));

  // Takes the page to go to, not an offset, and is disabled outside 1 to total: on page 1 the
  // previous button aims at 0, and on page 5 of 5 the next one aims at 6.
  const step = (page: number, name: "previous" | "next") => (
    <Button
      variant="ghost"
      size="icon-compact"
      disabled={page < 1 || page > total}
      aria-label={t(`pagination.${name}`)}
      onClick={() => onChange(page)}
      startIcon={<Icon name={name === "previous" ? "chevron-left" : "chevron-right"} />}
    />
  );

  return (
    <div
      ref={measure}
      className={cn(
        "tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-4 tw:gap-y-2 tw:text-sm",
        className,
      )}
    >
      {onPageSizeChange && sizes.length > 0 ? (
        <div className="tw:flex tw:items-center tw:gap-2 tw:text-ink-soft">
          <span className={cn(isNarrow && "tw:sr-only")}>{t("rowsPerPage")}</span>
          <Select
            size="xs"
            ariaLabel={t("rowsPerPage")}
            options={sizes}
            value={sizes.find(({ value }) => value === (pageSize === "all" ? ALL : pageSize)) ?? null}
            placeholder={pageSize === undefined ? undefined : String(pageSize)}
            onChange={(option) => option && onPageSizeChange(option.value === ALL ? "all" : Number(option.value))}
            className="tw:w-20"
          />
        </div>
      ) : (
        <span />
      )}
      <nav aria-label={t("page")} className="tw:flex tw:items-center tw:gap-0.5 tw:tabular-nums">
        {step(current - 1, "previous")}
        {isNarrow ? (
          <span className="tw:px-2 tw:text-ink-soft">{t("pagination.position", { current, total })}</span>
        ) : (
          pageLinks(current, total, panelSize).map((page, index) =>
            page === "..." ? (
              <span key={`gap-${index}`} className="tw:w-7 tw:text-center tw:text-ink-faint">
                …
              </span>
            ) : (
              <Button
                key={page}
                variant="ghost"
                size="icon-compact"
                aria-current={page === current ? "page" : undefined}
                onClick={() => page !== current && onChange(page)}
                className={cn(
                  "tw:w-auto tw:min-w-7 tw:px-1.5 tw:text-sm tw:font-normal",
                  page === current && "tw:bg-accent-soft tw:font-semibold tw:text-accent-strong",
                )}
              >
                {page}
              </Button>
            ),
          )
        )}
        {step(current + 1, "next")}
      </nav>
    </div>
  );
}
