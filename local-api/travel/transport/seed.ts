/*
 * Gives the demo event its vehicles, drivers and a shuttle, tied together by `vehicle_id` and by
 * the driver's name.
 */
import { seededDay } from "../../seed.ts";
import { toApiDay } from "../../times.ts";
import type { Seed } from "../../workspace/collection.ts";
import type { driverFields, shuttleFields, vehicleFields } from "./roster.ts";

/**
 * The drivers' `vehicle_id` refers to these ids, as a number.
 */
export const seedVehicles: Seed<typeof vehicleFields> = () => [
  { id: "1", eventId: "101", name: "Minibus 1", seats: 8, luggage_space: 10, plate: "WX71 KLD" },
  { id: "2", eventId: "101", name: "Estate car", seats: 4, luggage_space: 5, plate: "WN19 BRT" },
];

/** A hired driver, somebody of the crew, and a volunteer without a number. */
export const seedDrivers: Seed<typeof driverFields> = () => [
  { id: "1", eventId: "101", name: "Donna Marsh", phone: "+44 7700 900121", vehicle_id: 1 },
  { id: "2", eventId: "101", person_kind: "crew", person_id: 7, vehicle_id: 2 },
  { id: "3", eventId: "101", person_kind: "volunteer", person_id: 4 },
];

/**
 * Its days follow the seeded event, from the day before to the day itself, so the shuttle stays in
 * step with it. `driver_name` has to match a seeded driver, as marks compare names.
 */
export const seedShuttles: Seed<typeof shuttleFields> = (world) => [
  {
    id: "1",
    eventId: "101",
    name: "Hotel shuttle",
    from_place: "Mooring House Hotel",
    to_place: "Lantern Hall",
    first_day: toApiDay(seededDay(world, "101", -1)),
    last_day: toApiDay(seededDay(world, "101")),
    first_at: "09:00",
    last_at: "13:00",
    every_minutes: 60,
    capacity: 8,
    driver_name: "Donna Marsh",
  },
];
