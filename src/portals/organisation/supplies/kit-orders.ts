import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";

const KitOrderSent = record({
  id,
  number: text,
  status: textOr("requested"),
  /** The same in finer steps: "requested", "approved", "handed_out", "returned", "declined" or "cancelled". */
  progress: text,
  handedOutAt: optional(text),
  lines: list(record({ itemName: text, quantity: number })),
  totalCents: optional(number),
  currency: text,
  invoice: optional(record({ status: text })),
  /** Days at the event. */
  neededFrom: optional(text),
  neededUntil: optional(text),
  deliveryLocation: optional(text),
  /** Why it was declined or cancelled. */
  reason: optional(text),
  canCancel: optional(flag),
  /** With which this page has sent it. */
  requestKey: optional(text),
  version: number,
});
export type KitOrderSent = Infer<typeof KitOrderSent>;

export const KitOrdersData = record({
  /** What the organisation can order. */
  items: list(
    record({
      id,
      name: text,
      priceCents: optional(number),
      currency: text,
      available: number,
      limit: optional(number),
    }),
  ),
  orders: list(KitOrderSent),
});
export type KitOrdersData = Infer<typeof KitOrdersData>;
