import { useQuery } from "@tanstack/react-query";
import { orderQuery, type OrderRef } from "../order-service";
import type { OrderListItem } from "./order";

/** An order whose money is about to move, read anew; until then as its list has it. */
export function useOrderNow(order: OrderRef, listed: OrderListItem): OrderListItem {
  const { data, isFetchedAfterMount } = useQuery({ ...orderQuery(order), staleTime: 0 });
  return isFetchedAfterMount && data ? data : listed;
}
