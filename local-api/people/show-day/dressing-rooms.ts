/*
 * Keeps the dressing rooms and their bookings, and proposes rooms for the acts of a day. Both
 * tables get their routes through addCollection, while a listener keeps bookings in step when an
 * act is renamed or removed. clashesOf is the one test for overlaps: the booking check, the
 * planner and the saving of a plan all rely on it. Planning stores nothing; the client sends the
 * proposed bookings back to the save route, which tests each again before entering it.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { artists, type ArtistRow } from "../../artists/artists.ts";
import { eventDayOf, movesWithEvent } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { seededDay } from "../../seed.ts";
import { toApiDay } from "../../times.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import {
  addCollection,
  amend,
  enter,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { actsOf, endOf, laterBy, programmeOn } from "../cues.ts";

const roomFields = {
  name: "",
  /** Null for a room that the whole site shares. */
  stage_id: noNumber,
  capacity: noNumber,
  notes: noText,
};

/**
 * A room without a stage_id here, such as the green room, takes null from roomFields and is shared
 * by the site.
 */
export const dressingRooms = workspaceTable(roomFields, () => [
  { id: "1", eventId: "101", name: "Dressing room 1", stage_id: 1, capacity: 6, notes: "Shower, fridge" },
  { id: "2", eventId: "101", name: "Dressing room 2", stage_id: 1, capacity: 4 },
  { id: "3", eventId: "101", name: "Green room", capacity: 20 },
  { id: "11", eventId: "108", name: "Lakeside cabin 1", stage_id: 11, capacity: 8 },
  { id: "12", eventId: "108", name: "Lakeside cabin 2", stage_id: 11, capacity: 8 },
]);

const bookingFields = {
  room_id: 0,
  occupant: "",
  talent_booking_id: noNumber,
  /** Both on the event's own clock. */
  starts_at: "",
  ends_at: "",
  /** "orin" where Orin placed somebody. */
  source: "team",
};
type BookingRow = WorkspaceRow & typeof bookingFields;

export const roomBookings = workspaceTable(bookingFields, (world) => {
  const day = toApiDay(seededDay(world, "101"));
  const booking = (id: string, room_id: number, actId: number, from: string, until: string, source = "team") => ({
    id,
    eventId: "101",
    room_id,
    talent_booking_id: actId,
    occupant: artists(world).find(actId)?.display_name ?? "",
    starts_at: `${day} ${from}:00`,
    ends_at: `${day} ${until}:00`,
    source,
  });
  return [
    booking("1", 1, 1, "19:30", "23:59", "orin"),
    booking("2", 2, 2, "18:30", "22:15", "orin"),
    // The choir stays on while the next act is already there.
    booking("3", 2, 3, "17:30", "19:00"),
  ];
});

/**
 * Two bookings clash when each starts before the other ends, so one may begin at the very minute
 * another ends. Seeded bookings 2 and 3 share room 2: 17:30 is before 22:15 and 18:30 is before
 * 19:00, so they clash. The times compare as text, which works because they share one fixed layout
 * with the day first. A booking never clashes with itself; a new one has no id and is held against
 * the whole room.
 */
const clashesOf = (world: World, booking: Omit<BookingRow, "id"> & { id?: string }): BookingRow[] =>
  roomBookings(world).all(
    (other) =>
      other.id !== booking.id &&
      other.eventId === booking.eventId &&
      other.room_id === booking.room_id &&
      other.starts_at < booking.ends_at &&
      booking.starts_at < other.ends_at,
  );

movesWithEvent("dressing_room_booking", roomBookings, ({ starts_at, ends_at }, moved) => ({
  starts_at: moved(starts_at),
  ends_at: moved(ends_at, starts_at),
}));

/** An act's rooms bear its new name, and are free once it is taken off. */
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  // A new act has no bookings to update, and a change that leaves the name alone doesn't matter
  // here. A removed act has no "after", so its name differs and the work goes on.
  if (!before || before.display_name === after?.display_name) return;
  const isTheirs = ({ talent_booking_id }: BookingRow) => talent_booking_id === Number(before.id);
  for (const booking of roomBookings(world).all(isTheirs)) {
    // An occupant is renamed only while it still equals the act's old name; one that was typed in
    // differently stays as it is.
    if (!after) {
      roomBookings(world).remove(booking.id);
      announce(world, "dressing_room_booking", { before: booking }, user);
    } else if (booking.occupant === before.display_name)
      amend(world, "dressing_room_booking", booking, { occupant: after.display_name }, user);
  }
});

const shownClash = ({ id, occupant, starts_at, ends_at }: BookingRow) => ({
  id: Number(id),
  occupant,
  starts_at,
  ends_at,
});

/** As day sheets and hubs list them. */
export const showRoomBooking = (world: World, { room_id, occupant, starts_at, ends_at }: BookingRow) => ({
  room_name: dressingRooms(world).find(room_id)?.name ?? "",
  occupant,
  starts_at,
  ends_at,
});

