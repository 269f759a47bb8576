// A set is on at one time: its performance on the schedule and its cue in the run of show follow each other.
import type { artistFields } from "../../artists/artists.ts";
import { nameOfSet, programmingItems, type ProgrammingItemRow } from "../../artists/programme.ts";
import { announce, whenChanged } from "../../workspace/changes.ts";
import { amend, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { cues, endOf, nightOf, type CueRow } from "../cues.ts";
import { isLocked } from "./cue-routes.ts";
import { minutesBetween } from "./timing.ts";

/** What the schedule says of a set, as its cue has it. */
const cueOf = (world: World, set: ProgrammingItemRow): Partial<CueRow> => ({
  title: nameOfSet(world, set),
  day_date: nightOf(set.start_at),
  stage_id: set.venue_id,
  starts_at: set.start_at,
  talent_booking_id: set.participants[0]?.talent_booking_id ?? null,
  ...(set.end_at && { duration_minutes: minutesBetween(set.start_at, set.end_at) }),
});

const setOf = (cue: CueRow): Partial<ProgrammingItemRow> => ({
  venue_id: cue.stage_id,
  start_at: cue.starts_at,
  end_at: endOf(cue),
});

function without<Row extends object>(row: Row, known: Row): Partial<Row> {
  const fields = Object.entries(row).filter(([name, value]) => known[name as keyof Row] !== value);
  return Object.fromEntries(fields) as Partial<Row>;
}

whenChanged<ProgrammingItemRow>("programming_item", (world, { before, after }, user) => {
  const changes = before && after && without(cueOf(world, after), cueOf(world, before));
  // Whoever has left it can't be named any more.
  if (changes && before.participants.length !== after.participants.length) changes.title = nameOfSet(world, after);
  for (const cue of cues(world).all((each) => each.programming_item_id === Number(before?.id))) {
    // The plan of a locked day stays.
    if (isLocked(world, cue)) continue;
    if (!changes) {
      cues(world).remove(cue.id);
      announce(world, "cue", { before: cue }, user);
    } else if (Object.keys(without(changes, cue)).length) amend(world, "cue", cue, changes, user);
  }
});

/** A set without its act isn't on, unless somebody else plays it or it has a name of its own. */
whenChanged("talent_booking", (world, { before, after }, user) => {
  if (!before || after) return;
  const isTheirs = ({ talent_booking_id }: { talent_booking_id: number }) => talent_booking_id === Number(before.id);
  for (const set of programmingItems(world).all(({ participants }) => participants.some(isTheirs))) {
    const participants = set.participants.filter((each) => !isTheirs(each));
    if (participants.length || set.title) amend(world, "programming_item", set, { participants }, user);
    else {
      programmingItems(world).remove(set.id);
      announce(world, "programming_item", { before: set }, user);
    }
  }
});

/** An act with another name has it in the run of show too. */
whenChanged<WorkspaceRow & typeof artistFields>("talent_booking", (world, { before, after }, user) => {
  const [was, is] = [before?.display_name, after?.display_name];
  if (!was || !is || was === is) return;
  const named = cues(world).all(
    ({ eventId, kind, title }) => eventId === after!.eventId && kind === "set" && title.includes(was),
  );
  for (const cue of named) amend(world, "cue", cue, { title: cue.title.replace(was, () => is) }, user);
});

whenChanged<CueRow>("cue", (world, { before, after }, user) => {
  const set = before && after && programmingItems(world).find(after.programming_item_id ?? "");
  if (!set) return;
  const changes = without(setOf(after), setOf(before));
  // A set with an open end keeps it when it moves.
  if (!set.end_at && after.duration_minutes === before.duration_minutes) delete changes.end_at;
  if (Object.keys(without(changes, set)).length) amend(world, "programming_item", set, changes, user);
});
