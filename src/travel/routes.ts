import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";
import { travelTokenRoutes } from "./token-routes";

export const travelRoutes: AppRoute[] = [
  ...travelTokenRoutes,
  workspaceSection("accommodation", async () => (await import("./stays/AccommodationSection")).AccommodationSection, {
    catalogues: ["events"],
  }),
];
