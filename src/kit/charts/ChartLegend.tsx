/*
 * Lists labels beside coloured squares; a label too long for its row is cut short, while its
 * figure keeps its full width.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { StatusDot } from "../badges/StatusDot";

interface LegendEntry {
  label: ReactNode;
  /** A colour or a fill. */
  color: string;
  /**
   * Left out only when null or undefined, so a figure of 0 is still shown.
   */
  figure?: ReactNode;
}

export function ChartLegend({ entries, className }: { entries: readonly LegendEntry[]; className?: string }) {
  return (
    <ul className={cn("tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1.5 tw:text-sm", className)}>
      {entries.map(({ label, color, figure }, index) => (
        <li key={index} className="tw:flex tw:min-w-0 tw:items-center tw:gap-1.5">
          <StatusDot color={color} shape="square" />
          <span className="tw:truncate tw:text-ink-soft">{label}</span>
          {figure != null && <span className="tw:shrink-0 tw:font-medium tw:tabular-nums">{figure}</span>}
        </li>
      ))}
    </ul>
  );
}
