/*
 * Turns what may be done to an order into menu entries, and keeps track of the one dialog that
 * carries out the chosen entry. Choosing an entry stores the action and its order in the hook's
 * state, and `dialogOf` picks the dialog from that. A dialog can hand over to another by replacing
 * the state, as cancelling does for a refund. Actions that need nothing but a yes share
 * `DecisionModal`, which reads its texts and its request from `DECISIONS`. The caller has to
 * render `dialog`, or choosing an entry shows nothing.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { hasPassed, isEventPast, isOutsideEvent } from "@/kernel/events/event-time";
import { useWrite } from "@/kernel/form/useWrite";
import { whenWanted } from "@/kernel/when-wanted";
import type { Action } from "@/kit/actions/Actions";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { Callout } from "@/kit/status/Callout";
import { sentenceList } from "@/kit/values/sentence-list";
import { useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { isTimeSlot, type TicketType } from "@/tickets/ticket-type";
import { awaitsInvoice, isVoid, ticketsEmailOf, typeIdOf, type OrderListItem } from "./order";
import { acceptsRefunds, useOrderRights } from "./order-rights";
import * as service from "../order-service";
import type { OrderDialogProps } from "./OrderDialogs";
import { offeredActions, ORDER_ACTIONS, type OrderAction } from "./order-actions";
import { useOrderNow } from "./useOrderNow";

/**
 * The imports run inside functions, so this module does not pull in the dialogs when it loads
 * itself. The plain import from `OrderDialogs` above is of a type and leaves nothing at run time.
 */
const CancelOrderModal = whenWanted(async () => (await import("./OrderDialogs")).CancelOrderModal);
const ResendOrderEmailModal = whenWanted(async () => (await import("./OrderDialogs")).ResendOrderEmailModal);
const RefundAuthCodeModal = whenWanted(async () => (await import("./RefundModals")).RefundAuthCodeModal);
const RefundOrderModal = whenWanted(async () => (await import("./RefundModals")).RefundOrderModal);

/** The actions that only ask before they are carried out. */
const DECISIONS = {
  approve: ["modal.approve", "accept", service.markOrderAsPaid],
  decline: ["modal.reject", "decline", service.rejectPendingOrder],
  capture: ["modal.idVerification.capture", "confirm", service.captureIdVerification],
  releaseHold: ["modal.idVerification.cancel", "confirm", service.cancelIdVerification],
  resendVerification: ["modal.idVerification.resend", "confirm", service.resendIdVerification],
} as const;

/**
 * These get the danger look both in the menu and on the confirm button. Cancelling has a dialog of
 * its own, so its entry here counts for the menu alone.
 */
const DESTROYING: OrderAction[] = ["cancel", "decline", "releaseHold"];

/** When a type's holders can no longer get in, such as on the day after theirs; "" for the event's own end. */
const endOf = (type: TicketType): string =>
  (isTimeSlot(type) ? type.slotEndDate || type.slotStartDate : type.checkInEnd) || "";

/** Whether all that an order's buyer can come to has ended, though the event goes on with other days or time slots. */
function isAfterVisit({ tickets }: OrderListItem, event: Event, types: readonly TicketType[]): boolean {
  // Callers pass ticket types and tables in one list, since a ticket's type id may belong to
  // either.
  const endOfType = new Map(types.map((type) => [type.id, endOf(type)]));
  // Void tickets admit nobody, so they must not hold the answer back. A type that is not in the
  // list, as while the queries load, is treated like one without an end of its own.
  const ends = tickets.filter((ticket) => !isVoid(ticket)).map((ticket) => endOfType.get(typeIdOf(ticket)) ?? "");
  // The type's end takes the place of the event's, so the event's own check judges a single
  // ticket. An end outside the event never counts as passed.
  const hasEnded = (endDate: string) => !isOutsideEvent(endDate, event) && isEventPast({ ...event, endDate });
  // `every` is true of an empty list, so without the length check an order with no valid ticket
  // would count as over. With two tickets, one ended and one still to come, the answer is false.
  return ends.length > 0 && ends.every(hasEnded);
}

interface DecisionModalProps extends OrderDialogProps {
  event: Event;
  action: keyof typeof DECISIONS;
  item: OrderListItem;
}

/**
 * Asks before one of the `DECISIONS` is carried out, with warnings that depend on the order's
 * current state.
 */
