/*
 * Draws the arrow button that opens and closes a row; the parent holds the state and changes it on
 * `onClick`.
 */
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

interface ExpandButtonProps {
  isExpanded: boolean;
  isLoading: boolean;
  onClick: () => void;
  /** At the end of a row an arrow to the right would promise another page. */
  isAtEnd?: boolean;
  className?: string;
}

export function ExpandButton({ isExpanded, isLoading, onClick, isAtEnd, className }: ExpandButtonProps) {
  const { t } = useTranslation();
  // Loading wins over both arrows and drops their rotation. Otherwise a right arrow turns by 90
  // degrees to point down when open, and a down arrow by 180 to point up. A press still calls
  // `onClick` while loading.
  return (
    <button
      type="button"
      aria-expanded={isExpanded}
      aria-busy={isLoading || undefined}
      aria-label={t(isExpanded ? "collapse" : "expand")}
      onClick={onClick}
      className={cn(
        "tw:touch-area tw:grid tw:size-7 tw:shrink-0 tw:place-items-center tw:rounded-control tw:text-ink-soft tw:hover:bg-sunken tw:hover:text-ink",
        className,
      )}
    >
      <Icon
        name={isLoading ? "spinner" : isAtEnd ? "caret-down" : "chevron-right"}
        className={
          isLoading
            ? "tw:animate-spin"
            : cn("tw:transition-transform", isExpanded && (isAtEnd ? "tw:rotate-180" : "tw:rotate-90"))
        }
      />
    </button>
  );
}
