// Every request of a page stops here first: the shell serves it, its hooks change it, or it goes on as it is.
import { setTimeout as pause } from "node:timers/promises";
import type { CDPSession } from "playwright-core";
import { BLOCKING_PATH, type PageMessage } from "./bridge-scripts";
import { storeCookies } from "./cookies";
import { playedAddress } from "./machine";
import { schemeOf, schemes, toChromium, toShell } from "./scheme-addresses";
import { net } from "./session";
import {
  headersReceived,
  headersToPassOn,
  headersToSend,
  isBlocked,
  type Requester,
  type ResponseHeaders,
} from "./web-request";

interface Header {
  name: string;
  value: string;
}

/**
 * The part of the protocol's event that is used here. The same event comes for a request and again
 * for its answer; the response fields are set only the second time. `networkId` links it to the
 * Network events.
 */
interface PausedRequest {
  requestId: string;
  networkId?: string;
  frameId: string;
  resourceType: string;
  redirectedRequestId?: string;
  request: { url: string; method: string; headers: Record<string, string>; postData?: string };
  responseErrorReason?: string;
  responseStatusCode?: number;
  responseHeaders?: Header[];
}

interface RequestingPage {
  contents: { getURL(): string };
  mainFrameId: string;
  mayNavigate(url: string): boolean;
  answerBlocking(message: PageMessage): Promise<unknown>;
}

/**
 * A header with several values becomes several entries of the same name, and one with an empty
 * list disappears.
 */
const listOf = (headers: Record<string, string | string[]>): Header[] =>
  Object.entries(headers).flatMap(([name, values]) => [values].flat().map((value) => ({ name, value })));

export async function interceptRequests(devtools: CDPSession, page: RequestingPage): Promise<void> {
  const cookiesOf = watchSetCookies(devtools);

  // The order decides who has a say: blocking messages skip every check, a navigation is asked
  // about before the hooks, and the hooks can still block an address of a registered scheme.
  async function onRequest({ requestId, request, ...paused }: PausedRequest): Promise<unknown> {
    const url = toShell(request.url);
    const fulfil = async (response: Response): Promise<unknown> =>
      devtools.send("Fetch.fulfillRequest", {
        requestId,
        responseCode: response.status,
        // The address of a scheme's page is told to nobody.
        responseHeaders: listOf({ ...Object.fromEntries(response.headers), "referrer-policy": "no-referrer" }),
        body: Buffer.from(await response.arrayBuffer()).toString("base64"),
      });

    if (new URL(url).pathname === BLOCKING_PATH)
      return fulfil(Response.json({ value: await page.answerBlocking(JSON.parse(request.postData ?? "")) }));
    const isNavigation = paused.resourceType === "Document" && paused.frameId === page.mainFrameId;
    // Asks only about the first address of a main frame's navigation; the redirects that follow it
    // pass.
    if (isNavigation && !paused.redirectedRequestId && !page.mayNavigate(url))
      return devtools.send("Fetch.failRequest", { requestId, errorReason: "Aborted" });
    const from = requesterOf(page, paused.frameId);
    if (await isBlocked(url, from))
      return devtools.send("Fetch.failRequest", { requestId, errorReason: "BlockedByClient" });
    if (schemes.has(schemeOf(url))) return fulfil(await net.fetch(url, { method: request.method }));

    const { Origin } = request.headers;
    // Chromium knows a scheme's page by its https origin, so the hooks and the server get the
    // shell's form instead.
    const given = { ...request.headers, ...(Origin && { Origin: toShell(Origin) }) };
    const headers = await headersToSend(url, given, from);
    // `interceptResponse` makes the request stop a second time, with its answer, which leads to
    // `onResponse`. The page doesn't notice a changed `url`.
    return devtools.send("Fetch.continueRequest", {
      requestId,
      headers: listOf(headers),
      interceptResponse: true,
      ...(playedAddress(url) !== url && { url: playedAddress(url) }),
    });
  }

  async function onResponse(paused: PausedRequest, url: string, responseCode: number): Promise<unknown> {
    let headers: ResponseHeaders = {};
    // Gathers repeated headers under one lower-case name, so two Vary lines become one list of
    // two. The destructuring below relies on the lower case.
    for (const { name, value } of paused.responseHeaders ?? []) (headers[name.toLowerCase()] ??= []).push(value);
    const cookies = await cookiesOf(paused.networkId, headersReceived.wants(url));
    headers = await headersToPassOn(url, { ...headers, ...(cookies.length > 0 && { "set-cookie": cookies }) });

    // Set-Cookie is taken out of the answer and stored by hand, before the answer goes on, so that
    // the page's next request can already carry the cookies.
    const { "set-cookie": toStore, "access-control-allow-origin": allowed = [], ...others } = headers;
    await storeCookies(url, toStore);
    // The allowed origin goes back to Chromium's form, or its comparison with the page's https
    // origin would fail. A "*" passes through unchanged.
    return devtools.send("Fetch.continueResponse", {
      requestId: paused.requestId,
      responseCode,
      responseHeaders: listOf({ ...others, "access-control-allow-origin": allowed.map(toChromium) }),
    });
  }

  // An answer names the address that it came from, which for a played origin isn't the one asked for.
  const asked = new Map<string, string>();
  function take(paused: PausedRequest): Promise<unknown> {
    const { requestId, responseStatusCode, responseErrorReason } = paused;
    // Neither a status nor an error means that the request hasn't been sent yet.
    if (responseStatusCode === undefined && !responseErrorReason) {
      if (playedAddress(paused.request.url) !== paused.request.url) asked.set(requestId, paused.request.url);
      return onRequest(paused);
    }
    const url = asked.get(requestId) ?? paused.request.url;
    // Each entry serves one answer; without this the map would grow with every request to a played
    // origin.
    asked.delete(requestId);
    // The connection failed, so there are no headers to change, and the error goes on to the page.
    if (responseStatusCode === undefined) return devtools.send("Fetch.continueRequest", { requestId });
    return onResponse(paused, url, responseStatusCode);
  }

  devtools.on("Fetch.requestPaused", (paused) => {
    take(paused).catch(async (error) => {
      // Most often the page has dropped the request or gone, and there is nothing left to fail.
      const failing = devtools.send("Fetch.failRequest", { requestId: paused.requestId, errorReason: "Failed" });
      // Warns only when the failing worked, since the request was then still there and the error
      // is a real one.
      if (await failing.catch(() => false)) console.warn("[stand-in] a request failed:", error);
    });
  });
  // Both come after the listeners above, so that no event is missed.
  await devtools.send("Network.enable");
  await devtools.send("Fetch.enable", { patterns: [{ urlPattern: "http*" }] });
}

