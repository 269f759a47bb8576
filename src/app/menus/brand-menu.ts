/*
 * Builds the sidebar groups for one brand from the viewer, the current path and the brand's id.
 * Entries come from makers bound to a base address, which work out access and the active mark;
 * options given here override either one. `getBrandMenuItems` puts the groups in display order and
 * leaves hidden ones in the list, marked as not visible, for the caller to filter. The social and
 * ads groups also read the current section out of the path, to mark one tab as active.
 */
import { BANKING_SECTIONS } from "@/banking/banking-sections";
import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { socialSectionsOf } from "@/kernel/roles/rights";
import { isStaffUser } from "@/kernel/roles/roles";
import { SOCIAL_NAV_GROUPS, socialNavGroupForSection } from "@/kernel/roles/social-sections";
import type { IconName } from "@/kit/icons/Icon";
import { ADS_CONSOLE_TABS, isAdsConsoleTab, type AdsConsoleTab } from "@/marketing/ads/console-tabs";
import { entriesBelow, group, onceVerified, visibleByConfigOrStaff, type MenuInputs } from "./entries";

type Inputs = MenuInputs & { itemId: string };

const entriesOf = (inputs: Inputs) => entriesBelow(`/brand/${inputs.itemId}`, inputs);

/**
 * The first segment below `base`: with base `/brand/7/social`, the path `/brand/7/social/fans/3`
 * gives `fans`, and the base itself gives an empty string. It cuts by length without checking that
 * the path starts with `base`, so callers must pair the result with `isAtOrBelow`.
 */
const segmentAfter = (base: string, path: string) => path.slice(base.length + 1).split("/")[0];

function buildBrandMarketingItems(inputs: Inputs): NavItem[] {
  const entry = entriesOf(inputs);
  // The entry opens the download page but stands for the whole area, so its active mark is worked
  // out from the parent address.
  return [
    entry("promotions", "Marketing Assets", "marketing-assets/download", {
      active: isAtOrBelow(inputs.path, `/brand/${inputs.itemId}/marketing-assets`),
    }),
    entry("link", "Quick-buy Links", "quick-buy-links"),
    entry("team", "Collectives", "collectives"),
    entry("link", "Website Embeds", "embeds"),
    entry("promotions", "Rewards", "rewards", { exact: true }),
  ];
}

function buildBrandIntelligenceItems(inputs: Inputs): NavItem[] {
  const base = `/brand/${inputs.itemId}/intelligence`;
  const entry = entriesBelow(base, inputs);
  // Concierge and My tasks link to a page deeper than their area. Matching the area's prefix keeps
  // them active on its other pages, so `tasks/all` still marks My tasks.
  const activeIn = (area: string) => ({ active: inputs.path.startsWith(`${base}/${area}`) });
  return [
    entry("messaging", "Concierge", "concierge/widgets", { ...activeIn("concierge"), right: "brand.concierge" }),
    entry("performance", "Pipeline", "pipeline", activeIn("pipeline")),
    entry("performance", "My tasks", "tasks/my", activeIn("tasks")),
  ];
}

function buildBrandStatisticsItems(inputs: Inputs): NavItem[] {
  const entry = entriesOf(inputs);
  // For tabs that the white-label settings can switch off. Demographics spreads this first and
  // then sets `exact: false`; in the other order, `exact: true` would win and its subpages would
  // lose the active mark.
  const partnersTab = (setting: string) => ({ exact: true, visible: visibleByConfigOrStaff(inputs, setting) });
  return [
    entry("performance", "Performance", "performance", { exact: true, right: "brand.sales" }),
    entry("customer", "Customers", "customers"),
    entry("influencers", "Promoters", "promoters", partnersTab("showPromotersTab")),
    entry("demographics", "Demographics", "demographics", { ...partnersTab("showDemographicTab"), exact: false }),
    entry("geographics", "Geographics", "geographics", partnersTab("showGeographicTab")),
    entry("promotions", "Winners", "winners", { exact: true, right: "brand.rewards" }),
    entry("payments", "Travel payouts", "travel-payouts", { exact: true, right: "brand.teamTravel" }),
  ];
}

/**
 * Offers one entry per social nav group, leading to the first of its sections that the viewer may
 * open. Viewers with no allowed section get an empty group, which is therefore hidden.
 */
export function buildBrandSocialGroup(inputs: Inputs): NavItem {
  const { itemId, path, viewer } = inputs;
  const base = `/brand/${itemId}/social`;
  const entry = entriesBelow(base, inputs);
  const isInArea = isAtOrBelow(path, base);
  // False outside the social area, so that no entry equals it and none is marked active.
  const current = isInArea && socialNavGroupForSection(segmentAfter(base, path) ?? "");
  const allowed = socialSectionsOf(viewer);
  // Returning an empty array drops a nav group without any allowed section, where a link would
  // lead to a page that the viewer is refused.
  const pages = SOCIAL_NAV_GROUPS.flatMap((each) => {
    const first = each.sections.find((section) => allowed.includes(section));
    return first ? [entry(each.navImg, each.navTitle, first, { active: each === current })] : [];
  });
  // These override what `group` derived. The address is the first allowed section, with `overview`
  // in place of the `/` that an empty group would get, and the group stays active on a section
  // that belongs to no entry.
  return { ...group("messaging", "Social", pages), href: `${base}/${allowed[0] ?? "overview"}`, active: isInArea };
}

/**
 * The record type demands an icon and a title for every tab, so a tab added to `AdsConsoleTab`
 * won't compile until it has both. Each pair is spread into the first two arguments of `entry`.
 */
