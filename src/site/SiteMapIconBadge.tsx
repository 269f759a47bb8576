import { colourOf, SiteMapGlyph } from "./plan/site-map-icons";

interface SiteMapIconBadgeProps {
  icon: string | null;
  colour?: string | null;
  size?: number;
}

/** The symbol of a place, for lists beside the map. */
export const SiteMapIconBadge = ({ icon, colour = null, size = 20 }: SiteMapIconBadgeProps) => (
  <svg viewBox="0 0 24 24" width={size} height={size} aria-hidden className="tw:shrink-0">
    <circle cx={12} cy={12} r={12} fill={colourOf({ icon, colour })} />
    <SiteMapGlyph icon={icon} />
  </svg>
);
