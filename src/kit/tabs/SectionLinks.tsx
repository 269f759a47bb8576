import { NavLink, useLocation } from "react-router";
import { cn } from "../cn";
import { TAB_LOOKS } from "./tab-looks";
import { useTabStrip } from "./useTabStrip";

interface SectionLinksProps {
  label: string;
  links: readonly { to: string; label: string; walkthroughId?: string }[];
  walkthroughId?: string;
}

const look = TAB_LOOKS.sections;

/** Sections that are pages of their own; they look like `PageTabs`. */
export function SectionLinks({ label, links, walkthroughId }: SectionLinksProps) {
  const strip = useTabStrip(useLocation().pathname);
  return (
    <nav ref={strip} aria-label={label} data-walkthrough={walkthroughId} className={look.strip}>
      {links.map((link) => (
        <NavLink
          key={link.to}
          to={link.to}
          data-walkthrough={link.walkthroughId}
          className={({ isActive }) => cn(look.tab, isActive && look.chosen)}
        >
          {link.label}
        </NavLink>
      ))}
    </nav>
  );
}
