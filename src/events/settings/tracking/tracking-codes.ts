/*
 * Reads the tracking codes and ids of an event or a brand, and checks an event's own against the
 * brand's. Missing values become empty strings and the rest are trimmed, so form fields and
 * comparisons have text to work with.
 */
import type { TrackingCodes } from "@/kernel/brands/brand";
import { TRACKING_ID_SHAPES } from "@/kernel/brands/tracking-ids";

export const PIXEL_CODES = ["pagePixels", "checkoutPixels", "conversionPixels"] as const;
const IDS = ["googleAnalyticsKey", "googleAnalyticsMeasurementId", "googleTagManagerKey"] as const;

/** An event's codes, or a brand's. */
export const trackingCodesOf = (owner: Partial<TrackingCodes> = {}) =>
  Object.fromEntries([...PIXEL_CODES, ...IDS].map((name) => [name, owner[name]?.trim() ?? ""])) as TrackingCodes;

/**
 * Makes copies comparable that differ only in spacing or case: "Track( 'Buy' )" becomes
 * "track('buy')".
 */
const bare = (code: string) => code.replaceAll(/\s/g, "").toLowerCase();

/** The keys of the problems' texts, by field. What the brand tracks already would be counted twice. */
export function validateTrackingCodes(own: TrackingCodes, brand: TrackingCodes): Record<string, string> {
  // A brand field without code has to be skipped, since every text includes the empty string. The
  // search looks for the brand's code anywhere inside the event's, so additions around it don't
  // hide a repeat.
  const problems: Record<string, string> = {};
  for (const name of PIXEL_CODES)
    if (brand[name] && bare(own[name]).includes(bare(brand[name])))
      problems[name] = "errorCodeAlreadyImportedAtBrandLevel";

  // An empty id is no problem, as the ids are optional. The shape is tested first, and a repeat is
  // looked for only in a well-formed id and only when the caller names a text for it.
  function checkId(name: (typeof IDS)[number], invalid: string, repeated?: string) {
    const id = own[name].trim();
    if (!id) return;
    if (!TRACKING_ID_SHAPES[name].test(id)) problems[name] = invalid;
    else if (repeated && bare(id) === bare(brand[name])) problems[name] = repeated;
  }
  checkId("googleAnalyticsKey", "errorInvalidTrackingId", "errorTrackingIdAlreadyImportedAtBrandLevel");
  checkId("googleAnalyticsMeasurementId", "errorInvalidMeasurementId", "errorMeasurementIdAlreadyImportedAtBrandLevel");
  // Without a third argument the id is checked for its shape alone and not compared with the
  // brand's.
  checkId("googleTagManagerKey", "errorInvalidId");
  return problems;
}
