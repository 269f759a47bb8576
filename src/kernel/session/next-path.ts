import { toQueryText } from "../api/address";

/** The text when it is a path inside the application, else nothing. */
export function sanitizeNext(next: string | null | undefined): string | undefined {
  // A second slash, or a backslash that browsers read as one, would lead to another site.
  if (!next || !/^\/(?![/\\])/.test(next) || /[\\\p{Cc}]/u.test(next)) return undefined;
  const base = "https://inside.invalid";
  return URL.canParse(next, base) && new URL(next, base).origin === base ? next : undefined;
}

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
