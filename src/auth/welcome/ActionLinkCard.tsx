/*
 * Renders a card whose whole surface is a single router link, with the same icon drawn twice:
 * large and faint in the corner, and small above the title.
 */
import { Link } from "react-router";
import { Icon, type IconName } from "@/kit/icons/Icon";

interface ActionLinkCardProps {
  href: string;
  title: string;
  description: string;
  iconName: IconName;
  /**
   * Without it the card opens in a new tab, and the page it stands on stays open.
   */
  target?: string;
}

/** A card that is one link. */
export function ActionLinkCard({ href, title, description, iconName, target = "_blank" }: ActionLinkCardProps) {
  // The link is positioned and hides its overflow, which cuts the large icon off at the card's
  // edge.
  return (
    <Link
      to={href}
      target={target}
      rel="noopener noreferrer"
      className="tw:group tw:relative tw:flex tw:flex-1 tw:flex-col tw:gap-1.5 tw:overflow-hidden tw:rounded-card tw:border tw:border-line-strong tw:p-5 tw:transition-colors tw:hover:border-accent tw:hover:bg-accent-soft/50"
    >
      <Icon
        name={iconName}
        size={112}
        className="tw:absolute tw:-top-5 tw:-right-5 tw:rotate-12 tw:text-accent tw:opacity-6"
      />
      <Icon name={iconName} size={32} className="tw:mb-4 tw:text-accent" />
      <span className="tw:flex tw:items-center tw:gap-1.5 tw:text-lg tw:font-semibold">
        {title}
        <Icon name="arrow" className="tw:text-accent tw:transition-transform tw:group-hover:translate-x-0.5" />
      </span>
      <span className="tw:text-sm tw:text-ink-soft">{description}</span>
    </Link>
  );
}
