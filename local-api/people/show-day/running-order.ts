/*
 * Finds what is wrong with one day's running order and offers moves that put it right. Cues and
 * settings go into issuesOf, which looks at each stage and then at each act, and stores nothing:
 * checking, fixing and the answer after a fix each work the list out anew. A fix is therefore
 * named by the issue's key and its own kind, and looked up again before shiftCue carries it out.
 * Settings have one row per event, with a version that keeps one change from silently replacing
 * another.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { artists } from "../../artists/artists.ts";
import { timeOnDay } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { eventFor, userFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { table } from "../../table.ts";
import { travelReservations } from "../../travel/reservations.ts";
import type { World } from "../../world.ts";
import { actsOf, cuesOn, endOf, laterBy, minutesBetween, type CueRow } from "../cues.ts";
import { isLocked, shiftCue } from "./cue-routes.ts";

interface SettingsRow {
  /** The event's. */
  id: string;
  min_changeover_minutes: number | null;
  act_turnaround_minutes: number | null;
  arrival_buffer_minutes: number | null;
  version: number;
}
/**
 * Null stands for the usual value, which whoever reads the row fills in: 15 minutes of changeover,
 * 30 of turnaround, 120 between landing and first call.
 */
const FIRST = { min_changeover_minutes: null, act_turnaround_minutes: null, arrival_buffer_minutes: null, version: 1 };
const settings = table<SettingsRow>(() => [{ ...FIRST, id: "101", min_changeover_minutes: 20 }]);
/**
 * A mere read also adds the row where an event has none, so a first change can already name
 * version 1.
 */
const settingsOf = (world: World, id: string) => settings(world).find(id) ?? settings(world).add({ ...FIRST, id });

export const changeoverOf = (world: World, eventId: string): number =>
  settingsOf(world, eventId).min_changeover_minutes ?? 15;

interface Issue {
  key: string;
  code: string;
  message: string;
  params: Record<string, string | number>;
  severity: "clash" | "check";
  stage_id: number | null;
  cue_ids: number[];
  /**
   * The one to suggest comes first. Empty where no move is worked out, as for a closed day.
   */
  fixes: { kind: string; params: Record<string, string | number>; message: string; locked: boolean }[];
}

/** They need the stage for themselves. */
const ON_STAGE = new Set(["set", "sound_check", "rig"]);

