/*
 * Gathers the concierge's four route installers into one list, so that a caller can register them
 * together.
 */
import type { AddRoutes } from "../../api.ts";
import { addChatRoutes } from "./chat.ts";
import { addSourceRoutes } from "./sources.ts";
import { addVenueSite } from "./venue-site.ts";
import { addWidgetRoutes } from "./widgets.ts";

export const conciergeRoutes: AddRoutes[] = [addWidgetRoutes, addSourceRoutes, addChatRoutes, addVenueSite];
