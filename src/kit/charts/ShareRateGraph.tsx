/*
 * Shows a share rate as a counting figure, a filling bar and a row of markers beneath it.
 * `layOutGauge` decides the scale's top, the positions and which markers have room; the component
 * just draws its answer. `GaugeMarker` then fits each label to the measured width. The layout uses
 * the final rate, so the markers stand still while the figure counts.
 */
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { useAnimatedValue } from "../display/useAnimatedValue";
import { useElementWidth } from "../browser/useElementWidth";
import { clamp, formatPercent } from "./figures";
import { isCompactGauge, layOutGauge } from "./rate-gauge";
import { useEntered } from "./useEntered";

/** A share rate on a scale, against the average; both in per cent. */
export function ShareRateGraph({ shareRate, averageRate = 13 }: { shareRate: number; averageRate?: number }) {
  const { t } = useTranslation("analytics");
  const [measure, width] = useElementWidth();
  const counted = useAnimatedValue(shareRate, 1100);
  // The bar is first rendered at 0% and gets its real width after entering, which gives the CSS
  // transition a start. Its 1100 ms match the counting of the figure.
  const hasEntered = useEntered();
  // `share` is a position on the scale, not the rate: a rate of 10 on a scale up to 20 lies at 50.
  // It can exceed 100, so the bar caps it and the marker clamps it.
  const { top, share, average, averageForm, showsZero, showsTop } = layOutGauge(shareRate, averageRate, width);
  const compact = isCompactGauge(width);
  const marker = { compact, gaugeWidth: width };
  const averageKey = averageForm === "short" ? "rateGraph.averageCompact" : "rateGraph.average";
  return (
    <div ref={measure} className="tw:w-full tw:min-w-0">
      <p className="tw:mb-4 tw:flex tw:items-baseline tw:gap-2">
        <span
          className={cn("tw:font-semibold tw:tracking-tight tw:tabular-nums", compact ? "tw:text-2xl" : "tw:text-3xl")}
        >
          {formatPercent(counted, 1)}
        </span>
        <span className="tw:text-ink-soft">{t("rateGraph.shareRate")}</span>
      </p>
      <div className="tw:h-5 tw:rounded-full tw:bg-sunken tw:px-1.25 tw:py-1">
        <div
          style={{ width: `${hasEntered ? Math.min(share, 100) : 0}%` }}
          className="tw:relative tw:h-full tw:min-w-1.5 tw:rounded-l-full tw:bg-linear-to-r tw:from-accent-line tw:to-accent tw:transition-[width] tw:duration-1100 tw:ease-out"
        >
          {shareRate !== 0 && <span className="tw:absolute tw:-top-3 tw:right-0 tw:h-7 tw:w-px tw:bg-ink" />}
        </div>
      </div>
      <div className="tw:relative tw:mx-1.25 tw:mt-2 tw:h-9">
        {showsZero && <GaugeMarker {...marker} position={-1} label={formatPercent(0)} />}
        {averageForm !== "hidden" && (
          <GaugeMarker {...marker} position={average} label={t(averageKey, { value: averageRate })} />
        )}
        <GaugeMarker {...marker} position={share} label={t("rateGraph.yourShareRate")} isFullSizeDisplayed />
        {showsTop && <GaugeMarker {...marker} position={101} label={formatPercent(top, 1)} />}
      </div>
    </div>
  );
}

interface GaugeMarkerProps {
  /** Per cent of the gauge's width; −1 and 101 are its two ends. */
  position: number;
  label: string;
  compact?: boolean;
  /** In pixels: near an end, the label is cut to the room that is left. */
  gaugeWidth: number;
  /** The label is never cut; near an end it moves inwards. */
  isFullSizeDisplayed?: boolean;
}

function GaugeMarker({ position, label, compact = false, gaugeWidth, isFullSizeDisplayed = false }: GaugeMarkerProps) {
  const at = clamp(position, 0, 100);
  // Positions outside 0 to 100, such as −1 and 101, are pulled to the edge and treated as ends. A
  // position of exactly 0 or 100 is not an end.
  const isEnd = at !== position;
  // A centred label reaches equally far both ways, so it has twice the distance to the nearer
  // edge, less some spacing. At 20 on a gauge 600 pixels wide that is 0.2 × 600 × 2 − 40 = 200.
  // Close to an edge this turns negative, hence the minimum of 24 below.
  const room = (Math.min(at, 100 - at) / 100) * gaugeWidth * 2 - (compact ? 30 : 40);
  // Only labels that are not cut are shifted, by two fifths of their own width: leftwards beyond
  // 75, rightwards below 35. In between they stay centred.
  const inwards = (isFullSizeDisplayed || isEnd) && (at > 75 ? "tw:-translate-x-2/5" : at < 35 && "tw:translate-x-2/5");
  return (
    <div
      style={{ left: `${at}%` }}
      className={cn(
        "tw:absolute tw:flex tw:w-0 tw:flex-col tw:items-center tw:gap-1.5",
        compact ? "tw:text-2xs" : "tw:text-xs",
        isFullSizeDisplayed ? "tw:font-medium tw:text-ink" : "tw:text-ink-faint",
      )}
    >
      <Icon name="triangle" size={10} className="tw:shrink-0" />
      <span
        style={{ maxWidth: isFullSizeDisplayed || isEnd || gaugeWidth === 0 ? undefined : Math.max(room, 24) }}
        className={cn("tw:truncate", inwards)}
      >
        {label}
      </span>
    </div>
  );
}
