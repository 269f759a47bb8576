import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { peopleAt } from "../../people/person.ts";
import { seededDay } from "../../seed.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import type { BookingRow, BookingStatus } from "./bookings.ts";
import { flightOptions } from "./flights.ts";
import { HOTELS, propertyOf, ratesOf } from "./hotels.ts";
import { placeOf } from "./places.ts";

/** The hotel booking that stands in the examples of addresses. */
export const DEMO_BOOKING = "0123456789abcdef0123456789";

interface Sketch {
  status: BookingStatus;
  /** The place of the hotel or the flight in its list. */
  choice: number;
  reason: string;
  isFlight?: boolean;
  more?: Partial<BookingRow>;
}

const SKETCHES: Sketch[] = [
  { status: "confirmed", choice: 0, reason: "booking_confirmed" },
  { status: "held", choice: 1, reason: "price_held" },
  { status: "held", choice: 3, reason: "price_changed", more: { priceBefore: 190 } },
  { status: "booking", choice: 7, reason: "booking_pending" },
  { status: "cancelled", choice: 4, reason: "cancelled_at_provider" },
  { status: "expired", choice: 2, reason: "hold_expired" },
  { status: "confirmed", choice: 0, reason: "booking_confirmed", isFlight: true },
  { status: "confirmed", choice: 2, reason: "schedule_changed", isFlight: true },
  { status: "declined", choice: 4, reason: "booking_refused", isFlight: true },
];

/** The team's trips to the opening night, one in each state. */
export function seedBookings(world: World): BookingRow[] {
  const eventId = "101";
  const first = seededDay(world, eventId);
  const dayAt = (days: number) => toApiDay(first + days * DAY);
  const bristol = placeOf("bristol")!;
  const people = peopleAt(world, eventId);
  const now = world.startedAt.getTime();

  return SKETCHES.map(({ status, choice, reason, isFlight = false, more }, index) => {
    const [first_name = "", ...others] = (people[index % people.length]?.name ?? "Sam Okoro").split(" ");
    const traveller = { first_name, last_name: others.join(" ") };
    const stay = { check_in: dayAt(-1), check_out: dayAt(1), rooms: 1, currency: "GBP" };
    const hotel = HOTELS[choice]!;
    const rate = ratesOf(hotel, stay)[1]!;
    const flight = flightOptions({
      from: placeOf("EDI")!,
      to: bristol,
      outbound_date: dayAt(-1),
      return_date: dayAt(1),
      travellers: 1,
      currency: "GBP",
    })[choice % 5]!;
    const code = `${isFlight ? "F" : "H"}${index}K7Q2`;
    const isBooked = ["confirmed", "cancelled"].includes(status);
    const bookedAt = now - (index + 2) * 7 * HOUR;
    const price = isFlight ? flight.fares[0]!.total : rate.total;
    return {
      id: index ? `${index}`.repeat(2) + DEMO_BOOKING.slice(2) : DEMO_BOOKING,
      eventId,
      type: isFlight ? "flights" : "hotels",
      holdKey: `seed-${index}`,
      status,
      revision: 3,
      isOffList: false,
      bookedAt,
      heldUntil: now + 18 * MINUTE,
      refundable: !isFlight,
      price,
      organisation: { purpose: isFlight ? "artists" : "crew", notes: "" },
      holder: { ...traveller, email: people[index % people.length]?.email ?? "", phone: "+447700900123", revision: 1 },
      travellers: [traveller],
      services: [],
      servicesState: "none",
      confirmation: isBooked ? `TR-${code}` : null,
      airlineRef: isBooked && isFlight ? code : null,
      history: [
        { id: "2", at: toIso(bookedAt + 4 * MINUTE), to: status, reason, actor_name: null },
        { id: "1", at: toIso(bookedAt), to: "holding", reason: "offer_claimed", actor_name: "Mara Lindqvist" },
      ],
      trip: isFlight
        ? { itinerary: flight.itinerary, terms: { refundable_tag: "NRFN" } }
        : {
            stay: { check_in: stay.check_in, check_out: stay.check_out, room_name: rate.room_details.name },
            property: propertyOf(hotel, "Bristol", bristol),
            terms: {
              room_types: [
                {
                  name: rate.room_details.name,
                  rates: [
                    {
                      name: rate.title,
                      refundable_tag: "RFN",
                      free_cancellation_until: rate.free_cancellation_until,
                      cancellation_charges: rate.cancellation_charges,
                    },
                  ],
                },
              ],
              terms_and_conditions: "Rooms are kept until 02:00 on the day of arrival.",
            },
          },
      ...more,
    };
  });
}
