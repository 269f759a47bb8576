import type { ComponentType } from "react";
import { useMatches, type Params } from "react-router";
import type { USERS } from "../../../local-api/seed.ts";
import type { Right } from "../roles/rights";

/** How much of the frame a route shows around its page. */
interface RouteOptions {
  hideSidebar?: boolean;
  hideFooter?: boolean;
  hideHeader?: boolean;
  /** The event's state and its buttons, on a page whose own record is published by itself. */
  hideEventActions?: boolean;
  enableIncDataFetch?: boolean;
  skipSessionFetch?: boolean;
}

/** How the sweep opens a page on the local API's records, where its usual event, brand, tour and owner won't do. */
export interface RouteSample {
  /** Values for the path's parameters; `*` is the rest of the path. An optional one without a value is left out. */
  params?: Record<string, string>;
  /** The query or fragment that the page needs, with its "?" or "#". */
  suffix?: string;
  as?: keyof typeof USERS | "visitor";
  /** No menu or link leads here: people come from an e-mail, an outside page or a step before. */
  unlinked?: true;
  /** The page's other tabs, drawers and dialogs that have an address of their own. */
  views?: Pick<RouteSample, "params" | "as" | "suffix">[];
}

interface Page {
  /** A path below `/event/:id`, `/brand/:id` or `/tour/:id` is drawn once that record is loaded. */
  path: string;
  /** The texts that load with the page's code. `common` is always there, and `nav` inside the frame. */
  catalogues?: string[];
  page: () => Promise<ComponentType>;
  /** Stands around the page, at its `Outlet`, and stays while one changes to another page with the same frame. */
  frame?: () => Promise<ComponentType>;
  /**
   * Asks for the page's records while the dashboard starts at its address. It gets the open event's or brand's id, and
   * what else the path names.
   */
  prefetch?: (id: string, params: Params) => Promise<unknown>;
  /** The address to which this one leads nearly everybody at once: what is there is fetched beside this page. */
  leadsTo?: (path: string) => string;
  options?: RouteOptions;
  /** A text's key, for whom the page is refused: what it takes. */
  refusal?: string;
  sample?: RouteSample;
}

/** A page in the dashboard's frame names its right. The others, for signed-out visitors or all, draw their own frame. */
type Audience = { right: Right; for?: never } | { for: "guests" | "everyone"; right?: never };

/** One address of the dashboard, as each feature area lists them in its `routes.ts`. */
export type AppRoute = Page & Audience;

/** The route whose page is shown; none for an address that has no page. */
export function useCurrentRoute(): AppRoute | undefined {
  return useMatches().at(-1)?.handle as AppRoute | undefined;
}
