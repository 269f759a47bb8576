import type { AddRoutes } from "../api.ts";
import { addSpaceRoutes } from "./spaces.ts";

export const venueOperationsRoutes: AddRoutes[] = [addSpaceRoutes];
