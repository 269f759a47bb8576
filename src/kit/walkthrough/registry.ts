// Which walkthrough belongs to which address, for the sidebar's tour button. Every page reads this, so it names the
// walkthroughs and loads only the one that is asked for.
// Those of dialogs are replayed from the dialogs' headers.
import { matchPath, type Params } from "react-router";
import type { WalkthroughConfig } from "./walkthrough";

/**
 * Each entry is a function, so nothing is imported until load calls it. A plain import of these
 * modules would bring every tour into each page that reads the registry. The paths are written out
 * because bundlers need literal ones to split the code. The key, not the file name, is the first
 * half of a walkthrough name: venueOperations stands for venue-operations.
 */
const definitions = {
  account: () => import("./definitions/account"),
  analytics: () => import("./definitions/analytics"),
  artists: () => import("./definitions/artists"),
  banking: () => import("./definitions/banking"),
  brands: () => import("./definitions/brands"),
  desks: () => import("./definitions/desks"),
  events: () => import("./definitions/events"),
  marketing: () => import("./definitions/marketing"),
  messaging: () => import("./definitions/messaging"),
  people: () => import("./definitions/people"),
  promoters: () => import("./definitions/promoters"),
  site: () => import("./definitions/site"),
  tickets: () => import("./definitions/tickets"),
  today: () => import("./definitions/today"),
  travel: () => import("./definitions/travel"),
  venueOperations: () => import("./definitions/venue-operations"),
  websites: () => import("./definitions/websites"),
  workspace: () => import("./definitions/workspace"),
};

/**
 * Maps each area to the type of its module: ReturnType gives the promise of the import and Awaited
 * unwraps it. This exists for the compiler only and loads nothing.
 */
type Definitions = { [Area in keyof typeof definitions]: Awaited<ReturnType<(typeof definitions)[Area]>> };

/** Such as "account.dashboardHomeWalkthrough". */
type WalkthroughName = {
  /**
   * Joins every area with each of its exports that ends in "Walkthrough", and the lookup at the
   * end turns the record into one union. A misspelt or renamed tour is therefore a compile error
   * in the registry. An export with another ending cannot be named there at all.
   */
  [Area in keyof Definitions]: `${Area}.${Extract<keyof Definitions[Area], `${string}Walkthrough`>}`;
}[keyof Definitions];

/**
 * What a rule may base its choice on. The caller supplies the permissions, so the rules stay plain
 * functions without hooks or requests.
 */
interface WalkthroughLocation {
  pathname: string;
  search: string;
  canManageSocialFans: boolean;
  /**
   * Read by withSalesAnalytics, which guards the insights, traffic and recap tours.
   */
  canSeeEventSalesAnalytics: boolean;
}

interface WalkthroughRegistration {
  /**
   * Undefined means that this rule has no tour for the location, either because the address
   * differs or because the choice declined. The search then goes on to the next rule.
   */
  resolve: (location: WalkthroughLocation) => WalkthroughName | undefined;
  /** The tour button's label, in the `nav` catalogue. */
  labelKey: string;
}

/**
 * The params come from the matched pattern, with "*" holding what a wildcard matched. The
 * messaging rule uses that: for /brand/7/messaging/sms the section is "sms" and it returns
 * undefined.
 */
type Choice = (location: WalkthroughLocation, params: Params) => WalkthroughName | undefined;

/**
 * Turns a pattern and a choice into one registration. A fixed name suits pages with a single tour;
 * a function suits those where the query, a parameter or a permission decides.
 */
function on(pattern: string, choice: WalkthroughName | Choice): WalkthroughRegistration {
  return {
    labelKey: "launcher.default",
    resolve(location) {
      const match = matchPath(pattern, location.pathname);
      if (!match) return undefined;
      // Names are strings, so the type test is enough to tell the two kinds of choice apart. A
      // function runs only after the address has matched.
      return typeof choice === "function" ? choice(location, match.params) : choice;
    },
  };
}

/**
 * The page is given without a leading slash: "management/tasks" becomes
 * "/event/:id/management/tasks".
 */
