/*
 * Lists the payments due and the contracts of a brand across its events. Both routes check the
 * right to the brand first, then gather rows from its events and add each event's name.
 */
import type { Api } from "../../api.ts";
import { contracts } from "../../artists/contracts.ts";
import { purchaseOrders } from "../../artists/deals.ts";
import { paymentsDueAt, totalsBy } from "../../artists/payables.ts";
import { paged, pageOf } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { monthsFromNow } from "./months.ts";

/**
 * Cuts only the list; the totals are added up before, from everything due.
 */
const MOST_PAYMENTS = 300;
/**
 * A status that isn't a key here, or none at all, finds undefined and so lists contracts of every
 * status.
 */
const STATUSES: Record<string, string[] | undefined> = {
  open: ["sent", "counterparty_signed"],
  fully_signed: ["fully_signed"],
};

/** What is agreed and owed at each of a brand's events, in one list. */
export function addContractsAcrossEvents({ app, world }: Api): void {
  const eventsOf = (brandId: string) => world.events.all(({ ownerId }) => ownerId === brandId);

  app.get("/api/brand/:brandId/payments-due", (c) => {
    // Payments outside this window are left out, even unpaid ones. Those without a due date stay
    // in.
    const [from, to] = [monthsFromNow(world, -4), monthsFromNow(world, 3)];
    // The event's id goes in front of the key, as keys made for one event might repeat at another.
    // Days compare as text, and "z" puts payments without one at the end.
    const due = eventsOf(brandFor(c, "brand.manage").id)
      .flatMap((event) =>
        paymentsDueAt(world, event.id).map(({ payments: _, ...owed }) => ({
          ...owed,
          key: `${event.id}-${owed.key}`,
          po_number: owed.what === "purchase_order" ? purchaseOrders(world).find(owed.payable_id)?.po_number : null,
          event_id: Number(event.id),
          event_name: event.displayName,
        })),
      )
      .filter(
        ({ outstanding_cents, due_date }) =>
          outstanding_cents > 0 && (!due_date || (due_date >= from && due_date <= to)),
      )
      .toSorted((one, other) => (one.due_date ?? "z").localeCompare(other.due_date ?? "z"));
    const totals = totalsBy(due, (own) => ({
      outstanding_cents: sum(own, (item) => item.outstanding_cents),
      overdue_cents: sum(own, (item) => (item.state === "overdue" ? item.outstanding_cents : 0)),
    }));
    return c.json({ data: { items: due.slice(0, MOST_PAYMENTS), totals, truncated: due.length > MOST_PAYMENTS } });
  });

  app.get("/api/brand/:brandId/contracts", (c) => {
    // Serves twice: it tells which contracts belong to the brand and gives the event's name.
    const names = new Map(eventsOf(brandFor(c, "brand.manage").id).map(({ id, displayName }) => [id, displayName]));
    const statuses = STATUSES[c.req.query("status") ?? ""];
    const found = contracts(world)
      .all(({ eventId, status }) => names.has(eventId) && (!statuses || statuses.includes(status)))
      .toSorted((one, other) => other.updated_at.localeCompare(one.updated_at))
      .map(({ id, eventId, counterparty_name, kind, fee_cents, currency, status }) => ({
        id: Number(id),
        event_id: Number(eventId),
        event_name: names.get(eventId),
        counterparty_name,
        kind,
        fee_cents,
        currency,
        status,
      }));
    return c.json(paged.meta(pageOf(found, c.req.query(), 20)));
  });
}
