import type { AppRoute } from "@/kernel/frame/route";

export const workspaceRoutes: AppRoute[] = [
  {
    path: "/brand/:id/intelligence/pipeline",
    right: "brand.intelligence",
    catalogues: ["pipeline"],
    page: async () => (await import("./pipeline/PipelinePage")).PipelinePage,
  },
];
