import { flag, id, list, number, optional, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { textOr } from "@/kernel/api/fallback-fields";
import { listQuery, recordQuery } from "@/kernel/cache/queries";

export const PurchaseOrderInvoice = record({
  id,
  filename: text,
  /** Null while Orin reads the file. */
  amountCents: optional(number),
  currency: text,
  /** "orin", or else somebody typed it. */
  amountSource: text,
  /** "matched" or "mismatch", or "unreadable" where somebody has to type the amount. */
  matchStatus: text,
  dueDate: optional(text),
  version: number,
});
export type PurchaseOrderInvoice = Infer<typeof PurchaseOrderInvoice>;

export const GoodsCheck = record({
  counted: flag,
  /** Fewer arrived than were ordered. */
  short: flag,
  damaged: flag,
  lines: list(
    record({
      lineId: id,
      name: text,
      ordered: number,
      /** Null until they are counted. */
      arrived: optional(number),
      returned: optional(number),
      damaged: number,
    }),
  ),
});
export type GoodsCheck = Infer<typeof GoodsCheck>;

export const PurchaseOrder = record({
  id,
  poNumber: text,
  supplierName: text,
  /** Null where the order has none. */
  ...whereSent({ supplierEmail: optional(text) }),
  status: textOr("draft"),
  /** `hireLineId` names the item of a hire list that a line was made from. */
  lines: list(record({ name: text, quantity: number, unitCents: optional(number), hireLineId: optional(number) })),
  totalCents: number,
  currency: text,
  deliveryDate: text,
  /** "orin" for one that Orin has drafted. */
  source: text,
  cancelReason: text,
  invoices: list(PurchaseOrderInvoice),
  /** "edit", "approve", "send", "cancel" and "add_invoice", as far as the user may do them now. */
  allowedActions: list(text),
  goodsCheck: optional(GoodsCheck),
  version: number,
});
export type PurchaseOrder = Infer<typeof PurchaseOrder>;

/** Whether its supplier has invoiced something else than was ordered. */
export const hasOtherInvoice = ({ invoices }: PurchaseOrder): boolean =>
  invoices.some(({ matchStatus }) => matchStatus === "mismatch");

/** What is wrong with the goods that arrived, once they are counted. */
export function goodsProblemOf(check: GoodsCheck | null) {
  if (!check?.counted) return undefined;
  const { short, damaged } = check;
  return (short && damaged && "shortAndDamaged") || (short && "short") || (damaged && "damaged") || undefined;
}

export const ordersPath = (eventId: string): string => `event/${eventId}/purchase-orders`;

const meta = { follows: ["purchase_order", "payment"] };

export const ordersQuery = (eventId: string) => ({
  ...listQuery({ path: ordersPath(eventId), of: PurchaseOrder }),
  meta,
});

export const orderQuery = (eventId: string, orderId: string) => ({
  ...recordQuery({ path: `${ordersPath(eventId)}/${encodeURIComponent(orderId)}`, of: PurchaseOrder }),
  meta,
});
