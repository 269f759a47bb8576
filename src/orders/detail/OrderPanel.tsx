/*
 * Shows one order in a side panel, with its event, tickets, payment, notes, contact facts and
 * actions. Two queries feed it, one for the event and one for the order, and the copy from the
 * list fills in for the order until its own data arrives. The sections are drawn inside nested
 * load states, event outside and order inside. An order related to this one opens as a second
 * panel within the first.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { useTimeSlots } from "@/tickets/useTimeSlots";
import { OrderContact, OrderEventSummary } from "./OrderContact";
import type { OpenCustomer } from "./OrderCustomer";
import { OrderMarks } from "./OrderMarks";
import { OrderNotes } from "./OrderNotes";
import { OrderPanelActions } from "./OrderPanelActions";
import { OrderAddOnsList, OrderPayment, TableOrderData } from "./OrderPayment";
import { OrderTicketList } from "./OrderTicketList";
import { isDisputed, notesOf, OrderDetail, refundableTotal, typeIdOf, type OrderListItem } from "./order";
import { isRefundable, useOrderRights } from "./order-rights";
import { orderQuery } from "../order-service";

interface OrderPanelProps {
  eventId: string;
  orderId: string;
  /** The order as its list has it: shown at once, while the rest loads. */
  listed?: OrderListItem;
  onClose: () => void;
  /**
   * One of the two is enough for the panel to get its steps; with neither, no navigation is passed
   * to it.
   */
  onPrevious?: () => void;
  onNext?: () => void;
  /** For a user who may see the brand's customers. */
  onOpenBrandCustomer?: OpenCustomer;
}

/** One order, with all that can be done to it. Draw it while it is open; it needs the "orders" catalogue. */
export function OrderPanel(props: OrderPanelProps) {
  const { eventId, orderId, listed, onClose, onPrevious, onNext, onOpenBrandCustomer } = props;
  const { t } = useTranslation("orders");
  const format = useFormat();
  // Once these are known, a single ticket whose type has slots is enough for the event card to
  // leave out its date. Until then the event's own flag decides.
  const slots = useTimeSlots(eventId);
  // The order opened from a link in the contact section, such as the one a ticket was sold to. Its
  // panel gets no `listed` copy and no steps, and closing it clears this id, which leads back to
  // the present order.
  const [relatedId, setRelatedId] = useState<string>();
  const eventQuery = useEvent(eventId);
  const event = eventQuery.data;
  // Called before the event is loaded as well, since hooks have to run on every render; `event` is
  // undefined at that point.
  const rights = useOrderRights(event);
  // `brandId` is undefined until the event has loaded. The actions wait for the event, so they
  // receive an order with its brand.
  const order = { eventId, orderId, brandId: event?.owner.id };
  // Parsing gives the list's copy the shape of a full detail, so the same sections can draw
  // either. The memo keeps one object for as long as `listed` is the same, where parsing on each
  // render would yield a new one.
  const known = useMemo(() => listed && parse(OrderDetail, listed), [listed]);
  // With a `staleTime` of 0 the order is asked for again whenever the panel mounts, so a cached
  // copy is shown but not relied upon.
  const query = useQuery({ ...orderQuery(order), staleTime: 0 });
  // Loaded data takes over from the list's copy as soon as it is there. The inner load state gets
  // this value in place of the query's `data`, which lets it draw the order early. The notes have
  // a load state on the bare query instead, so they wait for the real answer and are not shown as
  // "none" too soon.
  const detail = query.data ?? known;
  const labels = { previousLabel: t("navigator.previousOrder"), nextLabel: t("navigator.nextOrder") };

  // Actions and body are keyed by `orderId`, so a step to the next order builds them anew and
  // state held inside them, such as an open form, does not pass to another order. Within the load
  // states, `event` and `detail` are the callbacks' own parameters and hide the outer variables,
  // which may still be undefined.
  return (
    <RecordPanel
      title={t("detail.orderNumber", { id: orderId })}
      onClose={onClose}
      steps={(onPrevious ?? onNext) && { onPrevious, onNext, ...labels }}
      actions={detail && event && <OrderPanelActions key={orderId} order={order} detail={detail} event={event} />}
    >
      <LoadState of={eventQuery}>
        {(event) => (
          <LoadState of={{ ...query, data: detail }} failedTitle={t("detail.notLoaded")}>
            {(detail) => (
              <div key={orderId} className="tw:grid tw:gap-x-8 tw:gap-y-6 tw:md:grid-cols-[minmax(0,1fr)_330px]">
                <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-6">
                  <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-ink-soft">
                    <OrderMarks order={detail.order} />
                    {t("detail.placedAt", {
                      moment: format.moment(detail.order.orderDateTime, { timeZone: event.timezone }),
                    })}
                  </div>
                  {isDisputed(detail.order) && <Callout iconName="warning">{t("detail.disputed")}</Callout>}
                  {detail.order.status === "Cancelled" && detail.order.amountPaid && isRefundable(detail) && (
                    <Callout iconName="warning">
                      {t("detail.notPaidBack", {
                        amount: format.money(refundableTotal(detail), detail.order.currency),
                      })}
                    </Callout>
                  )}
                  <OrderTicketList order={order} detail={detail} event={event} />
                  <OrderAddOnsList addOns={detail.addOns} currency={detail.order.currency} />
                  <TableOrderData order={detail.order} />
                  <OrderPayment detail={detail} timeZone={event.timezone} />
                  <LoadState of={query} loading={<span />}>
                    {(detail) => <OrderNotes order={order} notes={notesOf(detail)} mayWrite={rights.help} />}
                  </LoadState>
                </div>
                <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-6 tw:max-md:contents">
                  <OrderEventSummary
                    event={event}
                    hasOwnTimes={
                      slots
                        ? detail.tickets.some((ticket) => slots.has(typeIdOf(ticket)))
                        : !!event.flagTimeSlotsEnabled
                    }
                    onCloseModal={onClose}
                  />
                  <OrderContact
                    detail={detail}
                    onOpenBrandCustomer={onOpenBrandCustomer}
                    onOpenRelatedOrder={setRelatedId}
                  />
                </div>
              </div>
            )}
          </LoadState>
        )}
      </LoadState>
      {relatedId && (
        <OrderPanel
          eventId={eventId}
          orderId={relatedId}
          onClose={() => setRelatedId(undefined)}
          onOpenBrandCustomer={onOpenBrandCustomer}
        />
      )}
    </RecordPanel>
  );
}
