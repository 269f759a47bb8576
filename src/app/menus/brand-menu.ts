import { buildFinancialSetupGroup } from "@/banking/financial-setup";
import type { Brand } from "@/kernel/brands/brand";
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import type { WhiteLabelEntry } from "@/kernel/frame/white-label";
import { isProfileVerified, isStaffUser, Roles } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import type { SessionUser } from "@/kernel/session/session-user";
import type { IconName } from "@/kit/icons/Icon";
import { ADS_CONSOLE_TABS, isAdsConsoleTab, type AdsConsoleTab } from "@/marketing/ads/console-tabs";
import {
  hasSocialOperationalRole,
  isSocialSection,
  SOCIAL_NAV_GROUPS,
  socialNavGroupForSection,
  socialSectionsForRole,
  type SocialStanding,
} from "@/social/sections";
import { behindFlag, entriesBelow, group } from "./entries";

interface Place {
  itemId: string;
  path: string;
}

interface Inputs extends Place {
  isAdminOrOwner: boolean;
  isKsStaffUser: boolean;
}

const entriesOf = ({ itemId, path }: Place) => entriesBelow(`/brand/${itemId}`, path);

const segmentAfter = (base: string, path: string) => path.slice(base.length + 1).split("/")[0];

export function buildBrandMarketingItems(inputs: Inputs): NavItem[] {
  const { itemId, path, isAdminOrOwner, isKsStaffUser } = inputs;
  const entry = entriesOf(inputs);
  return [
    entry("promotions", "Marketing Assets", "marketing-assets/download", {
      active: isAtOrBelow(path, `/brand/${itemId}/marketing-assets`),
    }),
    entry("link", "Website Embeds", "embeds", behindFlag("websiteEmbeds", isKsStaffUser, isAdminOrOwner)),
    entry("promotions", "Rewards", "rewards", { exact: true, ...behindFlag("prizes", isKsStaffUser, isAdminOrOwner) }),
  ];
}

export function buildBrandIntelligenceItems(
  inputs: Place & Pick<Brand, "flagEnableConciergeWidget" | "flagIntelligenceEnabled">,
): NavItem[] {
  const { itemId, path, flagEnableConciergeWidget = false, flagIntelligenceEnabled = false } = inputs;
  const base = `/brand/${itemId}/intelligence`;
  const entry = entriesBelow(base, path);
  const shownIn = (area: string, visible: boolean) => ({ visible, active: path.startsWith(`${base}/${area}`) });
  return [
    entry("messaging", "Concierge", "concierge/widgets", shownIn("concierge", flagEnableConciergeWidget)),
    entry("performance", "Pipeline", "pipeline", shownIn("pipeline", flagIntelligenceEnabled)),
    entry("performance", "My tasks", "tasks/my", shownIn("tasks", flagIntelligenceEnabled)),
  ];
}

export function buildBrandStatisticsItems(
  inputs: Inputs & { userKsRole?: string | null; configs?: WhiteLabelEntry; canViewSales?: boolean },
): NavItem[] {
  const { isAdminOrOwner, isKsStaffUser, userKsRole, configs, canViewSales } = inputs;
  const entry = entriesOf(inputs);
  const staffSupport = Roles.is_ksr_team(userKsRole) || Roles.is_ks_support(userKsRole);
  const shows = (tab: string) => staffSupport || configs?.appearance?.[tab] !== false;
  const sales = behindFlag("salesAnalytics", isKsStaffUser, true);
  const seesSales = sales.visible && (canViewSales ?? (isAdminOrOwner || staffSupport || isKsStaffUser));
  const travel = behindFlag("organisationTravel", isKsStaffUser, true);
  return [
    entry("performance", "Performance", "performance", {
      exact: true,
      visible: seesSales,
      staffOnly: seesSales && sales.staffOnly,
    }),
    entry("customer", "Customers", "customers"),
    entry("influencers", "Promoters", "promoters", {
      exact: true,
      visible: (isAdminOrOwner || staffSupport) && shows("showPromotersTab"),
    }),
    entry("demographics", "Demographics", "demographics", { exact: true, visible: shows("showDemographicTab") }),
    entry("geographics", "Geographics", "geographics", { exact: true, visible: shows("showGeographicTab") }),
    entry("promotions", "Winners", "winners", { exact: true, ...behindFlag("prizes", isKsStaffUser, isAdminOrOwner) }),
    entry("payments", "Travel payouts", "travel-payouts", {
      exact: true,
      ...travel,
      visible: isAdminOrOwner && travel.visible,
    }),
  ];
}

