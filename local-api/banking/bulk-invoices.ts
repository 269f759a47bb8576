// An event's invoices for tickets and add-ons in quantity. Amounts are decimals in the invoice's currency.
import { sendMessage } from "../outside/messages.ts";
import { sum } from "../sales/figures.ts";
import { toApiTime } from "../seed.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

export interface BulkInvoiceItem {
  type: "ticket" | "addon" | "fee";
  id: number;
  name: string;
  quantity: number;
  unit_price: number;
  total_price: number;
  custom_price: number;
  original_price: number;
  price_override_reason: string | null;
}

export interface BulkInvoiceRow {
  id: string;
  eventId: string;
  /** The order that holds its tickets already, where it bills a group booking. */
  orderId?: string;
  invoice_number: string;
  status: "draft" | "open" | "paid" | "void" | "failed" | "uncollectible";
  customer_name: string;
  customer_email: string;
  customer_company: string | null;
  description: string | null;
  notes: string | null;
  currency: string;
  due_date: string | null;
  created_at: string;
  paid_at: string | null;
  created_by: { name: string };
  tax_class_id: number | null;
  tax_class: { rates: { tax_name: string; rate: number }[] } | null;
  items: BulkInvoiceItem[];
}

export const bulkInvoices = table<BulkInvoiceRow>();

type Draft = Omit<BulkInvoiceRow, "id" | "invoice_number" | "status" | "created_at" | "paid_at">;

export function createBulkInvoice(world: World, draft: Draft): BulkInvoiceRow {
  const invoice_number = `INV-${String(bulkInvoices(world).all().length + 1).padStart(4, "0")}`;
  const created_at = toApiTime(world.now());
  return bulkInvoices(world).create({ ...draft, invoice_number, status: "draft", created_at, paid_at: null });
}

export function sendBulkInvoice(world: World, invoice: BulkInvoiceRow): void {
  const { format } = new Intl.NumberFormat("en-GB", { style: "currency", currency: invoice.currency });
  const lines = [
    ...invoice.items.map(({ quantity, name, total_price }) => `${quantity} × ${name}: ${format(total_price)}`),
    `Total: ${format(sum(invoice.items, (item) => item.total_price))}`,
    invoice.due_date && `Due on ${invoice.due_date.slice(0, 10)}`,
    invoice.description,
  ];
  const subject = `Invoice ${invoice.invoice_number} for ${world.events.find(invoice.eventId)?.displayName}`;
  sendMessage(world, { to: invoice.customer_email, subject, text: lines.filter(Boolean).join("\n") });
  invoice.status = "open";
}
