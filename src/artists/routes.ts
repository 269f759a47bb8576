/*
 * Lists the workspace's pages for artists, their papers and the programme, each as a
 * `workspaceSection`. Every component is imported inside a function, so its code is fetched when
 * the page is wanted and not along with this list. A section's name can come up more than once:
 * the plain entry is the section itself, and those with `below` are pages further down its
 * address. The catalogues name the texts that a page needs, and the samples give example
 * parameters and address endings for it.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";

/**
 * Shared by the three hub pages, for a performer, a stage and a day. The performer's hub adds
 * three more of its own, so a text that all of them use belongs here.
 */
const HUB_TEXTS = ["eventHubs", "eventAdvancing", "eventAdvancePlan", "eventHireLists", "eventShowDay"];

/**
 * An address ending in "1/hub" fits both `:artist/:tab?` and `:artist/hub`, so "hub" can't be used
 * as the name of a tab on the artist's page.
 */
export const artistRoutes: AppRoute[] = [
  workspaceSection("inbox", async () => (await import("./mail/InboxSection")).InboxSection, { right: "event.inbox" }),
  workspaceSection("meetings", async () => (await import("./mail/MeetingsSection")).MeetingsSection, {
    right: "event.meetings",
  }),
  workspaceSection("artists", async () => (await import("./acts/ArtistsSection")).ArtistsSection, {
    catalogues: ["events", "eventLineup"],
  }),
  workspaceSection("artists", async () => (await import("./acts/ArtistPage")).ArtistPage, {
    below: ":artist/:tab?",
    catalogues: ["events", "eventAdvancing", "eventAdvancePlan"],
    sample: { params: { artist: "1" } },
  }),
  workspaceSection("documents", async () => (await import("./documents/DocumentsSection")).DocumentsSection, {
    catalogues: ["mobile", "eventDocumentPacks"],
    sample: { views: [{ suffix: "?document=13" }, { suffix: "?artist=5" }, { suffix: "?view=packs" }] },
  }),
  workspaceSection("artists", async () => (await import("./hubs/PerformerHubPage")).PerformerHubPage, {
    below: ":artist/hub",
    catalogues: [...HUB_TEXTS, "eventContracts", "eventCosts", "agent"],
    sample: { params: { artist: "1" } },
  }),
  workspaceSection("compliance", async () => (await import("./requests/FileRequestsSection")).FileRequestsSection, {
    catalogues: ["eventFileRequests", "eventStaffDocuments", "eventShowDay"],
    sample: {
      views: [
        { suffix: "?view=outside-teams" },
        { suffix: "?view=people" },
        { suffix: "?view=people&pane=requirements" },
        { suffix: "?view=people&pane=induction" },
      ],
    },
  }),
  workspaceSection("stages", async () => (await import("./schedule/StagesSection")).StagesSection, {
    catalogues: ["eventRunningOrder", "eventLineup"],
  }),
  workspaceSection("stages", async () => (await import("./hubs/StageHubPage")).StageHubPage, {
    below: ":stage",
    catalogues: HUB_TEXTS,
    sample: { params: { stage: "1" } },
  }),
  workspaceSection("schedule", async () => (await import("./schedule/ScheduleSection")).ScheduleSection, {
    // Takes the event's id and starts on the schedule's data without waiting for the section to
    // render. The loader is imported on demand too; a plain import at the top would pull the
    // schedule's code into this list.
    prefetch: async (id) => (await import("./schedule/useSchedule")).prefetchSchedule(id),
    catalogues: ["eventSessions", "eventDesks", "eventLineup"],
    sample: {
      views: [
        { suffix: "?mode=table" },
        { suffix: "?performance=10110" },
        { suffix: "?view=sessions" },
        { suffix: "?view=sessions&pane=holders" },
        { params: { id: "107" }, suffix: "?view=tasting-flights" },
      ],
    },
  }),
  workspaceSection("schedule", async () => (await import("./hubs/DayHubPage")).DayHubPage, {
    below: ":date",
    catalogues: HUB_TEXTS,
    sample: { params: { date: "2027-06-12" } },
  }),
  workspaceSection("lineup", async () => (await import("./lineup/LineupSection")).LineupSection, {
    catalogues: ["eventLineup"],
    // Works as the schedule's does: the module with the loader is fetched first, then the
    // line-up's data for that event.
    prefetch: async (id) => (await import("./lineup/lineup")).prefetchLineup(id),
  }),
  workspaceSection("contracts", async () => (await import("./contracts/ContractsSection")).ContractsSection, {
    catalogues: ["eventContracts", "eventContractBatches", "eventEquipment"],
    sample: {
      views: [{ suffix: "?contract=4" }, { suffix: "?view=orders&order=3" }, { suffix: "?view=payments&show=all" }],
    },
  }),
  workspaceSection("advancing", async () => (await import("./advancing/AdvancingTab")).AdvancingTab, {
    catalogues: ["eventAdvancing", "eventAdvancePlan"],
    sample: { views: [{ suffix: "?advance=2" }, { suffix: "?advance=2&part=allowances" }] },
  }),
  workspaceSection("hire_list", async () => (await import("./hire/HireSection")).HireSection, {
    catalogues: ["eventHireLists", "eventEquipment"],
    sample: {
      views: [
        { suffix: "?view=backline&line=14" },
        { suffix: "?pane=suppliers" },
        { suffix: "?view=hospitality&pane=days" },
      ],
    },
  }),
];
