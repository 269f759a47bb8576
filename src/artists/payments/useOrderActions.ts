/*
 * Gives a component the writes for one event's purchase orders, from creating an order to checking
 * the amount on its invoice. Each write is a useWrite entry that spreads the same refresh paths
 * and failure handler and adds its own request and success text. Create and update turn the form's
 * draft into the server's body through one function, so both send the same shapes. Writes that act
 * on the state of an existing order or invoice send the version the caller holds as
 * expected_version.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, readSaved } from "@/kernel/api/record";
import { changesOf } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { useContractsLabels } from "../useContractsLabels";
import { ordersPath, PurchaseOrder } from "./orders";

/**
 * What the steps on an existing order have in common: approve, send and cancel need the version
 * the user was looking at as well as the id.
 */
interface Versioned {
  orderId: string;
  version: number;
}

/**
 * The version is not part of the body built below: update sends it apart as expected_version, and
 * create doesn't send it.
 */
export interface OrderDraft extends Pick<PurchaseOrder, "supplierName" | "currency" | "deliveryDate" | "version"> {
  supplierEmail: string;
  lines: { name: string; quantity: number | null; unitCents: number | null; hireLineId?: number | null }[];
}

/**
 * Name and email are trimmed, and a blank email or an empty delivery date becomes null. A quantity
 * or price that is null goes out as null, while a missing hireLineId becomes undefined, which JSON
 * leaves out.
 */
const bodyOf = ({ supplierName, supplierEmail, currency, deliveryDate, lines }: OrderDraft) => ({
  supplier_name: supplierName.trim(),
  supplier_email: supplierEmail.trim() || null,
  currency,
  delivery_date: deliveryDate || null,
  lines: lines.map(({ name, quantity, unitCents, hireLineId }) => ({
    name: name.trim(),
    quantity,
    unit_cents: unitCents,
    hire_line_id: hireLineId ?? undefined,
  })),
});

/** Everything that can be done with a purchase order. */
export function useOrderActions(eventId: string) {
  const { t, failure } = useContractsLabels();
  const path = ordersPath(eventId);
  // The payments due hold what is ordered.
  const shared = { refreshes: { path: [path, `event/${eventId}/payments-due`] }, failure };
  return {
    create: useWrite({
      ...shared,
      write: async (draft: OrderDraft, attempt) =>
        readAnswer(PurchaseOrder, await apiClient.post(path, bodyOf(draft), attempt)),
      once: (draft) => [path, draft],
      success: t("orders.toasts.created"),
    }),
    update: useWrite({
      ...shared,
      async write({ orderId, draft, saved }: { orderId: string; draft: OrderDraft; saved: OrderDraft }) {
        // Both sides pass through bodyOf first, so the comparison is between what would be sent:
        // "Acme " against a saved "Acme" is no change. Compared as raw drafts, stray spaces would
        // count as edits.
        const changes = changesOf(bodyOf(saved), bodyOf(draft));
        const answer = await apiClient.patch(`${path}/${orderId}`, { ...changes, expected_version: draft.version });
        return readSaved(PurchaseOrder, answer, { id: orderId });
      },
      success: t("orders.toasts.saved"),
    }),
    approve: useWrite({
      ...shared,
      write: ({ orderId, version }: Versioned, attempt) =>
        apiClient.post(`${path}/${orderId}/approve`, { expected_version: version }, attempt),
      success: t("orders.toasts.approved"),
    }),
    send: useWrite({
      ...shared,
      isLetter: true,
      // An empty message becomes undefined, so the body has no text of its own to send.
      write: ({ orderId, version, message }: Versioned & { message: string }, attempt) =>
        apiClient.post(
          `${path}/${orderId}/send`,
          { message: message || undefined, expected_version: version },
          attempt,
        ),
      success: t("orders.toasts.sent"),
    }),
    cancel: useWrite({
      ...shared,
      write: ({ orderId, version, reason }: Versioned & { reason: string }, attempt) =>
        apiClient.post(`${path}/${orderId}/cancel`, { reason, expected_version: version }, attempt),
      success: t("orders.toasts.cancelled"),
    }),
    addInvoice: useWrite({
      ...shared,
      // A file can't travel in a JSON body, so this one is form data under the field "file". It
      // carries no expected_version.
      write({ orderId, file }: { orderId: string; file: File }, attempt) {
        const form = new FormData();
        form.append("file", file);
        return apiClient.post(`${path}/${orderId}/invoices`, form, attempt);
      },
      success: t("orders.invoiceAdded"),
    }),
    setInvoiceAmount: useWrite({
      ...shared,
      // The path names the invoice without its order, so the version passed in goes with the
      // invoice id and not with an orderId.
      write: ({ invoiceId, amountCents, version }: { invoiceId: string; amountCents: number; version: number }) =>
        apiClient.patch(`${path}/invoices/${invoiceId}`, { amount_cents: amountCents, expected_version: version }),
      success: t("orders.invoiceChecked"),
    }),
  };
}
