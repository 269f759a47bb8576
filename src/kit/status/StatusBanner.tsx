/*
 * Draws a bordered box with an icon, a title and an optional message. The tone picks the icon and
 * the colours together, while the size changes only the padding and the title. Being a polite live
 * region, it lets screen readers finish what they are saying before a new status is read.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

/**
 * The icon differs for each tone, so the meaning doesn't hang on colour alone. A new key here is
 * at once a valid `tone`.
 */
const TONES = {
  success: { icon: "tick-circle", look: "tw:border-positive-line tw:bg-positive-soft tw:text-positive" },
  warning: { icon: "warning", look: "tw:border-caution-line tw:bg-caution-soft tw:text-caution" },
  // Filled, so that "Stop" looks like nothing else, also in bright sun and without colours.
  error: { icon: "error-hexagon", look: "tw:border-danger tw:bg-danger tw:text-white" },
  info: { icon: "info", look: "tw:border-info-line tw:bg-info-soft tw:text-info" },
} as const;

export interface StatusBannerProps {
  tone?: keyof typeof TONES;
  size?: "default" | "large";
  title: ReactNode;
  message?: ReactNode;
  className?: string;
}

/** A status that stays on the page, such as the outcome of a scan. */
export function StatusBanner({ tone = "info", size = "large", title, message, className }: StatusBannerProps) {
  const { icon, look } = TONES[tone];
  // On the filled tone the title and message set no colour of their own and inherit white from the
  // box. The others have pale backgrounds, so their text is set to ink and only the icon keeps the
  // tone's colour.
  const isFilled = tone === "error";
  return (
    <div
      role="status"
      aria-live="polite"
      className={cn(
        "tw:flex tw:items-center tw:gap-3.5 tw:rounded-card tw:border tw:px-4",
        size === "large" ? "tw:py-5" : "tw:py-3",
        look,
        className,
      )}
    >
      <Icon name={icon} size={28} />
      <div className="tw:min-w-0 tw:break-words">
        <div
          className={cn(
            "tw:font-semibold",
            size === "large" ? "tw:text-2xl" : "tw:text-lg",
            !isFilled && "tw:text-ink",
          )}
        >
          {title}
        </div>
        {message && <div className={cn("tw:text-base", !isFilled && "tw:text-ink-soft")}>{message}</div>}
      </div>
    </div>
  );
}
