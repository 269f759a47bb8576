import type { ReactNode } from "react";
import { Link } from "react-router";

/** A row's name as the link to its page, so that the keyboard and "open in new tab" get there too. */
export const RowLink = ({ to, children }: { to: string; children: ReactNode }) => (
  <Link to={to} className="tw:font-medium tw:wrap-anywhere tw:text-ink tw:hover:underline">
    {children}
  </Link>
);
