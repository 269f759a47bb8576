/*
 * Stateless markup for short lists in a card: a framed list, its rows and a muted line of text.
 */
import type { ReactNode } from "react";

/** A card's few records, a line each. */
export const ItemList = (props: { "aria-label": string; children: ReactNode }) => (
  <ul {...props} className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line" />
);

interface ItemProps {
  title: ReactNode;
  detail?: ReactNode;
  /** Its buttons. */
  children?: ReactNode;
}

/**
 * `tw:min-w-0` lets the text column become narrower than its content. Without it a long `detail`
 * would push the buttons out instead of being truncated.
 */
export const Item = ({ title, detail, children }: ItemProps) => (
  <li className="tw:flex tw:items-center tw:gap-2 tw:py-2 tw:pr-2 tw:pl-3">
    <div className="tw:min-w-0 tw:grow">
      <p className="tw:font-medium tw:wrap-anywhere">{title}</p>
      {detail && <p className="tw:truncate tw:text-sm tw:text-ink-soft">{detail}</p>}
    </div>
    {children}
  </li>
);

export const Note = ({ children }: { children: ReactNode }) => (
  <p className="tw:text-sm tw:text-ink-soft">{children}</p>
);
