import { anything, onlyTrue, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { isObject, readRecord, toNumberOr } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import {
  contentOf,
  field,
  flag,
  id,
  list,
  moment,
  number,
  optional,
  parse,
  readAnswer,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import { BookedSegment, OfferSlice, TravelPrice } from "./flights";
import { FoundHotel, Hotel, TravelMoney } from "./hotels";
import type { TravelPlace, TravelSearchRequest } from "./search-state";
import type { TravelHoldRequest } from "./travellers";

export const TRAVEL_TYPES = ["hotels", "flights"] as const;
export type TravelType = (typeof TRAVEL_TYPES)[number];

const HistoryEntry = record({ id: text, at: text, to: text, reason: text, actorName: text, actorId: text });
export type TravelHistoryEntry = Infer<typeof HistoryEntry>;

/** The states in which the provider is at work, and a page need only be left open. */
const WAITING = ["holding", "booking", "cancelling"];
const RESTING = ["held", "expired", "declined", "confirmed", "cancelled", "completed"];
export const isWaitingStatus = (status: string): boolean => WAITING.includes(status);
/** Whether nothing changes by itself. Nobody knows that of a state that we have no word for. */
export const isRestingStatus = (status: string): boolean => RESTING.includes(status);

const SentTravelBooking = record({
  bookingRef: id,
  status: text,
  /** Rises with every change on the server. */
  revision: number,
  bookedAt: moment,
  heldUntil: moment,
  /** Whether extra services can still be added. */
  canModify: flag,
  stay: optional(record({ checkIn: text, checkOut: text, roomName: text })),
  property: optional(Hotel),
  itinerary: list(BookedSegment),
  confirmationRef: text,
  airlineRef: text,
  price: optional(TravelPrice),
  /** The price has risen since it was held, and waits to be accepted. */
  priceChanged: flag,
  previousPrice: optional(TravelMoney),
  extras: list(record({ label: text, seat: flag, passengerIndex: number, serviceId: text })),
  passengers: list(record({ firstName: text, lastName: text })),
  serviceOptions: list(record({ serviceId: text, name: text, description: text, price: optional(TravelMoney) })),
  /** "none", "requested", "applied" or "failed". */
  servicesChangeState: text,
  servicesRecovery: anything,
  organisation: optional(record({ purpose: text, notes: text })),
  terms: anything,
  /** The newest first. */
  history: list(HistoryEntry),
});

/** Under a word of the platform's own, the history tells whether the price is held, or no longer. */
function stateOf({ status, history }: Infer<typeof SentTravelBooking>): string {
  if (isWaitingStatus(status) || isRestingStatus(status)) return status;
  const { reason = "" } =
    history.find(({ to, reason: each }) => to === status && /^(price|hold|booking|payment)_/.test(each)) ?? {};
  if (reason === "hold_expired") return "expired";
  return reason.startsWith("price_") ? "held" : status;
}

export const TravelBooking = field((value) => {
  const booking = parse(SentTravelBooking, value);
  const { name, address } = readRecord(value);
  return {
    ...booking,
    /** One of the words in `statusShort`; others may come. */
    status: stateOf(booking),
    /** The hotel may stand on the booking itself. */
    property: booking.property ?? (booking.stay && (name || address) ? parse(Hotel, value) : null),
  };
});
export type TravelBooking = Infer<typeof TravelBooking>;

/** A booking as it came: answers may hold a part of it, which is laid over the rest. */
export type SentBooking = Record<string, unknown>;
export const readBooking = (sent: SentBooking): TravelBooking => parse(TravelBooking, sent);

export const TravelBookingsPage = record({
  nextAfterId: text,
  canManage: onlyTrue,
  canBook: trueUnlessDenied,
  defaultCurrency: text,
  currencyOptions: list(text),
  currencyPreferenceKey: text,
});
export type TravelBookingsPage = Infer<typeof TravelBookingsPage> & { bookings: TravelBooking[] };

export const HotelHolder = record({ revision: number, firstName: text, lastName: text, email: text, phone: text });
export type HotelHolder = Infer<typeof HotelHolder>;

const Fare = record({
  offerRef: text,
  total: TravelMoney,
  refundable: flag,
  fareSummary: optional(
    record({
      family: text,
      changeable: field((value) => (typeof value === "boolean" ? value : null)),
      changeFee: optional(TravelMoney),
      seatsRemaining: optional(number),
    }),
  ),
  bags: anything,
  baggage: anything,
});
export type Fare = Infer<typeof Fare>;

const FoundFlight = record({
  id,
  slices: list(OfferSlice),
  fares: list(Fare),
  arrivesBeforeEvent: field((value) => (typeof value === "boolean" ? value : null)),
});
export type FoundFlight = Infer<typeof FoundFlight>;

const Found = record({
  /** When the prices stop to hold. */
  expiresAt: moment,
  /** Some offers couldn't be fetched. */
  partial: flag,
  hasMore: flag,
  hotels: list(FoundHotel),
  flights: list(FoundFlight),
  /** The ids of the flights by sort, where the server has an order of its own. */
  orders: field((value) => readRecord(value) as Partial<Record<string, string[]>>),
});
export type TravelOffers = Infer<typeof Found>;

export interface TravelPaymentAnswer extends SentBooking {
  payment?: { sdk_secret?: string };
  payment_environment?: string;
  payment_return_url?: string;
}

export const travelPath = (eventId: string, type: TravelType): string => `event/${eventId}/travel-bookings/${type}`;
const bookingPath = (eventId: string, type: TravelType, reference: string): string =>
  `${travelPath(eventId, type)}/${encodeURIComponent(reference)}`;

/** All that is read of an event's travel of one type lies below this key. */
export const travelQueryRoot = (eventId: string, type: TravelType): string[] => keyOfPath(travelPath(eventId, type));

/** The user may not see this event's travel, or not any more. */
export const isTravelAccessError = (failure: unknown): boolean => [403, 404].includes(failureStatus(failure) ?? 0);

const sentBooking = ({ data }: { data: unknown }): SentBooking => readRecord(contentOf(data));

type Carried = Pick<Attempt, "headers">;

export const travelClient = {
  async list(eventId: string, type: TravelType, after: string | null, signal: AbortSignal, status?: string) {
    const params = { ...(after && { after }), ...(status && { status }) };
    const { data } = await apiClient.get<unknown>(travelPath(eventId, type), { params, signal });
    const { rows, meta } = readPage(TravelBooking, data, "bookings");
    return { ...parse(TravelBookingsPage, meta), bookings: rows };
  },
  detail: async (eventId: string, type: TravelType, reference: string, signal: AbortSignal) =>
    sentBooking(await apiClient.get(bookingPath(eventId, type, reference), { signal })),
  action: async (
    eventId: string,
    type: TravelType,
    reference: string,
    action: string,
    body: object,
    carried?: Carried,
  ) => sentBooking(await apiClient.post(`${bookingPath(eventId, type, reference)}/${action}`, body, carried)),
  payment: async (eventId: string, type: TravelType, reference: string): Promise<TravelPaymentAnswer> =>
    sentBooking(await apiClient.post(`${bookingPath(eventId, type, reference)}/payment`)),
  holder: async (eventId: string, reference: string, signal: AbortSignal) =>
    readAnswer(HotelHolder, await apiClient.get(`${bookingPath(eventId, "hotels", reference)}/holder`, { signal })),
  amendHolder: async (eventId: string, reference: string, body: object, carried: Carried) =>
    readAnswer(
      HotelHolder,
      await apiClient.patch(`${bookingPath(eventId, "hotels", reference)}/holder`, body, carried),
    ),
  async destinations(eventId: string, type: TravelType, term: string, signal: AbortSignal): Promise<TravelPlace[]> {
    const { data } = await apiClient.get<unknown>(`${travelPath(eventId, type)}/destinations`, {
      params: { term },
      signal,
    });
    return readPage(record({ id, name: text, code: text }), data).rows;
  },
  search: async (eventId: string, type: TravelType, request: TravelSearchRequest, signal: AbortSignal) =>
    readAnswer(Found, await apiClient.post(`${travelPath(eventId, type)}/search`, request, { signal })),
  hold: async (eventId: string, type: TravelType, request: TravelHoldRequest, attempt: Carried) =>
    readBooking(sentBooking(await apiClient.post(`${travelPath(eventId, type)}/holds`, request, attempt))),
  /** The booking that an attempt to hold a price has made. */
  heldBy: async (eventId: string, type: TravelType, key: string, signal: AbortSignal) =>
    readBooking(sentBooking(await apiClient.get(`${travelPath(eventId, type)}/holds/${key}`, { signal }))),
};

/** A late answer never takes the place of a newer copy. */
export function keepNewerRevision<Copy extends object>(held: Copy | undefined, incoming: Copy): Copy {
  const revisionOf = (copy: object) => toNumberOr(readRecord(copy).revision, -1);
  return held && isObject(held) && revisionOf(held) > revisionOf(incoming) ? held : incoming;
}
