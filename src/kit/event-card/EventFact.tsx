/*
 * Sets an icon before one line of text that is cut off when too long. Plain string children are
 * repeated as the title, so the full text can be read on hover.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";

/** An event's date or place on one line. */
export function EventFact({ icon, children, className }: { icon: IconName; children: ReactNode; className?: string }) {
  return (
    <span
      title={typeof children === "string" ? children : undefined}
      className={cn("tw:flex tw:min-w-0 tw:items-center tw:gap-1", className)}
    >
      <Icon name={icon} size={13} className="tw:text-ink-faint" />
      <span className="tw:truncate">{children}</span>
    </span>
  );
}
