// An event's money is read from the sales ledger, and reaches the bank's when the event is paid out.
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { groupBy, sum } from "../../rows.ts";
import { isHeldByOrganiser, isItem, paidLeftOf, partsOf, takingsOf, ticketCountOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { BANK, bankAccounts, bankingBrandFor } from "../account.ts";
import { bankEventOf, payoutDueAt, toBankEvent } from "../bank-events.ts";
import { balanceOf, movementsOf, post, type Movement } from "../ledger.ts";
import { toMoney } from "../money.ts";

/** What an event has been paid out, less what went back later. All that is spent on it names its source. */
const payoutsOf = (world: World, { id, ownerId }: EventRow) =>
  movementsOf(world, ownerId).filter(({ eventId, sourceId }) => eventId === id && !sourceId);

function statementsOf(world: World, event: EventRow) {
  const { orders } = salesOf(world, event.id);
  const movements = movementsOf(world, event.ownerId).filter(({ eventId }) => eventId === event.id);
  // What somebody pays by a link for the event is no ticket money, and waits for no payout.
  const byLink = movements.filter(({ type, sourceId }) => type === "deposit" && sourceId);
  const payouts = payoutsOf(world, event);
  const { collection, payout } = toBankEvent(world, event);
  const isPaidElsewhere = collection !== "vault" && /^(direct|paid)$/.test(payout.state);
  return [...new Set([...orders, ...movements].map(({ currency }) => currency))].map((currency) => {
    const own = orders.filter((order) => order.currency === currency);
    const paid = own
      .filter((order) => !isHeldByOrganiser(order))
      .flatMap((order) => partsOf(order).filter((part) => paidLeftOf(order, part) + part.refunded > 0));
    const discounts = sum(paid, (part) => (isItem(part) ? part.discount : 0));
    const refunds = sum(paid, ({ refunded }) => refunded);
    const moved = (rows: readonly Movement[]) => sum(rows, (row) => (row.currency === currency ? row.amount : 0));
    const charges = sum(paid, (part) => (isItem(part) ? 0 : part.amount)) + moved(byLink);
    const earned = takingsOf(own, currency) + moved(byLink);
    const paidOut = moved(payouts) + moved(byLink);
    const money = (amount: number) => toMoney({ amount, currency });
    return {
      currency,
      tickets_sold: sum(own, ticketCountOf),
      sales: money(earned + refunds + discounts - charges),
      discounts: money(discounts),
      charges: money(charges),
      refunds: money(refunds),
      earned: money(earned),
      paid_out: money(isPaidElsewhere ? earned : paidOut),
      spent: money(paidOut - moved(movements)),
    };
  });
}

/** Pays out an event's takings of each currency, or what has come in or gone back since they were paid out. */
function payOut(world: World, event: EventRow): void {
  const { id: eventId, ownerId, displayName } = event;
  if (toBankEvent(world, event).collection !== "vault") return;
  for (const [currency, orders] of groupBy(salesOf(world, eventId).orders, (order) => order.currency)) {
    const earlier = payoutsOf(world, event).filter((row) => row.currency === currency);
    const amount = takingsOf(orders, currency) - sum(earlier, (row) => row.amount);
    const entry = { amount, currency, eventId };
    if (amount > 0) post(world, ownerId, { ...entry, type: "deposit", description: `Ticket sales: ${displayName}` });
    // What the balance doesn't cover waits for another day.
    else if (amount < 0 && balanceOf(world, ownerId, currency) + amount >= 0)
      post(world, ownerId, { ...entry, type: "refund", description: `Refunds to buyers: ${displayName}` });
  }
}

/** Which brand an event's money went to. It may belong to another one since. */
const paidTo = table<{ id: string; brandId: string }>();

const wasPaidToOwner = (world: World, event: EventRow): boolean =>
  paidTo(world).find(event.id)?.brandId === event.ownerId || payoutsOf(world, event).length > 0;

/** Looks through the events whose payout becomes due while this world runs, and again when the next is due, or tomorrow. */
function payOutEvents(world: World): void {
  const now = world.now().getTime();
  let next = now + DAY;
  for (const { id, openedAt } of bankAccounts(world).all(({ status }) => status === "ACTIVE"))
    for (const event of world.events.all(({ ownerId }) => ownerId === id)) {
      const due = payoutDueAt(event) ?? 0;
      const { state } = toBankEvent(world, event).payout;
      const isMeant =
        state === "paid"
          ? due > openedAt && wasPaidToOwner(world, event)
          : state === "expected" && due > world.startedAt.getTime();
      if (isMeant && due > now) next = Math.min(next, due);
      else if (isMeant) {
        payOut(world, event);
        if (state === "expected") paidTo(world).add({ id: event.id, brandId: event.ownerId });
        world.events.change(event.id, { flagFundsRemitted: true });
      }
    }
  world.clock.at(new Date(next), () => payOutEvents(world));
}

export function addEventMoney({ app, world }: Api): void {
  world.clock.after(DAY, () => payOutEvents(world));

  app.get(`${BANK}/events/:eventId/statement`, (c) => {
    const event = bankEventOf(world, bankingBrandFor(c).id, c.req.param("eventId"));
    const notes = ["booking_fees_not_included", "processing_fees_on_provider_statement"];
    const currencies = statementsOf(world, event);
    return c.json({ item: { event: toBankEvent(world, event), currencies, notes, as_of: toIso(world.now()) } });
  });
}
