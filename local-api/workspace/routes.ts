/*
 * Gathers the functions that add the workspace's routes into one array. Nothing is called here:
 * each function waits for an Api, on which it then registers its own paths. Importing the modules
 * has effects of its own, though. Loading the proposals, for example, registers what approving
 * "send_email" and "create_tasks" does.
 */
import type { AddRoutes } from "../api.ts";
import { addApprovalRuleRoutes } from "./approval-rules.ts";
import { addApprovalRoutes } from "./approvals.ts";
import { addApproverLinkRoutes } from "./approver-links.ts";
import { addAssignmentRoutes } from "./assignments.ts";
import { addBookingImportRoutes } from "./booking-imports.ts";
import { addBudgetRoutes } from "./budget.ts";
import { addBudgetSheetRoutes } from "./budget-sheet.ts";
import { addChangeRoutes } from "./changes.ts";
import { addEmailLookRoutes } from "./email-look.ts";
import { addExportRoutes } from "./exports.ts";
import { addSurveyPage } from "./feedback/page.ts";
import { addFeedbackRoutes } from "./feedback/routes.ts";
import { addFieldRoutes } from "./fields.ts";
import { addModuleItemRoutes } from "./module-items.ts";
import { addNoteRoutes } from "./notes.ts";
import { addOrinSettingsRoutes } from "./orin-settings.ts";
import { addOverviewRoutes } from "./overview.ts";
import { addPaperworkRoutes } from "./paperwork.ts";
import { addPipelineRoutes } from "./pipeline.ts";
import { addPresenceRoutes } from "./presence.ts";
import { addProposalRoutes } from "./proposals.ts";
import { addRegularListRoutes } from "./regular-lists.ts";
import { addResearchRoutes } from "./research.ts";
import { addSetupCopyRoutes } from "./setup-copy.ts";
import { addTaskDetailRoutes } from "./tasks/details.ts";
import { addMyTaskRoutes } from "./tasks/mine.ts";
import { addOperationsTaskRoutes } from "./tasks/operations.ts";
import { addTaskPeopleRoutes } from "./tasks/people.ts";
import { addTaskSuggestionRoutes } from "./tasks/suggestions.ts";
import { addTaskRoutes } from "./tasks.ts";
import { addTeammatePage } from "./teammate.ts";
import { addTodayRoutes } from "./today.ts";
import { addVendorThreadRoutes } from "./vendor-threads.ts";
import { addWeatherRoutes } from "./weather.ts";

/**
 * A module's routes need an entry here as well as the import above; the import alone adds no path.
 * Hono tries handlers in the order in which they were registered. If the array is run from start
 * to end, an entry's place therefore decides which handler comes first where two patterns fit the
 * same request, so look for overlapping paths before moving one.
 */
export const workspaceRoutes: AddRoutes[] = [
  addPipelineRoutes,
  addOverviewRoutes,
  addSetupCopyRoutes,
  addChangeRoutes,
  addPaperworkRoutes,
  addPresenceRoutes,
  addProposalRoutes,
  addAssignmentRoutes,
  addTaskRoutes,
  addTaskDetailRoutes,
  addTaskPeopleRoutes,
  addMyTaskRoutes,
  addOperationsTaskRoutes,
  addTaskSuggestionRoutes,
  addNoteRoutes,
  addFieldRoutes,
  addBookingImportRoutes,
  addModuleItemRoutes,
  addEmailLookRoutes,
  addExportRoutes,
  addOrinSettingsRoutes,
  addRegularListRoutes,
  addResearchRoutes,
  addTeammatePage,
  addTodayRoutes,
  addBudgetRoutes,
  addVendorThreadRoutes,
  addBudgetSheetRoutes,
  addWeatherRoutes,
  addApprovalRoutes,
  addApprovalRuleRoutes,
  addApproverLinkRoutes,
  addFeedbackRoutes,
  addSurveyPage,
];
