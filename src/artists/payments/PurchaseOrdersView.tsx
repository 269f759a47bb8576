/*
 * Lists the purchase orders of an event in a table and opens one in a drawer, or a form to create
 * or change one. The drawer follows the order id in the address, so links from elsewhere can open
 * it, while the form depends on local state. Control passes from one to the other: the drawer
 * hands its order to the form, and a saved form opens the drawer of what was saved.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import type { ContractsViewProps } from "../contracts/ContractsSection";
import { useContractsLabels } from "../useContractsLabels";
import { OrderDrawer } from "./OrderDrawer";
import { OrderForm } from "./OrderForm";
import { hasOtherInvoice, ordersQuery, type PurchaseOrder } from "./orders";

/** What the event orders from suppliers. */
export function PurchaseOrdersView({ eventId, canEdit, context }: ContractsViewProps) {
  const { t } = useContractsLabels();
  const column = useColumn<PurchaseOrder>();
  const orders = useQuery(ordersQuery(eventId));
  // Reads the same `order` parameter that the warnings in `PaymentRow` link to, which is how those
  // links end up in this drawer.
  const opened = useOpenRecord("order");
  // Undefined means that the form is closed, `{}` starts a new order, and `{ order }` changes that
  // one. `needsEmail` is set by the drawer, for an order that can't be sent before it has an
  // address.
  const [editing, setEditing] = useState<{ order?: PurchaseOrder; needsEmail?: boolean }>();

  // Somebody who can't create orders gets a text that doesn't invite them to.
  const empty = (
    <EmptyState
      iconName="orders"
      title={t("orders.emptyTitle")}
      description={t(canEdit ? "orders.emptyBody" : "orders.emptyBodyReadOnly")}
    />
  );
  // Drawer and form are siblings, so the drawer stays open beneath a form that was started from
  // it. The key gives each order a fresh drawer when the id changes. `editing` is spread into the
  // form, so its field names have to stay the same as the form's props.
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
          <DataTable
            aria-label={t("section.views.orders")}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={({ id }) => opened.open(id)}
            columns={[
              {
                key: "supplierName",
                title: t("orders.form.supplier"),
                sortable: true,
                width: "minmax(220px, 3fr)",
                // Uses the same check as the payments list, so that both places warn about the
                // same orders. One mismatching invoice among several is enough.
                render: (order) => (
                  <NotedCell notes={[order.poNumber, order.source === "orin" && t("orders.byOrin")]}>
                    <span className="tw:font-medium tw:text-ink">{order.supplierName}</span>
                    {hasOtherInvoice(order) && (
                      <span className="tw:block tw:text-sm tw:text-danger">{t("orders.invoiceMismatch")}</span>
                    )}
                  </NotedCell>
                ),
              },
              column.money("totalCents", t("orders.drawer.total")),
              column.venueDay("deliveryDate", t("orders.form.deliveryDate")),
              {
                key: "status",
                title: t("contracts.columns.status"),
                sortable: true,
                isMobileSummary: true,
                render: ({ status }) => (
                  <StatusBadge status={status} texts="eventContracts:orders.status" exceptions={{ sent: "orin" }} />
                ),
              },
            ]}
          />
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
