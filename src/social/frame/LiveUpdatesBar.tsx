/*
 * Draws the control for live updates: a button that pauses or resumes them and, while paused,
 * another that brings in what was held back. It keeps no state of its own; the `bar` of
 * `useSocialLive` supplies the values and handlers.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";

interface LiveUpdatesBarProps {
  isLive: boolean;
  onToggleLive: () => void;
  /** Whether the feed of changes works. */
  connected: boolean;
  /** How much the page holds back while it is paused. */
  newCount: number;
  onShowNew: () => void;
  className?: string;
}

/**
 * The label follows `isLive` alone, while the dot pulses if the feed is connected too. A lost
 * connection therefore shows as a still, faint dot beside the live label. The second button needs
 * both a pause and a `newCount` above 0.
 */
export function LiveUpdatesBar(props: LiveUpdatesBarProps) {
  const { isLive, onToggleLive, connected, newCount, onShowNew, className } = props;
  const { t } = useTranslation("socialLive");
  return (
    <div className={cn("tw:flex tw:items-center tw:gap-2", className)}>
      <Button
        variant="tertiary"
        size="sm"
        aria-pressed={isLive}
        title={t(isLive ? "liveHint" : "pausedHint")}
        onClick={onToggleLive}
        startIcon={
          <span
            aria-hidden
            className={cn(
              "tw:size-2 tw:rounded-full",
              isLive && connected ? "tw:animate-pulse tw:bg-positive" : "tw:bg-ink-faint",
            )}
          />
        }
      >
        {t(isLive ? "live" : "paused")}
      </Button>
      {!isLive && newCount > 0 && (
        <Button size="sm" onClick={onShowNew}>
          {t("showNew", { n: newCount })}
        </Button>
      )}
    </div>
  );
}
