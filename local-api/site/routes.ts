/*
 * Gathers the functions that add routes for the site features into one ordered list. The functions
 * are imported from modules spread over the site folders and placed in the list uncalled, so
 * nothing here adds a route by itself. Whoever reads the list has to call each entry with what an
 * AddRoutes function expects. A new feature therefore needs two edits, its import and its entry
 * below.
 */
import type { AddRoutes } from "../api.ts";
import { addAccessibilityRoutes } from "./accessibility.ts";
import { addDeliveryRoutes } from "./arrivals/deliveries.ts";
import { addBookableSessionRoutes } from "./bookable-sessions.ts";
import { addOnSiteRoutes } from "./desks/on-site.ts";
import { addExhibitorRoutes } from "./exhibitors.ts";
import { addLeadRoutes } from "./exhibitors/lead-routes.ts";
import { addFilmRoutes } from "./films.ts";
import { addEssentialsRoutes } from "./map/essentials.ts";
import { addMapLinkRoutes } from "./map/map-links.ts";
import { addMoveRoutes } from "./map/moves.ts";
import { addPitchPlanRoutes } from "./map/pitch-plan.ts";
import { addRuleRoutes } from "./map/rules.ts";
import { addKitRoutes } from "./kit/kit-routes.ts";
import { addEquipmentOrderRoutes } from "./kit/order-routes.ts";
import { addRadioPlanRoutes } from "./kit/radio-plan.ts";
import { addLostPropertyRoutes } from "./lost-property/lost-property-routes.ts";
import { addMealChargeRoutes } from "./meals/meal-charges.ts";
import { addMealSummaryRoutes } from "./meals/meal-summary.ts";
import { addMealTimeRoutes } from "./meals/meal-times.ts";
import { addPressRoutes } from "./press.ts";
import { addApplicationRoutes } from "./programme/application-routes.ts";
import { addHolderPages } from "./programme/holder-pages.ts";
import { addNetworkingRoutes } from "./programme/networking-routes.ts";
import { addQaRoutes } from "./programme/qa-routes.ts";
import { addSiteMapRoutes } from "./site-map.ts";
import { addSponsorRoutes } from "./sponsors.ts";
import { addTradeSetupRoutes } from "./trade-setup.ts";
import { addTraderDirectoryRoutes } from "./trader-directory.ts";
import { addTraderRoutes } from "./traders.ts";
import { addTraderInvoiceRoutes } from "./traders/invoices.ts";
import { addVendorAllocationRoutes } from "./vendor-allocations.ts";
import { addPowerSheetRoutes } from "./traders/power-sheets.ts";
import { addTakingsRoutes } from "./traders/takings.ts";

/**
 * An import without an entry here adds no routes through this list, and nothing in the code points
 * out the gap. The type makes the compiler compare each entry's signature with AddRoutes, so a
 * function of another shape fails at type checking. The array keeps its written order: a reader
 * that walks it meets sponsors first and meal charges last.
 */
export const siteRoutes: AddRoutes[] = [
  addSponsorRoutes,
  addTraderRoutes,
  addTraderInvoiceRoutes,
  addTakingsRoutes,
  addPowerSheetRoutes,
  addTradeSetupRoutes,
  addSiteMapRoutes,
  addEssentialsRoutes,
  addRuleRoutes,
  addPitchPlanRoutes,
  addMapLinkRoutes,
  addMoveRoutes,
  addKitRoutes,
  addEquipmentOrderRoutes,
  addRadioPlanRoutes,
  addLostPropertyRoutes,
  addExhibitorRoutes,
  addLeadRoutes,
  addPressRoutes,
  addAccessibilityRoutes,
  addFilmRoutes,
  addApplicationRoutes,
  addNetworkingRoutes,
  addQaRoutes,
  addHolderPages,
  addBookableSessionRoutes,
  addVendorAllocationRoutes,
  addTraderDirectoryRoutes,
  addDeliveryRoutes,
  addOnSiteRoutes,
  addMealTimeRoutes,
  addMealSummaryRoutes,
  addMealChargeRoutes,
];
