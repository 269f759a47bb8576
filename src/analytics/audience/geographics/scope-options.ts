/*
 * Supplies the choices for narrowing a brand's geographics: series, countries and cities in one
 * cached query, and venues through a source that can be searched. All four lists pass through the
 * same reader, which takes a rule for ids and turns raw entries into pairs of value and label.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import { field, readAnswer, record } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { OptionSource } from "@/kernel/pickers/SearchSelect";

interface GeographicsOption {
  value: string;
  label: string;
}

const trimmed = (value: unknown) => (typeof value === "string" ? value.trim() : "");
/**
 * Takes whole numbers from 1 up: "12" passes, while "0", "012" and "1.5" give "", which marks the
 * entry as unusable.
 */
const wholeId = (id: unknown) => (/^[1-9]\d*$/.test(readText(id) ?? "") ? String(id) : "");

/** Entries without a usable id or name are left out. */
const options = (valueOf: (id: unknown) => string) =>
  field((entries): GeographicsOption[] =>
    readList(entries).flatMap((entry) => {
      const { id, name, location } = readRecord(entry);
      // "Arena" with the location "Leeds" reads "Arena · Leeds"; without a location no separator
      // is left behind.
      const label = [name, location].map(trimmed).filter(Boolean).join(" · ");
      // The name is checked apart from the label, since a location alone would fill the label too.
      return valueOf(id) && trimmed(name) ? { value: valueOf(id), label } : [];
    }),
  );

/**
 * Cities are identified by any text that isn't blank, the other two by a whole number.
 */
export const ScopeOptions = record({
  scopeOptions: record({ series: options(wholeId), countries: options(wholeId), cities: options(trimmed) }),
});

/**
 * The lists count as fresh for five minutes, so opening the filter again within that time reuses
 * them.
 */
export const scopeOptionsQuery = (brandId: string) =>
  queryOptions({
    ...recordQuery({ path: `brands/${brandId}/relationships/geographics-scope-options/`, of: ScopeOptions }),
    staleTime: 5 * 60_000,
  });

const Venues = record({ venues: options(wholeId) });

/** Among which a chosen venue is looked up, since none can be asked for by its id. */
const MOST_VENUES = 500;

export function venueSource(brandId: string): OptionSource<GeographicsOption> {
  async function read(limit: number, search?: string) {
    const params = { limit, search };
    return readAnswer(Venues, await apiClient.get(`brands/${brandId}/relationships/geographics-venues/`, { params }));
  }
  // A chosen venue that isn't among those looked up still gets a label made from its id, such as
  // #42.
  return {
    key: ["brand-geographics-venues", brandId],
    // Asks for 25 venues at most and offers no further page, so the rest are reached by typing a
    // narrower text.
    search: async (text) => ({ options: (await read(25, text || undefined)).venues, hasMore: false }),
    find: async (id) =>
      (await read(MOST_VENUES)).venues.find(({ value }) => value === id) ?? { value: id, label: `#${id}` },
  };
}
