/*
 * Lays out a centred column of icon, title, description and actions, in that order. A part that
 * isn't given leaves no wrapper and so no gap, since the spacing belongs to the parts themselves.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";

interface EmptyStateProps {
  iconName?: IconName;
  title?: ReactNode;
  /**
   * Pick a heading level where the title must appear in the page's outline; the look is the same
   * for all four.
   */
  titleAs?: "p" | "h1" | "h2" | "h3";
  description?: ReactNode;
  actions?: ReactNode;
  /**
   * Without a role the block is a plain div and isn't announced when it appears.
   */
  role?: "alert" | "status";
  className?: string;
}

/** What stands in place of content that is missing or couldn't be loaded. */
export function EmptyState({
  iconName,
  title,
  titleAs: Title = "p",
  description,
  actions,
  role,
  className,
}: EmptyStateProps) {
  return (
    <div role={role} className={cn("tw:flex tw:flex-col tw:items-center tw:px-4 tw:py-10 tw:text-center", className)}>
      {iconName && (
        <span className="tw:mb-3 tw:grid tw:size-11 tw:place-items-center tw:rounded-full tw:bg-sunken tw:text-ink-soft">
          <Icon name={iconName} size={20} />
        </span>
      )}
      {title && <Title className="tw:text-base tw:font-semibold tw:text-balance">{title}</Title>}
      {description && (
        <div className="tw:mt-1 tw:max-w-[52ch] tw:text-sm tw:text-balance tw:text-ink-soft">{description}</div>
      )}
      {actions && <div className="tw:mt-4 tw:flex tw:flex-wrap tw:justify-center tw:gap-2">{actions}</div>}
    </div>
  );
}
