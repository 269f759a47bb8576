/*
 * Finds out which fans under an account's posts belong together, and how far each fan reaches.
 * `analyse` stores a queued row and returns it at once, while timers on the world's clock move it
 * through its phases. The groups are worked out only when it completes, from the comments as they
 * are then, and point back to it by `analysis_id`. The seeded groups come from the seeded analysis
 * in the same way.
 */
import { SECOND } from "../../clock.ts";
import { groupBy, sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts, ACCOUNTS } from "../network/accounts.ts";
import { comments } from "../network/comments.ts";
import { fans, type FanRow } from "../network/fans.ts";

/**
 * `phase` is set only while the analysis runs: it is null in the queue and again at the end.
 * `completed_at` is also filled in when the analysis has failed.
 */
export interface AnalysisRow {
  id: string;
  brandId: string;
  account_id: number;
  status: "queued" | "running" | "completed" | "failed";
  phase: (typeof PHASES)[number] | null;
  started_at: string;
  completed_at: string | null;
}

const PHASES = ["reading", "connecting", "grouping"] as const;

/**
 * A pair of fans has one tie. `source` is merely the one who comes first in `fanIds`, and "tagged"
 * doesn't tell which of the two tagged the other.
 */
export interface Tie {
  source: number;
  target: number;
  reason: "tagged" | "co_commented";
  /** From 0 to 1. */
  strength: number;
}

/** Fans who are to be found under the same posts. */
export interface FriendGroupRow {
  id: string;
  brandId: string;
  analysis_id: number;
  /**
   * Null for groups of fewer than four fans.
   */
  label: string | null;
  fanIds: number[];
  ties: Tie[];
}

/**
 * Hidden comments count neither for the groups nor for the account's fans.
 */
const commentsOn = (world: World, accountId: number) =>
  comments(world).all(({ account_id, is_hidden }) => account_id === accountId && !is_hidden);

export function fansOf(world: World, accountId: number): FanRow[] {
  const ids = new Set(commentsOn(world, accountId).map(({ social_user_id }) => social_user_id));
  return fans(world).all(({ id }) => ids.has(Number(id)));
}

/** Everybody belongs to the group of the latest post where they met somebody. */
function findGroups(world: World, accountId: number): Pick<FriendGroupRow, "fanIds" | "ties">[] {
  const own = commentsOn(world, accountId);
  // Holds the comments of each fan; `seen` reduces them to distinct posts, so three comments under
  // one post count once.
  const postsOf = groupBy(own, ({ social_user_id }) => social_user_id);
  const seen = (fan: number) => new Set(postsOf.get(fan)!.map(({ post_id }) => post_id));
  const tags = (one: number, other: number) =>
    postsOf.get(one)!.some(({ text }) => text.includes(`@${fans(world).find(other)!.username}`));
  const grouped = new Set<number>();
  return [...groupBy(own, ({ post_id }) => post_id).values()].toReversed().flatMap((met) => {
    // Fans who already have a group are left out. If A and B met under the latest post, and B and
    // C under the one before, then A and B form a group and C is alone there.
    const fanIds = [...new Set(met.map(({ social_user_id }) => social_user_id))].filter((fan) => !grouped.has(fan));
    // Somebody left alone isn't marked as grouped and may still join a group at an earlier post.
    if (fanIds.length < 2) return [];
    for (const fan of fanIds) grouped.add(fan);
    // Pairs each fan with those after them, so four fans give six ties.
    const ties = fanIds.flatMap((source, place) =>
      fanIds.slice(place + 1).map((target): Tie => {
        const [one, other] = [seen(source), seen(target)];
        const isTagged = tags(source, target) || tags(target, source);
        const shared = [...one].filter((post) => other.has(post)).length;
        // Shared posts divided by all posts of the two. With three and two posts, one of them
        // shared, that is 1 / (3 + 2 - 1) = 0.25. Both fans met under the current post, so
        // `shared` is at least 1 and the divisor can't be zero.
        const strength = shared / (one.size + other.size - shared);
        return { source, target, reason: isTagged ? "tagged" : "co_commented", strength };
      }),
    );
    return [{ fanIds, ties }];
  });
}

