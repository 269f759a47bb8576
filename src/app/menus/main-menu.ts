import { canAccessCapitalPortal, CAPITAL_PORTAL_PATH } from "@/banking/capital-portal-access";
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { getPageInfoData, isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { isStaffReportAdmin, isStaffReportViewer, isStaffUser } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import { entriesBelow, group } from "./entries";

export function buildTourMenuItems(path: string, itemId: string): NavItem[] {
  const entry = entriesBelow(`/tour/${itemId}`, path);
  return [
    entry("details", "Details", "details", { exact: true }),
    entry("performance", "Performance", "performance", { exact: true }),
    entry("link", "Webhooks", "webhooks", { exact: true }),
  ];
}

interface MainMenuInputs {
  user: SessionUser;
  path: string;
  eventGroups?: NavItem[];
  brandGroups?: NavItem[];
  /** The open event is an experience: its groups then stand under "Experiences". */
  isExperience?: boolean;
  /** The user promotes at least one event. */
  isPromoter?: boolean;
}

/** The sidebar's entries in order: each main entry, followed by the groups of its open section. */
export function getMainMenuItems({
  user,
  path,
  eventGroups = [],
  brandGroups = [],
  isExperience,
  isPromoter = false,
}: MainMenuInputs): NavItem[] {
  const page = getPageInfoData({ path });
  const entry = entriesBelow("", path);
  const forStaff = (visible: boolean) => ({ visible, staffOnly: visible });
  const reports = [
    entry("airplane", "Travel earnings", "travel-earnings", { level: 2, visible: isStaffReportViewer(user) }),
    entry("receipt", "Travel commission statements", "travel-commission-statements", {
      level: 2,
      visible: isStaffReportAdmin(user),
    }),
  ];
  const { href, active, visible } = group("payments", "Finance", reports);
  return [
    entry("home", "Home", "", { exact: true }),
    entry("events", "Events", "events", { active: page.isEventsPage || (page.isEventPage && !isExperience) }),
    ...(isExperience ? [] : eventGroups),
    entry("star", "Experiences", "experiences", {
      ...forStaff(isStaffUser(user)),
      active: page.isExperiencesPage || (page.isEventPage && !!isExperience),
    }),
    ...(isExperience ? eventGroups : []),
    entry("brands", "Brands", "brands", { active: page.isBrandsPage || page.isBrandPage }),
    ...brandGroups,
    { img: "payments", title: "Finance", href, active, ...forStaff(visible) },
    ...reports,
    entry("tours", "Tours", "tours", { active: isAtOrBelow(path, "/tours") || isAtOrBelow(path, "/tour") }),
    entry("cash-money", "My Commission", "my-commission", { visible: isPromoter }),
    entry("basket", "Marketplace", "marketplace"),
    entry("finance", "Capital portal", CAPITAL_PORTAL_PATH.slice(1), { visible: canAccessCapitalPortal(user) }),
  ];
}
