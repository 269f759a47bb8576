/*
 * Collects the functions that add the assistant's routes into one list. Importing it registers
 * nothing: a route exists only once a caller runs its entry with an Api. The concierge's own list
 * is spread in ahead of the others.
 */
import type { AddRoutes } from "../api.ts";
import { addAdPreviewRoutes } from "./ad-previews.ts";
import { addAssistantRoutes } from "./assistant.ts";
import { addCapabilityRoutes } from "./capabilities.ts";
import { addClaimRoutes } from "./claims.ts";
import { addConversationRoutes } from "./conversations.ts";
import { addFeedbackRoutes } from "./feedback.ts";
import { addOnboardingRoutes } from "./onboarding.ts";
import { addVoiceService } from "./voice-service.ts";
import { conciergeRoutes } from "./concierge/routes.ts";

export const assistantRoutes: AddRoutes[] = [
  ...conciergeRoutes,
  addAssistantRoutes,
  addConversationRoutes,
  addCapabilityRoutes,
  addAdPreviewRoutes,
  addFeedbackRoutes,
  addVoiceService,
  addOnboardingRoutes,
  addClaimRoutes,
];
