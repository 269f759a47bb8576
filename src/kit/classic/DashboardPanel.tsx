/*
 * Composes a `SectionWrapper` and an optional `SectionHeader` into a panel, and ties the two
 * together so that the title names the section for assistive technology.
 */
import { useId, type ReactNode } from "react";
import { cn } from "../cn";
import { SectionHeader } from "../layout/SectionHeader";
import { SectionWrapper, type SectionWrapperProps } from "./SectionWrapper";

interface DashboardPanelProps extends Omit<SectionWrapperProps, "aria-labelledby"> {
  title?: ReactNode;
  /**
   * Appears only along with a title or actions, since without them there is no header.
   */
  subtitle?: ReactNode;
  actions?: ReactNode;
  density?: "default" | "compact";
}

/** A titled panel of a dashboard page; its children stand in a column. */
export function DashboardPanel({
  title,
  subtitle,
  actions,
  density = "default",
  contentClassName,
  children,
  ...rest
}: DashboardPanelProps) {
  // Left unused as the section's label when the caller gives an `aria-label`, because
  // `aria-labelledby` would take precedence over it.
  const titleId = useId();
  return (
    <SectionWrapper
      aria-labelledby={title && !rest["aria-label"] ? titleId : undefined}
      contentClassName={cn(
        "tw:flex tw:flex-col",
        density === "compact" ? "tw:gap-3 tw:p-4" : "tw:gap-4",
        contentClassName,
      )}
      {...rest}
    >
      {(title || actions) && (
        <SectionHeader level={3} titleId={titleId} title={title} subtitle={subtitle} actions={actions} />
      )}
      {children}
    </SectionWrapper>
  );
}
