/*
 * Offers what can be done to an order: one main button and a set of secondary actions. Most
 * actions come from a shared hook, which also supplies the dialog they need, and are picked here
 * by name. Downloading the tickets and blocking or allowing resale are added as writes of this
 * component. Whatever becomes the main button is kept out of the secondary ones.
 */
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { saveBlob } from "@/kernel/downloads/save-file";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { downloadPosOrder } from "@/tickets/ticket-service";
import { ticketFileOf, toPdf } from "../exports/ticket-files";
import { isGood, type OrderDetail } from "./order";
import { useOrderRights } from "./order-rights";
import { toggleOrderResale, touchedBy, type OrderRef } from "../order-service";
import { useCopy } from "./OrderCustomer";
import type { OrderAction } from "./order-actions";
import { useOrderActions } from "./useOrderActions";

export function OrderPanelActions({ order, detail, event }: { order: OrderRef; detail: OrderDetail; event: Event }) {
  const { t } = useTranslation("orders");
  const rights = useOrderRights(event);
  const copy = useCopy();
  const { actionsOf, dialog } = useOrderActions(event);
  const resale = useWrite({
    write: (disabled: boolean, attempt) => toggleOrderResale(order, { disabled }, attempt),
    refreshes: touchedBy(order),
    // The second argument is the value given to `start`, so the message matches what was asked for
    // and does not depend on the order having been refreshed.
    success: (_, disabled) => t(disabled ? "detail.resaleBlocked" : "detail.resaleUnblocked"),
  });
  const download = useWrite({
    async write() {
      const file = ticketFileOf(await downloadPosOrder(order.eventId, order.orderId));
      // Thrown before anything is saved, so an order without a file ends in a message and not in
      // an empty download.
      if (!file) throw new ShownFailure(t("modal.bulkPrint.noTicketsToDownload"));
      saveBlob(toPdf(file), file.name);
    },
  });

  const offered = actionsOf(detail);
  function take(name: OrderAction, label?: string) {
    // Takes the action's name off, leaving the fields that the buttons use. An action that is not
    // offered gives undefined, which the lists and the `??` chains below pass over.
    const [found] = offered.filter(({ action }) => action === name).map(({ action: _, ...rest }) => rest);
    return found && { ...found, label: label ?? found.label };
  }
  // `resend`, `refund` and `decision` are taken once and kept, because they are compared with
  // `main` by identity below. A second take() would give a new object, and the same action would
  // then appear twice.
  const resend = take("resend", t("detail.resendTickets"));
  const refund = take("refund") ?? take("refundCode");
  const decision = take("approve") ?? take("capture");
  // A cancelled order has no tickets to send, but its buyer may wait for the money.
  const main = decision ?? resend ?? (refund?.disabled ? undefined : refund);
  // One good ticket is enough to offer the download, and with it the switch for resale.
  const hasTickets = rights.help && detail.tickets.some(isGood);
  // An order that is for sale gets the resale switch even without good tickets and whatever the
  // event's flag says. For others, only a flag of exactly false takes it away; an undefined one
  // does not.
  const isForSale = rights.help && detail.order.status === "For sale";
  const { disableResale } = detail.order;

  // With both `resend` and `refund` offered, `resend` is the main button and `refund` stays among
  // the secondary ones. Where approving is offered as well, that becomes the main button, in the
  // primary style, and both others are secondary. A disabled refund is not promoted.
  return (
    <>
      <SecondaryActions
        actions={[
          take("decline"),
          take("releaseHold"),
          take("resendVerification"),
          main !== resend && resend,
          main !== refund && refund,
          hasTickets && {
            label: t("detail.downloadForPrinter"),
            startIcon: "printer",
            isLoading: download.isPending,
            onClick: () => download.start(),
          },
          (isForSale || (hasTickets && event.flagResaleEnabled !== false)) && {
            label: t(disableResale ? "detail.unblockResale" : "detail.blockResale"),
            startIcon: disableResale ? "check" : "ban",
            isLoading: resale.isPending,
            // Sends the state that is wanted, not the present one: `true` blocks resale where it
            // is still allowed. The label above goes by the present state.
            onClick: () => resale.start(!disableResale),
          },
          { label: t("detail.copyOrderId"), startIcon: "copy", onClick: () => void copy(order.orderId) },
          take("cancel", t("modal.cancel.cancelOrder")),
        ]}
      />
      {main && (
        <Button variant={main === decision ? "primary" : "tertiary"} onClick={main.onClick}>
          {main.label}
        </Button>
      )}
      {dialog}
    </>
  );
}
