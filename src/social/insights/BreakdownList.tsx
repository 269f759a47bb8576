/*
 * Draws a card with the biggest buckets of a count by name, sorted from large to small, with bars
 * measured against the first of them and not against the total.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Card } from "@/kit/layout/Card";
import { ProgressBar } from "@/kit/status/ProgressBar";

const SHOWN = 6;

interface BreakdownListProps {
  title: string;
  breakdown: Record<string, number>;
  nameOf?: (bucket: string) => string;
}

/** The largest parts of something, each beside the largest of all. */
export function BreakdownList({ title, breakdown, nameOf = String }: BreakdownListProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "demographics" });
  const format = useFormat();
  // Sorts before cutting, or large buckets late in the record would be lost. With eight buckets
  // the two smallest are dropped without a remainder row.
  const largest = Object.entries(breakdown)
    .toSorted(([, a], [, b]) => b - a)
    .slice(0, SHOWN);
  // The first entry is the largest after sorting. With 400 and 100 the bars stand at 100 and 25.
  // The 0 serves an empty breakdown, which draws no bars.
  const [, most = 0] = largest[0] ?? [];
  return (
    <Card title={title}>
      {!largest.length && <p className="tw:text-ink-soft">{t("empty")}</p>}
      <ul className="tw:flex tw:flex-col tw:gap-3 tw:empty:hidden">
        {largest.map(([bucket, count]) => (
          <li key={bucket}>
            <p className="tw:mb-1 tw:flex tw:justify-between tw:gap-3 tw:text-sm">
              <span className="tw:min-w-0 tw:wrap-anywhere">{nameOf(bucket)}</span>
              <span className="tw:font-medium tw:tabular-nums">{format.compact(count)}</span>
            </p>
            <ProgressBar size="thin" hasDotAtZero={false} value={(count / most) * 100} ariaLabel={nameOf(bucket)} />
          </li>
        ))}
      </ul>
    </Card>
  );
}
