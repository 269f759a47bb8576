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

const literal = (text: string): string => text.replaceAll(".", "\\.");

/** A page's address without a scheme takes on the application's own. */
const BLOCKED = SERVICES.map(
  (service) => new RegExp(`^[a-z-]+://${literal(service).replace("*\\.", "([^/]+\\.)?")}(:\\d+)?([/?#]|$)`, "i"),
);

export const isBlocked = (url: string): boolean => BLOCKED.some((pattern) => pattern.test(url));
