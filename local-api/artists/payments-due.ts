import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { toApiDay } from "../times.ts";
import { artists } from "./artists.ts";
import { costs, payments, purchaseOrders } from "./deals.ts";

interface Payable {
  payable_kind: string;
  payable_id: number;
  payee: string;
  what: string;
  total_cents: number;
  currency: string;
  due_date: string | null;
}

/** What an event owes: its acts' deposits and balances, further costs, and the orders that were sent. */
export function addPaymentsDueRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/payments-due", (c) => {
    const { id: eventId } = eventFor(c, "event.finances");
    const today = toApiDay(world.now());
    const ofEvent = (row: { eventId: string }) => row.eventId === eventId;

    const payables: Payable[] = [
      ...artists(world)
        .all(ofEvent)
        .flatMap((act) =>
          (["deposit", "balance"] as const).map((what) => ({
            payable_kind: "booking",
            payable_id: Number(act.id),
            payee: act.display_name,
            what,
            total_cents: act[`${what}_amount_cents`],
            currency: act.fee_currency ?? "GBP",
            due_date: act[`${what}_due_date`],
          })),
        ),
      ...costs(world)
        .all((cost) => ofEvent(cost) && !cost.void_reason)
        .map((cost) => ({
          ...cost,
          payable_kind: "cost",
          payable_id: Number(cost.id),
          total_cents: cost.amount_cents,
        })),
      ...purchaseOrders(world)
        .all((order) => ofEvent(order) && ["approved", "sent"].includes(order.status))
        .map((order) => ({
          ...order,
          payable_kind: "purchase_order",
          payable_id: Number(order.id),
          payee: order.supplier_name,
          what: "purchase_order",
          due_date: order.delivery_date,
        })),
    ];

    const items = payables
      .filter(({ total_cents }) => total_cents > 0)
      .map(({ payable_kind, payable_id, payee, what, total_cents, currency, due_date }) => {
        const made = payments(world).all(
          (payment) =>
            ofEvent(payment) &&
            !payment.reversed_reason &&
            payment.payable_kind === payable_kind &&
            payment.payable_id === payable_id &&
            (payable_kind !== "booking" || payment.what === what),
        );
        const outstanding_cents = total_cents - sum(made, ({ amount_cents }) => amount_cents);
        const stateWhenOwed =
          (!due_date && "no_date") ||
          (due_date! < today && "overdue") ||
          (due_date! <= toApiDay(+world.now() + 7 * DAY) ? "due_soon" : "upcoming");
        return {
          key: `${payable_kind}-${payable_id}-${what}`,
          payable_kind,
          payable_id,
          payee,
          what,
          state: outstanding_cents > 0 ? stateWhenOwed : "paid",
          outstanding_cents,
          total_cents,
          currency,
          due_date,
        };
      });
    const totals = [...new Set(items.map(({ currency }) => currency))].map((currency) => {
      const own = items.filter((item) => item.currency === currency);
      return {
        currency,
        outstanding_cents: sum(own, (item) => item.outstanding_cents),
        overdue_cents: sum(own, (item) => (item.state === "overdue" ? item.outstanding_cents : 0)),
        paid_cents: sum(own, (item) => item.total_cents - item.outstanding_cents),
      };
    });
    return c.json({ data: { items, totals } });
  });
}
