/*
 * Draws a card of labelled counts whose bars are scaled to the largest count among all rows,
 * including folded ones, so unfolding the list does not change the bars already shown. Long lists
 * are cut to their first rows until the button is pressed, unless their order carries meaning.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { ProgressBar } from "@/kit/status/ProgressBar";

/**
 * Six rows still show in full; the seventh brings the button.
 */
const LIMIT = 6;

interface RefusedScanBarListProps {
  title: string;
  subtitle?: string;
  /**
   * Shown in the order given, with no sorting here, so the caller decides which rows survive the
   * fold. Each key must be unique in the list.
   */
  rows: readonly { key: string; label: string; sub?: string; count: number }[];
  /** The rows follow one another, as hours do, so none is folded away. */
  ordered?: boolean;
  /** Stands below the rows. */
  children?: ReactNode;
  "data-walkthrough"?: string;
}

/** Counts of scans, as bars against the largest. It needs the "eventSmallItems" catalogue. */
export function RefusedScanBarList(props: RefusedScanBarListProps) {
  const { title, subtitle, rows, ordered = false, children, ...rest } = props;
  const { t } = useTranslation("eventSmallItems", { keyPrefix: "refused" });
  const format = useFormat();
  const [showsAll, setShowsAll] = useState(false);
  // The 1 keeps the division sound when there are no rows or all counts are zero. Counts of 8 and
  // 3 give bars of 100 and 38.
  const largest = Math.max(1, ...rows.map(({ count }) => count));
  const isLong = !ordered && rows.length > LIMIT;
  return (
    <Card title={title} subtitle={subtitle} {...rest}>
      <ul className="tw:flex tw:flex-col tw:gap-3">
        {(isLong && !showsAll ? rows.slice(0, LIMIT) : rows).map(({ key, label, sub, count }) => (
          <li key={key} className="tw:flex tw:flex-col tw:gap-1.5">
            <div className="tw:flex tw:items-baseline tw:justify-between tw:gap-2 tw:text-sm">
              <span className="tw:min-w-0 tw:wrap-anywhere">
                {label}
                {sub && <span className="tw:text-ink-soft"> · {sub}</span>}
              </span>
              <span className="tw:font-medium tw:tabular-nums">{format.number(count)}</span>
            </div>
            <ProgressBar value={Math.round((100 * count) / largest)} hasDotAtZero={false} ariaLabel={label} />
          </li>
        ))}
      </ul>
      {isLong && (
        <Button variant="tertiary" size="sm" fitContent className="tw:mt-4" onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? t("showFewer") : t("showAll", { count: rows.length })}
        </Button>
      )}
      {children}
    </Card>
  );
}
