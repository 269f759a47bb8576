import { apiClient, dropEndedSession, type ClientAnswer } from "@/kernel/api/api-client";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { isPassingFailure } from "@/kernel/api/failures";

/**
 * Posts for a visitor who may not be signed in, so that a 401 is this request's own failure. Whoever's session has ended
 * counts as a visitor, too, and may be refused for anything: the page then has to know that they are none.
 */
export async function postAsVisitor<Body>(path: string, body: object): Promise<ClientAnswer<Body>> {
  const session = getCookie(SESSION_COOKIE);
  try {
    return await apiClient.post<Body>(path, body, { skipUnauthorizedRedirect: true });
  } catch (failure) {
    if (session && !isPassingFailure(failure)) await dropEndedSession(new Headers({ [SESSION_COOKIE]: session }));
    throw failure;
  }
}

/** Tokens travel in the body, where no server's log of addresses keeps them. */
export const postAttributes = <Body>(path: string, attributes: object): Promise<ClientAnswer<Body>> =>
  postAsVisitor(path, { data: { attributes } });
