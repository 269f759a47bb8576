// Tracking and marketing scripts that the web dashboard may load and the application never does.
const SERVICES = [
  // Session replay.
  "cdn.mouseflow.com",
  "*.mouseflow.com",
  // Marketing scripts, analytics and forms.
  "js.hs-scripts.com",
  "*.hs-scripts.com",
  "*.hubspot.com",
  "*.hs-analytics.net",
  "*.hsforms.com",
  "*.hsforms.net",
  // Tags, advertising and product tours.
  "www.googletagmanager.com",
  "connect.facebook.net",
  "*.facebook.com/tr",
  "fast.appcues.com",
  "bzrcdn.openai.com",
];

/** Patterns for the session's request filter. A pixel's address goes on with a query as often as with a path. */
export const blockedAddresses = SERVICES.flatMap((service) =>
  (service.includes("/") ? [`${service}/*`, `${service}?*`, service] : [`${service}/*`]).flatMap((address) => [
    `*://${address}`,
    `ze-rariravo://${address}`,
  ]),
);
