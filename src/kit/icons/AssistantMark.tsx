/*
 * Draws two small signs for the assistant: a round badge whose icon pulses while work goes on, and
 * three dots that pulse in turn.
 */
import { cn } from "../cn";
import { Icon } from "./Icon";

interface AssistantMarkProps {
  /**
   * Width and height of the circle in pixels; the icon takes 60% of it, rounded, so 24 gives 14.
   */
  size?: number;
  /** The assistant is at work. */
  isActive?: boolean;
  className?: string;
}

/** Marks what the assistant says or suggests. */
export function AssistantMark({ size = 24, isActive = false, className }: AssistantMarkProps) {
  return (
    <span
      style={{ width: size, height: size }}
      className={cn(
        "tw:inline-grid tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-accent-soft tw:text-accent",
        className,
      )}
    >
      <Icon name="intelligence" size={Math.round(size * 0.6)} className={cn(isActive && "tw:animate-pulse")} />
    </span>
  );
}

/** Three dots: an answer is being written. */
export function TypingMark({ label }: { label: string }) {
  // The dots share a one-second pulse that starts 200 ms later from dot to dot, which makes it run
  // along the row.
  return (
    <output aria-label={label} className="tw:inline-flex tw:h-5 tw:items-center tw:gap-1">
      {[0, 200, 400].map((delay) => (
        <span
          key={delay}
          style={{ animationDelay: `${delay}ms`, animationDuration: "1s" }}
          className="tw:size-1.5 tw:animate-pulse tw:rounded-full tw:bg-ink-faint"
        />
      ))}
    </output>
  );
}