const ofEvent = (page: string, choice: WalkthroughName | Choice) => on(`/event/:id/${page}`, choice);
const ofBrand = (page: string, choice: WalkthroughName | Choice) => on(`/brand/:id/${page}`, choice);
/**
 * Returns two registrations, which is why the registry spreads the result. One address cannot
 * match both, so their order does not matter.
 */
const ofBoth = (page: string, choice: WalkthroughName | Choice) => [ofEvent(page, choice), ofBrand(page, choice)];

/**
 * Waits for the location before it decides, since the permission is not known when the registry is
 * built. Without it the choice is undefined, and as no later rule covers those addresses, the page
 * gets no tour.
 */
const withSalesAnalytics =
  (name: WalkthroughName): Choice =>
  ({ canSeeEventSalesAnalytics }) =>
    canSeeEventSalesAnalytics ? name : undefined;

/** The first that applies counts, so the narrower address comes first. */
export const walkthroughRegistry: readonly WalkthroughRegistration[] = [
  on("/", "account.dashboardHomeWalkthrough"),
  on("/account", "account.accountTwoFactorWalkthrough"),
  on("/my-commission", "promoters.myCommissionWalkthrough"),
  on("/my-commission/payout-details", "promoters.payoutDetailsWalkthrough"),
  on("/my-commission/payouts", "promoters.myPayoutsWalkthrough"),
  on("/my-commission/payouts/:statement", "promoters.myPayoutStatementWalkthrough"),
  on("/capital-portal", "banking.capitalPortalProvidersWalkthrough"),
  on("/capital-portal/:provider", "banking.capitalPortalProviderWalkthrough"),
  on("/capital-portal/:provider/agreements/:agreement", "banking.capitalPortalAgreementWalkthrough"),
  on("/travel-earnings", "travel.travelEarningsWalkthrough"),
  on("/travel-commission-statements/*", "travel.travelStatementsWalkthrough"),

  ofEvent("details", "events.eventEditWalkthrough"),
  ofEvent("settings", "events.eventSettingsWalkthrough"),
  ofEvent("forms/*", "events.eventFormsWalkthrough"),
  ofEvent("site", "events.eventSiteWalkthrough"),
  ofEvent("accommodation/*", "events.accommodationWalkthrough"),
  ofEvent("checkin", "desks.refusedScansWalkthrough"),
  ofEvent("tickets", ({ search }) =>
    new URLSearchParams(search).get("tab") === "settings"
      ? "tickets.eventTicketsSettingsWalkthrough"
      : "tickets.eventTicketsInventoryWalkthrough",
  ),
  ofEvent("auctions", "tickets.eventAuctionsWalkthrough"),
  ofEvent("group-bookings", "tickets.groupBookingsWalkthrough"),
  ofEvent("guest-tickets", "tickets.guestTicketsPageWalkthrough"),
  ofEvent("quick-buy-links", "tickets.quickBuyLinksEventWalkthrough"),
  ofEvent("sponsors", "tickets.eventSponsorsWalkthrough"),
  ofEvent("rewards", "marketing.eventRewardsWalkthrough"),
  ofEvent("influencers", "marketing.eventInfluencersWalkthrough"),
  ofEvent("experiments", "marketing.experimentsListWalkthrough"),
  ofEvent("experiments/:experiment/*", "marketing.experimentsBuilderWalkthrough"),
  ofEvent("messaging/classic/*", "messaging.messagingPageWalkthrough"),
  ofEvent("messaging/sms", "messaging.messagingPageWalkthrough"),
  ofEvent("management", "today.startWalkthrough"),
  ofEvent("management/today", "today.todayWalkthrough"),
  ofEvent("management/tasks", "workspace.tasksWalkthrough"),
  ofEvent("management/budget", "workspace.budgetWalkthrough"),
  ofEvent("management/autopilot", "workspace.operationsTasksWalkthrough"),
  ofEvent("management/approvals", "workspace.approvalsWalkthrough"),
  ofEvent("management/feedback", "workspace.feedbackWalkthrough"),
  ofEvent("management/production", "workspace.productionWalkthrough"),
  ofBrand("intelligence/tasks/my", "workspace.brandMyTasksWalkthrough"),
  ofEvent("management/advancing", "artists.advancingWalkthrough"),
  ofEvent("management/hire-and-shopping", "artists.hireListsWalkthrough"),
  ofEvent("management/contracts", ({ search }) =>
    new URLSearchParams(search).get("view") === "paperwork"
      ? "artists.paperworkWalkthrough"
      : "artists.contractsWalkthrough",
  ),
  ofEvent("management/schedule", ({ search }) => {
    // get returns null when the parameter is absent and "" for "?view=". Both are falsy and end at
    // the schedule tour below.
    const view = new URLSearchParams(search).get("view");
    // Two views share the guest sessions tour. These exact values must be tested before the last
    // line, which would take them for ordinary sessions.
    if (view === "photo-ops" || view === "autographs") return "site.guestSessionsWalkthrough";
    if (view === "tasting-flights") return "site.tastingsWalkthrough";
    // Any other non-empty view counts as sessions, even an unknown one: "?view=abc" gives the
    // sessions tour, no view gives the schedule.
    return view ? "site.sessionsWalkthrough" : "artists.scheduleWalkthrough";
  }),
  ofEvent("management/schedule/:date", "artists.hubsWalkthrough"),
  ofEvent("management/stages/:stage", "artists.hubsWalkthrough"),
  ofEvent("management/artists/:artist/hub", "artists.hubsWalkthrough"),
  ofEvent("management/inbox", "artists.inboxWalkthrough"),
  ofEvent("management/meetings", "artists.meetingsWalkthrough"),
  ofEvent("management/documents", ({ search }) =>
    new URLSearchParams(search).get("view") === "packs" ? "artists.packsWalkthrough" : undefined,
  ),
  ofEvent("management/licences", ({ search }) =>
    new URLSearchParams(search).get("view") === "people" ? "artists.staffDocumentsWalkthrough" : undefined,
  ),
  ofEvent("management/messages", "people.workspaceMessagesWalkthrough"),
  ofEvent("management/run-of-show", "people.runOfShowWalkthrough"),
  ofEvent("management/day-sheets", "people.daySheetsWalkthrough"),
  ofEvent("management/now-and-next", "people.showDayWalkthrough"),
  ofEvent("management/shifts", ({ search }) => {
    // Only two views of the shifts page have a tour.
    const view = new URLSearchParams(search).get("view");
    if (view === "offers") return "people.shiftOffersWalkthrough";
    // For any other view, or none, the result is undefined. No later rule matches
    // management/shifts, so getWalkthroughForLocation ends with null.
    return view === "hours" ? "people.hoursWalkthrough" : undefined;
  }),
  ofEvent("management/outside-teams", "people.organisationsWalkthrough"),
  ofEvent("management/traders", "site.tradersWalkthrough"),
  ofEvent("management/site-map", ({ search }) =>
    new URLSearchParams(search).has("view") ? "site.sitePlanWalkthrough" : "site.siteMapWalkthrough",
  ),
  ofEvent("management/exhibitors", ({ search }) =>
    new URLSearchParams(search).get("view") === "leads" ? "site.leadsWalkthrough" : "site.exhibitorsWalkthrough",
  ),
  ofEvent("management/press", "site.pressWalkthrough"),
  ofEvent("management/accessibility", "site.accessibilityWalkthrough"),
  ofEvent("management/sponsors", "site.sponsorsWalkthrough"),
  ofEvent("management/desks", "site.desksWalkthrough"),
  ofEvent("management/meals", "site.mealsWalkthrough"),
  ofEvent("management/kit", ({ search }) =>
    new URLSearchParams(search).get("view") === "orders" ? "site.equipmentOrdersWalkthrough" : "site.kitWalkthrough",
  ),
  ofEvent("management/lost-property", "site.lostPropertyWalkthrough"),
  ofEvent("management/applications", ({ search }) =>
    /[?&]view=(films|submissions|jury)/.test(search) ? "site.filmsWalkthrough" : "site.applicationsWalkthrough",
  ),
  ofEvent("management/networking", "site.networkingWalkthrough"),
  ofEvent("management/accommodation", ({ search }) =>
    new URLSearchParams(search).get("view") === "blocks"
      ? "travel.hotelBlocksWalkthrough"
      : "travel.roomingListWalkthrough",
  ),
  ofEvent("management/travel", "travel.groundTransportWalkthrough"),
  ofEvent("travel/bookings", "travel.eventTravelWalkthrough"),
  ofEvent("travel/:type?", "travel.teamTravelSearchWalkthrough"),
  ofEvent("team/commission", "promoters.eventTeamCommissionWalkthrough"),
  ofEvent("team/commission/sign-off", "promoters.eventSignOffWalkthrough"),
  ofEvent("performance/my-commission", "promoters.myCommissionWalkthrough"),
  ofEvent("insights/*", withSalesAnalytics("analytics.eventInsightsWalkthrough")),
  ofEvent("traffic/*", withSalesAnalytics("analytics.eventTrafficCampaignsWalkthrough")),
  ofEvent("recap", withSalesAnalytics("analytics.eventRecapWalkthrough")),

  ofBrand("passes", "tickets.eventPassesWalkthrough"),
  ofBrand("passes/new", "tickets.eventPassFormWalkthrough"),
  ofBrand("passes/:pass/edit", "tickets.eventPassFormWalkthrough"),
  ofBrand("passes/:pass", "tickets.eventPassDetailWalkthrough"),
  ...ofBoth("embeds", "tickets.eventEmbedsListWalkthrough"),
  ...ofBoth("embeds/:widget/*", "tickets.eventEmbedsBuilderWalkthrough"),
  ...ofBoth("messaging/campaigns/:campaign", "messaging.messagingComposerWalkthrough"),
  ...ofBoth("messaging/*", (_, { "*": section }) =>
    /^(classic|sms)/.test(section ?? "") ? undefined : "messaging.messagingSuiteWalkthrough",
  ),
  ...ofBoth("team/applications", "promoters.promoterApplicationsWalkthrough"),
  ...ofBoth("team/commission/structures/:structure", "promoters.commissionStructureEditorWalkthrough"),
  ...ofBoth("webhooks", "brands.webhooksWalkthrough"),

  ofBrand("details", "brands.brandEditWalkthrough"),
  ofBrand("event-templates", "events.eventTemplatesWalkthrough"),
  ofBrand("quick-buy-links", "tickets.quickBuyLinksWalkthrough"),
  ofBrand("ticket-designs", "tickets.ticketDesignsWalkthrough"),
  ofBrand("ticket-designs/:design", "tickets.ticketDesignerWalkthrough"),
  ofBrand("travel-payouts", "travel.brandTravelPayoutsWalkthrough"),
  ofBrand("performance", "analytics.brandSalesWalkthrough"),
  ofBrand("geographics", "analytics.brandGeographicsWalkthrough"),
  ofBrand("promoters", "analytics.brandPromotersWalkthrough"),
  ofBrand("rewards", "marketing.brandRewardsWalkthrough"),
  ofBrand("winners", "marketing.brandWinnersWalkthrough"),
  ofBrand("ads/campaigns/new", "marketing.adsBuilderWalkthrough"),
  ofBrand("ads/campaigns", "marketing.adsCampaignsWalkthrough"),
  ofBrand("ads/accounts", "marketing.adsAccountsWalkthrough"),
  ofBrand("ads/:tab?", "marketing.adsOverviewWalkthrough"),
  ofBrand("marketing-platform", "marketing.marketingPlatformWalkthrough"),
  ofBrand("social/assistant", "marketing.socialAssistantWalkthrough"),
  ofBrand("support-inbox/*", "messaging.supportInboxWalkthrough"),
  ofBrand("event-operations/people", "venueOperations.brandPeopleWalkthrough"),
  ofBrand("event-operations/spend", "venueOperations.brandSpendWalkthrough"),
  ofBrand("event-operations/*", "venueOperations.eventOperationsWalkthrough"),
  ofBrand("team/commission", "promoters.brandTeamCommissionWalkthrough"),
  ofBrand("team/commission/payouts/bank-details", "promoters.commissionBankDetailsWalkthrough"),
  ofBrand("team/commission/payouts/statements/:statement", "promoters.commissionStatementWalkthrough"),
  ofBrand("team/commission/payouts/events/:event", "promoters.eventSignOffWalkthrough"),
  ofBrand("team/commission/payouts/events", "promoters.commissionSignOffsWalkthrough"),
  ofBrand("team/commission/payouts/*", "promoters.commissionPayoutsWalkthrough"),
  ofBrand("venues", "brands.venuePagesListWalkthrough"),
  ofBrand("venues/:venue", "brands.venuePageDetailWalkthrough"),
  ofBrand("websites/:site/*", "websites.websiteBuilderEditorWalkthrough"),
  ofBrand("intelligence/concierge/external-sources", "brands.conciergeExternalSourcesWalkthrough"),

  ofBrand("banking", "banking.vaultOverviewWalkthrough"),
  ofBrand("banking/overview", "banking.vaultOverviewWalkthrough"),
  ofBrand("banking/action-center", "banking.vaultActionCenterWalkthrough"),
  ofBrand("banking/activity", "banking.vaultActivityWalkthrough"),
  ofBrand("banking/events", "banking.vaultEventsWalkthrough"),
  ofBrand("banking/events/:event", "banking.vaultEventMoneyWalkthrough"),
  ofBrand("banking/payment-batches", "banking.vaultPaymentBatchesWalkthrough"),
  ofBrand("banking/payment-batches/new", "banking.vaultPaymentBatchBuilderWalkthrough"),
  ofBrand("banking/payment-batches/:batch", "banking.vaultPaymentBatchDetailWalkthrough"),
  ofBrand("banking/payment-links", "banking.vaultPaymentLinksWalkthrough"),
  ofBrand("banking/recurring-payments", "banking.vaultRecurringPaymentsWalkthrough"),
  ofBrand("banking/statements", "banking.vaultStatementsWalkthrough"),
  ofBrand("banking/transfers", "banking.vaultTransfersWalkthrough"),
  ofBrand("banking/beneficiaries", "banking.vaultRecipientsWalkthrough"),
  ofBrand("banking/transactions", "banking.vaultCardActivityWalkthrough"),
  ofBrand("banking/cards", "banking.vaultCardsWalkthrough"),
  ofBrand("banking/global-accounts", "banking.vaultAccountsWalkthrough"),
  ofBrand("banking/invoices", "banking.vaultInvoicesWalkthrough"),
  ofBrand("banking/cardholders", "banking.vaultCardholdersWalkthrough"),
];

