/*
 * Shows one research run as a card: a status badge, a sentence on what is being done, the time it
 * started, its progress notes, and then either the error or the outcome. Everything is derived
 * from `run` on each render, and the card keeps no state. `isUnderWay` decides about the pulsing
 * dot and about which note stands out. The caller's `children` come last, whatever the status is.
 */
import type { ReactNode } from "react";
import { Trans, useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { isResearchKind } from "./research-results";
import { isUnderWay, type ResearchRun } from "./research-runs";

interface ResearchRunCardProps {
  run: ResearchRun;
  className?: string;
  /** What can be done with the outcome. */
  children?: ReactNode;
}

/** What Orin is looking for, how far she is, and how it ended. */
export function ResearchRunCard({ run, className, children }: ResearchRunCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "research" });
  const format = useFormat();
  const { kind, status, progressNotes, errorMessage, output } = run;
  // Undefined as long as there is no output. Summaries "A" and "B" become "A · B", which goes into
  // the sentence about the hotels found, or stands alone for an outcome of another kind.
  const sources = output?.sources.map(({ summary }) => summary).join(" · ");
  const isActive = isUnderWay(run);
  // The first part of the sentence's key: "running" while under way, "done" after success, and
  // false for any other status. A finished run of kind `find_hotels`, if `isResearchKind` accepts
  // it, thus reads `done.find_hotels`; with false, or with a kind it doesn't accept, the key is
  // "stopped".
  const doing = isActive ? "running" : status === "succeeded" && "done";
  // With `aria-live="polite"`, screen readers announce new notes and the outcome as they arrive,
  // without interrupting what is being read.
  return (
    <SurfaceCard aria-live="polite" className={cn("tw:flex tw:flex-col tw:gap-2 tw:text-sm", className)}>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2.5 tw:gap-y-1">
        <StatusBadge
          size="small"
          status={status}
          texts="eventManagement:research.statuses"
          exceptions={{ pending: "orin" }}
        />
        {isActive && <span aria-hidden className="tw:size-2 tw:animate-pulse tw:rounded-full tw:bg-accent" />}
        <span>
          <Trans
            t={t}
            i18nKey={doing && isResearchKind(kind) ? `${doing}.${kind}` : "stopped"}
            components={{ orin: <b className="tw:font-medium tw:text-accent" /> }}
          />
        </span>
        <time dateTime={run.startedAt} className="tw:ml-auto tw:text-xs tw:text-ink-faint tw:tabular-nums">
          {format.relative(run.startedAt)}
        </time>
      </div>
      {progressNotes.length > 0 && (
        <ol aria-label={t("notes")} className="tw:flex tw:flex-col tw:gap-1">
          {progressNotes.map(({ message, currentUrl }, place) => (
            <li
              key={place}
              className={cn(
                "tw:flex tw:min-w-0 tw:flex-wrap tw:gap-x-2",
                isActive && (place === progressNotes.length - 1 ? "tw:font-medium" : "tw:text-ink-faint"),
              )}
            >
              {message}
              {currentUrl && (
                <span className="tw:max-w-60 tw:truncate tw:font-mono tw:text-xs tw:leading-5 tw:font-normal tw:text-ink-faint">
                  {currentUrl.replace(/^https?:\/\/(www\.)?/, "")}
                </span>
              )}
            </li>
          ))}
        </ol>
      )}
      {status === "failed" && errorMessage && <p className="tw:text-danger">{errorMessage}</p>}
      {output && (
        <p className="tw:flex tw:items-start tw:gap-1.5">
          <Icon name="check" size={16} className="tw:mt-0.5 tw:text-positive" />
          {output.kind === "find_hotels" ? t("found", { count: output.hotels.length, sources }) : sources}
        </p>
      )}
      {children}
    </SurfaceCard>
  );
}
