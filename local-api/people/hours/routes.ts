/*
 * Offers the worked hours of an event over HTTP: lists and totals, corrections, approvals,
 * background runs and CSV files. A handler first settles the event and the user through `reader`
 * or `manager`, then hands the work to the functions for lines, runs and files. Lines are worked
 * out anew for a request, so totals, pages and team sums follow the current rota. Most changes go
 * through `oncePerRequestKey`, which gets the work as a function.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { paged, pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor, type RightOn } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import type { World } from "../../world.ts";
import { nameRef } from "../person-ref.ts";
import { fileFor, latestFile, showFile, startFile, takeFile } from "./files.ts";
import { adjustLine, approveLines, historyOf, isInView, lineFor, linesAt, narrowed, showLine } from "./lines.ts";
import type { Line, LineFilters, SentAdjustment } from "./lines.ts";
import { openRunAt, runFor, showRun, startRun, stopRun } from "./runs.ts";

const isApproved = ({ state }: Line) => state === "approved";
const isWaiting = ({ state }: Line) => state === "waiting";
const minutesOf = (lines: Line[]) => sum(lines, ({ total_minutes }) => total_minutes);

/** What approved hours cost, by currency, as far as their shifts have a rate. */
function costsOf(lines: Line[]) {
  // Hours that aren't approved yet cost nothing here, and a rate of 0 is left out like a missing
  // one.
  const paid = lines.filter((line) => isApproved(line) && line.shift.hourly_rate_cents);
  const byCurrency = groupBy(paid, ({ shift }) => shift.hourly_rate_currency ?? "GBP");
  // Rounding happens once per currency, after adding up, so that small fractions of single lines
  // don't pile up. At 1250 cents an hour, 90 minutes add 1250 * 90 / 60 = 1875.
  return [...byCurrency].map(([currency, rows]) => ({
    currency,
    amount: Math.round(sum(rows, ({ shift, total_minutes }) => (shift.hourly_rate_cents! * total_minutes) / 60)),
  }));
}

/**
 * Groups by organisation, with the event's own people together under no id. One person with
 * several lines counts once in `people`, and `approved_cost` is null for users who may not see
 * costs.
 */
function teamsOf(lines: Line[], seesCosts: boolean) {
  return [...groupBy(lines, ({ organisation }) => organisation?.id)].map(([, own]) => ({
    organisation: own[0]!.organisation,
    people: new Set(own.map(({ place }) => nameRef(place))).size,
    lines: own.length,
    recorded_minutes: minutesOf(own),
    approved_minutes: minutesOf(own.filter(isApproved)),
    approved_cost: seesCosts ? costsOf(own) : null,
    waiting: own.filter(isWaiting).length,
    flagged: own.filter((line) => isWaiting(line) && line.flags.length).length,
  }));
}

