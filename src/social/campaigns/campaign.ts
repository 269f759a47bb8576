/*
 * Describes campaigns, the comments they can target and the conversions they bring, and builds the
 * paths and queries that fetch them. Answers from the server pass through the records here, which
 * put defaults in place of missing or unknown values. Target criteria have a pair of their own,
 * `readTargetCriteria` and `targetCriteriaBody`, that translate between the server's names and the
 * ones used here. The functions at the end work out figures from rows that are already loaded.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, flag, id, number, oneOf, optional, parse, readAnswer } from "@/kernel/api/record";
import { record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { isInfluencerTier, type InfluencerTier } from "../graph/friend-groups";

/**
 * An unknown status is read as "draft", the first entry here; `sentStatus` on the campaign tells
 * such a case from a real draft.
 */
export const CAMPAIGN_STATUSES = ["draft", "queued", "running", "paused", "completed", "failed", "cancelled"] as const;
export type CampaignStatus = (typeof CAMPAIGN_STATUSES)[number];

/** Whom a campaign messages. */
export const CAMPAIGN_TYPES = [
  "bulk_post",
  "bulk_comments",
  "friend_group",
  "influencer_outreach",
  "fomo",
  "smart_segment",
] as const;
export type CampaignType = (typeof CAMPAIGN_TYPES)[number];

/** Holds only what is set. */
export interface TargetCriteria {
  mediaId?: number;
  keyword?: string;
  commentIds?: number[];
  groupIds?: number[];
  tiers?: InfluencerTier[];
  minComments?: number;
  purchased?: boolean;
  excludeCustomers?: boolean;
}

/**
 * Drops undefined and empty text only. `false`, 0 and empty lists stay, since `purchased: false`
 * says something other than no `purchased` at all.
 */
const withoutGaps = <Values extends object>(values: Values): Partial<Values> =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined && value !== "")) as Values;

/**
 * Accepts anything the server may send and keeps just the parts that have the expected form. `{
 * media_id: 4, filters: { keyword: "" } }` becomes `{ mediaId: 4 }`.
 */
export function readTargetCriteria(value: unknown): TargetCriteria {
  const sent = readRecord(value);
  // The keyword lies one level deeper than the other criteria, under `filters`;
  // `targetCriteriaBody` puts it back there.
  const keyword = readRecord(sent.filters).keyword;
  // Entries that aren't finite numbers are left out one by one, so `[3, "x"]` gives `[3]`.
  // Something that isn't a list gives undefined, and the key disappears.
  const ids = (given: unknown) =>
    Array.isArray(given) ? given.map(toFiniteNumber).filter((each) => each !== null) : undefined;
  // Only real booleans count. A text such as "yes" is treated as not set rather than as true.
  const choice = (given: unknown) => (typeof given === "boolean" ? given : undefined);
  return withoutGaps({
    mediaId: toFiniteNumber(sent.media_id) ?? undefined,
    keyword: typeof keyword === "string" ? keyword : undefined,
    commentIds: ids(sent.comment_ids),
    groupIds: ids(sent.group_ids),
    tiers: Array.isArray(sent.tiers) ? readList(sent.tiers).filter(isInfluencerTier) : undefined,
    minComments: toFiniteNumber(sent.min_comments) ?? undefined,
    purchased: choice(sent.purchased),
    excludeCustomers: choice(sent.exclude_customers),
  });
}

/**
 * The way back from `readTargetCriteria`. An empty keyword leaves out `filters` as a whole, so no
 * empty object is sent.
 */
export const targetCriteriaBody = (criteria: TargetCriteria) =>
  withoutGaps({
    media_id: criteria.mediaId,
    filters: criteria.keyword ? { keyword: criteria.keyword } : undefined,
    comment_ids: criteria.commentIds,
    group_ids: criteria.groupIds,
    tiers: criteria.tiers,
    min_comments: criteria.minComments,
    purchased: criteria.purchased,
    exclude_customers: criteria.excludeCustomers,
  });

/**
 * The fields as the server sends them, before `sentStatus` is added. `SocialCampaign` wraps this
 * record and is the one to read campaigns with.
 */
const Sent = record({
  id: number,
  brandId: number,
  accountId: number,
  platform: textOr("instagram"),
  eventId: optional(number),
  name: text,
  campaignType: oneOf(...CAMPAIGN_TYPES),
  templateId: optional(number),
  status: oneOf(...CAMPAIGN_STATUSES),
  messageTemplate: text,
  targetCriteria: field(readTargetCriteria),
  totalRecipients: number,
  sentCount: number,
  failedCount: number,
  skippedCount: number,
  clicksCount: number,
  ordersCount: number,
  shortLinkId: optional(number),
  scheduledAt: optional(text),
  startedAt: optional(text),
  completedAt: optional(text),
  createdByCustomerId: optional(number),
  lockVersion: numberOr(1),
  createdAt: text,
  updatedAt: text,
});

