// What was ordered for the acts, what they cost, and what is paid. Their offers are the brand's (venue-operations).
import { DAY } from "../clock.ts";
import { toApiDay } from "../times.ts";
import { noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { festivalOrders } from "./hire/seed-orders.ts";
import { dealsOf, type Deal } from "./seed-deals.ts";

const ofAct = ({ actId, eventId, currency }: Deal) => ({
  id: actId,
  eventId,
  talent_booking_id: Number(actId),
  currency,
});

export interface OrderInvoice {
  id: number;
  filename: string;
  /** Null until somebody has read it. */
  amount_cents: number | null;
  currency: string;
  /** "orin" or "user". */
  amount_source: string | null;
  /** "reading", "unreadable", "matched" or "mismatch". */
  match_status: string;
  due_date: string | null;
  version: number;
}

interface OrderLine {
  id: number;
  name: string;
  quantity: number;
  unit_cents: number;
  /** Where it was ordered from a hire list. */
  hire_line_id?: number;
  /** Once the goods are counted. */
  arrived?: number;
  returned?: number;
  damaged?: number;
}

export const purchaseOrderFields = {
  po_number: "",
  supplier_name: "",
  supplier_email: noText,
  /** "draft", "approved", "sent" or "cancelled". */
  status: "draft",
  /** When its supplier was last sent it, as a day. */
  sent_on: noText,
  lines: [] as OrderLine[],
  total_cents: 0,
  /** What is owed for it since its show was settled, until it is changed. */
  settled_cents: undefined as number | undefined,
  currency: "GBP",
  delivery_date: noText,
  /** "orin" or "user". */
  source: "user",
  /** That it was made from. */
  hire_list: noText,
  invoices: [] as OrderInvoice[],
  cancel_reason: noText,
};
export type PurchaseOrderRow = WorkspaceRow & typeof purchaseOrderFields;

export const purchaseOrders = workspaceTable(purchaseOrderFields, (world) => [
  {
    id: "1",
    eventId: "101",
    po_number: "PO-0001",
    supplier_name: "Harbour Sound & Light",
    supplier_email: "orders@harbour-sound.example",
    status: "sent",
    sent_on: toApiDay(world.startedAt.getTime() - 7 * DAY),
    lines: [{ id: 1, name: "PA for two days", quantity: 2, unit_cents: 74_000, hire_line_id: 1 }],
    total_cents: 148_000,
    delivery_date: toApiDay(world.startedAt.getTime() + 8 * DAY),
    hire_list: "production",
  },
  {
    id: "2",
    eventId: "101",
    po_number: "PO-0002",
    supplier_name: "Old Market Print",
    supplier_email: "hello@old-market-print.example",
    status: "approved",
    lines: [{ id: 1, name: "Posters", quantity: 100, unit_cents: 185 }],
    total_cents: 18_500,
  },
  {
    id: "3",
    eventId: "101",
    po_number: "PO-0003",
    supplier_name: "Harbour Catering",
    supplier_email: "orders@harbour-catering.example",
    status: "sent",
    sent_on: toApiDay(world.startedAt.getTime() - 7 * DAY),
    lines: [
      { id: 1, name: "Crate of water", quantity: 40, unit_cents: 600, arrived: 36, damaged: 2 },
      { id: 2, name: "Towel", quantity: 60, unit_cents: 300, arrived: 60 },
    ],
    total_cents: 42_000,
    delivery_date: toApiDay(world.startedAt),
    source: "orin",
    invoices: [
      {
        id: 301,
        filename: "HC-1180.pdf",
        amount_cents: 45_000,
        currency: "GBP",
        amount_source: "orin",
        match_status: "mismatch",
        due_date: toApiDay(world.startedAt.getTime() + 5 * DAY),
        version: 1,
      },
    ],
  },
  ...festivalOrders(world),
]);

/** What an act costs beside its fee, or an invoice for a part of the fee. */
export const costFields = {
  talent_booking_id: noNumber,
  /** "per_diem", "backline" or "other"; of the fee "deposit", "balance" or "fee". */
  what: "other",
  /** Who is paid, where that isn't the act. */
  payee: "",
  amount_cents: 0,
  currency: "GBP",
  due_date: noText,
  description: noText,
  /** Of the agent's invoice. */
  invoice_number: noText,
  /** An invoice for all of the fee that was agreed by then, whatever part it was entered as. */
  is_whole_fee: false,
  void_reason: noText,
};

export const costs = workspaceTable(costFields, (world) =>
  dealsOf(world)
    .filter(({ eventId, party }) => eventId === "101" && party > 4)
    .map((deal) => ({
      ...ofAct(deal),
      what: "per_diem",
      amount_cents: deal.party * 2500,
      due_date: deal.balanceDue,
    })),
);

export const paymentFields = {
  /** What was paid: "deposit", "balance" or "fee" with the act's id, or "cost" or "purchase_order" with that record's. */
  payable_kind: "",
  payable_id: 0,
  amount_cents: 0,
  currency: "GBP",
  paid_on: "",
  /** "bank_transfer", "vault", "card", "cash", "cheque" or "other". */
  method: "bank_transfer",
  reference: noText,
  reversed_reason: noText,
};
export type PaymentRow = WorkspaceRow & typeof paymentFields;

export const payments = workspaceTable(paymentFields, (world) => [
  ...dealsOf(world).flatMap((deal) => {
    const paid = (place: number, payable_kind: string, amount_cents: number, paid_on: string) => ({
      id: `${deal.actId}${place}`,
      eventId: deal.eventId,
      payable_kind,
      payable_id: Number(deal.actId),
      amount_cents,
      currency: deal.currency,
      paid_on,
    });
    const today = toApiDay(world.startedAt);
    return [
      ...(deal.has("deposit_paid") ? [paid(1, "deposit", deal.deposit, deal.depositDue)] : []),
      ...(deal.has("paid")
        ? [paid(2, "balance", deal.fee - deal.deposit, deal.balanceDue < today ? deal.balanceDue : today)]
        : []),
    ];
  }),
  ...festivalOrders(world).map(({ id, eventId, total_cents: amount_cents, invoices: [invoice] }) => ({
    id: `${id}00`,
    eventId,
    payable_kind: "purchase_order",
    payable_id: Number(id),
    amount_cents,
    paid_on: invoice!.due_date,
  })),
]);
