import type { AddRoutes } from "../api.ts";
import { addMessageRoutes } from "./messages.ts";

export const messagingRoutes: AddRoutes[] = [addMessageRoutes];
