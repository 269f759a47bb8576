import { appConfig } from "../config";
import { getCookies, SESSION_COOKIE } from "./cookies";

export const JSON_API = "application/vnd.api+json";
const AFFILIATE_COOKIES = ["affiliate_id", "irclickid"];

/** The caller's headers over the defaults: all that a request without a session has. */
export function plainHeaders(own: HeadersInit = {}, type = JSON_API): Headers {
  const headers = new Headers({ Accept: type, "Content-Type": type });
  new Headers(own).forEach((value, name) => headers.set(name, value));
  if (appConfig.X_SOURCE_ORIGIN) headers.set("X-Source-Origin", appConfig.X_SOURCE_ORIGIN);
  return headers;
}

/** The headers of the dashboard's requests, with the session and the affiliate. */
export function dashboardHeaders(own?: HeadersInit, type?: string): Headers {
  const headers = plainHeaders(own, type);
  const [session, ...values] = getCookies([SESSION_COOKIE, ...AFFILIATE_COOKIES]);
  if (session) headers.set(SESSION_COOKIE, session);
  const affiliate = AFFILIATE_COOKIES.flatMap((name, at) => (values[at] ? [`${name}=${values[at]}`] : []));
  if (affiliate.length) headers.set("Additional-Cookies", affiliate.join(";"));
  return headers;
}
