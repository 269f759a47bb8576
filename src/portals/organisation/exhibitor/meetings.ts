/*
 * Defines how the meetings section is read from the server's answer, with the types derived from
 * the same records. A booking's allowed moves are narrowed to those known here.
 */
import { field, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { readList } from "@/kernel/api/loose-values";
import { MeetingPerson } from "@/site/networking-people";

/**
 * This order is also the order of a booking's allowedMoves, since the reader filters this list by
 * the server's. An answer of ["cancel", "other", "accept"] becomes ["accept", "cancel"]: unknown
 * moves drop out and duplicates vanish.
 */
export const MEETING_MOVES = ["accept", "decline", "cancel"] as const;
export type MeetingMove = (typeof MEETING_MOVES)[number];

const MeetingBooking = record({
  id,
  status: text,
  /** Once it is fixed. */
  time: optional(record({ startsAt: moment, endsAt: moment })),
  offeredTimes: list(record({ slotId: id, startsAt: moment, endsAt: moment, passed: flag })),
  /** Null once they have left. */
  other: optional(MeetingPerson),
  message: optional(text),
  allowedMoves: field((moves): MeetingMove[] => MEETING_MOVES.filter((move) => readList(moves).includes(move))),
});
export type MeetingBooking = Infer<typeof MeetingBooking>;

const MeetingTime = record({ id, startsAt: moment, endsAt: moment });
export type MeetingTime = Infer<typeof MeetingTime>;

export const MeetingsData = record({
  timezone: text,
  /** On which the event starts. */
  eventDay: text,
  /** The usual length of a meeting. */
  minutes: number,
  settings: record({ taking: flag, usesEventTimes: flag, meetingsAtOnce: number, version: number }),
  /** The exhibitor's own, beside the event's. */
  times: list(MeetingTime),
  bookings: list(MeetingBooking),
});
export type MeetingsData = Infer<typeof MeetingsData>;
export type MeetingSettings = MeetingsData["settings"];
