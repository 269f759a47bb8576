import type { AddRoutes } from "../api.ts";
import { addAccommodationRoutes } from "./accommodations.ts";

export const travelRoutes: AddRoutes[] = [addAccommodationRoutes];
