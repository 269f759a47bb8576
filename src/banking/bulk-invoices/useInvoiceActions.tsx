/*
 * Builds the actions that each invoice of an event offers, and the dialogs that some of them need.
 * Sending, refreshing, delegating and voiding are separate writes for the brand that owns the
 * event, and all four refresh the same event's data. The first three start straight from an action
 * with the invoice as input. Voiding needs a reason, so its action only stores the chosen invoice,
 * and the dialog that this opens does the write. A caller has to render the dialogs, or a click on
 * void would show nothing.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { flag, readAnswer, record, text } from "@/kernel/api/record";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import type { Attempt } from "@/kernel/form/useWrite";
import { currentOf } from "@/kernel/lists/current-of";
import type { Action } from "@/kit/actions/Actions";
import { abilitiesOf, bulkInvoiceQuery, invoicesAddress, invoicesPath, totalsOf } from "./bulk-invoice";
import { sendBulkInvoice, type BulkInvoice } from "./bulk-invoice";
import { useBrandWrite } from "../requests/useBrandWrite";

const Refreshed = record({ status: text, statusChanged: flag, oldStatus: text });

/**
 * What the list and the invoice's page offer for one of the `invoices` that they show, its next step first. The screen
 * places `dialogs`.
 */
export function useInvoiceActions(event: Event, invoices: BulkInvoice[] | undefined) {
  const eventId = event.id;
  const brandId = event.owner.id;
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const [chosen, setChosen] = useState<BulkInvoice>();
  // The void dialog works with what currentOf finds for the chosen invoice among the loaded ones,
  // not with the object that was clicked. Without a result, the dialog isn't rendered.
  const voiding = currentOf(invoices, chosen);
  // Stock, orders, delegations and group bookings all follow an invoice.
  const refreshes = { eventId };
  const post = (id: string, step: string, attempt: Attempt, body = {}) =>
    apiClient.post(invoicesPath(eventId, id, step), body, attempt);

  const send = useBrandWrite({
    brandId,
    isLetter: true,
    async write(invoice: BulkInvoice, attempt) {
      // Awaited first, so that a rejection here keeps the invoice from being sent. The list names
      // what the comparison rests on: the recipient, the due day and the total. With neither a
      // stored total nor items there is nothing to add up, so the total counts as absent.
      await checkUnchanged(bulkInvoiceQuery(eventId, invoice.id), invoice, (bill) => [
        bill.customerEmail || undefined,
        bill.dueDate || undefined,
        bill.totalAmount === null && !bill.items.length ? undefined : totalsOf(bill).total,
      ]);
      return sendBulkInvoice(eventId, invoice.id, attempt);
    },
    refreshes,
    success: t("sent"),
    failure: t("sendFailed"),
    confirm: ({ invoiceNumber: number }) => ({
      title: t("sendModalTitle"),
      message: t("sendModalBody", { number }),
      confirmLabel: t("send"),
    }),
  });
  const refresh = useBrandWrite({
    brandId,
    // The answer is read against Refreshed because the success message is built from it: both
    // statuses are named if the status changed, and neither if it didn't.
    write: async ({ id }: BulkInvoice, attempt) => readAnswer(Refreshed, await post(id, "refresh", attempt)),
    refreshes,
    success: ({ statusChanged, oldStatus, status }) =>
      statusChanged
        ? t("refreshedChanged", { oldStatus: t(`statuses.${oldStatus}`), status: t(`statuses.${status}`) })
        : t("refreshedUnchanged"),
    failure: t("refreshFailed"),
  });
  const delegate = useBrandWrite({
    brandId,
    write: ({ id }: BulkInvoice, attempt) => post(id, "create-delegation", attempt),
    refreshes,
    success: t("delegated"),
    failure: t("delegateFailed"),
  });
  const voidInvoice = useBrandWrite({
    brandId,
    // Takes the reason beside the invoice, so it doesn't fit the step helper below and is called
    // by the reason dialog instead.
    async write({ invoice, reason }: { invoice: BulkInvoice; reason: string }, attempt) {
      // Somebody who has just been sent it would read that it is void.
      await checkUnchanged(bulkInvoiceQuery(eventId, invoice.id), invoice, (bill) => [bill.status]);
      return post(invoice.id, "void", attempt, { reason });
    },
    refreshes,
    success: t("voided"),
    failure: t("voidFailed"),
  });

  // The entries of `others` may be false, and the caller has to skip those.
  function actionsOf(invoice: BulkInvoice): { next: Action | undefined; others: (Action | false)[] } {
    const { isDraft, mayResend, mayRefresh, mayDelegate, mayVoid } = abilitiesOf(invoice);
    // Compares ids so that only the invoice being written shows as loading, not the whole list.
    const step = (label: string, write: Pick<typeof send, "start" | "pendingInput">) => ({
      label,
      isLoading: write.pendingInput?.id === invoice.id,
      onClick: () => write.start(invoice),
    });
    // The order sets the priority, as only the first available step is offered. A draft of a
    // cancelled event can't be sent, so its next step is the refresh if that is allowed; an
    // invoice that may be both refreshed and delegated offers the refresh.
    const steps = [
      isDraft && !isEventCancelled(event) && step(t("send"), send),
      mayRefresh && step(t("refreshStatus"), refresh),
      mayDelegate && step(t("createDelegation"), delegate),
    ];
    return {
      next: steps.find((each) => !!each),
      others: [
        isDraft && { label: common("edit"), to: invoicesAddress(eventId, invoice.id, "edit") },
        mayResend && !isEventCancelled(event) && step(common("resend"), send),
        mayVoid && { label: t("void"), variant: "danger", onClick: () => setChosen(invoice) },
      ],
    };
  }

  const dialogs = (
    <>
      {send.dialog}
      {voiding && (
        <ReasonDialog
          title={t("voidModalTitle")}
          tone="danger"
          body={
            <>
              {t("voidModalBodyPrefix")} <strong>{voiding.invoiceNumber}</strong>? {t("voidModalBodySuffix")}
            </>
          }
          label={t("voidReasonLabel")}
          placeholder={t("voidReasonPlaceholder")}
          disabled={voidInvoice.isPending}
          restsOn={voiding.status}
          confirmLabel={t("void")}
          onConfirm={(reason) => voidInvoice({ invoice: voiding, reason })}
          onClose={() => setChosen(undefined)}
        />
      )}
    </>
  );
  return { actionsOf, dialogs };
}
