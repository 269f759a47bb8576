/*
 * Drafts the cues of a show day and sets up the days of an event. draftOf derives proposals from
 * opening hours, sets and the gaps between them, and leaves out what is planned already. The draft
 * route only shows them; the apply route enters the ones sent back. The production-days route
 * creates a day or changes its kind, and can add the usual cues for it. Both ways of adding cues
 * end in addCue.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventDayFields, eventDays } from "../../artists/programme.ts";
import { lastDayOf } from "../../events/event-rules.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { fromApiTime } from "../../times.ts";
import { amend, enter } from "../../workspace/collection.ts";
import type { EventRow, UserRow, World } from "../../world.ts";
import { cueFields, cues, cuesOn, endOf, laterBy, minutesBetween, setIdOf, setsOn, type CueRow } from "../cues.ts";
import { departments } from "../departments.ts";
import { isLocked } from "./cue-routes.ts";
import { changeoverOf } from "./running-order.ts";

type Proposal = Pick<
  CueRow,
  | "day_date"
  | "stage_id"
  | "starts_at"
  | "duration_minutes"
  | "title"
  | "kind"
  | "department_keys"
  | "programming_item_id"
  | "talent_booking_id"
>;

export const LAST_ENTRY = "Last entry";

/**
 * Looked up by day_kind. Other kinds, such as "show", have no entry and so get no usual cues.
 */
const USUAL_CUES: Record<string, [time: string, kind: string, title: string][]> = {
  build: [
    ["08:00", "load_in", "Load-in"],
    ["10:00", "rig", "Rig"],
    ["15:00", "sound_check", "Sound check"],
  ],
  break: [
    ["09:00", "de_rig", "De-rig"],
    ["13:00", "load_out", "Load-out"],
  ],
};

/** A new event has no departments yet that could need a cue. */
export function addCue(world: World, eventId: string, values: Proposal, user?: UserRow): void {
  // Departments that the event doesn't have are dropped from the cue; the cue itself is entered
  // even if none remain.
  const known = departments(world).all((row) => row.eventId === eventId);
  const department_keys = values.department_keys.filter((key) => known.some((department) => department.key === key));
  enter(world, "cue", cues, { ...cueFields, ...values, department_keys, eventId }, user);
}

/** What the schedule and the opening hours say of a day, as far as it isn't planned yet. */
function draftOf(world: World, event: EventRow, asked: string | undefined, changeover: number): Proposal[] {
  const days = eventDays(world).all(({ eventId, day_kind }) => eventId === event.id && day_kind === "show");
  // The earliest show day, or the event's start date where no show day is entered. It also decides
  // below whether sets may pull the opening forward.
  const first = days.map(({ date }) => date).toSorted()[0] ?? event.startDate?.slice(0, 10) ?? "";
  const day = asked ?? first;
  const hours = days.find(({ date }) => date === day);
  const opens = `${day} ${hours?.start_time ?? event.startDate?.slice(11, 16) ?? "12:00"}:00`;
  const endTime = `${day} ${hours?.end_time ?? event.endDate?.slice(11, 16) ?? "23:00"}:00`;
  const sets = setsOn(world, event.id, day);
  // "Friday at five to Sunday at six" says neither when Friday is over nor when Saturday begins.
  const ends = day < lastDayOf(event) ? sets.map(endOf) : [];
  // An end at or before the opening belongs to the next morning: open at 12:00 and closing at
  // 02:00 moves the end on by 24 hours. On days before the event's last, a set that ends later
  // still pushes the close back.
  const closes = [endTime <= opens ? laterBy(endTime, 24 * 60) : endTime, ...ends].toSorted().at(-1)!;
  // The event has one check-in time for all its days, so it counts only on the day it falls in. A
  // bare day sorts before each time on that day, which makes the text comparison work.
  const ownTime = (time?: string | null) => (time && time >= day && time <= closes ? time : undefined);
  const begins = day > first ? sets.map(({ starts_at }) => starts_at) : [];
  // Without a check-in time of its own, the day opens at its hours, or with its earliest set if
  // that is sooner and this isn't the first day.
  const doors = ownTime(event.checkInStart) ?? [opens, ...begins].toSorted()[0]!;
  // Otherwise an hour before the close: 22:00 for a day that closes at 23:00.
  const lastEntry = ownTime(event.checkInEnd) ?? laterBy(closes, -60);

  const cue = (values: Partial<Proposal> & Pick<Proposal, "starts_at" | "title" | "kind">): Proposal => ({
    day_date: day,
    stage_id: null,
    duration_minutes: 0,
    department_keys: [],
    programming_item_id: null,
    talent_booking_id: null,
    ...values,
  });
  const site = [
    cue({ kind: "doors", title: "Doors", starts_at: doors, department_keys: ["security", "production"] }),
    cue({ kind: "announcement", title: "Safety announcement", starts_at: laterBy(doors, 30), duration_minutes: 5 }),
    cue({ kind: "announcement", title: LAST_ENTRY, starts_at: lastEntry, department_keys: ["security"] }),
    cue({ kind: "curfew", title: "Curfew", starts_at: closes, department_keys: ["production"] }),
  ];
  // Pairs each set of a stage with the one before it: slice(1) shifts the list, so "place" is the
  // index of the earlier set. This relies on setsOn giving them in order of time. With a
  // changeover of 30 minutes, a gap of 45 gives 30, a gap of 20 gives 20, and sets that touch or
  // overlap give none.
  const changeovers = [...groupBy(sets, ({ stage_id }) => stage_id).values()].flatMap((ofStage) =>
    ofStage.slice(1).flatMap((set, place) => {
      const starts_at = endOf(ofStage[place]!);
      const gap = minutesBetween(starts_at, set.starts_at);
      const values = { kind: "changeover", title: "Changeover", stage_id: set.stage_id, starts_at };
      return gap > 0
        ? [cue({ ...values, duration_minutes: Math.min(gap, changeover), department_keys: ["stage"] })]
        : [];
    }),
  );
  const planned = cuesOn(world, event.id, day);
  // A set is known by its programming item, so it isn't proposed again after its cue was moved. A
  // cue for the whole site is known by its kind at whatever time, so doors moved to 13:00 keep out
  // the proposed 12:00. On a stage the start must match too.
  const isNew = ({ kind, stage_id, starts_at, programming_item_id }: Proposal) =>
    !planned.some((known) =>
      programming_item_id
        ? setIdOf(known) === programming_item_id
        : known.kind === kind && known.stage_id === stage_id && (!stage_id || known.starts_at === starts_at),
    );
  return [...site, ...sets, ...changeovers]
    .filter(isNew)
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
}

