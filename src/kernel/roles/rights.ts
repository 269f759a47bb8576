import type { Brand, Tour } from "../brands/brand";
import type { Event } from "../events/event";
import { isRolloutFlagOn, type RolloutFlag } from "../rollout-flags";
import type { SessionUser } from "../session/session-user";
import { canAccessCapitalPortal } from "./capital-portal-access";
import { financialProfilesApply } from "./financial-profile-access";
import { commissionOf } from "./promoter-commission";
import { isStaffReportAdmin, isStaffReportViewer, isStaffUser, Roles } from "./roles";
import { canSeeSalesAnalytics, hasSalesAnalyticsRole } from "./sales-analytics-access";
import { workspaceRoleOf } from "./workspace-role";
import { canOpenSocial, socialRoleOfBrand } from "./social-access";
import { SOCIAL_SECTIONS, socialSectionsForRole, type SocialSection } from "./social-sections";

/** A user, and the event, brand or tour on which their standing counts. */
export interface Viewer {
  user: SessionUser;
  event?: Event | null;
  brand?: Brand | null;
  tour?: Tour | null;
}

type Rule = (viewer: Viewer) => boolean;

function any(...rules: Rule[]): Rule {
  return (viewer) => rules.some((rule) => rule(viewer));
}

function all(...rules: Rule[]): Rule {
  return (viewer) => rules.every((rule) => rule(viewer));
}

function eventRole(...roles: string[]): Rule {
  return ({ event }) => roles.includes(event?.self?.role ?? "");
}

/** The server gives a tour to its team only. Where the record names no role, the server alone decides. */
function tourRole(...roles: string[]): Rule {
  return ({ tour }) => !!tour && (!tour.role || roles.includes(tour.role));
}

function brandHas(mark: keyof Brand): Rule {
  return ({ brand }) => !!brand?.[mark];
}

function rolledOut(flag: RolloutFlag): Rule {
  return () => isRolloutFlagOn(flag);
}

const staff: Rule = ({ user }) => isStaffUser(user);
const supportStaff: Rule = ({ user }) => Roles.is_ks_support(user.ksRole);
const teamStaff: Rule = ({ user }) => Roles.is_ksr_team(user.ksRole);
const sponsorStaff: Rule = ({ user }) => Roles.can_manage_event_sponsors(user.ksRole);

const isSeatMapAllowed = (event: Viewer["event"]): boolean => !!event?.flagSeatMapAllowed;

const eventAdmin = eventRole("owner", "admin");
// Staff who were given a role on the event have the rights of that role.
const eventManager = any(eventAdmin, ({ event, user }) => !!event && !event.self?.role && isStaffUser(user));
const managerOr = (...roles: string[]) => any(eventManager, eventRole(...roles));

const inWorkspace: Rule = (viewer) => !!workspaceRoleOf(viewer);

const brandAdmin = any(brandHas("isOwner"), brandHas("isAdmin"));
const brandMarketer = any(brandAdmin, brandHas("isMarketing"));

/** Staff have a feature before it is rolled out to those whom the rule admits. */
const staffThen = (flag: RolloutFlag, rule: Rule) => any(staff, all(rolledOut(flag), rule));

/** The sections of social media that somebody may open, beginning with the one for their work. */
export const socialSectionsOf = (viewer: Viewer): readonly SocialSection[] => {
  if (staff(viewer)) return SOCIAL_SECTIONS;
  return viewer.brand && canOpenSocial(viewer.brand) ? socialSectionsForRole(socialRoleOfBrand(viewer.brand)) : [];
};

const socialSection =
  (section: SocialSection): Rule =>
  (viewer) =>
    socialSectionsOf(viewer).includes(section);

const socialSectionRights = Object.fromEntries(
  SOCIAL_SECTIONS.map((section) => [`brand.social.${section}`, socialSection(section)]),
) as Record<`brand.social.${SocialSection}`, Rule>;

const teamTravel = any(staff, rolledOut("organisationTravel"));
const eventBooker = any(eventAdmin, eventRole("producer"), supportStaff);

