/*
 * Draws a native `details` element whose open state React holds. Three things write that state:
 * the user's own toggling, `forceOpen` turning true, and the callback handed to `onReveal`.
 */
import { useState, type ReactNode } from "react";
import { Caret } from "../icons/Caret";
import { cn } from "../cn";
import { onReveal } from "../browser/reveal";

interface DisclosurePanelProps {
  title: ReactNode;
  children?: ReactNode;
  defaultOpen?: boolean;
  /** Opens the panel whenever it turns true, as when a field inside is refused. */
  forceOpen?: boolean;
  className?: string;
  "data-walkthrough"?: string;
}

export function DisclosurePanel({
  title,
  children,
  defaultOpen = false,
  forceOpen = false,
  className,
  ...rest
}: DisclosurePanelProps) {
  const [isOpen, setOpen] = useState(defaultOpen || forceOpen);
  // The last `forceOpen` seen, so that only a change acts: after false to true the user can still
  // shut the panel while it stays true, and a return to false leaves it open.
  const [wasForced, setForced] = useState(forceOpen);
  if (wasForced !== forceOpen) {
    setForced(forceOpen);
    if (forceOpen) setOpen(true);
  }
  // A toggle whose target is another `details` inside the content is ignored, or shutting that one
  // would shut this panel too.
  return (
    <details
      ref={onReveal(() => setOpen(true))}
      open={isOpen}
      onToggle={(event) => event.target === event.currentTarget && setOpen(event.currentTarget.open)}
      className={cn("tw:min-w-0 tw:rounded-card tw:border tw:border-line tw:bg-surface", className)}
      {...rest}
    >
      <summary className="tw:flex tw:cursor-pointer tw:list-none tw:items-center tw:gap-3 tw:rounded-card tw:px-4 tw:py-3 tw:font-medium tw:select-none tw:[&::-webkit-details-marker]:hidden">
        <span className="tw:min-w-0 tw:grow">{title}</span>
        <Caret isOpen={isOpen} />
      </summary>
      <div className="tw:px-4 tw:pb-4">{children}</div>
    </details>
  );
}
