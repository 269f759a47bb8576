/*
 * Gives a cue's times in one line, in one of two forms: the planned time with the expected one if
 * it differs enough, or the recorded start and finish with how far off plan they were. The button
 * for correcting times belongs to the second form.
 */
import { Button } from "@/kit/actions/Button";
import type { Cue, CueTiming } from "../../cues";
import { latenessOf, useRunningOrderLabels } from "../useRunningOrderLabels";
import { useShowDayLabels } from "../useShowDayLabels";
import { minutesBetween } from "./cue-times";

interface CueTimesProps {
  cue: Cue;
  timing?: CueTiming;
  /** Given only to who may correct the times. */
  onFix?: (cue: Cue) => void;
}

/** When a cue began and ended, or else when it is expected to. */
export function CueTimes({ cue, timing, onFix }: CueTimesProps) {
  const { t, varianceText } = useRunningOrderLabels();
  const { clock } = useShowDayLabels();
  const { actualStart, actualFinish, startVariance, finishVariance, projectedStart } = timing ?? {};
  // These are the statuses in which a start should be on record.
  const isCalled = cue.status === "live" || cue.status === "done";
  const line = "tw:flex tw:min-h-7 tw:flex-wrap tw:items-center tw:gap-x-2 tw:text-sm tw:text-ink-soft";

  // A called cue without recorded times skips this branch if onFix is given, since otherwise there
  // would be no button to enter the missing times.
  if (!actualStart && !actualFinish && !(onFix && isCalled)) {
    // Without a projection the delay counts as 0 minutes.
    const delay = projectedStart ? minutesBetween(cue.startsAt, projectedStart) : 0;
    const times = [
      t("live.planned", { time: clock(cue.startsAt) }),
      latenessOf(delay) !== "onTime" && t("live.expected", { time: clock(projectedStart) }),
    ];
    return <p className={line}>{times.filter(Boolean).join(" · ")}</p>;
  }
  return (
    <div className={line}>
      {actualStart && (
        <span>{t("live.started", { time: clock(actualStart), lateness: varianceText(startVariance ?? 0) })}</span>
      )}
      {actualFinish && (
        <span>{t("live.finished", { time: clock(actualFinish), lateness: varianceText(finishVariance ?? 0) })}</span>
      )}
      {onFix && (
        <Button size="xs" variant="ghost" onClick={() => onFix(cue)}>
          {t("live.fixTime")}
        </Button>
      )}
    </div>
  );
}
