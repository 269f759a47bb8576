import { useQuery } from "@tanstack/react-query";
import { isAtWork } from "@/kernel/api/at-work";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, wholeQuery } from "@/kernel/cache/queries";

/** How far a fan's own words reach, from the largest down. Their names stand in the `socialGraph` catalogue. */
export const INFLUENCER_TIERS = ["macro", "mid", "micro", "nano"] as const;
export type InfluencerTier = (typeof INFLUENCER_TIERS)[number];

export const isInfluencerTier = (value: unknown): value is InfluencerTier =>
  INFLUENCER_TIERS.some((tier) => tier === value);

export const graphPath = (brandId: string) => `brand/${brandId}/social/graph`;

/** One search for the fans of an account who belong together. */
export const GraphAnalysis = record({ id, accountId: number, status: text, phase: text });
export type GraphAnalysis = Infer<typeof GraphAnalysis>;

export function stageOf(analysis: Pick<GraphAnalysis, "status"> | undefined) {
  if (!analysis) return "none";
  if (analysis.status === "failed") return "failed";
  return isAtWork(analysis.status) ? "running" : "ready";
}

/** The latest comes first. */
export const analysesQuery = (brandId: string, accountId: number) =>
  listQuery({ path: `${graphPath(brandId)}/analyses`, params: { account_id: accountId }, of: GraphAnalysis });

const GroupMember = record({
  socialUserId: number,
  username: text,
  name: text,
  profilePictureUrl: text,
  centrality: optional(number),
  customerId: optional(number),
});
export type GroupMember = Infer<typeof GroupMember>;

/** Fans who tag each other or comment together. */
export const FriendGroup = record({
  id: number,
  label: text,
  size: number,
  avgStrength: optional(number),
  members: list(GroupMember),
});
export type FriendGroup = Infer<typeof FriendGroup>;

export const friendGroupsQuery = (brandId: string, analysisId: string) =>
  pagedQuery({ path: `${graphPath(brandId)}/analyses/${analysisId}/groups`, of: FriendGroup });

/** All of them, to be chosen from by name. */
export const allFriendGroupsQuery = (brandId: string, analysisId: string) =>
  wholeQuery(friendGroupsQuery(brandId, analysisId));

/** The latest finished search, whose groups can be chosen from; null without one. */
export const useCurrentAnalysis = (brandId: string, accountId: number | null) =>
  useQuery({
    ...analysesQuery(brandId, accountId ?? 0),
    enabled: !!accountId,
    select: (analyses) => analyses.find((each) => stageOf(each) === "ready") ?? null,
  });
