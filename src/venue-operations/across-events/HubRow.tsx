import type { ReactNode } from "react";

interface HubRowProps {
  title: ReactNode;
  /** Those that there are are joined on one line. */
  facts: (string | false | null)[];
  children: ReactNode;
}

/** One record of a list that looks across events: what it is, its facts under it, and what can be done with it. */
export const HubRow = ({ title, facts, children }: HubRowProps) => (
  <li className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-4 tw:gap-y-2 tw:py-3">
    <div className="tw:min-w-0 tw:grow tw:basis-60">
      <div className="tw:font-medium tw:wrap-anywhere">{title}</div>
      <div className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</div>
    </div>
    <div className="tw:flex tw:items-center tw:gap-2">{children}</div>
  </li>
);

export const HubRows = ({ children }: { children: ReactNode }) => (
  <ul className="tw:divide-y tw:divide-line">{children}</ul>
);
