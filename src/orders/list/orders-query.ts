import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { ParallelPager, placeOf } from "@/kernel/uploads/parallel-pager";
import { OrderListItem } from "../detail/order";
import { ordersPath } from "../order-service";

const FIRST_PAGE = 100;
const LATER_PAGES = 200;
const AT_ONCE = 2;

export interface EventOrders {
  orders: OrderListItem[];
  total: number;
  /** All pages have arrived, in this load or an earlier one. */
  isComplete: boolean;
}

const byId = (orders: OrderListItem[]) => new Map(orders.map((item) => [item.order.id, item]));

async function fetchOrders(eventId: string, signal: AbortSignal, offset: number, limit: number, known?: number) {
  const params = { offset, limit, include_total: known === undefined ? undefined : "0" };
  const { data } = await apiClient.get<unknown>(ordersPath(eventId), { params, signal });
  const page = readPage(OrderListItem, data, "orders");
  return { rows: page.rows, pagination: placeOf(page, { offset, limit }, known) };
}

/** Kept just long enough to be asked ahead of the list. The later pages would hold up the first drawing. */
const firstOrdersQuery = (eventId: string) =>
  queryOptions({
    queryKey: [...keyOfPath(ordersPath(eventId)), "first"],
    queryFn: ({ signal }) => fetchOrders(eventId, signal, 0, FIRST_PAGE),
    staleTime: 2000,
    gcTime: 2000,
    retry: false,
  });

export const prefetchOrders = (eventId: string) => queryClient.prefetchQuery(firstOrdersQuery(eventId));

/** Colleagues refund, cancel and rename orders while the list is open. */
const LIST_AGE_MS = 5 * 60_000;

/** How many orders there are by now. When that differs from the time before, or the list is old, it is read again. */
export function ordersCountQuery(eventId: string) {
  const list = eventOrdersQuery(eventId).queryKey;
  return queryOptions({
    queryKey: ["orders-count", eventId],
    gcTime: 0,
    refetchInterval: 60_000,
    refetchOnWindowFocus: "always",
    async queryFn({ client, queryKey, signal }): Promise<number> {
      const before = client.getQueryData<number>(queryKey) ?? client.getQueryData(list)?.total;
      const { total, isUncounted } = (await fetchOrders(eventId, signal, 0, 1)).pagination;
      const isOld = Date.now() - (client.getQueryState(list)?.dataUpdatedAt ?? 0) > LIST_AGE_MS;
      if ((total !== before && !isUncounted) || isOld) void client.invalidateQueries({ queryKey: list, exact: true });
      return total;
    },
  });
}

/** All of an event's orders. The list grows page by page; a reload renews it in place, and a failure keeps what came. */
export function eventOrdersQuery(eventId: string) {
  return queryOptions({
    queryKey: keyOfPath(ordersPath(eventId)),
    meta: { isLongLoad: true },
    staleTime: 0,
    retry: false,
    refetchOnWindowFocus: false,
    structuralSharing: false,
    initialData(): EventOrders | undefined {
      const first = queryClient.getQueryData(firstOrdersQuery(eventId).queryKey);
      return first && { orders: first.rows, total: first.pagination.total, isComplete: false };
    },
    async queryFn({ client, queryKey, signal }): Promise<EventOrders> {
      const before = client.getQueryData<EventOrders>(queryKey);
      const fetchPage = (offset: number, limit: number, known?: number) =>
        offset === 0 && !before?.isComplete
          ? client.fetchQuery(firstOrdersQuery(eventId))
          : fetchOrders(eventId, signal, offset, limit, known);
      const shown = byId(before?.orders ?? []);
      const arrived: OrderListItem[] = [];
      let total = 0;
      let failure: unknown;
      const pager = new ParallelPager(fetchPage, (page) => page.pagination, AT_ONCE);
      await pager.run(FIRST_PAGE, LATER_PAGES, (error, page, place) => {
        if (!page || !place || signal.aborted) {
          failure = error ?? signal.reason;
          return pager.abort();
        }
        total = place.total;
        arrived.push(...page.rows);
        for (const item of page.rows) shown.set(item.order.id, item);
        const soFar = { orders: [...shown.values()], total, isComplete: !!before?.isComplete };
        const isNews = page.rows !== before?.orders;
        if (!place.done && isNews) client.setQueryData<EventOrders>(queryKey, soFar);
      });
      if (failure) throw failure;
      // An order that is placed meanwhile pushes another onto the next page, where it comes again.
      const orders = [...byId(arrived).values()];
      return { orders, total, isComplete: true };
    },
  });
}
