/*
 * Keeps the drivers, vehicles and shuttle routes of an event, with the API routes that edit them.
 * Journeys, shuttles and links refer to a driver by name, so a change of name or number has to be
 * carried to each of them. `correctDriver` does that, whether the change comes from the crew, from
 * the volunteers or from the driver's own row. The hooks for changed and leaving people are
 * registered when the module loads, and the routes once `addRosterRoutes` is called.
 */
import type { Api } from "../../api.ts";
import { movesWithEvent } from "../../artists/programme.ts";
import { isAtWork, personOf, whenLeaving } from "../../people/person.ts";
import type { PersonRef } from "../../people/person-ref.ts";
import { whenChanged } from "../../workspace/changes.ts";
import {
  addCollection,
  amend,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { travelReservations, untold } from "../reservations.ts";
import { renameDriverOnLinks, stopDriversLinks } from "../share-links.ts";
import { seedDrivers, seedShuttles, seedVehicles } from "./seed.ts";

/**
 * These values are both the defaults of a new row and the source of its type, which is why
 * `person_kind` is cast to the wider union.
 */
export const driverFields = {
  /** "external" for a hired driver, whose name and number stand here; else whose record has them. */
  person_kind: "external" as "external" | PersonRef["person_kind"],
  person_id: noNumber,
  name: "",
  phone: noText,
  vehicle_id: noNumber,
  notes: noText,
};
const drivers = workspaceTable(driverFields, seedDrivers);
type DriverRow = WorkspaceRow & typeof driverFields;

/**
 * An unset `luggage_space` means that no limit is known, and `warningsOn` then doesn't count the
 * bags.
 */
export const vehicleFields = { name: "", seats: 4, luggage_space: noNumber, plate: noText };
const vehicles = workspaceTable(vehicleFields, seedVehicles);

/**
 * Days are "YYYY-MM-DD" and times "HH:MM", as `timetableOf` puts them together into one text.
 * `driver_name` has to equal a roster name for the shuttle to count as that driver's work.
 */
export const shuttleFields = {
  name: "",
  from_place: "",
  to_place: "",
  /** It runs on each day from the first to the last. */
  first_day: "",
  last_day: "",
  /** On the event's clock. A last run before the first is in the night after. */
  first_at: "",
  last_at: "",
  every_minutes: 30,
  capacity: noNumber,
  driver_name: noText,
  notes: noText,
};
export const shuttles = workspaceTable(shuttleFields, seedShuttles);
// Just the days move along with the event; the hours stay.
movesWithEvent("shuttle", shuttles, ({ first_day, last_day }, moved) => ({
  first_day: moved(first_day),
  last_day: moved(last_day),
}));

/**
 * Records have their id as text and the roster has it as a number, hence the conversion.
 */
const drives = (world: World, kind: PersonRef["person_kind"], id: string): boolean =>
  drivers(world).all((row) => row.person_kind === kind && row.person_id === Number(id)).length > 0;

function showDriver(world: World, { eventId: _, ...driver }: DriverRow) {
  const { person_kind, person_id } = driver;
  // For somebody from the team the record is what counts, so a correction there shows here without
  // a change to this row.
  const person = person_kind === "external" ? driver : personOf(world, { person_kind, person_id: person_id! });
  // If the record isn't found, the row's own name remains and there is no number.
  const { name = driver.name, phone = null } = person ?? {};
  return {
    ...driver,
    id: Number(driver.id),
    name,
    phone,
    has_phone: !!phone,
    /** A hired driver is on no team, and so can't have left it. */
    on_team: person_kind === "external" ? null : isAtWork(world, { person_kind, person_id: person_id! }),
  };
}

/**
 * Gives the names as they are in the people's records now, and those are what journeys and
 * shuttles are matched against.
 */
export const driversAt = (world: World, eventId: string) =>
  drivers(world)
    .all((row) => row.eventId === eventId)
    .map((row) => showDriver(world, row));

export const vehiclesAt = (world: World, eventId: string) => vehicles(world).all((row) => row.eventId === eventId);

/** The journeys name their driver and vehicle as people say them: a new name goes there too. */
function rename(
  world: World,
  eventId: string,
  field: "pickup_driver_name" | "pickup_vehicle",
  from = "",
  to = "",
): void {
  // An empty name on either side is no rename: nothing could be matched by it, or journeys would
  // lose the name they have.
  if (!from || !to || from === to) return;
  for (const journey of travelReservations(world).all((row) => row.eventId === eventId && row[field] === from))
    amend(world, "travel_reservation", journey, { [field]: to });
}

type Contact = Pick<typeof driverFields, "name" | "phone">;

/** Journeys, shuttles and links name their driver too, and journeys have the number to which texts go. */
function correctDriver(world: World, eventId: string, from: Contact, to: Contact): void {
  // Goes before the rename, because the journeys are still found by the old name. A journey with a
  // different number from the driver's old one keeps it.
  if (from.phone && from.phone !== to.phone)
    for (const journey of travelReservations(world).all(
      (row) =>
        row.eventId === eventId && row.pickup_driver_name === from.name && row.pickup_driver_phone === from.phone,
    )) {
      // A text sent to the old number counts as not sent. Any other status stays, since spreading
      // `false` adds nothing.
      const isUnread = journey.driver_dispatch_status === "sent" && { driver_dispatch_status: "not_sent" };
      amend(world, "travel_reservation", journey, { pickup_driver_phone: to.phone, ...isUnread });
    }
  // With the same name there's nothing more to carry over, and links stay open even if the number
  // is new.
  if (!from.name || from.name === to.name) return;
  rename(world, eventId, "pickup_driver_name", from.name, to.name);
  for (const shuttle of shuttles(world).all((row) => row.eventId === eventId && row.driver_name === from.name))
    amend(world, "shuttle", shuttle, { driver_name: to.name });
  // Another number too: somebody else drives now.
  if (from.phone !== to.phone) stopDriversLinks(world, eventId, from.name);
  else renameDriverOnLinks(world, eventId, from.name, to.name);
}

// Needs both states, so a record that is added or removed is passed over, as is anybody who
// doesn't drive.
whenChanged<WorkspaceRow & Contact>("crew", (world, { before, after }) => {
  if (before && after && drives(world, "crew", after.id)) correctDriver(world, after.eventId, before, after);
});
whenChanged<WorkspaceRow & { full_name: string; phone: string | null }>("volunteer", (world, { before, after }) => {
  // Volunteers have their name in another field than crew, so it's brought into the form that
  // `correctDriver` takes.
  const contactOf = ({ full_name: name, phone }: { full_name: string; phone: string | null }) => ({ name, phone });
  if (before && after && drives(world, "volunteer", after.id))
    correctDriver(world, after.eventId, contactOf(before), contactOf(after));
});

/** Nobody waits for a driver who isn't at the event any more. */
whenLeaving((world, { person_kind, person_id, eventId, name }, user) => {
  if (!drives(world, person_kind, String(person_id))) return;
  const nobody = { pickup_driver_name: null, pickup_driver_phone: null, pickup_status: "needed" };
  // Takes trips that are still assigned. Those with another status keep the name of whoever drove
  // them.
  for (const journey of travelReservations(world).all(
    (row) => row.eventId === eventId && row.pickup_driver_name === name && row.pickup_status === "assigned",
  ))
    amend(world, "travel_reservation", journey, { ...nobody, ...untold(journey, nobody) }, user);
  // The shuttle keeps its timetable and merely has no driver.
  for (const shuttle of shuttles(world).all((row) => row.eventId === eventId && row.driver_name === name))
    amend(world, "shuttle", shuttle, { driver_name: null }, user);
  stopDriversLinks(world, eventId, name);
});

export function addRosterRoutes(api: Api): void {
  // Spread at each use, because `as const` makes the list read-only and a plain array is passed
  // on.
  const only = ["create", "change", "remove"] as const;
  const { world } = api;
  addCollection(api, {
    path: "ground-transport/drivers",
    kind: "transport_driver",
    table: drivers,
    fields: driverFields,
    only: [...only],
    refersTo: { transport_vehicle: ["vehicle_id"] },
    also: (_, row) => showDriver(world, row),
    // Somebody from the team may have an empty name here, as it comes from their record.
    check: ({ person_kind, name }) => ({ name: person_kind === "external" && !name.trim() && "Required" }),
    onWritten: ({ before, after }) => {
      // A driver just added or removed has no earlier or later state to compare.
      if (!before || !after) return;
      correctDriver(world, after.eventId, before, after);
    },
  });
  addCollection(api, {
    path: "ground-transport/vehicles",
    kind: "transport_vehicle",
    table: vehicles,
    fields: vehicleFields,
    only: [...only],
    reasons: { seats: "invalid_seats", luggage_space: "invalid_luggage_space" },
    // Written as a negated range so that NaN is refused too, which `seats < 1 || seats > 80` would
    // let through.
    check: ({ name, seats, luggage_space: bags }) => ({
      name: !name.trim() && "Required",
      seats: !(seats >= 1 && seats <= 80) && "Must be 1 to 80",
      luggage_space: bags !== null && !(bags >= 0 && bags <= 200) && "Must be 0 to 200",
    }),
    onWritten: ({ before, after }) => {
      // The journeys name their vehicle, and would lose its seats and luggage space from their
      // checks under the old name.
      if (before && after) rename(world, after.eventId, "pickup_vehicle", before.name, after.name);
    },
  });
  addCollection(api, {
    path: "ground-transport/shuttles",
    kind: "shuttle",
    table: shuttles,
    fields: shuttleFields,
    only: [...only],
    // The lower limit also keeps `timetableOf` finite, as its loop moves on by this interval.
    check: ({ name, every_minutes }) => ({
      name: !name.trim() && "Required",
      every_minutes: every_minutes < 5 && "Must be at least 5",
    }),
  });
}
