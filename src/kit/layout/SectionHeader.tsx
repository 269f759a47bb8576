import type { ReactNode } from "react";
import { cn } from "../cn";
import { SectionTitle } from "./SectionTitle";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";

interface SectionHeaderProps {
  icon?: IconSlot;
  title?: ReactNode;
  subtitle?: ReactNode;
  /** Stands beside the title, such as a count badge. */
  children?: ReactNode;
  /** Stands at the end of the line. */
  actions?: ReactNode;
  /** The subtitle is a few words, so the actions stay beside it on a phone. */
  isTight?: boolean;
  level?: 2 | 3 | 4;
  titleId?: string;
  className?: string;
}

/** The heading line of a card or section. */
export function SectionHeader({
  icon,
  title,
  subtitle,
  children,
  actions,
  isTight,
  level = 2,
  titleId,
  className,
}: SectionHeaderProps) {
  return (
    <div className={cn("tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2", className)}>
      <div
        className={cn("tw:flex tw:min-w-0 tw:grow tw:gap-2.5", subtitle && !isTight ? "tw:basis-56" : "tw:basis-36")}
      >
        {icon && (
          <span className="tw:flex tw:h-6 tw:shrink-0 tw:items-center tw:text-ink-faint">
            <SlotIcon icon={icon} />
          </span>
        )}
        <div className="tw:min-w-0 tw:grow">
          <div className="tw:flex tw:min-h-6 tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
            {title && <SectionTitle id={titleId} level={level} title={title} />}
            {children}
          </div>
          {subtitle && <p className="tw:mt-0.5 tw:text-sm tw:text-ink-soft">{subtitle}</p>}
        </div>
      </div>
      {actions && <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">{actions}</div>}
    </div>
  );
}
