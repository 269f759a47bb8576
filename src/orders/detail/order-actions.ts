/*
 * Works out which entries an order's action menu holds. ORDER_ACTIONS gives the keys, and with
 * them the OrderAction type and the sequence; offeredActions sets a yes or no against each key
 * from the order's state and the user's rights, then returns the keys that got a yes.
 */
import type { OrderListItem } from "./order";
import { isCancellable, isRefundable, isResendable, type OrderRights } from "./order-rights";

/** Each action's text and icon, in the order of the menu. */
export const ORDER_ACTIONS = {
  resend: ["table.rowActions.resend", "resend"],
  refund: ["common:refund", "refund"],
  refundCode: ["table.rowActions.refundCode", "refund"],
  cancel: ["modal.cancel.cancelOrder", "cross"],
  approve: ["common:approve", "check"],
  decline: ["table.rowActions.decline", "cross"],
  capture: ["table.rowActions.captureVerify", "check"],
  resendVerification: ["table.rowActions.resendVerification", "resend"],
  releaseHold: ["table.rowActions.cancelReleaseHold", "cross"],
} as const;

export type OrderAction = keyof typeof ORDER_ACTIONS;

/** What this user is offered for this order. */
export function offeredActions(item: OrderListItem, rights: OrderRights): OrderAction[] {
  const { order } = item;
  if (!rights.help) return [];
  // refundOrderHash splits this one condition below, so refund and refundCode can't both be
  // offered.
  const mayRefund = rights.change && isRefundable(item);
  const awaitsApproval = rights.approve && order.status === "Pending";
  const awaitsProof = rights.approve && order.status === "Need Id Verification";
  // The Record type makes a key that is added to ORDER_ACTIONS a type error until it gets its
  // condition here.
  const isOffered: Record<OrderAction, boolean> = {
    resend: isResendable(order),
    refund: mayRefund && !order.refundOrderHash,
    refundCode: mayRefund && !!order.refundOrderHash,
    cancel: rights.change && isCancellable(order),
    approve: awaitsApproval,
    decline: awaitsApproval,
    capture: awaitsProof,
    resendVerification: awaitsProof,
    releaseHold: awaitsProof,
  };
  return (Object.keys(ORDER_ACTIONS) as OrderAction[]).filter((action) => isOffered[action]);
}
