import type { AddRoutes } from "../api.ts";
import { addAccessibilityRoutes } from "./accessibility.ts";
import { addBookableSessionRoutes } from "./bookable-sessions.ts";
import { addExhibitorRoutes } from "./exhibitors.ts";
import { addFilmRoutes } from "./films.ts";
import { addPressRoutes } from "./press.ts";
import { addSalesVendorRoutes } from "./sales-vendors.ts";
import { addSponsorRoutes } from "./sponsors.ts";
import { addTraderDirectoryRoutes } from "./trader-directory.ts";

export const siteRoutes: AddRoutes[] = [
  addSponsorRoutes,
  addSalesVendorRoutes,
  addExhibitorRoutes,
  addPressRoutes,
  addAccessibilityRoutes,
  addFilmRoutes,
  addBookableSessionRoutes,
  addTraderDirectoryRoutes,
];