export function addDressingRoomRoutes(api: Api): void {
  const { world } = api;
  addCollection(api, {
    path: "dressing-rooms",
    kind: "dressing_room",
    table: dressingRooms,
    fields: roomFields,
    refersTo: { stage: ["stage_id"] },
    arrange: (rows) => rows,
    also(_, { stage_id }) {
      const stage = stages(world).find(stage_id ?? "");
      return { stage_name: stage?.name ?? null, stage_colour: stage?.color ?? null };
    },
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
    // Bookings go with their room, as they would otherwise point to a room that can't be found and
    // be shown without a name.
    onRemove({ id }) {
      for (const booking of roomBookings(world).all(({ room_id }) => room_id === Number(id)))
        roomBookings(world).remove(booking.id);
    },
  });
  addCollection(api, {
    path: "dressing-room-bookings",
    kind: "dressing_room_booking",
    table: roomBookings,
    fields: bookingFields,
    refersTo: { talent_booking: ["talent_booking_id"], dressing_room: ["room_id"] },
    arrange: (rows) => rows.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at)),
    // Overlaps that already stand are shown, not hidden: seeded bookings 2 and 3 each list the
    // other.
    also: (_, row) => ({
      room_name: showRoomBooking(world, row).room_name,
      clashes_with: clashesOf(world, row).map(shownClash),
    }),
    // A clash is refused with the bookings in the way, but only if the end comes after the start.
    // With times the wrong way round, the error on ends_at is the useful answer, even where
    // clashesOf finds something.
    check(row) {
      const clashes = clashesOf(world, row);
      if (clashes.length && row.ends_at > row.starts_at)
        throw new Refusal(422, "The room is taken then", {
          code: "dressing_room_clash",
          data: { clashes: clashes.map(shownClash) },
        });
      return {
        occupant: !row.occupant.trim() && "Required",
        ends_at: row.ends_at <= row.starts_at && "Must be after the start",
      };
    },
  });
}

/**
 * What the plan route proposes and the save route takes back. is_headliner and room_name are for
 * display; saving doesn't store them.
 */
interface PlannedRoom {
  talent_booking_id: number;
  performer_name: string;
  room_id: number;
  room_name: string;
  starts_at: string;
  ends_at: string;
  is_headliner: boolean;
}

/** A room for each act of the day that has none: from two hours before its set until an hour after it. */
function planOf(world: World, eventId: string, day: string) {
  const rooms = dressingRooms(world).all((room) => room.eventId === eventId);
  const bookings: PlannedRoom[] = [];
  const unplaced: { name: string }[] = [];
  const sets = programmeOn(world, eventId, day).filter(({ kind }) => kind === "set");
  // A proposed room must be free of stored bookings and also of those proposed earlier in this
  // plan, which no table knows yet.
  const isFree = (room_id: number, starts_at: string, ends_at: string) =>
    !clashesOf(world, { ...bookingFields, eventId, room_id, starts_at, ends_at } as BookingRow).length &&
    !bookings.some((other) => other.room_id === room_id && other.starts_at < ends_at && starts_at < other.ends_at);
  // An act with several sets that day gets one room, timed around the first of them in the
  // programme.
  const seen = new Set<number>();
  for (const { set, actId } of sets.flatMap((each) => actsOf(world, each).map((id) => ({ set: each, actId: id })))) {
    const hasRoom = roomBookings(world).all(
      (booking) => booking.talent_booking_id === actId && eventDayOf(world, eventId, booking.starts_at) === day,
    ).length;
    if (hasRoom || seen.has(actId)) continue;
    seen.add(actId);
    // A set from 20:00 to 21:00 asks for a room from 18:00 until 22:00.
    const [starts_at, ends_at] = [laterBy(set.starts_at, -120), laterBy(endOf(set), 60)];
    const name = artists(world).find(actId)?.display_name ?? set.title;
    // Rooms at the set's own stage come first, the others keep their order behind them. An act can
    // therefore end up in a shared room or at another stage before it counts as unplaced.
    const room = rooms
      .toSorted((one, other) => Number(other.stage_id === set.stage_id) - Number(one.stage_id === set.stage_id))
      .find((each) => isFree(Number(each.id), starts_at, ends_at));
    // The last set of a stage makes its acts headliners, but not where it is the stage's only set.
    const ofStage = sets.filter(({ stage_id }) => stage_id === set.stage_id);
    if (room)
      bookings.push({
        talent_booking_id: actId,
        performer_name: name,
        room_id: Number(room.id),
        room_name: room.name,
        starts_at,
        ends_at,
        is_headliner: ofStage.length > 1 && set === ofStage.at(-1),
      });
    else unplaced.push({ name });
  }
  return { bookings, unplaced };
}

export function addRoomPlanRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/dressing-rooms/plan";

  app.post(path, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const { day = "" } = await readAttributes<{ day: string }>(c);
    return c.json({ data: planOf(world, id, day) });
  });

  app.post(`${path}/save`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ bookings: PlannedRoom[] }>(c);
    const { bookings = [] } = sent;
    // Tests and enters one booking at a time, so a later one in the same list that overlaps an
    // earlier one in the same room is skipped. It also catches rooms that were taken after the
    // plan was made.
    const take = (booking: PlannedRoom) => {
      const { room_id, talent_booking_id, starts_at, ends_at, performer_name: occupant } = booking;
      const row = {
        ...bookingFields,
        eventId,
        room_id,
        talent_booking_id,
        occupant,
        starts_at,
        ends_at,
        source: "orin",
      };
      const isFree = !clashesOf(world, row as BookingRow).length;
      if (isFree) enter(world, "dressing_room_booking", roomBookings, row, user);
      return isFree;
    };
    // Handed over uncalled, so that oncePerRequestKey decides whether it runs. The filter does the
    // saving as it counts: 5 sent with 1 clash gives 4 saved and 1 skipped.
    function save() {
      const saved = bookings.filter(take).length;
      return { saved, skipped: bookings.length - saved };
    }
    return c.json({ data: oncePerRequestKey(c, world, save, sent) });
  });
}
