/*
 * Lays out a wizard step: StepRail is the card and RailItem one labelled section in it. The rail
 * is drawn in CSS alone, without state: focus anywhere inside an item lights its dot, and the last
 * item leaves out the connecting line. Items therefore have to be siblings, or "last" would match
 * the wrong ones.
 */
import type { ReactNode } from "react";
import { useId } from "react";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";

/** A step's fields as labelled items down a line of dots; the dot of the item being filled in is lit. */
export const StepRail = ({ children }: { children: ReactNode }) => (
  <SurfaceCard className="tw:md:p-7">{children}</SurfaceCard>
);

interface ItemProps {
  label: string;
  hint?: string;
  /** The walkthrough's anchor. */
  anchor?: string;
  /**
   * The fields, stacked in the second column, or below the label on narrow screens.
   */
  children: ReactNode;
}

export function RailItem({ label, hint, anchor, children }: ItemProps) {
  // Ties the section to its heading, so that assistive technology announces it by its label; useId
  // keeps the ids of several items apart.
  const id = useId();
  return (
    <section
      aria-labelledby={id}
      className="tw:group/item tw:relative tw:grid tw:gap-x-6 tw:gap-y-2 tw:pb-8 tw:last:pb-0 tw:md:grid-cols-[174px_minmax(0,1fr)]"
    >
      <span className="tw:absolute tw:top-4.5 tw:-bottom-0.5 tw:left-1 tw:w-px tw:bg-line tw:group-last/item:hidden tw:max-md:hidden" />
      <div className="tw:flex tw:gap-2.5">
        <span className="tw:mt-1.5 tw:size-2.25 tw:shrink-0 tw:rounded-full tw:bg-line-strong tw:ring-accent-soft tw:transition tw:group-focus-within/item:bg-accent tw:group-focus-within/item:ring-4" />
        <div>
          <h2 id={id} className="tw:text-base tw:font-semibold">
            {label}
          </h2>
          {hint && <p className="tw:text-sm tw:text-ink-faint">{hint}</p>}
        </div>
      </div>
      <div data-walkthrough={anchor} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
        {children}
      </div>
    </section>
  );
}
