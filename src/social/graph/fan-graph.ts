/*
 * Describes the fans and ties that the server sends, builds the queries for them, and does the
 * arithmetic of the network drawing. A fan's influence score sets the circle's radius, and on that
 * radius rest both the distances in `spreadOut` and the choice of names in `labelledFans`. The two
 * run in that order, as names can only be fitted once the circles have settled.
 */
import { field, flag, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { StatusTone } from "@/kit/badges/StatusPill";
import { labelWidth } from "@/kit/charts/label-layout";
import { graphPath, isInfluencerTier } from "./friend-groups";
import type { FriendGroup, GroupMember, InfluencerTier } from "./friend-groups";

/** In per cent; null where it isn't known. */
export const closenessOf = ({ avgStrength }: Pick<FriendGroup, "avgStrength">): number | null =>
  avgStrength === null ? null : Math.round(avgStrength * 100);

/** The member with the most ties to the others. */
export function hubOf(members: readonly GroupMember[]): GroupMember | undefined {
  // Members without a centrality are left out, since null would count as 0 in `Math.max`. If
  // nobody is left, the result is undefined.
  const known = members.filter(({ centrality }) => centrality !== null);
  const most = Math.max(...known.map(({ centrality }) => centrality!));
  return known.find(({ centrality }) => centrality === most);
}

export const TIER_TONES: Record<InfluencerTier, StatusTone> = {
  macro: "peach",
  mid: "lavender",
  micro: "mint",
  nano: "neutral",
};

/**
 * An unknown tier becomes null, so that `TIER_TONES` is never asked for a key it lacks.
 */
const tier = field((value) => (isInfluencerTier(value) ? value : null));

const GraphFan = record({
  id: number,
  platform: text,
  username: text,
  name: text,
  profilePictureUrl: text,
  followerCount: optional(number),
  isVerified: flag,
  followsAccount: optional(flag),
  accountFollowsUser: optional(flag),
  isTicketBuyer: flag,
  tier,
  influenceScore: optional(number),
});
export type GraphFan = Infer<typeof GraphFan>;

export const influencersQuery = (brandId: string, accountId: number) =>
  pagedQuery({
    path: `${graphPath(brandId)}/influencers`,
    params: { account_id: accountId },
    of: GraphFan,
    toParams: (usual) => ({ ...usual, tier: usual.tier === "all" ? undefined : usual.tier }),
  });

const reason = oneOf("unknown", "tagged", "co_commented");

const FanTie = record({ source: number, target: number, reason, strength: number });
export type FanTie = Infer<typeof FanTie>;

export const FanNetwork = record({ nodes: list(GraphFan), edges: list(FanTie) });
export type FanNetwork = Infer<typeof FanNetwork>;

export const fanNetworkQuery = (brandId: string, accountId: number) =>
  recordQuery({ path: `${graphPath(brandId)}/network`, params: { account_id: accountId }, of: FanNetwork });

export const nodeLabel = ({ id, username, name }: Pick<GraphFan, "id" | "username" | "name">): string =>
  username ? `@${username}` : name || `#${id}`;

/**
 * Between 6 and 18: a score of 0.5 gives 12, scores beyond 0 and 1 are cut off, and an unknown
 * score counts as 0.
 */
export const nodeRadius = ({ influenceScore }: Pick<GraphFan, "influenceScore">): number =>
  6 + 12 * Math.min(1, Math.max(0, influenceScore ?? 0));

interface Place {
  x: number;
  y: number;
}

/**
 * The gap between the rims, not the centres: two of the smallest circles end up 6 + 6 + 18 = 30
 * apart.
 */
const ROOM_FOR_TIES = 18;

/** Moves circles apart that stand so close that the tie between them couldn't be seen. */
export function spreadOut(
  fans: readonly Pick<GraphFan, "id" | "influenceScore">[],
  places: ReadonlyMap<number, Place>,
): Map<number, Place> {
  // Copies each place, so the moves below don't touch the caller's map. Every fan must have a
  // place in it.
  const circles = fans.map((fan) => ({ id: fan.id, radius: nodeRadius(fan), ...places.get(fan.id)! }));
  for (let round = 0; round < 30; round += 1)
    for (let i = 0; i < circles.length; i += 1)
      for (let j = i + 1; j < circles.length; j += 1) {
        const [a, b] = [circles[i]!, circles[j]!];
        const dx = b.x - a.x;
        const dy = b.y - a.y;
        const wanted = a.radius + b.radius + ROOM_FOR_TIES;
        const square = dx * dx + dy * dy;
        // Compares squares, so the root is only taken for pairs that have to move. As a move may
        // push a circle towards a third one, all pairs are gone through again, up to 30 times.
        if (square >= wanted * wanted) continue;
        // Each circle takes half of what is lacking. At a distance of 20 where 30 is wanted, the
        // share is (1.5 - 1) / 2 = 0.25, so both move by 5.
        const share = (wanted / (Math.sqrt(square) || 1) - 1) / 2;
        a.x -= dx * share;
        a.y -= dy * share;
        b.x += dx * share;
        b.y += dy * share;
      }
  return new Map(circles.map(({ id, x, y }) => [id, { x, y }]));
}

/** How far below a fan's circle the name stands. */
export const LABEL_DROP = 12;

/** The fans whose names have room beneath them in the drawing, the most influential first. */
export function labelledFans(
  fans: readonly Pick<GraphFan, "id" | "username" | "name" | "influenceScore">[],
  places: ReadonlyMap<number, Place>,
): Set<number> {
  const drawn = fans.map((fan) => {
    const { x, y } = places.get(fan.id)!;
    const radius = nodeRadius(fan);
    return {
      id: fan.id,
      x,
      y,
      radius,
      textY: y + radius + LABEL_DROP,
      half: labelWidth(nodeLabel(fan)) / 2,
    };
  });
  const named: typeof drawn = [];
  // Larger circles choose first, and a name once placed is never taken back for a later one.
  for (const fan of drawn.toSorted((a, b) => b.radius - a.radius)) {
    // Whether a box around the given point stays clear of this fan's name; being far enough apart
    // on one axis will do. A name with half a width of 30 at x 100 clears a circle of radius 10 at
    // x 150, as 50 is more than 40.
    const isClear = (x: number, y: number, width: number, height: number) =>
      Math.abs(x - fan.x) > width + fan.half || Math.abs(y - fan.textY) > height;
    if (
      drawn.every(({ id, x, y, radius }) => id === fan.id || isClear(x, y, radius, radius + 6)) &&
      named.every(({ x, textY, half }) => isClear(x, textY, half, 14))
    )
      named.push(fan);
  }
  return new Set(named.map(({ id }) => id));
}
