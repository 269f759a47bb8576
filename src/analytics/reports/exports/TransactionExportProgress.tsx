/*
 * Shows how the followed export stands and, once it is completed, offers its file. Status and
 * progress come from the task, the row counts and expiry date from the task's summary, and the
 * period and start time from the recent list. The last two may be missing, and the view then
 * leaves out those details or uses a general text.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { isTaskFinished } from "@/kernel/downloads/export-task";
import type { QueuedExport } from "@/kernel/downloads/useQueuedExport";
import { useFormat } from "@/kernel/format/useFormat";
import { ExportSummaryText } from "./ExportSummaryText";
import { KEPT_DAYS, recentExportsQuery, summaryOf } from "./transaction-exports";
import type { ExportDownload } from "./useExportDownload";

interface ProgressProps {
  brandId: string;
  file: QueuedExport;
  emailRequested: boolean;
  download: ExportDownload;
}

export function TransactionExportProgress({ brandId, file, emailRequested, download }: ProgressProps) {
  const { t } = useTranslation("brandSales", { keyPrefix: "export" });
  const format = useFormat();
  const { task, checkFailed, checkRefused } = file;
  // Uses the same query as the recent list, so both read one cache entry, and the polling of the
  // list shown below keeps this one current too.
  const { data: recent } = useQuery(recentExportsQuery(brandId));
  const button = (label: string, onClick: () => void) => (
    <Button variant="tertiary" onClick={onClick}>
      {label}
    </Button>
  );

  // A refused check offers only a new start, as asking again is pointless. A failed check offers
  // another try, plus a new start if no task has been seen yet.
  const checkNotice = checkFailed && (
    <Callout role="alert" iconName="warning">
      {t(checkRefused ? "notFound" : "checkFailed")}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {!checkRefused && button(t("checkAgain"), file.checkAgain)}
        {(!task || checkRefused) && button(t("startAnother"), file.dismiss)}
      </div>
    </Callout>
  );
  // A refusal replaces even a task that is already known. Below this line the task exists and the
  // check wasn't refused, so checkNotice can then only offer another try.
  if (!task || checkRefused) return checkNotice || <LoadingBar title={t("status.queued")} />;

  const summary = summaryOf(task);
  // Whoever comes back for another period must see that this file isn't theirs.
  const started = recent?.find(({ taskId }) => String(taskId) === task.id);
  // Expiry wins over the status: a completed task whose file has expired is headed as expired and
  // gets no download button.
  const heading = t(started?.expired ? "recent.state.expired" : `status.${task.status}`);
  // The exact day is given if the summary has one, otherwise the general number of days.
  const ending = summary?.expiresAt
    ? t("expiresOn", { date: format.day(summary.expiresAt) })
    : t("expires", { days: KEPT_DAYS });
  // A failed check is shown only beside a running task, because a finished one needs no further
  // checks. A completed task keeps its counts after expiry, but the line about the file then says
  // that it can't be downloaded any more.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <h3 aria-live="polite" className="tw:text-base tw:font-semibold">
        {heading}
      </h3>
      {started?.dateFrom && started.dateTo && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("recent.range", { from: format.day(started.dateFrom), to: format.day(started.dateTo) })} ·{" "}
          {t("recent.started", { date: format.moment(started.startedAt) })}
        </p>
      )}
      {isTaskFinished(task) ? (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {task.status === "completed" && !started?.expired && (
            <Button
              startIcon={<Icon name="download" />}
              isLoading={download.pendingInput === task.id}
              disabled={download.isPending}
              onClick={() => download.start(task.id)}
            >
              {t("download")}
            </Button>
          )}
          {button(t(task.status === "failed" ? "startAgain" : "startAnother"), file.dismiss)}
        </div>
      ) : (
        <>
          <ProgressBar value={task.progress} minVisibleValue={4} ariaLabel={heading} />
          <p className="tw:text-sm tw:text-ink-soft">
            {t("keepGoing")} {emailRequested && t("emailComing")}
          </p>
          {checkNotice}
        </>
      )}
      {task.status === "completed" && (
        <div className="tw:text-sm tw:text-ink-soft">
          <p>{started?.expired ? t("problem.downloadRefused", { days: KEPT_DAYS }) : ending}</p>
          {summary && <ExportSummaryText summary={summary} />}
        </div>
      )}
    </div>
  );
}
