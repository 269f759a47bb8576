/*
 * Pages through a fan's story with cursors, which lead from one page to the next older one. The
 * hook keeps a trail of the places visited: its last entry is the page shown, going older adds one
 * and going newer drops one. The first page is queried beside the current one for the summary. The
 * trail and the refusal outlast a change of `fanId`, so another fan needs a fresh mount.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { failureStatus } from "@/kernel/api/failures";
import { field } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { fanPath, readFanStory } from "./fan-story";

const PAGE_SIZE = 20;
/**
 * Not counting the first page, which stays at the start of the trail.
 */
const LATER_PAGES_KEPT = 24;

const fanStoryQuery = (brandId: string, fanId: number, cursor?: string) =>
  recordQuery({
    path: `${fanPath(brandId, fanId)}/story`,
    params: { cursor, limit: PAGE_SIZE },
    of: field((answer) => readFanStory(answer, fanId)),
  });

interface StoryPlace {
  cursor?: string;
  pageNumber: number;
}

const REFUSALS = { 402: "forbidden", 403: "forbidden", 404: "missing" } as const;

/** A fan's story page by page, from the newest. What is refused or gone stays so, and nothing of it is kept. */
export function useFanStory(brandId: string, fanId: number) {
  const client = useQueryClient();
  // The tuple type rules out an empty trail, which `trail.at(-1)!` relies on.
  const [trail, setTrail] = useState<[StoryPlace, ...StoryPlace[]]>([{ pageNumber: 1 }]);
  const [refusal, setRefusal] = useState<(typeof REFUSALS)[keyof typeof REFUSALS]>();
  const { cursor, pageNumber } = trail.at(-1)!;
  const enabled = !refusal;
  const first = useQuery({ ...fanStoryQuery(brandId, fanId), enabled });
  const page = useQuery({ ...fanStoryQuery(brandId, fanId, cursor), enabled });

  const refused = REFUSALS[failureStatus(page.error ?? first.error) as keyof typeof REFUSALS];
  // Set while rendering, so the queries are switched off at once; the check for an earlier refusal
  // keeps this from looping.
  if (refused && !refusal) setRefusal(refused);
  useEffect(() => {
    // Removes all cached queries under the fan's path, and not just the page that was refused.
    if (refusal) client.removeQueries({ queryKey: keyOfPath(fanPath(brandId, fanId)) });
  }, [client, refusal, brandId, fanId]);

  const next = page.data?.story;
  return {
    page,
    /** The first page: the head stays while older ones are shown. */
    summary: refusal ? undefined : first.data,
    pageNumber,
    errorKind: refusal ?? (page.isError ? ("other" as const) : undefined),
    canLoadOlder: enabled && !!next?.hasMore,
    canLoadNewer: enabled && trail.length > 1,
    loadOlder() {
      const [start, ...later] = trail;
      // The number is stored with the place, because the trail's length no longer gives it once
      // places are dropped. With pages 1 to 25 in the trail, opening 26 drops page 2, so the way
      // back goes from 3 straight to 1.
      const older = { cursor: next?.nextCursor, pageNumber: pageNumber + 1 };
      if (next?.hasMore) setTrail([start, ...[...later, older].slice(-LATER_PAGES_KEPT)]);
    },
    // On the first page `later` is empty and the trail stays as it is.
    loadNewer: () => setTrail(([start, ...later]) => [start, ...later.slice(0, -1)]),
  };
}
