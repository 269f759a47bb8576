import { cn } from "../cn";

interface Frame {
  variant: "default" | "embedded";
  hasExpandableRows: boolean;
}

/** The empty tracks before and after a row's cells, each followed by the grid's gap. The first holds the expand control. */
export function gutters({ variant, hasExpandableRows }: Frame): { start?: string; end?: string } {
  if (variant === "embedded") return { start: hasExpandableRows ? "12px" : undefined };
  return { start: hasExpandableRows ? "28px" : "4px", end: "4px" };
}

/** Every row of a table: its cells stand on the table's own columns. */
export const rowFrame = (frame: Frame) =>
  cn("tw:col-span-full tw:grid tw:items-center", gutters(frame).start && "tw:*:first:col-start-2");

export const alignment = {
  // Words after a column of figures would run into them.
  left: "tw:justify-start tw:text-left tw:[.is-figure+&]:pl-4",
  center: "tw:justify-center tw:text-center",
  right: "is-figure tw:justify-end tw:text-right tw:tabular-nums",
};

export const cell = "tw:flex tw:min-w-0 tw:items-center tw:p-0";
