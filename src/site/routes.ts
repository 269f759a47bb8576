/*
 * Lists the routes of an event's sections, with the token routes ahead of them. Each section pairs
 * its name with a function that imports the module on demand and picks the component out of it, so
 * the component's code is loaded when that function is called and not together with this list. The
 * options name the catalogues a section takes its words from and, under sample, the parameters and
 * query suffixes of example views.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { workspaceSection } from "@/workspace/workspace-section";
import { siteTokenRoutes } from "./token-routes";

/**
 * Keep each import inside its function: a static import at the top would load that section along
 * with the list. The catalogues have to cover the labels that a section's hooks look up; cfp, for
 * example, names eventApplications, which useApplicationActions reads. They may be left out, as
 * press and accessibility do, and so may sample. A view's suffix starts with its question mark and
 * can set several values, as in "?view=orders&order=2". The exhibitors' sample names event 108
 * both for itself and in each of its views.
 */
export const siteRoutes: AppRoute[] = [
  ...siteTokenRoutes,
  workspaceSection("exhibitors", async () => (await import("./exhibitors/ExhibitorsSection")).ExhibitorsSection, {
    catalogues: ["eventLeads", "eventOrganisations", "eventDesks"],
    sample: {
      params: { id: "108" },
      views: [
        { params: { id: "108" }, suffix: "?view=leads" },
        { params: { id: "108" }, suffix: "?view=leads&exhibitor=1" },
      ],
    },
  }),
  workspaceSection("cfp", async () => (await import("./programme/ProposalsSection")).ProposalsSection, {
    catalogues: ["eventApplications"],
    sample: { views: [{ suffix: "?stage=in_review" }, { suffix: "?application=2" }] },
  }),
  workspaceSection("networking", async () => (await import("./programme/NetworkingSection")).NetworkingSection, {
    catalogues: ["eventNetworking", "eventSessions"],
    sample: { views: [{ suffix: "?view=meetings" }, { suffix: "?view=people" }, { suffix: "?view=qa" }] },
  }),
  workspaceSection("sponsors", async () => (await import("./lists/SponsorsSection")).SponsorsSection, {
    catalogues: ["events"],
  }),
  workspaceSection("press", async () => (await import("./lists/PressSection")).PressSection),
  workspaceSection("accessibility", async () => (await import("./lists/AccessibilitySection")).AccessibilitySection),
  workspaceSection("site_map", async () => (await import("./map/SiteMapSection")).SiteMapSection, {
    catalogues: ["eventSiteMap", "eventSitePlan", "eventTraders", "eventVendors"],
    sample: { views: [{ suffix: "?view=rules" }, { suffix: "?view=links" }, { suffix: "?view=moves" }] },
  }),
  workspaceSection("vendors", async () => (await import("./traders/TradersSection")).TradersSection, {
    catalogues: ["eventVendors", "eventTraders", "eventSiteMap"],
    sample: {
      views: [
        { suffix: "?view=pitches" },
        { suffix: "?view=invoices" },
        { suffix: "?view=takings" },
        { suffix: "?view=directory" },
      ],
    },
  }),
  workspaceSection("arrivals", async () => (await import("./arrivals/DeliveriesSection")).DeliveriesSection, {
    catalogues: ["eventDeliveries", "eventApprovals"],
    sample: { views: [{ suffix: "?view=bookings" }, { suffix: "?view=windows" }] },
  }),
  workspaceSection("desks", async () => (await import("./desks/DesksSection")).DesksSection, {
    catalogues: ["eventDesks", "eventDesk", "eventRegistration"],
    sample: {
      views: [
        { suffix: "?view=on-site" },
        { suffix: "?view=gate" },
        { suffix: "?view=registration" },
        { suffix: "?new=staff_gate" },
      ],
    },
  }),
  workspaceSection("meals", async () => (await import("./meals/MealsSection")).MealsSection, {
    catalogues: ["eventDesk", "eventDesks", "eventCrewMeals", "eventStaffDocuments", "eventAccreditation"],
    sample: { views: [{ suffix: "?view=summary" }, { suffix: "?view=times" }, { suffix: "?view=charges" }] },
  }),
  workspaceSection("kit", async () => (await import("./kit/KitSection")).KitSection, {
    catalogues: ["eventKit", "eventEquipment"],
    sample: {
      views: [
        { suffix: "?kit=1" },
        { suffix: "?view=outstanding" },
        { suffix: "?view=radio" },
        { suffix: "?view=orders&order=2" },
        { suffix: "?view=orders&show=priceList" },
      ],
    },
  }),
  workspaceSection(
    "lost_property",
    async () => (await import("./lost-property/LostPropertySection")).LostPropertySection,
    {
      catalogues: ["eventKit"],
      sample: {
        views: [
          { suffix: "?found=1" },
          { suffix: "?view=lost&lost=1" },
          { suffix: "?view=matches" },
          { suffix: "?view=settings" },
        ],
      },
    },
  ),
];
