import type { AddRoutes } from "../../api.ts";
import { addBrandVoice } from "./brand-voice.ts";
import { addPublishingCalendar } from "./calendar.ts";
import { addContentJobs } from "./content-jobs.ts";
import { addPostingTimes } from "./posting-times.ts";
import { addPosts } from "./posts.ts";

export const publishRoutes: AddRoutes[] = [
  addBrandVoice,
  addContentJobs,
  addPosts,
  addPublishingCalendar,
  addPostingTimes,
];
