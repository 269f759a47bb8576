// Which of a brand's events a report covers.
import { useListAddress } from "@/kernel/lists/useListAddress";

export const GEOGRAPHICS_SCOPES = ["all", "series", "events", "venue", "city", "country"] as const;
export type GeographicsScope = (typeof GEOGRAPHICS_SCOPES)[number];

/** The scope, and what is picked for each: an id or a city's name, "" for nothing. */
export interface ScopeChoice {
  scope: GeographicsScope;
  series: string;
  events: readonly string[];
  venue: string;
  city: string;
  country: string;
}

/** A report's query: one of these, or none for all events. */
export type GeographicsScopeFilter = {
  event_ids?: number[];
  series_id?: number;
  venue_id?: number;
  event_city?: string;
  event_country_id?: number;
};

type LooseFilter = Partial<Record<keyof GeographicsScopeFilter, unknown>>;

export function normalizeGeographicsScope(loose: LooseFilter = {}): GeographicsScopeFilter {
  const eventIds = Array.isArray(loose.event_ids) ? loose.event_ids.map(Number).filter((id) => id > 0) : [];
  const city = typeof loose.event_city === "string" ? loose.event_city.trim() : "";
  if (eventIds.length) return { event_ids: eventIds };
  if (Number(loose.series_id) > 0) return { series_id: Number(loose.series_id) };
  if (Number(loose.venue_id) > 0) return { venue_id: Number(loose.venue_id) };
  if (city) return { event_city: city };
  return Number(loose.event_country_id) > 0 ? { event_country_id: Number(loose.event_country_id) } : {};
}

const WIRE_NAMES = {
  series: "series_id",
  events: "event_ids",
  venue: "venue_id",
  city: "event_city",
  country: "event_country_id",
} as const;

/** Null while the scope still needs its pick. The same events in any order give the same filter, and so one query. */
export function scopeFilterOf({ scope, ...picks }: ScopeChoice): GeographicsScopeFilter | null {
  if (scope === "all") return {};
  const pick = scope === "events" ? picks.events.toSorted() : picks[scope];
  const filter = normalizeGeographicsScope({ [WIRE_NAMES[scope]]: pick });
  return Object.keys(filter).length ? filter : null;
}

const EVERYTHING = { scope: "all", series: "", events: "", venue: "", city: "", country: "" };

/** The choice, kept in the address: `<GeographicsFilterBar {...scope.bar} />`, and `scope.filter` for the query. */
export function useGeographicsScope() {
  const { filters, setFilters } = useListAddress({ filters: EVERYTHING }).controls;
  const value: ScopeChoice = {
    ...filters,
    scope: GEOGRAPHICS_SCOPES.find((scope) => scope === filters.scope) ?? "all",
    events: filters.events.split(",").filter(Boolean),
  };
  const onChange = (next: ScopeChoice) => setFilters({ ...next, events: next.events.join() });
  return { scope: value.scope, filter: scopeFilterOf(value), bar: { value, onChange } };
}
