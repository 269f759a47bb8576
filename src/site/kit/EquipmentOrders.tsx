/*
 * Shows the event's equipment orders and its price list as two tabs, with dialogs for a new order
 * and a pick list. Orders and price list are loaded separately, and each tab has its own loading
 * and empty states. A click on a row opens that order by its id, and the drawer gets the row found
 * for it. `mayEdit` hides the button for new orders and is passed on to the drawer and the price
 * list, while the pick list is offered either way.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { comma } from "@/kit/values/sentences";
import { equipmentOrdersWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { equipmentOrders, priceListQuery, progressOf, type EquipmentOrder } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { NewOrderDialog } from "./NewOrderDialog";
import { OrderDrawer } from "./OrderDrawer";
import { PickListDialog } from "./PickListDialog";
import { PriceList } from "./PriceList";

/**
 * Gives 1 or 0 rather than a boolean, so that two orders can be subtracted in the comparison
 * below.
 */
const waits = ({ status }: EquipmentOrder) => Number(status === "requested");
/**
 * Puts requested orders first, and the newest first within each group. If only `one` is requested,
 * 0 - 1 gives -1 and it comes first; if both or neither are, the 0 falls through to the dates.
 * These are compared as text, which follows time only while they all share one sortable format.
 * `toSorted` works on a copy, so the collection's rows keep their order.
 */
const waitingFirst = (one: EquipmentOrder, other: EquipmentOrder) =>
  waits(other) - waits(one) || other.createdAt.localeCompare(one.createdAt);

const { anchors } = equipmentOrdersWalkthrough;

/** What outside teams have ordered from the event's kit, and what they may order. */
export function EquipmentOrders({ eventId, mayEdit }: { eventId: string; mayEdit: boolean }) {
  const { t, format, day, days } = useEquipmentLabels();
  const orders = useCollection(equipmentOrders);
  // Fetched whichever tab is open, because the button for a new order stays disabled until this
  // has data, and `NewOrderDialog` picks from the same items.
  const priceList = useQuery(priceListQuery(eventId));
  const column = useColumn<EquipmentOrder>();
  const opened = useOpenRecord("order");
  // One state for both dialogs, so they can't be open together; undefined means neither. The
  // drawer isn't part of it and closes through `opened.close`.
  const [dialog, setDialog] = useState<"new" | "pickList">();
  const views = (["orders", "priceList"] as const).map((value) => ({ value, label: t(`views.${value}`) }));
  // Anything but "priceList" draws the orders, so that is also what appears if there is no view.
  const [view, setView] = useAddressTab(views, undefined, "show");
  // Looked up among the rows on each render instead of being stored at the click, so the drawer
  // follows a reload of the orders. While no row is found, no drawer is drawn.
  const order = useOpenRow(orders.rows, opened.id);
  const close = () => setDialog(undefined);
  // Waits for the orders, since one of its anchors sits on the table, which isn't drawn before
  // they arrive.
  useWalkthrough(equipmentOrdersWalkthrough, { enabled: !!orders.data });

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <div className="tw:grow" data-walkthrough={anchors.priceList}>
          <TabsGroup aria-label={t("views.label")} tabs={views} selectedValue={view!} onChange={setView} />
        </div>
        <Button
          variant="tertiary"
          data-walkthrough={anchors.pickList}
          startIcon={<Icon name="printer" />}
          onClick={() => setDialog("pickList")}
        >
          {t("orders.pickList")}
        </Button>
        {mayEdit && (
          <Button
            variant="tertiary"
            data-walkthrough={anchors.newOrder}
            startIcon={<Icon name="plus" />}
            disabled={!priceList.data}
            onClick={() => setDialog("new")}
          >
            {t("newOrder.title")}
          </Button>
        )}
      </div>
      {view === "priceList" ? (
        <LoadState
          of={priceList}
          empty={<EmptyState iconName="orders" title={t("priceList.empty")} description={t("priceList.emptyBody")} />}
        >
          {(items) => <PriceList eventId={eventId} items={items} mayEdit={mayEdit} />}
        </LoadState>
      ) : (
        <LoadState
          of={orders}
          empty={<EmptyState iconName="orders" title={t("empty.title")} description={t("empty.body")} />}
        >
          {(rows) => (
            <DataTable
              aria-label={t("orders.title")}
              data-walkthrough={anchors.orders}
              data={rows.toSorted(waitingFirst)}
              getRowId={({ id }) => id}
              onRowClick={({ id }) => opened.open(id)}
              columns={[
                {
                  key: "organisation.name",
                  title: t("newOrder.team"),
                  sortable: true,
                  width: "minmax(180px, 2fr)",
                  render: ({ organisation, number, createdAt }) => (
                    <NotedCell notes={[t("orders.number", { number }), day(createdAt)]}>
                      <span className="tw:font-medium tw:text-ink">{organisation.name}</span>
                    </NotedCell>
                  ),
                },
                {
                  key: "lines",
                  title: t("drawer.items"),
                  width: "minmax(200px, 3fr)",
                  // Two lines of 2 chairs and 10 tables read as "2 × Chair" and "10 × Table", with
                  // the separator from `comma()` between them.
                  render: ({ lines }) =>
                    lines.map(({ quantity, itemName }) => `${format.number(quantity)} × ${itemName}`).join(comma()),
                },
                {
                  key: "neededFrom",
                  title: t("drawer.dates"),
                  sortable: true,
                  width: "minmax(140px, 1.5fr)",
                  // An order for which `days` gives an empty text shows a dash instead of a blank
                  // cell.
                  render: ({ neededFrom, neededUntil }) => days(neededFrom, neededUntil) || "—",
                },
                column.money("totalCents", t("orders.total")),
                {
                  key: "status",
                  title: t("orders.status"),
                  sortable: true,
                  isMobileSummary: true,
                  width: "minmax(160px, 1fr)",
                  value: progressOf,
                  // The badge goes by `progressOf`, like the column's `value`, whereas the
                  // starting order of the rows goes by the raw `status`. A new progress value
                  // needs a text under `eventEquipment:progress`.
                  render: (row) => (
                    <StatusBadge
                      status={progressOf(row)}
                      texts="eventEquipment:progress"
                      exceptions={{ returned: "success" }}
                    />
                  ),
                },
              ]}
            />
          )}
        </LoadState>
      )}
      {order && <OrderDrawer order={order} mayEdit={mayEdit} onClose={opened.close} />}
      {dialog === "pickList" && <PickListDialog eventId={eventId} onClose={close} />}
      {dialog === "new" && <NewOrderDialog eventId={eventId} priceList={priceList.data ?? []} onClose={close} />}
    </>
  );
}
