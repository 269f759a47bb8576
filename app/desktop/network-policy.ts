// What the session changes on the way between the packaged pages and the servers they talk to. The API and the maps
// know the web dashboard only, so requests carry its origin, and answers are addressed to the pages' own.
import { app, session, type Session } from "electron";
import { APP_ORIGIN, isAppAddress, parseAddress } from "./addresses";
import { isBlocked } from "./blocked-services";
import { mayRequest } from "./driven-pages";
import { settings } from "./settings";

const GOOGLE_HOSTS = ["maps.googleapis.com", "maps.gstatic.com", "*.googleapis.com"];

/** The name of the API's session cookie, and of the header in which the pages send it. */
export const SESSION_NAME = "D-DL-WSXFVNOGV";

const withDebugLog = process.env.KSR_DEBUG_NETWORK === "1";

type RequestHeaders = Record<string, string>;
type ResponseHeaders = Record<string, string[]>;

export function applySessionPolicy(): void {
  const { defaultSession } = session;
  defaultSession.setUserAgent(`${defaultSession.getUserAgent()} KSRDesktop/${app.getVersion()}`);
  for (const host of settings.apiHosts) defaultSession.preconnect({ url: `https://${host}/`, numSockets: 2 });
  filterRequests(defaultSession);
}

function filterRequests({ webRequest }: Session): void {
  // The runtime keeps one listener per event.
  webRequest.onBeforeRequest({ urls: ["<all_urls>"] }, (request, respond) => {
    const isAllowed = !isBlocked(request.url) && mayRequest(request);
    if (typeof isAllowed === "boolean") respond({ cancel: !isAllowed });
    else void isAllowed.then((allowed) => respond({ cancel: !allowed }));
  });

  const filter = {
    urls: [
      ...settings.apiHosts.flatMap((host) => [`https://${host}/*`, `http://${host}/*`]),
      ...GOOGLE_HOSTS.map((host) => `https://${host}/*`),
    ],
  };
  webRequest.onBeforeSendHeaders(filter, (request, respond) => {
    const { url } = request;
    const headers = requestHeadersFor(url, request.requestHeaders);
    if (isApiHostUrl(url) && !actsForUser(request)) dropHeader(headers, "cookie");
    if (withDebugLog) logRequest(url, headers);
    respond({ requestHeaders: headers });
  });
  webRequest.onHeadersReceived(filter, ({ url, responseHeaders }, respond) =>
    respond({ responseHeaders: responseHeadersFrom(url, responseHeaders ?? {}) }),
  );
}

export function isApiHostUrl(url: string): boolean {
  const address = parseAddress(url);
  return address !== null && settings.apiHosts.includes(address.host);
}

/**
 * The API's cookies go to it from any page, so a frame inside the dashboard could act as the signed-in user. Only a tab's
 * own page may, and the shell, whose requests have no page that began them.
 */
function actsForUser({ frame, initiatorOrigin }: Electron.OnBeforeSendHeadersListenerDetails): boolean {
  if (frame) return frame.parent === null && isAppAddress(frame.url);
  return initiatorOrigin === undefined;
}

function requestHeadersFor(url: string, given: RequestHeaders): RequestHeaders {
  const { origin, ...headers } = given;
  const fromApp = [origin, headers.Origin].includes(APP_ORIGIN);
  if (fromApp) headers.Origin = settings.webOrigin;
  else if (origin !== undefined) headers.origin = origin;
  if (!isApiHostUrl(url)) headers.Referer = `${settings.webOrigin}/`;
  return headers;
}

function responseHeadersFrom(url: string, given: ResponseHeaders): ResponseHeaders {
  const headers = { ...given };
  if (isApiHostUrl(url)) {
    setHeader(headers, "access-control-allow-origin", [APP_ORIGIN]);
    setHeader(headers, "access-control-allow-credentials", ["true"]);
    const cookies = headers["set-cookie"] ?? headers["Set-Cookie"];
    if (cookies) setHeader(headers, "set-cookie", cookies.map(rewriteSetCookie));
  } else if (Object.keys(headers).some((name) => name.toLowerCase() === "access-control-allow-origin")) {
    setHeader(headers, "access-control-allow-origin", [APP_ORIGIN]);
  }
  return headers;
}

function dropHeader(headers: RequestHeaders | ResponseHeaders, name: string): void {
  for (const spelling of Object.keys(headers)) if (spelling.toLowerCase() === name) delete headers[spelling];
}

/** Sets a header whatever the case of its letters: two spellings would be sent as two headers. */
function setHeader(headers: ResponseHeaders, name: string, values: string[]): void {
  dropHeader(headers, name);
  headers[name] = values;
}

/** To the API's cookies the pages are another site, so they are kept and sent only as such. */
function rewriteSetCookie(cookie: string): string {
  const sameSite = /;\s*SameSite=[^;]*/i;
  const open = sameSite.test(cookie) ? cookie.replace(sameSite, "; SameSite=None") : `${cookie}; SameSite=None`;
  return /;\s*Secure\s*(;|$)/i.test(open) ? open : `${open}; Secure`;
}

/** The pages can't reach the API's cookies, so after a sign-out that the server missed requests would still carry it. */
export function dropSessionCookie(): void {
  for (const host of settings.apiHosts)
    session.defaultSession.cookies
      .remove(`https://${host}/api/`, SESSION_NAME)
      .catch((error) => console.warn("[session] the cookie could not be removed:", error));
}

function logRequest(url: string, { Referer = "(none)", Origin, origin }: RequestHeaders): void {
  // What follows the path can hold keys and tokens.
  console.log(`[session] ${url.split("?")[0]}\n  Referer: ${Referer}\n  Origin:  ${Origin ?? origin ?? "(none)"}`);
}
