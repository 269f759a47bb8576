/*
 * Serves the plan of a show day and the calling of its cues while it runs. Planning goes through
 * the cue collection and the shift route, which refuse a change once the stage's day is locked;
 * calling sets a status and real times, for which only the user's right to that stage is asked.
 * Locks are rows of their own, one per event, day and stage, and the run of show, its tile and the
 * edits all read them. The live view and the backstage screen share one builder, which joins cues,
 * stages and timing. Changes to a cue are written through amend.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventDayAt, movesWithEvent, whenDayIsRedated } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { addDeskRoute } from "../../desks/desks.ts";
import { clockAt, dayAt } from "../../events/event-rules.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { workspaceRoles } from "../../teams.ts";
import { fromApiTime } from "../../times.ts";
import { addCollection, amend } from "../../workspace/collection.ts";
import { bookedOn } from "../../site/traders.ts";
import { loadInSlots, vehicleBookings } from "../../site/traders/load-in.ts";
import { offerRegularly } from "../../workspace/regular-lists.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { EventRow, UserRow, World } from "../../world.ts";
import { cueFields, cues, cuesOn, endOf, laterBy, programmeOn, showCue, type CueRow } from "../cues.ts";
import { timingOf } from "./timing.ts";

/** A stage's day, or with null the whole site's, whose plan is final. */
type Place = Pick<CueRow, "eventId" | "day_date" | "stage_id">;
/**
 * A day is locked by the mere existence of a row here; there is no flag to turn off.
 */
const locks = table<Place & { id: string }>();

// A lock goes along when the event moves or one of its days gets a new date. Left on the old date
// it would match no cue, and the plan would be open again.
movesWithEvent("lock", locks, ({ day_date }, moved) => ({ day_date: moved(day_date) }));
whenDayIsRedated((world, event, from, day_date) => {
  for (const lock of locks(world).all(({ eventId, day_date: day }) => eventId === event && day === from))
    Object.assign(lock, { day_date });
});

/**
 * The stage is matched exactly, null included. A lock with stage_id null closes the whole site's
 * own cues and leaves those of stage 3 open.
 */
const locksOf = (world: World, { eventId, day_date, stage_id }: Place) =>
  locks(world).all((lock) => lock.eventId === eventId && lock.day_date === day_date && lock.stage_id === stage_id);

export const isLocked = (world: World, place: Place): boolean => locksOf(world, place).length > 0;

export function refuseLocked(world: World, cue: Place): void {
  if (isLocked(world, cue)) throw new Refusal(422, "This stage's day is locked", { code: "day_locked" });
}

/** Owners, admins and producers call every stage; a show caller theirs. */
function refuseCaller(world: World, user: UserRow, eventId: string, stageId: number | null): void {
  // A row without a stageId fits every stage. For a whole-site cue String(stageId) is "null",
  // which no stage's id equals, so somebody who calls one stage can't call it.
  const isCaller = workspaceRoles(world)
    .all((row) => row.role === "show_caller" && row.eventId === eventId && row.userId === user.id)
    .some((row) => !row.stageId || row.stageId === String(stageId));
  if (!isCaller && !may(world, user, "event.edit", eventId))
    throw new Refusal(403, "You can't call cues on this stage", { code: "not_allowed" });
}

/**
 * Moves a cue, and with `reflow` those after it on its stage that day, but never the curfew nor `staying`, which it
 * makes way for.
 */
export function shiftCue(
  world: World,
  cue: CueRow,
  minutes: number,
  reflow: boolean,
  user?: UserRow,
  staying: number[] = [],
): void {
  // One check is enough for all that follows, since the cues that move along share this cue's
  // event, day and stage.
  refuseLocked(world, cue);
  const ofStage = cuesOn(world, cue.eventId, cue.day_date).filter(({ stage_id }) => stage_id === cue.stage_id);
  // A cue that starts at the same minute counts as later too. Both lists are filled before the
  // loop below, so they compare with the start that the cue had before it moved.
  const isLater = ({ id, kind, starts_at }: CueRow) =>
    id !== cue.id && kind !== "curfew" && !staying.includes(Number(id)) && starts_at >= cue.starts_at;
  // A changeover stays with the set that it comes after.
  const ends = ofStage.filter((each) => each.kind === "set" && each.id !== cue.id && !isLater(each)).map(endOf);
  const later = ofStage.filter(
    (each) => isLater(each) && !(each.kind === "changeover" && ends.includes(each.starts_at)),
  );
  // The cue itself moves whatever its kind; the exceptions hold just for those after it.
  // moved_minutes adds up over several moves: 10 later and then 4 earlier leaves 6. The day_date
  // isn't among the changes, so a cue pushed past midnight stays on its day's plan.
  for (const each of [cue, ...(reflow ? later : [])])
    amend(
      world,
      "cue",
      each,
      { starts_at: laterBy(each.starts_at, minutes), moved_minutes: each.moved_minutes + minutes },
      user,
    );
}

