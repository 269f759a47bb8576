// A set is on at one time: its performance on the schedule and its cue in the run of show follow each other.
import { isDeepStrictEqual } from "node:util";
import { daysMoved } from "../../../src/kernel/format/wall-clock.ts";
import { setsOf } from "../../artists/advances.ts";
import type { artistFields } from "../../artists/artists.ts";
import {
  eventDayOf,
  guardProgramme,
  isPerformed,
  movesWithEvent,
  programmingItems,
  whenDayIsRedated,
  type eventDayFields,
  type ProgrammingItemRow,
} from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import { amend, type WorkspaceRow } from "../../workspace/collection.ts";
import type { EventRow, UserRow, World } from "../../world.ts";
import {
  actsOf,
  cueOfSet,
  cues,
  cuesOn,
  endOf,
  laterBy,
  minutesBetween,
  setIdOf,
  setsOn,
  type CueRow,
} from "../cues.ts";
import { clockOf } from "../rota/staffing.ts";
import { isLocked, refuseLocked } from "./cue-routes.ts";
import { addCue, LAST_ENTRY } from "./planning.ts";

const setOf = (cue: CueRow): Partial<ProgrammingItemRow> => ({
  venue_id: cue.stage_id,
  start_at: cue.starts_at,
  end_at: endOf(cue),
});

function without<Row extends object>(row: Row, known: Row): Partial<Row> {
  const fields = Object.entries(row).filter(([name, value]) => !isDeepStrictEqual(known[name as keyof Row], value));
  return Object.fromEntries(fields) as Partial<Row>;
}

function removeCue(world: World, cue: CueRow, user?: UserRow): void {
  cues(world).remove(cue.id);
  announce(world, "cue", { before: cue }, user);
}

const cuesOfSet = (world: World, id: string) => cues(world).all((cue) => setIdOf(cue) === Number(id));

/** An act loads in and checks its sound where it plays: its cues to come move with the next of its sets on their stage. */
whenChanged<ProgrammingItemRow>("programming_item", (world, { before, after }, user) => {
  const stage_id = after?.venue_id;
  if (!before || !stage_id || stage_id === before.venue_id) return;
  const now = clockOf(world, after.eventId);
  for (const act of after.participants) {
    const others = setsOf(world, { ...act, eventId: after.eventId }).filter(({ id }) => id !== after.id);
    const isLeft = ({ stage_id: stage, starts_at }: CueRow) => {
      if (!stage || (stage !== before.venue_id && stages(world).find(stage))) return false;
      const there = [before, ...others.filter(({ venue_id }) => venue_id === stage)].toSorted((one, other) =>
        one.start_at.localeCompare(other.start_at),
      );
      return (there.find(({ start_at }) => start_at >= starts_at) ?? there.at(-1)) === before;
    };
    const left = cues(world).all(
      (cue) =>
        cue.talent_booking_id === act.talent_booking_id &&
        !cue.programming_item_id &&
        cue.status === "planned" &&
        endOf(cue) > now &&
        isLeft(cue),
    );
    for (const cue of left)
      if (![cue, { ...cue, stage_id }].some((place) => isLocked(world, place)))
        amend(world, "cue", cue, { stage_id }, user);
  }
});

whenChanged<ProgrammingItemRow>("programming_item", (world, { before, after }, user) => {
  const was = before && isPerformed(before) ? cueOfSet(world, before) : undefined;
  const is = after && isPerformed(after) ? cueOfSet(world, after) : undefined;
  const known = cuesOfSet(world, (after ?? before)!.id);
  if (is && !known.length && is.day_date !== was?.day_date) addTo(world, after!.eventId, is, user);
  for (const cue of known) {
    if (!is) {
      removeCue(world, cue, user);
      continue;
    }
    const changes: Partial<CueRow> = was ? without(is, was) : is;
    if (!after!.end_at) delete changes.duration_minutes;
    // Whoever has left it can't be named any more.
    if (before!.participants.length !== after!.participants.length) changes.title = is.title;
    // Without an act and a stage it would be everybody's. As other cues do, it stays on a stage that is deleted.
    if (was?.stage_id && !is.talent_booking_id && !stages(world).find(was.stage_id)) delete changes.stage_id;
    if (!Object.keys(without(changes, cue)).length) continue;
    moveChangeover(world, cue, { ...cue, ...changes }, user);
    moveSetUp(world, cue, { ...cue, ...changes }, user);
    amend(world, "cue", cue, changes, user);
  }
});

