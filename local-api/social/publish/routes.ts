import type { AddRoutes } from "../../api.ts";
import { addContentJobs } from "./content-jobs.ts";

export const publishRoutes: AddRoutes[] = [addContentJobs];
