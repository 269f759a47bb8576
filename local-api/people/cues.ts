import { setsOf } from "../artists/seed-line-up.ts";
import { stages } from "../artists/stages.ts";
import { eventDayOf, isPerformed, nameOfSet, programmingItems, type ProgrammingItemRow } from "../artists/programme.ts";
import { MINUTE } from "../clock.ts";
import { seededDay } from "../seed.ts";
import { fromApiTime, toApiDay, toApiTime } from "../times.ts";
import { enter, noNumber, noText, workspaceTable, type Seed, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";

/** One timed moment of a show day. All its times are by the clock on the wall there. */
export const cueFields = {
  day_date: "",
  /** Null for the whole site. */
  stage_id: noNumber,
  starts_at: "",
  /** 0 for a moment without length. */
  duration_minutes: 0,
  title: "",
  /** "doors", "changeover", "set", "announcement", "curfew", "load_in" or another word. */
  kind: "set",
  /** "planned", "standby", "live", "done" or "skipped". */
  status: "planned",
  department_keys: [] as string[],
  programming_item_id: noNumber,
  talent_booking_id: noNumber,
  /** The set on the schedule that a cue typed by hand calls. Unlike a draft's, it leaves the day's other sets to the schedule. */
  typed_for: noNumber,
  /** When it was called, and when it was over. */
  actual_start: noText,
  actual_finish: noText,
  /** By how much it is later than first planned, as the rest of a late day is. */
  moved_minutes: 0,
};

type CueFields = typeof cueFields;
export type CueRow = WorkspaceRow & CueFields;

export const laterBy = (time: string, minutes: number): string => toApiTime(fromApiTime(time) + minutes * MINUTE);

/** Between two times as clocks show them, without seconds. */
export const minutesBetween = (from: string, to: string): number =>
  (fromApiTime(to.slice(0, 16)) - fromApiTime(from.slice(0, 16))) / MINUTE;

/** What the schedule says of a set or a talk, as its cue has it. One with an open end counts as an hour long. */
export const cueOfSet = (world: World, set: ProgrammingItemRow) => ({
  kind: "set",
  title: nameOfSet(world, set) || "Set",
  day_date: eventDayOf(world, set.eventId, set.start_at),
  stage_id: set.venue_id,
  starts_at: set.start_at,
  duration_minutes: set.end_at ? minutesBetween(set.start_at, set.end_at) : 60,
  department_keys: ["stage", "sound"],
  programming_item_id: Number(set.id),
  talent_booking_id: set.participants[0]?.talent_booking_id ?? null,
});

/** Which set on the schedule a cue calls. */
export const setIdOf = (cue: Pick<CueRow, "programming_item_id"> & Partial<CueRow>): number | null =>
  cue.programming_item_id ?? cue.typed_for ?? null;

/** Whom a cue concerns: all who play its set, not only the first of them, whom it names. */
export function actsOf(
  world: World,
  { programming_item_id, talent_booking_id }: Pick<CueRow, "programming_item_id" | "talent_booking_id">,
): number[] {
  const players = programmingItems(world).find(programming_item_id ?? "")?.participants ?? [];
  if (players.length) return players.map((each) => each.talent_booking_id);
  return talent_booking_id ? [talent_booking_id] : [];
}

const LATE_MINUTES = [0, 2, 4, 1, 7];

type Moment = [day: number, time: string, minutes: number, kind: string, title: string, stage: number | null];

/** What the winter night has beside its sets. Today the hall is being built. */
const WINTER_MOMENTS: Moment[] = [
  [-9, "08:00", 120, "load_in", "Load-in", null],
  [-9, "10:00", 180, "rig", "Rig", 1],
  [-9, "14:00", 180, "sound_check", "Dress rehearsal", 1],
  [0, "15:00", 45, "sound_check", "Sound check: Orchid & Iron", 1],
  [0, "18:00", 0, "doors", "Doors", null],
  [0, "19:25", 5, "announcement", "Welcome from the stage", 1],
  [0, "20:15", 15, "changeover", "Changeover", 1],
  [0, "21:15", 15, "changeover", "Changeover", 1],
  [0, "23:00", 0, "curfew", "Curfew", null],
];
const TEAMS: Record<string, string[]> = { doors: ["security", "production"], curfew: [], load_in: ["production"] };

function momentsOf(world: World) {
  return WINTER_MOMENTS.map(([days, time, duration_minutes, kind, title, stage_id], index) => {
    const day_date = toApiDay(seededDay(world, "101", days));
    return {
      id: `101${index + 50}`,
      eventId: "101",
      day_date,
      stage_id,
      starts_at: `${day_date} ${time}:00`,
      duration_minutes,
      title,
      kind,
      department_keys: TEAMS[kind] ?? ["stage", "sound"],
      talent_booking_id: title.endsWith("Orchid & Iron") ? 1 : null,
    };
  });
}

/** The sets of the winter night, planned; and those of the festival, which ran a little late. */
const seedCues: Seed<CueFields> = (world) => [
  ...momentsOf(world),
  // Only the seeded ones: others may have been added by the time that this is asked for.
  ...setsOf(world)
    .flatMap(({ id }) => programmingItems(world).find(id) ?? [])
    .filter(({ title }) => !title)
    .map((set, index) => {
      const { id, eventId, start_at, end_at } = set;
      const late = LATE_MINUTES[index % LATE_MINUTES.length]!;
      return {
        ...cueOfSet(world, set),
        id,
        eventId,
        ...(eventId === "108" && {
          status: "done",
          actual_start: laterBy(start_at, late),
          actual_finish: laterBy(end_at!, late),
        }),
      };
    }),
];

export const cues = workspaceTable(cueFields, seedCues);

export const endOf = ({ starts_at, duration_minutes }: Pick<CueRow, "starts_at" | "duration_minutes">): string =>
  laterBy(starts_at, duration_minutes);

/** Whether whoever works on this stage needs to know it. An act without a stage is nobody's, a parade everybody's. */
export const concernsStage = ({ stage_id, kind, talent_booking_id }: CueRow, stageId: number): boolean =>
  stage_id === stageId || (stage_id === null && (kind !== "set" || !talent_booking_id));

/** As the pages get it. */
export function showCue({
  eventId: _,
  actual_start: _start,
  actual_finish: _finish,
  moved_minutes: _moved,
  typed_for: _set,
  ...cue
}: CueRow) {
  return { ...cue, id: Number(cue.id), ends_at: endOf(cue) };
}

/** In the order of the day. */
export const cuesOn = (world: World, eventId: string, day: string): CueRow[] =>
  cues(world)
    .all((cue) => cue.eventId === eventId && cue.day_date === day)
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at) || Number(one.id) - Number(other.id));