/** The one after a set begins when the set ends. */
function moveChangeover(world: World, was: CueRow, is: CueRow, user?: UserRow): void {
  if (is.day_date !== was.day_date || is.stage_id !== was.stage_id) return;
  const changeover = cuesOn(world, was.eventId, was.day_date).find(
    ({ kind, status, stage_id, starts_at }) =>
      kind === "changeover" && status === "planned" && stage_id === was.stage_id && starts_at === endOf(was),
  );
  if (changeover) amend(world, "cue", changeover, { starts_at: endOf(is) }, user);
}

/**
 * What an act does right before its set, such as unloading and then its sound check, is over when the set begins. Once
 * it plays on another day instead, it does everything else there, too.
 */
function moveSetUp(world: World, was: CueRow, is: CueRow, user?: UserRow): void {
  const acts = actsOf(world, was);
  const later = minutesBetween(was.starts_at, is.starts_at);
  const days = daysMoved(was.starts_at, is.starts_at);
  const stillOn = setsOn(world, was.eventId, was.day_date).flatMap((set) => actsOf(world, set));
  const begins = [was.starts_at];
  for (const cue of cuesOn(world, was.eventId, was.day_date).toReversed()) {
    const act = cue.talent_booking_id ?? 0;
    if (cue.status !== "planned" || setIdOf(cue) || isLocked(world, cue) || !acts.includes(act)) continue;
    const isRightBefore = begins.includes(endOf(cue));
    if (isRightBefore) begins.push(cue.starts_at);
    const minutes = isRightBefore ? later : stillOn.includes(act) ? 0 : days * 24 * 60;
    if (minutes) amend(world, "cue", cue, { day_date: is.day_date, starts_at: laterBy(cue.starts_at, minutes) }, user);
  }
}

/**
 * A day whose sets are planned gets the new ones too, and one whose doors are planned its first, such as a replacement
 * of its only act. What was left out of its first plan stays out.
 */
function addTo(world: World, eventId: string, cue: ReturnType<typeof cueOfSet>, user?: UserRow): void {
  const isFirst = setsOn(world, eventId, cue.day_date).length === 1;
  const isPlanned = cuesOn(world, eventId, cue.day_date).some(
    ({ programming_item_id, kind }) => programming_item_id || (isFirst && kind === "doors"),
  );
  if (isPlanned && !isLocked(world, { ...cue, eventId })) addCue(world, eventId, cue, user);
}

movesWithEvent("cue", cues, ({ day_date, starts_at }, moved) => ({
  day_date: moved(day_date),
  starts_at: moved(starts_at),
}));

/** The plan of a locked day stays, and with it its sets on the schedule: nobody would be told of another one. */
guardProgramme((world, { before, after }) => {
  if (!before) {
    if (after && isPerformed(after)) refuseLocked(world, { ...cueOfSet(world, after), eventId: after.eventId });
    return;
  }
  const isSame =
    !!after &&
    isPerformed(after) &&
    after.start_at === before.start_at &&
    after.end_at === before.end_at &&
    after.venue_id === before.venue_id;
  if (isSame) return;
  for (const cue of cuesOfSet(world, before.id)) {
    refuseLocked(world, cue);
    if (after) refuseLocked(world, { ...cue, ...cueOfSet(world, after) });
  }
});

/** A night that lasts longer, or not so long, has other sets. */
whenChanged("event_day", (world, { before, after }, user) => {
  for (const cue of cues(world).all(({ eventId }) => eventId === (after ?? before)!.eventId)) {
    const day_date = cue.programming_item_id ? eventDayOf(world, cue.eventId, cue.starts_at) : cue.day_date;
    if (day_date !== cue.day_date) amend(world, "cue", cue, { day_date }, user);
  }
});

/**
 * The doors open with their day, unless the event names their time or they were planned for another one. A festival that
 * begins at another hour opens so on its first day only.
 */
