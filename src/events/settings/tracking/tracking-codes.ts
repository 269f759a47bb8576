import type { TrackingCodes } from "@/kernel/brands/brand";

export const PIXEL_CODES = ["pagePixels", "checkoutPixels", "conversionPixels"] as const;
const IDS = ["googleAnalyticsKey", "googleAnalyticsMeasurementId", "googleTagManagerKey"] as const;

/** An event's codes, or a brand's. */
export const trackingCodesOf = (owner: Partial<TrackingCodes> = {}) =>
  Object.fromEntries([...PIXEL_CODES, ...IDS].map((name) => [name, owner[name]?.trim() ?? ""])) as TrackingCodes;

const bare = (code: string) => code.replaceAll(/\s/g, "").toLowerCase();

/** The keys of the problems' texts, by field. What the brand tracks already would be counted twice. */
export function validateTrackingCodes(own: TrackingCodes, brand: TrackingCodes): Record<string, string> {
  const problems: Record<string, string> = {};
  for (const name of PIXEL_CODES)
    if (brand[name] && bare(own[name]).includes(bare(brand[name])))
      problems[name] = "errorCodeAlreadyImportedAtBrandLevel";

  function checkId(name: (typeof IDS)[number], pattern: RegExp, invalid: string, repeated?: string) {
    const id = own[name].trim();
    if (!id) return;
    if (!pattern.test(id)) problems[name] = invalid;
    else if (repeated && bare(id) === bare(brand[name])) problems[name] = repeated;
  }
  checkId(
    "googleAnalyticsKey",
    /^ua-\d{4,9}-\d{1,4}$/i,
    "errorInvalidTrackingId",
    "errorTrackingIdAlreadyImportedAtBrandLevel",
  );
  checkId(
    "googleAnalyticsMeasurementId",
    /^g-[a-z\d]{4,}$/i,
    "errorInvalidMeasurementId",
    "errorMeasurementIdAlreadyImportedAtBrandLevel",
  );
  checkId("googleTagManagerKey", /^gtm-[a-z\d]{4,9}$|^aw-[a-z\d]{4,}$/i, "errorInvalidId");
  return problems;
}
