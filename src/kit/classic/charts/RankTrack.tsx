/*
 * Draws one or two ranks as dots on a horizontal track that runs from place 1 at the left to `end`
 * at the right, with a tinted band up to place 3. `text` makes the figures that the legend and the
 * spoken label share, and `place` turns a rank into the percentage that sets the band's width and
 * a dot's position. A rank that is missing or not finite gets a dash as its figure and no dot.
 */
import { cn } from "../../cn";
import { ChartLegend } from "../../charts/ChartLegend";
import { clamp } from "../../charts/figures";

const OWNED = "var(--tw-color-chart-5)";
const COMPETITOR = "var(--tw-color-chart-8)";

interface RankTrackProps {
  ownedRank: number | null;
  competitorRank?: number | null;
  ownedLabel: string;
  competitorLabel?: string;
  /** Names the band of the first three places. */
  topLabel: string;
  locale?: string;
  maxRank?: number;
  size?: "sm" | "md";
  className?: string;
}

/**
 * `Number.isFinite` converts nothing, so null, undefined, NaN and Infinity all fail this one
 * check.
 */
const isRank = (rank: number | null | undefined): rank is number => Number.isFinite(rank);

/** A place in a ranking, beside a competitor's. */
export function RankTrack({
  ownedRank,
  competitorRank,
  ownedLabel,
  competitorLabel,
  topLabel,
  locale = "en-GB",
  maxRank = 30,
  size = "md",
  className,
}: RankTrackProps) {
  // At least 3, so that the band's `place(3)` fits on the track and `end - 1` can't be zero. A
  // `maxRank` of 1 gives 3, and 30.4 gives 30.
  const end = Math.max(3, Math.round(maxRank));
  const text = (rank?: number | null) =>
    isRank(rank) ? `#${rank.toLocaleString(locale, { maximumFractionDigits: 1 })}` : "—";
  // With `end` at 30, rank 1 sits at 0%, rank 3 at 2/29 or about 6.9%, and rank 45 is held at
  // 100%.
  const place = (rank: number) => `${((clamp(rank, 1, end) - 1) / (end - 1)) * 100}%`;
  // A dot past the end stops at the right edge, so the scale's last figure gets a "+", while the
  // legend still gives the true rank.
  const isBeyond = [ownedRank, competitorRank].some((rank) => isRank(rank) && rank > end);
  const entries = [
    { label: ownedLabel, figure: text(ownedRank), color: OWNED },
    ...(competitorLabel ? [{ label: competitorLabel, figure: text(competitorRank), color: COMPETITOR }] : []),
  ];
  // The owned dot is larger and drawn last, so at equal ranks it lies over the competitor's.
  const dot = (rank: number | null | undefined, color: string, sizeClass: string) =>
    isRank(rank) && (
      <span
        style={{ left: place(rank), background: color }}
        className={cn("tw:absolute tw:top-1/2 tw:-translate-1/2 tw:rounded-full tw:ring-2 tw:ring-surface", sizeClass)}
      />
    );
  return (
    <div
      role="img"
      aria-label={[topLabel, ...entries.map(({ label, figure }) => `${label} ${figure}`.trim())]
        .filter(Boolean)
        .join("; ")}
      className={cn("tw:flex tw:min-w-0 tw:flex-col", size === "sm" ? "tw:gap-1.5" : "tw:gap-2.5", className)}
    >
      <div className="tw:flex tw:justify-between tw:gap-2 tw:text-xs tw:text-ink-faint">
        <span>#1</span>
        <span className="tw:truncate">{topLabel}</span>
        <span>{text(end) + (isBeyond ? "+" : "")}</span>
      </div>
      <div className={cn("tw:relative tw:mx-1.5 tw:rounded-full tw:bg-sunken", size === "sm" ? "tw:h-1.5" : "tw:h-2")}>
        <span style={{ width: place(3) }} className="tw:block tw:h-full tw:rounded-full tw:bg-positive-line" />
        {dot(competitorRank, COMPETITOR, "tw:size-2.5")}
        {dot(ownedRank, OWNED, "tw:size-3.5")}
      </div>
      <ChartLegend entries={entries} className={cn(size === "sm" && "tw:text-xs")} />
    </div>
  );
}
