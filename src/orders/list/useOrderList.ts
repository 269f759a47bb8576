import { useQuery } from "@tanstack/react-query";
import { useCallback, useDeferredValue, useEffect, useEffectEvent, useMemo, useState } from "react";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import type { DataTableColumn, TableSort } from "@/kit/table/column";
import type { PageSize } from "@/kit/table/Pagination";
import { sortRows } from "@/kit/table/rows";
import { useTimeSlots } from "@/tickets/useTimeSlots";
import type { OrderListItem } from "../detail/order";
import { applyOrderFilters, readFilters, type OrderFilter } from "./order-filters";
import { readSlots, toOrderRows, type OrderRow } from "./order-rows";
import { eventOrdersQuery, readAllOrders, type EventOrders } from "./orders-query";

const NEWEST_FIRST: TableSort = { key: "placedAt", direction: "desc" };
const NO_ORDERS: OrderListItem[] = [];
const PAGE_SIZES = [20, 50, 100];
/** How long ago all orders may have been read for a file, or for each 1,000 of them where nobody is found. */
const FRESH_MS = 15_000;
const getRowId = (row: OrderRow) => row.id;

/** An event's orders, narrowed, sorted and paged in the page by what its address says. */
export function useOrderList(eventId: string, columns: DataTableColumn<OrderRow>[]) {
  const query = useQuery(eventOrdersQuery(eventId));
  const timeSlots = useTimeSlots(eventId);
  const format = useFormat();
  // Without any, rows are the same as before that was known.
  const slots = useMemo(() => (timeSlots?.size ? readSlots(timeSlots, format) : undefined), [timeSlots, format]);
  const isComplete = !!query.data?.isComplete;
  const {
    page: asked,
    request,
    change,
    controls,
  } = useListAddress({ filters: { status: "", filters: "" }, sort: NEWEST_FIRST });
  const { status: tab, filters: inAddress } = controls.filters;
  // The address follows a moment later, and an edit made meanwhile would undo the one before.
  const [edit, setEdit] = useState({ json: inAddress, over: inAddress });
  if (edit.over !== inAddress) setEdit({ json: inAddress, over: inAddress });
  const { json } = edit;
  const { key, direction } = request.sort ?? NEWEST_FIRST;
  const search = useDeferredValue(controls.filterBar.search.value);

  const orders = query.data?.orders ?? NO_ORDERS;
  const filters = useMemo(() => readFilters(json), [json]);
  const sorted = useMemo(
    () => sortRows(toOrderRows(orders, slots), columns, { key, direction }),
    [orders, slots, columns, key, direction],
  );
  const find = useCallback(
    (search: string) => applyOrderFilters(sorted, { tab, search, filters }),
    [sorted, tab, filters],
  );
  const rows = useMemo(() => find(search), [find, search]);
  /** `rows`, of a list that was read since. */
  function rowsOf(read: EventOrders | undefined) {
    if (!read || read.orders === orders) return rows;
    const renewed = sortRows(toOrderRows(read.orders, slots), columns, { key, direction });
    return applyOrderFilters(renewed, { tab, search, filters });
  }
  const wanted = isComplete ? request.search : "";
  const [lookedFor, setLookedFor] = useState("");
  if (!wanted && lookedFor) setLookedFor("");
  const look = useEffectEvent(async () => {
    // Whoever stands at the counter may have bought a moment ago, or been given another name by a colleague.
    const { data } = await query.refetch({ cancelRefetch: false });
    if (!rows.length && !rowsOf(data).length)
      await readAllOrders(eventId, FRESH_MS * Math.max(1, orders.length / 1000));
  });
  useEffect(() => {
    if (wanted === lookedFor) return;
    let isWanted = true;
    void look().then(() => isWanted && setLookedFor(wanted));
    return () => void (isWanted = false);
  }, [wanted, lookedFor]);
  const text = search.trim();
  // Until then, nobody is called missing.
  const isLooking = isComplete && !rows.length && !!text && text !== lookedFor;

  const { pageSize } = request;
  const page = Math.max(1, Math.min(asked, Math.ceil(rows.length / pageSize)));

  /** `rows` for a file. A refund that was made in another tab, or by a colleague, belongs in it. */
  async function readRows(): Promise<OrderRow[]> {
    return isComplete ? rowsOf(await readAllOrders(eventId, FRESH_MS)) : rows;
  }
  return {
    query,
    orders,
    /** Those of all pages. */
    rows,
    readRows,
    /** What `rows` will be for this search, before they have followed it. */
    find,
    tab,
    setTab: (status: string) => change({ status }),
    filters,
    setFilters(next: OrderFilter[]) {
      const json = next.length ? JSON.stringify(next) : "";
      setEdit({ ...edit, json });
      change({ filters: json });
    },
    search: controls.filterBar.search,
    isLooking,
    lookAgain: () => setLookedFor(""),
    table: {
      columns,
      isLoading: isLooking,
      data: rows.slice((page - 1) * pageSize, page * pageSize),
      getRowId,
      isPaginationEnabled: true,
      pageSizeOptions: PAGE_SIZES,
      initialSort: { key, direction },
      onSortStateChange: (sort: TableSort) => change({ sort: sort.key, direction: sort.direction }),
      serverMode: {
        page,
        pageSize,
        total: rows.length,
        onPageChange: (next: number) => change({ page: next > 1 ? String(next) : undefined }),
        onPageSizeChange: (size: PageSize) => change({ size: String(size) }),
      },
    },
  };
}

export type OrderList = ReturnType<typeof useOrderList>;
