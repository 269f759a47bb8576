import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { anyRecord, numberOr, textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";

/** Puts a brand's ticket sales on another website. */
export const EmbedWidget = record({
  id,
  name: text,
  eventId: text,
  allowedOrigins: list(text),
  successMode: textOr("message"),
  successRedirectUrl: text,
  successMessage: text,
  listingPerPage: numberOr(6),
  themeConfig: anyRecord,
  customCss: text,
  enabled: flag,
  embedSnippets: record({ button: text, inline: text, listing: text }),
});
export type EmbedWidget = Infer<typeof EmbedWidget>;

/** The three forms in which a widget can stand on a page, with the names of their texts. */
export const EMBED_FORMS = { button: "buttonSnippet", inline: "inlineSnippet", listing: "listingSnippet" } as const;
export type EmbedForm = keyof typeof EMBED_FORMS;

export const embedWidgetsPath = (brandId: string): string => `brands/${brandId}/embed-widgets`;

export const embedWidgetsQuery = (brandId: string) => listQuery({ path: embedWidgetsPath(brandId), of: EmbedWidget });

export const embedWidgetQuery = (brandId: string, widgetId: string) =>
  recordQuery({ path: `${embedWidgetsPath(brandId)}/${encodeURIComponent(widgetId)}`, of: EmbedWidget });

/** Switches a saved widget on or off at once, and nothing else of it. */
export function useEmbedWidgetToggle(brandId: string) {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "toasts" });
  const path = embedWidgetsPath(brandId);
  return useWrite({
    write: ({ widgetId, enabled }: { widgetId: string; enabled: boolean }, attempt) =>
      enabled
        ? apiClient.put(`${path}/${widgetId}`, { enabled }, attempt)
        : apiClient.post(`${path}/${widgetId}/disable`, {}, attempt),
    refreshes: { path },
    success: (_, { enabled }) => (enabled ? t("turnedOn") : t("turnedOff")),
    failure: t("notSwitched"),
  });
}
