import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";

export const artistRoutes: AppRoute[] = [
  workspaceSection("stages", async () => (await import("./schedule/StagesSection")).StagesSection, {
    catalogues: ["eventRunningOrder"],
  }),
];
