/*
 * Reads an event's line-up in two forms: the share details with their embed texts, and the view
 * the public gets. Both hooks build on `lineupQuery` for key, freshness and guard, and add the
 * service call that fetches the answer and reads it against its record.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { flag, list, moment, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { freshFor } from "@/kernel/cache/freshness";
import { keyOfPath } from "@/kernel/cache/refresh";

/** Whether an event's line-up is public, and the texts that show it on other websites. */
export const LineupShare = record({
  isLive: flag,
  eventPageUrl: text,
  snippets: record({ timetable: text, lineup: text, map: text }),
});
export type LineupShare = Infer<typeof LineupShare>;

/** The line-up as the public sees it; no view while it isn't published. */
const PublicLineup = record({
  view: optional(
    record({
      sets: list(record({ key: text, startsAt: moment, title: text, stageName: text })),
      performers: list(record({ key: text, name: text, imageUrl: text })),
    }),
  ),
});
export type PublicLineup = Infer<typeof PublicLineup>;

const eventLineupService = {
  share: async (eventId: string) => readAnswer(LineupShare, await apiClient.get(`event/${eventId}/lineup/share`)),
  publicView: async (eventId: string) =>
    readAnswer(PublicLineup, await apiClient.get(`event/${eventId}/lineup/public`)),
};

/**
 * Without an event id the key uses 0 and the query stays disabled, because `Number(undefined)` is
 * NaN and NaN > 0 is false. "101" enables it. A failed request is reported at once, without
 * retries.
 */
const lineupQuery = (kind: "share" | "publicView", eventId: string | undefined) =>
  ({
    queryKey: keyOfPath(`event/${eventId || 0}/lineup/${kind}`),
    enabled: Number(eventId) > 0,
    retry: false,
    staleTime: freshFor(60_000),
    meta: { follows: ["lineup_publication"] },
  }) as const;

/**
 * The `eventId!` relies on `enabled`, which holds back automatic fetches until there is a positive
 * id. A manual refetch ignores `enabled`, so a caller needs an id before asking for one.
 */
export const useEventLineupShare = (eventId: string | undefined) =>
  useQuery(queryOptions({ ...lineupQuery("share", eventId), queryFn: () => eventLineupService.share(eventId!) }));

export const useEventLineupPublicView = (eventId: string | undefined) =>
  useQuery(
    queryOptions({ ...lineupQuery("publicView", eventId), queryFn: () => eventLineupService.publicView(eventId!) }),
  );
