/*
 * Serves a brand's payouts and the earnings behind each one. A payout row stores no amount: its
 * total, currency and displayed revision are worked out from the earnings lines that carry its id.
 * The list and the items route both get those lines from the same helper, so a payout's amount and
 * its items come from the same selection.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { paged, pageOf } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { earningsOf, totalOf } from "./earnings.ts";
import { asDecimal } from "./lines.ts";

interface PayoutRow {
  id: string;
  brandId: string;
  status: string;
  sealed: boolean;
  revision: number;
  created_at: string;
}

const STATES: [status: string, sealed: boolean][] = [
  ["paid", true],
  ["processing", true],
  ["pending", true],
  ["pending", false],
];

/**
 * Oldest first, which the list route relies on when it reverses the rows: id "1" has revision 4
 * and lies 80 days before the world's start, id "4" has revision 1 and lies 20 days before it.
 */
const payouts = table<PayoutRow>((world) =>
  STATES.map(([status, sealed], index) => ({
    id: String(index + 1),
    brandId: "10",
    status,
    sealed,
    revision: 4 - index,
    created_at: toIso(+world.startedAt - (4 - index) * 20 * DAY),
  })),
);

export function addPayoutRoutes({ app, world }: Api): void {
  const path = "/api/brand/:brandId/travel-payouts";
  // An earning whose event can't be found has no owner to compare, so it belongs to no payout.
  const linesOf = ({ id, brandId }: PayoutRow) =>
    earningsOf(world).filter(
      ({ payoutId, eventId }) => payoutId === id && world.events.find(eventId)?.ownerId === brandId,
    );

  function show(payout: PayoutRow) {
    const { brandId: _, ...row } = payout;
    const lines = linesOf(payout);
    return {
      ...row,
      id: Number(row.id),
      // It grows with each booking.
      revision: row.revision + lines.length,
      amount: asDecimal(totalOf(lines)),
      currency: lines[0]?.currency ?? "GBP",
    };
  }

  app.get(path, (c) => {
    const brand = brandFor(c, "brand.manage");
    const { before, status, currency } = c.req.query();
    // The currency filter has to follow show, because a row has no currency until its lines are
    // read. A payout without lines counts as GBP.
    const found = payouts(world)
      .all((row) => row.brandId === brand.id && (!status || row.status === status))
      .toReversed()
      .map(show)
      .filter((row) => !currency || row.currency === currency);
    return c.json(paged.cursor(pageOf(found, { cursor: before }, 20)));
  });

  app.get(`${path}/:id/items`, (c) => {
    const brand = brandFor(c, "brand.manage", c.req.param("brandId"));
    const payout = payouts(world).find(c.req.param("id"));
    // A payout of another brand gets the same answer as one that doesn't exist.
    if (payout?.brandId !== brand.id) throw new Refusal(404, "There is no such payout");
    const items = linesOf(payout).map((line) => ({
      event_id: Number(line.eventId),
      event_name: world.events.find(line.eventId)?.displayName,
      booking_channel: line.channel,
      booking_type: line.type,
      booking_ref: line.ref,
      amount: asDecimal(line.earned),
      currency: line.currency,
    }));
    const { data } = paged.cursor(pageOf(items, { cursor: c.req.query("after") }, 20));
    return c.json({ data: { ...data, payout: show(payout) } });
  });
}