/** One message to many fans. */
export const SocialCampaign = field((value) => {
  // The raw `value` is needed a second time below, because after parsing an unknown status has
  // already turned into "draft". With "archived" the result has `status` "draft" and `sentStatus`
  // "archived"; without any sent status both are the same.
  const campaign = parse(Sent, value);
  /** The server's own word: what `status` doesn't know counts as a draft there, and must not be started. */
  return { ...campaign, sentStatus: readText(readRecord(value).status) || campaign.status };
});
export type SocialCampaign = Infer<typeof SocialCampaign>;

/**
 * A queued campaign counts although it may not have sent anything yet; a paused one doesn't.
 */
export const isInFlight = ({ status }: Pick<SocialCampaign, "status">): boolean =>
  status === "queued" || status === "running";

export const campaignsPath = (brandId: string) => `brand/${brandId}/social/campaigns`;

export const campaignsQuery = (brandId: string) => pagedQuery({ path: campaignsPath(brandId), of: SocialCampaign });

/** A list of one, so that what is changed in the lists shows here too. */
export const campaignQuery = (brandId: string, campaignId: number) => {
  // Lies below `campaignsPath`, so a refresh or change that goes by that path can find this entry
  // too.
  const path = `${campaignsPath(brandId)}/${campaignId}`;
  return queryOptions({
    queryKey: [...keyOfPath(path), "opened"],
    // The single campaign is wrapped in a list, so readers have to take the first element. The
    // signal lets the request be aborted when the query is cancelled.
    queryFn: async ({ signal }) => [readAnswer(SocialCampaign, await apiClient.get(path, { signal }))],
  });
};

/** Texts for the ids, as a change of a campaign goes through all cached lists below its path by their numbers. */
export const CampaignComment = record({
  id,
  socialUserId: optional(number),
  username: text,
  text,
  likeCount: optional(number),
  commentedAt: text,
  isDmWindowOpen: flag,
});
export type CampaignComment = Infer<typeof CampaignComment>;

export const campaignCommentsQuery = (brandId: string, postId: string) =>
  pagedQuery({ path: `${campaignsPath(brandId)}/media/${postId}/comments`, of: CampaignComment });

/** What a fan did with the link of a campaign. */
export const CampaignConversion = record({
  id,
  fanUsername: text,
  fanName: text,
  occurredAt: text,
  /** In the currency's main unit. */
  valueAmount: optional(number),
  currency: text,
  conversionType: oneOf("click", "registration", "purchase"),
});
export type CampaignConversion = Infer<typeof CampaignConversion>;

/**
 * The rows are conversions although the path ends in `recipients`: one fan can appear in several
 * of them.
 */
export const conversionsQuery = (brandId: string, campaignId: number) =>
  pagedQuery({ path: `${campaignsPath(brandId)}/${campaignId}/recipients`, of: CampaignConversion });

/** What the chosen comments come to; those whose page isn't loaded don't count. */
export function summariseComments(loaded: readonly CampaignComment[], chosen: readonly number[]) {
  // The ids of comments are texts and the chosen ones numbers, so without `Number` nothing would
  // match.
  const comments = loaded.filter((comment) => chosen.includes(Number(comment.id)));
  // Two comments count as one fan when they share the user id or, failing that, the username. A
  // comment with neither stands for a fan of its own, by its id.
  const fanOf = ({ socialUserId, username, id: own }: CampaignComment) => socialUserId ?? (username || own);
  const uniqueFans = new Set(comments.map(fanOf)).size;
  // One open window among a fan's chosen comments makes that fan reachable. As these fans are a
  // part of the unique ones, the difference returned below can't be negative.
  const reachableFans = new Set(comments.filter((comment) => comment.isDmWindowOpen).map(fanOf)).size;
  return {
    selectedComments: comments.length,
    uniqueFans,
    reachableFans,
    unreachableFans: uniqueFans - reachableFans,
  };
}

/**
 * Adds up just the rows that are passed in, and gives zeros for an empty list. `active` counts
 * campaigns in flight, the other figures are sums over all rows whatever their status.
 */
export function campaignTotals(rows: readonly SocialCampaign[]) {
  const sum = (name: "sentCount" | "clicksCount" | "ordersCount") => rows.reduce((total, row) => total + row[name], 0);
  return {
    active: rows.filter(isInFlight).length,
    sent: sum("sentCount"),
    clicks: sum("clicksCount"),
    orders: sum("ordersCount"),
  };
}