/** Who may do what. Every page names one of these; its menu entries follow it. The server checks again. */
const RIGHTS = {
  signedIn: () => true,
  staff,
  "staff.reports": ({ user }) => isStaffReportViewer(user),
  "staff.statements": ({ user }) => isStaffReportAdmin(user),
  // The host only decides whether the portal is offered: a link to it opens anywhere.
  capitalPortal: ({ user }) => canAccessCapitalPortal(user, true),

  "event.view": ({ event }) => !!event,
  "event.manage": eventManager,
  "event.messaging": any(
    eventManager,
    all(rolledOut("messagingSuite"), ({ event }) => !!event?.owner?.viewerHasMessagingRole),
  ),
  "event.accommodation": all(eventManager, any(staff, rolledOut("eventAccommodation"))),
  "event.seating": all(eventManager, ({ event }) => isSeatMapAllowed(event)),
  "event.performance": managerOr("stats", "limited_stats", "producer", "promoter", "onsite", "marketing"),
  "event.audience": managerOr("stats", "limited_stats"),
  "event.salesAnalytics": ({ event, user }) =>
    !!event && hasSalesAnalyticsRole(user, event.self?.role) && canSeeSalesAnalytics({ event, user }),
  "event.comparison": staffThen("eventComparison", eventRole("owner", "admin", "stats", "limited_stats")),
  "event.onSaleReplay": staffThen("onSaleReplay", eventRole("owner", "admin", "stats", "limited_stats")),
  "event.ownCommission": all(eventRole("promoter"), ({ event }) => commissionOf(event?.owner).hasCommission),
  "event.orders": managerOr("support", "limited_support"),
  "event.refund": managerOr("support"),
  "event.guests": managerOr("curator"),
  "event.checkIn": managerOr("staff", "onsite", "support", "limited_support", "promoter"),
  "event.trackingLinks": any(eventAdmin, supportStaff),
  "event.auctions": all(
    eventManager,
    any(staff, ({ event }) => !!event?.flagAuctionsEnabled),
  ),
  "event.embeds": staffThen("websiteEmbeds", eventAdmin),
  "event.walletPasses": staffThen("walletPasses", eventAdmin),
  "event.experiments": staffThen("experiments", eventAdmin),
  "event.rewards": staffThen("prizes", eventAdmin),
  "event.sponsorTeam": any(sponsorStaff, eventRole("owner", "admin", "marketing")),
  "event.sponsors": any(sponsorStaff, all(rolledOut("sponsorShowcase"), eventRole("owner", "admin", "marketing"))),
  "event.marketingAssets": ({ event }) => !!event && event.self?.role !== "staff",
  "event.workspace": inWorkspace,
  "event.finances": (viewer) => !["crew", "artist_rep", undefined].includes(workspaceRoleOf(viewer)),
  "event.inbox": (viewer) => !["crew", "artist_rep", undefined].includes(workspaceRoleOf(viewer)),
  "event.meetings": any(
    (viewer) => ["admin", "producer", "readonly"].includes(workspaceRoleOf(viewer) ?? ""),
    // Whether they are readers, who may as well, isn't said.
    all(inWorkspace, ({ event }) => event?.self?.workspaceRole === undefined),
  ),
  "event.autopilot": (viewer) => !["artist_rep", undefined].includes(workspaceRoleOf(viewer)),
  // Show callers see the running show, and nothing else of the workspace.
  // Where the event doesn't tell who they are, their own list does, on the page.
  "event.callCues": any(inWorkspace, ({ event }) => event?.self?.isShowCaller ?? !!event?.self?.role),
  /** The menu's. */
  "event.workspaceMenu": any(inWorkspace, ({ event }) => !!event?.self?.isShowCaller),
  "event.travel": eventBooker,
  /** The menu's: the pages tell those with the role alone that there is no team travel for them yet. */
  "event.teamTravel": all(teamTravel, eventBooker),
  teamTravel,
  "event.contacts": any(eventAdmin, eventRole("support"), supportStaff, teamStaff),
  "event.notes": supportStaff,

  "brand.view": ({ brand }) => !!brand,
  "brand.manage": any(brandAdmin, staff),
  // Which roles may is the server's to say.
  "brand.customers": ({ brand }) => !!brand && brand.hasBrandCrmAccess !== false,
  "brand.sales": all(
    any(staff, rolledOut("salesAnalytics")),
    (viewer) => viewer.brand?.canViewSales ?? any(brandAdmin, staff)(viewer),
  ),
  "brand.promoters": any(brandAdmin, supportStaff, teamStaff),
  "brand.messaging": any(brandAdmin, staffThen("messagingSuite", brandMarketer)),
  "brand.supportInbox": any(staff, all(brandAdmin, any(rolledOut("supportInbox"), brandHas("flagEnableSupportInbox")))),
  "brand.ticketDesigns": staffThen("ticketDesigner", brandMarketer),
  "brand.embeds": staffThen("websiteEmbeds", brandAdmin),
  "brand.rewards": staffThen("prizes", brandAdmin),
  "brand.ads": staffThen("ads", brandMarketer),
  "brand.integrations": any(brandMarketer, staff),
  "brand.social": (viewer) => socialSectionsOf(viewer).length > 0,
  ...socialSectionRights,
  "brand.concierge": all(brandHas("flagEnableConciergeWidget"), any(brandAdmin, staff)),
  "brand.intelligence": brandHas("flagIntelligenceEnabled"),
  "brand.travelPayouts": brandAdmin,
  /** The menu's: the page itself says that there is no team travel yet. */
  "brand.teamTravel": all(brandAdmin, teamTravel),
  "brand.paymentOnboarding": ({ brand, user }) => !!(brand?.isOwner || user?.payoutAdmin),
  "brand.notes": supportStaff,
  // Staff may look at what a brand books, but not decide for it.
  "brand.venueWork": brandAdmin,
  "brand.banking": any(brandAdmin, staff),
  // Staff may look at a brand's money, but not move it.
  "brand.moveMoney": brandAdmin,
  "brand.actionCentre": all(
    brandHas("isBankingEnabled"),
    brandHas("flagEnableVaultActionCenter"),
    any(staff, rolledOut("vaultActionCenter")),
    any(brandHas("isOwner"), supportStaff),
  ),
  "brand.financialSetup": ({ brand, user }) => financialProfilesApply({ ...brand, isKsStaffUser: isStaffUser(user) }),

  // Promoters, the door and support see no tour's sales, or only their own.
  "tour.performance": any(
    staff,
    tourRole("owner", "admin", "producer", "stats", "limited_stats", "onsite", "marketing"),
  ),
  "tour.manage": any(staff, tourRole("owner", "admin")),
} satisfies Record<string, Rule>;

export type Right = keyof typeof RIGHTS;

export const may = (viewer: Viewer, right: Right): boolean => RIGHTS[right](viewer);

/** Whether a right is the viewer's only as one of the platform's staff: not even an owner would have it. */
export function isStaffOnly(viewer: Viewer, right: Right): boolean {
  const { user, event, brand } = viewer;
  const owner: Viewer = {
    ...viewer,
    user: { ...user, ksStaff: false, ksRole: null, isSuperAdmin: false },
    event: event && { ...event, self: { id: user.id, role: "owner" } },
    brand: brand && { ...brand, isOwner: true },
  };
  return staff(viewer) && may(viewer, right) && !may(owner, right);
}