function DecisionModal({ event, action, order, item, onClose }: DecisionModalProps) {
  const { t } = useTranslation("orders");
  // For "approve" this gives the prefix "modal.approve", the button text "modal.approve.accept"
  // and the request `markOrderAsPaid`.
  const [texts, confirm, request] = DECISIONS[action];
  // The warnings go by this fresh reading, so one may appear or vanish shortly after the dialog
  // opens.
  const now = useOrderNow(order, item);
  const { data: tickets = [] } = useEventTicketsQuery(event.id);
  const { data: tables = [] } = useEventTablesQuery(event.id);
  const takesMoney = action === "approve" || action === "capture";
  // Sending the verification again is marked as a letter and names nothing to refresh; the other
  // decisions refresh what the order touches.
  const decide = useWrite({
    isLetter: action === "resendVerification",
    write: (_: void, attempt) => request(order, attempt),
    refreshes: action === "resendVerification" ? undefined : service.touchedBy(order),
    success: t(`${texts}.done`),
  });
  // Conditions that don't hold leave a falsy entry. Capturing an expired hold after the event has
  // ended yields two sentences, the hold's first.
  const warning = sentenceList(
    "",
    action === "approve" && now.order.paymentMethodDisplayType === "Invoice" && t("modal.approve.invoice"),
    action === "decline" && awaitsInvoice(now.order) && t("modal.cancel.invoice"),
    action === "capture" && hasPassed(now.order.holdExpiresAt, "UTC") && t("modal.idVerification.capture.holdExpired"),
    takesMoney &&
      (isEventPast(event) || isAfterVisit(now, event, [...tickets, ...tables])) &&
      t("modal.approve.slotsOver"),
  );
  // The dialog closes only once the request succeeds. A failure is swallowed here and leaves it
  // open, so the user can try again.
  return (
    <ConfirmModal
      isOpen
      tone={DESTROYING.includes(action) ? "danger" : "default"}
      title={t(`${texts}.title`, { orderId: order.orderId })}
      confirmLabel={t(`${texts}.${confirm}`)}
      isLoading={decide.isPending}
      onConfirm={() => void decide().then(onClose, () => {})}
      onClose={onClose}
    >
      {t(`${texts}.body`)}
      {!!warning && (
        <Callout iconName="warning" className="tw:mt-4">
          {warning}
        </Callout>
      )}
    </ConfirmModal>
  );
}

/** What can be done to an event's orders, for a row's menu and for the panel; place `dialog`. */
export function useOrderActions(event: Event) {
  const { t } = useTranslation("orders");
  const rights = useOrderRights(event);
  // One value for all rows, so at most one dialog is open, and undefined means none.
  const [open, setOpen] = useState<{
    action: OrderAction;
    item: OrderListItem;
    ticketId?: string;
    /** The order just before it was cancelled, where that was since `item` was read. */
    before?: OrderListItem;
  }>();

  /** With a ticket, a refund starts with nothing else chosen. */
  const actionsOf = (item: OrderListItem, ticketId?: string) =>
    offeredActions(item, rights).map((action): Action & { action: OrderAction } => ({
      action,
      label: t(ORDER_ACTIONS[action][0]),
      startIcon: ORDER_ACTIONS[action][1],
      variant: DESTROYING.includes(action) ? "danger" : "default",
      disabled: action.startsWith("refund") && !acceptsRefunds(event),
      tooltip: t("modal.refund.notAccepted"),
      onClick: () => setOpen({ action, item, ticketId }),
    }));

  // `rest` carries `ticketId` and `before`, which only the refund steps use.
  function dialogOf({ action, item, ...rest }: NonNullable<typeof open>) {
    const order = { eventId: event.id, orderId: item.order.id, brandId: event.owner.id };
    const props = { order, onClose: () => setOpen(undefined) };
    if (action === "resend") return <ResendOrderEmailModal {...props} resendEmail={ticketsEmailOf(item)} />;
    if (action === "cancel") {
      // Looks up the same entries the menu shows, so cancelling offers a refund only where the
      // menu would have it enabled.
      const refund = actionsOf(item).find((one) => one.action.startsWith("refund") && !one.disabled);
      const openRefund = (before?: OrderListItem) => refund && setOpen({ action: refund.action, item, before });
      return <CancelOrderModal {...props} item={item} onRefund={refund && openRefund} />;
    }
    if (action === "refund") return <RefundOrderModal {...props} {...rest} item={item} />;
    // The earlier returns leave just the keys of `DECISIONS`, which the type of `action` relies
    // on. A new action needs an entry there or a branch above this line.
    if (action !== "refundCode") return <DecisionModal {...props} event={event} action={action} item={item} />;
    // A refund that needs a code takes two steps: once the code is created, the refund dialog
    // replaces this one with the same order and ticket.
    const askForCode = () => setOpen({ action: "refund", item, ...rest });
    return <RefundAuthCodeModal {...props} refundOrderHash={item.order.refundOrderHash} onCreated={askForCode} />;
  }

  return { actionsOf, dialog: open && dialogOf(open) };
}
