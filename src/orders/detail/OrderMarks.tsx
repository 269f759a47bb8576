import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readDate } from "@/kernel/format/dates";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { isDisputed, type Order } from "./order";
import { OrderStatusBadge } from "./OrderStatusBadge";

/** An order's status, and what else needs the organiser's eye. */
export function OrderMarks({ order }: { order: Order }) {
  const { t } = useTranslation("orders", { keyPrefix: "table" });
  const format = useFormat();
  const [now] = useState(Date.now);
  const holdEnd = readDate(order.holdExpiresAt, "UTC");
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:items-center tw:gap-x-1.5 tw:gap-y-0.5">
      <OrderStatusBadge status={order.compOrder && order.status === "Paid" ? "guest" : order.status} />
      {isDisputed(order) && <Badge variant="danger" text={t("disputed")} />}
      {holdEnd && (
        <span className="tw:text-xs tw:text-ink-soft">
          {holdEnd.getTime() < now
            ? t("columns.holdExpired")
            : t("columns.holdExpires", { time: format.relative(holdEnd) })}
        </span>
      )}
    </span>
  );
}
