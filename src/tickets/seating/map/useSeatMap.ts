import { useQuery } from "@tanstack/react-query";
import { useEffect, useMemo } from "react";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { useEventTablesQuery, useEventTicketsQuery } from "../../inventory-queries";
import {
  placesOf,
  type Place,
  type SeatMapData,
  type SeatStatusMap,
  type TierRelation,
} from "../renderer/seat-map-data";
import { seatMapQuery, seatStatusesQuery } from "./seat-service";

/** An event's own map with all that its screens show of it. */
export interface LiveSeatMap {
  seatData: SeatMapData;
  statuses: SeatStatusMap;
  relations: TierRelation[];
  places: Place[];
  tierPrices: Record<string, string>;
  isTableMap: boolean;
}

export const loadRenderer = async () => (await import("../renderer/SeatMapRenderer")).SeatMapRenderer;

/** Fits `LoadState`; the data is null while the event has no map. */
export function useSeatMap(event: Event) {
  const format = useFormat();
  // The renderer is large, so it loads beside the map instead of after it.
  useEffect(() => void loadRenderer().catch(() => {}), []);
  const map = useQuery(seatMapQuery(event.id));
  const live = useQuery(seatStatusesQuery(event.id));
  const types = [...(useEventTicketsQuery(event.id).data ?? []), ...(useEventTablesQuery(event.id).data ?? [])];
  const { seatData, ticketTypeTierRelations: relations = [] } = map.data ?? {};
  const statuses = live.data?.statuses;
  const places = useMemo(
    () => (seatData && statuses ? placesOf(seatData, Object.keys(statuses)) : []),
    [seatData, statuses],
  );

  const tierPrices: Record<string, string> = {};
  for (const { ticket_type_tier_id: tierId, ticket_type_id: typeId } of relations) {
    const type = types.find(({ id }) => id === typeId);
    if (type && event.currency) tierPrices[tierId] ??= format.money(type.faceValue ?? 0, event.currency.currency);
  }
  const isTableMap = event.seatMapType === "table";
  const data: LiveSeatMap | null | undefined = statuses &&
    seatData && { seatData, statuses, relations, places, tierPrices, isTableMap };
  return { ...(map.data ? live : map), data };
}

export const relationsOf = ({ relations }: LiveSeatMap, tierId: string | undefined): TierRelation[] =>
  relations.filter((relation) => relation.ticket_type_tier_id === tierId);

/** The sections, tables and areas that have places, as a select's options. */
export function sectionsOf({ seatData, places }: LiveSeatMap) {
  const used = new Set(places.map(({ groupId }) => groupId));
  return (seatData.seatGroups ?? []).flatMap(({ id, label }) =>
    used.has(String(id)) ? { value: String(id), label } : [],
  );
}
