/*
 * Turns a source into form values, checks them and turns them back into the payload that the API
 * takes. A new source and a saved one both enter through sourceToForm, which fills the gaps with
 * defaults that depend on the kind. The scope chosen in the form then rules which id is required
 * by validateExternalSource and which one is sent by sourceToPayload.
 */
import { completeAddress } from "@/kit/values/web-address";
import { isGoogleDoc, isUnsupportedGoogleFile, parseAddress } from "../addresses";
import type { Translate } from "../editor/widget-form";
import type { ExternalSourceRecord, SourceKind } from "./external-sources";

export const MOST_LISTING_PAGES = 10;
export const MOST_WEBSITE_PAGES = 500;
const USUAL_WEBSITE_PAGES = 200;
const HOUR = 60;
const DAY = 24 * HOUR;

/** How often a source is checked, in minutes, with the keys of the labels. */
export const INTERVALS = new Map([
  [HOUR, "everyHour"],
  [6 * HOUR, "every6Hours"],
  [12 * HOUR, "twiceADay"],
  [DAY, "onceADay"],
  [3 * DAY, "every3Days"],
  [7 * DAY, "onceAWeek"],
  [30 * DAY, "onceAMonth"],
]);

/**
 * Named intervals come first, then the largest unit that divides evenly: 2880 minutes give 2 days,
 * 300 give 5 hours and 90 stay 90 minutes. Days must be tried before hours, since whole days are
 * whole hours too.
 */
export function intervalLabel(minutes: number, t: Translate): string {
  if (INTERVALS.has(minutes)) return t(`externalSource.interval.${INTERVALS.get(minutes)}`);
  if (minutes % DAY === 0) return t("externalSource.interval.everyNDays", { count: minutes / DAY });
  if (minutes % HOUR === 0) return t("externalSource.interval.everyNHours", { count: minutes / HOUR });
  return t("externalSource.interval.everyNMinutes", { count: minutes });
}

type Placed = Partial<Pick<ExternalSourceRecord, "widgetId" | "eventId">>;
/**
 * The widget decides where both ids are set; a source with neither belongs to the whole brand.
 */
export const scopeOfSource = ({ widgetId, eventId }: Placed) => (widgetId ? "widget" : eventId ? "event" : "brand");

/** The values of a saved source, or of a new one of which only a little is known. */
export const sourceToForm = (source: Partial<ExternalSourceRecord> & { sourceKind: SourceKind }) => ({
  url: source.url ?? "",
  sourceKind: source.sourceKind,
  sourceType: source.sourceType ?? "listing",
  maxPages: source.maxPages || (source.sourceKind === "website" ? USUAL_WEBSITE_PAGES : 1),
  crawlDepth: String(source.crawlDepth || 2),
  platformName: source.platformName ?? "",
  label: source.label ?? "",
  scope: scopeOfSource(source) as "brand" | "widget" | "event",
  widgetId: source.widgetId ?? "",
  eventId: source.eventId ?? "",
  refreshIntervalMinutes: source.refreshIntervalMinutes || (source.sourceKind === "website" ? 7 * DAY : DAY),
  enabled: source.enabled ?? true,
});
export type SourceValues = ReturnType<typeof sourceToForm>;

/**
 * An id is sent only if it fits the scope, so a widget picked before switching to "brand" goes out
 * as null. A single event has max_pages 1 whatever the form holds, and a knowledge source sends no
 * page limit at all.
 */
export const sourceToPayload = (values: SourceValues) => ({
  url: completeAddress(values.url),
  source_kind: values.sourceKind,
  label: values.label.trim(),
  widget_id: values.scope === "widget" ? values.widgetId : null,
  event_id: values.scope === "event" ? values.eventId : null,
  refresh_interval_minutes: values.refreshIntervalMinutes,
  enabled: values.enabled,
  ...(values.sourceKind === "events" && {
    source_type: values.sourceType,
    max_pages: values.sourceType === "listing" ? values.maxPages : 1,
    platform_name: values.platformName.trim(),
  }),
  ...(values.sourceKind === "website" && { crawl_depth: Number(values.crawlDepth), max_pages: values.maxPages }),
});

/**
 * Returns the first problem found. Parsing comes first because the scheme and the host are read
 * from its result. A Google Doc is accepted as knowledge but not as a website or a list of events,
 * while an unsupported Google file is refused for any kind.
 */
function checkAddress(url: string, kind: SourceKind, t: Translate): string | undefined {
  const address = parseAddress(completeAddress(url));
  if (!address) return t("externalSource.validation.urlInvalid");
  if (!["http:", "https:"].includes(address.protocol)) return t("externalSource.validation.urlScheme");
  if (!address.hostname.includes(".")) return t("externalSource.validation.urlNotPublic");
  if (isUnsupportedGoogleFile(url)) return t("googleFileUnsupported");
  if (kind === "knowledge" || !isGoogleDoc(url)) return undefined;
  return t(`externalSource.validation.${kind === "website" ? "documentNotAWebsite" : "documentNotAnEventList"}`);
}

export function validateExternalSource(
  { url, sourceKind, scope, widgetId, eventId }: SourceValues,
  t: Translate,
): { url?: string; widgetId?: string; eventId?: string } {
  // A blank address ends the check here, so a missing widget or event is reported only once an
  // address is there. An empty result means that the form is valid.
  if (!url.trim()) return { url: t("externalSource.validation.urlRequired") };
  const problem = checkAddress(url, sourceKind, t);
  return {
    ...(problem && { url: problem }),
    ...(scope === "widget" && !widgetId && { widgetId: t("externalSource.validation.widgetRequired") }),
    ...(scope === "event" && !eventId && { eventId: t("externalSource.validation.eventRequired") }),
  };
}
