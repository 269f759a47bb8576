/*
 * Draws columns in an SVG as wide as its measured container, and nothing until that width is
 * known. Columns and line share one vertical scale, so their values have to be in comparable
 * units. The columns grow from the floor by a CSS transition, whose end lets the line mount and
 * start its own drawing.
 */
import { useState } from "react";
import { useElementWidth } from "../browser/useElementWidth";
import { labelled } from "../values/labelled";
import { AnimatedLineSegments } from "./AnimatedLineSegments";
import { formatFigure, formatShortFigure } from "./figures";
import { labelledIndexes } from "./label-layout";

const HEIGHT = 180;
const TOP = 24;
/**
 * The baseline, at 148. The 32 below it hold the category labels, and the 24 of `TOP` leave room
 * for the figure above the tallest column.
 */
const FLOOR = HEIGHT - 32;

export interface BarLinePoint {
  xValue: string;
  yValue: number;
  /**
   * Null or absent gives the point no position, and the line then runs straight between its
   * neighbours.
   */
  lineValue?: number | null;
  /** A "ghost" column is decoration that holds a place; any other is real. */
  type?: string;
}

interface BarLineChartProps {
  data?: readonly BarLinePoint[];
  isLineShouldBeVisible?: boolean;
  ariaLabel?: string;
}

/** A few columns with their values, and a line that draws itself once they stand. */
export function BarLineChart({ data = [], isLineShouldBeVisible = false, ariaLabel }: BarLineChartProps) {
  const [measure, width] = useElementWidth();
  // Set by the end of the columns' transition and never set back, so later data doesn't hide the
  // line again.
  const [areColumnsDone, setColumnsDone] = useState(false);
  const real = data.filter(({ type }) => type !== "ghost");
  // Also true for empty data, as long as the line is wanted.
  const isPlaceholder = real.length === 0 && isLineShouldBeVisible;
  // Line values stretch the scale only while the line is shown; a missing one counts as 0, which
  // can't raise the maximum.
  const values = data.flatMap(({ yValue, lineValue }) => [yValue, (isLineShouldBeVisible && lineValue) || 0]);
  // Ghost columns alone are measured against a fixed 100, so a value of 50 stands half as high as
  // the scale allows. Otherwise the largest value fills the height, and 1 replaces a maximum of 0
  // to avoid dividing by it.
  const most = isPlaceholder ? 100 : Math.max(0, ...values) || 1;
  const step = width / data.length;
  const thickness = Math.min(24, step * 0.8);
  const x = (index: number) => (index + 0.5) * step;
  // SVG counts downwards: the largest value lands at 24, half of it at 85 and zero at 146.
  // Negative values are drawn as zero.
  const y = (value: number) => FLOOR - 2 - (Math.max(value, 0) / most) * (FLOOR - 2 - TOP);
  // The drawing's accessible name. It leaves out ghost columns, and line values aren't part of it.
  const told = [ariaLabel, ...real.map(({ xValue, yValue }) => labelled(xValue, formatFigure(yValue)))];

  return (
    <div ref={measure} style={{ height: HEIGHT }} className="tw:relative tw:w-full">
      {width > 0 && (
        <svg
          role="img"
          aria-label={told.filter(Boolean).join("; ")}
          width={width}
          height={HEIGHT}
          textAnchor="middle"
          className="tw:absolute tw:overflow-visible tw:text-xs"
        >
          <path d={`M0 ${FLOOR + 0.5}h${width}`} className="tw:stroke-line-strong" />
          <g
            style={{ transformOrigin: `0 ${FLOOR}px` }}
            onTransitionEnd={() => setColumnsDone(true)}
            className="tw:transition-transform tw:duration-600 tw:ease-calm tw:starting:scale-y-0"
          >
            {data.map(({ yValue, type }, index) => (
              <g key={index} transform={`translate(${x(index)} ${y(yValue)})`}>
                <rect
                  x={-thickness / 2}
                  width={thickness}
                  height={y(0) - y(yValue)}
                  rx={4}
                  className={type === "ghost" ? "tw:fill-sunken" : "tw:fill-chart-1"}
                />
                {type !== "ghost" && (
                  <text y={-8} className="tw:fill-ink tw:font-medium tw:forced-colors:fill-[CanvasText]">
                    {formatShortFigure(yValue)}
                  </text>
                )}
              </g>
            ))}
          </g>
          {isLineShouldBeVisible && areColumnsDone && (
            <AnimatedLineSegments
              animate
              points={data.map(({ lineValue }, index) => ({ x: x(index), y: lineValue == null ? null : y(lineValue) }))}
            />
          )}
          {labelledIndexes(
            data.map(({ xValue }) => xValue),
            width,
          ).map((index) => (
            <text
              key={index}
              x={x(index)}
              y={FLOOR + 20}
              className="tw:fill-ink-faint tw:forced-colors:fill-[CanvasText]"
            >
              {data[index]?.xValue}
            </text>
          ))}
        </svg>
      )}
    </div>
  );
}
