/*
 * Makes the sample delivery windows and bookings of event 101, set around the moment at which the
 * world starts. Bookings name their windows by number, so the order of the window list matters.
 * The traders' vans are read from the vehicle table and follow the organisations' bookings, with
 * load-in slots in place of windows.
 */
import { DAY, HOUR } from "../../clock.ts";
import { venueTimeOf } from "../../sales/figures.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { Seed } from "../../workspace/collection.ts";
import { vehicleBookings } from "../traders/load-in.ts";
import type { deliveryFields, deliveryWindowFields } from "./deliveries.ts";

/** The windows of today lie around the hour at which the world starts, so that the gate has work. */
export const seedDeliveryWindows: Seed<typeof deliveryWindowFields> = (world) => {
  const now = venueTimeOf(world.events.find("101")!, +world.startedAt);
  const dayAt = (days: number) => toApiDay(Date.parse(now.slice(0, 10)) + days * DAY);
  // Keeps the windows within one day. A start at 14:xx gives 10–12, 13–16 and 16–17; at 23:xx the
  // limits 20 and 21 give 16–18, 20–23 and 22–23, so no hour passes 23.
  const hourWithin = (first: number, last: number) => Math.min(last, Math.max(first, Number(now.slice(11, 13))));
  const [hour, arrival] = [hourWithin(4, 20), hourWithin(1, 21)];
  const clock = (hours: number) => `${String(hours).padStart(2, "0")}:00`;
  const windows: [day: number, from: number, until: number, label: string][] = [
    [0, hour - 4, hour - 2, "Gate A"],
    // Somebody has just arrived in this one, also around midnight.
    [0, arrival - 1, arrival + 2, "Gate A"],
    [0, hour + 2, hour + 3, "Gate B"],
    [1, 8, 10, "Gate A"],
    [1, 10, 12, "Gate B"],
  ];
  return windows.map(([day, from, until, label], index) => ({
    id: String(index + 1),
    eventId: "101",
    day: dayAt(day),
    start_time: clock(from),
    end_time: clock(until),
    label,
  }));
};

export const seedDeliveries: Seed<typeof deliveryFields> = (world) => {
  const { startedAt } = world;
  const booked = (organisation_id: number, window_id: number, contents: string, more: object = {}) => ({
    organisation_id,
    window_id,
    contents,
    ...more,
  });
  // The second number is the position in the window list above: the camera platforms use window 2,
  // which surrounds the start, so their arrival 15 minutes earlier fits.
  const bookings = [
    booked(2, 1, "Crowd barriers", {
      vehicle: "18-tonne lorry",
      vehicle_plate: "WX71 KDO",
      carrier: "Harbour Haulage",
    }),
    booked(2, 2, "Radios and high-visibility vests", { vehicle: "Van", driver_phone: "+44 (0)117 496-0142" }),
    booked(1, 2, "Camera platforms", {
      vehicle: "Van",
      status: "arrived",
      arrived_at: toIso(startedAt.getTime() - HOUR / 4),
    }),
    booked(1, 5, "Edit suite", { vehicle: "Estate car", vehicle_plate: "HK19 RUE" }),
  ];
  const vans = vehicleBookings(world)
    .all(({ eventId }) => eventId === "101")
    .map(({ id, load_in_slot_id, sales_vendor_id, vehicle }) => ({
      load_in_slot_id,
      sales_vendor_id,
      vehicle,
      trader_vehicle_id: Number(id),
    }));
  // Ids and codes run on across both lists. Index 0 gives id 1 and D-4107, the same as
  // `referenceOf`, so bookings made later continue the sequence.
  return [...bookings, ...vans].map((booking, index) => ({
    ...booking,
    id: String(index + 1),
    eventId: "101",
    reference_code: `D-${4107 + index * 7}`,
    history: [
      {
        kind: "requested",
        actor_kind: "contact",
        actor_name: null,
        note: null,
        created_at: toIso(startedAt.getTime() - 2 * DAY),
      },
    ],
  }));
};
