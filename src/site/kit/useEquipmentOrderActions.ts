/*
 * Sends what staff decide about equipment orders, from the price list through approval and handing
 * out to taking back and invoicing. Steps that depend on the state of an order go through `act`,
 * which adds the version the caller holds; taking back and invoicing go by the order's id alone.
 * The writes share their refresh paths, which cover both equipment and kit. Handing out is the
 * special case: an unpaid order comes back as a result to be confirmed, not as a failure.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { toServerBody } from "@/workspace/collection";
import { equipmentErrorText, equipmentKeys, type EquipmentOrder, type PriceListItem } from "../equipment";
import type { KitOrder } from "../kit-order";

/**
 * As much of an order as `act` needs: the id for the address and the version for the check.
 */
type Order = Pick<EquipmentOrder, "id" | "version">;

type NewEquipmentOrder = KitOrder & { organisationId: string };

interface TakeBackRequest {
  lines: { lineId: string; quantity: number; condition: string }[];
  note: string | null;
}

/** What becomes of the kit that outside teams order. */
export function useEquipmentOrderActions(eventId: string) {
  const { t } = useTranslation("eventEquipment");
  const { equipment, kit } = equipmentKeys(eventId);
  // Spread first in each write, so that one of them can still put its own `failure` in place, as
  // `handOut` does.
  const shared = { refreshes: { path: [equipment, kit] }, failure: equipmentErrorText };
  // Posts one step of an order. The version is written after the body's own fields, so a body
  // can't replace it by accident.
  const act = ({ id, version }: Order, action: string, body: object, attempt: Attempt) =>
    apiClient.post(`${equipment}/orders/${id}/${action}`, { ...body, expected_version: version }, attempt);

  return {
    /** Puts kit on the price list, or takes it off with no price. */
    updateOffer: useWrite({
      ...shared,
      // The version is that of the price list item, not of an order.
      write: ({ item, input }: { item: PriceListItem; input: Pick<PriceListItem, "priceCents" | "limit"> }, attempt) =>
        apiClient.patch(
          `${equipment}/price-list/${item.id}`,
          { ...toServerBody(input), expected_version: item.version },
          attempt,
        ),
    }),
    /** Enters an order for a team. */
    create: useWrite({
      ...shared,
      // The lines are taken out first because each is turned into a server body by itself, and
      // then put back beside the order's own fields.
      write: ({ lines, ...order }: NewEquipmentOrder, attempt) =>
        apiClient.post(`${equipment}/orders`, { ...toServerBody(order), lines: lines.map(toServerBody) }, attempt),
    }),
    approve: useWrite({
      ...shared,
      write: ({ order, sendInvoice }: { order: Order; sendInvoice: boolean }, attempt) =>
        act(order, "approve", { send_invoice: sendInvoice }, attempt),
    }),
    decline: useWrite({
      ...shared,
      write: ({ order, reason }: { order: Order; reason: string }, attempt) =>
        act(order, "decline", { reason }, attempt),
    }),
    cancel: useWrite({
      ...shared,
      // An empty reason goes out as null, whereas `decline` sends its reason as it was given.
      write: ({ order, reason }: { order: Order; reason: string }, attempt) =>
        act(order, "cancel", { reason: reason || null }, attempt),
    }),
    /** Gives "unpaid" for an order that first has to be confirmed as such. */
    handOut: useWrite({
      ...shared,
      // An order that is paid can't be cancelled, so the rest has to come.
      failure: (failure) =>
        sentences(equipmentErrorText(failure), failureCode(failure) === "not_enough_stock" && t("priceList.emptyBody")),
      // Meant to be called up to twice. With `confirmUnpaid` false, an unpaid order gives "unpaid"
      // and the caller can ask the user; calling again with true passes the confirmation on.
      // Callers have to look at the result, since a write that went through without an error may
      // not have handed anything out.
      async write({ order, confirmUnpaid }: { order: Order; confirmUnpaid: boolean }, attempt) {
        try {
          await act(order, "hand-out", { confirm_unpaid: confirmUnpaid }, attempt);
          return "handed_out";
        } catch (failure) {
          // Turned into a result so that it doesn't count as a failure and show an error text.
          if (failureCode(failure) === "unpaid") return "unpaid";
          // Anything else has to be thrown on: swallowed here, a lack of stock would pass for
          // success and the text in `failure` would never show.
          throw failure;
        }
      },
    }),
    takeBack: useWrite({
      ...shared,
      // Sends no version. The key of the attempt goes into the body as well, as `request_key`.
      write: ({ orderId, input }: { orderId: string; input: TakeBackRequest }, attempt) =>
        apiClient.post(
          `${equipment}/orders/${orderId}/take-back`,
          { lines: input.lines.map(toServerBody), note: input.note, request_key: attempt.key },
          attempt,
        ),
    }),
    raiseInvoice: useWrite({
      ...shared,
      write: ({ orderId, send }: { orderId: string; send: boolean }, attempt) =>
        apiClient.post(`${equipment}/orders/${orderId}/invoice`, { send }, attempt),
    }),
    sendInvoice: useWrite({
      ...shared,
      isLetter: true,
      write: (orderId: string, attempt) =>
        apiClient.post(`${equipment}/orders/${orderId}/invoice/send`, undefined, attempt),
    }),
  };
}
