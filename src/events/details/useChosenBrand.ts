import { useQuery } from "@tanstack/react-query";
import type { Brand } from "@/kernel/brands/brand";
import { eventBrandQuery, useBrand } from "@/kernel/brands/brand-service";
import type { Event } from "@/kernel/events/event";

/** The brand that the form names. It only decides about local taxes and payouts: the form works without it. */
export function useChosenBrand(event: Event, brandId: string): Brand | undefined {
  // Somebody on the event's team alone may read its brand only through the event.
  const { data: own } = useQuery(eventBrandQuery(event.id));
  const isOther = !!brandId && brandId !== (own ?? event.owner).id;
  const { data: other } = useBrand(isOther ? brandId : undefined);
  return isOther ? other : own;
}
