import { apiClient, type ClientAnswer } from "@/kernel/api/api-client";

/**
 * Posts for a visitor who may not be signed in, so that a 401 is this request's own failure. Tokens travel in the body,
 * where no server's log of addresses keeps them.
 */
export const postAttributes = <Body>(path: string, attributes: object): Promise<ClientAnswer<Body>> =>
  apiClient.post<Body>(path, { data: { attributes } }, { skipUnauthorizedRedirect: true });