function issuesOf(world: World, eventId: string, day: string): Issue[] {
  const open = cuesOn(world, eventId, day).filter(({ status }) => status === "planned" || status === "standby");
  const { act_turnaround_minutes, arrival_buffer_minutes } = settingsOf(world, eventId);

  /** Sets back to back all move along. Those that play hours after a sound check have the room to stay. */
  function movesOf(cue: CueRow, minutes: number): string[] {
    const onStage = open.filter(({ stage_id, kind }) => stage_id === cue.stage_id && ON_STAGE.has(kind));
    const later = onStage.slice(onStage.indexOf(cue) + 1);
    // Measured from the cue itself for the first, and from the one before for the rest. With 180
    // minutes free and a move of 20, 160 remain: more than a changeover, so moving the cue alone
    // is offered first. With nothing later, every() is true and the move with the rest leads.
    const room = (next: CueRow, at: number) => minutesBetween(endOf(later[at - 1] ?? cue), next.starts_at) - minutes;
    const isAllInTheWay = later.every((next, at) => room(next, at) < changeoverOf(world, eventId));
    return isAllInTheWay ? ["shift_with_later", "shift"] : ["shift", "shift_with_later"];
  }

  // A move of 0 offers no fix, a negative one just the plain shift. The cue to move must lead
  // cue_ids, as the fix route takes it from there.
  function issue(code: string, cue: CueRow, params: Issue["params"], move = 0, others: CueRow[] = []): Issue {
    const direction = move < 0 ? "earlier" : "later";
    const fix = (kind: string) => ({
      kind,
      params: { title: cue.title, count: Math.abs(move), direction },
      message: `Move ${cue.title} ${Math.abs(move)} minutes ${direction}`,
      locked: isLocked(world, cue),
    });
    return {
      // Two who share a set can each come too late for it.
      key: [code, ...[cue, ...others].map(({ id }) => id), params.act].filter(Boolean).join("-"),
      code,
      message: `Check the time of ${cue.title}`,
      params: { title: cue.title, ...params },
      severity: code === "overlap" || code === "closed_day" ? "clash" : "check",
      stage_id: cue.stage_id,
      cue_ids: [cue, ...others].map(({ id }) => Number(id)),
      fixes: move ? (move > 0 ? movesOf(cue, move) : ["shift"]).map(fix) : [],
    };
  }

  const onStages = [...groupBy(open, ({ stage_id }) => stage_id)].flatMap(([stageId, ofStage]) => {
    const stage = stages(world).find(stageId ?? "");
    if (!stage) return [];
    const needed = stage.min_changeover_minutes ?? changeoverOf(world, eventId);
    const acts = ofStage.filter(({ kind }) => ON_STAGE.has(kind));
    const [first] = acts;
    // One issue names all of the stage's acts; gaps and hours no longer matter then.
    if (first && stage.closed_days.includes(day))
      return [issue("closed_day", first, { stage: stage.name }, 0, acts.slice(1))];
    const [opens, closes] = [stage.opens_at, stage.closes_at].map(
      (time) => time && timeOnDay(world, eventId, day, time),
    );
    // A stage open from 12:00 to 02:00 closes on the next date, hence the added 24 hours.
    const closing = closes && opens && closes <= opens ? laterBy(closes, 24 * 60) : closes;
    return acts.flatMap((cue, place) => {
      const before = acts[place - 1];
      const gap = before ? minutesBetween(endOf(before), cue.starts_at) : Infinity;
      const isSameAct = actsOf(world, cue).includes(before?.talent_booking_id ?? 0);
      const found: Issue[] = [];
      // The move makes up for the overlap and adds the changeover: 45 minutes over with 20 needed
      // gives 20 - -45 = 65.
      if (before && gap < 0) found.push(issue("overlap", cue, { other: before.title }, needed - gap, [before]));
      else if (before && gap < needed && !isSameAct)
        found.push(issue("short_changeover", cue, { other: before.title, count: gap, needed }, needed - gap, [before]));
      // Sound checks and rigging may come before opening; closing, below, holds for them too.
      if (opens && cue.kind === "set" && cue.starts_at < opens)
        found.push(
          issue(
            "before_opening",
            cue,
            { stage: stage.name, time: stage.opens_at! },
            minutesBetween(cue.starts_at, opens),
          ),
        );
      // The minutes come out negative here, which makes the fix a move earlier.
      if (closing && endOf(cue) > closing)
        found.push(
          issue(
            "after_closing",
            cue,
            { stage: stage.name, time: stage.closes_at! },
            minutesBetween(endOf(cue), closing),
          ),
        );
      return found;
    });
  });

  const ofActs = [...new Set(open.flatMap((cue) => actsOf(world, cue)))].flatMap((actId) => {
    const act = artists(world).find(actId);
    if (!act) return [];
    const calls = open.filter((cue) => actsOf(world, cue).includes(actId));
    const elsewhere = calls.flatMap((cue, place) => {
      const before = calls[place - 1];
      if (!before || before.stage_id === cue.stage_id) return [];
      const gap = minutesBetween(endOf(before), cue.starts_at);
      const params = { act: act.display_name, kind: before.kind, time: before.starts_at.slice(11, 16) };
      // What is on no stage, such as unloading, takes nobody from one to another.
      const needed = before.stage_id && cue.stage_id ? (act_turnaround_minutes ?? 30) : 0;
      return gap < needed ? [issue("act_clash", cue, params, 0, [before])] : [];
    });
    // The last leg of an inbound journey is the landing; a reservation without segments gives
    // none.
    const landings = travelReservations(world)
      .all(
        ({ talent_booking_id, travel_direction, status }) =>
          String(talent_booking_id) === act.id && travel_direction === "inbound" && status !== "cancelled",
      )
      .flatMap(({ segments }) => segments.at(-1) ?? []);
    const late = landings.flatMap(({ estimated_arrival_at, scheduled_arrival_at }) => {
      const lands = estimated_arrival_at ?? scheduled_arrival_at;
      // Without a known arrival the gap is Infinity and nobody is late. There is a first call, as
      // the act was found through these same cues.
      const count = lands ? minutesBetween(lands, calls[0]!.starts_at) : Infinity;
      const params = { act: act.display_name, count, source: estimated_arrival_at ? "tracking" : "flight" };
      return count < (arrival_buffer_minutes ?? 120) ? [issue("late_arrival", calls[0]!, params)] : [];
    });
    return [...elsewhere, ...late];
  });
  return [...onStages, ...ofActs];
}

export function addRunningOrderRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/show-day/running-order";
  const shown = ({ id: _, ...row }: SettingsRow) => row;

  app.get(`${base}/check`, (c) => {
    const { id } = eventFor(c, "event.callCues");
    return c.json({ data: { issues: issuesOf(world, id, c.req.query("day") ?? "") } });
  });

  app.post(`${base}/fix`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const { day, issue_key, kind } = await readAttributes<{ day: string; issue_key: string; kind: string }>(c);
    const issue = issuesOf(world, id, day).find(({ key }) => key === issue_key);
    const fix = issue?.fixes.find((each) => each.kind === kind);
    // The problem may have been solved or changed since the check, so nothing is moved on old
    // numbers.
    if (!issue || !fix) throw new Refusal(409, "This problem is gone", { code: "issue_gone" });
    // The others are what it clashes with. They go along to shiftCue, as one that begins at the
    // same moment must stay put.
    const [moved, ...others] = issue.cue_ids;
    const cue = cuesOn(world, id, day).find((each) => Number(each.id) === moved)!;
    const minutes = Number(fix.params.count) * (fix.params.direction === "earlier" ? -1 : 1);
    shiftCue(world, cue, minutes, kind === "shift_with_later", userFor(c, "signedIn"), others);
    return c.json({ data: { issues: issuesOf(world, id, day) } });
  });

  app.get(`${base}/settings`, (c) => c.json({ data: shown(settingsOf(world, eventFor(c, "event.workspace").id)) }));

  app.patch(`${base}/settings`, async (c) => {
    const row = settingsOf(world, eventFor(c, "event.edit").id);
    const { expected_version, ...input } = await readAttributes<Partial<SettingsRow> & { expected_version?: number }>(
      c,
    );
    if (expected_version !== row.version)
      throw new Refusal(409, "Somebody else has changed this", {
        data: shown(row),
        beside: { error: "version_conflict" },
      });
    // Id and version come last, so that nothing in the input can replace them.
    Object.assign(row, input, { id: row.id, version: row.version + 1 });
    return c.json({ data: shown(row) });
  });
}
