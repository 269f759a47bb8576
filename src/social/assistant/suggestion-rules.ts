import { parseUtc } from "@/kit/values/parse-utc";
import type { AssistantSuggestion, DraftMedia } from "./assistant-suggestion";
import { takesMediaKind } from "../media-kinds";
import type { SocialAccount } from "../accounts/social-accounts";

export const isOpen = ({ status }: AssistantSuggestion): boolean => status === "pending" || status === "failed";

export const canApprove = (suggestion: AssistantSuggestion): boolean =>
  isOpen(suggestion) && suggestion.availableActions.includes("approve");

export const canEdit = (suggestion: AssistantSuggestion): boolean =>
  isOpen(suggestion) && suggestion.availableActions.includes("edit") && suggestion.editableFields?.length !== 0;

/** What a post with these files is to a network. */
export function mediaKindOf(media: readonly Pick<DraftMedia, "kind">[]): string {
  if (media.length > 1) return "carousel";
  return { image: "photo", video: "video" }[media[0]?.kind ?? ""] ?? (media.length ? "photo" : "text");
}

type Account = { id: number; platform: string };

/** A post that one of its networks won't take without a photo or video. */
export function needsImage({ payload, needsMedia }: AssistantSuggestion, accounts: readonly Account[]): boolean {
  if (payload.kind !== "post" || payload.post.media.length) return false;
  const chosen = accounts.filter(({ id }) => payload.post.accountIds.includes(id));
  return needsMedia || chosen.some(({ platform }) => !takesMediaKind(platform, "text"));
}

/** Whether an owner or admin still looks at the post when somebody else has approved it. */
export const needsManager = ({ payload }: AssistantSuggestion, accounts: readonly SocialAccount[]): boolean =>
  payload.kind === "post" &&
  accounts.some(({ id, requiresApproval }) => requiresApproval && payload.post.accountIds.includes(id));

/** No time, or one that has passed: an approval sends the post out. */
export const goesOutNow = ({ payload }: AssistantSuggestion, now = Date.now()): boolean =>
  payload.kind === "post" && !(payload.post.scheduledAt && parseUtc(payload.post.scheduledAt).getTime() > now);

/** A post of an event that no event update has asked for. */
export const isPromotional = ({ payload }: AssistantSuggestion): boolean =>
  payload.kind === "post" && payload.post.eventUpdateId === null;

/** Where one sees what a suggestion is about, or what came of it: a section, its query and the link's words. */
export function subjectOf({ payload, accountId, appliedRef, status }: AssistantSuggestion) {
  const [item_id, another] = appliedRef.publishingItemIds;
  // An address names one post; several stand in the list.
  if (item_id) return { section: "publish", query: another ? {} : { item_id }, label: "seePost" } as const;
  if (payload.kind === "flow" && status === "applied")
    return { section: "workflows", query: {}, label: "seeFlows" } as const;
  const reply = payload.kind === "reply" ? payload.reply : undefined;
  const comment_id = payload.kind === "hide_comment" ? payload.hideComment.commentId : reply?.commentId;
  if (comment_id && accountId)
    return { section: "comments", query: { account_id: accountId, comment_id }, label: "seeComment" } as const;
  const thread_id = reply?.threadId;
  return thread_id ? ({ section: "inbox", query: { thread_id }, label: "seeConversation" } as const) : undefined;
}
