/*
 * Turns travel bookings into CSV reports that are queued as export tasks, which whoever asked for
 * them can then poll or cancel. A page first fetches its token and sends it in the body of each
 * POST, where it is checked and taken out. The same three routes are set up twice, for an event's
 * team and for staff, and what the access check returns decides which table goes into the file.
 * The export task holds the progress, while the table here only adds the owner and whether the
 * report was cancelled.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { csvFile } from "../../files.ts";
import { exportTaskOf, queueExport } from "../../kernel/export-tasks.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { bookings, totalOf, type BookingRow } from "../booking/bookings.ts";
import { earningsOf } from "./earnings.ts";
import { asDecimal } from "./lines.ts";

interface ReportRequest {
  booking_types: string[];
  /**
   * Only the first ten characters count, compared as text with the day of booking. The start is
   * included and the end isn't, so from the 1st to the 8th takes in seven days. Null leaves that
   * side open.
   */
  date_from: string | null;
  date_to: string | null;
  /**
   * This and event_id narrow the earnings table only. An event's purchases take their event from
   * the path.
   */
  brand_id?: number;
  event_id?: number;
  _csrf_token?: string;
}

/** Each user's token, which a page must send along. */
const tokens = table<{ id: string; token: string }>();
/**
 * The id is the export task's own, so one id finds both.
 */
const reports = table<{ id: string; userId: string; isCancelled: boolean }>();

/** What isn't a date or a type that was asked for stays out. */
const isWanted = (sent: ReportRequest, type: string, bookedOn: string): boolean =>
  sent.booking_types.includes(type) &&
  (!sent.date_from || bookedOn >= sent.date_from.slice(0, 10)) &&
  (!sent.date_to || bookedOn < sent.date_to.slice(0, 10));

/**
 * Drops the last letter, as from "hotels" to "hotel": bookings name their type in the plural,
 * while requests and earnings lines use the singular.
 */
const singular = (type: string) => type.slice(0, -1);

/**
 * Any other status costs 0. Of a paid booking of 300 with 120 refunded, 180 remains.
 */
const PAID = ["confirmed", "completed", "cancelling", "cancelled"];
/** A cancelled trip still costs what didn't come back. */
const costOf = (booking: BookingRow): number => (PAID.includes(booking.status) ? totalOf(booking) - booking.refund : 0);

/** What an event's team has bought. */
function purchasesOf(world: World, eventId: string, sent: ReportRequest) {
  // Asking for more than 0 leaves out what was never paid and what was refunded in full.
  const bought = bookings(world)
    .all((booking) => booking.eventId === eventId && costOf(booking) > 0)
    .filter(({ type, bookedAt }) => isWanted(sent, singular(type), toApiDay(bookedAt)));
  return [
    ["Booked", "Type", "Reference", "Travellers", "Price", "Currency"],
    ...bought.map((booking) => [
      toApiDay(booking.bookedAt),
      singular(booking.type),
      booking.id,
      booking.travellers.map(({ first_name, last_name }) => `${first_name} ${last_name}`.trim()).join(", "),
      costOf(booking).toFixed(2),
      booking.price.currency,
    ]),
  ];
}

/** What travel has earned, of one event or brand where one was chosen. */
function earningsTable(world: World, sent: ReportRequest) {
  // Ids come as numbers in the request but are text in the rows, hence the String calls. A missing
  // id sets no limit.
  const found = earningsOf(world).filter(
    (line) =>
      isWanted(sent, line.type, line.bookedOn) &&
      (!sent.event_id || line.eventId === String(sent.event_id)) &&
      (!sent.brand_id || world.events.find(line.eventId)?.ownerId === String(sent.brand_id)),
  );
  return [
    ["Booked", "Type", "Reference", "Event", "Guest", "Commission", "Currency"],
    ...found.map((line) => [
      line.bookedOn,
      line.type,
      line.ref,
      world.events.find(line.eventId)?.displayName,
      line.guest,
      asDecimal(line.earned),
      line.currency,
    ]),
  ];
}

export function addReportRoutes({ app, world }: Api): void {
  app.get("/api/session/csrf-token", (c) => {
    const { id } = userOf(c, world);
    // The token is made at the first request and kept, so a second page of the same user doesn't
    // make the first one's token invalid.
    const known = tokens(world).find(id) ?? tokens(world).add({ id, token: randomUUID() });
    return c.json({ data: { csrf_token: known.token } });
  });

  async function read(c: Context): Promise<ReportRequest> {
    const { _csrf_token, ...sent } = await readAttributes<ReportRequest>(c);
    // The test for a missing token can't be dropped: for a user who has never fetched one, both
    // sides of the comparison would be undefined and so count as equal.
    if (!_csrf_token || tokens(world).find(userOf(c, world).id)?.token !== _csrf_token)
      throw new Refusal(403, "The session couldn't be checked", { code: "csrf" });
    return sent;
  }

  function addReports(base: string, admit: (c: Context) => string | undefined): void {
    // The flag goes before the task's state, because cancelling doesn't touch the task, which may
    // still run to its end. Call this only with an id that own has returned, since the row is
    // taken for granted.
    const show = (id: string) => {
      if (reports(world).find(id)!.isCancelled) return { id, status: "cancelled", actions: [] };
      const task = exportTaskOf(world, id);
      return { ...task, status: task.status === "running" ? "processing" : task.status };
    };
    // Checks access again, then ownership. Somebody else's report gets the same 404 as an unknown
    // one.
    function own(c: Context): string {
      admit(c);
      const report = reports(world).find(c.req.param("taskId"));
      if (report?.userId !== userOf(c, world).id) throw new Refusal(404, "There is no such report");
      return report.id;
    }

    app.post(base, async (c) => {
      const eventId = admit(c);
      const sent = await read(c);
      refuseFields({ booking_types: !sent.booking_types.length && "Choose hotels, flights or both" });
      const task_id = oncePerRequestKey(
        c,
        world,
        () => {
          // The rows are worked out when the report is asked for, so bookings that change while
          // the task waits don't alter the file.
          const rows = eventId ? purchasesOf(world, eventId, sent) : earningsTable(world, sent);
          const file = csvFile("travel.csv", rows);
          const userId = userOf(c, world).id;
          const id = queueExport(world, { userId, type: "travel_report", file });
          return reports(world).add({ id, userId, isCancelled: false }).id;
        },
        sent,
      );
      return c.json({ data: { task_id } }, 202);
    });
    app.get(`${base}/:taskId`, (c) => c.json({ data: show(own(c)) }));
    app.post(`${base}/:taskId/cancel`, async (c) => {
      const id = own(c);
      await read(c);
      // A finished report stays finished. The answer shows the state that holds afterwards,
      // whether or not anything was cancelled.
      if (exportTaskOf(world, id).status !== "completed") reports(world).change(id, { isCancelled: true });
      return c.json({ data: show(id) });
    });
  }

  addReports("/api/event/:eventId/travel-reports", (c) => eventFor(c, "event.edit", c.req.param("eventId")).id);
  // With void, admit returns undefined, and that makes the POST route choose the earnings table.
  addReports("/api/v1/reports/travel", (c) => void userFor(c, "staff.reports"));
}
