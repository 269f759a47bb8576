/*
 * Lists the messaging routes: the classic ones, the hub's pages and the support inbox. `hubPage`
 * makes two routes of each path, one below an event and one below a brand, so its results are
 * spread into the list. Screens come through dynamic imports, which run when a route's `page` is
 * called.
 */
import type { ComponentType } from "react";
import type { AppRoute, RouteSample } from "@/kernel/frame/route";
import { classicMessagingRoutes } from "./classic/routes";

type LoadScreen = () => Promise<ComponentType<{ brandId: string }>>;

/** A page of the hub, below an event's and a brand's `messaging`. A section's screen draws `MessagingHubLayout`. */
const hubPage = (path: string, screen?: LoadScreen, sample?: RouteSample): AppRoute[] =>
  (["event", "brand"] as const).map((scope) => ({
    path: `/${scope}/:id/messaging${path}`,
    right: `${scope}.messaging`,
    catalogues: ["messaging", "emailDesigner", "marketing"],
    // Wrapper and screen load side by side. Without a `screen`, the second entry is undefined and
    // `inHub` is called with that.
    async page() {
      const [{ inHub }, Screen] = await Promise.all([import("./hub/MessagingHubRoute"), screen?.()]);
      return inHub(Screen);
    },
    sample,
  }));

/**
 * "/templates", for one, yields `/event/:id/messaging/templates` with the right `event.messaging`,
 * and the same for `brand`. In "/:section?" the section is optional, so `/messaging` alone matches
 * too.
 */
export const messagingRoutes: AppRoute[] = [
  ...classicMessagingRoutes,
  ...hubPage("/:section?"),
  ...hubPage("/overview", async () => (await import("./hub/OverviewPage")).OverviewPage),
  ...hubPage("/campaigns", async () => (await import("./hub/CampaignsPage")).CampaignsPage),
  ...hubPage("/campaigns/:campaignId", async () => (await import("./hub/composer/ComposerPage")).ComposerPage, {
    params: { campaignId: "1" },
    unlinked: true,
  }),
  ...hubPage("/templates", async () => (await import("./hub/templates/TemplatesPage")).TemplatesPage),
  ...hubPage(
    "/templates/:templateId",
    async () => (await import("./hub/templates/TemplateEditorPage")).TemplateEditorPage,
    { params: { templateId: "new" } },
  ),
  ...hubPage("/automations", async () => (await import("./automations/AutomationsPage")).AutomationsPage),
  ...hubPage("/designs", async () => (await import("./designer/MessagingDesignsPage")).MessagingDesignsPage),
  ...hubPage("/designs/:designId", async () => (await import("./designer/DesignPage")).DesignPage, {
    params: { designId: "1" },
  }),
  ...hubPage("/settings", async () => (await import("./settings/MessagingSettingsPage")).MessagingSettingsPage),

  {
    path: "/brand/:id/support-inbox/:threadId?",
    right: "brand.view",
    catalogues: ["supportInbox"],
    // Returned without `inHub`, and for brands only.
    page: async () => (await import("./support/SupportInboxPage")).SupportInboxPage,
    sample: { params: { threadId: "1" } },
  },
];
