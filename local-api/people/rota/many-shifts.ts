/*
 * Lays out a rota whose spread follows from the loop number alone, so the same count over the same
 * people gives the same days, hours and teams.
 */
import { DAY, HOUR } from "../../clock.ts";
import { seededDay } from "../../seed.ts";
import { toApiTime, toIso } from "../../times.ts";
import { enter } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { peopleAt } from "../person.ts";
import { placeFields, shiftPlaces } from "../shift-places.ts";
import { shiftFields, shifts } from "../shifts.ts";

/** A festival's rota for benchmarks: as many shifts as asked for, over five days, with three people on each. */
export function addManyShifts(world: World, eventId: string, count: number): void {
  const people = peopleAt(world, eventId);
  const first = seededDay(world, eventId);
  const at = toIso(world.now());
  for (let place = 0; place < count; place++) {
    // Days turn over every 5 and hours every 12: place 13 starts 3 days and 8 + 1 = 9 hours after
    // `first`.
    const start = first + (place % 5) * DAY + (8 + (place % 12)) * HOUR;
    const shift = enter(world, "shift", shifts, {
      ...shiftFields,
      eventId,
      cancelled: false,
      starts_at: toApiTime(start),
      ends_at: toApiTime(start + 6 * HOUR),
      department: `Team ${place % 15}`,
      role: `Post ${place + 1}`,
      headcount_needed: 4,
    });
    // Walks round the list of people: of four, place 3 takes those at 3, 0 and 1. The event needs
    // at least one person, or there is nobody to read.
    for (const { person_kind, person_id } of [0, 1, 2].map((next) => people[(place + next) % people.length]!))
      shiftPlaces(world).create({
        ...structuredClone(placeFields),
        eventId,
        person_kind,
        person_id,
        shift_id: Number(shift.id),
        version: 1,
        created_at: at,
        updated_at: at,
        status: "confirmed",
      });
  }
}
