import { partialMatchKey, useQuery, type QueryKey, type UseQueryResult } from "@tanstack/react-query";
import { createContext, use, useEffect, useEffectEvent, useRef, useState, type ReactNode } from "react";
import { heldBack, queryClient } from "@/kernel/cache/query-client";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { liveRevisionsQuery, type LiveCounter, type SocialLiveRevisions } from "./live-revisions";

interface SocialLive {
  brandId: string | undefined;
  enabled: boolean;
  revisions: UseQueryResult<SocialLiveRevisions>;
}

const SocialLiveContext = createContext<SocialLive | null>(null);

interface SocialLiveProviderProps {
  brandId: string | undefined;
  enabled?: boolean;
  children: ReactNode;
}

/** Asks once for all pages below it what has changed in a brand's social media. */
export function SocialLiveProvider({ brandId, enabled = true, children }: SocialLiveProviderProps) {
  const revisions = useQuery({ ...liveRevisionsQuery(brandId ?? ""), enabled: enabled && !!brandId });
  return <SocialLiveContext value={{ brandId, enabled, revisions }}>{children}</SocialLiveContext>;
}

/**
 * Reads the lists under `path` again whenever the counter has moved, and holds that back while the user pauses it.
 * `<LiveUpdatesBar {...live.bar} />` is its control.
 */
export function useSocialLive(counter: LiveCounter, path: string | string[]) {
  const live = use(SocialLiveContext);
  if (!live) throw new Error("useSocialLive is for the pages of a brand's social media.");
  const { revisions } = live;
  const current = revisions.data?.revisions[counter];
  const [isLive, setIsLive] = useState(true);
  const [shown, setShown] = useState(current);
  if (current !== undefined && current !== shown && (isLive || shown === undefined)) setShown(current);

  const read = useRef(shown);
  useEffect(() => {
    if (read.current !== undefined && read.current !== shown) void refresh({ path });
    read.current = shown;
  }, [shown, path]);

  useEffect(() => {
    if (isLive) return undefined;
    const keys = [path].flat().map(keyOfPath);
    for (const key of keys) heldBack.add(key);
    return () => keys.forEach((key) => heldBack.delete(key));
  }, [isLive, path]);

  // The user's own changes read the lists again, which brings what was held back.
  const catchUp = useEffectEvent(async (queryKey: QueryKey) => {
    if (isLive || ![path].flat().some((each) => partialMatchKey(queryKey, keyOfPath(each)))) return;
    const { data } = await revisions.refetch({ cancelRefetch: false });
    if (data) setShown(data.revisions[counter]);
  });
  useEffect(
    () =>
      queryClient.getQueryCache().subscribe((event) => {
        if (event.type === "updated" && event.action.type === "invalidate") void catchUp(event.query.queryKey);
      }),
    [],
  );

  return {
    ...live,
    /** The counter's value now, to recognise a later one that carries the results of work just started. */
    getCurrentRevision: async () => (await revisions.refetch()).data?.revisions[counter] ?? 0,
    bar: {
      isLive,
      onToggleLive: () => setIsLive(!isLive),
      connected: revisions.isSuccess && revisions.data.available,
      newCount: Math.max(0, (current ?? 0) - (shown ?? 0)),
      onShowNew: () => setShown(current),
    },
  };
}
