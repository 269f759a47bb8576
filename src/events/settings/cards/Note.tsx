/*
 * Shows its children as one small, muted paragraph.
 */
import type { ReactNode } from "react";

export const Note = ({ children }: { children: ReactNode }) => (
  <p className="tw:text-sm tw:text-ink-soft">{children}</p>
);
