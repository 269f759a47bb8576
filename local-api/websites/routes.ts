import type { AddRoutes } from "../api.ts";
import { addListingRequestRoutes } from "./listing-requests.ts";

export const websiteRoutes: AddRoutes[] = [addListingRequestRoutes];
