/*
 * Shows the commission statements of a travel provider and lets staff match each line to a
 * booking. The first two statements are filled from the seeded travel lines, and a third collects
 * the earnings that have come since, which are added whenever the lines are read. Periods, totals
 * and counts are derived from the lines on each request. A new match is added on top of the older
 * ones, and the latest is the one that counts. Preview and match put the named booking through the
 * same checks.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { csvFile } from "../../files.ts";
import { downloadOnce } from "../../kernel/export-tasks.ts";
import { nameOf } from "../../names.ts";
import { paged, pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { earningsOf } from "./earnings.ts";
import { asDecimal, travelLines, type TravelLineRow } from "./lines.ts";

interface LineRow {
  id: string;
  statementId: string;
  /**
   * Ties the line to its earning, and is how linesAt knows which earnings already have a line.
   * Seeded lines use the same value as their id.
   */
  earningId: string;
  reference: string;
  guest_name: string;
  earned: number;
  currency: string;
}
interface MatchRow {
  id: string;
  lineId: string;
  /**
   * The booking as it was shown when the match was made, kept with the row and not looked up
   * again.
   */
  booking: ReturnType<typeof showBooking>;
  sequence: number;
  matched_at: string;
  matched_by_name: string;
}

/** The provider calls a booking by a number of its own. The first statement is matched, the second isn't yet. */
const lines = table<LineRow>((world) =>
  travelLines(world)
    .all()
    .map((earning, index) => ({ ...lineOf(earning, index), id: earning.id, statementId: index < 4 ? "1" : "2" })),
);

/**
 * The index gives each line its reference: 0 becomes TC-48210, 1 becomes TC-48247 and 2 becomes
 * TC-48284.
 */
const lineOf = ({ id, guest, earned, currency }: TravelLineRow, index: number) => ({
  earningId: id,
  reference: `TC-${48_210 + index * 37}`,
  guest_name: guest,
  earned,
  currency,
});

/** With those of the third statement, which has what was booked since. */
function linesAt(world: World): LineRow[] {
  // Reading therefore also writes. An earning that gets its line here is known at the next call,
  // so repeated calls add nothing twice.
  const known = new Set(
    lines(world)
      .all()
      .map(({ earningId }) => earningId),
  );
  // The number of lines so far serves as the next index, which continues the references without a
  // gap. It is read anew for each earning, after the one before has been added.
  for (const earning of earningsOf(world).filter(({ id }) => !known.has(id)))
    lines(world).create({ ...lineOf(earning, lines(world).all().length), statementId: "3" });
  return lines(world).all();
}

const showBooking = (world: World, { type, ref, eventId, guest }: TravelLineRow) => ({
  booking_type: type,
  booking_ref: ref,
  event_name: world.events.find(eventId)?.displayName,
  guest_name: guest,
});

/**
 * Looking up a line by the earning's id works because seeded lines share that id. These matches
 * have sequence 1, so the first one that staff add to such a line gets 2.
 */
const matches = table<MatchRow>((world) =>
  travelLines(world)
    .all(({ id }) => lines(world).find(id)?.statementId === "1")
    .map((earning) => ({
      id: earning.id,
      lineId: earning.id,
      booking: showBooking(world, earning),
      sequence: 1,
      matched_at: toIso(+world.startedAt - 9 * DAY),
      matched_by_name: "Priya Nair",
    })),
);