/** The sets that the schedule has on that day, as their cues. */
export const setsOn = (world: World, eventId: string, day: string) =>
  programmingItems(world)
    .all((item) => item.eventId === eventId && isPerformed(item))
    .map((item) => cueOfSet(world, item))
    .filter(({ day_date }) => day_date === day)
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));

/** What people are told of that day. As long as its sets aren't planned, they are those of the schedule. */
export function programmeOn(world: World, eventId: string, day: string): CueRow[] {
  const planned = cuesOn(world, eventId, day);
  if (planned.some(({ programming_item_id }) => programming_item_id)) return planned;
  const unsaved = { ...cueFields, eventId, version: 0, created_at: "", updated_at: "" };
  const isTyped = (id: number) => planned.some(({ typed_for }) => typed_for === id);
  const unplanned = setsOn(world, eventId, day).filter((set) => !isTyped(set.programming_item_id));
  const sets = unplanned.map((set) => ({ ...unsaved, ...set, id: `-${set.programming_item_id}` }));
  return [...planned, ...sets].toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
}

/** A day for benchmarks: as many cues as asked for, on all stages of the event, from eight in the morning on. */
export function addManyCues(world: World, eventId: string, day: string, count: number): void {
  const places = stages(world).all((stage) => stage.eventId === eventId);
  for (let place = 0; place < count; place++)
    enter(world, "cue", cues, {
      ...cueFields,
      eventId,
      day_date: day,
      stage_id: Number(places[place % places.length]!.id),
      starts_at: laterBy(`${day} 08:00:00`, Math.floor(place / places.length) * 10),
      duration_minutes: 10,
      title: `Cue ${place + 1}`,
      department_keys: ["stage", "sound"],
    });
}
