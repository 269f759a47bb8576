import { above, below, rightOf, textsIn, walkthrough } from "../walkthrough";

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

const myTaskTexts = (anchor: string) => textsIn(`mobile:pageHelp.steps.brand-my-tasks-v1.${anchor}`);

export const brandMyTasksWalkthrough = walkthrough("brand-my-tasks-v1", {
  header: below("brand-my-tasks-header", myTaskTexts("brand-my-tasks-header")),
  summary: below("brand-my-tasks-summary", myTaskTexts("brand-my-tasks-summary")),
  filters: below("brand-my-tasks-filters", myTaskTexts("brand-my-tasks-filters")),
  list: above("brand-my-tasks-list", myTaskTexts("brand-my-tasks-list")),
});

export const fieldConflictsWalkthrough = walkthrough("em-field-conflicts-v1", {
  list: above("em-field-conflicts-list", textsIn("eventManagement:fieldConflicts.walkthrough")),
});

const todayTexts = (anchor: string) => textsIn(`eventOps:walkthrough.${anchor}`);

export const startWalkthrough = walkthrough("em-start-v1", {
  start: below("em-start", todayTexts("em-start")),
  type: below("em-start-type", todayTexts("em-start-type")),
});

export const todayWalkthrough = walkthrough("em-today-v1", {
  sections: rightOf("em-sections", todayTexts("em-sections")),
  header: below("em-today-header", todayTexts("em-today-header")),
  queue: below("em-today-queue", todayTexts("em-today-queue")),
  tiles: above("em-today-tiles", todayTexts("em-today-tiles")),
  since: above("em-today-since", todayTexts("em-today-since")),
  activity: above("em-today-activity", todayTexts("em-today-activity")),
  current: rightOf("em-sections-current", todayTexts("em-sections-current")),
  more: rightOf("em-sections-more", todayTexts("em-sections-more")),
  setUp: rightOf("em-setup-menu", todayTexts("em-setup-menu")),
});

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
