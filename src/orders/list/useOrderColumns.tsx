/*
 * Describes the columns of the orders table: what their cells show, how wide they are and what
 * remains on a phone. Cells take counts and labels from the prepared `OrderRow` and the rest from
 * the order in its `raw`. `useOrderList` sorts with the same array that the table draws, so keys
 * and sort functions here also decide the order of the rows.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation } from "react-router";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import type { DataTableColumn } from "@/kit/table/column";
import { labelled } from "@/kit/values/labelled";
import { OrderCustomer } from "../detail/OrderCustomer";
import { OrderMarks } from "../detail/OrderMarks";
import { openedFrom, orderAddress, type OrderRef } from "../order-service";
import { paymentMethodLabel } from "../detail/payment-method";
import type { OrderRow } from "./order-rows";

/**
 * Carries the list's search along twice, in the address and in the link's state, so the filters
 * outlast the opening of an order. With `?status=refunded`, order 7 of event 101 leads to
 * `/event/101/orders/all/7?status=refunded`.
 */
function OrderLink(order: OrderRef) {
  const { search } = useLocation();
  return (
    <Link
      to={orderAddress(order) + search}
      state={openedFrom(search)}
      preventScrollReset
      className="tw:link tw:tabular-nums"
    >
      #{order.orderId}
    </Link>
  );
}

export function useOrderColumns(event: Event): DataTableColumn<OrderRow>[] {
  const { id: eventId, timezone: timeZone, flagOrderPaymentMethodDisplay: showsPaymentMethod = false } = event;
  const { t } = useTranslation("orders");
  const format = useFormat();
  // The array must stay the same between drawings: `useOrderList` has it among the dependencies of
  // its sorting, so a new one would sort the whole list again.
  return useMemo(() => {
    const title = (name: string) => t(`table.columns.${name}`);
    const columns: (DataTableColumn<OrderRow> | false)[] = [
      {
        key: "id",
        title: title("order"),
        width: "108px",
        sortable: true,
        isHiddenOnMobile: true,
        render: (row) => <OrderLink eventId={eventId} orderId={row.id} />,
      },
      {
        key: "customerName",
        title: title("customer"),
        width: "minmax(190px, 2.4fr)",
        sortable: true,
        render: ({ raw }) => <OrderCustomer order={raw.order} />,
        // The columns for number and date are hidden on a phone, so both move into this line.
        renderMobile: ({ raw: { order } }) => (
          <OrderCustomer order={order} line={`#${order.id} · ${format.moment(order.orderDateTime, { timeZone })}`} />
        ),
      },
      {
        key: "placedAt",
        title: title("date"),
        width: "120px",
        sortable: true,
        // Sorts by the row's number, not by the text shown. The list's default sort names this
        // column's key, so the two must change together.
        sortFn: (a, b) => a.placedAt - b.placedAt,
        isHiddenOnMobile: true,
        // Day and time are those of the event's time zone, wherever the reader is.
        render: ({ raw: { order } }) => (
          <span>
            {format.day(order.orderDateTime, { timeZone })}
            <span className="tw:block tw:text-xs tw:text-ink-faint">
              {format.moment(order.orderDateTime, { timeStyle: "short", timeZone })}
            </span>
          </span>
        ),
      },
      {
        key: "ticketsCount",
        title: title("tickets"),
        width: "minmax(150px, 1.6fr)",
        sortable: true,
        isMobileSummary: true,
        // The label may span several lines. With 3 tickets, 1 cancelled gets a line of its own and
        // 3 cancelled get none. A long note is cut to one line and can be read whole in its
        // `title`.
        render: ({ ticketsCount, ticketsLabel, refundedCount, cancelledCount, notes }) => (
          <span className="tw:block tw:min-w-0 tw:md:py-1.5">
            <span className="tw:block tw:whitespace-pre-line">{ticketsLabel || "—"}</span>
            {refundedCount > 0 && (
              <span className="tw:block tw:text-xs tw:text-ink-soft">
                {t("table.refunded", { count: refundedCount })}
              </span>
            )}
            {/* Where all are, the order's status says so. */}
            {cancelledCount > 0 && cancelledCount < ticketsCount && (
              <span className="tw:block tw:text-xs tw:text-ink-soft">
                {t("table.cancelled", { count: cancelledCount })}
              </span>
            )}
            {notes && (
              <span title={notes} className="tw:line-clamp-1 tw:text-xs tw:whitespace-normal tw:text-ink-soft">
                {labelled(title("note"), notes)}
              </span>
            )}
          </span>
        ),
      },
      showsPaymentMethod && {
        key: "raw.order.paymentMethodDisplayType",
        title: t("filters.labels.paymentMethod"),
        sortable: true,
        isHiddenOnMobile: true,
        render: ({ raw }) => paymentMethodLabel(raw.order.paymentMethodDisplayType, t),
      },
      {
        key: "status",
        title: title("status"),
        width: "minmax(132px, 1fr)",
        sortable: true,
        isMobileSummary: true,
        render: ({ raw }) => <OrderMarks order={raw.order} />,
      },
      {
        key: "revenue",
        title: title("netRevenue"),
        width: "108px",
        align: "right",
        sortable: true,
        isMobileSummary: true,
        // The currency is taken from each order, not from the event.
        render: ({ revenue, raw }) => format.money(revenue, raw.order.currency),
      },
    ];
    // Removes the `false` that takes the payment column's place when the event's flag is off or
    // not set.
    return columns.filter((column) => !!column);
  }, [t, format, eventId, timeZone, showsPaymentMethod]);
}
