import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { buildOrderStatusTabs } from "./order-filters";
import type { OrderList } from "./useOrderList";

export const ABANDONED_CARTS = "abandoned-carts";

/** All orders, those of each status that occurs, and the carts that never became one. */
export function OrderTabs({ orders, query, tab, setTab }: OrderList) {
  const { t } = useTranslation("orders");
  const event = useOpenEvent();
  const ordersFullyLoaded = !!query.data?.isComplete;
  const statuses = useMemo(() => {
    const options = {
      showSoldOrders: event.flagResaleEnabled !== false,
      requireOrderApproval: !!event.flagRequireOrderApproval,
      ordersFullyLoaded,
    };
    return buildOrderStatusTabs(orders, options, t).map(({ status, title }) => ({ value: status, label: title }));
  }, [orders, ordersFullyLoaded, event, t]);
  const tabs = [
    { value: "", label: t("view.allOrders") },
    ...statuses,
    { value: ABANDONED_CARTS, label: t("view.abandonedCarts") },
  ];
  // The chosen tab stays when its last order has been dealt with.
  if (!tabs.some(({ value }) => value === tab))
    tabs.splice(-1, 0, { value: tab, label: t([`table.tabs.${tab}`, "table.statusLabels.unknown"]) });
  return <TabsGroup aria-label={t("table.columns.status")} tabs={tabs} selectedValue={tab} onChange={setTab} />;
}
