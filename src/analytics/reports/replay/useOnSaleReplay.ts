/*
 * Combines the report query and the playback cursor into one state for the replay and the live
 * view. `liveEnd` decides the mode: undefined means replay, a number is the end of the live window
 * in seconds. It shapes the query, the query's bucket count bounds the cursor, and the cursor
 * picks the totals.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { readRecord } from "@/kernel/api/loose-values";
import { replayQuery, replayTotalsAt } from "./on-sale-replay";
import { useReplayPlayback } from "./useReplayPlayback";

export type ReplayMode = "replay" | "live";

const LIVE_WINDOW_SECONDS = 3600;
const LIVE_BUCKET_SECONDS = 60;
/**
 * Rounding down to the minute gives the same window, and so the same query, however often it is
 * asked within that minute.
 */
const thisMinute = () => Math.floor(Date.now() / 60_000) * 60;

export function useOnSaleReplay(eventId: string, typeIds: string[]) {
  const [liveEnd, setLiveEnd] = useState<number>();
  const isLive = liveEnd !== undefined;
  useEffect(() => {
    if (!isLive) return undefined;
    // The end comes from the clock rather than from adding a minute, so a page that was hidden for
    // a while catches up in one tick.
    const timer = setInterval(() => document.hidden || setLiveEnd(thisMinute()), 60_000);
    return () => clearInterval(timer);
  }, [isLive]);

  const query = useQuery({
    ...replayQuery(
      eventId,
      typeIds,
      isLive ? { from: liveEnd - LIVE_WINDOW_SECONDS, to: liveEnd, bucket: LIVE_BUCKET_SECONDS } : undefined,
    ),
    // The figures stay while the window moves on or the types change; those of the other mode don't.
    placeholderData: (earlier, last) => {
      // Only live queries have a `bucket` in their params, so the last key tells which mode its
      // figures belong to.
      const wasLive = "bucket" in readRecord(readRecord(last?.queryKey.at(-1)).params);
      return wasLive === isLive ? earlier : undefined;
    },
  });
  const payload = query.data;
  const { bucketCount = 0, bucketSeconds = 0, from = null } = payload ?? {};
  // Zero buckets stop the playback in live mode but leave its place untouched, so the replay
  // resumes where it was.
  const playback = useReplayPlayback(isLive ? 0 : bucketCount, bucketSeconds);
  const cursor = isLive ? Math.max(0, bucketCount - 1) : playback.cursor;
  return {
    mode: isLive ? "live" : "replay",
    setMode: (mode: ReplayMode) => setLiveEnd(mode === "live" ? thisMinute() : undefined),
    isLive,
    query,
    playback,
    cursor,
    /** When a bucket starts. */
    momentOf: (index: number) =>
      from !== null && bucketSeconds ? new Date((from + index * bucketSeconds) * 1000) : null,
    totals: replayTotalsAt(payload, cursor),
  } as const;
}
