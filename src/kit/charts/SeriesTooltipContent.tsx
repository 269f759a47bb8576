/*
 * Lists the values of one category, a line per series, inside a `ChartTooltip`. Series with a gap
 * there are left out, and the tooltip vanishes when no line remains.
 */
import { StatusDot } from "../badges/StatusDot";
import { ChartTooltip } from "./ChartTooltip";
import { formatFigure } from "./figures";

interface TooltipEntry {
  dataKey: string;
  name?: string;
  color?: string;
  value?: number | null;
}

interface SeriesTooltipContentProps {
  active?: boolean;
  /** The category that is pointed at. */
  label?: string;
  payload?: readonly TooltipEntry[];
  formatTitle?: (label: string) => string;
  formatY?: (value: number) => string;
}

export function SeriesTooltipContent({
  active = false,
  label,
  payload = [],
  formatTitle = String,
  formatY = formatFigure,
}: SeriesTooltipContentProps) {
  // Returning an empty array makes `flatMap` drop the entry, so `lines.length` counts real lines.
  // A value of 0 is a number and keeps its line.
  const lines = payload.flatMap(({ dataKey, name, color, value }) =>
    typeof value === "number" ? (
      <div key={dataKey} className="tw:flex tw:items-center tw:gap-2 tw:py-0.5">
        <StatusDot color={color} size="sm" />
        {name && <span className="tw:min-w-0 tw:grow tw:truncate tw:pr-2">{name}</span>}
        <span className="tw:shrink-0 tw:font-medium tw:text-ink tw:tabular-nums">{formatY(value)}</span>
      </div>
    ) : (
      []
    ),
  );
  // The label is compared with undefined because an empty category name is still a category.
  if (!active || label === undefined || lines.length === 0) return null;
  return <ChartTooltip primaryLabel={formatTitle(label)} secondaryLabel={lines} />;
}
