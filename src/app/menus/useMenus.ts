/*
 * Works out what the menus around a page show from the signed-in user and the current address. The
 * address, without its closing slash, is resolved to a section, and the event, brand or tour
 * behind it feeds the group builders. The resulting categories are used twice: the main menu takes
 * them as built, while `groups` takes them flattened into pages. The hook keeps no state of its
 * own, so its answer changes when one of the hooks it reads does.
 */
import { useLocation } from "react-router";
import { canSeeSalesAnalytics } from "@/kernel/roles/sales-analytics-access";
import { useBankingAccountStatus } from "@/banking/BankingAccountStatusProvider";
import { canAccessCapitalPortal } from "@/kernel/roles/capital-portal-access";
import { useListedEvents } from "@/kernel/events/event-list";
import { pagesOf, type CategoryGroup } from "@/kernel/frame/navigation/nav-item";
import type { Navigation } from "@/kernel/frame/navigation/navigation";
import { useCurrentRoute } from "@/kernel/frame/route";
import { getRouteConfig } from "@/kernel/frame/white-label";
import { isStaffUser } from "@/kernel/roles/roles";
import { useHasEarned } from "@/promoters/useHasEarned";
import type { SessionUser } from "@/kernel/session/session-user";
import { getBrandMenuItems } from "./brand-menu";
import { getEventMenuItems } from "./event-menu";
import { useIsExperience } from "./experiences";
import { buildTourMenuItems, getMainMenuItems } from "./main-menu";
import { useSection } from "./useSection";

/** The menus of this user at the current address. */
export function useMenus(user: SessionUser): Navigation {
  // Turns `/event/101/` into `/event/101`, while a bare `/` stays, because the pattern wants a
  // character before the slash.
  const path = useLocation().pathname.replace(/(.)\/$/, "$1");
  const configs = getRouteConfig(useCurrentRoute()?.path);
  const { section, event, brand, tour } = useSection(path);
  const isExperience = useIsExperience(section?.kind === "event" ? section.id : undefined);
  const { isAccountActive } = useBankingAccountStatus();
  const listed = useListedEvents();
  // One listed event where the user's own role is promoter is enough.
  const isOnTeam = listed.events.some(({ self }) => self?.role === "promoter");
  // Who has left all teams may still be owed something.
  const hasEarned = useHasEarned(listed.fullReady && !isOnTeam);
  const isPromoter = isOnTeam || hasEarned;

  const viewer = { user, event, brand, tour };
  // Outside a section the item id is an empty string, never undefined.
  const inputs = { viewer, path, configs, itemId: section?.id ?? "" };
  const eventGroups = event ? getEventMenuItems(inputs) : [];
  const brandGroups = brand ? getBrandMenuItems({ ...inputs, isBankingActive: isAccountActive(brand.id) }) : [];
  const groups: CategoryGroup[] =
    section?.kind === "tour"
      ? [{ items: buildTourMenuItems(inputs) }]
      : [...eventGroups, ...brandGroups].map((category) => ({
          category,
          visible: category.visible,
          isCurrent: category.active,
          items: pagesOf(category),
        }));
  // Without a brand this comes out false, so the right to manage social fans is then left to staff
  // alone.
  const leadsBrand = brand?.isOwner || brand?.isAdmin || ["owner", "admin"].includes(brand?.socialRole ?? "");

  return {
    entries: getMainMenuItems({ viewer, path, eventGroups, brandGroups, isExperience, isPromoter }),
    groups,
    section,
    viewer,
    walkthroughRights: {
      canManageSocialFans: isStaffUser(user) || leadsBrand,
      canSeeEventSalesAnalytics: canSeeSalesAnalytics({ event, user }),
    },
    whatsNewAudiences: canAccessCapitalPortal(user) ? ["capitalProviderPortal"] : [],
  };
}
