import type { AddRoutes } from "../api.ts";
import { addAccommodationRoutes } from "./accommodations.ts";
import { addTravelReservationRoutes } from "./reservations.ts";
import "./rooming-list.ts";
import { addShareLinkRoutes } from "./share-links.ts";

export const travelRoutes: AddRoutes[] = [addAccommodationRoutes, addTravelReservationRoutes, addShareLinkRoutes];
