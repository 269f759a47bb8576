/* oxlint-disable jsx-a11y/no-noninteractive-tabindex, jsx-a11y/no-noninteractive-element-interactions -- pointer and arrow keys read the values */
import { useState, type KeyboardEvent, type PointerEvent, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { titled } from "../values/sentences";
import { cn } from "../cn";
import { clamp } from "./figures";
import { cutLabel, labelledIndexes, labelWidth } from "./label-layout";
import { spansOf, valueAxis, type PlotSeries } from "./value-axis";
import { Bars, Line } from "./PlotMarks";

/**
 * Marks are drawn in a group moved down by this much, so their own vertical positions start at 0.
 */
const TOP = 10;
const RIGHT = 8;

interface PlotProps {
  name: string;
  labels: readonly string[];
  series: readonly PlotSeries[];
  width: number;
  height: number;
  isStacked: boolean;
  /**
   * An upper limit; bars get thinner when their band has less room.
   */
  barSize: number;
  /** Labels every category, at a slant where they would touch. */
  showsEveryLabel: boolean;
  /**
   * Without it the axis is as wide as its widest tick label, plus 12.
   */
  yAxisWidth?: number;
  formatTick: (value: number) => string;
  tooltipAt: (index: number) => ReactNode;
}

/** Axes, marks and the tooltip of a chart over categories. */
export function Plot(props: PlotProps) {
  const { name, labels, series, width, height, isStacked, barSize, showsEveryLabel, formatTick, tooltipAt } = props;
  const { t } = useTranslation();
  const [pointed, setPointed] = useState<number | null>(null);
  const last = labels.length - 1;
  // The pointed index can outlive its category when the labels get fewer; it then counts as none,
  // so `tooltipAt` isn't asked for a missing one.
  const active = pointed !== null && pointed <= last ? pointed : null;

  const widest = (letters?: number) => Math.max(0, ...labels.map((label) => labelWidth(cutLabel(label, letters))));
  // Decided before `left` is known, because `left` needs the ticks, the ticks need `floor`, and
  // `floor` needs this answer. So a flat 48 is taken off instead: at width 348, ten labels have 30
  // each and slant once one is wider than 26.
  const isSlanted = showsEveryLabel && widest() + 4 > (width - 48) / labels.length;
  // Slanted labels take depth in proportion to their length: at height 200 with a widest cut label
  // of 60, the floor is at 131 instead of 166.
  const floor = height - TOP - (isSlanted ? 26 + widest(14) * 0.55 : 24);
  const spans = spansOf(series, isStacked);
  const { scale: y, ticks } = valueAxis(spans, floor);
  const left = props.yAxisWidth ?? Math.max(...ticks.map((tick) => labelWidth(formatTick(tick)))) + 12;
  // Stays at least 1, so that a very narrow chart doesn't get a zero or negative step.
  const across = Math.max(1, width - left - RIGHT);

  const bars = series.filter(({ kind }) => kind === "bar");
  // Bars stand in the middle of their bands; lines alone run from edge to edge.
  const isBanded = bars.length > 0 || last === 0;
  // With 300 across and four labels, bands are 75 wide, while lines alone have three gaps of 100.
  // A single label is banded because `last` would be 0 here.
  const step = across / (isBanded ? labels.length : last);
  const x = (index: number) => left + (index + (isBanded ? 0.5 : 0)) * step;
  const lanes = isStacked ? 1 : Math.max(bars.length, 1);
  // Bars fill at most 80% of a band. With a bar size of 20 and two lanes, a step of 75 gives lanes
  // of 22, and a step of 40 gives 16.
  const lane = Math.min(barSize + 2, (step * 0.8) / lanes);

  // Picks the category nearest to the pointer; positions over the axis or the margins go to the
  // first or last one.
  function point(event: PointerEvent) {
    const along = event.clientX - event.currentTarget.getBoundingClientRect().left;
    setPointed(clamp(Math.round((along - x(0)) / step), 0, last));
  }

  function steer(event: KeyboardEvent) {
    // With nothing active, the left arrow starts at the last category and the right arrow at the
    // first.
    const targets: Record<string, number> = {
      ArrowLeft: (active ?? last + 1) - 1,
      ArrowRight: (active ?? -1) + 1,
      Home: 0,
      End: last,
    };
    const target = targets[event.key];
    if (event.key === "Escape") setPointed(null);
    // Other keys, Tab among them, leave before `preventDefault` and keep their usual effect.
    if (target === undefined) return;
    event.preventDefault();
    setPointed(clamp(target, 0, last));
  }

  const shown = showsEveryLabel ? [...labels.keys()] : labelledIndexes(labels, across);
  return (
    <figure
      tabIndex={0}
      aria-label={titled(name, t("chart.keysHint"))}
      onPointerDown={point}
      onPointerMove={point}
      onPointerLeave={(event) => event.pointerType === "mouse" && setPointed(null)}
      onKeyDown={steer}
      onBlur={() => setPointed(null)}
      className="tw:absolute tw:inset-0 tw:touch-pan-y tw:rounded-tag tw:select-none"
    >
      <svg
        width={width}
        height={height}
        aria-hidden="true"
        className="tw:fill-ink-faint tw:forced-colors:fill-[CanvasText] tw:text-2xs"
      >
        <g transform={`translate(0 ${TOP})`}>
          {active !== null &&
            (isBanded ? (
              <rect x={x(active) - step / 2} width={step} height={floor} className="tw:fill-hover" />
            ) : (
              <path d={`M${x(active)} 0v${floor}`} className="tw:stroke-line-strong" />
            ))}
          {ticks.map((tick) => (
            <g key={tick} transform={`translate(${left} ${Math.round(y(tick)) + 0.5})`}>
              <path d={`M0 0h${across}`} className={tick === 0 ? "tw:stroke-line-strong" : "tw:stroke-sunken"} />
              <text x={-8} dy="0.33em" textAnchor="end" className="tw:tabular-nums">
                {formatTick(tick)}
              </text>
            </g>
          ))}
          {shown.map((index) => {
            // The same 14 letters as in `floor`, so the text fits the depth reserved for it.
            const text = cutLabel(labels[index] ?? "", isSlanted ? 14 : undefined);
            const half = labelWidth(text) / 2;
            // A slanted label ends at its category; a flat one is centred, but pushed inwards
            // where it would cross the chart's edge.
            const place = isSlanted
              ? `translate(${x(index) + 3} ${floor + 14}) rotate(-35)`
              : `translate(${clamp(x(index), half, width - half)} ${floor + 18})`;
            return (
              <text key={index} transform={place} textAnchor={isSlanted ? "end" : "middle"}>
                {text}
              </text>
            );
          })}
          {series.map((one, at) => {
            const marks = { series: one, spans: spans[at] ?? [], y, active };
            if (one.kind !== "bar") return <Line key={one.key} {...marks} x={x} />;
            // Centres the lanes on the category: two of 22 are moved by -11 and 11. Counting
            // within `bars` keeps a line between two bar series from leaving a gap.
            const shift = isStacked ? 0 : (bars.indexOf(one) - (lanes - 1) / 2) * lane;
            const thickness = lane > 6 ? lane - 2 : lane;
            return (
              <Bars key={one.key} {...marks} x={(index) => x(index) + shift} width={thickness} isRounded={!isStacked} />
            );
          })}
        </g>
      </svg>
      <div aria-live="polite" className="tw:pointer-events-none tw:absolute tw:inset-x-0 tw:top-2 tw:z-1 tw:flex">
        {active !== null && (
          // The spacer gives way before the box can leave the chart.
          <div className={cn("tw:flex tw:w-full", x(active) > width / 2 && "tw:flex-row-reverse")}>
            <span style={{ flexBasis: Math.min(x(active), width - x(active)) + (lane * lanes) / 2 + 14 }} />
            <div className="tw:shrink-0">{tooltipAt(active)}</div>
          </div>
        )}
      </div>
    </figure>
  );
}
