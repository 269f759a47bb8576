/*
 * Builds the top-level sidebar as one flat list and slots the ready-made groups of an open event
 * or brand in right after their main entry. Tours get a separate list of their own.
 */
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { getPageInfoData, isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { canAccessCapitalPortal } from "@/kernel/roles/capital-portal-access";
import { entriesBelow, group, type MenuInputs } from "./entries";

export function buildTourMenuItems(inputs: MenuInputs & { itemId: string }): NavItem[] {
  const entry = entriesBelow(`/tour/${inputs.itemId}`, inputs);
  return [
    entry("details", "Details", "details", { exact: true }),
    entry("performance", "Performance", "performance", { exact: true }),
    entry("team", "Team", "team"),
    entry("people", "Collectives", "collectives"),
    entry("link", "Webhooks", "webhooks", { exact: true }),
  ];
}

interface MainMenuInputs extends MenuInputs {
  eventGroups?: NavItem[];
  brandGroups?: NavItem[];
  /** The open event is an experience: its groups then stand under "Experiences". */
  isExperience?: boolean;
  /** The user promotes at least one event. */
  isPromoter?: boolean;
}

/** The sidebar's entries in order: each main entry, followed by the groups of its open section. */
export function getMainMenuItems({
  viewer,
  path,
  eventGroups = [],
  brandGroups = [],
  isExperience,
  isPromoter = false,
}: MainMenuInputs): NavItem[] {
  const page = getPageInfoData({ path });
  // With an empty base, Home's address comes out as `/` and Events' as `/events`.
  const entry = entriesBelow("", { viewer, path });
  const reports = [
    entry("airplane", "Travel earnings", "travel-earnings", { level: 2 }),
    entry("receipt", "Travel commission statements", "travel-commission-statements", { level: 2 }),
  ];
  // The group serves only to derive Finance's address and marks from its reports, for instance
  // hiding it when neither report is visible. Its `childGroup` and level are left out, because the
  // reports follow as entries of their own in the flat list and would otherwise be listed twice.
  const { href, active, visible, staffOnly } = group("payments", "Finance", reports);
  // An open event marks either Events or Experiences, never both, and its groups move along with
  // that mark. `isExperience` must therefore agree with the groups passed in.
  return [
    entry("home", "Home", "", { exact: true }),
    entry("events", "Events", "events", { active: page.isEventsPage || (page.isEventPage && !isExperience) }),
    ...(isExperience ? [] : eventGroups),
    entry("star", "Experiences", "experiences", {
      active: page.isExperiencesPage || (page.isEventPage && !!isExperience),
    }),
    ...(isExperience ? eventGroups : []),
    entry("brands", "Brands", "brands", { active: page.isBrandsPage || page.isBrandPage }),
    ...brandGroups,
    { img: "payments", title: "Finance", href, active, visible, staffOnly },
    ...reports,
    entry("tours", "Tours", "tours", { active: isAtOrBelow(path, "/tours") || isAtOrBelow(path, "/tour") }),
    entry("cash-money", "My Commission", "my-commission", { visible: isPromoter }),
    entry("team", "Collectives", "collectives"),
    entry("basket", "Marketplace", "marketplace"),
    entry("users", "Users", "users"),
    entry("messaging", "Concierge", "intelligence/concierge/widgets", {
      right: "staff",
      active: isAtOrBelow(path, "/intelligence/concierge"),
    }),
    entry("finance", "Capital portal", "capital-portal", { visible: canAccessCapitalPortal(viewer.user) }),
  ];
}
