import type { AddRoutes } from "../api.ts";
import { addDesignRoutes } from "./designs/routes.ts";
import { addUnsubscribePage } from "./unsubscribe.ts";
import { addMessageRoutes } from "./messages.ts";
import { addEmailTemplateRoutes } from "./email-templates.ts";
import { addSupportRoutes } from "./support/routes.ts";

export const messagingRoutes: AddRoutes[] = [
  addDesignRoutes,
  addUnsubscribePage,
  addEmailTemplateRoutes,
  addMessageRoutes,
  addSupportRoutes,
];
