// Worked hours: every place on the rota that has begun is a line, with the times at which its person came and went.
import { Refusal } from "../../answers.ts";
import { workDayOf } from "../../artists/programme.ts";
import { HOUR } from "../../clock.ts";
import { elapsedMinutes } from "../../events/event-rules.ts";
import { searchIn } from "../../paging.ts";
import { groupBy } from "../../rows.ts";
import { fromApiTime, toIso } from "../../times.ts";
import { announce } from "../../workspace/changes.ts";
import { noNumber, noText, workspaceTable } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { organisations } from "../organisations.ts";
import { isAnotherOfList } from "../person-ref.ts";
import { identityOf, workerNameOf } from "../person.ts";
import { changePlace, clockOf, type PlaceRow } from "../rota/staffing.ts";
import { shiftPlaces } from "../shift-places.ts";
import { shifts, type ShiftRow } from "../shifts.ts";

/**
 * One step in the life of a place's hours, with the check-in and check-out times that it was
 * about.
 */
interface HistoryEntry {
  /** "approved" or "adjusted". */
  kind: string;
  at: string;
  by: string;
  reason: string | null;
  checked_in_at: string | null;
  checked_out_at: string | null;
}

/** What has been decided about a place's hours. Its id is the place's. */
const decisions = workspaceTable(
  { approved_at: noText, recorded_minutes: noNumber, history: [] as HistoryEntry[] },
  // At last summer's festival, the first day's hours are through.
  (world) =>
    shiftPlaces(world)
      .all(({ eventId, status }) => eventId === "108" && status === "checked_out")
      .slice(0, 11)
      .map(({ id, eventId }) => ({ id, eventId, approved_at: toIso(world.startedAt) })),
);

/**
 * A missing time gives 0, and so does an end before the start, so the result isn't negative.
 */
const minutesOf = (world: World, { eventId }: PlaceRow, from: string | null, to: string | null) =>
  from && to ? Math.max(0, Math.round(elapsedMinutes(world, eventId, from, to))) : 0;

/** Who forgot to check out isn't on shift for ever. */
const LATE_CHECK_OUT = 2 * HOUR;
/**
 * Up to an hour more or less than planned is normal: 60 minutes over raises no flag, 61 do.
 */
const ODD_MINUTES = 60;

/**
 * Builds a line afresh from the place, its shift and any decision about it. Nothing of it is
 * stored, so a line goes stale as soon as one of these changes.
 */
function lineOf(world: World, place: PlaceRow, shift: ShiftRow, now: string) {
  const { checked_in_at, checked_out_at, status } = place;
  const decision = decisions(world).find(place.id);
  // With a shift that ends at 18:00, somebody without a check-out counts as on shift until just
  // before 20:00. After that the line waits with the flag "no_check_out".
  const isOnShift =
    !!checked_in_at && !checked_out_at && fromApiTime(now) < fromApiTime(shift.ends_at) + LATE_CHECK_OUT;
  // For somebody on shift the minutes run up to now. Without a check-out after that time there is
  // no end to count to, and the total is 0.
  const total_minutes = minutesOf(world, place, checked_in_at, isOnShift ? now : checked_out_at);
  const scheduled_minutes = minutesOf(world, place, shift.starts_at, shift.ends_at);
  const odd = total_minutes - scheduled_minutes;
  const isMissed = status === "no_show";
  // This holds only for lines that are neither missed nor on shift; the `state` below checks those
  // two first.
  const waiting = decision?.approved_at ? "approved" : "waiting";
  // For 480 planned minutes and 550 worked, `odd` is 70, so the line gets "longer_than_planned".
  // The two comparisons need a check-out, as an unfinished line would look far too short.
  const flags = [
    !checked_in_at && "no_check_in",
    checked_in_at && !checked_out_at && "no_check_out",
    checked_out_at && odd > ODD_MINUTES && "longer_than_planned",
    checked_out_at && odd < -ODD_MINUTES && "shorter_than_planned",
  ].filter((flag) => typeof flag === "string");
  const organisation = organisations(world).find(shift.organisation_id ?? "");
  return {
    place,
    shift,
    person: identityOf(world, place),
    assignment_id: Number(place.id),
    shift_id: Number(shift.id),
    day: workDayOf(world, place.eventId, shift.starts_at),
    person_name: workerNameOf(world, place),
    organisation: organisation ? { id: Number(organisation.id), name: organisation.name } : null,
    department: shift.department,
    role: shift.role,
    starts_at: shift.starts_at,
    ends_at: shift.ends_at,
    checked_in_at,
    checked_out_at,
    state: isMissed ? "no_show" : isOnShift ? "on_shift" : waiting,
    total_minutes,
    scheduled_minutes,
    adjustment_minutes: decision?.recorded_minutes == null ? 0 : total_minutes - decision.recorded_minutes,
    flags: isMissed || isOnShift ? [] : flags,
    // It counts what happens to the place, and what is decided about its hours.
    version: place.version + (decision?.version ?? 0),
  };
}
export type Line = ReturnType<typeof lineOf>;

