/*
 * Builds the tours for pages such as traders, site map, desks, meals, kit, leads and sessions.
 * Each tour is an id plus a record of steps, and each step ties an anchor name, through a
 * placement helper, to the catalogue key of its wording. The small text helpers only complete such
 * a key. All of it is built once, when the module loads, and the registry finds most of the
 * exports by their exact name.
 */
import { above, below, rightOf, textsIn, walkthrough } from "../walkthrough";

/**
 * vendorTexts("header") asks for "eventVendors:walkthrough.header", so a new step needs an entry
 * of the same name under that path.
 */
const vendorTexts = (step: string) => textsIn(`eventVendors:walkthrough.${step}`);

/**
 * The views step takes its wording from eventTraders while the others use eventVendors, so
 * changing the path in vendorTexts leaves that step as it is.
 */
export const tradersWalkthrough = walkthrough("em-traders-v1", {
  header: below("em-traders-header", vendorTexts("header")),
  views: below("em-traders-views", textsIn("eventTraders:walkthrough.views")),
  setup: below("em-traders-setup", vendorTexts("setup")),
  filters: below("em-traders-filters", vendorTexts("filters")),
  list: above("em-traders-list", vendorTexts("list")),
  portal: rightOf("em-traders-portal", vendorTexts("portal")),
});

/**
 * Takes the full anchor name where sitePlanTexts takes a short step name, so the anchor is also
 * part of the catalogue path.
 */
const siteMapTexts = (anchor: string) => textsIn(`eventSiteMap:walkthrough.${anchor}`);
const sitePlanTexts = (step: string) => textsIn(`eventSitePlan:walkthrough.${step}`);

/**
 * The views step uses an anchor and wording of the site plan. The registry picks this tour while
 * the address has no view parameter.
 */
export const siteMapWalkthrough = walkthrough("em-site-map-v1", {
  upload: below("em-site-map-upload", siteMapTexts("em-site-map-upload")),
  canvas: above("em-site-map-canvas", siteMapTexts("em-site-map-canvas")),
  views: below("em-site-plan-views", sitePlanTexts("views")),
});

/**
 * The registry picks this one as soon as a view parameter is present, whatever its value. Even an
 * empty "?view=" counts, because the test is has and not get.
 */
export const sitePlanWalkthrough = walkthrough("em-site-plan-v1", {
  rules: above("em-site-plan-rules", sitePlanTexts("rules")),
  check: above("em-site-plan-check", sitePlanTexts("check")),
  plan: above("em-site-plan-plan", sitePlanTexts("plan")),
  links: above("em-site-plan-links", sitePlanTexts("links")),
  moves: above("em-site-plan-moves", sitePlanTexts("moves")),
});

const desksTexts = (step: string) => textsIn(`eventDesks:walkthrough.${step}`);

/**
 * Step names, anchors and text keys are separate strings that need not agree: the desks step
 * points at em-desks-list.
 */
export const desksWalkthrough = walkthrough("em-desks-v1", {
  header: below("em-desks-header", desksTexts("header")),
  views: below("em-desks-views", desksTexts("views")),
  desks: above("em-desks-list", desksTexts("desks")),
  newLink: below("em-desks-new-link", desksTexts("newLink")),
});

const registrationTexts = (step: string) => textsIn(`eventRegistration:walkthrough.${step}`);

export const registrationWalkthrough = walkthrough("em-registration-v1", {
  setup: below("em-registration-setup", registrationTexts("setup")),
  kiosk: below("em-registration-kiosk", registrationTexts("kiosk")),
  print: below("em-registration-print", registrationTexts("print")),
  walkUps: below("em-registration-walk-ups", registrationTexts("walkUps")),
});

const mealsTexts = (step: string) => textsIn(`eventCrewMeals:walkthrough.${step}`);

export const mealsWalkthrough = walkthrough("em-meals-v1", {
  header: below("em-meals-header", mealsTexts("header")),
  suggest: below("em-meals-suggest", mealsTexts("suggest")),
  days: above("em-meals-days", mealsTexts("days")),
  kitchenLink: below("em-meals-kitchen-link", mealsTexts("kitchenLink")),
});

/**
 * Serves two tours, so callers pass the branch as well: kitTexts("kit.scan") gives
 * "eventKit:walkthrough.kit.scan", and lost property uses the lostProperty branch.
 */
const kitTexts = (step: string) => textsIn(`eventKit:walkthrough.${step}`);

export const kitWalkthrough = walkthrough("em-kit-v1", {
  header: below("em-kit-header", kitTexts("kit.header")),
  scan: below("em-kit-scan", kitTexts("kit.scan")),
  views: below("em-kit-views", kitTexts("kit.views")),
});

