import { queryOptions, useQuery } from "@tanstack/react-query";
import type { QueryParams } from "../api/address";
import { apiClient } from "../api/api-client";
import { readRecord } from "../api/loose-values";
import { readPage } from "../api/page";
import { field, id as recordId, parse, readAnswer, record, text } from "../api/record";
import { patchQuery } from "../cache/patch";
import type { Brand, Tour } from "./brand";

type One<Record> = { data: Record };

const Named = record({ id: recordId, displayName: text });

/** A brand keeps all that the server sends; what every page shows of it is checked. */
const SentBrand = field((sent): Brand => ({ ...readRecord(sent), ...parse(Named, sent) }));

export const brandKeys = {
  all: ["brands"] as const,
  list: ["brands", "list"] as const,
  detail: (id: string) => ["brands", id] as const,
  associated: ["brands", "associated"] as const,
};

export async function getBrands(params?: QueryParams): Promise<One<Brand[]>> {
  const { data: body } = await apiClient.get("brands/", { params });
  return { data: readPage(SentBrand, body).rows };
}

export const getBrand = async (id: string) => readAnswer(SentBrand, await apiClient.get(`brands/${id}/`));

export const getEventBrand = async (eventId: string) =>
  readAnswer(SentBrand, await apiClient.get(`events/${eventId}/brand/`));

export const createBrand = async (attributes: object) =>
  (await apiClient.post<One<Brand>>("brands/", { data: { attributes } })).data.data;

export const updateBrand = async (id: string, attributes: object) =>
  (await apiClient.patch<One<Brand>>(`brands/${id}/`, { data: { id, attributes } })).data.data;

export const getTour = async (id: string) => (await apiClient.get<One<Tour>>(`tours/${id}/`)).data.data;

/** The brands that the user owns or administers. */
export async function getAssociatedBrandIds(): Promise<string[] | undefined> {
  const { data } = await apiClient.get<{ brands_ids?: (string | number)[] }>("/organizations/associated", {
    params: { "roles[]": ["admin", "owner"] },
  });
  return data.brands_ids?.map(String);
}

export const useBrands = () => useQuery({ queryKey: brandKeys.list, queryFn: async () => (await getBrands()).data });

/** A fresh copy reaches the list's entry too. */
export const brandQuery = (id: string) =>
  queryOptions({
    queryKey: brandKeys.detail(id),
    async queryFn() {
      const brand = await getBrand(id);
      patchQuery<Brand[]>(brandKeys.list, (all) => all?.map((each) => (each.id === id ? { ...each, ...brand } : each)));
      return brand;
    },
  });

export const useBrand = (id: string | undefined) => useQuery({ ...brandQuery(id ?? ""), enabled: !!id });

export const eventBrandQuery = (eventId: string) =>
  queryOptions({ queryKey: ["events", eventId, "brand"], queryFn: () => getEventBrand(eventId) });

export const tourQuery = (id: string) => queryOptions({ queryKey: ["tours", id], queryFn: () => getTour(id) });
