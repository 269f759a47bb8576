/*
 * Defines the tours of the pages with figures, for brands and for single events. They are plain
 * data: the overlay reads the steps in the order given here and looks for their anchors on the
 * page. Most take their texts from the default path, and one takes them from another namespace.
 */
import { above, below, leftOf, textsIn, walkthrough } from "../walkthrough";

/**
 * The example page uses this id too, so it shares these texts and the mark as seen, though it has
 * fewer steps and another order.
 */
export const brandSalesWalkthrough = walkthrough("brand-sales-v1", {
  filter: below("brand-sales-filter"),
  period: below("brand-sales-period"),
  tiles: below("brand-sales-tiles"),
  chart: above("brand-sales-chart"),
  events: above("brand-sales-events"),
  compare: leftOf("brand-sales-compare"),
  export: below("brand-sales-export"),
  loyalty: above("brand-sales-loyalty"),
});

export const brandGeographicsWalkthrough = walkthrough("brand-geographics-v1", {
  intro: below("brand-geographics-intro"),
  filter: below("brand-geographics-filter"),
  countries: below("brand-geographics-countries"),
  tables: above("brand-geographics-tables"),
});

export const brandPromotersWalkthrough = walkthrough("brand-promoters-v1", {
  tiles: below("brand-promoters-tiles"),
  filter: below("brand-promoters-filter"),
  period: below("brand-promoters-period"),
  currency: below("brand-promoters-currency"),
  insights: above("brand-promoters-insights"),
  members: above("brand-promoters-members"),
});

/**
 * With its only anchor missing, this tour shows its card in the middle of the window instead of
 * waiting and being cancelled. The override must follow the spread, or the spread value would win.
 */
export const eventInsightsWalkthrough = {
  ...walkthrough("event-insights-v1", { tabs: below("insights-tabs") }),
  skipMissingTargets: false,
};

export const eventComparisonWalkthrough = walkthrough("event-comparison-v1", {
  card: above("em-comparison-card", textsIn("eventComparison:walkthrough.card")),
  change: leftOf("em-comparison-change", textsIn("eventComparison:walkthrough.change")),
});

/**
 * Covers two tabs in one tour. If only the two tab anchors and the funnel's own are on the page,
 * steps 0, 5, 6 and 7 are left and the card counts four.
 */
export const eventTrafficCampaignsWalkthrough = walkthrough("event-traffic-campaigns-v1", {
  campaignsTab: below("event-traffic-campaigns-tab"),
  campaignsPeriod: below("event-traffic-campaigns-period"),
  campaignsGroupBy: below("event-traffic-campaigns-group-by"),
  campaignsTiles: below("event-traffic-campaigns-tiles"),
  campaignsTable: above("event-traffic-campaigns-table"),
  funnelTab: below("event-traffic-funnel-tab"),
  funnelPeriod: below("event-traffic-funnel-period"),
  funnelStages: above("event-traffic-funnel-stages"),
});

export const eventRecapWalkthrough = walkthrough("event-recap-v1", {
  totals: below("event-recap-totals"),
  places: above("event-recap-places"),
  sources: above("event-recap-sources"),
  share: above("event-recap-share"),
  create: leftOf("event-recap-create"),
});
