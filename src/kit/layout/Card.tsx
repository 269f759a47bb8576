/*
 * Draws a surface as a section element, with an optional header above a content area. The header's
 * parts go to SectionHeader, the content runs inside an error boundary, and the remaining props go
 * to the surface itself.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { SectionHeader } from "./SectionHeader";
import type { IconSlot } from "../icons/SlotIcon";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { SurfaceCard } from "./SurfaceCard";

/**
 * Without a title no header is drawn, so subtitle, icon, addition and rightAction then have no
 * effect.
 */
export interface CardProps {
  title?: ReactNode;
  subtitle?: ReactNode;
  icon?: IconSlot;
  /** Stands beside the title. */
  addition?: ReactNode;
  /** Stands at the end of the title line. */
  rightAction?: ReactNode;
  children?: ReactNode;
  /**
   * Reaches the outer surface through the rest props, whereas contentClassName styles the inner
   * wrapper around the children.
   */
  className?: string;
  contentClassName?: string;
  id?: string;
  "data-walkthrough"?: string;
  "aria-label"?: string;
  "aria-busy"?: boolean;
}

/** A card with a title line. */
export function Card({ title, subtitle, icon, addition, rightAction, children, contentClassName, ...rest }: CardProps) {
  // Only the children sit inside the boundary, so the header stays when they throw while
  // rendering.
  return (
    <SurfaceCard as="section" {...rest}>
      {title && (
        <SectionHeader
          icon={icon}
          title={title}
          subtitle={subtitle}
          actions={rightAction}
          className={cn(!!children && "tw:mb-4")}
        >
          {addition}
        </SectionHeader>
      )}
      <div className={cn("tw:min-w-0", contentClassName)}>
        <ErrorBoundary>{children}</ErrorBoundary>
      </div>
    </SurfaceCard>
  );
}
