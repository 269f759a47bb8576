// People who asked for a place without buying one.
import { HOUR } from "../clock.ts";
import { nameOf } from "../names.ts";
import { chanceOf } from "../sales/chance.ts";
import { madeUpCustomer } from "../sales/customers.ts";
import { venueTimeOf } from "../sales/figures.ts";
import { table } from "../table.ts";
import { fromApiTime, toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/**
 * Dates reach back up to 14 days from lastDaysAgo: with 52, from 1248 to 1584 hours before the
 * world started. All people of one list share one chance, so an extra draw here would shift the
 * values drawn later.
 */
function madeUpSignUps(world: World, eventId: string, count: number, lastDaysAgo: number) {
  const chance = chanceOf(count);
  return Array.from({ length: count }, (_, place) => {
    const hoursAgo = lastDaysAgo * 24 + chance.between(0, 14 * 24);
    const date = toApiTime(world.startedAt.getTime() - hoursAgo * HOUR);
    return { ...madeUpCustomer(count + place * 7), id: `${eventId}${place}`, eventId, date, chance };
  });
}

/**
 * Keeps just the day of the date, and draws quantity and points after all the dates have been
 * drawn.
 */
export const preRegistrations = table((world) =>
  [...madeUpSignUps(world, "101", 46, 52), ...madeUpSignUps(world, "105", 180, 105)].map((person) => ({
    id: person.id,
    eventId: person.eventId,
    prereg_id: person.id,
    email: person.email,
    name: nameOf(person),
    date: person.date.slice(0, 10),
    quantity: person.chance.between(1, 5),
    points: person.chance.mostlyFirst([0, 5, 10, 25]),
    data_capture: person.phone ? [{ name: "phone", value: person.phone }] : [],
  })),
);

/**
 * Keeps the full time, which rsvpList needs to convert it to the venue's clock.
 */
export const rsvps = table((world) =>
  madeUpSignUps(world, "101", 23, 1).map(({ id, eventId, firstName, lastName, email, date }) => ({
    id,
    eventId,
    firstName,
    lastName,
    email,
    date,
  })),
);

/**
 * The headings stand even when nobody has answered.
 */
export const rsvpList = (world: World, event: EventRow): unknown[][] => [
  ["Date", "First Name", "Last Name", "Email"],
  ...rsvps(world)
    .all(({ eventId }) => eventId === event.id)
    .map((row) => [venueTimeOf(event, fromApiTime(row.date)), row.firstName, row.lastName, row.email]),
];
