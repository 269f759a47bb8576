// The network session that all pages share, the schemes that the shell serves, and the shell's own requests.
import { readFile } from "node:fs/promises";
import { extname } from "node:path";
import type * as Runtime from "electron";
import { defaultUserAgent, theChromium } from "./chromium";
import { cookieHeader, removeCookie, storeCookies } from "./cookies";
import { lacks, playedAddress } from "./machine";
import { schemeOf, schemes, toChromium } from "./scheme-addresses";
import {
  beforeRequest,
  beforeSendHeaders,
  headersReceived,
  headersToPassOn,
  headersToSend,
  isBlocked,
  type ResponseHeaders,
} from "./web-request";

/**
 * One handler for a scheme; handling the same scheme again replaces the earlier one.
 */
const schemeHandlers = new Map<string, (request: Request) => Response | Promise<Response>>();

export const protocol = {
  // A page copies the known schemes into its script as it starts, so they have to be registered
  // before the first page is made.
  registerSchemesAsPrivileged: (list) => list.forEach(({ scheme }) => schemes.add(scheme)),
  handle: (scheme, handler) => void schemeHandlers.set(scheme, handler),
} satisfies Partial<Runtime.Protocol>;

const FILE_TYPES: Record<string, string> = {
  ".css": "text/css",
  ".html": "text/html",
  ".js": "text/javascript",
  ".json": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".webp": "image/webp",
  ".woff2": "font/woff2",
};

/** A request of the shell, with the session's cookies and through its hooks; the answer streams. */
async function sessionFetch(input: string | Request, init?: RequestInit): Promise<Response> {
  // Brings an address or a request, with or without options, into one form with an absolute
  // address.
  const request = new Request(input, init);
  const { url, method, redirect } = request;
  if (url.startsWith("file:")) {
    // The ending of the address decides: "a/style.css" gives text/css, and an ending that isn't
    // listed gives plain bytes.
    const type = FILE_TYPES[extname(url)] ?? "application/octet-stream";
    return new Response(await readFile(new URL(url)), { headers: { "Content-Type": type } });
  }
  // File addresses have returned before this hook. Addresses with a scheme handler do pass it, but
  // then skip the cookies and both header hooks below.
  if (await isBlocked(url)) throw new Error("net::ERR_BLOCKED_BY_CLIENT");
  const handler = schemeHandlers.get(schemeOf(url));
  if (handler) return handler(request);

  const cookie = request.credentials === "omit" ? "" : await cookieHeader(url);
  // Later entries win, so the session's user agent and stored cookies replace those of the
  // request. That works because Headers gives its names in lower case. The hook sees the finished
  // set.
  const headers = await headersToSend(url, {
    ...Object.fromEntries(request.headers),
    "user-agent": defaultSession.getUserAgent(),
    ...(cookie && { cookie }),
  });
  // Read whole, since Node's fetch takes a streamed body only with a further option.
  const body = request.body && (await request.arrayBuffer());
  const answer = await fetch(playedAddress(url), { method, headers, body, redirect, signal: init?.signal });

  const received: ResponseHeaders = {};
  // Headers yields each Set-Cookie as an entry of its own, so two cookies become a list of two
  // instead of one joined text.
  for (const [name, value] of answer.headers) (received[name] ??= []).push(value);
  // The cookies are split off after the hook, so what it changes is what gets stored. They go to
  // the session's store and not to the caller.
  const { "set-cookie": cookies, ...others } = await headersToPassOn(url, received);
  // Stored before the answer is returned, so that a request made right after it already carries
  // the new cookies.
  await storeCookies(url, cookies);
  const { status, statusText } = answer;
  const passedOn = Object.entries(others).map(([name, values]): [string, string] => [name, values.join(", ")]);
  return new Response(answer.body, { status, statusText, headers: passedOn });
}

export const net = { fetch: sessionFetch } satisfies Partial<Runtime.Net>;

/** The runtime's names of the permissions that can be given here, and Chromium's. */
const PERMISSIONS = {
  "clipboard-read": ["clipboard-read"],
  "clipboard-sanitized-write": ["clipboard-write"],
  geolocation: ["geolocation"],
  media: ["camera", "microphone"],
  notifications: ["notifications"],
};

type PermissionCheck = (page: null, permission: string, origin: string) => boolean;
type Used = "fetch" | "getUserAgent" | "setUserAgent" | "preconnect" | "addWordToSpellCheckerDictionary";

class Session implements Pick<Runtime.Session, Used> {
  #userAgent = "";
  /**
   * Until the shell sets a check, everything in PERMISSIONS is granted.
   */
  #isPermitted: PermissionCheck = () => true;

  readonly webRequest = {
    onBeforeRequest: beforeRequest.set,
    onBeforeSendHeaders: beforeSendHeaders.set,
    onHeadersReceived: headersReceived.set,
  };
  readonly cookies = { remove: removeCookie } satisfies Partial<Runtime.Cookies>;
  fetch = sessionFetch;
  getUserAgent = (): string => this.#userAgent || defaultUserAgent;
  /**
   * A page reads the user agent once, as it starts, so a change reaches later pages only. The
   * shell's own requests read it anew.
   */
  setUserAgent = (userAgent: string): void => void (this.#userAgent = userAgent);
  // Only a hint, which a session is free to ignore.
  preconnect = (): void => undefined;
  addWordToSpellCheckerDictionary = (): boolean => (lacks("Spell checking"), false);

  // Nothing is asked here: an origin has from the start what the check allows it.
  setPermissionRequestHandler = (): void => undefined;
  setPermissionCheckHandler = (check: PermissionCheck): void => void (this.#isPermitted = check);

  /**
   * Puts the names to the check one by one and joins what Chromium calls them: if only "media" is
   * allowed, camera and microphone are granted. WebContents awaits this before it loads an
   * address.
   */
  async grantPermissions(url: string): Promise<void> {
    const granted = Object.entries(PERMISSIONS).flatMap(([name, own]) =>
      this.#isPermitted(null, name, url) ? own : [],
    );
    // The check judged the shell's address, but the grant must name the origin under which
    // Chromium loads the page.
    await theChromium().grantPermissions(granted, { origin: new URL(toChromium(url)).origin });
  }
}

/**
 * sessionFetch reads this when it is called, not when it is defined, so it can stand below it.
 */
export const defaultSession = new Session();
