/*
 * Gathers the functions that add the event routes into one list for a caller to run.
 * settingsRoutes is a list itself and is spread into this one.
 */
import type { AddRoutes } from "../api.ts";
import { addAlternativeViewRoutes } from "./alternative-views.ts";
import { addCardStatsRoutes } from "./card-stats.ts";
import { addDuplicateRoutes } from "./duplicate.ts";
import { addEventStatusRoutes } from "./event-status.ts";
import { addEventTemplateRoutes } from "./event-templates.ts";
import { addEventRoutes } from "./events.ts";
import { addFaqRoutes } from "./faqs.ts";
import { addFormRoutes } from "./forms/forms.ts";
import { addEventNoteRoutes } from "./notes.ts";
import { settingsRoutes } from "./settings/routes.ts";
import { addPlxImportRoutes } from "./plx-import.ts";
import { addPosterRoutes } from "./posters.ts";
import { addRecentEventRoutes } from "./recent-events.ts";
import { addSeriesRoutes } from "./series.ts";
import { addSponsorRoutes } from "./sponsors.ts";

/**
 * Hono tries handlers in the order of their registration, so if this list is run from the top, an
 * earlier entry wins wherever two paths match the same request.
 */
export const eventRoutes: AddRoutes[] = [
  addAlternativeViewRoutes,
  addCardStatsRoutes,
  addDuplicateRoutes,
  addEventStatusRoutes,
  addEventTemplateRoutes,
  addEventRoutes,
  addEventNoteRoutes,
  addFaqRoutes,
  addFormRoutes,
  ...settingsRoutes,
  addPlxImportRoutes,
  addPosterRoutes,
  addRecentEventRoutes,
  addSeriesRoutes,
  addSponsorRoutes,
];
