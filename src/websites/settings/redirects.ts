// What may stand in a website's list of redirects. The local API holds to it too, so this needs nothing of the dashboard.

export interface Redirect {
  /** The old address, a path of the website. */
  from: string;
  to: string;
  /** The entry as the website keeps it, with whatever else is in it. */
  stored?: Record<string, unknown>;
}

type RedirectProblem = "incomplete" | "from" | "to" | "duplicate";

export const MOST_REDIRECTS = 100;

/** "/gigs/" and "/gigs" are one address; the home page's is empty. */
export const normalizeAddress = (address: string): string => address.trim().replace(/\/+$/, "");

const WEB_ADDRESS = /^https?:\/\/[^\s/?#]+\.[^\s/?#]+\S*$/i;

/** The path of the website that an address means; nothing for one elsewhere. */
function ownPath(address: string, site: string): string | undefined {
  const url = URL.canParse(address, site) ? new URL(address, site) : undefined;
  return url?.host === new URL(site).host ? normalizeAddress(url.pathname) : undefined;
}

type Targets = ReadonlyMap<string, string | undefined>;

/** Whether visitors would be sent round for ever. */
function leadsBack(start: string, targets: Targets): boolean {
  let at = targets.get(start);
  for (let step = 1; step < targets.size && at !== undefined && at !== start; step++) at = targets.get(at);
  return at === start;
}

/** The problems by the rows' places. `site` is the address at which the website opens. */
export function validateRedirects(
  rows: readonly Redirect[],
  site = "https://website.invalid",
): Map<number, RedirectProblem> {
  const problems = new Map<number, RedirectProblem>();
  const known = new Set<string>();
  const targets = new Map<string, string | undefined>();
  for (const [place, row] of rows.entries()) {
    const [from, to] = [row.from.trim(), row.to.trim()];
    const old = normalizeAddress(from);
    const isPath = old.startsWith("/") && !from.includes("?") && !from.startsWith("/__");
    const isTarget = (to.startsWith("/") || WEB_ADDRESS.test(to)) && !/\s/.test(to);
    if (!from && !to) continue;
    if (!from || !to) problems.set(place, "incomplete");
    else if (!isPath) problems.set(place, "from");
    else if (!isTarget) problems.set(place, "to");
    else if (known.has(old)) problems.set(place, "duplicate");
    else targets.set(ownPath(from, site) ?? "", ownPath(to, site));
    if (from && to) known.add(old);
  }
  for (const [place, { from }] of rows.entries()) {
    const path = ownPath(from, site);
    if (path && !problems.has(place) && leadsBack(path, targets)) problems.set(place, "to");
  }
  return problems;
}

/** The entries of a stored list that are redirects. */
export function readRedirects(stored: unknown): Redirect[] {
  const entries = (Array.isArray(stored) ? stored : []) as ({ from?: unknown; to?: unknown } | null)[];
  return entries.flatMap((entry) => {
    const { from, to } = entry ?? {};
    const isWhole = typeof from === "string" && from.trim() && typeof to === "string" && to.trim();
    return isWhole ? [{ from, to, stored: entry as Record<string, unknown> }] : [];
  });
}
