/*
 * Replays an event's ticket sale as counts per interval for each ticket type. historyOf collects
 * purchases, carts and the sell-out time from the ledger; the route then settles the time window
 * and interval and spreads those rows over them. All series have the same length, so one index
 * means the same interval in each.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, MINUTE, SECOND } from "../../clock.ts";
import { eventFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { isLive } from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import type { EventRow, World } from "../../world.ts";
import { needSalesAnalytics } from "../report-answers.ts";
import { typesOf } from "./event-figures.ts";

const MOST_BUCKETS = 1440;

function historyOf(world: World, event: EventRow) {
  const { orders } = salesOf(world, event.id);
  const visits = visitsOf(world, event.id);
  return typesOf(world, event).map(({ id, maxInventory }) => {
    const purchases = orders.flatMap(({ placedAt: at, tickets }) => {
      const quantity = tickets.filter((ticket) => ticket.typeId === id && isLive(ticket)).length;
      return quantity ? [{ at, quantity }] : [];
    });
    // Carts that were given up come from visits. Purchases are counted as carts as well, further
    // down.
    const left = visits.flatMap(({ at, abandoned }) => (abandoned?.typeId === id ? [{ ...abandoned, at }] : []));
    let sold = 0;
    // Adds up until the type's inventory is reached: with 100 available, purchases of 60, 30 and
    // 20 sell out at the third. This needs purchases in order of time.
    const soldOutAt = purchases.find(({ quantity }) => (sold += quantity) >= maxInventory)?.at;
    return { id, purchases, carts: [...purchases, ...left], soldOutAt };
  });
}

export function addOnSaleReplayRoutes({ app, world }: Api): void {
  app.get("/api/events/:id/relationships/onsale-replay", (c) => {
    const event = eventFor(c, "event.audience");
    needSalesAnalytics(world, event.ownerId);
    const types = historyOf(world, event);
    // Query times are in seconds. A missing value, text or 0 falls back to the default.
    const asked = (name: string) => Number(c.req.query(name)) * SECOND || undefined;

    // Unless asked otherwise: the first day of the sale, and on until the last sell-out.
    const now = world.now().getTime();
    // Looks at all types, not just those asked for, so the default window doesn't shift with the
    // selection.
    const opened = Math.min(now, ...types.map(({ purchases }) => purchases[0]?.at ?? now));
    const from = asked("from") ?? opened - (opened % MINUTE);
    // Leaves a tenth more time after a sell-out, plus a minute: one 100 hours in ends the window
    // at 110 hours and a minute.
    const ends = [from + DAY, ...types.map(({ soldOutAt = from }) => soldOutAt + (soldOutAt - from) / 10 + MINUTE)];
    // The end is exclusive, so the extra millisecond keeps a sale made right now.
    const to = asked("to") ?? Math.min(now + 1, Math.max(...ends));
    // Whole minutes, as few as the limit allows: one day gives 1 minute, two days give 2.
    const size = asked("bucket") ?? Math.ceil((to - from) / MOST_BUCKETS / MINUTE) * MINUTE;
    const count = Math.ceil((to - from) / size);
    // Written as a negation so that NaN is refused too.
    if (!(count > 0 && count <= MOST_BUCKETS)) throw new Refusal(400, "Ask for a shorter time or longer intervals");

    const bucketOf = (at: number) => Math.floor((at - from) / size);
    function perBucket(rows: { at: number; quantity: number }[], isQuantity: boolean): number[] {
      const figures = Array.from({ length: count }, () => 0);
      for (const { at, quantity } of rows)
        if (at >= from && at < to) figures[bucketOf(at)]! += isQuantity ? quantity : 1;
      return figures;
    }
    const ids = c.req.queries("ticket_type_ids[]");
    const chosen = types.filter(({ id }) => !ids || ids.includes(id));
    const entries = chosen.map(({ id, purchases, carts, soldOutAt = Infinity }) => {
      // Sales before the window, so that the running total starts from the true count.
      const baseline = sum(purchases, ({ at, quantity }) => (at < from ? quantity : 0));
      let sold = baseline;
      const figures = {
        baseline_sold: baseline,
        cumulative_sold: perBucket(purchases, true).map((quantity) => (sold += quantity)),
        carts_opened: perBucket(carts, false),
        qty_carted: perBucket(carts, true),
        orders_placed: perBucket(purchases, false),
        sold_out_bucket: soldOutAt < to ? Math.max(0, bucketOf(soldOutAt)) : null,
      };
      return [id, figures];
    });
    // Back to seconds, the unit of the query.
    const range = { from: from / SECOND, bucket_seconds: size / SECOND, bucket_count: count };
    return c.json({ data: { ...range, ticket_types: Object.fromEntries(entries) } });
  });
}
