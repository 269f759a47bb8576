/*
 * Builds four writes for one event's money records: a payment, its reversal, an extra cost on a
 * booking, and the removal of that cost. Each is a post under the event's path, and each names the
 * payments due and the purchase orders as what to refresh. Undoing is a post with a reason, not a
 * delete. Recording a payment takes its request key from the caller, while the other three hand on
 * the attempt that useWrite gives them.
 */
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import type { PaymentDue } from "../payments-due";
import { useContractsLabels } from "../useContractsLabels";

/**
 * Nothing here checks the amount: null is sent as null. A reference of only spaces is left out.
 */
export interface PaymentDraft {
  amountCents: number | null;
  /** A day. */
  paidOn: string;
  method: string;
  reference: string;
}

export interface CostDraft {
  /**
   * Sent through Number, so "42" goes out as 42. The id must be numeric text, as anything else
   * gives NaN, which JSON writes as null.
   */
  talentBookingId: string;
  what: string;
  amountCents: number | null;
  dueDate: string;
  description: string;
}

/** Records what the event owes and has paid. No money moves. */
export function usePaymentActions(eventId: string) {
  const { t, failure } = useContractsLabels();
  const shared = {
    refreshes: { path: [`event/${eventId}/payments-due`, `event/${eventId}/purchase-orders`] },
    failure,
  };
  return {
    markPaid: useWrite({
      ...shared,
      // The dialog's one key and not the attempt's, which a corrected amount would change: the first may have arrived.
      write: ({ item, draft, requestKey }: { item: PaymentDue; draft: PaymentDraft; requestKey: string }) =>
        apiClient.post(`event/${eventId}/payments`, {
          payable_kind: item.payableKind,
          payable_id: Number(item.payableId),
          amount_cents: draft.amountCents,
          currency: item.currency,
          paid_on: draft.paidOn,
          method: draft.method,
          reference: draft.reference.trim() || undefined,
          idempotency_key: requestKey,
        }),
      success: t("payments.recorded"),
    }),
    reverse: useWrite({
      ...shared,
      write: ({ paymentId, reason }: { paymentId: string; reason: string }, attempt) =>
        apiClient.post(`event/${eventId}/payments/${paymentId}/reverse`, { reason }, attempt),
      success: t("payments.reversedDone"),
    }),
    addCost: useWrite({
      ...shared,
      // The currency comes beside the draft because CostDraft has no field for it. An empty due
      // date and a blank description become undefined and drop out of the JSON.
      write: ({ draft, currency }: { draft: CostDraft; currency: string }, attempt) =>
        apiClient.post(
          `event/${eventId}/booking-costs`,
          {
            talent_booking_id: Number(draft.talentBookingId),
            what: draft.what,
            amount_cents: draft.amountCents,
            currency,
            due_date: draft.dueDate || undefined,
            description: draft.description.trim() || undefined,
          },
          attempt,
        ),
      success: t("payments.costAdded"),
    }),
    voidCost: useWrite({
      ...shared,
      write: ({ costId, reason }: { costId: string; reason: string }, attempt) =>
        apiClient.post(`event/${eventId}/booking-costs/${costId}/void`, { reason }, attempt),
      success: t("payments.removed"),
    }),
  };
}
