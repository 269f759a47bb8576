/*
 * Draws a percentage as a bar that grows from nothing, either lying in a track as wide as its
 * parent or standing in a frame of fixed height. Both components limit the percentage to 0–100 for
 * the bar's size but print it as given. `useEntered` keeps the size at zero for the first frame,
 * and the CSS transition then carries it to its real size. The lying bar also measures its track,
 * because the places of its label and amount depend on how many pixels the bar will cover.
 */
import { cn } from "../cn";
import { useElementWidth } from "../browser/useElementWidth";
import { seriesColor } from "./chart-colors";
import { clamp, formatPercent } from "./figures";
import { useEntered } from "./useEntered";

interface PercentBarProps {
  percent: number;
  /** A colour or a fill. */
  gradient?: string;
  /** An amount as text; shown only together with its currency's sign. */
  value?: string;
  currencySymbol?: string;
}

const growing = "tw:duration-700 tw:ease-calm";
const figure = "tw:text-xs tw:font-semibold tw:whitespace-nowrap tw:tabular-nums";
/**
 * Pixels a lying bar must cover before its percentage is written inside it.
 */
const LEAST_WIDTH_FOR_LABEL = 64;

interface HorizontalPercentBarProps extends PercentBarProps {
  /** A short bar grows leftwards from its start. */
  isReversedLowBar?: boolean;
  isValueDisplayedOnBar?: boolean;
}

export function HorizontalPercentBar({
  percent,
  gradient = seriesColor(0),
  isReversedLowBar = false,
  isValueDisplayedOnBar = false,
  value,
  currencySymbol,
}: HorizontalPercentBarProps) {
  // `measure` sits on the track and not on the bar, so `room` stays the full width while the bar
  // is still growing and the label doesn't change sides midway.
  const [measure, room] = useElementWidth();
  // `|| 0` turns NaN into 0, which `clamp` would let through. A percentage of 130 fills the track,
  // yet the label still reads 130.
  const share = clamp(percent || 0, 0, 100);
  // In a track of 200 pixels, 30 percent covers 60 and puts the label beside the bar; 32 percent
  // covers 64 and puts it inside.
  const isWide = (room * share) / 100 >= LEAST_WIDTH_FOR_LABEL;
  // Only a short bar is mirrored: shifted left by its own width, it ends where the track starts,
  // and its percentage stands at that start.
  const isMirrored = isReversedLowBar && !isWide;
  // The amount has two places: the column on the right for a wide bar, or left of a mirrored one.
  // A short bar that isn't mirrored shows none, though its column keeps its width so that tracks
  // stay equally long.
  const amount = isValueDisplayedOnBar && currencySymbol && value;
  return (
    <div className="tw:flex tw:h-16 tw:w-full tw:items-center tw:[--gradient-angle:90deg]">
      <div ref={measure} className="tw:min-w-0 tw:grow">
        <div
          style={{ width: `${useEntered() ? share : 0}%`, background: gradient }}
          className={cn(
            "tw:relative tw:flex tw:h-9 tw:min-w-1 tw:items-center tw:transition-[width]",
            isMirrored ? "tw:-translate-x-full tw:rounded-l-tag" : "tw:rounded-r-tag",
            growing,
          )}
        >
          <span className={cn(figure, "tw:absolute", isWide ? "tw:left-3 tw:text-white" : "tw:left-full tw:ml-2.5")}>
            {formatPercent(percent || 0, 1)}
          </span>
          {isMirrored && amount && <span className={cn(figure, "tw:absolute tw:right-full tw:mr-2")}>{amount}</span>}
        </div>
      </div>
      {isValueDisplayedOnBar && (
        <span className={cn(figure, "tw:min-w-17.5 tw:shrink-0 tw:text-right")}>{isWide && amount}</span>
      )}
    </div>
  );
}

const widths = { small: "tw:max-w-10", medium: "tw:max-w-14", large: "tw:max-w-20" };
/**
 * Pixels at 100 percent. The figure stands on top of the bar, so this has to stay below the
 * frame's height for both to fit in it.
 */
const TALLEST = 140;

export type BarSize = keyof typeof widths;

interface VerticalPercentBarProps extends PercentBarProps {
  size?: BarSize;
  /** Shows the amount in place of the percentage. */
  isValueOnVerticalBar?: boolean;
}

export function VerticalPercentBar({
  percent,
  gradient = seriesColor(0),
  size = "large",
  isValueOnVerticalBar = false,
  value,
  currencySymbol,
}: VerticalPercentBarProps) {
  // 50 percent gives 70 pixels; NaN counts as 0, and the class `min-h-1` still leaves a sliver
  // visible.
  const height = (clamp(percent || 0, 0, 100) / 100) * TALLEST;
  // `useEntered` is called within this markup, so an early return placed above it would change the
  // order of hooks between renders.
  return (
    <div className={cn("tw:flex tw:h-40 tw:w-full tw:items-end tw:rounded-t-control tw:bg-canvas", widths[size])}>
      <div
        style={{ height: useEntered() ? height : 0, background: gradient }}
        className={cn(
          "tw:relative tw:flex tw:min-h-1 tw:w-full tw:justify-center tw:rounded-t-tag tw:transition-[height]",
          growing,
        )}
      >
        <span className={cn(figure, "tw:absolute tw:bottom-full tw:mb-1")}>
          {isValueOnVerticalBar ? currencySymbol && value : formatPercent(percent || 0, 1)}
        </span>
      </div>
    </div>
  );
}
