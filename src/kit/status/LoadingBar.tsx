/*
 * Shows a centred mark with a line of text under it while content loads. The block takes up its
 * space at once but starts transparent: the fade waits 200 ms and then takes 300 ms, so a load
 * that ends within the delay shows nothing.
 */
import { useTranslation } from "react-i18next";
import type { ReactNode } from "react";
import { cn } from "../cn";
import { WingsMark } from "../icons/WingsMark";

/**
 * Padding and mark width go together, so a size is added here as a pair and the prop's type
 * follows.
 */
const sizes = {
  md: { box: "tw:py-12", mark: "tw:w-32" },
  sm: { box: "tw:py-6", mark: "tw:w-20" },
};

interface LoadingBarProps {
  /**
   * Only null or undefined brings the translated default; an empty string would leave the line
   * blank.
   */
  title?: ReactNode;
  size?: keyof typeof sizes;
  className?: string;
}

/** Stands where content will be. It appears only when the wait is long enough to notice. */
export function LoadingBar({ title, size = "md", className }: LoadingBarProps) {
  const { t } = useTranslation();
  const { box, mark } = sizes[size];
  return (
    <output
      className={cn(
        "loading-bar-card tw:group tw:flex tw:flex-col tw:items-center tw:justify-center tw:gap-3 tw:transition-opacity tw:delay-200 tw:duration-300 tw:starting:opacity-0",
        box,
        className,
      )}
    >
      <span className="tw:perspective-distant">
        <WingsMark
          className={cn(
            "tw:transition-transform tw:duration-500 tw:group-hover:scale-105 tw:group-hover:rotate-y-12",
            mark,
          )}
        />
      </span>
      <span className="loading-bar-title tw:text-sm tw:text-ink-soft">{title ?? t("loading")}</span>
    </output>
  );
}
