import type { CSSProperties, KeyboardEvent, MouseEvent, PointerEvent } from "react";
import { cn } from "@/kit/cn";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import type { BarEdge } from "./timeline";

interface PerformanceTimelineBarProps {
  label: string;
  secondaryLabel?: string;
  tooltip: string;
  stageColor: string;
  /** CSS lengths. */
  left: string;
  width: string;
  density?: "comfortable" | "gantt";
  /** How many of its widths the text may take, where nothing follows at once. */
  textRoom?: number;
  /** Room for one line only. */
  isFlat?: boolean;
  isSelected?: boolean;
  isResizing?: boolean;
  className?: string;
  style?: CSSProperties;
  onClick: (event: MouseEvent) => void;
  /** Without it the bar stays as it is. */
  onResizeStart?: (event: PointerEvent, edge: BarEdge) => void;
  onKeyDown?: (event: KeyboardEvent) => void;
  onBlur?: () => void;
}

/** The bar's own width is that of its content and 16 px more. */
const TEXT = "tw:w-[calc((100%+16px)*var(--room)-16px)] tw:truncate";
const EDGES = { start: "tw:left-0", end: "tw:right-0" } as const;

/** A set on a stage's track. Its ends can be dragged, and all of it by its middle. */
export function PerformanceTimelineBar(props: PerformanceTimelineBarProps) {
  const { label, secondaryLabel, tooltip, stageColor, left, width, density = "comfortable", onResizeStart } = props;
  const style = { "--stage": stageColor, "--room": props.textRoom ?? 1, left, width: `calc(${width} - 2px)` };
  return (
    <OverlayTrigger tooltip={tooltip} placement="top">
      <button
        type="button"
        aria-pressed={props.isSelected}
        data-resizing={props.isResizing || undefined}
        style={{ ...style, ...props.style }}
        className={cn(
          "tw:absolute tw:ml-px tw:flex tw:flex-col tw:justify-center tw:rounded-tag tw:border-0 tw:border-l-4 tw:border-(--stage) tw:bg-[color-mix(in_srgb,var(--stage)_20%,var(--tw-color-surface))] tw:text-left tw:text-ink tw:select-none",
          density === "gantt" ? "tw:px-1 tw:text-xs" : "tw:px-2.5 tw:text-sm",
          onResizeStart ? "tw:cursor-grab" : "tw:cursor-pointer",
          props.isSelected && "tw:ring-2 tw:ring-accent",
          props.isResizing && "tw:z-10 tw:cursor-ew-resize tw:opacity-80",
          props.className,
        )}
        onClick={props.onClick}
        onKeyDown={props.onKeyDown}
        onBlur={props.onBlur}
        onPointerDown={(event) => onResizeStart?.(event, "both")}
      >
        <span className={cn(TEXT, "tw:font-medium")}>{label}</span>
        {secondaryLabel && (
          <span className={props.isFlat ? "tw:sr-only" : cn(TEXT, "tw:text-2xs tw:leading-3.5 tw:text-ink-soft")}>
            {secondaryLabel}
          </span>
        )}
        {onResizeStart &&
          (["start", "end"] as const).map((edge) => (
            <span
              key={edge}
              data-edge={edge}
              className={cn(
                "tw:absolute tw:inset-y-0 tw:w-2 tw:cursor-ew-resize tw:touch-none tw:pointer-coarse:w-3.5",
                EDGES[edge],
              )}
              onPointerDown={(event) => onResizeStart(event, edge)}
            />
          ))}
      </button>
    </OverlayTrigger>
  );
}
