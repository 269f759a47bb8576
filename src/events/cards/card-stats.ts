/*
 * Gathers the figures for single events into shared requests. Each card's query puts its event id
 * and abort signal into one module-wide batch and awaits that batch's answer, from which it picks
 * its own entry. The first to ask opens the batch and starts its timer, and whoever asks before
 * the timer ends joins it. One failed request therefore fails for all who share the batch.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { contentOf, number, optional, parse, record } from "@/kernel/api/record";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { keepOffline } from "@/kernel/cache/query-options";

const count = optional(number);

const PerformanceStats = record({
  ticketsInCarts: record({ ticketsLocked: count, buyers: count }),
  ticketsSold: record({ today: count, yesterday: count, total: count }),
  /** In minor units; missing for those who may not see it. */
  revenue: record({ total: count }),
});

type StatsById = Record<string, unknown>;

/** Cards that appear together ask together; those that have gone again meanwhile, while somebody types, don't. */
const GATHER_MS = 120;

/**
 * The batch still open to newcomers, or undefined once its timer has run out.
 */
let gathering: { askers: Map<string, AbortSignal>; answer: Promise<StatsById> } | undefined;

async function askSoon(askers: Map<string, AbortSignal>): Promise<StatsById> {
  await new Promise((resolve) => setTimeout(resolve, GATHER_MS));
  // Closed before the ids are read, so that a later asker opens a new batch instead of joining one
  // already sent.
  gathering = undefined;
  // An id whose signal was aborted is left out; if none remain, no request is made.
  const ids = [...askers].flatMap(([id, signal]) => (signal.aborted ? [] : id)).join(",");
  return ids ? readRecord(contentOf((await apiClient.get("event-stats", { params: { ids } })).data)) : {};
}

async function fetchStats(eventId: string, signal: AbortSignal) {
  const askers = gathering?.askers ?? new Map<string, AbortSignal>();
  askers.set(eventId, signal);
  // A card asking for an id already in the batch replaces its signal, so the id is sent once.
  gathering ??= { askers, answer: askSoon(askers) };
  return parse(PerformanceStats, (await gathering.answer)[eventId] ?? {});
}

export const useCardStats = (eventId: string) =>
  useQuery({
    queryKey: ["event-stats", eventId],
    queryFn: ({ signal }) => fetchStats(eventId, signal),
    ...keepOffline,
    refetchInterval: (query) => looksAgainAfter(query) || 5 * 60_000,
  });