/** Who was in two places at once has something to explain. */
function flagOverlaps(lines: Line[]): void {
  // Without a check-out there is no end to compare with, so such lines neither get the flag nor
  // cause it.
  const worked = lines.filter(({ checked_out_at }) => checked_out_at);
  for (const own of groupBy(worked, ({ person }) => person).values()) {
    const inOrder = own.toSorted((one, other) => one.checked_in_at!.localeCompare(other.checked_in_at!));
    for (const [at, line] of inOrder.entries()) {
      // The comparison takes in more than the line just before, since a long stay can reach past
      // several later ones.
      const earlier = inOrder.slice(0, at).filter(({ place }) => !isAnotherOfList(place, line.place));
      // Somebody who checks out of one place at 13:00 but came to another at 12:30 gets the flag
      // on the later line. Coming at exactly 13:00 is no overlap.
      if (earlier.some(({ checked_out_at }) => line.checked_in_at! < checked_out_at!)) line.flags.push("overlap");
    }
  }
}

export interface LineFilters {
  /** "waiting" or "approved". */
  view?: string;
  day?: string;
  /** An organisation's id, or "none" for the event's own people. */
  organisation?: string;
  /** "flagged" */
  show?: string;
  search?: string;
}

/**
 * A filter that is absent or empty lets every line through. Lines without an organisation are
 * compared as "none".
 */
const isIn =
  ({ day, organisation }: LineFilters) =>
  (line: Line) =>
    (!day || line.day === day) && (!organisation || String(line.organisation?.id ?? "none") === organisation);

/**
 * The view "waiting" includes people who are still on shift, although their hours can't be
 * approved yet. Callers that need approvable lines must check the state as well.
 */
export const isInView =
  ({ view, show }: LineFilters) =>
  (line: Line) =>
    (!view || view === "all" || line.state === view || (view === "waiting" && line.state === "on_shift")) &&
    (show !== "flagged" || line.flags.length > 0);

/** All lines of an event, the latest first. */
export function linesAt(world: World, eventId: string): Line[] {
  // The clock is read once, so that all lines are judged by the same moment.
  const now = clockOf(world, eventId);
  // A place becomes a line once its person has checked in, is marked as a no-show, or the shift
  // has ended without being cancelled. Somebody who checked in keeps the line even when the shift
  // is cancelled.
  const lines = shiftPlaces(world)
    .all((place) => place.eventId === eventId && !["declined", "removed"].includes(place.status))
    .flatMap((place) => {
      const shift = shifts(world).find(place.shift_id);
      if (!shift) return [];
      const isDue = !shift.cancelled && (place.status === "no_show" || shift.ends_at < now);
      // Whoever came before a shift was called off is paid for it.
      return place.checked_in_at || isDue ? lineOf(world, place, shift, now) : [];
    });
  // This has to see the event's whole list. After filtering by day or organisation, the other half
  // of an overlap could be gone.
  flagOverlaps(lines);
  return lines.toSorted(
    (one, other) => other.starts_at.localeCompare(one.starts_at) || one.person_name.localeCompare(other.person_name),
  );
}

/** The view is left to `isInView`, since the totals are of all views. */
export const narrowed = (lines: Line[], filters: LineFilters): Line[] =>
  searchIn(lines.filter(isIn(filters)), { search: filters.search }, (line) => [line.person_name]);

/**
 * Leaves out the rows and keys that serve the server's own work, and sends the rest.
 */
export const showLine = ({ place: _, shift: __, person: ___, day: ____, ...line }: Line) => line;

/**
 * Goes through the whole list rather than building one line, because the overlap flag depends on
 * the person's other lines.
 */
export function lineFor(world: World, eventId: string, assignmentId: string): Line {
  const line = linesAt(world, eventId).find(({ place }) => place.id === assignmentId);
  if (!line) throw new Refusal(404, "These hours don't exist any more");
  return line;
}

/**
 * The newest entry comes first. `toReversed` makes a copy, so the stored history keeps its order.
 */
export const historyOf = (world: World, { place }: Line) => decisions(world).find(place.id)?.history.toReversed() ?? [];

