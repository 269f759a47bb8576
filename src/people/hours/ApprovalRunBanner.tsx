/*
 * Shows an approval run in one of two forms, chosen by `isRunOpen`. While the run is open, it
 * tells the progress and who started it, with a stop button where the run allows one. Afterwards
 * it tells the outcome and counts the lines left out by reason, and can be dismissed. It keeps no
 * state: stopping and dismissing are up to the caller.
 */
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { useHoursLabels } from "../useHoursLabels";
import { isRunOpen, type ApprovalRun } from "./hours";

/** Why lines were left, in the order in which they are told; any other reason counts as "other". */
const REASONS = ["flagged", "changed", "own_line"];

interface ApprovalRunBannerProps {
  run: ApprovalRun;
  isStopping: boolean;
  onStop: () => void;
  onDismiss: () => void;
}

/** How far the approval of all waiting hours is, and then what came of it. */
export function ApprovalRunBanner({ run, isStopping, onStop, onDismiss }: ApprovalRunBannerProps) {
  const { t, duration } = useHoursLabels();
  const { status, approvedCount, approvedMinutes, byYou, requestedByLabel } = run;

  if (isRunOpen(run)) {
    // Shown only if the run isn't the reader's own; without a name, it speaks of a teammate.
    const starter = requestedByLabel ? t("run.startedBy", { name: requestedByLabel }) : t("run.startedByTeammate");
    return (
      <Callout role="status">
        <div>
          <p className="tw:font-medium">
            {status === "queued" && !approvedCount
              ? t("run.starting")
              : t("approveAll.progress", { count: approvedCount })}
          </p>
          <p className="tw:text-ink-soft">{byYou ? t("run.background") : starter}</p>
        </div>
        {run.canStop && (
          <Button size="sm" variant="tertiary" data-confirms isLoading={isStopping} onClick={onStop}>
            {t("approveAll.stop")}
          </Button>
        )}
      </Callout>
    );
  }

  const result = approvedCount
    ? t("run.approved", { count: approvedCount, hours: duration(approvedMinutes) })
    : t("run.approvedNone");
  // A code without a text of its own falls back to "other". Lines approved before the failure are
  // still told; with none, the second entry is `false` and is filtered out below.
  const failed = [t([`run.failed.${run.errorCode || "other"}`, "run.failed.other"]), approvedCount > 0 && result];
  // A closed run whose status isn't listed here is told as failed.
  const told: Record<string, string> = { done: result, stopped: sentences(t("run.stopped"), result) };

  // Unlisted reasons are added up, so no skipped line goes untold: { flagged: 2, x: 1, y: 3 }
  // becomes flagged 2 and other 4. Reasons with a count of 0 are dropped.
  const others = Object.entries(run.skipped).filter(([reason]) => !REASONS.includes(reason));
  const left = [
    ...REASONS.map((reason) => [reason, run.skipped[reason] ?? 0] as const),
    ["other", others.reduce((total, [, count]) => total + count, 0)] as const,
  ].filter(([, count]) => count > 0);

  return (
    <Callout
      role="status"
      iconName={status === "done" ? "tick-circle" : "warning"}
      dismissLabel={t("actions.close")}
      onDismiss={onDismiss}
    >
      <p className="tw:font-medium">{told[status] ?? failed.filter(Boolean).join(" ")}</p>
      {left.length > 0 && (
        <div>
          <p>{t("run.left", { count: run.skippedCount })}</p>
          <ul className="tw:list-disc tw:pl-5">
            {left.map(([reason, count]) => (
              <li key={reason}>{t(`run.reasons.${reason}`, { count })}</li>
            ))}
          </ul>
        </div>
      )}
    </Callout>
  );
}
