/*
 * Supplies the rows that travel starts with: three places to stay, and five journeys for event
 * 101. Times are never fixed dates: they are counted either from the event's day or back from the
 * moment the world starts, so the journeys keep their place relative to both.
 */
import { MINUTE } from "../clock.ts";
import { venueTimeOf } from "../sales/figures.ts";
import { seededDay } from "../seed.ts";
import { toApiDay } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { accommodationFields } from "./accommodations.ts";
import type { travelReservationFields } from "./reservations.ts";

/** The crew's own rows say who stays where. */
export const seedAccommodations: Seed<typeof accommodationFields> = () => [
  { id: "1", eventId: "101", name: "Mooring House Hotel", address: "4 Redcliffe Parade, Bristol BS1 6SP" },
  {
    id: "2",
    eventId: "101",
    name: "Tobacco Wharf Flats",
    address: "21 Welsh Back, Bristol BS1 4SP",
    type: "apartment",
  },
  { id: "11", eventId: "108", name: "Castle Green Lodge", address: "Shap Road, Kendal LA9 6RG" },
];

/** A journey in each state that a pickup can be in, all to the winter night. */
export const seedTravelReservations: Seed<typeof travelReservationFields> = (world) => {
  // Gives plain text without a time zone, to be read on the local clock: at(-1, "15:10") ends in
  // "15:10:00".
  const at = (days: number, time: string) => `${toApiDay(seededDay(world, "101", days))} ${time}:00`;
  /** On the venue's clocks, to five minutes. */
  const ago = (minutes: number) => {
    // Rounds down: with a start at 14:03, ago(40) goes from 13:23 to 13:20. Minutes in steps of
    // five keep the gaps between such times exact.
    const moment = +world.startedAt - minutes * MINUTE;
    return venueTimeOf(world.events.find("101")!, moment - (moment % (5 * MINUTE)));
  };
  // One direct flight to BRS. A journey whose flight is further along has to set its status after
  // spreading this, or "scheduled" would win.
  const flight = (flight_number: string, origin_iata: string, from: string, to: string) => ({
    segment_order: 1,
    flight_number,
    origin_iata,
    destination_iata: "BRS",
    scheduled_departure_at: from,
    scheduled_arrival_at: to,
    status: "scheduled",
  });
  // Journey 3 is under way whenever the world starts: its flight left 150 minutes ago and landed
  // 40 minutes ago, and its pickup is due now. Journey 5 has no segments, so its pickup time can
  // only come from pickup_due_at. Journey 4 needs no pickup and so stays out of the pickups list.
  // The flight number of journey 2 counts as known for talent booking 6, so a ticket file naming
  // LW2203 for that act adds no second journey.
  return [
    {
      id: "1",
      eventId: "101",
      subject_type: "talent_booking",
      talent_booking_id: 4,
      traveler_name: "Mira Solberg",
      traveler_count: 2,
      passenger_manifest: [{ name: "Mira Solberg", phone: "+44 7700 900604" }, { name: "Elin Dahl" }],
      confirmation_code: "K7QM2P",
      pickup_status: "assigned",
      pickup_due_at: at(-1, "15:10"),
      pickup_location: "Bristol Airport, arrivals",
      pickup_driver_name: "Donna Marsh",
      pickup_driver_phone: "+44 7700 900121",
      pickup_vehicle: "Minibus 1",
      pickup_notes: "Two cellos in hard cases.",
      tracking_enabled: true,
      segments: [flight("NV418", "OSL", at(-1, "13:05"), at(-1, "14:35"))],
    },
    {
      id: "2",
      eventId: "101",
      subject_type: "talent_booking",
      talent_booking_id: 6,
      traveler_name: "DJ Marigold",
      pickup_status: "needed",
      pickup_due_at: at(0, "12:20"),
      pickup_location: "Bristol Airport, arrivals",
      segments: [flight("LW2203", "BER", at(0, "10:50"), at(0, "11:45"))],
    },
    {
      id: "3",
      eventId: "101",
      subject_type: "crew",
      crew_id: 5,
      traveler_name: "Stefan Gruber",
      pickup_status: "en_route",
      pickup_due_at: ago(0),
      pickup_location: "Bristol Airport, arrivals",
      pickup_driver_name: "Gareth Pugh-Lowe",
      segments: [{ ...flight("AX77", "VIE", ago(150), ago(40)), status: "arrived" }],
      status: "arrived",
    },
    {
      id: "5",
      eventId: "101",
      subject_type: "crew",
      crew_id: 4,
      traveler_name: "Paula Wren",
      pickup_status: "assigned",
      pickup_due_at: at(-1, "16:10"),
      pickup_location: "Bristol Temple Meads",
      pickup_driver_name: "Donna Marsh",
      pickup_driver_phone: "+44 7700 900121",
      pickup_vehicle: "Minibus 1",
    },
    {
      id: "4",
      eventId: "101",
      traveler_name: "Laila Prosser",
      travel_direction: "outbound",
      pickup_status: "not_required",
      notes: "Press, makes her own way to the station.",
    },
  ];
};
