import { createContext, use } from "react";
import type { Viewer } from "../../roles/rights";
import type { CategoryGroup, NavItem } from "./nav-item";

export interface Crumb {
  label: string;
  path: string;
  isLast?: boolean;
}

/** The event, brand or tour whose pages are open. */
export interface Section {
  kind: "event" | "brand" | "tour";
  id: string;
  /** Missing while the record loads. */
  name?: string;
  /** Of an event that shares its name with others. */
  day?: string;
  imageURL?: string | null;
  /** The places above it, the outermost first. */
  parents: Crumb[];
  /** Why the record could not be loaded. */
  failure?: unknown;
  retry: () => void;
}

/** What the frame shows for the current user and address; the application works it out from its features. */
export interface Navigation {
  /** The sidebar's entries: main ones, each followed by its groups. */
  entries: NavItem[];
  /** The header's groups of tabs. */
  groups: CategoryGroup[];
  section: Section | null;
  /** The user with the record of that section, for `may`. */
  viewer: Viewer;
  walkthroughRights: { canManageSocialFans: boolean; canSeeEventSalesAnalytics: boolean };
  whatsNewAudiences: string[];
}

export const NavigationContext = createContext<Navigation | null>(null);

export function useFrameNavigation(): Navigation {
  const navigation = use(NavigationContext);
  if (!navigation) throw new Error("useFrameNavigation works inside the signed-in frame only.");
  return navigation;
}
