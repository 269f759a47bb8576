/*
 * Draws one stage's card from a now-and-next that is already worked out: the badge for lateness,
 * the current item with its minutes left, and the next one with its start. It keeps no clock or
 * state of its own, so the minutes move on only when the screen renders it with a new `now`.
 */
import { Badge } from "@/kit/badges/Badge";
import { StageBadge } from "@/kit/badges/StageBadge";
import { cn } from "@/kit/cn";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { clockNumber, type CueView, type StageNowNext } from "@/people/stage-now-next";
import { useSmallItemsLabels } from "@/people/useSmallItemsLabels";

interface BackstageStageCardProps {
  stage: StageNowNext;
  /** What the event's clock shows, by `clockNumber`. */
  now: number;
  /**
   * Enlarges text and padding from the `md` width up; the screen sets it for at most four stages.
   */
  large: boolean;
}

/** What is on a stage and what comes next, to be read from across the room. */
export function BackstageStageCard({ stage, now, large }: BackstageStageCardProps) {
  const { t, clockLabel } = useSmallItemsLabels();
  // The stage's own `now` is an item, renamed because the `now` of the props is the clock. Without
  // lateness the on-time badge still needs `tracking`, and a changeover of 0 is left out.
  const { name, colour, now: current, next, lateMinutes, tracking, changeoverMinutes } = stage;
  // Rounded up, so that a minute already begun still counts: 90,000 ms left give ceil(1.5) = 2. An
  // item past its end stays at 0 instead of going negative.
  const minutesLeft = current ? Math.max(0, Math.ceil((clockNumber(current.endsAt) - now) / 60_000)) : 0;
  const label = "tw:font-medium tw:text-ink-soft";
  const titleOf = (view: CueView | null) =>
    cn(
      "tw:text-2xl tw:text-balance tw:wrap-anywhere",
      view ? "tw:font-semibold" : "tw:text-ink-soft",
      large && "tw:md:text-4xl",
    );
  // Only the part about now is a live region, so screen readers aren't told of changes under next.
  return (
    <SurfaceCard
      as="section"
      aria-label={name}
      className={cn("tw:flex tw:flex-col tw:gap-5 tw:text-lg", large && "tw:md:p-6 tw:md:text-2xl")}
    >
      <header className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <h2 className="tw:min-w-0">
          <StageBadge
            name={name}
            color={colour}
            labelClassName={cn("tw:text-xl tw:font-semibold tw:text-ink", large && "tw:md:text-2xl")}
          />
        </h2>
        {lateMinutes > 0 ? (
          <Badge variant="danger" text={t("screen.late", { count: lateMinutes })} />
        ) : (
          tracking && <Badge variant="success" text={t("screen.onTime")} />
        )}
      </header>
      <div aria-live="polite">
        <h3 className={label}>{t("screen.now")}</h3>
        <p className={titleOf(current)}>{current?.title ?? t("screen.nothingNow")}</p>
        {current && (
          <p className="tw:tabular-nums">
            {t("screen.endsAt", { time: clockLabel(current.endsAt), count: minutesLeft })}
          </p>
        )}
      </div>
      <div>
        <h3 className={label}>{t("screen.next")}</h3>
        <p className={titleOf(next)}>{next?.title ?? t("screen.nothingNext")}</p>
        {next && (
          <p className="tw:tabular-nums">
            {[
              t("screen.startsAt", { time: clockLabel(next.startsAt) }),
              !!changeoverMinutes && t("screen.changeover", { count: changeoverMinutes }),
            ]
              .filter(Boolean)
              .join(" · ")}
          </p>
        )}
      </div>
    </SurfaceCard>
  );
}