/**
 * Fetches the module of the area and picks the tour from it. If the import fails, the promise
 * rejects and the error reaches the caller of getWalkthroughForLocation.
 */
async function load(name: WalkthroughName): Promise<WalkthroughConfig> {
  // "tickets.eventPassesWalkthrough" becomes "tickets" and "eventPassesWalkthrough". Neither half
  // can contain a dot, so there are always two parts. The cast is needed because split is typed as
  // returning plain strings.
  const [area, own] = name.split(".") as [keyof typeof definitions, string];
  // Modules are evaluated once, so asking again for a tour of an area already loaded returns the
  // same objects. The wide record type allows the lookup by a string.
  const found: Record<string, unknown> = await definitions[area]();
  // This cast relies on the ending alone: any export named like a tour must really be a
  // WalkthroughConfig, as the compiler does not check it here.
  return found[own] as WalkthroughConfig;
}

/**
 * Resolves to null when no rule has a tour for the location, so callers must handle that case as
 * well as a rejected import.
 */
export async function getWalkthroughForLocation(
  location: WalkthroughLocation,
): Promise<{ config: WalkthroughConfig; labelKey: string } | null> {
  // The order of the registry decides: /brand/7/passes/new fits both passes/new and passes/:pass,
  // and the form tour wins because it is listed first. Taking resolve out of its object is fine,
  // as it uses its closure and not this.
  for (const { resolve, labelKey } of walkthroughRegistry) {
    const name = resolve(location);
    // The first name ends the search, so at most one module is loaded for each call. The label key
    // comes from the same rule as the tour.
    if (name) return { config: await load(name), labelKey };
  }
  // Reached when every rule was tried, including those that matched the address but declined.
  return null;
}