export function buildBrandSocialGroup(
  inputs: Inputs & SocialStanding & { isSocialGranted?: boolean; hasSocialEarlyAccess?: boolean },
): NavItem {
  const { itemId, path, isAdminOrOwner, socialRole, isKsStaffUser, isSocialGranted, hasSocialEarlyAccess } = inputs;
  const base = `/brand/${itemId}/social`;
  const isGranted = !!isSocialGranted && (isRolloutFlagOn("social") || !!hasSocialEarlyAccess);
  const shown = {
    visible: isKsStaffUser || (isGranted && hasSocialOperationalRole(inputs)),
    staffOnly: isKsStaffUser && !isGranted,
  };
  const isInArea = isAtOrBelow(path, base);
  const segment = segmentAfter(base, path);
  const current = isInArea && socialNavGroupForSection(isSocialSection(segment) ? segment : "overview");
  const allowed = socialSectionsForRole(isAdminOrOwner ? "admin" : socialRole, isKsStaffUser);
  const childGroup = SOCIAL_NAV_GROUPS.flatMap((each) => {
    const first = each.sections.find((section) => allowed.includes(section));
    return first
      ? [{ img: each.navImg, title: each.navTitle, href: `${base}/${first}`, active: each === current, ...shown }]
      : [];
  });
  const href = `${base}/${allowed[0] ?? "overview"}`;
  return { level: 2, img: "messaging", title: "Social", href, active: isInArea, ...shown, childGroup };
}

const ADS_TABS: Record<AdsConsoleTab, { img: IconName; title: string }> = {
  overview: { img: "performance", title: "Overview" },
  campaigns: { img: "promotions", title: "Campaigns" },
  accounts: { img: "link", title: "Ad Accounts" },
};

export function buildBrandAdsGroup({
  itemId,
  path,
  isAdminOrOwner,
  isMarketing = false,
  isKsStaffUser,
}: Inputs & { isMarketing?: boolean }): NavItem {
  const base = `/brand/${itemId}/ads`;
  const shown = behindFlag("ads", isKsStaffUser, isAdminOrOwner || isMarketing);
  const segment = segmentAfter(base, path);
  const current = isAtOrBelow(path, base) && (isAdsConsoleTab(segment) ? segment : "overview");
  const tabs = ADS_CONSOLE_TABS.map((tab) => ({
    ...ADS_TABS[tab],
    href: `${base}/${tab}`,
    active: tab === current,
    ...shown,
  }));
  return { ...group("promotions", "Advertising", tabs), ...shown };
}

interface BrandMenuInputs {
  brand: Brand;
  user: SessionUser;
  path: string;
  configs?: WhiteLabelEntry;
  isBankingActive: boolean;
}

/** The groups of a brand's pages, each marked with whether this user is offered it. */
export function getBrandMenuItems({ brand, user, path, configs, isBankingActive }: BrandMenuInputs): NavItem[] {
  const isKsStaffUser = isStaffUser(user);
  const isAdminOrOwner = !!(brand.isOwner || brand.isAdmin);
  const inputs = { ...brand, itemId: brand.id, path, isAdminOrOwner, isKsStaffUser, userKsRole: user.ksRole, configs };
  const entry = entriesOf(inputs);
  const manages = isAdminOrOwner || isKsStaffUser;
  const singlePage = (img: IconName, title: string, page: string) =>
    entry(img, title, page, { level: 2, visible: manages });
  const onceOpened = { visible: isBankingActive };

  return [
    group("statistics", "Statistics", [entry("events", "Events", "events"), ...buildBrandStatisticsItems(inputs)]),
    group(
      "edit",
      "Edit",
      [
        entry("details", "Details", "details"),
        entry("team", "Team", "team"),
        entry("payments", "Payments", "payments"),
        entry("copy", "Event Templates", "event-templates"),
        entry("ticket", "Ticket Designs", "ticket-designs"),
        entry("link", "Webhooks", "webhooks"),
      ],
      manages,
    ),
    group(
      "people",
      "Interact",
      [
        entry("messaging", "Messaging", "messaging", {
          disabled: !isKsStaffUser && !isProfileVerified(user.verifyInfo),
        }),
        entry("email-templates", "Email Templates", "email-templates"),
      ],
      manages,
    ),
    group("promotions", "Marketing", buildBrandMarketingItems(inputs)),
    buildBrandSocialGroup({
      ...inputs,
      isSocialGranted: brand.flagEnableSocial,
      hasSocialEarlyAccess: brand.socialEarlyAccess,
    }),
    buildBrandAdsGroup(inputs),
    singlePage("link", "Marketing Integrations", "marketing-platform"),
    singlePage("geographics", "Website", "websites"),
    singlePage("location-pin", "Venues", "venues"),
    singlePage("resend", "Event Series", "event-series"),
    singlePage("details", "Event Operations", "event-operations"),
    group("intelligence", "Intelligence", buildBrandIntelligenceItems(inputs)),
    singlePage("support", "Support Inbox", "support-inbox"),
    group(
      "bank",
      "Zeviz",
      [
        entry("bank", "Overview", "banking/overview"),
        entry("tick-circle", "Action centre", "banking/action-center", onceOpened),
        entry("events", "Events", "banking/events", onceOpened),
        entry("money-send", "Transfers", "banking/transfers", onceOpened),
        entry("orders", "Payment Batches", "banking/payment-batches", onceOpened),
        entry("resend", "Recurring Payments", "banking/recurring-payments", onceOpened),
        entry("payments", "Cards", "banking/cards", onceOpened),
        entry("receipt", "Invoices", "banking/invoices", onceOpened),
        entry("document-copy", "Statements", "banking/statements", onceOpened),
      ],
      manages,
    ),
    buildFinancialSetupGroup(inputs),
  ];
}
