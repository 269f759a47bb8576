import { clockAt } from "../../events/event-rules.ts";
import { groupBy, sum } from "../../rows.ts";
import type { EventRow, World } from "../../world.ts";
import { cuesOn, endOf, laterBy, minutesBetween, type CueRow } from "../cues.ts";

const later = (one: string, other: string) => (one > other ? one : other);

/** Often nobody calls or ends these: a stage is late once the act after them is. */
const BETWEEN_ACTS = new Set(["load_in", "rig", "sound_check", "changeover", "announcement", "de_rig", "load_out"]);

const LONGEST_CHANGEOVER = 30;

const isToCome = ({ status }: CueRow) => status === "planned" || status === "standby";

/** When a cue was, or will be, over. */
const finishOf = ({ actual_start, actual_finish, duration_minutes }: CueRow, now: string) =>
  actual_finish ?? later(now, laterBy(actual_start!, duration_minutes));

/** How far a cue was, or is, behind its plan; negative if it is ahead. */
const delayOf = (cue: CueRow, now: string): number =>
  cue.duration_minutes
    ? minutesBetween(endOf(cue), finishOf(cue, now))
    : minutesBetween(cue.starts_at, cue.actual_start!);

const lastCallOf = ({ actual_start, actual_finish }: CueRow) => actual_finish ?? actual_start!;

/** How far a stage is behind what is planned next on it. */
function latenessOf(last: CueRow, next: CueRow | undefined, now: string): number {
  // A late sound check leaves the evening's acts on time, unless it lasts until then.
  if (BETWEEN_ACTS.has(last.kind))
    return next && next.kind !== "curfew"
      ? Math.max(0, minutesBetween(next.starts_at, later(now, finishOf(last, now))))
      : 0;
  const delay = delayOf(last, now);
  const isOn = !!last.duration_minutes && !last.actual_finish;
  // A curfew waits for nobody.
  if (next?.kind === "curfew" && !isOn) return 0;
  if (!next) return delay;
  // What comes next may have moved already to make up for it, or there is a long pause.
  const pause = minutesBetween(endOf(last), next.starts_at) - LONGEST_CHANGEOVER;
  const madeUp = Math.max(0, next.moved_minutes - last.moved_minutes, pause);
  const behind = delay > 0 ? Math.max(0, delay - madeUp) : delay;
  const isOver = !!last.duration_minutes && !!last.actual_finish;
  return isOver && now > next.starts_at ? Math.max(behind, minutesBetween(next.starts_at, now)) : behind;
}

/** An hour after all of a stage's day should have ended, what nobody has called or ended by then was forgotten. */
const isLongOver = (cues: CueRow[], now: string) =>
  cues.every((cue) => laterBy(cue.actual_start ?? cue.starts_at, cue.duration_minutes + 60) <= now);

function stageTimingOf(stage_id: number | null, cues: CueRow[], now: string, isAsCalled: boolean) {
  const left = isLongOver(cues, now) ? [] : cues;
  const timed = cues.filter(({ actual_start }) => actual_start);
  // An earlier act may be entered afterwards.
  const lastAct = timed.findLast(({ kind }) => !BETWEEN_ACTS.has(kind));
  const last = timed
    .filter(({ starts_at }) => !lastAct || starts_at >= lastAct.starts_at)
    .toSorted((one, other) => one.actual_start!.localeCompare(other.actual_start!))
    .at(-1);
  const toCome = left.filter((cue) => isToCome(cue) && (!last || cue.starts_at >= last.starts_at));
  const nextAct = toCome.find(({ kind }) => !BETWEEN_ACTS.has(kind));
  const current = left.findLast(({ status }) => status === "live");
  const next = !current && nextAct && nextAct.starts_at <= now ? nextAct : toCome[0];
  const behind = last && left.length ? latenessOf(last, nextAct, isAsCalled ? lastCallOf(last) : now) : 0;
  const isOverdue = isAsCalled && !!nextAct && laterBy(nextAct.starts_at, behind) < now;
  const variances = timed.map((cue) => ({
    cue_id: Number(cue.id),
    minutes: minutesBetween(cue.starts_at, cue.actual_start!),
  }));
  return {
    stage_id,
    state: !last ? "not_tracking" : current || next ? "running" : "finished",
    current_cue_id: current ? Number(current.id) : null,
    next_cue_id: next ? Number(next.id) : null,
    lateness_minutes: isOverdue ? 0 : behind,
    report: {
      tracked: timed.length,
      started_late: variances.filter(({ minutes }) => minutes > 0).length,
      average_start_variance: timed.length ? Math.round(sum(variances, ({ minutes }) => minutes) / timed.length) : null,
      worst: variances.toSorted((one, other) => other.minutes - one.minutes)[0] ?? null,
    },
  };
}

/**
 * How a day runs against its plan, by the clocks at the event. `isAsCalled` counts a stage as late only as it was at its
 * last call, and no longer once the next is overdue: whoever calls there may just have stopped calling.
 */
export function timingOf(world: World, event: EventRow, day: string, isAsCalled = false) {
  const now = clockAt(event, world.now());
  const byStage = [...groupBy(cuesOn(world, event.id, day), ({ stage_id }) => stage_id)];
  const stages = byStage.map(([stageId, ofStage]) => stageTimingOf(stageId, ofStage, now, isAsCalled));
  const cueTimings = byStage.flatMap(([, ofStage], index) =>
    ofStage.map((cue) => {
      const { actual_start, actual_finish, duration_minutes } = cue;
      const behind = isToCome(cue) && cue.kind !== "curfew" ? Math.max(0, stages[index]!.lateness_minutes) : 0;
      const start = actual_start ?? laterBy(cue.starts_at, behind);
      return {
        cue_id: Number(cue.id),
        actual_start,
        actual_finish,
        start_variance: actual_start && minutesBetween(cue.starts_at, actual_start),
        finish_variance: actual_finish && minutesBetween(endOf(cue), actual_finish),
        projected_start: start,
        projected_end: actual_finish ?? laterBy(start, duration_minutes),
      };
    }),
  );
  return { stages, cues: cueTimings };
}
