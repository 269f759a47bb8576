import { isAppScheme } from "../config";
import { getCookie, removeCookie, SESSION_COOKIE, setCookie } from "./cookies";
import { transportErrorDetails } from "./failures";

/** A request of `apiFetch` that got no answer. */
export class NetworkError extends Error {
  override name = "NetworkError";
  readonly code = "request_failed";
  constructor(cause: unknown) {
    super(transportErrorDetails.request_failed, { cause });
  }
}

/** Sends a request to the API with the session's cookies. */
export async function sendToApi(address: string, request: RequestInit): Promise<Response> {
  const answer = await fetch(address, { credentials: "include", ...request });
  // The desktop application's pages never see the API's cookies, so the session also comes as an answer's header.
  const session = isAppScheme() && answer.headers.get(SESSION_COOKIE);
  if (session && session !== getCookie(SESSION_COOKIE)) setCookie(SESSION_COOKIE, session);
  return answer;
}

/**
 * Drops the session that a request was refused with, which sends the user to sign in. A late answer to a request of an
 * earlier session leaves the present one alone.
 */
export function dropRefusedSession(sent: Headers): void {
  if (sent.get(SESSION_COOKIE) === getCookie(SESSION_COOKIE)) removeCookie(SESSION_COOKIE);
}
