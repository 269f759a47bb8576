import { shiftClock } from "@/kernel/format/wall-clock";
import { itineraryLegs } from "./flights";
import type { TravelBooking, TravelType } from "./travel-client";

/** RFC 5545: what would end a value or start another stands behind a backslash. */
const escaped = (text: string) => text.replaceAll(/[\\;,]/g, "\\$&").replaceAll(/\r?\n/g, "\\n");

const basicDay = (day: string) => day.slice(0, 10).replaceAll("-", "");

/** An airport's clock as it is, whatever zone the calendar is in; a moment that names its zone, in UTC. */
function basicTime(time: string): string | null {
  const isMoment = /(Z|[+-]\d\d:?\d\d)$/.test(time.slice(10));
  const iso = time.replace(" ", "T");
  const date = new Date(isMoment ? iso : `${iso}Z`);
  if (!time || Number.isNaN(date.getTime())) return null;
  const utc = date.toISOString().replace(/\.\d+/, "").replaceAll(/[-:]/g, "");
  return isMoment ? utc : utc.slice(0, -1);
}

const eventOf = (fields: Record<string, string>) => [
  "BEGIN:VEVENT",
  ...Object.entries(fields).map(([name, value]) => `${name}:${value}`),
  "END:VEVENT",
];

/** A booking's stay or flights for a calendar; null where there is nothing to enter. */
export function buildStayCalendar(
  booking: TravelBooking,
  type: TravelType,
  labels: { stay: string; flight: string },
): string | null {
  const { bookingRef, confirmationRef, airlineRef, stay, property, itinerary } = booking;
  const reference = confirmationRef || airlineRef || bookingRef;
  const DTSTAMP = basicTime(new Date().toISOString())!;
  const lines = (...texts: string[]) => escaped(texts.filter(Boolean).join("\n"));

  const events =
    type === "hotels"
      ? [
          stay &&
            eventOf({
              UID: `${bookingRef}-stay@travel`,
              DTSTAMP,
              "DTSTART;VALUE=DATE": basicDay(stay.checkIn),
              "DTEND;VALUE=DATE": basicDay(stay.checkOut),
              SUMMARY: escaped(`${labels.stay}: ${property?.name ?? ""}`),
              LOCATION: escaped(property?.address || (property?.name ?? "")),
              DESCRIPTION: lines(stay.roomName, reference),
            }),
        ]
      : itineraryLegs(itinerary).map((leg, index) => {
          const [start, landing] = [leg.departure, leg.arrival].map(basicTime);
          if (!start || !landing) return null;
          // Across the date line a flight lands before it left, by the clocks. A calendar takes no such end.
          const { departure, durationMinutes: minutes } = leg;
          const end = landing > start ? landing : minutes && basicTime(shiftClock(departure, { minutes }));
          return eventOf({
            UID: `${bookingRef}-${index}@travel`,
            DTSTAMP,
            DTSTART: start,
            ...(end && { DTEND: end }),
            SUMMARY: escaped(`${labels.flight}: ${leg.originCode} → ${leg.destinationCode}`),
            DESCRIPTION: lines(
              leg.segments.map(({ flightNumber }) => flightNumber).join(", "),
              reference,
              airlineRef === reference ? "" : airlineRef,
            ),
          });
        });
  const found = events.flatMap((event) => event ?? []);
  if (!found.length) return null;
  return ["BEGIN:VCALENDAR", "VERSION:2.0", "PRODID:-//Travel//EN", ...found, "END:VCALENDAR"].join("\r\n");
}
