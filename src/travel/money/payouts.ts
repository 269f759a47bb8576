import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { contentOf, flag, id, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { readPage } from "@/kernel/api/page";
import { readRecord } from "@/kernel/api/loose-values";
import { queryClient } from "@/kernel/cache/query-client";

const TravelPayout = record({
  id,
  /** Shown as it is sent. */
  amount: text,
  currency: text,
  status: text,
  /** Nothing is added to it any more. */
  sealed: flag,
  revision: number,
  createdAt: text,
});
export type TravelPayout = Infer<typeof TravelPayout>;

const TravelPayoutItem = record({
  eventId: optional(text),
  eventName: optional(text),
  /** "organisation" for what a team has booked for itself. */
  bookingChannel: text,
  bookingType: text,
  bookingRef: optional(text),
  amount: text,
  currency: text,
});
type TravelPayoutItem = Infer<typeof TravelPayoutItem>;

const payoutsPath = (brandId: string): string => `brand/${encodeURIComponent(brandId)}/travel-payouts`;

const payoutsKey = (actorId: string, brandId: string) => ["travel-payouts", actorId, brandId];

const receiptKey = (actorId: string, brandId: string, payoutId: string) => [
  ...payoutsKey(actorId, brandId),
  "receipt",
  payoutId,
];

/** The newest copy that was seen of a payout: a page that was read earlier or comes later never shows an older one. */
export function newestPayout(actorId: string, brandId: string, payout: TravelPayout): TravelPayout {
  const known = queryClient.getQueryData<TravelPayout>(receiptKey(actorId, brandId, payout.id));
  return known && known.revision >= payout.revision ? known : payout;
}

export function keepPayoutReceipt(actorId: string, brandId: string, payout: TravelPayout): TravelPayout {
  const key = receiptKey(actorId, brandId, payout.id);
  const newest = newestPayout(actorId, brandId, payout);
  queryClient.setQueryDefaults(key.slice(0, -1), { gcTime: Infinity });
  if (newest === payout) queryClient.setQueryData(key, payout);
  return newest;
}

interface PayoutFilters {
  status?: string;
  currency?: string;
}

/** The pages of a brand's payouts. */
export const payoutPages = (actorId: string, brandId: string, filters: PayoutFilters) => ({
  queryKey: [...payoutsKey(actorId, brandId), "list", filters],
  async fetchPage(before: string | undefined, signal: AbortSignal) {
    const answer = await apiClient.get(payoutsPath(brandId), { params: { before, ...filters }, signal });
    const { rows, nextCursor } = readPage(TravelPayout, answer.data);
    return { rows: rows.map((payout) => keepPayoutReceipt(actorId, brandId, payout)), nextCursor };
  },
});

/** The bookings that a payout includes, with the payout as it is by then. */
export const payoutItemPages = (actorId: string, brandId: string, payoutId: string) => ({
  queryKey: [...payoutsKey(actorId, brandId), "items", payoutId],
  async fetchPage(after: string | undefined, signal: AbortSignal) {
    const answer = await apiClient.get(`${payoutsPath(brandId)}/${encodeURIComponent(payoutId)}/items`, {
      params: { after },
      signal,
    });
    const { rows, nextCursor } = readPage(TravelPayoutItem, answer.data);
    const payout = parse(TravelPayout, readRecord(contentOf(answer.data)).payout);
    return { rows, nextCursor, payout: keepPayoutReceipt(actorId, brandId, payout) };
  },
});

/** Where a booking can be looked at: its own page, or else the event's figures. */
export function travelPayoutLink({
  eventId,
  bookingChannel,
  bookingRef,
  bookingType,
}: Pick<TravelPayoutItem, "eventId" | "bookingChannel" | "bookingRef" | "bookingType">): string | undefined {
  if (!eventId) return undefined;
  const list = { hotel: "hotels", flight: "flights" }[bookingType];
  return bookingChannel === "organisation" && bookingRef && list
    ? `/event/${eventId}/travel/${list}/${encodeURIComponent(bookingRef)}`
    : `/event/${eventId}/performance`;
}

/** The key of a payout's state among the texts. */
export const payoutState = ({ status, sealed }: Pick<TravelPayout, "status" | "sealed">): string =>
  status === "pending" && !sealed ? "preparing" : status;

export const payoutFailure = (failure: unknown): string =>
  ({ 403: "accessDenied", 404: "notFound", 422: "invalidFilters" })[failureStatus(failure) ?? 0] ?? "requestFailed";
