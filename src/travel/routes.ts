import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";

export const travelRoutes: AppRoute[] = [
  workspaceSection("accommodation", async () => (await import("./stays/AccommodationSection")).AccommodationSection, {
    catalogues: ["events"],
  }),
];
