// The dialogs that the orders page, the order panel and a customer's orders share. Each is drawn while it is open.
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import {
  awaitsInvoice,
  checkedInCountOf,
  refundableTotal,
  ticketsAsSeen,
  ticketsEmailOf,
  withUnpaid,
  type OrderListItem,
} from "./order";
import { ForSaleNote } from "./ForSaleNote";
import { useOrderNow } from "./useOrderNow";
import { cancelOrder, orderQuery, resendOrderEmail, touchedBy, type OrderRef } from "../order-service";

export interface OrderDialogProps {
  order: OrderRef;
  onClose: () => void;
}

/** Offers `resendEmail` until the order says where its tickets belong by now. */
export function ResendOrderEmailModal(props: OrderDialogProps & { resendEmail: string }) {
  const { order, onClose } = props;
  const { t } = useTranslation("orders");
  // A `staleTime` of 0 makes the query load again on mount even where the cache already has the
  // order, and `isFetchedAfterMount` tells when that load is through.
  const { data, isFetchedAfterMount } = useQuery({ ...orderQuery(order), staleTime: 0 });
  // A failed load counts as fetched too, so `data` is tested besides; without any, the address
  // from the caller stays.
  const resendEmail = isFetchedAfterMount && data ? ticketsEmailOf(data) : props.resendEmail;
  const resend = useWrite({
    isLetter: true,
    async write(values: { resend_email: string }, attempt) {
      // A colleague may have corrected it, or handed the tickets on, since the dialog was opened.
      const isUsual = values.resend_email === resendEmail;
      // The order's address matters only while the usual one is being sent to. For an address the
      // user typed, the selector gives [false] whatever the order says, so a change of the usual
      // address does not stop the sending.
      if (data) await checkUnchanged(orderQuery(order), data, (now) => [isUsual && ticketsEmailOf(now)]);
      // Read from the cache after the check, because `data` belongs to the render in which the
      // write was started and may be older by now.
      const now = queryClient.getQueryData(orderQuery(order).queryKey);
      const tells = now && ticketsAsSeen(now);
      return resendOrderEmail(order, { email: values.resend_email.trim() }, { ...attempt, tells });
    },
    success: t("modal.resend.successSent"),
  });
  // Until the load is through, the prefilled address cannot be submitted, since it may be out of
  // date, but a different one can. The field's own check lets the usual address pass untested and
  // applies isValidEmail only to another one, trimmed first.
  return (
    <FormDialog
      size="sm"
      title={t("modal.resend.title")}
      submitLabel={t("common:resend")}
      initialValues={{ resend_email: resendEmail }}
      isSubmitDisabled={(values) => !isFetchedAfterMount && values.resend_email === resendEmail}
      draftName={false}
      onSubmit={resend}
      onClose={onClose}
    >
      <TextField
        id="resend_email"
        name="resend_email"
        inputMode="email"
        label={t("modal.resend.emailLabel")}
        placeholder={t("modal.resend.emailPlaceholder")}
        required={t("modal.resend.emailRequired")}
        check={(email) => email !== resendEmail && !isValidEmail(email.trim()) && t("modal.resend.emailInvalid")}
        isFirst
      />
      <LaterEmails usual={resendEmail} />
      <ForSaleNote tickets={data?.tickets} />
    </FormDialog>
  );
}

/** Whoever corrects an address here would otherwise count on it for the next message to all ticket holders. */
function LaterEmails({ usual }: { usual: string }) {
  const { t } = useTranslation("orders");
  // Takes the current values of the form around it, so this component has to be drawn inside the
  // FormDialog and follows each keystroke there.
  const { resend_email: email } = useForm<{ resend_email: string }>().values;
  // What was sold at the door may have no usual address.
  if (!usual.trim() || !email.trim() || email.trim() === usual.trim()) return null;
  // Reached only when both addresses are filled in and differ after trimming, so a stray blank at
  // the end does not bring up the note.
  return (
    <p className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
      {t("modal.resend.laterEmails", { email: usual, editTicket: t("ticketCard.editTicket") })}
    </p>
  );
}

