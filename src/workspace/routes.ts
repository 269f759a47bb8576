/*
 * Lists the routes of the event workspace, together with an event's budget sheet and two pages of
 * a brand. The general workspace routes and the sections from `workspaceSection` stand beside
 * routes written out in full. Pages are given as functions that import their module when called,
 * so listing a route here doesn't load its screen. Each route written out in full names its own
 * right; some sections pass one in their options.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { TAB_SLUGS } from "./sections";
import { workspaceFrame, workspaceSection } from "./workspace-section";

/**
 * A section is named by its key, such as "nda_signatures", while addresses use the slugs in
 * `TAB_SLUGS`. The two needn't be spelt alike.
 */
export const workspaceRoutes: AppRoute[] = [
  {
    path: "/event/:id/management/:slug?",
    right: "event.callCues",
    frame: workspaceFrame,
    catalogues: ["eventOps", "eventManagement"],
    // The module is awaited and one named export taken from it. Renaming the component there means
    // changing it here as well.
    page: async () => (await import("./frame/SectionStart")).SectionStart,
    // Leads on to the dashboard by adding its slug to the path, so an address that ends in
    // "/management" gets one more segment. A path that already has a slug would get a second.
    leadsTo: (path) => `${path}/${TAB_SLUGS.dashboard}`,
    sample: { views: [{ params: { id: "105" } }] },
  },
  {
    path: "/event/:id/management/:slug/:record",
    right: "event.callCues",
    frame: workspaceFrame,
    // One page serves the records of all sections: the slug in the address says which section, and
    // the last segment which record.
    page: async () => (await import("./frame/SectionOfRecord")).SectionOfRecord,
    sample: { params: { slug: "crew", record: "1" }, unlinked: true },
  },
  workspaceSection("dashboard", async () => (await import("./today/TodaySection")).TodaySection, {
    catalogues: ["events", "eventApprovals"],
    // Imports a module of its own, apart from the section's component, so the data can be asked
    // for without waiting for the screen's code.
    prefetch: async (id) => (await import("./today/today")).prefetchToday(id),
  }),
  workspaceSection("crew", async () => (await import("./records/CrewSection")).CrewSection),
  workspaceSection("nda_signatures", async () => (await import("./records/NdaSection")).NdaSection),
  workspaceSection("tasks", async () => (await import("./tasks/TasksSection")).TasksSection, {
    sample: { views: [{ suffix: "?view=board" }, { suffix: "?task=11" }] },
  }),
  workspaceSection("budget", async () => (await import("./budget/BudgetPanel")).BudgetPanel, {
    right: "event.finances",
    catalogues: ["eventBudget", "eventContracts"],
    sample: { views: [{ suffix: "?view=lines" }, { suffix: "?view=lines&lines=byStage" }] },
  }),
  workspaceSection("production", async () => (await import("./production/ProductionPanel")).ProductionPanel),
  workspaceSection("timeline", async () => (await import("./tasks/TimelineSection")).TimelineSection),
  workspaceSection("autopilot", async () => (await import("./tasks/AutopilotSection")).AutopilotSection, {
    right: "event.autopilot",
  }),
  workspaceSection("approvals", async () => (await import("./approvals/ApprovalsSection")).ApprovalsSection, {
    catalogues: ["eventApprovals", "eventEmailLook", "eventOrganisations"],
    sample: { views: [{ suffix: "?view=all" }, { suffix: "?view=rules" }, { suffix: "?request=5" }] },
  }),
  workspaceSection("feedback", async () => (await import("./feedback/FeedbackSection")).FeedbackSection, {
    catalogues: ["eventFeedback"],
    sample: { views: [{ params: { id: "108" } }] },
  }),
  {
    path: "/event/:id/budget",
    right: "event.manage",
    catalogues: ["events", "eventManagement"],
    // Stands outside the workspace's frame and asks for "event.manage", unlike the budget section
    // above, which asks for "event.finances".
    page: async () => (await import("./budget-sheet/EventBudgetManagement")).EventBudgetManagement,
  },
  {
    path: "/brand/:id/intelligence/tasks/my",
    right: "brand.intelligence",
    catalogues: ["mobile", "eventManagement"],
    // Belongs to a brand and not to one event, so `:id` here is a brand's id, though the page sits
    // among the workspace's task screens.
    page: async () => (await import("./tasks/MyTasksPage")).MyTasksPage,
  },
  {
    path: "/brand/:id/intelligence/pipeline",
    right: "brand.intelligence",
    catalogues: ["pipeline"],
    // Shares the right of the task page above but needs just its own catalogue.
    page: async () => (await import("./pipeline/PipelinePage")).PipelinePage,
  },
];