function decide(
  world: World,
  line: Line,
  values: { approved_at: string | null; recorded_minutes?: number },
  entry: Pick<HistoryEntry, "kind" | "reason"> & Partial<HistoryEntry>,
  by: string,
): void {
  const { place } = line;
  const at = toIso(world.now());
  // A new decision starts at version 0 and is raised to 1 below. The line's version is the sum
  // with the place's version, so a first decision already changes it.
  const fresh = { approved_at: null, recorded_minutes: null, history: [], version: 0, created_at: at, updated_at: at };
  const row =
    decisions(world).find(place.id) ?? decisions(world).add({ id: place.id, eventId: place.eventId, ...fresh });
  const { checked_in_at, checked_out_at } = place;
  // `values` replaces just what it names: an approval leaves out `recorded_minutes`, so the
  // minutes from before an earlier correction survive it.
  Object.assign(row, values, { version: row.version + 1, updated_at: at });
  row.history.push({ at, by, checked_in_at, checked_out_at, ...entry });
}

/** Why hours can't be approved as they are; nothing where they can. */
export const obstacleTo = ({ state, checked_out_at }: Line): string | undefined =>
  state !== "waiting" ? "not_waiting" : checked_out_at ? undefined : "no_check_out";

/** Approves what is still as it was read. `self` is the person who approves, where they are on the rota themselves. */
export function approveLines(
  world: World,
  eventId: string,
  wanted: { assignment_id: number; version?: number }[],
  { by, self }: { by: string; self?: string },
) {
  const lines = new Map(linesAt(world, eventId).map((line) => [line.assignment_id, line]));
  const skipped: { assignment_id: number; reason: string }[] = [];
  let [approved, approved_minutes] = [0, 0];
  for (const { assignment_id, version } of wanted) {
    const line = lines.get(Number(assignment_id));
    // Without a version there is nothing to compare, and the line is approved as it stands now.
    const isChanged = !line || (version !== undefined && version !== line.version);
    // The first reason that applies is the one reported: a stale line is "changed" even if it also
    // lacks a check-out.
    const reason = isChanged ? "changed" : line.person === self ? "own_line" : obstacleTo(line);
    if (reason || !line) {
      skipped.push({ assignment_id, reason: reason ?? "changed" });
      continue;
    }
    decide(world, line, { approved_at: toIso(world.now()) }, { kind: "approved", reason: null }, by);
    approved += 1;
    approved_minutes += line.total_minutes;
  }
  const last = decisions(world).find(wanted.at(-1)?.assignment_id);
  if (approved && last) announce(world, "hours_line", { before: last, after: last });
  return { approved, approved_minutes, skipped };
}

export interface SentAdjustment {
  checked_in_at?: string;
  checked_out_at?: string;
  reason?: string;
  /**
   * The line's version as the sender last saw it; leaving it out skips the check for conflicts.
   */
  expected_version?: number;
}

/** Corrects when somebody came and went. Hours that were approved wait for another look. */
export function adjustLine(world: World, line: Line, sent: SentAdjustment, by: string, user?: UserRow): Line {
  // A time that isn't sent becomes empty and counts as 0 minutes, which is refused below. Both
  // times are therefore needed, even to correct one.
  const { checked_in_at = "", checked_out_at = "", reason = "", expected_version } = sent;
  if (expected_version !== undefined && expected_version !== line.version)
    throw new Refusal(409, "Somebody else has changed these hours", { code: "version_conflict", data: showLine(line) });
  // More than 0 and at most 1440 minutes are accepted. From 22:00 to 06:00 the next day gives 480;
  // the two swapped would be negative, become 0 and be refused. Written as `!(minutes > 0)`, the
  // check also catches a result that isn't a number.
  const minutes = minutesOf(world, line.place, checked_in_at, checked_out_at);
  if (!(minutes > 0) || minutes > 24 * 60)
    throw new Refusal(422, "Validation failed", { code: "invalid_times", fields: { checkedOutAt: "After check-in" } });
  if (!reason.trim()) throw new Refusal(422, "Validation failed", { fields: { reason: "Required" } });
  // Gets back the minutes from before the first correction. With 480 recorded and corrected to
  // 450, the adjustment is -30; at the next correction 450 - (-30) gives 480 again, so the
  // difference is still measured from the start.
  const recorded_minutes = line.total_minutes - line.adjustment_minutes;
  changePlace(world, line.place, { checked_in_at, checked_out_at, status: "checked_out" }, user);
  decide(world, line, { approved_at: null, recorded_minutes }, { kind: "adjusted", reason: reason.trim() }, by);
  // The line passed in was worked out before the change, so it is looked up again for its new
  // totals, flags and version.
  return lineFor(world, line.place.eventId, line.place.id);
}
