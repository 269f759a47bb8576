/*
 * Lays out a titled section and the framed list that its rows go into.
 */
import type { ReactNode } from "react";
import { SectionHeader } from "@/kit/layout/SectionHeader";

interface PanelSectionProps {
  title: string;
  action?: ReactNode;
  className?: string;
  children?: ReactNode;
}

/**
 * The title is both the visible heading and the section's name for screen readers. The empty
 * default keeps the word "undefined" out of the class string.
 */
export function PanelSection({ title, action, className = "", children }: PanelSectionProps) {
  return (
    <section aria-label={title} className={`tw:flex tw:min-w-0 tw:flex-col tw:gap-2 ${className}`}>
      <SectionHeader level={3} title={title} actions={action} />
      {children}
    </section>
  );
}

/** Framed rows, each a list item. */
export const PanelList = ({ children }: { children: ReactNode }) => (
  <ul className="tw:divide-y tw:divide-line tw:rounded-card tw:border tw:border-line tw:*:flex tw:*:items-start tw:*:gap-3 tw:*:px-3.5 tw:*:py-3">
    {children}
  </ul>
);
