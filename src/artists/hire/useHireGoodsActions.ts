/*
 * Bundles the writes around hired goods for one event, each wrapped in useWrite, so a component
 * calls one by name and gets the same refresh and error text from all of them. The object shared
 * is spread first into each write, and keys that follow it, such as the refreshes of linkTeam,
 * replace its own. Most writes pass on the attempt that useWrite hands them, while count brings
 * its own key inside the body.
 */
import { apiClient } from "@/kernel/api/api-client";
import { toServerId } from "@/kernel/api/server-id";
import { useWrite } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { hireGoodsPath, hireListsPath, type HireSupplier, type SupplierQuote, type SupplierReply } from "./hire";

export interface GoodsCountInput {
  direction: string;
  quantity: number;
  damaged: number;
  note: string | null;
  requestKey: string;
}

/** Counts goods, and answers what suppliers say and quote. */
export function useHireGoodsActions(eventId: string) {
  // The errorMessage of the equipment labels is renamed to failure because that is the key
  // useWrite expects, so shared can take it in short form.
  const { t, errorMessage: failure } = useEquipmentLabels();
  const path = hireGoodsPath(eventId);
  // What is refreshed goes beyond the goods: the hire lists, the purchase orders and the contracts
  // of the event are fetched again too.
  const refreshed = [path, hireListsPath(eventId), `event/${eventId}/purchase-orders`, `event/${eventId}/contracts`];
  const shared = { refreshes: { path: refreshed }, failure };
  return {
    count: useWrite({
      ...shared,
      // The dialog's one key and not the attempt's, which a corrected number would change: the first may have arrived.
      write: ({ lineId, input }: { lineId: string; input: GoodsCountInput }) =>
        apiClient.post(`${path}/${lineId}/counts`, toServerBody(input)),
      success: t("goods.saved"),
    }),
    undoCount: useWrite({
      ...shared,
      // Takes the id of the count and not of the line it was made on, so the address has no line
      // in it.
      write: (countId: string) => apiClient.delete(`${path}/counts/${countId}`),
      success: t("goods.undone"),
    }),
    answer: useWrite({
      ...shared,
      write: ({ reply, decision, note }: { reply: SupplierReply; decision: string; note: string | null }, attempt) =>
        apiClient.post(`${path}/replies/${reply.id}/answer`, { decision, note }, attempt),
    }),
    /** Says which outside team a supplier is; null for none. */
    linkTeam: useWrite({
      ...shared,
      refreshes: { path: [...refreshed, `event/${eventId}/organisations`] },
      // The version is the one the supplier had when it was read, so the server can tell whether
      // it has changed since. The refreshes add the organisations to the usual four addresses.
      write: ({ supplier, link }: { supplier: HireSupplier; link: string | null }) =>
        apiClient.patch(`${hireListsPath(eventId)}/suppliers/${supplier.id}`, {
          organisation_id: toServerId(link),
          expected_version: supplier.version,
        }),
    }),
    uploadQuote: useWrite({
      ...shared,
      // A file can't travel as JSON, so the parts go into a FormData. The field names are
      // therefore spelt here as the server expects them, without toServerBody.
      write({ supplierId, list, file }: { supplierId: string; list: string; file: File }, attempt) {
        const form = new FormData();
        form.append("supplier_id", supplierId);
        form.append("list", list);
        form.append("file", file);
        return apiClient.post(`${path}/quotes`, form, attempt);
      },
      success: t("quotes.added"),
    }),
    /** Has Orin take the prices over. */
    readQuote: useWrite({
      ...shared,
      write: (quoteId: string, attempt) => apiClient.post(`${path}/quotes/${quoteId}/read`, {}, attempt),
    }),
    dismissQuote: useWrite({
      ...shared,
      write: ({ id }: SupplierQuote, attempt) => apiClient.post(`${path}/quotes/${id}/dismiss`, {}, attempt),
      // Gets the same quote that was given to write, so the question can name the file while write
      // needs only the id.
      confirm: ({ filename: name }) => ({
        title: t("quotes.dismissTitle", { name }),
        message: t("quotes.dismissBody"),
        confirmLabel: t("quotes.dismiss"),
      }),
    }),
  };
}
