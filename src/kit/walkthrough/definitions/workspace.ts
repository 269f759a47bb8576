/*
 * Builds the tours for tasks, task suggestions, autopilot, production, email look, field
 * conflicts, approvals, feedback and budget. Tours with several steps mostly have a small helper
 * that completes the catalogue key, while tours with one step name the whole key in place. The
 * registry finds the page tours by export name, so renaming one means changing its entry there.
 */
import { above, below, textsIn, walkthrough } from "../walkthrough";

/**
 * Shared by the tasks and the task suggestions tours, and keyed by the full anchor name.
 */
const taskTexts = (anchor: string) => textsIn(`eventManagement:tasks.walkthrough.${anchor}`);

// Above its button it leaves the filters free.
export const tasksWalkthrough = walkthrough("em-tasks-v1", {
  add: above("em-tasks-add", taskTexts("em-tasks-add")),
  views: above("em-tasks-views", taskTexts("em-tasks-views")),
  filters: below("em-tasks-filters", taskTexts("em-tasks-filters")),
});

export const taskSuggestionsWalkthrough = walkthrough("em-task-suggestions-v1", {
  list: above("em-task-suggestions-list", taskTexts("em-task-suggestions-list")),
  source: below("em-task-suggestions-source", taskTexts("em-task-suggestions-source")),
});

/**
 * With one step there is no step name in the key: title and body hang directly under
 * autopilot.walkthrough.
 */
export const operationsTasksWalkthrough = walkthrough("em-autopilot-v1", {
  list: above("em-autopilot-list", textsIn("eventManagement:autopilot.walkthrough")),
});

const productionTexts = (step: string) => textsIn(`eventManagement:production.walkthrough.${step}`);

export const productionWalkthrough = walkthrough("em-production-v1", {
  find: below("em-production-find", productionTexts("find")),
  vendors: below("em-production-vendors", productionTexts("vendors")),
});

export const emailLookWalkthrough = walkthrough("em-email-look-v1", {
  preview: above("em-email-look-preview", textsIn("eventEmailLook:walkthrough")),
});

/**
 * The path repeats the id of the tour below, but as a separate string. Changing the id alone
 * leaves the wording where it is; changing both needs the catalogue entry moved as well.
 */
const myTaskTexts = (anchor: string) => textsIn(`mobile:pageHelp.steps.brand-my-tasks-v1.${anchor}`);

/**
 * The only tour here that the registry ties to a brand address, intelligence/tasks/my.
 */
export const brandMyTasksWalkthrough = walkthrough("brand-my-tasks-v1", {
  header: below("brand-my-tasks-header", myTaskTexts("brand-my-tasks-header")),
  summary: below("brand-my-tasks-summary", myTaskTexts("brand-my-tasks-summary")),
  filters: below("brand-my-tasks-filters", myTaskTexts("brand-my-tasks-filters")),
  list: above("brand-my-tasks-list", myTaskTexts("brand-my-tasks-list")),
});

export const fieldConflictsWalkthrough = walkthrough("em-field-conflicts-v1", {
  list: above("em-field-conflicts-list", textsIn("eventManagement:fieldConflicts.walkthrough")),
});

/**
 * approvalTexts("rules") gives "eventApprovals:walkthrough.rules".
 */
const approvalTexts = (step: string) => textsIn(`eventApprovals:walkthrough.${step}`);

export const approvalsWalkthrough = walkthrough("em-approvals-v1", {
  header: below("em-approvals-header", approvalTexts("header")),
  views: below("em-approvals-views", approvalTexts("views")),
  rules: below("em-approvals-rules", approvalTexts("rules")),
});

const feedbackTexts = (step: string) => textsIn(`eventFeedback:walkthrough.${step}`);

export const feedbackWalkthrough = walkthrough("em-feedback-v1", {
  header: below("em-feedback-header", feedbackTexts("header")),
  start: above("em-feedback-start", feedbackTexts("start")),
  actions: below("em-feedback-actions", feedbackTexts("actions")),
  results: above("em-feedback-results", feedbackTexts("results")),
  themes: above("em-feedback-themes", feedbackTexts("themes")),
});

export const budgetWalkthrough = walkthrough("em-budget-v1", {
  totals: below("em-budget-totals", textsIn("eventBudget:walkthrough.totals")),
  views: above("em-budget-views", textsIn("eventBudget:walkthrough.views")),
});
