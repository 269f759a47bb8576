/*
 * Adds up what a brand's events in a chosen period cost, by currency, section and supplier, with
 * the cost for each person who came in. `costsAt` gathers the figures of one event, and the route
 * sums these over all events before it cuts the list into pages.
 */
import type { Api } from "../../api.ts";
import { purchaseOrders } from "../../artists/deals.ts";
import { totalsBy } from "../../artists/payables.ts";
import { pageOf } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { peopleWith } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { EventRow, World } from "../../world.ts";
import { costsOf } from "../event-costs.ts";
import { monthsFromNow } from "./months.ts";

/** In months from today. */
const PERIODS: Record<string, [from: number, to: number]> = {
  past_year: [-12, 0],
  past_quarter: [-3, 0],
  next_quarter: [0, 3],
  next_year: [0, 12],
};

/**
 * One cost row of an event, with its planned and recorded amounts.
 */
type Spent = ReturnType<typeof costsOf>[number];

const total = (rows: Spent[]) => ({
  planned_cents: sum(rows, ({ planned }) => planned),
  recorded_cents: sum(rows, ({ recorded }) => recorded),
});

/** Whoever came in stays counted, also once the money has gone back. */
const scannedAt = (world: World, eventId: string): number =>
  Math.round(
    sum(salesOf(world, eventId).orders, (order) =>
      sum(order.tickets, (ticket) => (ticket.checkIn ? peopleWith(ticket, order) : 0)),
    ),
  );

export function addSpendAcrossEvents({ app, world }: Api): void {
  function costsAt(event: EventRow) {
    const costs = costsOf(world, event.id);
    const scanned = scannedAt(world, event.id);
    // Amounts in different currencies are never added together. With nobody scanned the cost per
    // head is null, which also avoids dividing by zero.
    const amounts = totalsBy(costs, (own) => ({
      ...total(own),
      cost_per_attendee_cents: scanned ? Math.round(total(own).recorded_cents / scanned) : null,
    }));
    return { event, costs, scanned, amounts };
  }

  app.get("/api/brand/:brandId/spend", (c) => {
    const { id } = brandFor(c, "brand.manage");
    // An unknown or missing period means the past year. Both ends count as inside.
    const [from, to] = (PERIODS[c.req.query("period") ?? ""] ?? PERIODS.past_year!).map((months) =>
      monthsFromNow(world, months),
    ) as [string, string];
    // An event without a start gives an empty day, which sorts before `from` and so falls out of
    // every period.
    const dayOf = ({ startDate = "" }: EventRow) => startDate.slice(0, 10);
    const all = world.events
      .all((event) => event.ownerId === id && dayOf(event) >= from && dayOf(event) <= to)
      .toSorted((one, other) => dayOf(other).localeCompare(dayOf(one)))
      .map(costsAt);
    const costs = all.flatMap((each) => each.costs);

    const totals = totalsBy(costs, (own) => {
      // Cost per head leaves out events where nobody was scanned, in the money as well as the
      // people. With 100000 cents for 50 people at one event and 60000 for none at another, it is
      // 100000 / 50 = 2000, while the recorded total stays 160000.
      const attended = all.filter(({ scanned }) => scanned);
      // People count towards a currency only if their event has costs in it; an event with two
      // currencies counts in both.
      const people = sum(
        attended.filter((each) => each.costs.some(({ currency }) => currency === own[0]!.currency)),
        ({ scanned }) => scanned,
      );
      const recorded = sum(
        attended.flatMap((each) => each.costs.filter(({ currency }) => currency === own[0]!.currency)),
        (cost) => cost.recorded,
      );
      return { ...total(own), cost_per_attendee_cents: people ? Math.round(recorded / people) : null };
    });
    // A section with costs in two currencies gives two rows of the same name. Suppliers below work
    // the same way.
    const sections = [...groupBy(costs, ({ section }) => section)].flatMap(([name, own]) =>
      totalsBy(own, total).map((amounts) => ({ name, ...amounts })),
    );
    // Orders in other states don't count as spent with a supplier, nor do those of events outside
    // the period.
    const orders = purchaseOrders(world).all(
      ({ eventId, status }) => /^(approved|sent)$/.test(status) && all.some(({ event }) => event.id === eventId),
    );
    const suppliers = [...groupBy(orders, ({ supplier_name }) => supplier_name)].flatMap(([name, own]) =>
      totalsBy(own, (rows) => ({ total_cents: sum(rows, ({ total_cents }) => total_cents) })).map((amounts) => ({
        name,
        ...amounts,
      })),
    );
    // Only the events are paged; totals, sections and suppliers cover the whole period on every
    // page.
    const page = pageOf(all, c.req.query(), 10);
    return c.json({
      data: {
        totals,
        sections: sections.toSorted((one, other) => other.recorded_cents - one.recorded_cents),
        suppliers: suppliers.toSorted((one, other) => other.total_cents - one.total_cents),
        events: page.rows.map(({ event, scanned, amounts }) => ({
          id: Number(event.id),
          name: event.displayName,
          starts_on: dayOf(event),
          checked_in: scanned,
          amounts,
        })),
        page: page.page,
        has_more: page.hasMore,
      },
    });
  });
}
