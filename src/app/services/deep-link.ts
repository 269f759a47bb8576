/** What only the sign-in may bring into the application. */
const DROPPED_PARAMETERS = ["code_verifier", "access_token", "id_token", "session"];

/** The place in the dashboard that an address of the application's scheme names; nothing where it names none. */
export function deepLinkTarget(address: string): string | undefined {
  const url = URL.parse(address);
  if (!url || url.host === "oauth") return undefined;
  // Several slashes at its start would make the path another site's address.
  const path = `${url.host === "-" ? "" : url.host}/${url.pathname}`
    .split(/[/\\]+/)
    .filter(Boolean)
    .join("/");
  if (!path) return undefined;
  const query = new URLSearchParams(url.search);
  for (const name of DROPPED_PARAMETERS) query.delete(name);
  return `/${path}${query.size ? `?${query}` : ""}`;
}