/** How closely a fan is tied to the rest of the group. */
export const centralityOf = ({ ties, fanIds }: FriendGroupRow, fan: number): number =>
  sum(ties, ({ source, target, strength }) => (source === fan || target === fan ? strength : 0)) / (fanIds.length - 1);

function labelOf(world: World, group: FriendGroupRow): string | null {
  if (group.fanIds.length < 4) return null;
  // The centre is the fan with the highest average tie: strengths of 1, 0.5 and 0.3 give 1.8 / 3 =
  // 0.6. If two are equal, the one earlier in `fanIds` is taken.
  const [hub] = group.fanIds.toSorted((a, b) => centralityOf(group, b) - centralityOf(group, a));
  return `Friends of @${fans(world).find(hub)!.username}`;
}

const newGroups = (world: World, { id, brandId, account_id }: AnalysisRow) =>
  findGroups(world, account_id).map((found) => {
    // `labelOf` needs a whole row, so the group is first made without a label and with an empty
    // id. The seeded table writes its own ids over it.
    const group = { id: "", brandId, analysis_id: Number(id), label: null, ...found };
    return { ...group, label: labelOf(world, group) };
  });

const newAnalysis = (brandId: string, account_id: number, at: Date | number): Omit<AnalysisRow, "id"> => ({
  brandId,
  account_id,
  status: "queued",
  phase: null,
  started_at: toApiTime(at),
  completed_at: null,
});

export const analyses = table<AnalysisRow>((world) => {
  const at = toApiTime(world.startedAt);
  // The order matters: the completed analysis gets id "1", under which `friendGroups` looks it up,
  // and the failed one gets "2".
  const seeded = { instagram: "completed", event: "failed" } as const;
  return Object.entries(seeded).map(([account, status], place) => ({
    ...newAnalysis("10", Number(ACCOUNTS[account as keyof typeof seeded]), world.startedAt),
    id: String(place + 1),
    status,
    completed_at: at,
  }));
});

export const friendGroups = table<FriendGroupRow>((world) =>
  newGroups(world, analyses(world).find("1")!).map((group, place) => ({ ...group, id: String(place + 1) })),
);

export function analyse(world: World, brandId: string, accountId: number): AnalysisRow {
  // The timers below change this same object as time goes on.
  const row = analyses(world).create(newAnalysis(brandId, accountId, world.now()));
  // The phases begin after 2, 8 and 14 seconds, and the analysis ends after 20.
  for (const [place, phase] of PHASES.entries())
    world.clock.after((place * 6 + 2) * SECOND, () => Object.assign(row, { status: "running", phase }));
  world.clock.after(20 * SECOND, () => {
    // An account that was signed out meanwhile can't be read.
    const isOn = accounts(world).find(accountId)?.status === "active";
    const completed_at = toApiTime(world.now());
    Object.assign(row, { status: isOn ? "completed" : "failed", phase: null, completed_at });
    // A failed analysis leaves no groups behind.
    if (isOn) for (const group of newGroups(world, row)) friendGroups(world).create(group);
  });
  return row;
}

/**
 * Must run from the largest to the smallest, because `tierOf` takes the first limit that is
 * reached: 25,000 followers miss macro and stop at mid. Below 2,000, or with an unknown count,
 * there is no tier.
 */
const TIERS = { macro: 100_000, mid: 20_000, micro: 3300, nano: 2000 };

/** How far a fan's own words reach. */
export const tierOf = ({ follower_count }: FanRow): string | null =>
  Object.entries(TIERS).find(([, least]) => (follower_count ?? 0) >= least)?.[0] ?? null;

/**
 * Grows with the number of digits: 999 followers give 0.6 and 99,999 give 1, and more than that
 * goes beyond 1. An unknown count gives 0.
 */
export const influenceOf = ({ follower_count }: FanRow): number => Math.log10((follower_count ?? 0) + 1) / 5;
