/*
 * Turns the values into ring segments and gives each a callout: a dot outside the ring, a bent
 * line and two lines of text. `ringSegments` fixes where a segment lies, `spreadApart` makes room
 * between the callouts of one side, and the drawing step joins the two through the `heights` map.
 * In a narrow chart a legend replaces the callouts. Segments are matched to items by index, for
 * value, label and colour alike, so both lists must keep the same order.
 */
import { useId } from "react";
import { labelled } from "../../values/labelled";
import type { ColorPair } from "../../status/CircularProgress";
import { useAnimatedValue } from "../../display/useAnimatedValue";
import { useWidthBelow } from "../../browser/useElementWidth";
import { seriesColor } from "../../charts/chart-colors";
import { ChartLegend } from "../../charts/ChartLegend";
import { formatFigure, sum } from "../../charts/figures";
import { cutLabel } from "../../charts/label-layout";
import { ringSegments, spreadApart } from "../../charts/ring-segments";
import { useEntered } from "../../charts/useEntered";

const GAP = 6;
/**
 * Room for the callouts on each side: at the default size the drawing reaches 130 + 104 = 234
 * units from the centre.
 */
const MARGIN = 104;
const CALLOUT_HEIGHT = 58;

interface CalloutDonutItem {
  value: number;
  label: string;
  color?: string | ColorPair;
}

interface CalloutDonutChartProps {
  items: readonly CalloutDonutItem[];
  totalLabel: string;
  size?: number;
  strokeWidth?: number;
  animationDurationMs?: number;
}

