import { appConfig } from "../config";
import { getCookie, SESSION_COOKIE } from "./cookies";

export const JSON_API = "application/vnd.api+json";

/** The headers of every request: the caller's over the defaults, the session's and the affiliate's over these. */
export function dashboardHeaders(own: HeadersInit = {}, type = JSON_API): Headers {
  const headers = new Headers({ Accept: type, "Content-Type": type });
  new Headers(own).forEach((value, name) => headers.set(name, value));
  if (appConfig.X_SOURCE_ORIGIN) headers.set("X-Source-Origin", appConfig.X_SOURCE_ORIGIN);
  const session = getCookie(SESSION_COOKIE);
  if (session) headers.set(SESSION_COOKIE, session);
  const affiliate = ["affiliate_id", "irclickid"].flatMap((name) => {
    const value = getCookie(name);
    return value ? [`${name}=${value}`] : [];
  });
  if (affiliate.length) headers.set("Additional-Cookies", affiliate.join(";"));
  return headers;
}
