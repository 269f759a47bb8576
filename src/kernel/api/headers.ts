import { appConfig } from "../config";
import { getCookies, SESSION_COOKIE } from "./cookies";

export const JSON_API = "application/vnd.api+json";
const AFFILIATE_COOKIES = ["affiliate_id", "irclickid"];

// Tested against "GET events/101/relationships/orders": no "api/", no query, no last slash.
const JSON_API_PATHS = [
  /^GET (events|brand\/\w+\/event-series\/picker-options)$/,
  /^GET events\/\w+\/relationships\/(add-ons|audience\/\w+|devices|email_templates|mailchimp_lists|mailouts)$/,
  /^GET events\/\w+\/relationships\/(onsale-replay|orders|passwords|performance|promotions|referrals|tables|tickets)$/,
  /^GET brands\/\w+\/relationships\/(audience\/\w+|geographics-scope-options|geographics-venues)$/,
  /^(POST|PATCH) event\/\w+\/ticket-type(\/\d+)?$/,
  /^\w+ event\/\w+\/(booking-costs|budget-section|contracts|email_template|find|gift-cards?|hubs)(\/|$)/,
  /^\w+ event\/\w+\/(inventory-delegation|passwords|payments|payments-due|promotion|purchase-orders)(\/|$)/,
  /^\w+ event\/(budget-section|credentials|inventory-delegation(-type)?)\//,
  /^\w+ brand\/\w+\/(email_templates?|members|quick-buy-links|relationships|team-invitation)(\/|$)/,
  /^\w+ (brand|event|tour)\/\w+\/shopify\/connect$/,
  /^\w+ (tours?|tour\/\w+(\/(members|team-invitation)\/?\w*)?)$/,
  /^\w+ (\w+\/\w+\/)?webhooks(\/|$)/,
  /^\w+ (audience|customers|invitations|promotions|tables|team-invitations|uploads)(\/|$)/,
  /^\w+ (create-invitations|get-promo-codes-breakdown|messaging\/send_email|(brand_)?connect_account)$/,
  /^POST (events\/\w+\/time-slot-tickets|admin\/meta-ads\/.+)$/,
];

/** The media type in which the platform takes and answers a request: its path decides. */
export function mediaTypeOf(method: string, path: string): string {
  const asked = `${method} ${path.replace(/^\/?(api\/)?/, "").replace(/\/?(\?.*)?$/, "")}`;
  return JSON_API_PATHS.some((each) => each.test(asked)) ? JSON_API : "application/json";
}

/** The caller's headers over the defaults: all that a request without a session has. */
export function plainHeaders(own: HeadersInit = {}, type = JSON_API): Headers {
  const headers = new Headers({ Accept: type, "Content-Type": type });
  new Headers(own).forEach((value, name) => headers.set(name, value));
  if (appConfig.X_SOURCE_ORIGIN) headers.set("X-Source-Origin", appConfig.X_SOURCE_ORIGIN);
  return headers;
}

/** A request whose header holds any other sign isn't sent at all, and a ";" would end the value. */
const headerValue = (value: string) => value.replaceAll(/[^\x20-\x7e]|;/gu, encodeURIComponent);

/** The headers of the dashboard's requests, with the session and the affiliate. */
export function dashboardHeaders(own?: HeadersInit, type?: string): Headers {
  const headers = plainHeaders(own, type);
  const [session, ...values] = getCookies([SESSION_COOKIE, ...AFFILIATE_COOKIES]);
  if (session) headers.set(SESSION_COOKIE, session);
  const affiliate = AFFILIATE_COOKIES.flatMap((name, at) => (values[at] ? [`${name}=${headerValue(values[at])}`] : []));
  if (affiliate.length) headers.set("Additional-Cookies", affiliate.join(";"));
  return headers;
}
