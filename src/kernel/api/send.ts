import { getCookie, removeCookie, SESSION_COOKIE, setCookie } from "./cookies";
import { DEADLINE_MS, takeEarlyAnswer } from "./early-answers";
import { transportErrorDetails, wordsForFailures } from "./failures";
import { toNumberOr } from "./loose-values";

/** A request that got no answer from the API. */
export class NetworkError extends Error {
  override name = "NetworkError";
  readonly code = "request_failed";
  constructor(
    cause: unknown,
    /** It can't have changed anything: it only asked for something, or there was no connection to send it by. */
    readonly isHarmless: boolean,
  ) {
    super(transportErrorDetails.request_failed, { cause });
  }
}

/** Sends a request to the API with the session's cookies. */
export async function sendToApi(address: string, request: RequestInit): Promise<Response> {
  const answer = await (takeEarlyAnswer(address, request) ?? fetch(address, { credentials: "include", ...request }));
  const session = answer.headers.get(SESSION_COOKIE);
  if (session) keepSession(session, new Headers(request.headers).get(SESSION_COOKIE));
  return answer;
}

/**
 * Pages don't see the cookies of an API on another host, so the session also comes as an answer's header. A late answer
 * to a request of an earlier session would sign somebody in again who has signed out.
 */
function keepSession(session: string, sent: string | null): void {
  const present = getCookie(SESSION_COOKIE) ?? null;
  if (session !== present && sent === present) setCookie(SESSION_COOKIE, session);
}

const MOST_PATIENCE_MS = 10_000;

/** A server under load says when to ask again. Pages do so by themselves: whoever reads one can't know that. */
async function askPatiently(address: string, request: RequestInit): Promise<Response> {
  const answer = await sendToApi(address, request);
  const after = answer.headers.get("Retry-After") ?? "";
  // Seconds, or a date.
  const wait = toNumberOr(after, (Date.parse(after) - Date.now()) / 1000) * 1000;
  if (answer.status !== 429 || !(wait > 0) || (request.method ?? "GET") !== "GET") return answer;
  await new Promise((resolve) => setTimeout(resolve, Math.min(wait, MOST_PATIENCE_MS)));
  return sendToApi(address, request);
}

export interface Question extends RequestInit {
  /** Milliseconds, for work that is known to take long; false for no limit. */
  deadline?: number | false;
  /** How a successful answer is read: "raw" leaves it to the caller. A refusal is always read as JSON. */
  read?: "json" | "text" | "blob" | "raw";
}

/** Sends a request and reads its answer in time. Rejects with a `NetworkError`, or as the caller's signal says. */
export async function askApi(address: string, { deadline, read = "json", signal, ...request }: Question) {
  const isLong = read === "blob" || read === "raw" || request.body instanceof FormData || request.body instanceof Blob;
  const limit = deadline ?? (!isLong && DEADLINE_MS);
  // Where the line drops later, the request may have arrived.
  const isHarmless = (request.method ?? "GET") === "GET" || globalThis.navigator?.onLine === false;
  const clock = new AbortController();
  const timer = limit ? setTimeout(() => clock.abort(), limit) : undefined;
  try {
    const either = signal ? AbortSignal.any([signal, clock.signal]) : clock.signal;
    const answer = await askPatiently(address, { ...request, signal: either });
    if (!answer.ok) await wordsForFailures();
    return { answer, body: await readBody(answer, answer.ok ? read : "json") };
  } catch (cause) {
    if (signal?.aborted) throw cause;
    await wordsForFailures();
    throw new NetworkError(cause, isHarmless);
  } finally {
    clearTimeout(timer);
  }
}

/**
 * A Wi-Fi portal or a proxy answers every request with a page of its own and the status 200. That is no answer, unlike a
 * page that is sent as a file, such as a signed contract.
 */
async function readBody(answer: Response, read: Question["read"]): Promise<unknown> {
  if (read === "blob" || read === "raw") {
    const isPage = answer.headers.get("Content-Type")?.startsWith("text/html");
    const isFile = answer.headers.get("Content-Disposition")?.startsWith("attachment");
    if (isPage && !isFile) throw new Error("A web page came as the answer.");
    return read === "blob" ? answer.blob() : undefined;
  }
  const text = await answer.text();
  if (read === "text" || !text) return text || undefined;
  try {
    return JSON.parse(text);
  } catch (cause) {
    // A plain word, such as "OK", is an answer.
    if (answer.ok && /^\s*[<{[]/.test(text)) throw cause;
    return text;
  }
}

/**
 * Drops the session that a request was refused with, which sends the user to sign in. A late answer to a request of an
 * earlier session leaves the present one alone.
 */
export function dropRefusedSession(sent: Headers): void {
  if (sent.get(SESSION_COOKIE) === getCookie(SESSION_COOKIE)) removeCookie(SESSION_COOKIE);
}
