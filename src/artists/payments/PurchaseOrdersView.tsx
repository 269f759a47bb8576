import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { RowCard } from "@/kit/layout/RowCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { ContractsViewProps } from "../ContractsSection";
import { useContractsLabels } from "../useContractsLabels";
import { OrderDrawer } from "./OrderDrawer";
import { OrderForm } from "./OrderForm";
import { ordersQuery, type PurchaseOrder } from "./orders";

/** What the event orders from suppliers. */
export function PurchaseOrdersView({ eventId, canEdit, context }: ContractsViewProps) {
  const { t, money, date } = useContractsLabels();
  const orders = useQuery(ordersQuery(eventId));
  const opened = useOpenRecord("order");
  const [editing, setEditing] = useState<{ order?: PurchaseOrder; needsEmail?: boolean }>();

  const empty = (
    <EmptyState
      iconName="orders"
      title={t("orders.emptyTitle")}
      description={t(canEdit ? "orders.emptyBody" : "orders.emptyBodyReadOnly")}
    />
  );
  return (
    <DashboardSectionShell
      subtitle={t("orders.intro")}
      actions={
        canEdit && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEditing({})}>
            {t("orders.new")}
          </Button>
        )
      }
    >
      <LoadState of={orders} empty={empty}>
        {(rows) => (
          <div className="tw:flex tw:flex-col tw:gap-2">
            {rows.map((order) => {
              const notes = [
                money(order.totalCents, order.currency),
                order.deliveryDate && t("orders.deliverBy", { date: date(order.deliveryDate) }),
                order.source === "orin" && t("orders.byOrin"),
              ];
              return (
                <RowCard
                  key={order.id}
                  title={`${order.poNumber} · ${order.supplierName}`}
                  badge={
                    <StatusBadge
                      status={order.status}
                      texts="eventContracts:orders.status"
                      exceptions={{ sent: "orin" }}
                    />
                  }
                  onOpen={() => opened.open(order.id)}
                >
                  <p className="tw:m-0">{notes.filter(Boolean).join(" · ")}</p>
                  {order.invoices.some(({ matchStatus }) => matchStatus === "mismatch") && (
                    <p className="tw:m-0 tw:text-danger">{t("orders.invoiceMismatch")}</p>
                  )}
                </RowCard>
              );
            })}
          </div>
        )}
      </LoadState>
      {opened.id && (
        <OrderDrawer
          key={opened.id}
          {...{ eventId, canEdit }}
          orderId={opened.id}
          onEdit={(order, needsEmail) => setEditing({ order, needsEmail })}
          onClose={opened.close}
        />
      )}
      {editing && (
        <OrderForm
          {...{ eventId, ...editing }}
          currency={context.currency}
          onSaved={opened.open}
          onClose={() => setEditing(undefined)}
        />
      )}
    </DashboardSectionShell>
  );
}
