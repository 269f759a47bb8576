import type { TFunction } from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { idOrNull, listOrNone, textOr, textOrNull } from "@/kernel/api/fallback-fields";
import { readList, readRecord, toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { contentOf, dictionary, field, number, oneOf, optional, parse, readSaved } from "@/kernel/api/record";
import { record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { readDate } from "@/kernel/format/dates";
import { isContentJobId } from "../plans/content-assistant";
import { PostSales } from "../posts/post-sales";

export const PUBLISHING_INTENTS = ["general", "announce", "presale", "lineup", "last_chance"] as const;
export type PublishingIntent = (typeof PUBLISHING_INTENTS)[number];

/** The steps of a post on its way out. */
const LEAVING = ["processing_container", "awaiting_container", "publishing"];
export const isLeaving = ({ status }: { status: string }): boolean => LEAVING.includes(status);

/** Before it has gone out, or been cancelled. */
export const canEdit = ({ status }: { status: string }): boolean =>
  ["draft", "pending_approval", "scheduled", "failed", "paused"].includes(status);

const SOON_MS = 4000;
const HOUR_MS = 3_600_000;

/** After how long posts are read again: soon while one is on its way, else once the next one is due. */
export function nextLookIn(posts: readonly { status: string; scheduledAt: string | null }[]): number | false {
  if (posts.some(isLeaving)) return SOON_MS;
  const due = posts.flatMap(({ status, scheduledAt }) =>
    status === "scheduled" ? (readDate(scheduledAt, "UTC")?.getTime() ?? []) : [],
  );
  return due.length > 0 && Math.min(Math.max(Math.min(...due) - Date.now(), SOON_MS), HOUR_MS);
}

const truthy = field((value) => !!value);

const PostMedia = record({ url: text, type: oneOf("image", "video") });
export type PostMedia = Infer<typeof PostMedia>;

export interface SocialPostPayload {
  caption: string;
  media: PostMedia[];
  coverUrl?: string;
  shareToFeed?: boolean;
  collaborators?: string[];
}

const isText = (value: unknown): value is string => typeof value === "string";

const Payload = field((value): SocialPostPayload => {
  const { caption, media, cover_url, share_to_feed, collaborators } = readRecord(value);
  return {
    caption: isText(caption) ? caption : "",
    media: parse(listOrNone(PostMedia), media).filter(({ url }) => url),
    ...(isText(cover_url) && cover_url && { coverUrl: cover_url }),
    ...(share_to_feed !== undefined && { shareToFeed: !!share_to_feed }),
    ...(Array.isArray(collaborators) && { collaborators: collaborators.filter(isText) }),
  };
});

const Sent = record({
  id: number,
  brandId: number,
  accountId: number,
  platform: textOr("instagram"),
  eventId: idOrNull,
  seriesId: idOrNull,
  eventName: optional(text),
  seriesName: optional(text),
  publishingIntent: oneOf(...PUBLISHING_INTENTS),
  composerGroupId: textOrNull,
  mediaKind: textOr("photo"),
  payload: Payload,
  status: textOr("draft"),
  scheduledAt: optional(text),
  publishedAt: optional(text),
  errorCode: optional(text),
  errorMessage: optional(text),
  attempts: number,
  createdByCustomerId: idOrNull,
  approvedByCustomerId: idOrNull,
  lockVersion: field((value) => toPositiveSafeInteger(value) ?? 1),
  aiGenerated: truthy,
  contentJobId: optional(text),
  shortLinkId: idOrNull,
  sales: optional(PostSales),
  createdAt: text,
  updatedAt: text,
});

/** A post of one account. The assistant counts as its writer only where the post names its job. */
export const SocialPost = field((value) => {
  const post = parse(Sent, value);
  const contentJobId = post.aiGenerated && isContentJobId(post.contentJobId) ? post.contentJobId : null;
  return { ...post, aiGenerated: contentJobId !== null, contentJobId };
});
export type SocialPost = Infer<typeof SocialPost>;

export const publishingPath = (brandId: string) => `brand/${brandId}/social/publishing`;
export const postsPath = (brandId: string) => `${publishingPath(brandId)}/posts`;
/** What changing a post changes: an event update counts the posts that it holds back. */
export const changedByPost = (brandId: string) => ({
  path: [publishingPath(brandId), `brand/${brandId}/social/event-updates`],
});
export const postsQuery = (brandId: string) => pagedQuery({ path: postsPath(brandId), of: SocialPost });

/** The posts in each state, out of what a page says beside its rows. */
export const readCounts = (meta: Record<string, unknown> = {}) => parse(dictionary(number), meta.counts);

/** What the queue can be narrowed to, with the states that each chip counts; "" stands for all. */
export const QUEUE_CHIPS = {
  "": "all",
  draft: "drafts",
  pending_approval: "pendingApproval",
  scheduled: "scheduled",
  published: "published",
  failed: "failed",
} as const;

export function chipCount(chip: string, counts: Record<string, number>): number {
  const isCounted = (status: string) => !chip || status === chip || (chip === "scheduled" && isLeaving({ status }));
  return Object.entries(counts).reduce((total, [status, count]) => total + (isCounted(status) ? count : 0), 0);
}

/** What a post is for: "Winter Lights · Presale". Nothing for a general one of the brand itself. */
export function contextOf(post: SocialPost, t: TFunction<"socialPublish">): string | null {
  const { eventId, eventName, seriesId, seriesName, publishingIntent: intent } = post;
  const event = eventName || (eventId && t("queue.context.event"));
  const context = event || seriesName || (seriesId && t("queue.context.series"));
  if (!context && intent === "general") return null;
  return `${context || t("queue.context.brand")} · ${t(`composer.planning.intents.${intent}`)}`;
}

/** "draft" keeps it here, "schedule" lets it out at its time, "publish" at once. */
export type PostAction = "draft" | "schedule" | "publish";

export interface PostInput {
  mediaKind: string;
  payload: SocialPostPayload;
  action: PostAction;
  scheduledAt?: string | null;
  eventId?: number | null;
  seriesId?: number | null;
  publishingIntent?: PublishingIntent;
  aiGenerated?: boolean;
  contentJobId?: string;
  /** In place of a time: the next open posting time of each account. */
  schedule?: "next_slot";
}

/** Names the assistant's job in a post that it helped to write, and in no other. */
export function assistedAttribution({ aiGenerated, contentJobId }: Pick<PostInput, "aiGenerated" | "contentJobId">) {
  if (aiGenerated) {
    if (!isContentJobId(contentJobId))
      throw new Error("Assisted publishing input requires a verified Dozerev Uzarer job");
    return { ai_generated: true, content_job_id: contentJobId };
  }
  if (contentJobId !== undefined) throw new Error("Dozerev Uzarer source cannot be sent without assisted attribution");
  return aiGenerated === false ? { ai_generated: false } : {};
}

/** What isn't given isn't sent; a null is. */
export function postBody(target: { account_id: number } | { account_ids: number[] }, input: PostInput) {
  const { caption, media, coverUrl, shareToFeed, collaborators } = input.payload;
  return {
    ...target,
    media_kind: input.mediaKind,
    payload: { caption, media, cover_url: coverUrl, share_to_feed: shareToFeed, collaborators },
    action: input.action,
    scheduled_at: input.scheduledAt,
    event_id: input.eventId,
    series_id: input.seriesId,
    publishing_intent: input.publishingIntent,
    ...assistedAttribution(input),
    schedule: input.schedule,
  };
}

export type PostChange = "approve" | "publish" | "retry" | "cancel";

const versionOf = ({ lockVersion }: SocialPost) => ({ lock_version: lockVersion });

/** The post in an answer, or as it was to become where the answer brings none. */
const postIn = (answer: { data: unknown }, wanted: SocialPost): SocialPost => readSaved(SocialPost, answer, wanted);

export const PublishingService = {
  /** One post for each account. */
  async create(brandId: string, accountIds: number[], input: PostInput, attempt: Attempt): Promise<SocialPost[]> {
    const { data } = await apiClient.post(postsPath(brandId), postBody({ account_ids: accountIds }, input), attempt);
    const { items } = readRecord(contentOf(data));
    return readList(items).map((each) => parse(SocialPost, each));
  },
  update: async (brandId: string, post: SocialPost, input: PostInput, attempt: Attempt) => {
    const body = { ...postBody({ account_id: post.accountId }, input), ...versionOf(post) };
    return postIn(await apiClient.patch(`${postsPath(brandId)}/${post.id}`, body, attempt), post);
  },
  /** `moved` is the post at its new time. */
  move: async (brandId: string, moved: SocialPost, attempt: Attempt) => {
    const body = { scheduled_at: moved.scheduledAt, ...versionOf(moved) };
    return postIn(await apiClient.patch(`${postsPath(brandId)}/${moved.id}`, body, attempt), moved);
  },
  /** `changed` is the post as the change leaves it. */
  change: async (brandId: string, changed: SocialPost, change: PostChange, attempt: Attempt) =>
    postIn(await apiClient.post(`${postsPath(brandId)}/${changed.id}/${change}`, versionOf(changed), attempt), changed),
};
