import type { ReactNode } from "react";
import { SectionHeader } from "@/kit/layout/SectionHeader";

export function PanelSection({ title, action, children }: { title: string; action?: ReactNode; children?: ReactNode }) {
  return (
    <section aria-label={title} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      <SectionHeader level={3} title={title} actions={action} />
      {children}
    </section>
  );
}

/** Framed rows, each a list item. */
export const PanelList = ({ children }: { children: ReactNode }) => (
  <ul className="tw:m-0 tw:list-none tw:divide-y tw:divide-line tw:rounded-card tw:border tw:border-line tw:p-0 tw:*:flex tw:*:items-start tw:*:gap-3 tw:*:px-3.5 tw:*:py-3">
    {children}
  </ul>
);
