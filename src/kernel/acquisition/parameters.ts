// The address parameters that tell where a visitor came from. The page-start consent script is built from this too.

export const CLICK_KEYS = ["gads_lp_id", "gclid", "gbraid", "wbraid"];
export const CAMPAIGN_KEYS = ["utm_source", "utm_medium", "utm_campaign", "utm_term", "utm_content"];
export const PAGE_KEYS = ["conversionPage", "landingPage", "referrer", "experimentSubject"];
export const CONSENT_KEYS = ["advertisingConsentHandoff", "advertisingConsentReference"];
export const AFFILIATE_KEY = "ks_ref";

export const ATTRIBUTION_KEYS = /* @__PURE__ */ CLICK_KEYS.concat(CAMPAIGN_KEYS, PAGE_KEYS, CONSENT_KEYS);
