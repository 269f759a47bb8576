/*
 * Reads how an event's trader directory is shared, through a cached query whose answer is read
 * with the record below.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { flag, number, readAnswer, record, text, type Infer } from "@/kernel/api/record";

/** The public directory of an event's traders, and the code that shows it on other websites. */
const DirectoryShare = record({ isLive: flag, listed: number, snippet: text, previewUrl: text });
export type DirectoryShare = Infer<typeof DirectoryShare>;

export const traderDirectoryKeys = {
  share: (eventId: string) => ["opsweave", "vendors", eventId, "directory", "share"] as const,
};

/**
 * Without an event the key falls back to "0" and `Number(undefined)` is NaN, so the query stays
 * disabled instead of asking for a path with "undefined" in it. An answer counts as fresh for a
 * minute.
 */
export const useTraderDirectoryShare = (eventId: string | undefined) =>
  useQuery(
    queryOptions({
      queryKey: traderDirectoryKeys.share(eventId || "0"),
      queryFn: async () => readAnswer(DirectoryShare, await apiClient.get(`event/${eventId}/trader-directory/share`)),
      enabled: Number(eventId) > 0,
      retry: false,
      staleTime: 60_000,
    }),
  );
