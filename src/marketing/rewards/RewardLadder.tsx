/*
 * Draws the tiers of a reward as a row of badges with dividers, or as a column when its own width,
 * not the window's, is small. A tier's level follows from its place alone.
 */
import { Fragment } from "react";
import { useElementWidth } from "@/kit/browser/useElementWidth";
import { RewardLevelProgress, type RewardLevel } from "@/kit/charts/RewardLevelProgress";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";

const LEVELS: RewardLevel[] = ["bronze", "silver", "gold", "platinum", "diamond"];
/**
 * Exclusive: at 649 the ladder is a column, at 650 a row.
 */
export const COMPACT_BELOW = 650;

/**
 * Place 0 is bronze and 4 diamond; a sixth tier, at place 5, is diamond again.
 */
export const levelAt = (place: number): RewardLevel => LEVELS[place] ?? "diamond";

/** The rungs of a cash-back ladder, the lowest first. */
export function RewardLadder({ tiers }: { tiers: { tickets: number; percent: number }[] }) {
  const [measure, width] = useElementWidth();
  const isCompact = width < COMPACT_BELOW;
  return (
    <div ref={measure} className={cn("tw:flex tw:items-center tw:justify-evenly tw:gap-2", isCompact && "tw:flex-col")}>
      {tiers.map(({ tickets, percent }, place) => (
        <Fragment key={place}>
          {place > 0 && <Icon name={isCompact ? "rewards-divider-mobile" : "rewards-divider"} />}
          <RewardLevelProgress tickets={tickets} percent={percent} level={levelAt(place)} isMobile={isCompact} />
        </Fragment>
      ))}
    </div>
  );
}
