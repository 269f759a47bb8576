/** What the analytics ids of a brand or an event look like. */
export const TRACKING_ID_SHAPES = {
  googleAnalyticsKey: /^ua-\d{4,9}-\d{1,4}$/i,
  googleAnalyticsMeasurementId: /^g-[a-z\d]{4,}$/i,
  googleTagManagerKey: /^gtm-[a-z\d]{4,9}$|^aw-[a-z\d]{4,}$/i,
};
