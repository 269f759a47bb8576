import { toOwnPath } from "@/kit/values/web-address";
import { toQueryText } from "../api/address";

/** The text when it is a path inside the application, else nothing. */
export const sanitizeNext = (next: string | null | undefined): string | undefined => toOwnPath(next) ?? undefined;

/** The query that the sign-in pages hand on: where to go afterwards, and the invitation that is being accepted. */
export function buildAuthQuery(
  query: string | Record<string, string | undefined> | null | undefined,
  { fallbackNext = "/" } = {},
): string {
  const given = typeof query === "string" ? Object.fromEntries(new URLSearchParams(query)) : (query ?? {});
  const { next, token, invitationToken } = given;
  return toQueryText({
    next: next || fallbackNext || "/",
    token: token || undefined,
    invitationToken: invitationToken || undefined,
  });
}