export function addStatementRoutes({ app, world }: Api): void {
  const base = "/api/v1/travel/commission-statements";
  const staffFor = (c: Context) => userFor(c, "staff.statements");

  // Newest first, from rows kept in the order they were added. The first element is the current
  // match, and a line without any gives an empty list.
  const matchesOf = (lineId: string) =>
    matches(world)
      .all((row) => row.lineId === lineId)
      .map(({ booking, ...match }) => ({ ...booking, ...match }))
      .toReversed();
  const linesOf = (statementId: string) => linesAt(world).filter((line) => line.statementId === statementId);
  const showLine = ({ earned, ...line }: LineRow) => ({
    ...line,
    id: Number(line.id),
    amount: asDecimal(earned),
    match: matchesOf(line.id)[0] ?? null,
  });

  // Statement "3" appears only once it has a line. The ids are sorted as text, which is enough for
  // single digits.
  const statementIds = () => [...new Set(linesAt(world).map(({ statementId }) => statementId))].toSorted().toReversed();

  function showStatement(id: string) {
    const own = linesOf(id);
    // Statement 1 ends 40 days before the world's start and statement 2 ends 10 days before it.
    // Statement 3 would end 20 days after it, so until then it ends now. The period is for
    // display: a line belongs to a statement by its statementId, not by its date.
    const end = Math.min(+world.now(), +world.startedAt - (70 - Number(id) * 30) * DAY);
    return {
      id: Number(id),
      name: `Commission ${toApiDay(end).slice(0, 7)}`,
      period_from: toApiDay(end - 30 * DAY),
      period_to: toApiDay(end),
      amount: asDecimal(sum(own, ({ earned }) => earned)),
      currency: "GBP",
      line_count: own.length,
      matched_count: own.filter((line) => matchesOf(line.id).length).length,
      upload_id: Number(id),
    };
  }
  // A statement exists as long as it has lines, so "3" is a 404 until something new has been
  // booked.
  function statementOf(c: Context): string {
    staffFor(c);
    const id = c.req.param("id") ?? "";
    if (!linesOf(id).length) throw new Refusal(404, "There is no such statement");
    return id;
  }
  function lineOf(c: Context): LineRow {
    // This has to come before the lookup: by way of linesOf it adds the lines of new earnings,
    // which the find below would otherwise miss.
    const statementId = statementOf(c);
    const line = lines(world).find(c.req.param("lineId"));
    if (line?.statementId !== statementId) throw new Refusal(404, "There is no such line");
    return line;
  }
  /** The booking that somebody has named for a line. The provider pays for each one once. */
  async function namedBooking(c: Context, line: LineRow): Promise<TravelLineRow> {
    const sent = await readAttributes<{ booking_type: string; booking_ref: string }>(c);
    const [booking] = earningsOf(world).filter(
      ({ type, ref }) => type === sent.booking_type && ref === sent.booking_ref,
    );
    // A booking in another currency is answered like one that doesn't exist.
    if (!booking || booking.currency !== line.currency) throw new Refusal(422, "No such booking");
    // Only the current match of each other line counts, so a booking is free again once its line
    // has been matched to another. The line itself is left out and may name its own booking again.
    const isTaken = linesAt(world)
      .filter(({ id }) => id !== line.id)
      .some(({ id }) => matchesOf(id)[0]?.booking_ref === booking.ref);
    if (isTaken) throw new Refusal(409, "Another line has this booking", { code: "already_matched" });
    return booking;
  }

  app.get(base, (c) => {
    staffFor(c);
    return c.json(paged.cursor(pageOf(statementIds().map(showStatement), { cursor: c.req.query("after") }, 20)));
  });
  app.get(`${base}/:id`, (c) => c.json({ data: showStatement(statementOf(c)) }));
  app.get(`${base}/:id/lines`, (c) => {
    const own = linesOf(statementOf(c)).map(showLine);
    return c.json(paged.cursor(pageOf(own, { cursor: c.req.query("after") }, 20)));
  });
  app.get(`${base}/:id/lines/:lineId`, (c) => {
    const line = lineOf(c);
    // The same guest or the same amount is enough to be suggested. Whether a candidate can be
    // taken is decided in namedBooking.
    const candidates = earningsOf(world).filter(
      ({ guest, earned }) => guest === line.guest_name || earned === line.earned,
    );
    return c.json({ data: { ...showLine(line), candidates: candidates.map((each) => showBooking(world, each)) } });
  });
  app.get(`${base}/:id/lines/:lineId/matches`, (c) =>
    c.json(paged.cursor(pageOf(matchesOf(lineOf(c).id), { cursor: c.req.query("after") }, 20))),
  );
  app.post(`${base}/:id/lines/:lineId/match-preview`, async (c) =>
    c.json({ data: showBooking(world, await namedBooking(c, lineOf(c))) }),
  );
  app.post(`${base}/:id/lines/:lineId/match`, async (c) => {
    const line = lineOf(c);
    // This check also runs when a request is repeated, and it still passes then, because the
    // line's own match is not held against it.
    const booking = await namedBooking(c, line);
    const data = oncePerRequestKey(c, world, () => {
      const sequence = (matchesOf(line.id)[0]?.sequence ?? 0) + 1;
      matches(world).create({
        lineId: line.id,
        booking: showBooking(world, booking),
        sequence,
        matched_at: toIso(world.now()),
        matched_by_name: nameOf(staffFor(c)),
      });
      return { current_match: matchesOf(line.id)[0], sequence };
    });
    return c.json({ data });
  });
  app.post(`${base}/uploads/:uploadId/download`, (c) => {
    staffFor(c);
    // An upload has the number of its statement, as showStatement gives it.
    const id = c.req.param("uploadId");
    const rows = linesOf(id).map((line) => [line.reference, line.guest_name, asDecimal(line.earned), line.currency]);
    const file = csvFile(`commission-statement-${id}.csv`, [["Reference", "Guest", "Commission", "Currency"], ...rows]);
    return c.json({ data: { url: downloadOnce(c, file) } });
  });
}
