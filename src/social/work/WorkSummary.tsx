/*
 * Reads the totals of a brand's work and shows them as a strip of figures. `workSummaryQuery`
 * gives either the server's own totals or a count of the first open items, and the flags in the
 * answer decide what is shown: whether to poll, whether to say that the totals are being updated,
 * and whether the open total is only a lower bound.
 */
import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { workSummaryQuery, type WorkQueueSummary } from "./work-items";

/**
 * In milliseconds, like `every`: at one read in 5,000 ms this leaves room for about 60 reads.
 */
const MINUTES_5 = 300_000;

/** The totals above the list. While the server brings them up to date they are read again, for five minutes. */
export function WorkSummary({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialWork");
  const summary = usePolledQuery(workSummaryQuery(brandId), {
    // Totals counted from the first items have `isExact` false and `isCurrent` true, so they
    // aren't polled: only the server's own totals can be behind and catch up.
    isBusy: ({ isExact, isCurrent }) => isExact && !isCurrent,
    every: 5000,
    limit: MINUTES_5,
  });
  return (
    <section aria-label={t("summary.label")} className="tw:flex tw:flex-col tw:gap-3">
      {summary.isError && summary.data && (
        <RefreshFailedAlert message={t("errors.summaryFailed")} onRetry={summary.refetch} />
      )}
      <LoadState of={summary} failedTitle={t("errors.summaryFailed")}>
        {(totals) => (
          <>
            <Totals totals={totals} />
            {!totals.isCurrent && (
              <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
                {t("summary.updating")}
                {summary.hasTimedOut && (
                  <Button variant="tertiary" size="xs" onClick={summary.keepWaiting}>
                    {t("summary.refresh")}
                  </Button>
                )}
              </p>
            )}
          </>
        )}
      </LoadState>
    </section>
  );
}

function Totals({ totals }: { totals: WorkQueueSummary }) {
  const { t } = useTranslation("socialWork");
  const format = useFormat();
  // With `hasMoreOpen` the open total is a lower bound: 50 counted rows with more to come read as
  // "at least 50". `overdueOpen` is null when it wasn't counted, and null is no more highlighted
  // than 0 is. An empty `oldestOpenAt` leaves the footer out.
  const { openTotal, hasMoreOpen, overdueOpen, snoozedTotal, oldestOpenAt } = totals;
  return (
    <StatStrip
      items={[
        {
          key: "open",
          label: t("summary.open"),
          value: hasMoreOpen ? t("summary.atLeast", { count: openTotal }) : format.number(openTotal),
          footer: oldestOpenAt && t("summary.oldest", { time: format.relative(oldestOpenAt) }),
        },
        { key: "overdue", label: t("summary.overdue"), value: format.number(overdueOpen), highlight: !!overdueOpen },
        { key: "snoozed", label: t("summary.snoozed"), value: format.number(snoozedTotal) },
      ]}
    />
  );
}
