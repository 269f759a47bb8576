import type { AddRoutes } from "../api.ts";
import { addAccommodationRoutes } from "./accommodations.ts";
import { addTravelReservationRoutes } from "./reservations.ts";

export const travelRoutes: AddRoutes[] = [addAccommodationRoutes, addTravelReservationRoutes];
