import { Link, useLocation } from "react-router";
import { cn } from "../cn";
import { TAB_LOOKS } from "./tab-looks";
import { useTabStrip } from "./useTabStrip";

interface SectionLinksProps {
  label: string;
  /** The current one is that which the address begins with, unless `isCurrent` says otherwise. */
  links: readonly { to: string; label: string; isCurrent?: boolean; walkthroughId?: string }[];
  walkthroughId?: string;
}

const look = TAB_LOOKS.sections;

/** Sections that are pages of their own; they look like `PageTabs`. */
export function SectionLinks({ label, links, walkthroughId }: SectionLinksProps) {
  const { pathname } = useLocation();
  const strip = useTabStrip(pathname);
  const current = links.find(({ to, isCurrent }) => isCurrent ?? pathname.startsWith(to));
  return (
    <nav ref={strip} aria-label={label} data-walkthrough={walkthroughId} className={look.strip}>
      {links.map((link) => (
        <Link
          key={link.to}
          to={link.to}
          data-walkthrough={link.walkthroughId}
          aria-current={link === current ? "page" : undefined}
          className={cn(look.tab, link === current && look.chosen)}
        >
          {link.label}
        </Link>
      ))}
    </nav>
  );
}
