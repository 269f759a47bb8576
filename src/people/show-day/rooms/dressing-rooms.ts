/*
 * Sets up the two collections behind an event's dressing rooms: the rooms, and who has them from
 * when until when. In both, a record says how an answer is read and toBody turns edited values
 * into the fields that are sent. A booking is tied to its room and its act's booking through
 * refersTo.
 */
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { collection } from "@/workspace/collection";

const DressingRoom = record({
  id,
  name: text,
  /** Null for a room that the whole site shares. */
  stageId: optional(text),
  stageName: text,
  stageColour: text,
  capacity: optional(number),
  notes: optional(text),
  version: number,
});
export type DressingRoom = Infer<typeof DressingRoom>;

export const dressingRooms = collection({
  path: "dressing-rooms",
  kind: "dressing_room",
  isAlwaysLive: true,
  of: DressingRoom,
  // A capacity of 0 goes out as null, just like a missing one, and so do notes of nothing but
  // spaces.
  toBody: ({ name, stageId, capacity, notes }) => ({
    name: name.trim(),
    stage_id: toServerId(stageId),
    capacity: capacity || null,
    notes: notes?.trim() || null,
  }),
  label: "eventShowDay:dressingRooms.room",
  errors: "eventShowDay",
  nameOf: ({ name }) => name,
  refersTo: { stage: ["stageId"] },
});

const RoomBooking = record({
  id,
  roomId: optional(text),
  roomName: text,
  occupant: text,
  talentBookingId: optional(text),
  /** Both on the event's own clock. */
  startsAt: text,
  endsAt: text,
  /** "orin" where Orin placed somebody. */
  source: text,
  /** The other bookings of the room at that time. */
  clashesWith: list(record({ id })),
  version: number,
});
export type RoomBooking = Infer<typeof RoomBooking>;

/** Who has which dressing room, and when. */
export const roomBookings = collection({
  path: "dressing-room-bookings",
  kind: "dressing_room_booking",
  isAlwaysLive: true,
  of: RoomBooking,
  // The room's name, the source and the clashes are only read, never sent. Both times go out
  // exactly as they came in, on the event's own clock.
  toBody: ({ roomId, occupant, talentBookingId, startsAt, endsAt }) => ({
    room_id: toServerId(roomId),
    occupant: occupant.trim(),
    talent_booking_id: toServerId(talentBookingId),
    starts_at: startsAt,
    ends_at: endsAt,
  }),
  label: "eventShowDay:dressingRooms.booking",
  errors: "eventShowDay",
  nameOf: ({ occupant }) => occupant,
  refersTo: { talent_booking: ["talentBookingId"], dressing_room: ["roomId"] },
});
