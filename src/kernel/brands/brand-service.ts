/*
 * Reads and writes brands and tours through the API client, and describes the queries that cache
 * them. Answers pass through the `Brand` or `Tour` schema, so callers get records and not raw
 * bodies. The plain functions leave the query cache alone: their results land there through the
 * query options below or through whoever called them. Both routes meet in `brandKeys`, so a patch
 * or refresh has to use the key that the query stores under.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import type { QueryParams } from "../api/address";
import { apiClient } from "../api/api-client";
import { readPage } from "../api/page";
import { readAnswer, readSaved } from "../api/record";
import { readWhole } from "../api/whole-list";
import { patchQuery } from "../cache/patch";
import type { Attempt } from "../form/useWrite";
import { Brand, Tour } from "./brand";

/**
 * TanStack Query matches keys by their beginning: refreshing `all` reaches the other three, while
 * refreshing `list` leaves ["brands", "7"] alone.
 */
export const brandKeys = {
  all: ["brands"] as const,
  list: ["brands", "list"] as const,
  detail: (id: string) => ["brands", id] as const,
  associated: ["brands", "associated"] as const,
};

export async function getBrands(params?: QueryParams): Promise<{ data: Brand[] }> {
  const { data: body } = await apiClient.get("brands/", { params });
  return { data: readPage(Brand, body).rows };
}

export const getBrand = async (id: string) => readAnswer(Brand, await apiClient.get(`brands/${id}/`));

const getEventBrand = async (eventId: string) => readAnswer(Brand, await apiClient.get(`events/${eventId}/brand/`));

export const createBrand = async (attributes: object, attempt?: Attempt) =>
  readAnswer(Brand, await apiClient.post("brands/", { data: { attributes } }, attempt));

export async function updateBrand(id: string, attributes: object): Promise<Brand> {
  const answer = await apiClient.patch(`brands/${id}/`, { data: { id, attributes } });
  // Where `readSaved` gets no brand from the answer, a second request reads it. A failure of that
  // read rejects the update too.
  return readSaved(Brand, answer, undefined) ?? getBrand(id);
}

export const getTour = async (id: string) => readAnswer(Tour, await apiClient.get(`tour/${id}`));

/** The brands that the user owns or administers. */
async function getAssociatedBrandIds(): Promise<string[] | undefined> {
  const { data } = await apiClient.get<{ brands_ids?: (string | number)[] }>("/organizations/associated", {
    params: { "roles[]": ["admin", "owner"] },
  });
  return data.brands_ids?.map(String);
}

export const administeredBrandsQuery = queryOptions({
  queryKey: brandKeys.associated,
  // A query function may not resolve to undefined, so an answer without `brands_ids` becomes an
  // empty list.
  queryFn: async () => (await getAssociatedBrandIds()) ?? [],
});

export const useBrands = () =>
  useQuery({
    queryKey: brandKeys.list,
    queryFn: () => readWhole({ of: Brand, ask: (params) => apiClient.get("brands/", { params }) }),
  });

/** A fresh copy reaches the list's entry too. */
export const brandQuery = (id: string) =>
  queryOptions({
    queryKey: brandKeys.detail(id),
    meta: { saysWhoMay: true },
    async queryFn() {
      const brand = await getBrand(id);
      // The fresh fields go over the old entry, so those that only the list sent survive. A brand
      // missing from the list isn't added.
      patchQuery<Brand[]>(brandKeys.list, (all) => all?.map((each) => (each.id === id ? { ...each, ...brand } : each)));
      return brand;
    },
  });

/**
 * Hooks can't be called conditionally, so a missing id disables the query instead of skipping it.
 */
export const useBrand = (id: string | undefined) => useQuery({ ...brandQuery(id ?? ""), enabled: !!id });

export const eventBrandQuery = (eventId: string) =>
  queryOptions({ queryKey: ["events", eventId, "brand"], queryFn: () => getEventBrand(eventId) });

export const tourQuery = (id: string) =>
  queryOptions({ queryKey: ["tours", id], meta: { saysWhoMay: true }, queryFn: () => getTour(id) });
