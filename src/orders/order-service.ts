import { queryOptions } from "@tanstack/react-query";
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { keyOfPath, type RefreshTarget } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import { OrderDetail } from "./detail/order";
import type { EventOrders } from "./list/orders-query";

/** Names one order. With its brand, the brand's figures and customers follow a change too. */
export interface OrderRef {
  eventId: string;
  orderId: string;
  brandId?: string;
}

const orderPath = ({ eventId, orderId }: OrderRef) => `event/${eventId}/order/${encodeURIComponent(orderId)}`;

/** The page that shows an order. */
export const orderAddress = ({ eventId, orderId }: OrderRef) =>
  `/event/${eventId}/orders/all/${encodeURIComponent(orderId)}`;

/** The state of an order's address that was opened from its list, with the list's search. */
export const openedFrom = (search: string) => ({ list: search });

/** Where the cache keeps all of an event's orders. */
export const ordersPath = (eventId: string) => `events/${eventId}/relationships/orders/`;

/** Its list takes over what was read: a colleague may have changed the order since. */
export const orderQuery = (order: OrderRef) =>
  queryOptions({
    queryKey: recordQuery({ path: orderPath(order), of: OrderDetail }).queryKey,
    async queryFn({ client, signal }) {
      const read = readAnswer(OrderDetail, await apiClient.get<unknown>(orderPath(order), { signal }));
      const list = client.getQueryCache().find<EventOrders>({ queryKey: keyOfPath(ordersPath(order.eventId)) });
      if (!list?.state.data) return read;
      const { data: all, dataUpdatedAt: updatedAt, isInvalidated, status, error } = list.state;
      const orders = all.orders.map((item) => (item.order.id === read.order.id ? read : item));
      // Only what is set this way outlasts a reading that is broken off. One that is to be read again must stay so.
      list.setData({ ...all, orders, readAt: isInvalidated ? 0 : all.readAt }, { updatedAt, manual: true });
      // One that failed to load must go on saying so.
      list.setState({ status, error });
      return read;
    },
  });

/** All that a change of this order touches. */
export const touchedBy = ({ eventId, brandId }: OrderRef): RefreshTarget => ({ eventId, brandId, path: "crm" });

const action =
  <Body = void>(name: string) =>
  (order: OrderRef, body: Body, attempt: Attempt & Pick<ClientOptions, "tells">) =>
    apiClient.post<unknown>(`${orderPath(order)}/${name}`, body ?? {}, attempt);

const decision =
  (name: string, body = {}) =>
  (order: OrderRef, attempt: Attempt) =>
    action<object>(name)(order, body, attempt);

export interface RefundRequest {
  /** Tickets, add-ons and charges. */
  itemIds: string[];
  /** A decimal, as an order's other amounts. Less than the items cost leaves them valid. */
  amount?: string;
  reason: string;
  authCode?: string;
}

export const resendOrderEmail = action<{ email: string }>("resend");
export const cancelOrder = action("cancel");
export const refundOrder = action<RefundRequest>("refund");
export const markOrderAsPaid = decision("mark-as-paid", { disabled: true });
export const rejectPendingOrder = decision("reject", { disabled: true });
export const captureIdVerification = decision("id-verification/capture");
export const cancelIdVerification = decision("id-verification/cancel");
export const resendIdVerification = decision("id-verification/resend");
export const toggleOrderResale = action<{ disabled: boolean }>("resale");
export const changeTicketType = action<{ ticketTypeId: string; flagOverrideStock: boolean }>("ticket-type");

export const requestRefundAuthCode = (eventId: string, refundOrderHash: string, attempt: Attempt) =>
  apiClient.post(`event/${eventId}/refund-codes`, { hash: refundOrderHash }, attempt);

export const saveOrderNote = (order: OrderRef, noteId: string | undefined, note: string, attempt: Attempt) =>
  noteId
    ? apiClient.patch(`${orderPath(order)}/notes/${noteId}`, { note }, attempt)
    : apiClient.post(`${orderPath(order)}/notes`, { note }, attempt);

export const removeOrderNote = (order: OrderRef, noteId: string) =>
  apiClient.delete(`${orderPath(order)}/notes/${noteId}`);

export interface TicketChange {
  firstName?: string;
  lastName?: string;
  email?: string;
  phone?: string;
  ticketTypeID?: string;
  seatName?: string;
  tags?: string[];
  notes?: string;
}

const ticketPath = (eventId: string, ticketHash: string) => `event/${eventId}/ticket/${encodeURIComponent(ticketHash)}`;

export const updateTicket = async (eventId: string, ticketHash: string, change: TicketChange, attempt?: Attempt) =>
  (await apiClient.patch<{ changeStatus?: string }>(ticketPath(eventId, ticketHash), change, attempt)).data;

/** Whether a ticket's holder still has to agree to its update. */
export const awaitsHolder = (answer?: { changeStatus?: string }): boolean =>
  answer?.changeStatus === "pending_user_confirmation";

export async function issueTicketAddOns(
  eventId: string,
  ticketHash: string,
  addOns: { id: string; quantity: number }[],
  attempt: Attempt,
) {
  return (await apiClient.post<{ message?: string }>(`${ticketPath(eventId, ticketHash)}/add-ons`, { addOns }, attempt))
    .data;
}
