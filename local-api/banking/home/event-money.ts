// An event's money is read from the sales ledger, and reaches the bank's when the event is paid out.
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { itemsOf, mainCurrencyOf, revenueOf, ticketCountOf, totalsOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { toIso } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { BANK, bankAccounts, bankingBrandFor } from "../account.ts";
import { bankEventOf, payoutDueAt, toBankEvent } from "../bank-events.ts";
import { movementsOf, post } from "../ledger.ts";
import { toMoney } from "../money.ts";

function statementsOf(world: World, event: EventRow) {
  const { orders } = salesOf(world, event.id);
  const movements = movementsOf(world, event.ownerId).filter(({ eventId }) => eventId === event.id);
  return [...new Set([...orders, ...movements].map(({ currency }) => currency))].map((currency) => {
    const own = orders.filter((order) => order.currency === currency);
    const items = own.flatMap(itemsOf).filter(({ status }) => status !== "cancelled" && status !== "sold");
    const moved = (isDeposit: boolean) =>
      sum(movements, (each) =>
        each.currency === currency && (each.type === "deposit") === isDeposit ? each.amount : 0,
      );
    const [sales, discounts] = [sum(items, ({ price }) => price), sum(items, ({ discount }) => discount)];
    const earned = sum(own, revenueOf);
    const money = (amount: number) => toMoney({ amount, currency });
    return {
      currency,
      tickets_sold: sum(own, ticketCountOf),
      sales: money(sales),
      discounts: money(discounts),
      refunds: money(sales - discounts - earned),
      earned: money(earned),
      paid_out: money(moved(true)),
      spent: money(-moved(false)),
    };
  });
}

/** Pays out what has become due while this world runs, and looks again when the next is due, or tomorrow. */
function payOutEvents(world: World): void {
  const now = world.now().getTime();
  let next = now + DAY;
  for (const event of world.events.all(({ ownerId }) => bankAccounts(world).find(ownerId)?.status === "ACTIVE")) {
    const due = payoutDueAt(event) ?? 0;
    if (due <= world.startedAt.getTime() || toBankEvent(world, event).payout.state !== "expected") continue;
    if (due > now) {
      next = Math.min(next, due);
      continue;
    }
    const currency = mainCurrencyOf(event);
    const amount = totalsOf(salesOf(world, event.id).orders, currency).revenue;
    const description = `Ticket sales: ${event.displayName}`;
    if (amount > 0) post(world, event.ownerId, { type: "deposit", amount, currency, description, eventId: event.id });
    world.events.change(event.id, { flagFundsRemitted: true });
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
