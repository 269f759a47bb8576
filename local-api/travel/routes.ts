/*
 * Gathers what adds the travel routes into one list. The rooming list is imported for its effect
 * alone: loading it registers the list with the regular ones, so without that line it would no
 * longer be offered.
 */
import type { AddRoutes } from "../api.ts";
import { addAccommodationRoutes } from "./accommodations.ts";
import { addTravelBookings } from "./booking/routes.ts";
import { addPayoutRoutes } from "./money/payouts.ts";
import { addReportRoutes } from "./money/reports.ts";
import { addStatementRoutes } from "./money/statements.ts";
import { addTravelReservationRoutes } from "./reservations.ts";
import "./rooming-list.ts";
import { addShareLinkRoutes } from "./share-links.ts";
import { addHotelBlockRoutes } from "./stays/blocks.ts";
import { addInventoryRoutes } from "./stays/inventory-routes.ts";
import { addRoomingRoutes } from "./stays/rooming-routes.ts";
import { transportRoutes } from "./transport/routes.ts";
import { sellStays } from "./stays/shop.ts";

/**
 * The transport routes are a list themselves and are spread, which keeps this one flat.
 */
export const travelRoutes: AddRoutes[] = [
  addAccommodationRoutes,
  addTravelReservationRoutes,
  addShareLinkRoutes,
  addRoomingRoutes,
  ...transportRoutes,
  addReportRoutes,
  addPayoutRoutes,
  addStatementRoutes,
  addTravelBookings,
  addHotelBlockRoutes,
  addInventoryRoutes,
  sellStays,
];