/** A ring whose segments draw one after another, each with its figure at the end of a line. */
export function CalloutDonutChart({
  items,
  totalLabel,
  size = 260,
  strokeWidth = 26,
  animationDurationMs: duration = 600,
}: CalloutDonutChartProps) {
  // The id is used inside `url(#...)`, so everything but letters, digits and underscores is
  // removed from it.
  const id = useId().replaceAll(/\W/g, "");
  const hasEntered = useEntered();
  const total = sum(items.map(({ value }) => value));
  // A stroke is centred on its path, so (260 - 26) / 2 = 117 puts the ring's outer edge at exactly
  // 130.
  const radius = (size - strokeWidth) / 2;
  const outer = radius + 24;
  const circumference = 2 * Math.PI * radius;
  // In a narrow chart the callouts would be too small to read: a legend takes their place.
  const [measure, isNarrow] = useWidthBelow(380);
  // Without callouts, one unit beyond the thin outer circle is enough to keep its stroke inside
  // the view box.
  const half = isNarrow ? outer + 1 : size / 2 + MARGIN;

  // With nothing counted yet, the callouts stand evenly around a grey ring.
  const segments = ringSegments(
    items.map(({ value }) => (total > 0 ? value : 1)),
    circumference,
    GAP,
  );
  // Angles start at the top and run clockwise, so a sine of zero or more means the right-hand
  // side.
  const sideOf = (angle: number) => (Math.sin(angle) >= 0 ? 1 : -1);
  const heights = new Map(
    [1, -1].flatMap((side) => {
      // Each side is spread on its own, and the results are paired with `own` by position, so the
      // order must not change in between. At the default size the limits passed are -198 and 198.
      const own = segments.filter(({ angle }) => sideOf(angle) === side);
      const wanted = own.map(({ angle }) => -Math.cos(angle) * (outer + 24));
      return spreadApart(wanted, CALLOUT_HEIGHT, 36 - half, half - 36).map((y, index) => [own[index], y] as const);
    }),
  );
  const fadeIn = (delay: number) => ({ opacity: hasEntered ? 1 : 0, transition: `opacity 300ms ${delay}ms` });
  // `role="img"` hides the counting texts from screen readers, so the label carries the final
  // figures from the start.
  const told = [
    labelled(totalLabel, formatFigure(total)),
    ...items.map(({ label, value }) => labelled(label, formatFigure(value))),
  ];

  const paintOf = (index: number): ColorPair => {
    // A plain colour serves as both ends of the gradient, which makes it flat.
    const color = items[index]?.color ?? seriesColor(index);
    return typeof color === "string" ? { from: color, to: color } : color;
  };

  return (
    <div ref={measure} className="tw:w-full tw:min-w-0">
      <svg
        role="img"
        aria-label={told.join("; ")}
        viewBox={`${-half} ${-half} ${2 * half} ${2 * half}`}
        fill="none"
        style={{ maxWidth: isNarrow ? 200 : 2 * half }}
        className="tw:mx-auto tw:aspect-square tw:w-full tw:overflow-visible"
      >
        <circle r={outer} style={fadeIn(duration)} className="tw:stroke-line" />
        {total <= 0 && items.length > 0 && <circle r={radius} strokeWidth={strokeWidth} className="tw:stroke-sunken" />}
        {segments.map((segment, index) => {
          const { start, length, angle } = segment;
          const { value, label } = items[index]!;
          const paint = paintOf(index);
          const [side, y] = [sideOf(angle), heights.get(segment) ?? 0];
          const dot = { x: Math.sin(angle) * outer, y: -Math.cos(angle) * outer };
          // The line bends on a circle of radius `outer` + 28, but at least 12 beyond the dot.
          // With `outer` at 141, a dot at (141, 0) and `y` at 0, that is the larger of 153 and
          // 169. The inner `Math.max` avoids the root of a negative number when spreading has
          // pushed `y` past 169.
          const elbow = side * Math.max(Math.abs(dot.x) + 12, Math.sqrt(Math.max(0, (outer + 28) ** 2 - y ** 2)));
          // Time is shared out by length: a quarter of the ring that starts halfway round takes
          // 150 of 600 ms after a delay of 300 ms, so the segments follow one another.
          const timing = `${(length / circumference) * duration}ms linear ${(start / circumference) * duration}ms`;
          return (
            <g key={index}>
              <linearGradient id={`donut-gradient-${id}-${index}`}>
                <stop stopColor={paint.from} />
                <stop offset={1} stopColor={paint.to} />
              </linearGradient>
              {total > 0 && (
                <circle
                  r={radius}
                  transform="rotate(-90)"
                  stroke={`url(#donut-gradient-${id}-${index})`}
                  strokeWidth={strokeWidth}
                  strokeDasharray={`${hasEntered ? length : 0} ${circumference}`}
                  strokeDashoffset={-start}
                  style={{ transition: `stroke-dasharray ${timing}` }}
                />
              )}
              {!isNarrow && (
                <g style={fadeIn(duration + 100)} textAnchor={side > 0 ? "end" : "start"}>
                  <path d={`M${dot.x} ${dot.y}L${elbow} ${y}H${side * half}`} className="tw:stroke-line-strong" />
                  <circle cx={dot.x} cy={dot.y} r={4} fill={total > 0 ? paint.to : "var(--tw-color-ink-disabled)"} />
                  <text x={side * half} y={y - 8} fontSize={18} className="tw:fill-ink tw:font-semibold">
                    <Count to={value} duration={2 * duration} />
                  </text>
                  <text x={side * half} y={y + 19} fontSize={15} className="tw:fill-ink-soft">
                    {cutLabel(label, Math.abs(y) > outer * 0.7 ? 16 : 12)}
                  </text>
                </g>
              )}
            </g>
          );
        })}
        <text y={4} fontSize={36} textAnchor="middle" className="tw:fill-ink tw:font-semibold">
          <Count to={total} duration={900} />
        </text>
        <text y={30} fontSize={17} textAnchor="middle" className="tw:fill-ink-soft">
          {totalLabel}
        </text>
      </svg>
      {isNarrow && (
        <ChartLegend
          entries={items.map(({ label, value }, index) => ({
            label,
            color: paintOf(index).to,
            figure: formatFigure(value),
          }))}
          className="tw:mt-4 tw:justify-center"
        />
      )}
    </div>
  );
}

/**
 * A component of its own, because a hook can't be called inside the loop over the segments.
 */
const Count = ({ to, duration }: { to: number; duration: number }) => formatFigure(useAnimatedValue(to, duration), 0);
