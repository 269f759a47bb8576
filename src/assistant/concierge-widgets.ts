import { anyRecord } from "@/kernel/api/fallback-fields";
import { flag, id, list, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";

/** Whose widgets a screen works on: a brand's, or the platform's own. */
export type ConciergeScope = { kind: "brand"; brandId: string } | { kind: "platform" };

/** A chat that visitors use on the organiser's own website. */
export const ConciergeWidget = record({
  id,
  scope: text,
  manufacturerId: text,
  eventId: text,
  name: text,
  allowedOrigins: list(text),
  welcomeMessage: text,
  suggestedMessages: list(text),
  persistentSuggestions: flag,
  toneOfVoice: text,
  knowledgeBase: text,
  themeConfig: anyRecord,
  customCss: text,
  escalationRoute: text,
  enabled: flag,
  acceptManualTableEnquiries: flag,
  includeBrandwideExternalSources: optional(flag),
  includeBrandwideExternalKnowledge: optional(flag),
  embedSnippet: text,
  loaderUrl: text,
  updatedAt: moment,
});
export type ConciergeWidget = Infer<typeof ConciergeWidget>;

export const widgetsApiPath = (scope: ConciergeScope): string =>
  scope.kind === "brand" ? `brands/${scope.brandId}/concierge-widgets` : "concierge-widgets";

export const conciergeWidgetsQuery = (scope: ConciergeScope) =>
  listQuery({ path: widgetsApiPath(scope), of: ConciergeWidget });

export const conciergeWidgetQuery = (scope: ConciergeScope, widgetId: string) =>
  recordQuery({ path: `${widgetsApiPath(scope)}/${encodeURIComponent(widgetId)}`, of: ConciergeWidget });

/** The address of a page below the widget list: "new", or "12/edit". */
export const conciergeWidgetPath = (scope: ConciergeScope, suffix: string): string =>
  `${scope.kind === "brand" ? `/brand/${scope.brandId}` : ""}/intelligence/concierge/widgets/${suffix}`;
