import type { AddRoutes } from "../api.ts";
import { addAssistantRoutes } from "./assistant.ts";
import { addFeedbackRoutes } from "./feedback.ts";

export const assistantRoutes: AddRoutes[] = [addAssistantRoutes, addFeedbackRoutes];
