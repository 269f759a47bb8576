/*
 * Frames a chart or a report in the log under a button with its title, and reports a press through
 * onExpand. It doesn't enlarge anything itself: the caller owns the open state and the dialog.
 */
import type { ReactNode } from "react";
import { cn } from "@/kit/cn";

interface ArtifactCardProps {
  /**
   * Left out when it is empty or just repeats the title.
   */
  summary: string;
  title: string;
  /**
   * Null leaves its line empty.
   */
  subtitle: string | null;
  /** The button's accessible name. */
  label: string;
  /**
   * Seen but not announced, because the label replaces the button's content as its name.
   */
  hint: string;
  /** A press on the picture enlarges it too. */
  isWhollyPressable?: boolean;
  onExpand: () => void;
  children: ReactNode;
}

/** Something to look at, in the log's width. */
export function ArtifactCard({
  summary,
  title,
  subtitle,
  label,
  hint,
  isWhollyPressable,
  onExpand,
  children,
}: ArtifactCardProps) {
  // When the whole card is pressable, the button is stretched over it and the content is made
  // inert, so nothing inside can take the focus or a click away from the button.
  return (
    <div className="tw:relative tw:flex tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:border-line tw:p-3 tw:hover:border-line-strong">
      {summary && summary !== title && <p className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{summary}</p>}
      <button
        type="button"
        aria-label={label}
        onClick={onExpand}
        className={cn(
          "tw:flex tw:items-baseline tw:gap-3 tw:text-left",
          isWhollyPressable && "tw:stretched tw:after:z-1",
        )}
      >
        <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">
          <span className="tw:block tw:font-semibold">{title}</span>
          <span className="tw:block tw:text-xs tw:text-ink-soft">{subtitle}</span>
        </span>
        <span className="tw:shrink-0 tw:text-xs tw:text-accent">{hint}</span>
      </button>
      <div inert={isWhollyPressable}>{children}</div>
    </div>
  );
}