export const lostPropertyWalkthrough = walkthrough("em-lost-property-v1", {
  header: below("em-lost-property-header", kitTexts("lostProperty.header")),
  log: below("em-lost-property-log", kitTexts("lostProperty.log")),
  views: below("em-lost-property-views", kitTexts("lostProperty.views")),
});

const equipmentTexts = (step: string) => textsIn(`eventEquipment:walkthrough.${step}`);

/**
 * Shares the address management/kit with kitWalkthrough. The registry chooses this one for
 * view=orders and the other for any different or absent view.
 */
export const equipmentOrdersWalkthrough = walkthrough("em-equipment-orders-v1", {
  orders: above("em-equipment-orders", equipmentTexts("orders")),
  priceList: below("em-equipment-price-list", equipmentTexts("priceList")),
  newOrder: below("em-equipment-new-order", equipmentTexts("newOrder")),
  pickList: below("em-equipment-pick-list", equipmentTexts("pickList")),
});

const leadsTexts = (step: string) => textsIn(`eventLeads:walkthrough.${step}`);

/**
 * Chosen at management/exhibitors when view is exactly "leads"; otherwise that page gets
 * exhibitorsWalkthrough.
 */
export const leadsWalkthrough = walkthrough("em-leads-v1", {
  views: below("em-leads-views", leadsTexts("views")),
  results: below("em-leads-results", leadsTexts("results")),
  list: above("em-leads-list", leadsTexts("list")),
  staff: above("em-leads-staff", leadsTexts("staff")),
  ratings: above("em-leads-ratings", leadsTexts("ratings")),
});

const applicationsTexts = (step: string) => textsIn(`eventApplications:walkthrough.${step}`);

/**
 * A view that begins with films, submissions or jury sends the same address to filmsWalkthrough
 * instead.
 */
export const applicationsWalkthrough = walkthrough("em-applications-v1", {
  header: below("em-applications-header", applicationsTexts("header")),
  views: below("em-applications-views", applicationsTexts("views")),
  list: above("em-applications-list", applicationsTexts("list")),
  setup: below("em-applications-setup", applicationsTexts("setup")),
});

const networkingTexts = (step: string) => textsIn(`eventNetworking:walkthrough.${step}`);

export const networkingWalkthrough = walkthrough("em-networking-v1", {
  views: below("em-networking-views", networkingTexts("views")),
  switches: below("em-networking-switches", networkingTexts("switches")),
  places: above("em-networking-places", networkingTexts("places")),
  times: above("em-networking-times", networkingTexts("times")),
  qa: above("em-networking-qa", networkingTexts("qa")),
});

const sessionsTexts = (step: string) => textsIn(`eventSessions:walkthrough.${step}`);

/**
 * Covers management/schedule for any non-empty view that the registry does not give to guest
 * sessions or tastings.
 */
export const sessionsWalkthrough = walkthrough("em-sessions-v1", {
  views: below("em-sessions-views", sessionsTexts("views")),
  agenda: below("em-sessions-agenda", sessionsTexts("agenda")),
  add: below("em-sessions-add", sessionsTexts("add")),
  list: above("em-sessions-list", sessionsTexts("list")),
  panes: above("em-sessions-panes", sessionsTexts("panes")),
});

/** What all lists share is said in the same words. */
const listWalkthrough = (name: string, texts: string) =>
  walkthrough(`em-${name}-v1`, {
    header: below(`em-${name}-header`, textsIn(`eventManagement:lists.tour.${texts}`)),
    add: below(`em-${name}-add`, textsIn("eventManagement:lists.tour.add")),
    list: above(`em-${name}-list`, textsIn("eventManagement:lists.tour.list")),
  });

/**
 * The first argument shapes the id and the three anchors, here em-exhibitors-v1 and
 * em-exhibitors-header, -add and -list. The second selects only the header's wording, as add and
 * list read the same for all these tours.
 */
export const exhibitorsWalkthrough = listWalkthrough("exhibitors", "exhibitors");
export const pressWalkthrough = listWalkthrough("press", "press");
export const accessibilityWalkthrough = listWalkthrough("accessibility", "accessibility");
export const sponsorsWalkthrough = listWalkthrough("sponsors", "sponsors");
export const filmsWalkthrough = listWalkthrough("films", "films");
/**
 * Here the two arguments differ: anchors are written with hyphens (em-guest-sessions-header),
 * while the catalogue key is lists.tour.guestSessions. Swapping them would miss both.
 */
export const guestSessionsWalkthrough = listWalkthrough("guest-sessions", "guestSessions");
export const tastingsWalkthrough = listWalkthrough("tastings", "tastings");

/**
 * Its wording lies beside that of the shared lists, but it has a single step and does not go
 * through listWalkthrough.
 */
export const vendorAllocationWalkthrough = walkthrough("em-vendor-allocation-v1", {
  form: rightOf("em-vendor-allocation-form", textsIn("eventManagement:lists.tour.allocationForm")),
});
