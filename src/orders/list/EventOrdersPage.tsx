/*
 * Shows an event's orders or its abandoned carts, depending on the tab, and opens a single order
 * in a panel over the list. The address decides which order is open: its orderId draws the panel,
 * and show is the one way in which the table and the panel change it. useOrderList holds the tab,
 * the query and the rows, which the tabs, the table, the export menu and the panel share. Dialogs,
 * by contrast, are local state and leave the address alone.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate, useParams } from "react-router";
import { asyncComponent } from "@/kernel/async-component";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useStepBack } from "@/kernel/lists/useStepBack";
import { whenWanted } from "@/kernel/when-wanted";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { OpenCustomer } from "../detail/OrderCustomer";
import { OrderExportMenu } from "../exports/OrderExportMenu";
import { useOrderRights } from "../detail/order-rights";
import { openedFrom, orderAddress } from "../order-service";
import { useBrandCustomerOverlay } from "../useBrandCustomerOverlay";
import { OrdersTable } from "./OrdersTable";
import { ABANDONED_CARTS, OrderTabs } from "./OrderTabs";
import { ResendAllConfirmationsModal } from "./ResendAllConfirmationsModal";
import { useOrderColumns } from "./useOrderColumns";
import { useOrderList, type OrderList } from "./useOrderList";

/**
 * This and the next component come from one module, which the browser loads once, when either is
 * first needed.
 */
const AbandonedCartsTable = asyncComponent(async () => (await import("./AbandonedCartsTable")).AbandonedCartsTable);
const EmailAbandonedCarts = whenWanted(
  async () => (await import("./AbandonedCartsTable")).EmailAbandonedCarts,
  ["messaging"],
);
const BulkPrintModal = whenWanted(async () => (await import("../exports/BulkPrintModal")).BulkPrintModal);
const OrderPanel = whenWanted(async () => (await import("../detail/OrderPanel")).OrderPanel);

export function EventOrdersPage() {
  const { t } = useTranslation("orders");
  const event = useOpenEvent();
  const rights = useOrderRights(event);
  const { orderId } = useParams();
  const navigate = useNavigate();
  const { state } = useLocation();
  const stepBack = useStepBack();
  const list = useOrderList(event.id, useOrderColumns(event));
  const [dialog, setDialog] = useState<"print" | "resendAll">();
  // Any tab other than the abandoned carts is a view of the orders.
  const showsOrders = list.tab !== ABANDONED_CARTS;

  const customer = useBrandCustomerOverlay({
    brandId: event.owner.id,
    hasBrandCrmAccess: !!event.self?.hasBrandCrmAccess,
    currency: event.currency?.currency,
    primaryEventId: event.id,
  });
  // Stays undefined where customers can't be opened, so the table and the panel get no handler at
  // all.
  const openCustomer: OpenCustomer | undefined = customer.canOpen
    ? ({ customerId: id }) => customer.open({ id })
    : undefined;

  // Opens the order with this id, or closes the panel if there is none. The location read here is
  // the browser's own, as only state is taken from useLocation.
  function show(id?: string) {
    // What was just typed into the search may be in the address before it is drawn.
    const { search } = location;
    // Describes the list that the order is opened from. It travels in the history entry's state,
    // and closing compares it with the current one to tell whether the entry before is that same
    // list.
    const opened = openedFrom(search);
    // Back to the list, not on to a second one: the browser's Back then leads to the page before it.
    if (!id && state?.list === opened.list) return stepBack();
    // Closing gets this far if the order was opened by its address or the list has changed since.
    // The list then takes the place of the order's entry.
    const path = id ? orderAddress({ eventId: event.id, orderId: id }) : `/event/${event.id}/orders`;
    // The first order opened adds a history entry, and stepping on to others replaces it while
    // keeping its state. So after opening A and stepping to B and C, one step back still leads to
    // the list.
    void navigate(path + search, { replace: !!orderId, preventScrollReset: true, state: orderId ? state : opened });
  }
  // Also false while nothing is loaded yet, so exporting, printing and resending are offered once
  // there are orders to act on.
  const hasOrders = showsOrders && list.orders.length > 0;
  const mayManage = hasOrders && rights.manage;

  return (
    <DashboardSectionShell
      title={t("view.title")}
      actions={
        hasOrders ? (
          <OrderExportMenu list={list} canExportTickets={rights.manage} />
        ) : (
          !showsOrders && rights.manage && <EmailAbandonedCarts event={event} />
        )
      }
      secondaryActions={[
        // Nobody needs the tickets for an event that is called off.
        mayManage &&
          !isEventCancelled(event) && {
            label: t("table.resendAllConfirmations"),
            startIcon: "resend",
            onClick: () => setDialog("resendAll"),
          },
        mayManage && { label: t("modal.bulkPrint.title"), startIcon: "printer", onClick: () => setDialog("print") },
      ]}
    >
      <OrderTabs {...list} />
      {showsOrders ? (
        <LoadState
          of={list.query}
          isEmpty={({ orders }) => orders.length === 0}
          empty={<EmptyState iconName="orders" title={t("table.none")} description={t("table.noneText")} />}
        >
          {(loaded) => <OrdersTable list={list} loaded={loaded} onViewOrder={show} onViewCustomer={openCustomer} />}
        </LoadState>
      ) : (
        <AbandonedCartsTable eventId={event.id} />
      )}
      {orderId && <ListedOrderPanel list={list} orderId={orderId} onShow={show} onOpenBrandCustomer={openCustomer} />}
      {dialog === "print" && <BulkPrintModal eventId={event.id} onClose={() => setDialog(undefined)} />}
      <ResendAllConfirmationsModal event={event} isOpen={dialog === "resendAll"} onClose={() => setDialog(undefined)} />
      {customer.overlay}
    </DashboardSectionShell>
  );
}

interface ListedOrderPanelProps {
  list: OrderList;
  orderId: string;
  /**
   * Called without an id, it closes the panel.
   */
  onShow: (orderId?: string) => void;
  onOpenBrandCustomer?: OpenCustomer;
}

/** Steps through the table's rows. An order that leaves them, once approved say, keeps its place between its neighbours. */
function ListedOrderPanel({ list: { rows }, orderId, onShow, onOpenBrandCustomer }: ListedOrderPanelProps) {
  const event = useOpenEvent();
  // Is -1 when the order isn't among the rows, either because it left them or because it was
  // opened by its address.
  const at = rows.findIndex(({ id }) => id === orderId);
  // Remembers where the order last stood, since at no longer tells once it is gone.
  const [last, setLast] = useState({ orderId, at });
  // Setting state while rendering makes React render again at once, before anything is drawn. The
  // condition must turn false after that or it would loop. A lost order (-1) doesn't overwrite its
  // last place, but a different order does.
  if (last.orderId !== orderId || (at >= 0 && at !== last.at)) setLast({ orderId, at });
  // With rows A, B, C and B open, last.at is 1. Once B leaves, the rows are A, C: the previous is
  // row 0, A, and the next is row 1, C, which moved up into B's place. An order that was never
  // listed has -1 and gets neither neighbour.
  const [previous, next] = [rows[last.at - 1], rows[at < 0 ? last.at : at + 1]];
  return (
    <OrderPanel
      eventId={event.id}
      orderId={orderId}
      listed={rows[at]?.raw}
      onPrevious={previous && (() => onShow(previous.id))}
      onNext={next && (() => onShow(next.id))}
      onClose={() => onShow()}
      onOpenBrandCustomer={onOpenBrandCustomer}
    />
  );
}
