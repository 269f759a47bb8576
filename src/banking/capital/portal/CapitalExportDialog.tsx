/*
 * Shows the dialog in which a user chooses what to export, starts it, follows its progress and
 * downloads the result or an earlier file. The dialog keeps no state of its own: what it shows
 * comes from `file`, the object `useCapitalAgreementExport` returns, and its buttons call back
 * into that object. A refusal replaces the body and takes the buttons away. Otherwise the presence
 * of `taskId` decides between the form and the progress view.
 */
import { useTranslation } from "react-i18next";
import { isAtWork } from "@/kernel/api/at-work";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { CapitalPortalErrorState, RetryNotice } from "./portal-pieces";
import type { RecentExport } from "./portal-service";
import type { CapitalExport } from "./useCapitalAgreementExport";

export function CapitalExportDialog({ file, onClose }: { file: CapitalExport; onClose: () => void }) {
  const { t } = useTranslation("capitalPortal");
  const kinds = (["repayments", "advances"] as const).map((value) => ({ value, label: t(`${value}.title`) }));
  // Once a task is followed, the buttons offer another export or the download; before that, cancel
  // or prepare. The download button compares ids, so fetching a different file from the list below
  // does not make it spin.
  const actions = file.taskId ? (
    <>
      <Button variant="tertiary" onClick={file.startAnother}>
        {t("export.another")}
      </Button>
      <Button
        disabled={!file.hasDownload}
        isLoading={file.downloadingTaskId === file.taskId}
        onClick={file.downloadCurrent}
      >
        {t("export.download")}
      </Button>
    </>
  ) : (
    <>
      <Button variant="tertiary" onClick={onClose}>
        {t("common:cancel")}
      </Button>
      <Button isLoading={file.isStarting} onClick={file.startExport}>
        {t("export.prepare")}
      </Button>
    </>
  );
  // Stays 0 until the task has loaded; a progress of 41.6 reads as 42.
  const progress = Math.round(file.task?.progress ?? 0);
  // Shown only once `taskFinished` holds, so a missing download here means a task that ended
  // without a file, not one still running.
  const outcome = t(file.hasDownload ? "export.ready" : "export.recentFailed");
  // While the current task runs, its own row is left out because the progress view above already
  // stands for it. When it finishes, the row joins the list with its own download button.
  const earlier = file.recent.filter(({ id }) => file.taskFinished || id !== file.taskId);

  return (
    <BaseModal isOpen title={t("export.title")} onClose={onClose} actions={!file.refusal && actions}>
      {file.refusal ? (
        <CapitalPortalErrorState refusal={file.refusal} />
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-4">
          {file.taskId ? (
            <>
              <output>{file.taskFinished ? outcome : t("export.recentInProgress", { progress })}</output>
              <ProgressBar value={progress} ariaLabel={t("export.title")} />
            </>
          ) : (
            <>
              <p className="tw:text-ink-soft">{t("export.intro")}</p>
              <Select
                ariaLabel={t("export.kind")}
                options={kinds}
                value={kinds.find(({ value }) => value === file.kind) ?? null}
                onChange={(option) => option && file.setKind(option.value)}
              />
            </>
          )}
          {file.checkFailed && <RetryNotice onRetry={file.checkAgain}>{t("export.checkFailed")}</RetryNotice>}
          {file.problem && (
            <Callout role="alert" iconName="error-circle">
              {t(`export.problem.${file.problem}`)}
            </Callout>
          )}
          {(file.recentFailed || file.recentStale) && (
            <RetryNotice onRetry={file.retryRecent}>{t("export.recentLoadFailed")}</RetryNotice>
          )}
          {earlier.length > 0 && (
            <section>
              <h3 className="tw:text-sm tw:font-semibold">{t("export.recent")}</h3>
              <RecordList>
                {earlier.map((row) => (
                  <CapitalExportRow key={row.id} row={row} file={file} />
                ))}
              </RecordList>
            </section>
          )}
        </div>
      )}
    </BaseModal>
  );
}

/**
 * One row of the recent list. It takes the whole `file` object for two things: the download
 * action, and the id being downloaded, which makes only the matching row spin.
 */
function CapitalExportRow({ row, file }: { row: RecentExport; file: CapitalExport }) {
  const { t } = useTranslation("capitalPortal", { keyPrefix: "export" });
  const format = useFormat();
  // The order of the checks matters. `ready` comes first, so a row flagged both ready and expired
  // reads as ready, in step with the button below, which looks at `ready` alone. A status that is
  // neither failed nor at work ends as unavailable.
  function state() {
    if (row.ready) return row.expiresAt ? t("recentReady", { date: format.moment(row.expiresAt) }) : t("ready");
    if (row.expired) return t("recentExpired");
    if (row.status === "failed") return t("recentFailed");
    return isAtWork(row.status)
      ? t("recentInProgress", { progress: Math.round(row.progress) })
      : t("recentUnavailable");
  }
  // Only a null `rows` drops the count from the notes; an export of 0 rows still says so.
  return (
    <RecordRow
      title={row.startedAt ? format.moment(row.startedAt) : t("recentUnknownDate")}
      notes={[row.rows !== null && t("rows", { count: row.rows }), state()]}
    >
      {row.ready && (
        <Button
          variant="tertiary"
          size="xs"
          isLoading={file.downloadingTaskId === row.id}
          onClick={() => file.downloadRecent(row.id)}
        >
          {t("download")}
        </Button>
      )}
    </RecordRow>
  );
}
