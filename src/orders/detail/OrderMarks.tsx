/*
 * Puts an order's status badge in one wrapping line with the marks that apply to it: a dispute, an
 * amount still owed, and the end of a hold. Each mark is worked out from the order alone and left
 * out where it has nothing to say.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readDate } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { labelled } from "@/kit/values/labelled";
import { isDisputed, sumOf, type Order } from "./order";
import { OrderStatusBadge } from "./OrderStatusBadge";

/** An order's status, and what else needs the organiser's eye. */
export function OrderMarks({ order }: { order: Order }) {
  const { t } = useTranslation("orders");
  const format = useFormat();
  // Date.now is passed uncalled, so React calls it for the first render only and later renders
  // compare with the same moment.
  const [now] = useState(Date.now);
  const owed = sumOf([order.pendingToPay], order.currency);
  // The time is read as UTC, not in the viewer's zone, which would shift the end of the hold by
  // hours.
  const holdEnd = readDate(order.holdExpiresAt, "UTC");
  // An order with `compOrder` set shows as "guest" only while its status is "Paid"; in another
  // status, such as "Cancelled", that status is shown.
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:items-center tw:gap-x-1.5 tw:gap-y-0.5">
      <OrderStatusBadge status={order.compOrder && order.status === "Paid" ? "guest" : order.status} />
      {isDisputed(order) && <Badge variant="danger" text={t("table.disputed")} />}
      {/* A table is "Paid" once its deposit is. */}
      {owed > 0 && (
        <span className="tw:text-xs tw:text-ink-soft">
          {labelled(t("tableData.pendingToPay"), format.money(owed, order.currency))}
        </span>
      )}
      {holdEnd && (
        <span className="tw:text-xs tw:text-ink-soft">
          {holdEnd.getTime() < now
            ? t("table.columns.holdExpired")
            : t("table.columns.holdExpires", { time: format.relative(holdEnd) })}
        </span>
      )}
    </span>
  );
}
