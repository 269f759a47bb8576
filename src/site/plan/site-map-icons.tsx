/*
 * Holds the table of symbols that a place on the site map can have and answers two questions from
 * it: which colour a place takes and which picture stands on its disc. Both go through one lookup
 * that turns any unknown or missing icon name into `other`, so neither can come back empty. The
 * pictures are drawn in `currentColor`, which the group in `SiteMapGlyph` sets to white.
 */
import {
  Accessibility,
  Droplet,
  LogIn,
  LogOut,
  Martini,
  Music,
  Plus,
  Shield,
  Star,
  Store,
  Tent,
  Utensils,
  Zap,
} from "lucide-react";
import type { ReactNode } from "react";
import type { SiteMapItem } from "../site-map";

/**
 * The table is checked against this with `satisfies` and not annotated, so its keys stay known as
 * literal names and `keyof typeof siteMapIcons` is their union.
 */
interface SiteMapIcon {
  /**
   * Used only for a place whose own colour is null or undefined.
   */
  colour: string;
  /** How such a place is drawn as a rule. */
  kind: SiteMapItem["kind"];
  /** On a grid of 24 by 24, in the current colour. */
  glyph: ReactNode;
}

/**
 * `more` is spread last, so it can replace what is set before it, as the width of 3 does for
 * `info` and `parking`. The round caps matter: a stroke such as `h.01` has almost no length and
 * shows as a dot only because of them.
 */
const drawn = (path: string, more?: object) => (
  <path
    d={path}
    fill="none"
    stroke="currentColor"
    strokeWidth={2}
    strokeLinecap="round"
    strokeLinejoin="round"
    {...more}
  />
);

/** In the order in which they are offered. */
export const siteMapIcons = {
  stage: { colour: "#a78bfa", kind: "point", glyph: <Music /> },
  bar: { colour: "#f59e0b", kind: "point", glyph: <Martini /> },
  food: { colour: "#fb923c", kind: "point", glyph: <Utensils /> },
  toilets: {
    colour: "#38bdf8",
    kind: "point",
    glyph: drawn("M7 4h.01M5 8h4v6H5zM6 14v6M8 14v6M17 4h.01M17 8l-3 7h6zM16 15v5M18 15v5"),
  },
  first_aid: { colour: "#ef4444", kind: "point", glyph: <Plus strokeWidth={3} /> },
  entrance: { colour: "#22c55e", kind: "point", glyph: <LogIn /> },
  exit: { colour: "#16a34a", kind: "point", glyph: <LogOut /> },
  water: { colour: "#0ea5e9", kind: "point", glyph: <Droplet /> },
  power: { colour: "#eab308", kind: "point", glyph: <Zap /> },
  info: { colour: "#6366f1", kind: "point", glyph: drawn("M12 5h.01M12 11v8", { strokeWidth: 3 }) },
  accessible: { colour: "#2563eb", kind: "point", glyph: <Accessibility /> },
  campsite: { colour: "#84cc16", kind: "area", glyph: <Tent /> },
  parking: { colour: "#64748b", kind: "area", glyph: drawn("M8 20V4h5a4.5 4.5 0 0 1 0 9H8", { strokeWidth: 3 }) },
  security: { colour: "#f43f5e", kind: "point", glyph: <Shield /> },
  trader: { colour: "#f97316", kind: "point", glyph: <Store /> },
  backstage: { colour: "#c084fc", kind: "area", glyph: <Star /> },
  arena: { colour: "#8b5cf6", kind: "area", glyph: drawn("M3 12a9 6 0 1 0 18 0a9 6 0 1 0-18 0") },
  fence: { colour: "#94a3b8", kind: "line", glyph: drawn("M4 5v14M9.3 5v14M14.7 5v14M20 5v14M2 9h20M2 15h20") },
  route: { colour: "#fbbf24", kind: "line", glyph: drawn("M4 20C4 8 20 16 20 4", { strokeDasharray: "3 3" }) },
  other: { colour: "#a1a1aa", kind: "point", glyph: <circle cx={12} cy={12} r={4} fill="currentColor" /> },
} satisfies Record<string, SiteMapIcon>;

/**
 * `Object.hasOwn` keeps inherited names such as `constructor` from passing as icons.
 */
const iconOf = (icon: string | null): SiteMapIcon =>
  (icon && Object.hasOwn(siteMapIcons, icon) && siteMapIcons[icon as keyof typeof siteMapIcons]) || siteMapIcons.other;

/** Its own colour, else its icon's. */
export const colourOf = ({ icon, colour }: Pick<SiteMapItem, "icon" | "colour">): string =>
  colour ?? iconOf(icon).colour;

/** White, on a disc of radius 12 whose middle is at 12, 12. */
export const SiteMapGlyph = ({ icon }: { icon: string | null }) => (
  <g color="#ffffff" transform="translate(4.8 4.8) scale(0.6)">
    {iconOf(icon).glyph}
  </g>
);
