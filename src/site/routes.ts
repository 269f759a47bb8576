import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";

export const siteRoutes: AppRoute[] = [
  workspaceSection("exhibitors", async () => (await import("./exhibitors/ExhibitorsSection")).ExhibitorsSection),
  workspaceSection("vendors", async () => (await import("./traders/TradersSection")).TradersSection, {
    catalogues: ["eventVendors", "eventTraders", "eventSiteMap"],
    sample: { views: [{ suffix: "?view=pitches" }, { suffix: "?view=directory" }] },
  }),
];
