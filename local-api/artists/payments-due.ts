import type { Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { commitmentsAt, payablesAt, totalsBy } from "./payables.ts";

const READERS = "event.finances";

export function addPaymentsDueRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/payments-due", (c) => {
    const items = payablesAt(world, eventFor(c, READERS).id);
    const totals = totalsBy(items, (own) => ({
      outstanding_cents: sum(own, (item) => item.outstanding_cents),
      overdue_cents: sum(own, (item) => (item.state === "overdue" ? item.outstanding_cents : 0)),
      paid_cents: sum(own, (item) => item.total_cents - item.outstanding_cents),
    }));
    const shown = items.map(({ payments, ...item }) => ({
      ...item,
      payments: payments.map(({ id, eventId, ...payment }) => ({ id: Number(id), ...payment })),
    }));
    return c.json({ data: { items: shown, totals } });
  });

  app.get("/api/event/:eventId/purchase-orders/commitments", (c) =>
    c.json({ data: { totals: commitmentsAt(world, eventFor(c, READERS).id) } }),
  );
}
