import { withEdits, type Undivided } from "@/kernel/form/form-values";
import { readDate } from "@/kernel/format/dates";
import { asMomentText } from "@/kit/date-picker/date-values";
import { isMediaKind, takesMediaKind, type MediaKind } from "../../media-kinds";
import type { PostAction, PostInput, PostMedia, PublishingIntent, SocialPost } from "../social-post";

export const MOST_ACCOUNTS = 10;
export const LONGEST_CAPTION = 2200;
const MOST_COLLABORATORS = 3;

/** What the composer's fields hold. */
export interface ComposerValues {
  accountIds: number[];
  mediaKind: MediaKind;
  media: PostMedia[];
  coverUrl: string;
  shareToFeed: boolean;
  caption: string;
  collaborators: string[];
  context: "brand" | "event" | "series";
  eventId: string;
  seriesId: string;
  intent: PublishingIntent;
  schedule: "now" | "next_slot" | "pick";
  /** What the user's own clock will show. */
  scheduledAt: string;
  /** The assistant's job that wrote the caption. */
  contentJobId: string;
  /** Of the post that was opened. */
  lockVersion?: number;
}

/** What is one choice, and never mixed from two people's. */
const UNDIVIDED: Undivided<ComposerValues> = [
  ["mediaKind", "media", "coverUrl"],
  ["caption", "contentJobId"],
  ["context", "eventId", "seriesId"],
  ["schedule", "scheduledAt"],
];

/** What the user has changed, over the post as a colleague has left it. */
export const overTheirs = (theirs: ComposerValues, before: ComposerValues, own: ComposerValues): ComposerValues =>
  withEdits(theirs, before, own, UNDIVIDED);

const BLANK: ComposerValues = {
  accountIds: [],
  mediaKind: "photo",
  media: [],
  coverUrl: "",
  shareToFeed: true,
  caption: "",
  collaborators: [],
  context: "brand",
  eventId: "",
  seriesId: "",
  intent: "general",
  schedule: "pick",
  scheduledAt: "",
  contentJobId: "",
};

/** A moment of the server as a clock's time here. */
export function toClockTime(moment: string | null): string {
  const date = readDate(moment, "UTC");
  return date ? asMomentText(date) : "";
}

export const newPostValues = (given: Partial<ComposerValues> = {}): ComposerValues => ({ ...BLANK, ...given });

export function valuesOfPost(post: SocialPost): ComposerValues {
  const { payload, eventId, seriesId, mediaKind } = post;
  const isAhead = !!post.scheduledAt && readDate(post.scheduledAt, "UTC")! > new Date();
  return {
    accountIds: [post.accountId],
    mediaKind: isMediaKind(mediaKind) ? mediaKind : "photo",
    media: payload.media,
    coverUrl: payload.coverUrl ?? "",
    shareToFeed: payload.shareToFeed ?? true,
    caption: payload.caption,
    collaborators: payload.collaborators ?? [],
    context: eventId ? "event" : seriesId ? "series" : "brand",
    eventId: eventId ? String(eventId) : "",
    seriesId: seriesId ? String(seriesId) : "",
    intent: post.publishingIntent,
    schedule: post.status === "pending_approval" && !post.scheduledAt ? "now" : "pick",
    scheduledAt: isAhead ? toClockTime(post.scheduledAt) : "",
    contentJobId: post.contentJobId ?? "",
    lockVersion: post.lockVersion,
  };
}

export const hasCover = (kind: MediaKind) => kind === "video" || kind === "reel";

interface Account {
  id: number;
  platform: string;
}

/** Instagram alone names others as authors too. */
export const hasCollaborators = ({ mediaKind, accountIds }: ComposerValues, accounts: readonly Account[]) =>
  mediaKind !== "text" &&
  mediaKind !== "story" &&
  accounts.some(({ id, platform }) => platform === "instagram" && accountIds.includes(id));

