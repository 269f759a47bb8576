import type { AddRoutes } from "../api.ts";
import { addAccommodationRoutes } from "./accommodations.ts";
import { addTravelReservationRoutes } from "./reservations.ts";
import "./rooming-list.ts";
import { addShareLinkRoutes } from "./share-links.ts";
import { addRoomingRoutes } from "./stays/rooming-routes.ts";

export const travelRoutes: AddRoutes[] = [
  addAccommodationRoutes,
  addTravelReservationRoutes,
  addShareLinkRoutes,
  addRoomingRoutes,
];
