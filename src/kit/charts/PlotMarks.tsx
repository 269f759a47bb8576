/*
 * Draws a plot's marks as SVG from a series that is already scaled by the `x` and `y` functions it
 * is given. Bars take their extent from `spans`, so a stacked bar can start away from zero,
 * whereas lines and areas read `series.values` directly and ignore the spans. Bars grow out of the
 * zero line when they first appear, and lines fade in.
 */
import { area, curveMonotoneX, line } from "d3-shape";
import type { PlotSeries, Span } from "./value-axis";

interface MarksProps {
  series: PlotSeries;
  spans: readonly (Span | null)[];
  /** The middle of a category's mark. */
  x: (index: number) => number;
  y: (value: number) => number;
  active: number | null;
}

export function Bars({ series, spans, x, y, width, isRounded }: MarksProps & { width: number; isRounded: boolean }) {
  return (
    <g
      style={{ transformOrigin: `0 ${y(0)}px` }}
      className="tw:transition-transform tw:duration-600 tw:ease-calm tw:starting:scale-y-0"
    >
      {spans.map((span, index) => {
        // A zero value gives an empty span. It must leave here, because the minimum height below
        // would draw it one pixel high.
        if (!span || span[0] === span[1]) return null;
        const base = y(span[0]);
        const height = Math.max(1, Math.abs(y(span[1]) - base));
        const radius = isRounded ? Math.min(4, width / 2, height) : 0;
        // SVG's y grows downwards, so a gain is drawn with negative steps. With a height of 40 and
        // a radius of 4, `side` is -36 and `corner` is -4. The rounding is thus at the end away
        // from `base`.
        const way = span[1] > span[0] ? -1 : 1;
        const [side, corner] = [way * (height - radius), way * radius];
        return (
          <path
            key={index}
            fill={series.colors?.[index] ?? series.color}
            d={`M${x(index) - width / 2} ${base}v${side}q0 ${corner} ${radius} ${corner}h${width - 2 * radius}q${radius} 0 ${radius} ${-corner}v${-side}z`}
          />
        );
      })}
    </g>
  );
}

export function Line({ series: { values, color, kind, isDashed }, x, y, active }: MarksProps) {
  // Undefined counts as missing too, since the neighbours of the first and last value lie outside
  // the array.
  const isThere = (value: number | null | undefined) => value != null;
  const xOf = (_: unknown, index: number) => x(index);
  // The 0 only satisfies the type: `defined` breaks the line at a gap before this is asked for a
  // position.
  const yOf = (value: number | null) => y(value ?? 0);
  const stroke = line(xOf, yOf).defined(isThere).curve(curveMonotoneX)(values);
  const fill = kind === "area" && area(xOf, y(0), yOf).defined(isThere).curve(curveMonotoneX)(values);
  // A value without neighbours has no line to stand on.
  const hasDot = (index: number) => index === active || !(isThere(values[index - 1]) || isThere(values[index + 1]));
  return (
    <g className="tw:transition-opacity tw:duration-500 tw:starting:opacity-0">
      {fill && <path d={fill} fill={color} opacity={0.1} />}
      <path
        d={stroke ?? ""}
        fill="none"
        stroke={color}
        strokeWidth={2}
        strokeLinecap="round"
        strokeDasharray={isDashed ? "4 5" : undefined}
      />
      {values.map(
        (value, index) =>
          value !== null &&
          hasDot(index) && (
            <circle key={index} cx={x(index)} cy={y(value)} r={4.5} fill={color} stroke="white" strokeWidth={2} />
          ),
      )}
    </g>
  );
}
