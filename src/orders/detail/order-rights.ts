import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { may } from "@/kernel/roles/rights";
import { Roles } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import { useAppSelector } from "@/kernel/store/store";
import { isDisputed, refundableTotal, sumOf, type Order, type OrderListItem } from "./order";

/** What a user may do with an event's orders. The server checks again. */
export function orderRightsOf(user: SessionUser | null, event: Event | undefined) {
  const has = (right: Parameters<typeof may>[1]) => !!user && may({ user, event }, right);
  return {
    /** Resend, write notes, correct a holder. Without it orders are only viewed. */
    help: has("event.orders"),
    /** What moves money or stock. */
    change: has("event.refund"),
    /** Override the stock, export tickets, write to all. */
    manage: has("event.manage"),
    approve:
      getEventRolePermissions(event?.self?.role).isAdminOrOwner ||
      Roles.is_ks_support_admin_or_client_admin(user?.ksRole) ||
      !!user?.clientRoles?.approveOrders,
  };
}

export type OrderRights = ReturnType<typeof orderRightsOf>;

export const useOrderRights = (event: Event | undefined): OrderRights =>
  orderRightsOf(
    useAppSelector((state) => state.auth.user),
    event,
  );

/** Also against its own settings, where the event is cancelled or was postponed with a promise to refund. */
export const acceptsRefunds = (event: Event): boolean =>
  event.flagRefunds !== false ||
  isEventCancelled(event) ||
  (!!event.flagPostponed && event.postponedRefundPolicy !== "disabled");

/** While a bank decides on a dispute, the money isn't the organiser's to return. */
export function isRefundable(item: OrderListItem): boolean {
  const { order } = item;
  const isSome = (amount: string) => sumOf([amount], order.currency) > 0;
  // An event pass pays with a credit, and no money.
  if (isDisputed(order) || (order.amountPaid && !isSome(order.amountPaid))) return false;
  const isOwed = refundableTotal(item) > 0;
  // A cancelled order earns nothing, but its buyer may still be owed the money.
  if (order.status === "Cancelled") return isOwed;
  return ["Paid", "For sale", "Payment plan"].includes(order.status) && (isOwed || isSome(order.totalCost));
}

/** Whether it still has tickets to send. */
export const isResendable = ({ status }: Pick<Order, "status">): boolean =>
  !["Cancelled", "Refunded", "Sold"].includes(status);

export const isCancellable = ({ status }: Pick<Order, "status">): boolean =>
  ["Paid", "For sale", "Payment plan", "Pending", "Pending For Oxxo"].includes(status);
