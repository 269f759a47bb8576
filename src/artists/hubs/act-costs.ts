/*
 * Reads what an act's trips, hotel stays and other items cost, words the price of a stay and saves
 * the amounts the team enters. The record definitions check the server's answer and give the
 * types. Reading, saving and refreshing share one path per booking, so a saved amount leads to the
 * costs and totals being read anew. Amounts are held in minor units throughout, and null stands
 * for "not known".
 */
import type { TFunction } from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { getFormat } from "@/kernel/format/useFormat";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { comma } from "@/kit/values/sentences";

const Rate = record({ rateCents: optional(number), currency: text });

/**
 * The version is sent back when the cost is saved, so a Trip must be passed on as it was read.
 */
const Trip = record({ id, label: text, direction: text, costCents: optional(number), currency: text, version: number });
export type Trip = Infer<typeof Trip>;

/**
 * May hold two rates at once, its own and that of the block; priceSource tells which one applies.
 */
const Stay = record({
  id,
  label: text,
  nights: number,
  rooms: number,
  /** "own" for a rate of this stay, "block" for that of the hotel block; else there is none yet. */
  priceSource: text,
  rateCents: optional(number),
  rateCurrency: text,
  blockRate: optional(Rate),
  version: number,
});
export type Stay = Infer<typeof Stay>;

const ActCosts = record({
  trips: list(Trip),
  stays: list(Stay),
  /** Such as a "per_diem". */
  others: list(record({ id, what: text, cents: number, currency: text })),
  /** All that is known, with the fee. */
  totals: list(record({ currency: text, cents: number })),
});
export type ActCosts = Infer<typeof ActCosts>;

const pathOf = (eventId: string, bookingId: string) => `event/${eventId}/talent-bookings/${bookingId}/costs`;

/**
 * The meta names the kinds of record whose changes bear on these costs, as a trip or a stay can
 * also be changed elsewhere in the workspace.
 */
export const actCostsQuery = (eventId: string, bookingId: string) => ({
  ...recordQuery({ path: pathOf(eventId, bookingId), of: ActCosts }),
  meta: { follows: ["talent_booking", "travel_reservation", "accommodation", "booking_cost"] },
});

/** "2 nights, 4 rooms · £90.00 a night" */
export function hotelCostSummary(
  { nights, rooms, priceSource, rateCents, rateCurrency, blockRate }: Omit<Stay, "id" | "label" | "version">,
  t: TFunction<"eventCosts">,
  locale: string,
): string {
  const { money } = getFormat(locale);
  // Both texts are prepared and priceSource picks one. A rate needs an amount and a currency, else
  // it is false and the "no rate" text is used, as it is for an unknown source. The check is
  // against null, so a rate of 0 still shows as a price.
  const rates: Record<string, string | false> = {
    own: rateCents !== null && !!rateCurrency && t("parts.ownRate", { amount: money(rateCents, rateCurrency) }),
    block:
      !!blockRate?.currency &&
      blockRate.rateCents !== null &&
      t("parts.blockRate", { amount: money(blockRate.rateCents, blockRate.currency) }),
  };
  const stay = [t("parts.nights", { count: nights }), t("parts.rooms", { count: rooms })].join(comma());
  return `${stay} · ${rates[priceSource] || t("parts.noRate")}`;
}

/**
 * A null amount is sent as null, not as 0, which keeps "no cost entered" apart from "free".
 */
interface EnteredCost {
  minor: number | null;
  currency: string;
}

/** What an act's trips and hotel rooms cost, as the team enters it. */
export function useActCostActions(eventId: string, bookingId: string, t: TFunction<"eventCosts">) {
  const path = pathOf(eventId, bookingId);
  // Shared by both writes. A 409 means that the version sent is no longer the current one, so
  // someone else has saved in between.
  const plan = {
    refreshes: { path },
    success: t("dialog.saved"),
    failure: { 409: t("errors.version_conflict"), 422: t("errors.invalid_amount"), otherwise: t("errors.generic") },
  };
  // Trips and stays differ only in the part of the path. The version goes along with the amount so
  // that the server can refuse a change based on old data.
  const save = (part: string, { version }: Trip | Stay, { minor, currency }: EnteredCost, attempt: Attempt) =>
    apiClient.patch(`${path}/${part}`, { amount_cents: minor, currency, expected_version: version }, attempt);
  return {
    setTravelCost: useWrite({
      ...plan,
      // The trip is split off to give the id and the version, and the rest is the cost itself.
      write: ({ trip, ...cost }: EnteredCost & { trip: Trip }, attempt) =>
        save(`trips/${trip.id}`, trip, cost, attempt),
    }),
    setRoomRate: useWrite({
      ...plan,
      write: ({ stay, ...cost }: EnteredCost & { stay: Stay }, attempt) =>
        save(`stays/${stay.id}`, stay, cost, attempt),
    }),
  };
}
