import { parse } from "@/kernel/api/record";
import { OrderListItem } from "@/orders/detail/order";

export const testOrder = (order: object, rest: object = {}) =>
  parse(OrderListItem, { order: { id: 1, status: "Paid", currency: "GBP", totalCost: "20.00", ...order }, ...rest });
