/*
 * Makes CSV files of an event's lists, on request or on a schedule whose recipients get an e-mail
 * with a link. Lists are registered by kind, and makeRun turns the rows of one into a stored run
 * with its file. Writing a schedule plans a single job on the clock; that job sends the list and
 * plans the next one. A job isn't cancelled when its schedule changes: it compares versions when
 * it is due and does nothing if they differ. The right to a list is checked again when its file is
 * downloaded.
 */
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { clockAt, momentAt } from "../events/event-rules.ts";
import { csvFile, sendFile } from "../files.ts";
import { nameOf } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { addResource } from "../resource.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { toApiDay, toIso } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { eventTeam } from "./assignments.ts";
import { sendEventEmail } from "./email-look.ts";

interface RegularList {
  /** For the e-mail. */
  name: string;
  /** The address of its section. */
  slug: string;
  /**
   * Raises the right that is needed from "event.edit" to "event.manage".
   */
  hasPeoplesNames: boolean;
  /**
   * The keys of the first row become the file's headings, so a key that only later rows have would
   * be left out.
   */
  rowsOf: (world: World, eventId: string, withContacts: boolean) => Record<string, unknown>[];
}

/**
 * Shared by all worlds, unlike the schedules and runs, which are kept per world.
 */
const lists = new Map<string, RegularList>();

/** Makes a list one that can be e-mailed regularly; one that nobody offers ends in a failed file. */
export const offerRegularly = (kind: string, list: RegularList): void => void lists.set(kind, list);

const choices = {
  kind: "",
  frequency: "weekly",
  weekday: null as number | null,
  /** On the event's clock. */
  time: "08:00",
  recipient_ids: [] as number[],
  include_contacts: false,
  is_paused: false,
};
/**
 * A client's choices, and what is kept beside them. paused_reason is written when sending fails
 * and cleared at the next write.
 */
type ScheduleRow = typeof choices & { id: string; eventId: string; version: number; paused_reason?: string | null };

/**
 * schedule_id is null for a run that somebody asked for by hand, and row_count is null where the
 * kind has no list.
 */
interface RunRow {
  id: string;
  eventId: string;
  kind: string;
  status: string;
  schedule_id: number | null;
  recipient_count: number;
  row_count: number | null;
  created_at: Date;
  file: File | null;
  downloaded_by: string[];
}

const schedules = table<ScheduleRow>();
const runs = table<RunRow>();

/**
 * The e-mail names these 7 days in words, so both have to be changed together.
 */
const LASTS = 7 * DAY;
const expiryOf = ({ created_at }: RunRow) => new Date(created_at.getTime() + LASTS);
/**
 * Nothing deletes an old file here; its age is compared at each request. At exactly seven days it
 * can no longer be had.
 */
const canDownload = (world: World, run: RunRow) => !!run.file && expiryOf(run) > world.now();

const rightFor = (kind: string) => (lists.get(kind)?.hasPeoplesNames ? "event.manage" : "event.edit");

const readersOf = (world: World, eventId: string, kind: string) =>
  eventTeam(world, eventId).filter((user) => may(world, user, rightFor(kind), eventId));

/**
 * An unknown kind gives a run with status "failed" and no file. An empty list is no failure: its
 * run is "ready" with a row_count of 0 and a file without headings.
 */
function makeRun(world: World, event: EventRow, values: Pick<RunRow, "kind" | "schedule_id">, withContacts: boolean) {
  const rows = lists.get(values.kind)?.rowsOf(world, event.id, withContacts);
  const headings = Object.keys(rows?.[0] ?? {});
  const cells = rows?.map((row) => headings.map((name) => row[name]));
  return runs(world).create({
    ...values,
    eventId: event.id,
    status: rows ? "ready" : "failed",
    recipient_count: 0,
    row_count: rows?.length ?? null,
    created_at: world.now(),
    file: cells ? csvFile(`${values.kind}-${toApiDay(world.now())}.csv`, [headings, ...cells]) : null,
    downloaded_by: [],
  });
}

function sendList(world: World, event: EventRow, schedule: ScheduleRow): void {
  const { id, kind, recipient_ids, include_contacts } = schedule;
  const pause = (paused_reason: string) =>
    void Object.assign(schedule, { is_paused: true, paused_reason, version: schedule.version + 1 });
  // Chosen anew at each sending, so whoever has left the team or lost the right is dropped without
  // a change to the schedule.
  const recipients = readersOf(world, event.id, kind).filter((user) => recipient_ids.includes(Number(user.id)));
  // Comes before the run is made, so a schedule without readers leaves no unused file behind.
  if (!recipients.length) return pause("no_recipients");
  const run = makeRun(world, event, { kind, schedule_id: Number(id) }, include_contacts);
  const { name, slug } = lists.get(kind) ?? {};
  if (!run.file || !slug) return pause("export_failed");
  run.recipient_count = recipients.length;
  for (const { email } of recipients)
    sendEventEmail(world, event.id, {
      to: email,
      subject: `${event.displayName}: ${name}`,
      text: "Your file is ready. Sign in to download it within 7 days.",
      link: { label: "Download the file", path: `/event/${event.id}/management/${slug}?file=${run.id}&list=${kind}` },
    });
}

