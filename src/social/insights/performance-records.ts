/*
 * Fetches what is shown about one account beyond its totals: its fans, stories and best posts,
 * another business's profile, and posts under a hashtag. The paths all start from `insightsPath`.
 * Hashtag posts come in two ways: `findHashtagMedia` makes the server look now and returns what it
 * found, while `hashtagHistory` pages through what was found so far. Both read their rows for the
 * mode of the search, so the rows have the same shape.
 */
import { apiClient } from "@/kernel/api/api-client";
import { dictionary, id, list, moment, number, optional, readAnswer, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { socialInsightsPost } from "./insights-records";
import { insightsPath, PostResult } from "./post-insights";

/**
 * The keys are whatever groups the server sends, so a new city or age range needs no change here.
 */
const counts = dictionary(number);

/** How many of an account's fans are of which age, gender, city and country. */
const Demographics = record({ age: counts, gender: counts, city: counts, country: counts });
export type Demographics = Infer<typeof Demographics>;

export const demographicsQuery = (brandId: string, accountId: number) =>
  recordQuery({ path: `${insightsPath(brandId, accountId)}/demographics`, of: Demographics });

/**
 * A metric that isn't sent reads as null, which keeps "not known" apart from a reach of 0.
 */
const Story = record({
  externalId: id,
  mediaUrl: text,
  thumbnailUrl: text,
  mediaType: text,
  permalink: text,
  metrics: record({ reach: optional(number), replies: optional(number), views: optional(number) }),
});
const Stories = record({ stories: list(Story), fetchedAt: moment });
export type Stories = Infer<typeof Stories>;

/** What is out now; it is gone after a day. */
export const storiesQuery = (brandId: string, accountId: number) =>
  recordQuery({ path: `${insightsPath(brandId, accountId)}/stories`, of: Stories });

const TOP_POSTS = 6;

/**
 * Asks for the first page only, with the highest reach on top, so there are at most six posts to
 * expect.
 */
export const topPostsQuery = (brandId: string, accountId: number, days: number) =>
  listQuery({
    path: `${insightsPath(brandId, accountId)}/posts`,
    params: { page: 1, per_page: TOP_POSTS, days, sort: "reach", direction: "desc" },
    of: PostResult,
    at: "posts",
  });

const Profile = record({
  name: text,
  username: text,
  followersCount: optional(number),
  mediaCount: optional(number),
  biography: text,
});

/** Another business's account. */
export const profileQuery = (brandId: string, accountId: number, username: string) =>
  recordQuery({ path: `${insightsPath(brandId, accountId)}/business-discovery`, params: { username }, of: Profile });

export interface HashtagSearch {
  hashtag: string;
  mode: "recent" | "top";
}

/**
 * `useEventBuzz` names this path as what a finished search refreshes, so the history has to be
 * fetched from the same one.
 */
export const hashtagPath = (brandId: string, accountId: number) => `${insightsPath(brandId, accountId)}/hashtag-media`;

/** The posts that were found under a hashtag so far. */
export const hashtagHistory = (brandId: string, accountId: number, { hashtag, mode }: HashtagSearch) =>
  pagedQuery({
    path: hashtagPath(brandId, accountId),
    params: { hashtag, mode },
    of: socialInsightsPost(mode),
    paging: "cursor",
  });

/** Looks for posts under a hashtag now. */
export async function findHashtagMedia(brandId: string, accountId: number, search: HashtagSearch, attempt: Attempt) {
  const answer = await apiClient.post(`${hashtagPath(brandId, accountId)}/refresh`, search, attempt);
  // The mode also fills in flags that are missing: a post found under "top" counts as seen there.
  return readAnswer(record({ items: list(socialInsightsPost(search.mode)) }), answer).items;
}
