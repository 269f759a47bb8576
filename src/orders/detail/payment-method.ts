import type { TFunction } from "i18next";
import { statusOf, type OrderDetail } from "./order";

/** How an order was paid, in the user's language. The server sends an English name, or that of a provider. */
export const paymentMethodLabel = (name: string, t: TFunction): string =>
  t(`orders:payment.methods.${name.toLowerCase().replaceAll(" ", "_")}`, { defaultValue: name });

/** What whoever refunds it is told of money that may never have passed through the platform. */
export const PAID_BACK_BY_HAND: Partial<Record<string, string>> = {
  Cash: "inCash",
  "Card reader": "atCardReader",
  Invoice: "byInvoice",
};

/** Whether "Refunded" leaves open if the buyer has the money. A server may not list the refunds. */
export const isRefundedByHand = ({ order, tickets, refunds }: OrderDetail): boolean =>
  !!PAID_BACK_BY_HAND[order.paymentMethodDisplayType] &&
  (refunds.length > 0 || [order, ...tickets].some((one) => statusOf(one) === "refunded"));