export function toPostInput(values: ComposerValues, action: PostAction, accounts: readonly Account[]): PostInput {
  const { mediaKind: kind, media, caption, context, schedule, scheduledAt, contentJobId } = values;
  return {
    mediaKind: kind,
    payload: {
      caption,
      media,
      ...(hasCover(kind) && values.coverUrl && { coverUrl: values.coverUrl }),
      ...(kind === "reel" && { shareToFeed: values.shareToFeed }),
      ...(hasCollaborators(values, accounts) && { collaborators: values.collaborators.map(toUsername) }),
    },
    action,
    scheduledAt: schedule === "pick" && scheduledAt ? new Date(scheduledAt).toISOString() : null,
    eventId: context === "event" ? Number(values.eventId) || null : null,
    seriesId: context === "series" ? Number(values.seriesId) || null : null,
    publishingIntent: values.intent,
    aiGenerated: !!contentJobId,
    ...(contentJobId && { contentJobId }),
    ...(schedule === "next_slot" && action === "schedule" && { schedule }),
  };
}

const toUsername = (typed: string) => typed.trim().replace(/^@/, "");

/** Which files each kind of post takes. */
export const acceptedMedia = (kind: MediaKind): PostMedia["type"][] =>
  kind === "photo" ? ["image"] : hasCover(kind) ? ["video"] : kind === "text" ? [] : ["image", "video"];

function mediaProblem({ mediaKind: kind, media }: ComposerValues, isDraft: boolean): string | false {
  if (kind === "text") return media.length > 0 && "textNoMedia";
  if (kind === "carousel" && media.length > 10) return "carouselTooMany";
  const isUnfit = media.some(({ type }) => !acceptedMedia(kind).includes(type));
  if (isUnfit || (kind !== "carousel" && media.length > 1)) return "mediaUnfit";
  if (isDraft) return false;
  return media.length === 0 ? "mediaRequired" : kind === "carousel" && media.length < 2 && "carouselTooFew";
}

function timeProblem({ schedule, scheduledAt }: ComposerValues, now: Date): string | false {
  if (schedule !== "pick") return false;
  return scheduledAt ? new Date(scheduledAt) <= now && "scheduleInPast" : "scheduleRequired";
}

/** What is wrong with a post, by field: each is a key of `composer.errors`. A draft may have gaps. */
export function composerProblems(
  values: ComposerValues,
  accounts: readonly Account[],
  { isDraft = false, now = new Date() } = {},
) {
  const { accountIds, mediaKind, caption, collaborators, context } = values;
  const chosen = accountIds.map((id) => accounts.find((account) => account.id === id));
  const found = {
    accountIds:
      (!accountIds.length && "accountRequired") ||
      (accountIds.length > MOST_ACCOUNTS && "tooManyAccounts") ||
      (chosen.includes(undefined) && "accountUnavailable") ||
      (!chosen.every((account) => takesMediaKind(account!.platform, mediaKind)) && "kindUnsupported"),
    media: mediaProblem(values, isDraft),
    caption:
      (caption.length > LONGEST_CAPTION && "captionTooLong") ||
      (!isDraft && mediaKind === "text" && !caption.trim() && "captionRequired"),
    collaborators:
      hasCollaborators(values, accounts) &&
      ((collaborators.length > MOST_COLLABORATORS && "tooManyCollaborators") ||
        (!collaborators.every((name) => /^[\w.]+$/.test(toUsername(name))) && "invalidCollaborator")),
    eventId: context === "event" && !values.eventId && "eventRequired",
    seriesId: context === "series" && !values.seriesId && "seriesRequired",
    scheduledAt: !isDraft && timeProblem(values, now),
  };
  return Object.fromEntries(Object.entries(found).filter((entry): entry is [string, string] => !!entry[1]));
}

/** What to say of new posts, by what was asked for and the states that they got. It is a key of `toast`. */
export function createdNews(wish: PostAction | "queue", states: readonly string[]): string {
  const waiting = states.filter((status) => status === "pending_approval").length;
  if (wish === "draft") return "draftSaved";
  if (waiting) return waiting === states.length ? "sentForApproval" : "createdMixed";
  return { queue: "queued", schedule: "scheduled", publish: "published" }[wish];
}
