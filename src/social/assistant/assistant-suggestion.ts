/*
 * Turns the server's loosely typed answers about the assistant into typed suggestions, a summary
 * and settings, and turns a user's edits back into a request body. A suggestion is read in two
 * parts: its own fields, and a payload whose shape depends on the raw kind, so that readers can
 * branch on `payload.kind`. Words outside the lists here are tolerated rather than refused: kind
 * and status fall back to "unknown" with the raw word kept beside them, and unfamiliar actions are
 * dropped.
 */
import { failureStatus } from "@/kernel/api/failures";
import { idOrNull, ids, listOrNone, textOrNull, texts } from "@/kernel/api/fallback-fields";
import { readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { dictionary, field, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { momentInZone } from "@/kernel/format/zoned-time";
import { isActionType, isTriggerType, type ActionType, type TriggerType } from "../workflows/flow-vocabulary";

/** In the order in which they are counted and filtered by. */
export const SUGGESTION_KINDS = ["post", "reply", "hide_comment", "campaign", "flow", "unknown"] as const;
export type SuggestionKind = (typeof SUGGESTION_KINDS)[number];

export const SUGGESTION_STATUSES = [
  "pending",
  "approved",
  "applied",
  "dismissed",
  "undone",
  "failed",
  "expired",
] as const;
const ACTIONS = ["approve", "edit", "dismiss", "undo"] as const;
const CONFIDENCES = ["low", "medium", "high"] as const;

/**
 * Returns the list's own literal, so the narrow type comes from a real comparison and not from a
 * cast. No match gives undefined, and each caller picks its own fallback: "unknown", null, or
 * nothing at all.
 */
const known = <Word extends string>(words: readonly Word[], value: unknown): Word | undefined =>
  words.find((word) => word === value);
const isText = (value: unknown): value is string => typeof value === "string";

/**
 * Tries the name out on a fixed moment: a zone that gives an invalid date becomes null here, so it
 * can't break the formatting of a time later on.
 */
const zone = field((value) =>
  isText(value) && value && !Number.isNaN(momentInZone("2000-01-01T00:00", value).getTime()) ? value : null,
);
const person = optional(record({ id: number, displayName: text }));

/**
 * The thumbnail's key is left out when there is none, not set to undefined. A file sent without a
 * kind counts as an image.
 */
const Media = field((value): DraftMedia => {
  const { url, kind, thumbnail_url: thumbnailUrl } = readRecord(value);
  const own = { url: readText(url) ?? "", kind: readText(kind) ?? "image" };
  return isText(thumbnailUrl) && thumbnailUrl ? { ...own, thumbnailUrl } : own;
});

/** A photo or a video of a drafted post. */
export interface DraftMedia {
  url: string;
  kind: string;
  thumbnailUrl?: string;
}

const Post = record({
  caption: text,
  accountIds: ids,
  media: listOrNone(Media),
  scheduledAt: textOrNull,
  publishingIntent: textOrNull,
  eventId: idOrNull,
  /** The event update that asked for it. */
  eventUpdateId: idOrNull,
});
const Reply = record({ channel: textOrNull, text, commentId: idOrNull, threadId: idOrNull });
const HideComment = record({ commentId: idOrNull, excerpt: text, signals: texts });
const Campaign = record({
  name: text,
  eventId: idOrNull,
  accountId: idOrNull,
  mediaIds: texts,
  message: text,
  audienceSummary: text,
});
const Flow = record({ preset: textOrNull, name: text, accountId: idOrNull, eventId: idOrNull });

/**
 * Joins the flat fields of the payload with what lies nested in its trigger and action configs.
 */
export interface SuggestedFlow extends Infer<typeof Flow> {
  triggerType: TriggerType;
  words: string[];
  actionType: ActionType;
  message: string;
}

type SuggestionPayload =
  | { kind: "post"; post: Infer<typeof Post> }
  | { kind: "reply"; reply: Infer<typeof Reply> & { originalExcerpt: string } }
  | { kind: "hide_comment"; hideComment: Infer<typeof HideComment> }
  | { kind: "campaign"; campaign: Infer<typeof Campaign> }
  | { kind: "flow"; flow: SuggestedFlow }
  | { kind: "unknown" };

/**
 * A trigger or action outside the vocabulary makes the whole payload "unknown", while the
 * suggestion's own `kind` still says "flow". Code that needs the flow must therefore test
 * `payload.kind`, not `kind`.
 */
function readFlow(sent: Record<string, unknown>): SuggestionPayload {
  const { trigger_type: triggerType, action_type: actionType } = sent;
  if (!isTriggerType(triggerType) || !isActionType(actionType)) return { kind: "unknown" };
  const action = readRecord(sent.action_config);
  // The event named at the top level wins; the action's config is asked only when that one is null
  // or missing.
  const flow = parse(Flow, { ...sent, event_id: sent.event_id ?? action.event_id });
  const message = readText(action.message_template) ?? "";
  return {
    kind: "flow",
    flow: { ...flow, triggerType, words: parse(texts, readRecord(sent.trigger_config).words), actionType, message },
  };
}

/**
 * Takes the raw kind, not the one already matched against the list. The order of the branches
 * doesn't matter, as each tests for a different word.
 */
function readPayload(kind: unknown, value: unknown): SuggestionPayload {
  const sent = readRecord(value);
  if (kind === "post") return { kind, post: parse(Post, sent) };
  if (kind === "reply") {
    // Three field names can hold the quoted text. The first that isn't null or missing is used,
    // even if it then turns out not to be text.
    const excerpt = sent.original_excerpt ?? sent.original_text ?? sent.excerpt;
    return { kind, reply: { ...parse(Reply, sent), originalExcerpt: readText(excerpt) ?? "" } };
  }
  if (kind === "hide_comment") return { kind, hideComment: parse(HideComment, sent) };
  if (kind === "campaign") return { kind, campaign: parse(Campaign, sent) };
  return kind === "flow" ? readFlow(sent) : { kind: "unknown" };
}

/**
 * A step that doesn't say where it led is no step: it reads as null. `lastTransition` keeps that
 * null, whereas the list of transitions drops it.
 */
const Transition = field((value) => {
  const { from, to, at, by } = parse(record({ from: text, to: text, at: textOrNull, by: person }), value);
  return to ? { from, to, at, by } : null;
});

/**
 * The fields that can be read one by one. Whatever needs a fallback from another field or from the
 * payload is worked out in `AssistantSuggestion`.
 */
const Sent = record({
  id: number,
  brandId: number,
  accountId: idOrNull,
  eventId: idOrNull,
  job: text,
  title: text,
  reason: text,
  expiresAt: textOrNull,
  decidedByCustomerId: idOrNull,
  decidedBy: person,
  decidedAt: textOrNull,
  errorMessage: textOrNull,
  /** Null where the server doesn't say. */
  editableFields: field((value) => (Array.isArray(value) ? value.filter(isText).filter(Boolean) : null)),
  /** What came of it. */
  appliedRef: record({ publishingItemIds: ids, replyCommentId: idOrNull }),
  lockVersion: number,
  createdAt: textOrNull,
  updatedAt: textOrNull,
  lastTransition: Transition,
});

/** Work that the assistant proposes, or has done by itself. */
export const AssistantSuggestion = field((value) => {
  const sent = readRecord(value);
  const payload = readRecord(sent.payload);
  // `map` gives a plain `string[]`; the cast restores that there are exactly two words, in this
  // order.
  const [rawKind, rawStatus] = [sent.kind, sent.status].map((word) => readText(word) ?? "") as [string, string];
  // In order of preference. The search below skips empty names as well as missing ones, which a
  // chain of `??` would not.
  const names = [sent.event_name, readRecord(sent.event).name, payload.event_name];
  return {
    ...parse(Sent, sent),
    eventName: names.map(readText).find(Boolean) ?? null,
    /** Of the event, in which a post's time is meant. */
    timeZone: parse(zone, sent.timezone ?? payload.timezone),
    kind: known(SUGGESTION_KINDS, rawKind) ?? "unknown",
    rawKind,
    status: known(SUGGESTION_STATUSES, rawStatus) ?? "unknown",
    rawStatus,
    payload: readPayload(rawKind, payload),
    confidence: known(CONFIDENCES, sent.confidence) ?? null,
    needsMedia: !!readRecord(sent.signals).needs_media,
    availableActions: readList(sent.available_actions).flatMap((action) => known(ACTIONS, action) ?? []),
    transitions: readList(sent.transitions).flatMap((each) => parse(Transition, each) ?? []),
  };
});
export type AssistantSuggestion = Infer<typeof AssistantSuggestion>;

/**
 * Never negative and never missing: -3 and an unreadable value both count as 0.
 */
const count = field((value) => Math.max(0, toFiniteNumber(value) ?? 0));

const SentSummary = record({
  pending: count,
  pendingByKind: dictionary(count),
  nextMilestones: listOrNone(
    record({ eventId: number, eventName: text, milestone: text, dueAt: text, timezone: zone }),
  ),
});

export const AssistantSummary = field((value) => ({
  ...parse(SentSummary, value),
  /** What the assistant did by itself. */
  autoAppliedLast7Days: parse(count, readRecord(value).auto_applied_last_7_days),
}));
export type AssistantSummary = Infer<typeof AssistantSummary>;

export const RUN_MODES = ["off", "suggest", "auto"] as const;
export type RunMode = (typeof RUN_MODES)[number];

/** How each of the assistant's jobs runs. */
export const AssistantSettings = record({
  jobs: dictionary(record({ mode: oneOf(...RUN_MODES) })),
  lockVersion: number,
});
export type AssistantSettings = Infer<typeof AssistantSettings>;

/** What an approval may change about a suggestion. */
export interface SuggestionEdits {
  caption?: string;
  text?: string;
  /**
   * Null is a change in its own right, the removal of the time; leaving the field out keeps the
   * time as it is.
   */
  scheduledAt?: string | null;
  accountIds?: number[];
  media?: DraftMedia[];
}

/**
 * Only fields left undefined are dropped, so an emptied caption or a null time is still sent. For
 * example, `{ scheduledAt: null }` gives `{ scheduled_at: null }`. The number of keys in the
 * result also tells `useApproveSuggestion` whether the user has changed anything.
 */
export function suggestionEditsBody({ caption, text: answer, scheduledAt, accountIds, media }: SuggestionEdits) {
  const body = {
    caption,
    text: answer,
    scheduled_at: scheduledAt,
    account_ids: accountIds,
    media: media?.map(({ url, kind, thumbnailUrl }) => ({
      url,
      kind,
      ...(thumbnailUrl && { thumbnail_url: thumbnailUrl }),
    })),
  };
  return Object.fromEntries(Object.entries(body).filter(([, value]) => value !== undefined));
}

/** The user may not see the assistant, or the brand has none. */
export const isAssistantAccessError = (failure: unknown): boolean => [403, 404].includes(failureStatus(failure) ?? 0);

export const assistantPath = (brandId: string) => `brand/${brandId}/social/assistant`;
export const suggestionsPath = (brandId: string) => `${assistantPath(brandId)}/suggestions`;

export const suggestionQuery = (brandId: string, id: number) =>
  recordQuery({ path: `${suggestionsPath(brandId)}/${id}`, of: AssistantSuggestion });