interface CancelOrderModalProps extends OrderDialogProps {
  item: OrderListItem;
  /** For a user who may return the buyer's money; once the order is cancelled, with what it was before. */
  onRefund?: (before?: OrderListItem) => void;
}

/**
 * Goes through two stages in one component: it asks for confirmation while `before` is unset, and
 * once the cancelling has succeeded it shows the result, with the same warnings, until the user
 * closes it.
 */
export function CancelOrderModal({ order, item, onRefund, onClose }: CancelOrderModalProps) {
  const { t } = useTranslation("orders");
  const format = useFormat();
  const now = useOrderNow(order, item);
  // The order as it stood just before it was cancelled. That it is set is also what tells the
  // second stage from the first.
  const [before, setBefore] = useState<OrderListItem>();
  // Starts from `now` and not from `item`, so the amount in the warning follows the order while
  // the dialog is open, for instance after a refund.
  const kept = refundableTotal(withUnpaid(now, before));
  // Prefers `before`, so that the second stage still counts the check-ins of the order as it was
  // ahead of the cancelling.
  const count = checkedInCountOf(before ?? now);
  const { orderId } = order;
  const cancel = useWrite({
    // The void parameter only keeps `attempt` in second place, and lets `cancel()` be called
    // without an argument.
    async write(_: void, attempt) {
      // A colleague may have let somebody in, or handed a ticket to somebody who is on their way.
      await checkUnchanged(orderQuery(order), item, ticketsAsSeen);
      // Has to be read ahead of cancelOrder, as the cache may hold the cancelled order afterwards.
      // `item` stands in where the cache has none. The write resolves with this value, and that is
      // how it reaches `setBefore`.
      const last = queryClient.getQueryData(orderQuery(order).queryKey) ?? item;
      await cancelOrder(order, undefined, attempt);
      return last;
    },
    refreshes: touchedBy(order),
  });
  const title = t("modal.cancel.title", { orderId });
  const checkedIn = count > 0 && (
    <Callout iconName="warning" className="tw:mt-4">
      {t("modal.cancel.checkedIn", { count })}
    </Callout>
  );
  // Shared by both stages. The refund button passes `before` on, which is undefined as long as the
  // order is not cancelled, and it is disabled while the cancelling runs so that the two do not
  // overlap.
  const keepsMoney = kept > 0 && (
    <Callout iconName="warning" className="tw:mt-4">
      {t("modal.cancel.keepsMoney", { amount: format.money(kept, item.order.currency) })}
      {onRefund && (
        <Button variant="tertiary" size="sm" disabled={cancel.isPending} onClick={() => onRefund(before)}>
          {t("modal.cancel.refund")}
        </Button>
      )}
    </Callout>
  );

  // A resolved `cancel()` fills `before` and so swaps the question for the message; a rejected one
  // closes the dialog. The warning about an invoice belongs to the question only.
  return before ? (
    <BaseModal
      isOpen
      size="sm"
      title={title}
      onClose={onClose}
      actions={
        <Button data-autofocus onClick={onClose}>
          {t("common:ok")}
        </Button>
      }
    >
      {t("modal.cancel.cancelledMessage", { orderId })}
      {checkedIn}
      {keepsMoney}
    </BaseModal>
  ) : (
    <ConfirmModal
      isOpen
      tone="danger"
      title={title}
      confirmLabel={t("modal.cancel.cancelOrder")}
      isLoading={cancel.isPending}
      onConfirm={() => void cancel().then(setBefore, onClose)}
      onClose={onClose}
    >
      {t("modal.cancel.confirmQuestion")}
      {checkedIn}
      {awaitsInvoice(now.order) && (
        <Callout iconName="warning" className="tw:mt-4">
          {t("modal.cancel.invoice")}
        </Callout>
      )}
      {keepsMoney}
    </ConfirmModal>
  );
}
