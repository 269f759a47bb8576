import type { ComponentType } from "react";

/** How much of the frame a route shows around its page. */
export interface RouteOptions {
  hideSidebar?: boolean;
  hideFooter?: boolean;
  hideHeader?: boolean;
  enableHomeButton?: boolean;
  enableIncDataFetch?: boolean;
  skipSessionFetch?: boolean;
}

/** One address of the dashboard, as each feature area lists them in its `routes.ts`. */
export interface AppRoute {
  path: string;
  /** Loads the page's module when the route is first entered. */
  page: () => Promise<ComponentType>;
  /** Who may see it: only signed-in users (unless said otherwise), only signed-out ones, or everybody. */
  for?: "members" | "guests" | "everyone";
  options?: RouteOptions;
  /** The page belongs to one event, or to one tour: its visibility then also follows the user's role there. */
  isEvent?: boolean;
  isTour?: boolean;
}
