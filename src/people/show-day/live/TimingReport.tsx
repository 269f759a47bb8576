/*
 * Draws one line for each stage with timed cues: how many were timed, how many started late, the
 * average variance and the worst delay, all taken from the timing of the live day and not counted
 * here.
 */
import { Card } from "@/kit/layout/Card";
import { labelBefore } from "@/kit/values/labelled";
import { isTracked, type LiveShowDay } from "../../cues";
import { useRunningOrderLabels } from "../useRunningOrderLabels";

/** How well each stage has kept to its plan. */
export function TimingReport({ live: { timing, stages, cues } }: { live: LiveShowDay }) {
  const { t, varianceText } = useRunningOrderLabels();
  // A stage with no timed cue would have nothing to average, so it gets no line, and without lines
  // there is no card.
  const kept = timing.stages.filter((stage) => isTracked(stage) && stage.report.tracked > 0);
  if (!kept.length) return null;
  // A null id stands for the whole site. An id that isn't among the stages gets a general name
  // instead of failing.
  const nameOf = (stageId: string | null) =>
    stageId ? (stages.find(({ id }) => id === stageId)?.name ?? t("panel.thisStage")) : t("report.wholeSite");
  return (
    <Card icon="stats" title={t("report.title")}>
      <ul className="tw:flex tw:flex-col tw:gap-2">
        {kept.map(({ stageId, report: { tracked, startedLate, averageStartVariance, worst } }) => (
          <li key={stageId}>
            <b className="tw:font-medium">{labelBefore(nameOf(stageId))}</b>
            {t("report.line", {
              count: tracked,
              late: startedLate,
              average: varianceText(averageStartVariance ?? 0),
            })}
            {worst && worst.minutes > 0 && (
              <>
                {" · "}
                {t("report.worst", {
                  title: cues.find(({ id }) => id === worst.cueId)?.title ?? "",
                  count: worst.minutes,
                })}
              </>
            )}
          </li>
        ))}
      </ul>
    </Card>
  );
}