/** When traders arrive to set up. The first come first. */
function loadInOn(world: World, event: EventRow, day: string) {
  // Slots are turned to the event's clock before they are matched with the day. Where that clock
  // is an hour ahead of UTC, a slot at 23:30 UTC belongs to the next day.
  const onClock = (moment: string) => clockAt(event, new Date(fromApiTime(moment)));
  return loadInSlots(world)
    .all((slot) => slot.eventId === event.id && onClock(slot.starts_at).startsWith(day))
    .map(({ id, starts_at, ends_at, label, capacity }) => ({
      id: Number(id),
      starts_local: onClock(starts_at),
      ends_local: onClock(ends_at),
      label,
      capacity,
      booked: bookedOn(world, id).length,
      vehicles: vehicleBookings(world).all(({ load_in_slot_id }) => load_in_slot_id === Number(id)).length,
      traders: bookedOn(world, id)
        .slice(0, 3)
        .map(({ business_name }) => ({ business_name })),
    }));
}

/** A day as it runs, on "all" stages or on one. */
function liveDay(world: World, event: EventRow, day: string, stage: string, ofDay = cuesOn(world, event.id, day)) {
  // A whole-site cue has stage_id null, which becomes "null" here, so it shows under "all" and not
  // under a single stage.
  const isAskedFor = (id: number | string | null) => stage === "all" || String(id) === stage;
  // Timing is worked out for the day and narrowed afterwards, to the stages asked for and to the
  // cues in `ofDay` that are shown. A caller that passes a shorter `ofDay` so gets no timing for
  // cues it doesn't list.
  const timing = timingOf(world, event, day);
  const shown = ofDay.filter(({ stage_id }) => isAskedFor(stage_id));
  const ids = new Set(shown.map(({ id }) => Number(id)));
  return {
    now: clockAt(event, world.now()),
    cues: shown.map(showCue),
    stages: stages(world)
      .all((row) => row.eventId === event.id && isAskedFor(row.id))
      .map(({ id, name, color }) => ({ id: Number(id), name, colour: color })),
    timing: {
      stages: timing.stages.filter(({ stage_id }) => isAskedFor(stage_id)),
      cues: timing.cues.filter(({ cue_id }) => ids.has(cue_id)),
    },
  };
}

/**
 * What the status route accepts. No order is enforced between them: a cue may go from done back to
 * standby.
 */
const STATUSES = ["planned", "standby", "live", "done", "skipped"];

const ofEvent = (world: World, eventId: string) => cues(world).all((cue) => cue.eventId === eventId);

// Here "done" means planned to the end: it counts cues on a locked day, whatever their status. A
// cue without any department needs attention, as no team is named for it.
addTile("run_of_show", (world, eventId) => {
  const all = ofEvent(world, eventId);
  return {
    total: all.length,
    done: all.filter((cue) => isLocked(world, cue)).length,
    needsAttention: all.filter(({ department_keys }) => !department_keys.length).length,
  };
});
// Counts just the day that eventDayAt gives for now, unlike the tile above, which takes all days.
// Live cues are what needs attention here.
addTile("show_day", (world, eventId) => {
  const all = cuesOn(world, eventId, eventDayAt(world, world.events.find(eventId)!));
  const count = (status: string) => all.filter((cue) => cue.status === status).length;
  return { total: all.length, done: count("done"), needsAttention: count("live") };
});

