import type { ComponentType } from "react";
import type { AppRoute } from "@/kernel/frame/route";

const catalogues = ["websiteBuilder"];

/** A page of the brands that have the website builder. */
const builderPage = (load: () => Promise<ComponentType>) => async () => {
  const [{ withWebsiteBuilder }, Page] = await Promise.all([import("./withWebsiteBuilder"), load()]);
  return withWebsiteBuilder(Page);
};

const embeds = { catalogues: ["eventEmbeds"] };
const brandEmbeds = { path: "/brand/:id/embeds", right: "brand.embeds", ...embeds } as const;
const eventEmbeds = { path: "/event/:id/embeds", right: "event.embeds", ...embeds } as const;
// The list that will link to these pages is still to come.
const editor = { params: { widgetId: "1" }, unlinked: true } as const;

export const websiteRoutes: AppRoute[] = [
  {
    path: "/brand/:id/websites",
    right: "brand.manage",
    catalogues,
    page: builderPage(async () => (await import("./sites/SitesPage")).SitesPage),
  },
  {
    path: "/brand/:id/websites/:siteId",
    right: "brand.manage",
    catalogues,
    page: builderPage(async () => (await import("./editor/WebsiteBuilderEditorRoute")).WebsiteBuilderEditorRoute),
    // The editor brings its own.
    options: { hideSidebar: true, hideHeader: true, hideFooter: true },
    sample: { params: { siteId: "1" } },
  },
  {
    path: "/event/:id/site",
    right: "event.manage",
    catalogues,
    page: async () => (await import("./sites/EventSite")).EventSite,
  },
  { ...brandEmbeds, page: async () => (await import("./embeds/EmbedWidgetsListRoute")).EmbedWidgetsListRoute },
  {
    ...brandEmbeds,
    path: "/brand/:id/embeds/new",
    page: async () => (await import("./embeds/EmbedWidgetsNewRoute")).EmbedWidgetsNewRoute,
    sample: { unlinked: true },
  },
  {
    ...brandEmbeds,
    path: "/brand/:id/embeds/:widgetId/edit/:tab?",
    page: async () => (await import("./embeds/EmbedWidgetsEditRoute")).EmbedWidgetsEditRoute,
    sample: editor,
  },
  { ...eventEmbeds, page: async () => (await import("./embeds/EventEmbedWidgetsList")).EventEmbedWidgetsList },
  {
    ...eventEmbeds,
    path: "/event/:id/embeds/new",
    page: async () => (await import("./embeds/EventEmbedWidgetsNew")).EventEmbedWidgetsNew,
    sample: { unlinked: true },
  },
  {
    ...eventEmbeds,
    path: "/event/:id/embeds/:widgetId/edit/:tab?",
    page: async () => (await import("./embeds/EventEmbedWidgetsEdit")).EventEmbedWidgetsEdit,
    sample: editor,
  },
];
