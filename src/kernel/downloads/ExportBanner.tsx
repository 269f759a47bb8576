/*
 * Draws both ends of a queued export: the button that starts it and the banner that follows it
 * from preparation to download. Neither keeps state of its own. Both read one object from
 * useQueuedExport, and their clicks go back into its functions, whose changes come round with the
 * next render. Give both the same object, or the button won't know what the banner is following.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { useFormat } from "../format/useFormat";
import { isTaskFinished } from "./export-task";
import type { QueuedExport } from "./useQueuedExport";

/**
 * What stands after the spread can't be overridden by the caller: loading and the click belong to
 * the export, and a caller's "disabled" can only add to that of a running one. Variant and icon
 * stand before it and may be replaced.
 */
export function ExportButton({ of, children, ...button }: { of: QueuedExport } & ButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      variant="tertiary"
      startIcon={<Icon name="download" />}
      {...button}
      isLoading={of.isStarting}
      disabled={of.isRunning || button.disabled}
      onClick={of.startExport}
    >
      {children ?? t("queuedExport.button")}
    </Button>
  );
}

/** A file waits for its user, who may come back for it when much has changed. */
export function ExportDate({ startedAt }: { startedAt: number | null }) {
  const { t } = useTranslation();
  const format = useFormat();
  // A null start renders nothing, as for a task that was followed without a known start.
  return (
    startedAt && <p className="tw:text-ink-soft">{t("common:queuedExport.upTo", { date: format.moment(startedAt) })}</p>
  );
}

interface ExportBannerProps {
  of: QueuedExport;
  /** A section whose texts replace those of "common:queuedExport", such as "events:membership.export". */
  texts?: string;
}

/** How an export is getting on, and what to do next; nothing while there is none. */
export function ExportBanner({ of, texts = "common:queuedExport" }: ExportBannerProps) {
  const { t } = useTranslation();
  // The first key that has a text wins, so a section needs to hold only what differs. With
  // "events:membership.export", "failed" is looked up there first and then in
  // "common:queuedExport".
  const say = (key: string) => t([`${texts}.${key}`, `common:queuedExport.${key}`]);
  const action = (key: string, onClick: () => void, isLoading = false) => (
    <Button size="sm" onClick={onClick} isLoading={isLoading}>
      {say(key)}
    </Button>
  );
  // Dismissing forgets the task, so only ends and failed checks are drawn with this; the callout
  // for a file in preparation has no such button.
  const outcome = (iconName: "warning" | "tick-circle", key: string, next: ReactNode, note?: ReactNode) => (
    <Callout role="status" iconName={iconName} onDismiss={of.dismiss} dismissLabel={say("dismiss")}>
      <div>
        <p>{say(key)}</p>
        {note}
      </div>
      {next}
    </Callout>
  );

  function status() {
    // A failed check can still hold the task from an earlier one. If that was finished, its result
    // stands and the failure is passed over. A refused check offers no button, because asking
    // again would bring the same answer.
    if (of.checkFailed && !isTaskFinished(of.task))
      return of.checkRefused
        ? outcome("warning", "notFound", null)
        : outcome("warning", "checkFailed", action("checkAgain", of.checkAgain));
    // The failed task stays on show until the new one has its id, so the button must show the
    // loading itself.
    if (of.task?.status === "failed")
      return outcome("warning", "failed", action("startAgain", of.startExport, of.isStarting));
    if (of.task?.status === "completed")
      return outcome(
        "tick-circle",
        "ready",
        action("download", of.downloadFile, of.isDownloading),
        <ExportDate startedAt={of.startedAt} />,
      );
    // Queued and running tasks end up here, and so does a task whose first check is still out: it
    // is undefined, and its progress counts as 0.
    return (
      <Callout role="status">
        <p>{say("preparing")}</p>
        <ProgressBar
          value={of.task?.progress ?? 0}
          minVisibleValue={2}
          ariaLabel={say("preparing")}
          className="tw:w-full"
        />
        <p className="tw:text-ink-soft">
          {t([`${texts}.keepGoing`, `${texts}.keepWorking`, "common:queuedExport.keepWorking"])}
        </p>
      </Callout>
    );
  }

  // The problem stands apart from the status, because a refused start leaves no task to report on,
  // and a failed download leaves the finished one with its button for another try.
  return (
    <>
      {of.problem && (
        <Callout role="alert" iconName="warning">
          {say(`problem.${of.problem}`)}
        </Callout>
      )}
      {of.taskId && status()}
    </>
  );
}