export function addHoursRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/hours";
  const asker = (c: Context, right: RightOn<"event">) => ({
    eventId: eventFor(c, right).id,
    user: userFor(c, "signedIn"),
  });
  // Looking at lines, teams and runs takes "event.workspace". Changing anything takes
  // "event.edit", and so does everything about files, even asking for their status.
  const reader = (c: Context) => asker(c, "event.workspace");
  const manager = (c: Context) => asker(c, "event.edit");
  const withHistory = (asked: World, line: Line) => ({ ...showLine(line), history: historyOf(asked, line) });

  app.get(`${path}/lines`, (c) => {
    const { eventId } = reader(c);
    const filters = c.req.query() as LineFilters;
    // Kept apart from the filtered list, because the choice of days below is drawn from the whole
    // event.
    const everything = linesAt(world, eventId);
    const all = narrowed(everything, filters);
    // The view narrows the page alone. The totals are worked out from `all`, so they stay the same
    // when one switches between waiting and approved.
    const page = pageOf(all.filter(isInView(filters)), c.req.query());
    // People on shift aren't counted here, though the view "waiting" lists them.
    const waiting = all.filter(isWaiting);
    const { data, meta } = paged.meta({ ...page, rows: page.rows.map(showLine) });
    const totals = {
      recorded_minutes: minutesOf(all),
      approved_minutes: minutesOf(all.filter(isApproved)),
      waiting: waiting.length,
      flagged: waiting.filter(({ flags }) => flags.length).length,
    };
    // What one can choose among, whatever is chosen now.
    const days = [...new Set(everything.map(({ day }) => day))].toSorted();
    return c.json({ data, meta: { ...meta, totals, days } });
  });

  app.get(`${path}/teams`, (c) => {
    const { eventId, user } = reader(c);
    // Day, organisation and search apply here; `view` and `show` have no effect, as `isInView`
    // isn't called.
    const lines = narrowed(linesAt(world, eventId), c.req.query() as LineFilters);
    const data = teamsOf(lines, may(world, user, "event.finances", eventId));
    return c.json({ data, meta: { truncated: false } });
  });

  app.get(`${path}/lines/:id`, (c) =>
    c.json({ data: withHistory(world, lineFor(world, reader(c).eventId, c.req.param("id"))) }),
  );

  app.patch(`${path}/lines/:id`, async (c) => {
    const { eventId, user } = manager(c);
    const sent = await readAttributes<SentAdjustment>(c);
    // Found before the keyed work begins, so hours that don't exist are answered with a 404 first.
    const line = lineFor(world, eventId, c.req.param("id"));
    // The history is read after the correction, so the answer already holds the new entry.
    const adjust = () => withHistory(world, adjustLine(world, line, sent, nameOf(user), user));
    return c.json({ data: oncePerRequestKey(c, world, adjust, sent) });
  });

  app.post(`${path}/approve`, async (c) => {
    const { eventId, user } = manager(c);
    const sent = await readAttributes<{ lines?: { assignment_id: number; version?: number }[] }>(c);
    // A request without lines approves nothing and gets counts of 0 back.
    const approve = () => approveLines(world, eventId, sent.lines ?? [], { by: nameOf(user) });
    return c.json({ data: oncePerRequestKey(c, world, approve, sent) });
  });

  app.get(`${path}/runs/current`, (c) => {
    const { eventId, user } = reader(c);
    // Having no open run is a normal answer, `null`, rather than a 404.
    const run = openRunAt(world, eventId);
    return c.json({ data: run ? showRun(world, user, run) : null });
  });

  app.get(`${path}/runs/:id`, (c) => {
    const { eventId, user } = reader(c);
    return c.json({ data: showRun(world, user, runFor(world, eventId, c.req.param("id"))) });
  });

  app.post(`${path}/runs`, async (c) => {
    const { eventId, user } = manager(c);
    const sent = await readAttributes<LineFilters>(c);
    const run = oncePerRequestKey(c, world, () => startRun(world, eventId, sent, user), sent);
    // The run has only been queued at this point, so its counts are still 0. Its progress can be
    // followed by its id.
    return c.json({ data: showRun(world, user, run) }, 201);
  });

  app.post(`${path}/runs/:id/stop`, (c) => {
    const { eventId, user } = manager(c);
    // `runFor` comes first, so a run of another event can't be stopped through this path.
    return c.json({ data: showRun(world, user, stopRun(world, runFor(world, eventId, c.req.param("id")), user)) });
  });

  app.get(`${path}/files/latest`, (c) => {
    const file = latestFile(world, manager(c).eventId);
    return c.json({ data: file ? showFile(world, file) : null });
  });

  app.get(`${path}/files/:id`, (c) =>
    c.json({ data: showFile(world, fileFor(world, manager(c).eventId, c.req.param("id"))) }),
  );

  app.post(`${path}/files`, async (c) => {
    const { eventId } = manager(c);
    const sent = await readAttributes<LineFilters>(c);
    const file = oncePerRequestKey(c, world, () => startFile(world, eventId, sent), sent);
    // The answer comes before the file is made: its status is "making" until the timer in
    // `startFile` has fired.
    return c.json({ data: showFile(world, file) }, 201);
  });

  app.post(`${path}/files/:id/download`, async (c) => {
    const { eventId, user } = manager(c);
    // This is a POST because a download leaves a record on the file's row.
    return c.json({ data: await takeFile(world, fileFor(world, eventId, c.req.param("id")), user) });
  });
}
