import type { ComponentPropsWithRef, ReactNode } from "react";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { SurfaceCard } from "./SurfaceCard";

interface RowCardProps {
  title: ReactNode;
  badge?: ReactNode;
  onOpen: () => void;
  /** Controls of the row's own; pressing them doesn't open it. */
  actions?: ReactNode;
  children?: ReactNode;
  className?: string;
}

/** One record of a list as a card that opens when pressed anywhere. */
export function RowCard({ title, badge, onOpen, actions, children, className }: RowCardProps) {
  return (
    <SurfaceCard
      className={cn(
        "tw:relative tw:flex tw:items-center tw:gap-3 tw:px-4 tw:py-3 tw:transition-colors tw:hover:border-line-strong tw:md:px-4 tw:md:py-3",
        className,
      )}
    >
      <div className="tw:min-w-0 tw:grow">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <button type="button" onClick={onOpen} className="tw:stretched tw:text-left tw:font-medium tw:wrap-anywhere">
            {title}
          </button>
          {badge}
        </div>
        {children && (
          <div className="tw:mt-0.5 tw:text-sm tw:text-ink-soft tw:[&_:is(a,button)]:relative">{children}</div>
        )}
      </div>
      {actions && <div className="tw:relative tw:flex tw:items-center tw:gap-2">{actions}</div>}
      <Icon name="chevron-right" className="tw:text-ink-faint" />
    </SurfaceCard>
  );
}

interface PressableCardProps extends ComponentPropsWithRef<"button"> {
  /** A "row" has no frame of its own: it stands in a list inside a card. */
  variant?: "card" | "row";
}

/** A card or list row that is one button, for content without controls of its own. */
export function PressableCard({ variant = "card", className, ...rest }: PressableCardProps) {
  return (
    <button
      type="button"
      className={cn(
        "tw:block tw:w-full tw:min-w-0 tw:text-left tw:transition-colors tw:not-disabled:hover:bg-hover tw:disabled:opacity-50",
        variant === "card"
          ? "tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4"
          : "tw:rounded-control tw:px-3 tw:py-2",
        className,
      )}
      {...rest}
    />
  );
}