const ADS_TABS: Record<AdsConsoleTab, [IconName, string]> = {
  overview: ["performance", "Overview"],
  campaigns: ["promotions", "Campaigns"],
  accounts: ["link", "Ad Accounts"],
};

export function buildBrandAdsGroup(inputs: Inputs): NavItem {
  const base = `/brand/${inputs.itemId}/ads`;
  const entry = entriesBelow(base, inputs);
  const segment = segmentAfter(base, inputs.path);
  // Outside the console this is false and no tab is marked. Inside it, `/brand/7/ads` and
  // `/brand/7/ads/unknown` both count as `overview`, because neither an empty nor an unknown
  // segment is a tab.
  const current = isAtOrBelow(inputs.path, base) && (isAdsConsoleTab(segment) ? segment : "overview");
  const tabs = ADS_CONSOLE_TABS.map((tab) =>
    entry(...ADS_TABS[tab], tab, { active: tab === current, right: "brand.ads" }),
  );
  // Facebook Ads lives at `/brand/7/meta-ads`, not below `/ads`, so it needs the maker bound to
  // the brand's own address.
  return group("promotions", "Advertising", [...tabs, entriesOf(inputs)("target", "Facebook Ads", "meta-ads")]);
}

function buildBankingGroup(inputs: Inputs & { isBankingActive: boolean }): NavItem {
  const entry = entriesBelow(`/brand/${inputs.itemId}/banking`, inputs);
  const isEnabled = !!inputs.viewer.brand?.isBankingEnabled;
  // Enabling alone shows just the overview; the remaining sections also wait for banking to be
  // active. A viewer without a brand counts as not enabled.
  const visible = isEnabled && inputs.isBankingActive;
  // An undefined `right` falls back to the right of the page's route, so only `action-center`
  // replaces it.
  return group("bank", "Zeviz", [
    // Staff switch it on there.
    entry("bank", "Overview", "overview", { visible: isEnabled || isStaffUser(inputs.viewer.user) }),
    ...Object.entries(BANKING_SECTIONS).map(([page, [icon, title]]) =>
      entry(icon, title, page, { visible, right: page === "action-center" ? "brand.actionCentre" : undefined }),
    ),
  ]);
}

const buildFinancialSetupGroup = (inputs: Inputs): NavItem =>
  entriesOf(inputs)("payments", "Financial setup", "financial-setup", {
    level: 2,
    exact: true,
    navKey: "brand.financialProfile",
  });

/** The groups of a brand's pages, each marked with whether this user is offered it. */
export function getBrandMenuItems(inputs: Inputs & { isBankingActive: boolean }): NavItem[] {
  const entry = entriesOf(inputs);
  // The level that `group` gives its result, so these single pages line up with the groups.
  const singlePage = { level: 2 } as const;
  const { brand } = inputs.viewer;
  const isAt = (page: string) => isAtOrBelow(inputs.path, `/brand/${inputs.itemId}/${page}`);
  // The entry leads on to the templates of the messages.
  const isAtTemplates = isAt("email-templates") || isAt("messaging/templates");

  // `/messaging/templates` lies below `/messaging`, so Messaging must exclude it or two entries
  // would be active at once. The line of credit accepts `us` as well as `US`, takes `country` when
  // `countryCode` is empty, and stays hidden when both are missing.
  return [
    group("statistics", "Statistics", [entry("events", "Events", "events"), ...buildBrandStatisticsItems(inputs)]),
    group("edit", "Edit", [
      entry("details", "Details", "details", { active: /^\/brand\/[^/]+\/(details|sub-brand)\b/.test(inputs.path) }),
      entry("team", "Team", "team"),
      entry("payments", "Payments", "payments", { right: "brand.manage" }),
      entry("copy", "Event Templates", "event-templates"),
      entry("image", "Brand Guidelines", "guidelines"),
      entry("ticket", "Ticket Designs", "ticket-designs", { right: "brand.ticketDesigns" }),
      entry("link", "Webhooks", "webhooks"),
      entry("notes", "Internal Notes", "notes"),
    ]),
    group("people", "Interact", [
      entry("messaging", "Messaging", "messaging", {
        ...onceVerified(inputs),
        active: isAt("messaging") && !isAtTemplates,
      }),
      entry("email-templates", "Email Templates", "email-templates", { active: isAtTemplates }),
    ]),
    group("promotions", "Marketing", buildBrandMarketingItems(inputs)),
    buildBrandSocialGroup(inputs),
    buildBrandAdsGroup(inputs),
    entry("link", "Marketing Integrations", "marketing-platform", { ...singlePage, right: "brand.integrations" }),
    entry("geographics", "Website", "websites", singlePage),
    entry("location-pin", "Venues", "venues", singlePage),
    entry("resend", "Event Series", "event-series", singlePage),
    entry("credentials", "Event Passes", "passes", singlePage),
    entry("details", "Event Operations", "event-operations", singlePage),
    group("intelligence", "Intelligence", buildBrandIntelligenceItems(inputs)),
    entry("support", "Support Inbox", "support-inbox", { ...singlePage, right: "brand.supportInbox" }),
    buildBankingGroup(inputs),
    buildFinancialSetupGroup(inputs),
    entry("money", "Line of Credit", "capital", {
      ...singlePage,
      right: "brand.moveMoney",
      visible: (brand?.countryCode || brand?.country)?.toUpperCase() === "US",
    }),
  ];
}
