/*
 * Gathers the functions that add the website routes into one list, in the order in which they are
 * meant to be added. Nothing is registered here: each function does its work once it is called
 * with the Api, as addVersionRoutes and addSubmissionRoutes do.
 */
import type { AddRoutes } from "../api.ts";
import { addMailingListRoutes } from "../messaging/mailing-lists.ts";
import { addContentRoutes } from "./content/content.ts";
import { addDesignRoutes } from "./design/design.ts";
import { addPageRoutes } from "./editor/pages.ts";
import { addWritingRoutes } from "./editor/writing.ts";
import { addPublicEmbedRoutes } from "./embeds/public.ts";
import { addEmbedWidgetRoutes } from "./embeds/widgets.ts";
import { addBrandListingRoutes } from "./events/brand-listings.ts";
import { addSiteEventRoutes } from "./events/site-events.ts";
import { addIdeaRoutes } from "./ideas/ideas.ts";
import { addLanguageRoutes } from "./languages/languages.ts";
import { addLineupShareRoutes } from "./lineup.ts";
import { addListingRequestRoutes } from "./listing-requests.ts";
import { addPreviewRoutes } from "./public/previews.ts";
import { addSignUpPage } from "./public/replies.ts";
import { addVersionRoutes } from "./publishing/versions.ts";
import { addVisitorRoutes } from "./publishing/visitors.ts";
import { addSubmissionRoutes } from "./replies/submissions.ts";
import { addDomainRoutes } from "./settings/domains.ts";
import { addTravelSettingsRoutes } from "./settings/travel-settings.ts";
import { addSiteRoutes } from "./sites.ts";
import { addStartRoutes } from "./sites/starts.ts";

/**
 * A new group of routes has to be entered here to belong to the list. Keep its place in mind when
 * paths overlap: the mailing lists depend on coming after the sites, and addOrder needs its path
 * ahead of a list's own routes in the same way.
 */
export const websiteRoutes: AddRoutes[] = [
  addListingRequestRoutes,
  addSiteRoutes,
  // After the sites, which let an event's team in.
  addMailingListRoutes,
  addPageRoutes,
  addWritingRoutes,
  addContentRoutes,
  addDesignRoutes,
  addSiteEventRoutes,
  addBrandListingRoutes,
  addLineupShareRoutes,
  addPreviewRoutes,
  addVersionRoutes,
  addVisitorRoutes,
  addDomainRoutes,
  addTravelSettingsRoutes,
  addStartRoutes,
  addIdeaRoutes,
  addLanguageRoutes,
  addSubmissionRoutes,
  addSignUpPage,
  addEmbedWidgetRoutes,
  addPublicEmbedRoutes,
];
