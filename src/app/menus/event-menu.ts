import { canSeeSalesAnalytics } from "@/analytics/sales-analytics-access";
import type { Event } from "@/kernel/events/event";
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import type { WhiteLabelEntry } from "@/kernel/frame/white-label";
import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { isProfileVerified, isStaffUser, Roles } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import type { SessionUser } from "@/kernel/session/session-user";
import { behindFlag, entriesBelow, group, visibleByConfigOrStaff } from "./entries";

interface Inputs {
  itemId: string;
  path: string;
  /** The user's role on the event. */
  permission?: string;
  userKsRole?: string | null;
  isKsStaffUser?: boolean;
  configs?: WhiteLabelEntry;
}

const entriesOf = ({ itemId, path }: Inputs) => entriesBelow(`/event/${itemId}`, path);

export const isSeatMapAllowed = (event: { id: string; flagSeatMapAllowed?: boolean } | null | undefined): boolean =>
  event?.flagSeatMapAllowed ?? false;

export const isFixedOwnerEvent = (event: Pick<Event, "owner"> | null | undefined): boolean =>
  String(event?.owner.id) === "2896";

export function buildEventTravelItems(inputs: Inputs): NavItem[] {
  const { itemId, path, permission, userKsRole, isKsStaffUser = false } = inputs;
  const entry = entriesOf(inputs);
  const rollout = behindFlag("organisationTravel", isKsStaffUser, true);
  const isAllowed = getEventRolePermissions(permission).isAdminOwnerOrProducer || Roles.is_ks_support(userKsRole);
  const shown = { ...rollout, visible: rollout.visible && isAllowed };
  return [
    entry("home", "Hotels", "travel/hotels", { ...shown, ...(path === `/event/${itemId}/travel` && { active: true }) }),
    entry("home", "Flights", "travel/flights", shown),
    entry("home", "Bookings", "travel/bookings", { ...shown, navKey: "event.bookings" }),
  ];
}

export function buildEventMarketingItems(inputs: Inputs & { enablePromotions: boolean }): NavItem[] {
  const { itemId, path, permission, userKsRole, isKsStaffUser = false, enablePromotions } = inputs;
  const entry = entriesOf(inputs);
  const { isAdminOrOwner } = getEventRolePermissions(permission);
  const flagged = (flag: string) => behindFlag(flag, isKsStaffUser, isAdminOrOwner);
  const managesSponsors = Roles.can_manage_event_sponsors(userKsRole);
  const mayEditSponsors = isAdminOrOwner || permission === Roles.MARKETING || managesSponsors;
  return [
    entry("promotions", "Promotions", "promotions", {
      exact: true,
      visible: enablePromotions && !Roles.is_customer_support(permission),
    }),
    entry("link", "Tracking Links", "tracking-links", {
      exact: true,
      visible: isAdminOrOwner || Roles.is_ks_support(userKsRole),
    }),
    entry("link", "Website Embeds", "embeds", flagged("websiteEmbeds")),
    entry("performance", "Experiments", "experiments", flagged("experiments")),
    entry("promotions", "Rewards", "rewards", { exact: true, ...flagged("prizes") }),
    entry("promotions", "Sponsors", "sponsors", {
      exact: true,
      ...behindFlag("sponsorShowcase", isKsStaffUser && managesSponsors, mayEditSponsors),
    }),
    entry("promotions", "Marketing Assets", "marketing-assets/download", {
      active: isAtOrBelow(path, `/event/${itemId}/marketing-assets`),
    }),
  ];
}

export function buildEventSupportItems(inputs: Inputs): NavItem[] {
  const { permission, userKsRole, configs } = inputs;
  const entry = entriesOf(inputs);
  const staffSupport = Roles.is_ks_support(userKsRole) || Roles.is_ksr_team(userKsRole);
  const isConfigured = configs?.appearance?.isSupportVisible !== false;
  const { isAdminOrOwner } = getEventRolePermissions(permission);
  return [
    entry("support", "Contacts", "contact", {
      exact: true,
      visible: visibleByConfigOrStaff(isConfigured, staffSupport, isAdminOrOwner),
    }),
    entry("notes", "Internal Notes", "notes", { exact: true, visible: staffSupport, staffOnly: staffSupport }),
  ];
}

