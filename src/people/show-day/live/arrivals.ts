/*
 * Turns travel reservations into a sorted list of arrivals for one day. Journeys are filtered,
 * reduced to what a row needs, then kept by their moment and put in order.
 */
import type { TravelReservation } from "@/travel/travel-reservations";
import { workDayOf, type ShowDay } from "../show-days";

interface Arrival {
  id: string;
  /** Both on the clocks where it happens. */
  pickupAt: string | null;
  /**
   * The best time known for the last segment: the actual one before the estimated, the estimated
   * before the scheduled. It is null without segments.
   */
  arrivesAt: string | null;
  name: string;
  count: number;
  talentBookingId: string | null;
  pickupLocation: string | null;
  driverName: string | null;
  driverPhone: string | null;
  pickupStatus: string | null;
}

/** Who arrives on a day or during its show, in the order of their coming. */
export function arrivalsOn(journeys: TravelReservation[], day: string, days: readonly ShowDay[]): Arrival[] {
  // The pickup goes before the arrival, both for choosing the day and for sorting. Moments are
  // compared as text, which gives the right order as long as they are written alike, with the date
  // first.
  const timeOf = ({ pickupAt, arrivesAt }: Arrival) => pickupAt ?? arrivesAt ?? "";
  // The second filter also keeps a moment on another date if workDayOf counts it to this day.
  return journeys
    .filter(({ travelDirection, status }) => travelDirection !== "outbound" && status !== "cancelled")
    .map((journey) => {
      const last = journey.segments.at(-1);
      return {
        id: journey.id,
        pickupAt: journey.pickupDueAt,
        arrivesAt: last?.actualArrivalAt ?? last?.estimatedArrivalAt ?? last?.scheduledArrivalAt ?? null,
        name: journey.travelerName,
        count: journey.travelerCount,
        talentBookingId: journey.talentBookingId,
        pickupLocation: journey.pickupLocation,
        driverName: journey.pickupDriverName,
        driverPhone: journey.pickupDriverPhone,
        pickupStatus: journey.pickupStatus === "not_required" ? null : journey.pickupStatus,
      };
    })
    .filter((arrival) => timeOf(arrival).startsWith(day) || workDayOf(days, timeOf(arrival)) === day)
    .toSorted((one, other) => timeOf(one).localeCompare(timeOf(other)));
}
