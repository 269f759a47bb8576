import { ChartTooltip } from "./ChartTooltip";
import { formatFigure, formatPercent } from "./figures";

export interface DonutFigure {
  value: number;
  /** The unit, in the number that the language asks for. */
  hintLabel?: (value: number) => string;
  total: number;
  showPercentage?: boolean;
}

/** "2 check-ins (37.5%)". */
export function donutFigureText({ value, hintLabel, total, showPercentage = false }: DonutFigure): string {
  return [
    formatFigure(value),
    hintLabel?.(value),
    showPercentage && total > 0 && `(${formatPercent((value / total) * 100, 1, 1)})`,
  ]
    .filter(Boolean)
    .join(" ");
}

interface DonutTooltipProps extends DonutFigure {
  label: string;
  /** Of the whole ring, in pixels. */
  size: number;
  /** Of the segment's middle, in radians clockwise from the top. */
  angle: number;
  /** Without room beside the ring, the box stands over its middle. */
  isMobile?: boolean;
}

/** Tells one segment of a ring, just outside it. */
export function DonutTooltip({ label, size, angle, isMobile = false, ...figure }: DonutTooltipProps) {
  const [across, down] = isMobile ? [0, 0] : [Math.sin(angle), -Math.cos(angle)];
  const reach = size / 2 + 8;
  return (
    <div
      role="tooltip"
      style={{
        left: size / 2 + across * reach,
        top: size / 2 + down * reach,
        translate: `${(across - 1) * 50}% ${(down - 1) * 50}%`,
      }}
      className="tw:pointer-events-none tw:absolute tw:z-1"
    >
      <ChartTooltip primaryLabel={donutFigureText(figure)} secondaryLabel={label} />
    </div>
  );
}
