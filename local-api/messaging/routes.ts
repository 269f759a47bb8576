import type { AddRoutes } from "../api.ts";
import { addMessageRoutes } from "./messages.ts";
import { addEmailTemplateRoutes } from "./email-templates.ts";

export const messagingRoutes: AddRoutes[] = [addEmailTemplateRoutes, addMessageRoutes];
