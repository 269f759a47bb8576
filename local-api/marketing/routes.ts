import type { AddRoutes } from "../api.ts";
import { addAdVideoImportRoutes } from "./ad-video-imports.ts";
import { addPixelRoutes } from "./pixels.ts";

export const marketingRoutes: AddRoutes[] = [addAdVideoImportRoutes, addPixelRoutes];
