/*
 * Serves an event's hire lists as a whole, as a tile with what needs attention, and as a summary
 * for one act or stage. The summary goes from lines to their matching needs, then to sums per
 * list, and joins these with the costs of the booking. Two routes write: one stores the days added
 * before and after a hire and then goes through the lines, the other hands the event's advances to
 * followRider.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { showRecord } from "../../workspace/changes.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { World } from "../../world.ts";
import { advances } from "../advances.ts";
import { costs } from "../deals.ts";
import { askForNewDays, pendingFor } from "./goods.ts";
import { currencyAt, HIRE_LINE, hireLines, hirePackages, hireSuppliers, needsOf, settingsOf } from "./records.ts";
import { followRider } from "./riders.ts";
import { supplierView } from "./suppliers.ts";

/**
 * Removed and cancelled lines are included; callers leave out what they don't want.
 */
const linesAt = (world: World, eventId: string) => hireLines(world).all((line) => line.eventId === eventId);

/** What is on the lists for one act or one stage, and what that costs. */
function summaryOf(world: World, eventId: string, isMeant: (need: ReturnType<typeof needsOf>[number]) => boolean) {
  const lines = linesAt(world, eventId)
    .filter(({ removed, status }) => !removed && status !== "cancelled")
    .flatMap((line) => {
      // Only matching needs count, and a line without any drops out. The quantity is their plain
      // sum, unlike the busiest day that workOut looks for, and a line without a price counts as 0
      // cents.
      const needs = needsOf(world, line).filter(isMeant);
      if (!needs.length) return [];
      return {
        list: line.list,
        line_id: Number(line.id),
        name: line.name,
        quantity: sum(needs, ({ quantity }) => quantity),
        days: [...new Set(needs.flatMap(({ days }) => days))].toSorted(),
        to_review: needs.some(({ rider_change }) => rider_change),
        unit_cents: line.unit_cents ?? 0,
      };
    });
  // Gives an entry for each list even at 0 cents. Lines of 3 at 5000 and 1 at 2000 on one list
  // make 17000.
  const priced = ["production", "backline", "hospitality"].map((list) => {
    const own = lines.filter((line) => line.list === list);
    return { source: "hire_list", list, cents: sum(own, ({ quantity, unit_cents }) => quantity * unit_cents) };
  });
  return { lines, priced };
}

export function addHireListRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/hire-lists";

  addTile("hire_list", (_, eventId) => {
    const lines = linesAt(world, eventId).filter(({ removed }) => !removed);
    // A line counts once, however many changes to its needs or pending matters it has.
    const toReview = lines.filter(
      (line) => needsOf(world, line).some(({ rider_change }) => rider_change) || pendingFor(world, line).length,
    );
    return { count: lines.length, needsAttention: toReview.length };
  });

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const ofEvent = (row: { eventId: string }) => row.eventId === id;
    const { buffer_before_days, buffer_after_days, version } = settingsOf(world, id);
    // Removed lines go out as well, unlike in the tile's count.
    const lines = linesAt(world, id).map((line) => showRecord(world, user, line, HIRE_LINE));
    const suppliers = hireSuppliers(world).all(ofEvent);
    const packages = hirePackages(world).all(ofEvent);
    return c.json({
      data: {
        currency: currencyAt(world, id),
        settings: { buffer_before_days, buffer_after_days, version },
        lines,
        suppliers: suppliers.map((row) => ({ ...row, id: Number(row.id), ...supplierView(world, row) })),
        packages: packages.map((row) => ({ ...row, id: Number(row.id) })),
      },
    });
  });

  app.get(`${path}/summary`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const { talent_booking_id: act, stage_id: stage } = c.req.query();
    // An act takes precedence over a stage. With neither given, Number(undefined) is NaN, which
    // equals nothing, so the summary is empty.
    const { lines, priced } = summaryOf(world, id, (need) =>
      act ? need.talent_booking_id === Number(act) : need.stage_id === Number(stage),
    );
    // Only an act can have these; for a stage the list stays empty. Voided costs are left out.
    const booked = costs(world)
      .all((cost) => !!act && cost.talent_booking_id === Number(act) && cost.what === "backline" && !cost.void_reason)
      .map((cost) => ({
        source: "booking_costs",
        list: "backline",
        cents: cost.amount_cents,
        currency: cost.currency,
      }));
    // Backline costs on the booking replace those worked out from the list, so that backline isn't
    // counted twice. With 30000 booked, 12000 of backline and 8000 of production on the lists,
    // 30000 and 8000 remain.
    const ofLists = priced
      .filter(({ list, cents }) => cents > 0 && !(booked.length && list === "backline"))
      .map((each) => ({ ...each, currency: currencyAt(world, id) }));
    // Without the right to see finances the lines still come, but costs is empty. The unit price
    // is taken off the lines for everybody.
    const seesAmounts = may(world, userFor(c, "signedIn"), "event.finances", id);
    return c.json({
      data: {
        lines: lines.map(({ unit_cents: _, ...line }) => line),
        costs: seesAmounts ? [...booked, ...ofLists] : [],
      },
    });
  });

  app.put(`${path}/settings`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const { expected_version, ...sent } = await readAttributes<Record<string, number>>(c);
    const row = settingsOf(world, id);
    // Comes before any writing, and sends the current row along so that the page can show what it
    // holds now.
    if (expected_version !== row.version) throw new Refusal(409, "Somebody else has changed this", { data: row });
    // False means the number is fine. A missing value fails as well, so both have to be sent each
    // time.
    const problem = (name: string) =>
      !(Number.isSafeInteger(sent[name]) && sent[name]! >= 0 && sent[name]! <= 14) && "Enter a number from 0 to 14";
    const names = ["buffer_before_days", "buffer_after_days"];
    refuseFields(Object.fromEntries(names.map((name) => [name, problem(name)])));
    // Picks the two known names, so nothing else that was sent gets into the row.
    const values = Object.fromEntries(names.map((name) => [name, sent[name]]));
    Object.assign(row, values, { version: row.version + 1 });
    // Has to follow the assignment, as the period of a line without days of its own depends on
    // these settings.
    for (const line of linesAt(world, id)) askForNewDays(world, line, userFor(c, "signedIn"));
    return c.json({ data: row });
  });

  app.post(`${path}/sync`, (c) => {
    const { id } = eventFor(c, "event.edit");
    for (const advance of advances(world).all(({ eventId }) => eventId === id)) followRider(world, advance);
    return c.json({ data: {} });
  });
}
