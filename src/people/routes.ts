/*
 * Gathers the routes about an event's people and its show day into one list for the app. Each
 * section gives a name, a function that loads its component, and the text catalogues it needs.
 * Components are imported inside those functions, so a section's code is fetched when its function
 * is called and not together with this list.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";
import { peopleTokenRoutes } from "./token-routes";

/**
 * Token routes come first, then the workspace sections. Each loader takes a named export out of
 * the imported module, so renaming a section component means changing it here as well. Catalogues
 * must cover the hooks that a section uses: the rota lists eventStaffing because its labels are
 * read from there. Only show_day names a right. Sample views give route params, a query suffix or
 * both, and the queries are ones the section itself reads, as "?shift=4" matches the rota's shift
 * filter; a changed filter name needs its sample changed too.
 */
export const peopleRoutes: AppRoute[] = [
  ...peopleTokenRoutes,
  workspaceSection("run_of_show", async () => (await import("./show-day/plan/RunOfShowSection")).RunOfShowSection, {
    catalogues: ["eventShowDay", "eventRunningOrder", "eventTraders", "eventVendors", "eventLineup"],
    sample: { views: [{ params: { id: "108" } }, { params: { id: "105" } }] },
  }),
  workspaceSection("day_sheets", async () => (await import("./show-day/sheets/DaySheetsSection")).DaySheetsSection, {
    catalogues: ["eventShowDay", "eventRunningOrder", "eventSmallItems"],
    sample: { views: [{ suffix: "?kind=performer" }, { suffix: "?kind=stage" }] },
  }),
  workspaceSection("show_day", async () => (await import("./show-day/live/NowNextSection")).NowNextSection, {
    right: "event.callCues",
    catalogues: [
      "eventShowDay",
      "eventRunningOrder",
      "eventSmallItems",
      "eventStaffing",
      "eventMessaging",
      "eventDesks",
      "eventLineup",
    ],
    sample: { views: [{ params: { id: "108" } }, { params: { id: "105" } }] },
  }),
  workspaceSection("volunteers", async () => (await import("./volunteers/VolunteersSection")).VolunteersSection, {
    catalogues: ["eventVolunteering", "eventShowDay"],
    sample: {
      views: [
        { suffix: "?volunteer=1" },
        { suffix: "?view=volunteers" },
        { params: { id: "108" }, suffix: "?view=hours" },
        { params: { id: "105" } },
      ],
    },
  }),
  workspaceSection("rota", async () => (await import("./rota/RotaSection")).RotaSection, {
    catalogues: [
      "eventStaffing",
      "eventPeople",
      "eventSmallItems",
      "eventStaffDocuments",
      "eventHours",
      "eventShowDay",
      "eventVolunteering",
    ],
    sample: {
      views: [
        { suffix: "?view=offers" },
        { suffix: "?shift=4" },
        { params: { id: "108" } },
        { params: { id: "108" }, suffix: "?view=hours" },
        { params: { id: "108" }, suffix: "?view=hours&by=teams" },
      ],
    },
  }),
  workspaceSection("incidents", async () => (await import("./incidents/IncidentsSection")).IncidentsSection, {
    catalogues: ["eventStaffing", "eventKit"],
  }),
  workspaceSection("risks", async () => (await import("./risks/RisksSection")).RisksSection, {
    catalogues: ["eventStaffing"],
  }),
  workspaceSection("passes", async () => (await import("./passes/AccreditationSection")).AccreditationSection, {
    catalogues: ["eventAccreditation", "eventDesk", "eventCrewMeals", "events"],
    sample: {
      views: [
        { suffix: "?view=groups" },
        { suffix: "?view=setup" },
        { suffix: "?desk=hand-out" },
        { params: { id: "107" }, suffix: "?view=allocations" },
      ],
    },
  }),
  workspaceSection(
    "organisations",
    async () => (await import("./organisations/OrganisationsSection")).OrganisationsSection,
    { catalogues: ["eventOrganisations", "eventAccreditation", "eventVendors"] },
  ),
  workspaceSection("messages", async () => (await import("./messages/MessagesSection")).MessagesSection, {
    catalogues: ["eventMessaging", "eventShowDay"],
  }),
];
