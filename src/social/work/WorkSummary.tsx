import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatStrip } from "@/kit/display/StatStrip";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { WORK_ITEM_KINDS } from "./work-access";
import { PRIORITY_BADGES } from "./work-item-cells";
import { WORK_ITEM_PRIORITIES, workSummaryQuery, type WorkQueueSummary } from "./work-items";

const MINUTES_5 = 300_000;

/** The totals above the list. While the server brings them up to date they are read again, for five minutes. */
export function WorkSummary({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialWork");
  const summary = usePolledQuery(workSummaryQuery(brandId), {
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
  const { openTotal, hasMoreOpen, overdueOpen, snoozedTotal, oldestOpenAt } = totals;
  const open = format.number(openTotal);
  const counted = (name: string, label: string, count = 0, variant = PRIORITY_BADGES.low) =>
    count > 0 && <Badge key={name} size="small" variant={variant} text={`${label} ${format.number(count)}`} />;
  return (
    <>
      <StatStrip
        items={[
          {
            key: "open",
            label: t("summary.open"),
            value: hasMoreOpen ? t("summary.atLeast", { count: openTotal }) : open,
          },
          { key: "overdue", label: t("summary.overdue"), value: format.number(overdueOpen), highlight: !!overdueOpen },
          { key: "snoozed", label: t("summary.snoozed"), value: format.number(snoozedTotal) },
        ]}
      />
      {openTotal > 0 && (
        <div className="tw:hidden tw:flex-wrap tw:items-center tw:gap-1.5 tw:text-sm tw:text-ink-soft tw:sm:flex">
          <span>{t("summary.byPriority")}</span>
          {WORK_ITEM_PRIORITIES.map((name) =>
            counted(name, t(`priority.${name}`), totals.byPriority[name], PRIORITY_BADGES[name]),
          )}
          <span className="tw:ml-4">{t("summary.byKind")}</span>
          {WORK_ITEM_KINDS.map((name) => counted(name, t(`kinds.${name}`), totals.byKind[name]))}
          {oldestOpenAt && (
            <span className="tw:ml-auto">{t("summary.oldest", { time: format.relative(oldestOpenAt) })}</span>
          )}
        </div>
      )}
    </>
  );
}