function requesterOf({ contents, mainFrameId }: RequestingPage, frameId: string): Requester {
  // A frame inside the page gets a parent that isn't null, by which a hook can tell it from the
  // main frame.
  const frame = frameId === mainFrameId ? { url: contents.getURL(), parent: null } : { url: "", parent: {} };
  return { webContents: contents, frame, initiatorOrigin: "null" };
}

/** What a server sent as Set-Cookie is told apart from its answer: before it, after it, or for a cached one never. */
function watchSetCookies(
  devtools: CDPSession,
): (networkId: string | undefined, isWanted: boolean) => Promise<string[]> {
  const known = new Map<string | undefined, string[]>();
  devtools.on("Network.responseReceivedExtraInfo", ({ requestId, headers }) => {
    const [, lines] = Object.entries(headers).find(([name]) => name.toLowerCase() === "set-cookie") ?? [];
    // The protocol joins several cookies with line breaks. An answer without cookies is noted as
    // an empty list, which spares the wait below.
    known.set(requestId, lines?.split("\n") ?? []);
  });
  // Clears what nobody asked for, such as the cookies of answers that no hook wanted.
  devtools.on("Network.loadingFinished", ({ requestId }) => known.delete(requestId));

  return async (networkId, isWanted) => {
    if (!isWanted || networkId === undefined) return [];
    // Gives the event at least 100 * 5 ms = half a second to arrive, then goes on without cookies.
    for (let tries = 0; tries < 100 && !known.has(networkId); tries++) await pause(5);
    const cookies = known.get(networkId) ?? [];
    // The steps of a redirect share one network id, so the next one must not find these cookies.
    known.delete(networkId);
    return cookies;
  };
}