offerRegularly("run_of_show", {
  name: "Run of show",
  slug: "run-of-show",
  hasPeoplesNames: false,
  // All days come in one list, ordered by start. "Whole site" stands only for a cue that has no
  // stage and isn't a set; a set without a stage, or a cue whose stage can't be found, gets an
  // empty cell.
  rowsOf: (world, eventId) =>
    ofEvent(world, eventId)
      .filter(({ status }) => status !== "skipped")
      .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at))
      .map((cue) => ({
        Day: cue.day_date,
        // With their dates: what starts after midnight is on the day before's plan.
        Starts: cue.starts_at.slice(0, 16),
        Ends: endOf(cue).slice(0, 16),
        Stage: stages(world).find(cue.stage_id ?? "")?.name ?? (cue.stage_id || cue.kind === "set" ? "" : "Whole site"),
        Cue: cue.title,
        Kind: cue.kind,
        Teams: cue.department_keys.join(", "),
      })),
});

export function addCueRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/event/:eventId/show-day";

  // The collection adds no list of its own, because the run-of-show and live routes below give the
  // cues by day. The rowFor it returns finds the cue for the shift, status and times routes.
  const { rowFor } = addCollection<CueRow>(api, {
    path: "show-day/cues",
    kind: "cue",
    table: cues,
    fields: cueFields,
    only: ["create", "change", "remove"],
    // What was planned for a stage that is gone doesn't become the whole site's.
    refersTo: { talent_booking: ["talent_booking_id"] },
    also: (_, cue) => ({ ends_at: endOf(cue) }),
    // Both the place a cue goes to and the one it comes from must be open, or a cue could be taken
    // off a locked day by giving it another stage. The stage is looked up only when it differs
    // from the one before, so a cue whose stage is gone can still get a new title or time.
    check(cue, { before }) {
      refuseLocked(world, cue);
      if (before) refuseLocked(world, before);
      return {
        title: !cue.title.trim() && "Required",
        stage_id:
          !!cue.stage_id &&
          cue.stage_id !== before?.stage_id &&
          stages(world).find(cue.stage_id)?.eventId !== cue.eventId &&
          "Must be one of the event's",
        starts_at: Number.isNaN(fromApiTime(cue.starts_at)) && "Required",
        duration_minutes: cue.duration_minutes < 0 && "Must be 0 or more",
      };
    },
    onRemove: (cue) => refuseLocked(world, cue),
  });

  app.get(`${base}/run-of-show`, (c) => {
    const event = eventFor(c, "event.callCues");
    const { id } = event;
    const { day = "" } = c.req.query();
    const locked = locks(world).all((lock) => lock.eventId === id && lock.day_date === day);
    // The whole site's lock is sent as 0: locks for null and stage 3 become [0, 3].
    const locked_stage_ids = locked.map(({ stage_id }) => stage_id ?? 0);
    const load_in_slots = loadInOn(world, event, day);
    return c.json({ data: { cues: cuesOn(world, id, day).map(showCue), locked_stage_ids, load_in_slots } });
  });

  app.get(`${base}/live`, (c) => {
    const event = eventFor(c, "event.callCues");
    const { day = "", stage = "all" } = c.req.query();
    return c.json({ data: liveDay(world, event, day, stage) });
  });

  addDeskRoute(api, ["GET", "now-next"], ["backstage_screen"], ({ event, stageId }) => {
    // The night goes on where there was one.
    const night = eventDayAt(world, event);
    // dayAt's day is used only when eventDayAt's has nothing on its programme. The programme is
    // then passed on as the day's cues, so the screen shows that and not every cue of the plan.
    const day = programmeOn(world, event.id, night).length ? night : dayAt(world, event.id);
    return liveDay(world, event, day, stageId ? String(stageId) : "all", programmeOn(world, event.id, day));
  });

  app.post(`${base}/cues/:id/shift`, async (c) => {
    const user = userFor(c, "event.edit", c.req.param("eventId"));
    const cue = await rowFor(c);
    const sent = await readAttributes<{ minutes: number; reflow: boolean; expected_version?: number }>(c);
    // The checks sit inside the function given to oncePerRequestKey, so they run only when the
    // move itself does. Outside it, a repeated request could be refused for a version that its own
    // first run had changed.
    function shift() {
      const { minutes, reflow, expected_version } = sent;
      // The version is compared only when one was sent. The refusal carries the cue as it is now,
      // so the sender can show it without another request.
      if (expected_version && expected_version !== cue.version)
        throw new Refusal(409, "Somebody else has changed this", {
          data: showCue(cue),
          beside: { error: "version_conflict" },
        });
      // isInteger turns away fractions, text and a missing value before the range is looked at.
      // The limit of 720 is twelve hours either way.
      if (!Number.isInteger(minutes) || !minutes || Math.abs(minutes) > 720)
        throw new Refusal(422, "Validation failed", { fields: { minutes: "Must be from -720 to 720, and not 0" } });
      shiftCue(world, cue, minutes, reflow, user);
      return showCue(cue);
    }
    return c.json({ data: oncePerRequestKey(c, world, shift, sent) });
  });

  /** A cue that this user may call. */
  async function calledCue(c: Context): Promise<{ cue: CueRow; event: EventRow; user: UserRow }> {
    // rowFor is asked with the callers' right here, while the shift route leaves it at its
    // default. The finer question, which stage, is put with the stage of the stored cue and not
    // with anything from the request.
    const event = eventFor(c, "event.callCues", c.req.param("eventId"));
    const user = userFor(c, "signedIn");
    const cue = await rowFor(c, "event.callCues");
    refuseCaller(world, user, event.id, cue.stage_id);
    return { cue, event, user };
  }

  app.post(`${base}/cues/:id/status`, async (c) => {
    const { cue, event, user } = await calledCue(c);
    const { status = "" } = await readAttributes<{ status: string }>(c);
    if (!STATUSES.includes(status)) throw new Refusal(422, "Validation failed", { fields: { status: "Unknown" } });
    const now = clockAt(event, world.now());
    const hasStarted = status === "live" || status === "done";
    // The first start and finish are kept when the same status is called again. Live at 20:02 and
    // done at 20:40, then live again, gives a start of 20:02 and no finish. Done straight from
    // planned sets both to now, and planned, standby or skipped clears both.
    const actual_start = hasStarted ? (cue.actual_start ?? now) : null;
    amend(
      world,
      "cue",
      cue,
      { status, actual_start, actual_finish: status === "done" ? (cue.actual_finish ?? now) : null },
      user,
    );
    return c.json({ data: showCue(cue) });
  });

  // When a cue really began and ended, where it was called too early or too late.
  app.post(`${base}/cues/:id/times`, async (c) => {
    // Both times are replaced together: one that isn't sent becomes null and is cleared. They are
    // compared as text, which follows time as long as both are written in the same form.
    const { cue, user } = await calledCue(c);
    const { actual_start = null, actual_finish = null } =
      await readAttributes<Partial<Pick<CueRow, "actual_start" | "actual_finish">>>(c);
    if (actual_start && actual_finish && actual_finish < actual_start)
      throw new Refusal(422, "Validation failed", { fields: { actual_finish: "Must be after the start" } });
    amend(world, "cue", cue, { actual_start, actual_finish }, user);
    return c.json({ data: showCue(cue) });
  });

  // Lock and unlock differ only in `change`; the rights, the defaults and the answer are shared.
  // Without a stage_id the request is for the whole site, which takes the right to edit the event
  // or a caller's row for every stage.
  const lockRoute = (change: (place: Place) => unknown) => async (c: Context) => {
    const { id: eventId } = eventFor(c, "event.callCues");
    const { day = "", stage_id = null } = await readAttributes<{ day: string; stage_id: number | null }>(c);
    const user = userFor(c, "signedIn");
    refuseCaller(world, user, eventId, stage_id);
    change({ eventId, day_date: day, stage_id });
    // Everybody reads anew what can still be moved.
    const [cue] = cuesOn(world, eventId, day).filter((each) => each.stage_id === stage_id);
    // The empty change leaves the cue's own content alone. One cue is enough for the signal, and a
    // place without cues gives none.
    if (cue) amend(world, "cue", cue, {}, user);
    return c.json({ data: { day, stage_id } });
  };
  // Locking twice keeps the one row. Unlocking removes every row that matches, so none is left to
  // keep the day closed.
  app.post(
    `${base}/lock`,
    lockRoute((place) => isLocked(world, place) || locks(world).create(place)),
  );
  app.post(
    `${base}/unlock`,
    lockRoute((place) => locksOf(world, place).forEach(({ id }) => locks(world).remove(id))),
  );
}
