import type { ReactNode } from "react";

/** The one sentence that a card's figures come to. */
export const Headline = ({ children, note }: { children: ReactNode; note?: ReactNode }) => (
  <div>
    <p className="tw:text-xl tw:font-semibold tw:tracking-tight tw:text-balance">{children}</p>
    {note && <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{note}</p>}
  </div>
);
