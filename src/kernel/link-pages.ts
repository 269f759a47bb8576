/**
 * The first step of every page that a link opens without an account, such as `/approver/<token>`. Whoever has the
 * address has the key, so these pages start without the dashboard, and their address is told to nobody.
 */
export const LINK_PAGES = [
  "advance",
  "approver",
  "contract",
  "day-sheet",
  "desk",
  "driver-day",
  "lost-property",
  "my-shifts",
  "organisation",
  "pack",
  "pass-photo",
  "power-sheet",
  "recap",
  "review",
  "rooming-list",
  "sales-tracking",
  "site-map",
  "trade-application",
  "trader",
  "volunteer",
  "volunteer-application",
] as const;

export type LinkPage = (typeof LINK_PAGES)[number];

/** Those that are forms for the public, which anybody may find. */
export const PUBLIC_FORMS = ["lost-property", "trade-application", "volunteer-application"] satisfies LinkPage[];

/** Pages of the dashboard itself that a secret link opens, such as an invitation's. Search engines leave them out, too. */
export const UNLISTED_PAGES = ["invitation", "join", "organiser-setup", "promo-code-sales"];

/** In any case of its letters, as the routes take it. */
export const isLinkPage = (pathname: string): boolean =>
  LINK_PAGES.some((page) => pathname.toLowerCase().startsWith(`/${page}/`));
