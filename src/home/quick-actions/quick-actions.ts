import { canAccessCapitalPortal, CAPITAL_PORTAL_PATH } from "@/kernel/roles/capital-portal-access";
import type { Brand } from "@/kernel/brands/brand";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { isEventCancelled, isEventUpcoming } from "@/kernel/events/event-time";
import { isStaffUser, Roles } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import type { IconName } from "@/kit/icons/Icon";

/** The event or brand that an action is applied to. */
export type ScopeItem = ((EventListItem & { _scope: "event" }) | (Brand & { _scope: "brand" })) & {
  flagEnableEventManagement?: boolean;
};

export type Scope = "event" | "brand" | "event-or-brand";

export interface QuickAction {
  id: string;
  icon: IconName;
  /** The user's roles on an event that allow it there; none for an action that isn't about events. */
  eventRoles?: readonly string[];
  /** It makes no sense for an event that is over or cancelled. */
  needsUpcoming?: boolean;
  /** Like the page that does the same, it is closed to a user whose identity isn't verified. */
  needsVerifiedUser?: boolean;
  /** Which of the brands that the user manages allow it; missing for an action that isn't about brands. */
  acceptsBrand?: (brand: Brand) => boolean;
  /** The page that it opens for the chosen item; without one it runs in a dialog. */
  page?: (item: ScopeItem) => string;
  /** The page of an action that needs no choice. */
  path?: string;
}

const MANAGERS = ["owner", "admin"];
const HOSTS = [...MANAGERS, "curator"];
const PROMOTERS = ["promoter"];
const anyBrand = () => true;
const itsPage = (name: string) => (item: ScopeItem) => `/${item._scope}/${item.id}/${name}`;

const QUICK_ACTIONS: QuickAction[] = [
  { id: "issue-guest-ticket", icon: "guest-tickets", eventRoles: HOSTS, needsUpcoming: true },
  { id: "send-message", icon: "messaging", eventRoles: MANAGERS, needsVerifiedUser: true },
  { id: "send-invitation", icon: "invitation", eventRoles: HOSTS, needsUpcoming: true, page: itsPage("invitations") },
  {
    id: "create-tracking-link",
    icon: "link",
    eventRoles: MANAGERS,
    needsUpcoming: true,
    page: itsPage("tracking-links"),
  },
  {
    id: "create-promotion",
    icon: "promotions",
    eventRoles: MANAGERS,
    needsUpcoming: true,
    page: itsPage("promotions"),
  },
  {
    id: "view-orders",
    icon: "orders",
    eventRoles: [...MANAGERS, Roles.CUSTOMER_SUPPORT, Roles.PARTIAL_SUPPORT],
    page: itsPage("orders"),
  },
  { id: "copy-promoter-link", icon: "link", eventRoles: PROMOTERS, needsUpcoming: true },
  { id: "view-my-sales", icon: "performance", eventRoles: PROMOTERS, page: itsPage("performance/my-commission") },
  { id: "view-my-commission", icon: "cash-money", eventRoles: PROMOTERS, path: "/my-commission" },
  { id: "invite-team-member", icon: "team", eventRoles: MANAGERS, acceptsBrand: anyBrand },
  {
    id: "import-meta-pixel",
    icon: "target",
    eventRoles: MANAGERS,
    acceptsBrand: anyBrand,
    page: (item) => itsPage(item._scope === "event" ? "settings#meta-pixels" : "details#meta-pixels")(item),
  },
  { id: "import-network-pixel", icon: "shared-node", acceptsBrand: anyBrand },
  {
    id: "configure-concierge",
    icon: "sparkle",
    acceptsBrand: (brand) => !!brand.flagEnableConciergeWidget,
    page: itsPage("intelligence/concierge/widgets"),
  },
];

const CAPITAL_PORTAL: QuickAction = { id: "open-capital-portal", icon: "finance", path: CAPITAL_PORTAL_PATH };

export const scopeOf = ({ eventRoles, acceptsBrand }: QuickAction): Scope =>
  eventRoles && acceptsBrand ? "event-or-brand" : eventRoles ? "event" : "brand";

/** The platform's staff act as admins on the events where they have no role. */
const allowsRole = (action: QuickAction, event: EventListItem, user: SessionUser | null) =>
  !!action.eventRoles?.includes(event.self?.role ?? (isStaffUser(user) ? "admin" : ""));

export const eventsFor = (
  action: QuickAction,
  events: readonly EventListItem[],
  user: SessionUser | null,
): EventListItem[] =>
  events.filter(
    (event) =>
      allowsRole(action, event, user) &&
      (!action.needsUpcoming || (isEventUpcoming(event) && !isEventCancelled(event))),
  );

export const brandsFor = (action: QuickAction, brands: readonly Brand[], user: SessionUser | null): Brand[] =>
  brands.filter((brand) => (brand.isOwner || brand.isAdmin || isStaffUser(user)) && action.acceptsBrand?.(brand));

/** The actions that the user's roles allow somewhere. Organisers, also those who are just starting, see all of theirs. */
export function offeredActions(
  user: SessionUser | null,
  events: readonly EventListItem[],
  brands: readonly Brand[],
): QuickAction[] {
  const isOrganiser = brands.some((brand) => brand.isOwner || brand.isAdmin) || events.length + brands.length === 0;
  const offered = QUICK_ACTIONS.filter(
    (action) =>
      (isOrganiser && (action.eventRoles?.includes("owner") || action.acceptsBrand === anyBrand)) ||
      events.some((event) => allowsRole(action, event, user)) ||
      brandsFor(action, brands, user).length > 0,
  );
  return canAccessCapitalPortal(user) ? [...offered, CAPITAL_PORTAL] : offered;
}
