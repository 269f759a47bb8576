import { itineraryLegs } from "./flights";
import type { TravelBooking } from "./travel-client";

const nameOf = ({ firstName, lastName }: TravelBooking["passengers"][number]) => `${firstName} ${lastName}`.trim();

/** The same nights in a hotel, or a flight on the same day. */
function isAtOneTime(one: TravelBooking, other: TravelBooking): boolean {
  if (one.stay && other.stay) return one.stay.checkIn < other.stay.checkOut && other.stay.checkIn < one.stay.checkOut;
  const [days, others] = [one, other].map(({ itinerary }) =>
    itineraryLegs(itinerary).map(({ departure }) => departure.slice(0, 10)),
  );
  return days!.some((day) => others!.includes(day));
}

/** Another booking, paid for already, of somebody who is to travel on these days, and who that is. */
export function findAlsoBooked(booking: TravelBooking, bookings: TravelBooking[]) {
  const names = booking.passengers.map(nameOf).filter(Boolean);
  for (const other of bookings) {
    const isPaid = other.status === "booking" || other.status === "confirmed";
    if (!isPaid || other.bookingRef === booking.bookingRef || !isAtOneTime(booking, other)) continue;
    const known = other.passengers.map((each) => nameOf(each).toLowerCase());
    const people = names.filter((name) => known.includes(name.toLowerCase()));
    if (people.length) return { bookingRef: other.bookingRef, people };
  }
  return undefined;
}
