import type { TFunction } from "i18next";
import { shiftClock } from "@/kernel/format/wall-clock";
import type { Position } from "./hotels";

export interface TravelPlace {
  id: string;
  name: string;
  /** An airport's. */
  code?: string;
}

interface Party {
  adults: number;
  /** Null for an age that isn't chosen yet. */
  childrenAges: (number | null)[];
}

/** What the search form holds. Days are those of check-in and check-out, or of the flights there and back. */
export interface TravelSearchState {
  outbound: string;
  inbound: string;
  oneWay: boolean;
  origin: TravelPlace | null;
  destination: TravelPlace | null;
  /** Null for a search around the event's venue. */
  hotelDestination: TravelPlace | null;
  rooms: Party[];
  passengers: Party & { infants: number };
  cabin: string;
  currency: string;
  nationality: string;
  /** In kilometres. */
  radius: number;
}

/** The longest stay that can be booked at once, in nights. */
const STAY_LIMIT = 30;
export const CABINS = ["ECONOMY", "PREMIUM_ECONOMY", "BUSINESS", "FIRST"] as const;
export const CHILD_AGES = Array.from({ length: 18 }, (_, age) => age);

const dayAfter = (day: string, days = 1) => shiftClock(day, { days });

/** The nights between two days; 0 or less for a check-out that isn't later, NaN without a day. */
export const nightsBetween = (checkIn: string, checkOut: string): number =>
  Math.round((Date.parse(checkOut) - Date.parse(checkIn)) / 86_400_000);

export function initialTravelSearch(
  isHotel: boolean,
  earliest: string,
  currency: string,
  firstDay: string,
  lastDay: string,
): TravelSearchState {
  const eve = firstDay && dayAfter(firstDay, -1);
  const outbound = eve && eve >= earliest ? eve : dayAfter(earliest);
  const back = dayAfter(lastDay || firstDay);
  let inbound = back > outbound ? back : isHotel ? dayAfter(outbound) : "";
  if (isHotel && nightsBetween(outbound, inbound) > STAY_LIMIT) inbound = dayAfter(outbound, STAY_LIMIT);
  return {
    outbound,
    inbound,
    oneWay: !isHotel && !inbound,
    origin: null,
    destination: null,
    hotelDestination: null,
    rooms: [{ adults: 1, childrenAges: [] }],
    passengers: { adults: 1, childrenAges: [], infants: 0 },
    cabin: CABINS[0],
    currency,
    nationality: "",
    radius: 10,
  };
}

/** What keeps the search back, in words; null when it may run. */
export function validateTravelSearch(
  isHotel: boolean,
  state: TravelSearchState,
  venue: Position | null,
  t: TFunction<"organisationTravel">,
): string | null {
  const { outbound, inbound, oneWay, origin, destination, hotelDestination, rooms, passengers } = state;
  const lacksAge = ({ childrenAges }: Party) => childrenAges.includes(null);
  if (isHotel) {
    const nights = nightsBetween(outbound, inbound);
    if (!(nights > 0)) return t("searchBar.chooseDates");
    if (nights > STAY_LIMIT) return t("searchBar.stayTooLong", { count: STAY_LIMIT });
    if (!hotelDestination && !venue) return t("searchBar.choosePlace");
    return rooms.some(lacksAge) ? t("guests.ageRequired") : null;
  }
  if (!origin || !destination) return t("searchBar.chooseAirports");
  if (!outbound || (!oneWay && !inbound)) return t("searchBar.chooseDates");
  return lacksAge(passengers) ? t("guests.ageRequired") : null;
}

const partyBody = ({ adults, childrenAges }: Party) => ({ adults, children_ages: childrenAges });

export type TravelSearchRequest = Record<string, unknown>;

export function toSearchRequest(isHotel: boolean, state: TravelSearchState): TravelSearchRequest {
  const { outbound, inbound, oneWay, currency, nationality, hotelDestination, radius, passengers, cabin } = state;
  if (isHotel)
    return {
      check_in: outbound,
      check_out: inbound,
      currency,
      ...(nationality && { guest_nationality: nationality }),
      occupancies: state.rooms.map(partyBody),
      radius_km: radius,
      ...(hotelDestination && { place_id: hotelDestination.id }),
    };
  const codeOf = (place: TravelPlace | null) => place?.code || place?.id;
  return {
    origin: codeOf(state.origin),
    destination: codeOf(state.destination),
    outbound_date: outbound,
    return_date: oneWay ? "" : inbound,
    currency,
    cabin,
    passengers: { ...partyBody(passengers), infants: passengers.infants },
  };
}
