/*
 * Lists the routes of a brand's websites, of an event's site and of the embeds of both, each with
 * the right it asks for and the text catalogues it names. Pages are imported inside functions, so
 * their code is loaded when such a function is called and not with this list. A brand's website
 * pages pass through builderPage, and embedRoutes yields the same three routes for a brand and an
 * event.
 */
import type { ComponentType } from "react";
import type { AppRoute, RouteSample } from "@/kernel/frame/route";

const catalogues = ["websiteBuilder"];

/** A page of the brands that have the website builder. */
const builderPage = (load: () => Promise<ComponentType>) => async () => {
  // Both imports start together, so neither waits for the other.
  const [{ withWebsiteBuilder }, Page] = await Promise.all([import("./sites/withWebsiteBuilder"), load()]);
  return withWebsiteBuilder(Page);
};

const embedList = async () => (await import("./embeds/EmbedWidgetsListRoute")).EmbedWidgetsListRoute;
const embedEditor = () => import("./embeds/editor/editor-routes");

/** The pages of a brand's embeds, and the same for one event. */
const embedRoutes = (base: string, right: "brand.embeds" | "event.embeds"): AppRoute[] => {
  // With the base "/event/:id" the path "/new" becomes "/event/:id/embeds/new", and the empty path
  // is the list itself.
  const route = (path: string, page: AppRoute["page"], sample?: RouteSample): AppRoute => ({
    path: `${base}/embeds${path}`,
    right,
    catalogues: ["eventEmbeds"],
    page,
    sample,
  });
  // The spread has to come first, or the single catalogue from `route` would replace the longer
  // list.
  return [
    { ...route("", embedList), catalogues: ["eventEmbeds", "eventTraders"] },
    route("/new", async () => (await embedEditor()).EmbedWidgetsNewRoute),
    route("/:widgetId/edit/:tab?", async () => (await embedEditor()).EmbedWidgetsEditRoute, {
      params: { widgetId: "1" },
    }),
  ];
};

export const websiteRoutes: AppRoute[] = [
  {
    path: "/brand/:id/websites",
    right: "brand.manage",
    refusal: "websiteBuilder:access.noRole",
    catalogues,
    page: builderPage(async () => (await import("./sites/SitesPage")).SitesPage),
  },
  {
    path: "/brand/:id/websites/:siteId",
    right: "brand.manage",
    refusal: "websiteBuilder:access.noRole",
    catalogues,
    page: builderPage(async () => (await import("./editor/WebsiteBuilderEditorRoute")).WebsiteBuilderEditorRoute),
    prefetch: async (id, { siteId = "" }) => (await import("./editor/prefetch-editor")).prefetchEditor(id, siteId),
    // The editor brings its own.
    options: { hideSidebar: true, hideHeader: true, hideFooter: true },
    sample: {
      params: { siteId: "1" },
      views: "content media design events ideas languages forms visitors domains history settings"
        .split(" ")
        .map((panel) => ({ params: { siteId: "1" }, suffix: `?panel=${panel}` })),
    },
  },
  {
    path: "/event/:id/site",
    right: "event.manage",
    catalogues,
    page: async () => (await import("./sites/EventSite")).EventSite,
    // The editor fills the window.
    options: { hideFooter: true, hideEventActions: true },
  },
  ...embedRoutes("/brand/:id", "brand.embeds"),
  ...embedRoutes("/event/:id", "event.embeds"),
];
