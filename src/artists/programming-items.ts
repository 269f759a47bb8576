import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { asClock, shiftClock } from "@/kernel/format/wall-clock";
import { collection } from "@/workspace/collection";
import type { StageRecord } from "./stages";

const ProgrammingItemRecord = record({
  id,
  kind: textOr("stage_performance"),
  vertical: textOr("music"),
  title: text,
  description: text,
  notes: text,
  status: textOr("confirmed"),
  /** The stage. */
  venueId: optional(text),
  venueLabel: text,
  /** On the event's own clock: "2027-06-12 21:30:00". */
  startAt: text,
  endAt: optional(text),
  capacity: optional(number),
  requiresTicket: flag,
  participants: list(record({ talentBookingId: text })),
  version: number,
});
export type ProgrammingItemRecord = Infer<typeof ProgrammingItemRecord>;

/** Everything on the event's programme, the sets on its stages included. */
export const programmingItems = collection({
  path: "programming-items",
  kind: "programming_item",
  of: ProgrammingItemRecord,
  toBody: (item) => ({
    kind: item.kind,
    vertical: item.vertical,
    title: item.title || null,
    description: item.description || null,
    notes: item.notes || null,
    status: item.status,
    venue_id: toServerId(item.venueId),
    venue_label: item.venueLabel || null,
    start_at: asClock(item.startAt),
    end_at: item.endAt && asClock(item.endAt),
    capacity: item.capacity,
    requires_ticket: item.requiresTicket,
    participants: item.participants.map(({ talentBookingId }) => ({ talent_booking_id: toServerId(talentBookingId) })),
  }),
  label: "eventManagement:records.programmingItem",
  nameOf: ({ title, kind }) => title || kind,
  refersTo: { stage: ["venueId"] },
});

/** Where it is: on a stage, or wherever its text says. */
export const placeOf = (
  { venueId, venueLabel }: Pick<ProgrammingItemRecord, "venueId" | "venueLabel">,
  stages: readonly Pick<StageRecord, "id" | "name">[],
): string => stages.find(({ id: stageId }) => stageId === venueId)?.name || venueLabel;

/** The same back again: a stage that has this name, else the text. */
export function venueNamed(place: string, stages: readonly Pick<StageRecord, "id" | "name">[]) {
  const name = place.trim();
  const stage = stages.find((each) => each.name.trim() === name);
  return { venueId: stage?.id ?? null, venueLabel: stage ? "" : name };
}

export const isSet = ({ kind }: Pick<ProgrammingItemRecord, "kind">) => kind === "stage_performance";

/** The sets on the stages that have a time, as the schedule shows them. */
export const timeSlotsOf = (items: readonly ProgrammingItemRecord[]) => slotsOf(items.filter(isSet));

/** All at which somebody is on: the sets, and the talks and all else with its people. */
export const appearancesOf = (items: readonly ProgrammingItemRecord[]) =>
  slotsOf(items.filter((item) => isSet(item) || item.participants.length));

/** Everything that has a time. */
export const slotsOf = (items: readonly ProgrammingItemRecord[]) =>
  items
    .filter(({ startAt }) => startAt.length >= 16)
    .map((item) => ({
      id: item.id,
      kind: item.kind,
      artistId: item.participants[0]?.talentBookingId ?? "",
      participants: item.participants.map(({ talentBookingId }) => ({ artistId: talentBookingId })),
      stageId: item.venueId ?? "",
      venueLabel: item.venueLabel,
      date: item.startAt.slice(0, 10),
      startTime: item.startAt.slice(11, 16),
      endTime: item.endAt?.slice(11, 16) ?? "",
      // What is long to read in a talk is one word in a set, such as "Headline".
      setType: isSet(item) ? item.description : item.title,
      notes: item.notes,
      label: item.title || undefined,
    }));

export type TimeSlotRecord = ReturnType<typeof timeSlotsOf>[number];

/** The same times as an item has them. A set that doesn't end after its start ends on the next day. */
export function itemTimesOf({ date, startTime, endTime }: Pick<TimeSlotRecord, "date" | "startTime" | "endTime">) {
  const endDate = endTime > startTime ? date : shiftClock(date, { days: 1 });
  return { startAt: `${date} ${startTime}:00`, endAt: endTime ? `${endDate} ${endTime}:00` : null };
}

interface Booked {
  id: string;
  date: string;
  setTime: string;
  setDuration: string;
}

/** The artists with the day, time and length of their first set. */
export function withFirstSets<Artist extends Booked>(artists: readonly Artist[], slots: readonly TimeSlotRecord[]) {
  const first = new Map<string, TimeSlotRecord>();
  const momentOf = ({ date, startTime }: TimeSlotRecord) => `${date}T${startTime}`;
  for (const slot of slots) {
    const known = first.get(slot.artistId);
    if (!known || momentOf(slot) < momentOf(known)) first.set(slot.artistId, slot);
  }
  return artists.map((artist) => {
    const slot = first.get(artist.id);
    if (!slot) return artist;
    const minutes = minutesBetween(slot.startTime, slot.endTime);
    const setDuration = minutes ? `${minutes} min` : artist.setDuration;
    return { ...artist, date: momentOf(slot), setTime: slot.startTime, setDuration };
  });
}

const minutesOf = (time: string) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3));

/** A set that ends at an earlier hour ends after midnight. */
const minutesBetween = (start: string, end: string) => end && (minutesOf(end) - minutesOf(start) + 24 * 60) % (24 * 60);
