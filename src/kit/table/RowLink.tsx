import { Link, type LinkProps } from "react-router";

/** A row's name as the link to its page, so that the keyboard and "open in new tab" get there too. */
export const RowLink = ({ children, ...link }: Pick<LinkProps, "to" | "state" | "preventScrollReset" | "children">) => (
  <Link {...link} className="tw:font-medium tw:wrap-anywhere tw:text-ink tw:hover:underline">
    {children}
  </Link>
);
