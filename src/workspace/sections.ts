/** In the order of the section list. */
const KEYS = [
  "dashboard",
  "autopilot",
  "inbox",
  "meetings",
  "artists",
  "crew",
  "production",
  "stages",
  "schedule",
  "timeline",
  "accommodation",
  "travel",
  "sponsors",
  "volunteers",
  "press",
  "accessibility",
  "nda_signatures",
  "budget",
  "tasks",
  "documents",
  "films",
  "jury",
  "submissions",
  "cfp",
  "exhibitors",
  "photo_ops",
  "autographs",
  "tasting_flights",
  "allocations",
  "compliance",
  "advancing",
  "run_of_show",
  "day_sheets",
  "show_day",
  "rota",
  "incidents",
  "risks",
  "lineup",
  "passes",
  "organisations",
  "messages",
  "contracts",
  "vendors",
  "site_map",
  "kit",
  "lost_property",
  "meals",
  "approvals",
  "feedback",
  "hire_list",
  "arrivals",
  "desks",
  "networking",
] as const;

/**
 * The union comes straight from KEYS, and `as const` there keeps the literals; without it this
 * type would widen to string and a mistyped key would pass.
 */
export type SectionKey = (typeof KEYS)[number];

export const DEFAULT_TAB: SectionKey = "dashboard";

/**
 * A key without an entry takes its own name with hyphens, as run_of_show gives "run-of-show". Once
 * a key has an entry, its plain form no longer matches through TAB_SLUGS: "show-day" still opens
 * show_day because LEGACY_SLUGS lists it.
 */
const OWN_SLUGS: Partial<Record<SectionKey, string>> = {
  dashboard: "today",
  cfp: "applications",
  compliance: "licences",
  show_day: "now-and-next",
  rota: "shifts",
  lineup: "public-line-up",
  passes: "accreditation",
  organisations: "outside-teams",
  vendors: "traders",
  hire_list: "hire-and-shopping",
};

/** The last step of each section's address. */
export const TAB_SLUGS = Object.fromEntries(
  KEYS.map((key) => [key, OWN_SLUGS[key] ?? key.replaceAll("_", "-")]),
) as Record<SectionKey, string>;

/** Older addresses still lead to what took their place. */
const LEGACY_SLUGS = new Map<string, { key: SectionKey; view?: string }>([
  ["dashboard", { key: "dashboard" }],
  ["passes", { key: "passes" }],
  ["vendors", { key: "vendors" }],
  ["show-day", { key: "show_day" }],
  ["rota", { key: "rota" }],
  ["organisations", { key: "organisations" }],
  ["lineup", { key: "lineup" }],
  ["compliance", { key: "compliance" }],
  ["deliveries", { key: "arrivals", view: "bookings" }],
  ["gate", { key: "arrivals", view: "gate" }],
  ["cfp", { key: "cfp" }],
  ["films", { key: "cfp" }],
  ["submissions", { key: "cfp" }],
  ["jury", { key: "cfp" }],
  ["photo-ops", { key: "schedule" }],
  ["autographs", { key: "schedule" }],
  ["tasting-flights", { key: "schedule" }],
  ["allocations", { key: "passes" }],
]);

/**
 * The older slugs are asked first, so "films" and "jury" open cfp although both are also keys with
 * slugs of their own. Keys themselves don't count: "run_of_show" matches nothing and gives
 * undefined, as does a missing slug.
 */
export const tabFromSlug = (slug?: string): SectionKey | undefined =>
  LEGACY_SLUGS.get(slug ?? "")?.key ?? KEYS.find((key) => TAB_SLUGS[key] === slug);

/** Where an older slug leads, relative to the workspace's address; null for a current one. */
export function legacySlugRedirect(slug?: string, query?: string): string | null {
  // No redirect target is itself listed in LEGACY_SLUGS, so following the result once ends at an
  // address for which this returns null. Keep it so when adding entries, or a redirect could loop.
  const meant = LEGACY_SLUGS.get(slug ?? "");
  if (!meant) return null;
  const params = new URLSearchParams(query);
  // A view in the query outranks the entry's own: "gate" with "?view=log" stays on log, and
  // without a query becomes "arrivals?view=gate". Other parameters are carried along.
  if (meant.view && !params.has("view")) params.set("view", meant.view);
  return withQuery(TAB_SLUGS[meant.key], params);
}

/**
 * Leaves out the question mark when there are no parameters; turning them into text also encodes
 * their values.
 */
const withQuery = (address: string, params: URLSearchParams) => (params.size ? `${address}?${params}` : address);

/** The address of a section: `sectionAddress(eventId, "arrivals", { view: "gate" })`. */
export const sectionAddress = (eventId: string, key: SectionKey, query: Record<string, string> = {}): string =>
  withQuery(`/event/${eventId}/management/${TAB_SLUGS[key]}`, new URLSearchParams(query));

/** The given sections, in the order of the section list. */
export const inSectionOrder = (keys: ReadonlySet<SectionKey>): SectionKey[] => KEYS.filter((key) => keys.has(key));
