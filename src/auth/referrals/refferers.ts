/*
 * Reads an event's referrals, and checks or updates a brand referral by its token. Callers get the
 * inner data of the answer.
 */
import { apiClient } from "@/kernel/api/api-client";

type Answer = { data?: unknown } | undefined;

/**
 * An answer without data becomes an empty object here, whereas post gives undefined.
 */
export const getEventReferrals = async (eventId: string): Promise<unknown> =>
  (await apiClient.get<Answer>(`/events/${eventId}/relationships/referrals/`)).data?.data ?? {};

const post = async (step: string, token: string, body?: object): Promise<unknown> =>
  (await apiClient.post<Answer>(`brands/referrals/${step}?token=${encodeURIComponent(token)}`, body)).data?.data;

export const checkBrandReferral = (token: string) => post("check", token);

export const updateBrandReferral = (token: string, customer_id: string | undefined, brand_id: string) =>
  post("update", token, { data: { attributes: { customer_id, brand_id } } });
