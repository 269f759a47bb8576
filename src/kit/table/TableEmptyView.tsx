import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cva } from "../cn";
import { Icon } from "../icons/Icon";

const view = cva("tw:flex tw:flex-col tw:items-center tw:px-4 tw:text-center", {
  variants: { size: { small: "tw:py-5", medium: "tw:py-10", large: "tw:py-16" } },
});

export interface TableEmptyViewProps {
  /** A search or filters of the page's own left no rows: that is said in place of these texts. */
  isSearched?: boolean;
  emptyDataTitle?: ReactNode;
  emptyDataText?: ReactNode;
  /** Replaces the whole view. */
  emptyDataContent?: ReactNode;
  size?: "small" | "medium" | "large";
  emptyDataIconClassName?: string;
}

export function TableEmptyView({
  emptyDataTitle,
  emptyDataText,
  emptyDataContent,
  size = "medium",
  emptyDataIconClassName,
}: TableEmptyViewProps) {
  if (emptyDataContent) return emptyDataContent;
  return (
    <div className={view({ size })}>
      <span className="tw:mb-3 tw:grid tw:h-16 tw:w-24 tw:place-items-center tw:rounded-full tw:bg-canvas tw:text-line-strong">
        <Icon name="small-logo" width={52} height={35} className={emptyDataIconClassName} />
      </span>
      {emptyDataTitle && <h3 className="tw:text-base tw:font-semibold tw:text-balance">{emptyDataTitle}</h3>}
      {typeof emptyDataText === "string" ? (
        <p className="tw:mt-1 tw:max-w-[52ch] tw:text-sm tw:text-balance tw:text-ink-soft">{emptyDataText}</p>
      ) : (
        emptyDataText
      )}
    </div>
  );
}

/** What a table shows in place of rows: that it has none, or that a search found none. */
export function EmptyRows({ isSearched, ...view }: TableEmptyViewProps) {
  const { t } = useTranslation();
  return isSearched ? (
    <TableEmptyView emptyDataTitle={t("noSearchResults")} emptyDataText={t("noSearchResultsSuggestion")} />
  ) : (
    <TableEmptyView emptyDataTitle={t("noData")} {...view} />
  );
}
