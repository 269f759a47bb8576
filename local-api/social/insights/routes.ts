/*
 * Collects the functions that add the insights endpoints in one list, so that a caller can run
 * each with the same api.
 */
import type { AddRoutes } from "../../api.ts";
import { addEventReport } from "./event-report.ts";
import { addFigures } from "./figures.ts";
import { addOutsideLooks } from "./outside-looks.ts";
import { addPostInsights } from "./posts.ts";
import { addSentiment } from "./sentiment.ts";
import { addVoice } from "./voice.ts";

export const insightsRoutes: AddRoutes[] = [
  addFigures,
  addSentiment,
  addPostInsights,
  addOutsideLooks,
  addVoice,
  addEventReport,
];
