/*
 * Draws a bordered block with a title button that shows or hides its children. Two states work
 * together: whether the block is open now, and whether it has ever been open. A reveal request
 * through the ref opens it and never shuts it.
 */
import { useState, type ReactNode } from "react";
import { Caret } from "../icons/Caret";
import { onReveal } from "../browser/reveal";
import { cn } from "../cn";

interface CollapsibleSectionProps {
  title: ReactNode;
  children?: ReactNode;
  /**
   * Read only for the first render; later changes of it don't move the section.
   */
  defaultOpen?: boolean;
  className?: string;
}

/** A framed part inside a card. Its content exists from its first opening on, so that a form's fields are still checked. */
export function CollapsibleSection({ title, children, defaultOpen = true, className }: CollapsibleSectionProps) {
  const [isOpen, setOpen] = useState(defaultOpen);
  const [hasContent, setHasContent] = useState(defaultOpen);
  // With defaultOpen false nothing is mounted until the first opening sets this flag. It is never
  // reset, so shutting the section only hides the children and what they hold in their state
  // survives.
  if (isOpen && !hasContent) setHasContent(true);
  return (
    <div
      ref={onReveal(() => setOpen(true))}
      className={cn("tw:min-w-0 tw:rounded-control tw:border tw:border-line", className)}
    >
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="tw:flex tw:w-full tw:items-center tw:gap-2 tw:rounded-control tw:px-3 tw:py-2.5 tw:text-left tw:font-medium tw:hover:bg-hover"
      >
        <Caret isOpen={isOpen} />
        <span className="tw:min-w-0 tw:grow">{title}</span>
      </button>
      {hasContent && (
        <div hidden={!isOpen} className="tw:mt-1 tw:mr-3 tw:mb-3 tw:ml-5 tw:border-l tw:border-line tw:pl-4">
          {children}
        </div>
      )}
    </div>
  );
}
