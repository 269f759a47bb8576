/*
 * Reads an event's ticket categories through a query and creates, renames and deletes them through
 * the API client. Each row is parsed down to an id and a name, and the name is all that a write
 * sends.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { field, id, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

const TicketCategory = record({ id, name: text });
export type TicketCategory = Infer<typeof TicketCategory>;

/** The answer is one resource whose attributes are the list. */
const Categories = field((data) => readList(readRecord(data).attributes).map((row) => parse(TicketCategory, row)));

/**
 * Without an event id the query stays disabled, so the path with "undefined" in it isn't fetched
 * on mount.
 */
export const useTicketCategories = (eventId: string | undefined) =>
  useQuery({ ...recordQuery({ path: `event/${eventId}/categories`, of: Categories }), enabled: !!eventId });

type Attributes = Pick<TicketCategory, "name">;

/**
 * Writes use the singular `category` in their path, while the list is read from `categories`.
 */
export const TicketCategoriesApi = {
  create: (eventId: string, attributes: Attributes, attempt?: Attempt) =>
    apiClient.post(`event/${eventId}/category`, { data: { attributes } }, attempt),
  update: (eventId: string, categoryId: string, attributes: Attributes, attempt?: Attempt) =>
    apiClient.put(`event/${eventId}/category/${categoryId}`, { data: { attributes } }, attempt),
  remove: (eventId: string, categoryId: string) => apiClient.delete(`event/${eventId}/category/${categoryId}`),
};
