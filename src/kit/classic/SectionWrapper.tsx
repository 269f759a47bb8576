/*
 * Frames its children in a `SurfaceCard` rendered as a `section`, with the padding moved from the
 * card to an inner div. The error boundary sits inside the frame, so a child that fails to render
 * leaves the frame standing.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { SurfaceCard } from "../layout/SurfaceCard";

export interface SectionWrapperProps {
  children?: ReactNode;
  noBottomPadding?: boolean;
  isGradientBg?: boolean;
  className?: string;
  /**
   * Goes on the padded div. Content there can read the current padding from `--inset`, which is
   * 16px or, on wider screens, 20px.
   */
  contentClassName?: string;
  "data-walkthrough"?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
  "aria-busy"?: boolean;
}

/** A framed section of a page; with a name it is a region for screen readers. */
export function SectionWrapper({
  children,
  noBottomPadding = false,
  isGradientBg = false,
  className,
  contentClassName,
  ...rest
}: SectionWrapperProps) {
  return (
    <SurfaceCard
      as="section"
      className={cn(
        "tw:w-full tw:overflow-clip tw:p-0 tw:md:p-0",
        isGradientBg && "tw:bg-radial-[80%_160px_at_100%_0] tw:from-accent-soft tw:to-transparent",
        className,
      )}
      {...rest}
    >
      <div
        className={cn(
          "tw:p-(--inset) tw:[--inset:16px] tw:md:[--inset:20px]",
          noBottomPadding && "tw:pb-0",
          contentClassName,
        )}
      >
        <ErrorBoundary>{children}</ErrorBoundary>
      </div>
    </SurfaceCard>
  );
}
