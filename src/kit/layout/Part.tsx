import { useId, type ComponentPropsWithoutRef, type ReactNode } from "react";
import { cn } from "../cn";
import { SectionTitle } from "./SectionTitle";

interface PartProps extends Omit<ComponentPropsWithoutRef<"section">, "title"> {
  title: ReactNode;
  /** Stand at the end of the heading's line. */
  actions?: ReactNode;
}

/** A part of a drawer, a dialog or a card, under its own heading. */
export function Part({ title, actions, className, children, ...rest }: PartProps) {
  const titleId = useId();
  return (
    <section aria-labelledby={titleId} className={cn("tw:flex tw:flex-col tw:gap-2", className)} {...rest}>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-3 tw:gap-y-2">
        <SectionTitle id={titleId} level={3} title={title} className="tw:text-base" />
        {actions}
      </div>
      {children}
    </section>
  );
}
