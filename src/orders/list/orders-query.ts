import { queryOptions, replaceEqualDeep } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { looksAgainAfter, queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { ParallelPager, placeOf } from "@/kernel/uploads/parallel-pager";
import { OrderListItem } from "../detail/order";
import { ordersPath } from "../order-service";
import { toOrderRows } from "./order-rows";

const FIRST_PAGE = 100;
const LATER_PAGES = 200;
const AT_ONCE = 2;

export interface EventOrders {
  orders: OrderListItem[];
  total: number;
  /** All pages have arrived, in this load or an earlier one. */
  isComplete: boolean;
  /** When they were last read to the end. */
  readAt: number;
}

async function fetchOrders(eventId: string, signal: AbortSignal, offset: number, limit: number, known?: number) {
  const params = { offset, limit, include_total: known === undefined ? undefined : "0" };
  const { data } = await apiClient.get<unknown>(ordersPath(eventId), { params, signal });
  const page = readPage(OrderListItem, data, "orders");
  const place = placeOf(page, { offset, limit }, known);
  // Orders that are placed meanwhile push the oldest behind the last page, which then comes full.
  const isFull = known !== undefined && page.sent === limit;
  return {
    rows: page.rows,
    pagination: isFull ? { ...place, total: Math.max(place.total, offset + limit + 1) } : place,
  };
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

const MINUTE = 60_000;

/** Colleagues refund, cancel and rename orders while the list is open, but a long one takes long to read. */
const isOld = ({ orders, readAt }: EventOrders) => Date.now() - readAt > MINUTE * Math.max(5, orders.length / 1000);

/** `orders`, or the list on screen where they are the same: then nobody sorts it again. */
const unlessSame = (orders: OrderListItem[], shown: OrderListItem[]) =>
  orders.length === shown.length && orders.every((item, at) => item === shown[at]) ? shown : orders;

/**
 * All of an event's orders. The first reading shows them as they come. Later ones ask for the newest, until all that were
 * placed since are here. They go on to the end if the list is old or was invalidated, and show the others there, since
 * each time a long list is sorted anew. A failure keeps what came.
 */
export function eventOrdersQuery(eventId: string) {
  return queryOptions({
    queryKey: keyOfPath(ordersPath(eventId)),
    meta: { isLongLoad: true },
    staleTime: 0,
    retry: false,
    refetchInterval: (query) => looksAgainAfter(query) || (!!query.state.data?.isComplete && MINUTE),
    structuralSharing: false,
    initialData(): EventOrders | undefined {
      const first = queryClient.getQueryData(firstOrdersQuery(eventId).queryKey);
      return first && { orders: first.rows, total: first.pagination.total, isComplete: false, readAt: 0 };
    },
    async queryFn({ client, queryKey, signal }): Promise<EventOrders> {
      const { data: before, isInvalidated } = client.getQueryState<EventOrders>(queryKey) ?? {};
      const current = before?.isComplete && !isInvalidated && !isOld(before) ? before : undefined;
      const known = new Map(before?.orders.map((item) => [item.order.id, item]));
      const arrived = new Map<string, OrderListItem>();
      let total = 0;
      let isWhole = false;
      let failure: unknown;
      const shown = () => client.getQueryData<EventOrders>(queryKey)?.orders ?? [];
      const soFar = (): EventOrders => {
        const others = shown().filter(({ order }) => !arrived.has(order.id));
        const orders = unlessSame([...arrived.values(), ...others], shown());
        return { orders, total, isComplete: !!before?.isComplete, readAt: current?.readAt ?? 0 };
      };

      const fetchPage = (offset: number, limit: number, counted?: number) =>
        offset === 0 && !before?.isComplete
          ? client.fetchQuery(firstOrdersQuery(eventId))
          : fetchOrders(eventId, signal, offset, limit, counted);
      const pager = new ParallelPager(fetchPage, (page) => page.pagination, AT_ONCE);
      await pager.run(FIRST_PAGE, LATER_PAGES, (error, page, place) => {
        if (!page || !place || signal.aborted) {
          failure = error ?? signal.reason;
          return pager.abort();
        }
        if (!place.offset || place.isUncounted) ({ total } = place);
        // An order that is placed meanwhile pushes another onto the next page, where it comes again.
        const items = page.rows.map((item) => replaceEqualDeep(known.get(item.order.id), item));
        for (const item of items) arrived.set(item.order.id, item);
        // Made a page at a time, the table's rows freeze nothing.
        toOrderRows(items);
        isWhole = place.done;
        if (isWhole) return;
        if (current) {
          const placedSince = [...arrived.keys()].filter((id) => !known.has(id)).length;
          const isEnough = place.isUncounted ? placedSince < arrived.size : placedSince >= total - current.total;
          if (isEnough) pager.abort();
        } else if (before?.isComplete ? !place.offset : arrived.size >= 1.25 * shown().length) {
          client.setQueryData<EventOrders>(queryKey, soFar());
        }
      });
      if (failure) {
        if (arrived.size && !signal.aborted) client.setQueryData<EventOrders>(queryKey, soFar());
        throw failure;
      }
      if (current && !isWhole) return soFar();
      return { orders: unlessSame([...arrived.values()], shown()), total, isComplete: true, readAt: Date.now() };
    },
  });
}

/** Has the orders read to the end, unless that was done within `maxAge`. What is being read already comes first. */
export async function readAllOrders(eventId: string, maxAge: number): Promise<EventOrders | undefined> {
  const { queryKey } = eventOrdersQuery(eventId);
  const list = { queryKey, exact: true };
  await queryClient.refetchQueries({ ...list, fetchStatus: "fetching" }, { cancelRefetch: false });
  const { readAt = 0 } = queryClient.getQueryData(queryKey) ?? {};
  if (Date.now() - readAt > maxAge) await queryClient.invalidateQueries(list, { cancelRefetch: false });
  return queryClient.getQueryData(queryKey);
}
