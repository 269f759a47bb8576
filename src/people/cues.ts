import { id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { textOr } from "@/kernel/api/fallback-fields";

/** One timed moment of a day. Its times are by the clocks at the event, and are shown as they are written. */
export const Cue = record({
  id,
  /** A cue after midnight belongs to the night before. */
  dayDate: text,
  /** Null for the whole site. */
  stageId: optional(text),
  startsAt: text,
  endsAt: text,
  /** 0 for a moment without length. */
  durationMinutes: number,
  title: text,
  /** "set", "doors", "load_in" or another word. */
  kind: text,
  status: oneOf("planned", "standby", "live", "done", "skipped"),
  departmentKeys: list(text),
  programmingItemId: optional(text),
  talentBookingId: optional(text),
  version: number,
});
export type Cue = Infer<typeof Cue>;
export type CueStatus = Cue["status"];

const CueTiming = record({
  cueId: id,
  actualStart: optional(text),
  actualFinish: optional(text),
  /** Minutes against the plan; negative ones are early. */
  startVariance: optional(number),
  finishVariance: optional(number),
  projectedStart: optional(text),
  projectedEnd: optional(text),
});
export type CueTiming = Infer<typeof CueTiming>;

const StageTiming = record({
  /** Null for the whole site. */
  stageId: optional(text),
  /** "not_tracking" while nobody times the stage. */
  state: textOr("not_tracking"),
  currentCueId: optional(text),
  nextCueId: optional(text),
  latenessMinutes: number,
  report: record({
    tracked: number,
    startedLate: number,
    averageStartVariance: optional(number),
    worst: optional(record({ cueId: text, minutes: number })),
  }),
});
type StageTiming = Infer<typeof StageTiming>;

export const isTracked = ({ state }: Pick<StageTiming, "state">): boolean => state !== "not_tracking";

const ShownStage = record({ id, name: text, colour: text });

/** A day as it runs. */
export const LiveShowDay = record({
  cues: list(Cue),
  stages: list(ShownStage),
  timing: record({ stages: list(StageTiming), cues: list(CueTiming) }),
  /** What the clocks at the event showed as the day was read. */
  now: optional(text),
});
export type LiveShowDay = Infer<typeof LiveShowDay>;

/** Below this path lies all that a change of a cue can touch. */
export const showDayPath = (eventId: string): string => `event/${eventId}/show-day`;

/** What a colleague changes is read again by itself. */
export const followsCues = { meta: { follows: ["cue", "department", "stage"] } };

export const liveShowDayQuery = (eventId: string, day: string) => ({
  ...recordQuery({ path: `${showDayPath(eventId)}/live`, params: { day, stage: "all" }, of: LiveShowDay }),
  ...followsCues,
});
