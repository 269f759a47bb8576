// What was offered to the acts, agreed with them, ordered for them and paid.
import { DAY } from "../clock.ts";
import { toApiDay, toApiTime } from "../times.ts";
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { dealsOf, type Deal } from "./seed-deals.ts";

const ofAct = ({ actId, eventId, currency }: Deal) => ({
  id: actId,
  eventId,
  talent_booking_id: Number(actId),
  currency,
});

export const offerFields = {
  performer_name: "",
  /** The booking that came of it, or the act that it was made to. */
  talent_booking_id: noNumber,
  /** "draft", "sent", "countered", "accepted", "declined" or "withdrawn". */
  status: "draft",
  deal_kind: "flat",
  currency: "GBP",
  guarantee_cents: noNumber,
  deposit_cents: noNumber,
  deposit_due_on: noText,
  balance_due_on: noText,
  set_length_minutes: noNumber,
  hospitality: noText,
  agent_name: noText,
  agent_email: noText,
  sent_at: noText,
  decided_at: noText,
};

export const offers = workspaceTable(offerFields, (world) => {
  const sent_at = toApiTime(world.startedAt.getTime() - 40 * DAY);
  return dealsOf(world).map((deal) => ({
    ...ofAct(deal),
    performer_name: deal.name,
    status: deal.has("accepted") ? "accepted" : "sent",
    guarantee_cents: deal.fee,
    deposit_cents: deal.deposit,
    deposit_due_on: deal.depositDue,
    balance_due_on: deal.balanceDue,
    agent_name: deal.agent,
    agent_email: deal.agentEmail,
    sent_at,
    decided_at: deal.has("accepted") ? sent_at : null,
  }));
});

interface Invoice {
  id: number;
  filename: string;
  amount_cents: number | null;
  currency: string;
  /** "orin" or "user". */
  amount_source: string;
  due_date: string | null;
}

export const purchaseOrderFields = {
  po_number: "",
  supplier_name: "",
  /** "draft", "approved", "sent" or "cancelled". */
  status: "draft",
  lines: [] as { id: number; name: string; quantity: number; unit_cents: number }[],
  total_cents: 0,
  currency: "GBP",
  delivery_date: noText,
  /** "orin" or "user". */
  source: "user",
  invoices: [] as Invoice[],
};

export const purchaseOrders = workspaceTable(purchaseOrderFields, ({ startedAt }) => [
  {
    id: "1",
    eventId: "101",
    po_number: "PO-0001",
    supplier_name: "Harbour Sound & Light",
    status: "sent",
    lines: [{ id: 1, name: "PA for two days", quantity: 2, unit_cents: 74_000 }],
    total_cents: 148_000,
    delivery_date: toApiDay(startedAt.getTime() + 8 * DAY),
  },
]);

/** What an act costs beside its fee. */
export const costFields = {
  talent_booking_id: noNumber,
  /** "per_diem", "backline" or "other". */
  what: "other",
  payee: "",
  amount_cents: 0,
  currency: "GBP",
  due_date: noText,
  void_reason: noText,
};

export const costs = workspaceTable(costFields, (world) =>
  dealsOf(world)
    .filter(({ eventId, party }) => eventId === "101" && party > 4)
    .map((deal) => ({
      ...ofAct(deal),
      what: "per_diem",
      payee: deal.name,
      amount_cents: deal.party * 2500,
      due_date: deal.balanceDue,
    })),
);

export const paymentFields = {
  /** What was paid: "booking", "cost" or "purchase_order", with that record's id. */
  payable_kind: "booking",
  payable_id: 0,
  /** Of a booking: "deposit" or "balance". */
  what: noText,
  amount_cents: 0,
  currency: "GBP",
  paid_on: "",
  reversed_reason: noText,
};

export const payments = workspaceTable(paymentFields, (world) =>
  dealsOf(world).flatMap((deal) => {
    const paid = (what: string, amount_cents: number, paid_on: string) => ({
      id: `${deal.actId}-${what}`,
      eventId: deal.eventId,
      payable_id: Number(deal.actId),
      what,
      amount_cents,
      currency: deal.currency,
      paid_on,
    });
    const today = toApiDay(world.startedAt);
    return [
      ...(deal.has("deposit_paid") ? [paid("deposit", deal.deposit, deal.depositDue)] : []),
      ...(deal.has("paid")
        ? [paid("balance", deal.fee - deal.deposit, deal.balanceDue < today ? deal.balanceDue : today)]
        : []),
    ];
  }),
);
