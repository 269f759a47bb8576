import type { AddRoutes } from "../api.ts";
import { addLinksPage } from "./links-page.ts";

export const portalRoutes: AddRoutes[] = [addLinksPage];
