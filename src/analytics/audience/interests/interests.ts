/*
 * Decides which interest records a section shows and counts records by category. The browser
 * filters first, so `categoriesOf` counts only what is left.
 */
import { groupBy } from "@/kit/values/group-by";
import type { AudienceInterestRecord, AudienceSection } from "../audience-service";

type Interest = Pick<AudienceInterestRecord, "category" | "count">;

/**
 * Compared exactly, capitals included. Likes leave these out; music shows nothing else.
 */
const MUSIC_CATEGORIES = ["Musician/Band", "Musician", "Record Label", "Music Genre"];

/**
 * Stands in one list with real categories, so it must not equal one.
 */
export const ALL_CATEGORIES = "_all";

/** Which records a section shows: those that enough buyers share. */
export const belongsTo: Record<AudienceSection, (interest: Interest) => boolean> = {
  likes: ({ count, category }) => count >= 100 && !!category && !MUSIC_CATEGORIES.includes(category),
  music: ({ count, category }) => count >= 40 && MUSIC_CATEGORIES.includes(category),
  streaming: ({ count }) => count >= 50,
};

/** The largest first; among equals, "all" comes last. */
export const categoriesOf = (interests: readonly Interest[]) =>
  groupBy(interests, ({ category }) => category)
    .map(([key, same]) => ({ key, count: same.length }))
    .concat({ key: ALL_CATEGORIES, count: interests.length })
    .sort((a, b) => b.count - a.count);
