/*
 * Draws each value as an arc of one ring, with the total in the middle and a legend below.
 * `ringSegments` turns the values into arc positions, which are joined again with their items by
 * index. Each arc is a full circle of which a dash pattern shows one stretch, so growing and
 * placing it is a matter of dash length and offset. Pointing at an arc stores its index, which
 * dims the others and places the tooltip.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { ColorPair } from "../status/CircularProgress";
import { cn } from "../cn";
import { useElementWidth } from "../browser/useElementWidth";
import { gradientFill, seriesGradient } from "./chart-colors";
import { ChartLegend } from "./ChartLegend";
import { DonutTooltip, type DonutFigure } from "./DonutTooltip";
import { formatFigure, sum } from "./figures";
import { ringSegments } from "./ring-segments";
import { useEntered } from "./useEntered";

/**
 * Pixels wanted on each side of the ring for a tooltip. The large ring needs a width of 290 + 2 ×
 * 180 = 650; below that, the tooltip moves to the middle.
 */
const TOOLTIP_ROOM = 180;

interface DonutItem {
  label: string;
  value: number;
  gradient?: ColorPair;
}

interface DonutPieChartProps extends Pick<DonutFigure, "hintLabel" | "showPercentage"> {
  data: readonly DonutItem[];
}

/** A total as a ring of its parts. The legend carries every figure, so the ring is only for the eye. */
export function DonutPieChart({ data, hintLabel: unit, showPercentage = false }: DonutPieChartProps) {
  const { t } = useTranslation();
  const hintLabel = unit ?? ((count: number) => t("chart.checkIns", { count }));
  // Characters that could break a `url(#…)` reference are removed. The id keeps the gradients of
  // several charts on one page apart.
  const id = useId().replaceAll(/\W/g, "");
  // Until this turns true the dashes have length 0, which gives the CSS transition a state to
  // start from.
  const hasEntered = useEntered();
  const [measure, width] = useElementWidth();
  // A width of 0 means not yet measured, and the large ring is used until it is known.
  const isNarrow = width > 0 && width < 500;
  // -1 stands for none: `parts[-1]` is undefined, so no arc is dimmed and no tooltip shown.
  const [active, setActive] = useState(-1);
  const [size, stroke] = isNarrow ? [170, 18] : [290, 28];
  // A stroke lies half on each side of its circle. With 290 and 28 the radius is 131, and the
  // outer edge at 145 just touches the box.
  const radius = (size - stroke) / 2;
  const circumference = 2 * Math.PI * radius;
  const values = data.map(({ value }) => value);
  const total = sum(values);
  // Round caps reach half a stroke beyond both ends of an arc, which `stroke + 2` allows for. The
  // segments must come back one per value and in the same order, since `data[index]` relies on it.
  const parts = ringSegments(values, circumference, stroke + 2).map((segment, index) => {
    const item = data[index]!;
    return { ...segment, ...item, gradient: item.gradient ?? seriesGradient(index) };
  });
  const pointed = parts[active];
  // Shared by the arcs and the grey circle that stands in when the total isn't positive, so both
  // have the same shape.
  const ring = { cx: size / 2, cy: size / 2, r: radius, fill: "none", strokeWidth: stroke };

  return (
    <div ref={measure} className="tw:flex tw:w-full tw:min-w-0 tw:flex-col tw:items-center tw:gap-5">
      <div style={{ width: size, height: size }} className="tw:relative tw:grid tw:max-w-full tw:place-items-center">
        <svg viewBox={`0 0 ${size} ${size}`} aria-hidden="true" className="tw:absolute tw:inset-0 tw:-rotate-90">
          {total <= 0 && <circle {...ring} className="tw:stroke-sunken" />}
          {parts.map(
            ({ start, length, gradient }, index) =>
              length > 0 && (
                <g key={index}>
                  <linearGradient id={`${id}-${index}`} x1={1} x2={0}>
                    <stop stopColor={gradient.from} />
                    <stop offset={1} stopColor={gradient.to} />
                  </linearGradient>
                  <circle
                    {...ring}
                    stroke={`url(#${id}-${index})`}
                    strokeLinecap="round"
                    strokeDasharray={`${hasEntered ? length : 0} ${circumference}`}
                    strokeDashoffset={-start}
                    onPointerEnter={() => setActive(index)}
                    onPointerLeave={() => setActive(-1)}
                    opacity={pointed && index !== active ? 0.4 : 1}
                    style={{ transition: "stroke-dasharray 600ms ease-out, opacity 150ms" }}
                  />
                </g>
              ),
          )}
        </svg>
        <span
          className={cn("tw:font-semibold tw:tracking-tight tw:tabular-nums", isNarrow ? "tw:text-2xl" : "tw:text-3xl")}
        >
          {formatFigure(total)}
        </span>
        {pointed && (
          <DonutTooltip
            label={pointed.label}
            value={pointed.value}
            angle={pointed.angle}
            isMobile={width < size + 2 * TOOLTIP_ROOM}
            {...{ size, total, hintLabel, showPercentage }}
          />
        )}
      </div>
      <ChartLegend
        entries={parts.map(({ label, value, gradient }) => ({
          label,
          color: gradientFill(gradient),
          figure: formatFigure(value),
        }))}
        className="tw:max-w-full tw:justify-center"
      />
    </div>
  );
}
