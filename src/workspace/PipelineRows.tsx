/*
 * Draws a list of pipeline events, each with a status dot, an icon, a label, a title and its age.
 * The helpers of `pipeline-event` interpret the events; here their answers are turned into colours
 * and classes. The rows keep the order of `events`.
 */
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { useNow } from "@/kit/status/useNow";
import {
  isPipelineEventAnalysed,
  isPipelineEventFailed,
  pipelineEventAge,
  pipelineEventLabel,
  pipelineEventTitle,
  pipelineResourceIcon,
  type PipelineEvent,
} from "./pipeline/pipeline-event";

/** The pipeline's steps, one to a line. Needs the `pipeline` catalogue. */
export function PipelineRows({ events, rowClassName }: { events: PipelineEvent[]; rowClassName: string }) {
  // One `now` serves the whole list, so the ages in all rows are measured against the same moment.
  const now = useNow(1000);

  return (
    <ul>
      {events.map((event, index) => {
        const hasFailed = isPipelineEventFailed(event);
        // Failure counts first: an event that failed before it was analysed is not under way. So a
        // failed one gets "attention", an analysed one "healthy", and one that is neither gets
        // "waiting" and a pulsing dot.
        const isUnderWay = !hasFailed && !isPipelineEventAnalysed(event);
        return (
          <li key={index} className={cn("tw:flex tw:items-center tw:gap-2", rowClassName)}>
            <StatusDot
              size="sm"
              color={statusColors[hasFailed ? "attention" : isUnderWay ? "waiting" : "healthy"]}
              className={cn(isUnderWay && "tw:animate-pulse")}
            />
            <span className={cn("tw:grow tw:truncate", hasFailed && "tw:text-danger")}>
              <span aria-hidden>{pipelineResourceIcon(event.resource_type)}</span>{" "}
              <span className={cn(!hasFailed && "tw:text-ink-soft")}>{pipelineEventLabel(event)}</span>{" "}
              <span className="tw:font-medium">{pipelineEventTitle(event)}</span>
            </span>
            <span className="tw:shrink-0 tw:text-xs tw:text-ink-faint tw:tabular-nums">
              {pipelineEventAge(event, now)}
            </span>
          </li>
        );
      })}
    </ul>
  );
}