whenChanged<WorkspaceRow & typeof eventDayFields>("event_day", (world, { before, after }, user) => {
  if (!before || !after || before.date !== after.date || before.start_time === after.start_time) return;
  const { checkInStart, startDate = "" } = world.events.find(after.eventId) ?? {};
  if (checkInStart?.startsWith(after.date)) return;
  if (after.date > startDate.slice(0, 10) && after.start_time === startDate.slice(11, 16)) return;
  const [was, starts_at] = [before, after].map(({ date, start_time }) => `${date} ${start_time}:00`);
  for (const cue of cuesOn(world, after.eventId, after.date))
    if (cue.kind === "doors" && cue.starts_at === was && !isLocked(world, cue))
      amend(world, "cue", cue, { starts_at }, user);
});

/** The doors and the last entry are called when the event names them, unless they were planned for another time. */
export function followDoors(world: World, event: EventRow, before: EventRow, user: UserRow): void {
  const doors = (row: EventRow) => row.checkInStart ?? row.startDate ?? "";
  const lastEntry = (row: EventRow) => row.checkInEnd ?? (row.endDate ? laterBy(row.endDate, -60) : "");
  for (const cue of cuesOn(world, event.id, doors(event).slice(0, 10))) {
    const timeOf = cue.title === LAST_ENTRY ? lastEntry : doors;
    const [was, starts_at] = [timeOf(before), timeOf(event)];
    // A festival's last entry is that of its last day.
    const isMeant =
      cue.kind === "doors" || (cue.title === LAST_ENTRY && eventDayOf(world, event.id, starts_at) === cue.day_date);
    if (isMeant && was !== starts_at && cue.starts_at.slice(11) === was.slice(11) && !isLocked(world, cue))
      amend(world, "cue", cue, { starts_at }, user);
  }
}

whenDayIsRedated((world, event, from, day_date, user) => {
  for (const cue of cues(world).all(({ eventId, day_date: day }) => eventId === event && day === from))
    amend(world, "cue", cue, { day_date }, user);
});

/** A set without its act isn't on, unless somebody else plays it or it has a name of its own; nor is its sound check. */
whenChanged("talent_booking", (world, { before, after }, user) => {
  if (!before || after) return;
  const isTheirs = ({ talent_booking_id }: { talent_booking_id: number | null }) =>
    talent_booking_id === Number(before.id);
  for (const set of programmingItems(world).all(({ participants }) => participants.some(isTheirs))) {
    const participants = set.participants.filter((each) => !isTheirs(each));
    if (participants.length || set.title) amend(world, "programming_item", set, { participants }, user);
    else {
      programmingItems(world).remove(set.id);
      announce(world, "programming_item", { before: set }, user);
    }
  }
  for (const cue of cues(world).all((each) => !each.programming_item_id && isTheirs(each))) removeCue(world, cue, user);
});

/** An act with another name has it in the run of show too. */
whenChanged<WorkspaceRow & typeof artistFields>("talent_booking", (world, { before, after }, user) => {
  const [was, is] = [before?.display_name, after?.display_name];
  if (!was || !is || was === is) return;
  const named = cues(world).all(
    ({ eventId, kind, talent_booking_id, title }) =>
      eventId === after!.eventId && (kind === "set" || talent_booking_id === Number(after!.id)) && title.includes(was),
  );
  for (const cue of named) amend(world, "cue", cue, { title: cue.title.replace(was, () => is) }, user);
});

/** A set that is typed into the run of show is the one that its act plays then. */
whenChanged<CueRow>("cue", (world, { before, after }, user) => {
  if (before || after?.kind !== "set" || !after.talent_booking_id || setIdOf(after)) return;
  const set = setsOn(world, after.eventId, after.day_date).find(
    ({ talent_booking_id, stage_id, starts_at, programming_item_id }) =>
      talent_booking_id === after.talent_booking_id &&
      stage_id === after.stage_id &&
      starts_at === after.starts_at &&
      !cuesOfSet(world, String(programming_item_id)).length,
  );
  if (!set) return;
  const { programming_item_id: typed_for, duration_minutes } = set;
  amend(world, "cue", after, { typed_for, duration_minutes }, user);
});

whenChanged<CueRow>("cue", (world, { before, after }, user) => {
  const set = before && after && programmingItems(world).find(setIdOf(after) ?? "");
  if (!set) return;
  const changes = without(setOf(after), setOf(before));
  // A set with an open end keeps it when it moves.
  if (!set.end_at && after.duration_minutes === before.duration_minutes) delete changes.end_at;
  if (Object.keys(without(changes, set)).length) amend(world, "programming_item", set, changes, user);
});
