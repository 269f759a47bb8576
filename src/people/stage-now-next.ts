import { readDate } from "@/kernel/format/dates";
import { isTracked, type Cue, type CueTiming, type LiveShowDay } from "./cues";

export interface CueView {
  id: string;
  title: string;
  kind: string;
  startsAt: string;
  endsAt: string;
}

export interface StageNowNext {
  id: string;
  name: string;
  colour: string;
  now: CueView | null;
  next: CueView | null;
  /** What the rest of the stage's day begins with, such as the changeover before `next`. */
  restFrom: string | undefined;
  /** From the end of what is on to the start of what is next; null unless both are known. */
  changeoverMinutes: number | null;
  lateMinutes: number;
  /** Somebody times the stage. */
  tracking: boolean;
}

const MINUTE = 60_000;

/** A time of the event's clock as a number, read as if it were UTC. */
export const clockNumber = (time: string): number => readDate(time, "UTC")?.getTime() ?? NaN;

const isOver = ({ status }: Cue) => status === "done" || status === "skipped";

/**
 * Where nobody has called a cue yet, the clock does: what should have ended has. For who is to call them, a cue waits for
 * its call until the next one's time.
 */
function byTheClock(cues: Cue[], now: number, isCaller: boolean) {
  const left = cues.filter(
    (cue) => !isOver(cue) && (isCaller || cue.status === "live" || clockNumber(cue.endsAt) > now),
  );
  const live = left.findLast(({ status }) => status === "live");
  const current = live ?? left.findLast(({ startsAt }) => clockNumber(startsAt) <= now);
  const next = left.find((cue) => cue !== current && cue.status !== "live" && clockNumber(cue.startsAt) > now);
  const behind = live ? Math.round((now - clockNumber(live.endsAt)) / MINUTE) : 0;
  return { current, next, behind };
}

/**
 * What is on and what comes next on each of the day's stages. A stage with the id "" has the cues of the whole site.
 * `now` is what the event's clock shows, by `clockNumber`, and `mayCall` tells whose cues the user calls.
 */
export function stageNowNext(
  { stages, cues, timing }: LiveShowDay,
  now: number,
  mayCall: (stageId: string | null) => boolean = () => false,
): StageNowNext[] {
  const timings = new Map<string, CueTiming>(timing.cues.map((each) => [each.cueId, each]));
  const byStart = cues.toSorted((one, other) => one.startsAt.localeCompare(other.startsAt));

  function viewOf(cue: Cue | undefined): CueView | null {
    if (!cue) return null;
    const { actualStart, projectedStart, projectedEnd } = timings.get(cue.id) ?? {};
    const { id, title, kind } = cue;
    return {
      id,
      title,
      kind,
      startsAt: actualStart || projectedStart || cue.startsAt,
      endsAt: projectedEnd || cue.endsAt,
    };
  }

  return stages.map((stage) => {
    const ofStage = byStart.filter(({ stageId }) => (stageId ?? "") === stage.id);
    const live = timing.stages.find(({ stageId }) => (stageId ?? "") === stage.id);
    const tracking = !!live && isTracked(live);
    const found = tracking
      ? {
          current: ofStage.find(({ id }) => id === live.currentCueId),
          next: ofStage.find(({ id }) => id === live.nextCueId),
          behind: live.latenessMinutes,
        }
      : byTheClock(ofStage, now, mayCall(stage.id || null));

    const { startsAt, kind } = found.next ?? {};
    const afterChangeover =
      kind === "changeover"
        ? ofStage.find((cue) => cue.kind !== "changeover" && cue.startsAt >= startsAt! && !isOver(cue))
        : found.next;
    const isReached = (cue: Cue) => cue === found.current || cue.status === "live" || cue.status === "done";
    const reached = ofStage.findLast(isReached)?.startsAt ?? "";
    const rest = ofStage.find(
      (cue) => !isReached(cue) && cue.status !== "skipped" && cue.kind !== "curfew" && cue.startsAt >= reached,
    );
    const [current, next] = [viewOf(found.current), viewOf(afterChangeover)];
    const gap = current && next && Math.round((clockNumber(next.startsAt) - clockNumber(current.endsAt)) / MINUTE);
    return {
      id: stage.id,
      name: stage.name,
      colour: stage.colour,
      now: current,
      next,
      restFrom: rest?.id,
      changeoverMinutes: gap === null ? null : Math.max(0, gap),
      lateMinutes: Math.max(0, found.behind),
      tracking,
    };
  });
}