export function addPlanningRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/show-day";

  app.post(`${base}/run-of-show/draft`, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<{ day?: string; changeover_minutes?: number }>(c);
    // A changeover of 0 that was sent is kept; only a missing one falls back to the event's own.
    const changeover = sent.changeover_minutes ?? changeoverOf(world, event.id);
    return c.json({ data: { cues: draftOf(world, event, sent.day, changeover) } });
  });

  app.post(`${base}/run-of-show/draft/apply`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ cues: Proposal[] }>(c);
    function apply() {
      const { cues: chosen = [] } = sent;
      // One locked cue refuses the whole list, and it does so before anything is entered.
      if (chosen.some((cue) => isLocked(world, { ...cue, eventId: id })))
        throw new Refusal(422, "This stage's day is locked", { code: "day_locked" });
      // A colleague may have saved the same draft meanwhile.
      const isPlanned = ({ day_date, stage_id, starts_at, title }: Proposal) =>
        cuesOn(world, id, day_date).some(
          (known) => known.stage_id === stage_id && known.starts_at === starts_at && known.title === title,
        );
      const added = chosen.filter((cue) => !isPlanned(cue));
      for (const cue of added) addCue(world, id, cue, user);
      return { saved: added.length };
    }
    return c.json({ data: oncePerRequestKey(c, world, apply, sent) }, 201);
  });

  app.post(`${base}/production-days`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{
      day: string;
      day_kind: string;
      add_standard_cues: boolean;
      expected_version?: number;
    }>(c);
    const { day, day_kind } = sent;
    refuseFields({ day: Number.isNaN(fromApiTime(day)) && "Required" });
    const [known] = eventDays(world).all((row) => row.eventId === eventId && row.date === day);
    // Changing a day that exists needs its current version, and leaving the version out counts as
    // a mismatch. A new day needs none.
    if (known && sent.expected_version !== known.version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict" });
    // Used for a new day only; one that exists keeps its hours when its kind changes.
    const hours =
      day_kind === "show" ? { start_time: "12:00", end_time: "23:00" } : { start_time: "08:00", end_time: "20:00" };
    if (known) amend(world, "event_day", known, { day_kind }, user);
    else enter(world, "event_day", eventDays, { ...eventDayFields, ...hours, eventId, date: day, day_kind }, user);
    const planned = cuesOn(world, eventId, day);
    // Compared by kind, not by time: a build day that already has a rig cue at 09:00 gets just
    // load-in and sound check, and cues_added is 2.
    const usual = ((sent.add_standard_cues && USUAL_CUES[day_kind]) || []).filter(
      ([, kind]) => !planned.some((cue) => cue.kind === kind),
    );
    for (const [time, kind, title] of usual)
      addCue(
        world,
        eventId,
        {
          day_date: day,
          stage_id: null,
          starts_at: `${day} ${time}:00`,
          duration_minutes: 120,
          title,
          kind,
          department_keys: ["production"],
          programming_item_id: null,
          talent_booking_id: null,
        },
        user,
      );
    return c.json({ data: { day, cues_added: usual.length } }, 201);
  });
}
