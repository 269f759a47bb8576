import type { ComponentType } from "react";
import { useMatches } from "react-router";

/** How much of the frame a route shows around its page. */
export interface RouteOptions {
  hideSidebar?: boolean;
  hideFooter?: boolean;
  hideHeader?: boolean;
  enableIncDataFetch?: boolean;
  skipSessionFetch?: boolean;
}

/** One address of the dashboard, as each feature area lists them in its `routes.ts`. */
export interface AppRoute {
  path: string;
  /** Loads the page's module when the route is first entered. */
  page: () => Promise<ComponentType>;
  /**
   * Who may see it: only signed-in users (unless said otherwise), only signed-out ones, or everybody.
   * Only the first stand in the dashboard's frame; the others draw their own.
   */
  for?: "members" | "guests" | "everyone";
  options?: RouteOptions;
  /** The page belongs to one event, or to one tour: its visibility then also follows the user's role there. */
  isEvent?: boolean;
  isTour?: boolean;
}

/** The route whose page is shown; none for an address that has no page. */
export function useCurrentRoute(): AppRoute | undefined {
  return useMatches().at(-1)?.handle as AppRoute | undefined;
}