interface EventMenuInputs {
  event: Event;
  user: SessionUser;
  path: string;
  configs?: WhiteLabelEntry;
}

/** The groups of an event's pages, each marked with whether this user is offered it. */
export function getEventMenuItems({ event, user, path, configs }: EventMenuInputs): NavItem[] {
  const permission = event.self?.role;
  const isKsStaffUser = isStaffUser(user);
  const inputs = {
    itemId: event.id,
    path: path.replace("/v2/", "/"),
    permission,
    userKsRole: user.ksRole,
    isKsStaffUser,
    configs,
  };
  const entry = entriesOf(inputs);
  const role = getEventRolePermissions(permission);
  // Staff who were given a role on the event have the rights of that role.
  const manages = role.isAdminOrOwner || (isKsStaffUser && !permission);
  const forManagers = { visible: manages };
  const readsFigures = { visible: manages || role.isStatsOrLimitedStats };
  const salesAnalytics = {
    visible: readsFigures.visible && canSeeSalesAnalytics({ event, user }),
    staffOnly: isKsStaffUser && !isRolloutFlagOn("salesAnalytics"),
  };
  const handlesGuests = { visible: manages || role.PERMISSION_CURATOR };
  const isSupport = role.PERMISSION_CUSTOMER_SUPPORT || role.PERMISSION_PARTIAL_SUPPORT;
  const worksTheDoor = role.isDoorStaff || role.PERMISSION_PARTIAL_SUPPORT || role.PERMISSION_ONSITE;

  return [
    group("statistics", "Statistics", [
      entry("performance", "Performance", "performance", { visible: readsFigures.visible || role.isProducer }),
      entry("intelligence", "Insights", "insights", salesAnalytics),
      entry("traffic", "Traffic", "traffic", readsFigures),
      entry("demographics", "Demographics", "demographics", readsFigures),
      entry("geographics", "Geographics", "geographics", readsFigures),
      entry("notes", "Recap", "recap", salesAnalytics),
      entry("cash-money", "My Commission", "performance/my-commission", { visible: role.PERMISSION_PROMOTER }),
    ]),
    group("edit", "Edit", [
      entry("details", "Details", "details", forManagers),
      entry("tickets", "Tickets", "tickets", forManagers),
      entry("all", "Seat Map", "seating", { visible: manages && isSeatMapAllowed(event) }),
      entry("credentials", "Passes", "passes", forManagers),
      entry("star", "Memberships", "membership", forManagers),
      entry("ticket-discount", "Gift Cards", "gift-cards", forManagers),
      entry("gavel", "Auctions", "auctions", forManagers),
      entry("pre-registration-ico", "Forms", "forms", forManagers),
      entry("question", "FAQs", "faq", forManagers),
      entry("team", "Team", "team", forManagers),
      entry("settings", "Settings", "settings", forManagers),
    ]),
    group("people", "Interact", [
      entry("orders", "Orders", "orders", { visible: manages || isSupport }),
      entry("invitation", "Invitations", "invitations", handlesGuests),
      entry("guest-tickets", "Guest Tickets", "guest-tickets", handlesGuests),
      entry("users", "Group Bookings", "group-bookings", forManagers),
      entry("shared-node", "Delegations", "delegations", forManagers),
      entry("receipt", "Bulk Invoices", "bulk-invoices", forManagers),
      entry("messaging", "Messaging", "messaging", {
        ...forManagers,
        disabled: !isKsStaffUser && !isProfileVerified(user.verifyInfo),
      }),
      entry("check-in", "Check-in", "checkin", { visible: manages || worksTheDoor || role.PERMISSION_PROMOTER }),
    ]),
    group(
      "promotions",
      "Marketing",
      buildEventMarketingItems({ ...inputs, enablePromotions: manages }),
      !isSupport && !role.isDoorStaff,
    ),
    group("geographics", "Website", [entry("geographics", "Event Site", "site", forManagers)]),
    group("details", "Event Operations", [
      entry("details", "Workspace", "management", { visible: manages || role.isProducer }),
      entry("building", "Accommodation", "accommodation", forManagers),
    ]),
    group("airplane", "Travel", buildEventTravelItems(inputs)),
    group("support", "Support", buildEventSupportItems(inputs)),
  ];
}
