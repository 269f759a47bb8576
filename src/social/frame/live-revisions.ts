import { onlyTrue } from "@/kernel/api/fallback-fields";
import { field, record, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

const counter = field((value) => {
  const count = Number(value);
  return Number.isSafeInteger(count) && count >= 0 ? count : 0;
});

/** What changes in a brand's social media, each counted. */
const Revisions = record({
  activity: counter,
  inbox: counter,
  work_item: counter,
  fans: counter,
  fan_matches: counter,
});
export type LiveCounter = keyof Infer<typeof Revisions>;

export const SocialLiveRevisions = record({ available: onlyTrue, revisions: Revisions });
export type SocialLiveRevisions = Infer<typeof SocialLiveRevisions>;

const randomBelow = (limit: number) => Math.floor(Math.random() * limit);
/** Drawn once for the life of the page, so that not all tabs ask at the same moment. */
const OFFSETS = { fast: randomBelow(2000), slow: randomBelow(5000) };

/** Milliseconds between two looks: while the feed works, and while it doesn't. */
export function liveIntervals(brandId: string, offsets = OFFSETS) {
  let hash = 0;
  for (const character of brandId) hash = (hash * 31 + character.charCodeAt(0)) % 2 ** 32;
  return { fast: 3000 + ((hash + offsets.fast) % 2000), slow: 10_000 + ((hash + offsets.slow) % 5000) };
}

export function liveRevisionsQuery(brandId: string) {
  const { fast, slow } = liveIntervals(brandId);
  return {
    ...recordQuery({ path: `brand/${brandId}/social/events`, of: SocialLiveRevisions }),
    staleTime: 0,
    retry: 1,
    refetchOnWindowFocus: "always" as const,
    refetchInterval: ({ state }: { state: { status: string; data?: SocialLiveRevisions } }) =>
      state.status === "error" || state.data?.available === false ? slow : fast,
  };
}
