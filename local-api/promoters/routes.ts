/*
 * Gathers the functions that add the promoter routes into one flat list, for a caller to run
 * against the API. Importing it registers nothing by itself.
 */
import type { AddRoutes } from "../api.ts";
import { addApplyPage } from "./applications/apply-page.ts";
import { addApplicationReviewRoutes } from "./applications/review.ts";
import { addApplicationSettingsRoutes } from "./applications/settings.ts";
import { addCommissionAssignmentRoutes } from "./commission/assignments.ts";
import { addCommissionStructureRoutes } from "./commission/structures.ts";
import { addEventPromoterRoutes } from "./event-promoters.ts";
import { addPromoterReportRoutes } from "./insights/report.ts";
import { payeeRoutes } from "./payee/routes.ts";
import { payoutRoutes } from "./payouts/routes.ts";

/**
 * Payees and payouts each bring a list of their own, which is spread so that each element is a
 * single function to call.
 */
export const promoterRoutes: AddRoutes[] = [
  addApplicationReviewRoutes,
  addApplicationSettingsRoutes,
  addApplyPage,
  addPromoterReportRoutes,
  addCommissionStructureRoutes,
  addCommissionAssignmentRoutes,
  addEventPromoterRoutes,
  ...payeeRoutes,
  ...payoutRoutes,
];
