import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { keepOffline } from "@/kernel/cache/query-options";

export interface PerformanceStats {
  ticketsInCarts: { ticketsLocked: number; buyers: number };
  ticketsSold: { today: number; yesterday: number; total: number };
  /** In minor units; missing for those who may not see it. */
  revenue?: { total: number };
}

type StatsById = Record<string, PerformanceStats | undefined>;

/** Cards that appear together ask together; those that have gone again meanwhile, while somebody types, don't. */
const GATHER_MS = 120;

let gathering: { askers: Map<string, AbortSignal>; answer: Promise<StatsById> } | undefined;

async function askSoon(askers: Map<string, AbortSignal>): Promise<StatsById> {
  await new Promise((resolve) => setTimeout(resolve, GATHER_MS));
  gathering = undefined;
  const ids = [...askers].flatMap(([id, signal]) => (signal.aborted ? [] : id)).join(",");
  return ids ? (await apiClient.get<{ data: StatsById }>("event-stats", { params: { ids } })).data.data : {};
}

async function fetchStats(eventId: string, signal: AbortSignal): Promise<PerformanceStats | null> {
  const askers = gathering?.askers ?? new Map<string, AbortSignal>();
  askers.set(eventId, signal);
  gathering ??= { askers, answer: askSoon(askers) };
  return (await gathering.answer)[eventId] ?? null;
}

export const useCardStats = (eventId: string) =>
  useQuery({
    queryKey: ["event-stats", eventId],
    queryFn: ({ signal }) => fetchStats(eventId, signal),
    ...keepOffline,
  });
