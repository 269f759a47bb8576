import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";

export const peopleRoutes: AppRoute[] = [
  workspaceSection("volunteers", async () => (await import("./volunteers/VolunteersSection")).VolunteersSection),
  workspaceSection("rota", async () => (await import("./RotaSection")).RotaSection, {
    catalogues: ["eventStaffing", "eventPeople", "eventSmallItems", "eventStaffDocuments"],
  }),
  workspaceSection("incidents", async () => (await import("./incidents/IncidentsSection")).IncidentsSection, {
    catalogues: ["eventStaffing", "eventKit"],
  }),
  workspaceSection("risks", async () => (await import("./risks/RisksSection")).RisksSection, {
    catalogues: ["eventStaffing"],
  }),
];