/** The schedule's next time on the event's clock, and so on until it is changed, paused or stopped. */
function plan(world: World, event: EventRow, schedule: ScheduleRow): void {
  // The version is copied now, because the job below has to compare it with what the schedule has
  // by then.
  const { version, frequency, weekday, time } = schedule;
  if (schedule.is_paused) return;
  // Weekday 7 becomes 0, which is Sunday for getUTCDay, and no weekday counts as 1, Monday.
  const fits = (day: Date) => frequency === "daily" || day.getUTCDay() === (weekday ?? 1) % 7;
  // A date without a time is read as midnight UTC, so the day stands for the event's calendar
  // date, and adding DAY moves on by exactly one date.
  let day = new Date(clockAt(event, world.now()).slice(0, 10));
  // With weekday 3 and 08:00, a Wednesday at 09:00 fits but is past, so the search goes on to the
  // next Wednesday. A time equal to now counts as past, or a job that has just run would plan
  // itself again at once.
  while (!fits(day) || momentAt(event, `${toApiDay(day)} ${time}:00`) <= world.now()) day = new Date(+day + DAY);
  world.clock.at(momentAt(event, `${toApiDay(day)} ${time}:00`), () => {
    const isWanted = world.events.find(event.id) && schedules(world).find(schedule.id);
    if (schedule.version !== version || !isWanted) return;
    sendList(world, event, schedule);
    // If sending has paused the schedule, this returns without planning anything.
    plan(world, event, schedule);
  });
}

export function addRegularListRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/scheduled-exports";

  const needRight = (userId: string, kind: string, eventId: string) => {
    if (!readersOf(world, eventId, kind).some(({ id }) => id === userId))
      throw new Refusal(403, "Only the event's owners and admins can export this", { code: "not_allowed" });
  };

  app.get(path, (c) => {
    const event = eventFor(c, "event.edit");
    const { kind = "" } = c.req.query();
    const people = readersOf(world, event.id, kind);
    const isOfList = (row: { eventId: string; kind: string }) => row.eventId === event.id && row.kind === kind;
    // The ten latest runs, newest first. The file and the names of those who downloaded it are
    // taken out before the answer is sent.
    return c.json({
      data: {
        schedules: schedules(world).all(isOfList),
        runs: runs(world)
          .all(isOfList)
          .toReversed()
          .slice(0, 10)
          .map(({ file: _, downloaded_by: __, ...run }) => ({
            ...run,
            created_at: toIso(run.created_at),
            expires_at: toIso(expiryOf({ ...run, file: null, downloaded_by: [] })),
            can_download: canDownload(world, runs(world).find(run.id)!),
          })),
        people: people.map((user) => ({ customer_id: Number(user.id), name: nameOf(user), email: user.email })),
        timezone: event.timezone || "UTC",
        has_peoples_names: !!lists.get(kind)?.hasPeoplesNames,
        may_export: people.some(({ id }) => id === userFor(c, "signedIn").id),
      },
    });
  });

  app.post(`${path}/runs`, async (c) => {
    const event = eventFor(c, "event.edit");
    const { kind = "", include_contacts } = await readAttributes<{ kind: string; include_contacts: boolean }>(c);
    needRight(userFor(c, "signedIn").id, kind, event.id);
    const { id, status } = oncePerRequestKey(c, world, () =>
      makeRun(world, event, { kind, schedule_id: null }, include_contacts),
    );
    // A failed run is answered with 201 too, so the caller has to look at the status.
    return c.json({ data: { id: Number(id), status } }, 201);
  });

  app.get(`${path}/runs/:run/file`, (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const run = runs(world).find(c.req.param("run"));
    // A run that doesn't exist and one of another event get the same answer.
    if (run?.eventId !== event.id) throw new Refusal(404, "This file doesn't exist");
    needRight(user.id, run.kind, event.id);
    // Also the answer for a failed run, which never had a file.
    if (!run.file || !canDownload(world, run)) throw new Refusal(410, "This file has expired", { code: "expired" });
    // Noted at each download, so a name can stand there more than once.
    run.downloaded_by.push(nameOf(user));
    return sendFile(c, run.file);
  });

  addResource<ScheduleRow>(api, {
    path: path.replace("/api/", ""),
    table: schedules,
    may: "event.edit",
    only: ["create", "change", "remove"],
    fields: choices,
    version: "version",
    check(row, { user, before }) {
      needRight(user.id, (before ?? row).kind, row.eventId);
      refuseFields({ time: !/^\d\d:\d\d$/.test(row.time) && "Required" });
      return { recipient_ids: !row.recipient_ids.length && "Required" };
    },
    // Any write clears the reason for a pause and plans afresh. After a removal there is nothing
    // to plan, and the waiting job finds no schedule.
    onWritten({ after }) {
      if (!after) return;
      after.paused_reason = null;
      plan(world, world.events.find(after.eventId)!, after);
    },
  });
}
