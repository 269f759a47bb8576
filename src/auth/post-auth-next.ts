import { sanitizeNext } from "@/kernel/session/next-path";

/** Where to go once signed in: the query's `next` when it lies inside the application. */
export function readPostAuthNext(search = location.search, fallback = "/"): string {
  return sanitizeNext(new URLSearchParams(search).get("next")) ?? fallback;
}

/** Carries the query's `next` onto a link of the sign-in and sign-up pages; one that the link has already wins. */
export function withPostAuthNext(destination: string, search = location.search): string {
  const next = readPostAuthNext(search, "");
  if (!next) return destination;
  const [, path, query, fragment = ""] = /^([^?#]*)\??([^#]*)(#.*)?$/s.exec(destination) ?? [];
  const params = new URLSearchParams(query);
  if (!params.has("next")) params.set("next", next);
  return `${path}?${params}${fragment}`;
}

export function buildSignInUrl({ token, returnTo }: { token?: string | null; returnTo: string }): string {
  const invitation = token ? `invitationToken=${encodeURIComponent(token)}&` : "";
  return `/signin?${invitation}next=${encodeURIComponent(returnTo)}`;
}

export function signInUrlForLocation({ pathname, search }: { pathname: string; search: string }): string {
  return buildSignInUrl({ token: new URLSearchParams(search).get("token"), returnTo: pathname + search });
}

/** The invitation that is being accepted, to be spread into a sign-in request. */
export function invitationTokenOf(search: string): { invitationToken?: string } {
  const invitationToken = new URLSearchParams(search).get("invitationToken");
  return invitationToken ? { invitationToken } : {};
}
