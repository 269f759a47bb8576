/*
 * Reads and saves the weekly times at which an account posts, and starts, reads and cancels the
 * server's searches for good times. Answers pass through tolerant readers, so a missing or odd
 * value becomes a default instead of an error, while request bodies are put into the server's
 * snake_case names by hand. A schedule travels in a circle: the query brings its lockVersion, a
 * save sends that back, and the answer to the save is read as a schedule again. A search is
 * started first, since the id in its answer is what the job query and the cancel call need.
 */
import { apiClient } from "@/kernel/api/api-client";
import { idOrNull, listOrNone, onlyTrue, textOr } from "@/kernel/api/fallback-fields";
import { isObject, toNumberOr } from "@/kernel/api/loose-values";
import { field, number, oneOf, optional, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { publishingPath, type PublishingIntent } from "./social-post";

/** A time that comes every week; Monday is day 1. */
const PostingSlot = record({ weekday: number, time: text });
type PostingSlot = Infer<typeof PostingSlot>;

/**
 * The same two readers serve the schedule itself, its saved part and its suggestion, so all three
 * fall back alike: a missing time zone becomes UTC, missing slots an empty list.
 */
const timezone = textOr("UTC");
const slots = listOrNone(PostingSlot);

/**
 * A lock version below 1 is raised, so 0 is read as 1. An unknown word in oneOf becomes the first
 * option, here "suggested", so the order of the options matters.
 */
const SentSchedule = record({
  accountId: number,
  lockVersion: field((value) => Math.max(1, toNumberOr(value, 1))),
  source: oneOf("suggested", "saved"),
  timezone,
  slots,
  saved: field((value) =>
    isObject(value)
      ? parse(record({ timezone, slots, updatedAt: optional(text), updatedByCustomerId: idOrNull }), value)
      : null,
  ),
  suggested: record({ timezone, slots, samplePosts: number, basedOnHistory: onlyTrue }),
  openSlots: field((value) =>
    Array.isArray(value) ? value.filter((each): each is string => typeof each === "string") : undefined,
  ),
});

/** When an account is ready to post. */
export const PostingSchedule = field((value) => {
  // The key openSlots is left out unless the server sent a list. An empty list is truthy and
  // stays, so "none open" can be told from "not said".
  const { openSlots, ...schedule } = parse(SentSchedule, value);
  return { ...schedule, ...(openSlots && { openSlots }) };
});
export type PostingSchedule = Infer<typeof PostingSchedule>;

const schedulePath = (brandId: string, accountId: number) =>
  `${publishingPath(brandId)}/accounts/${accountId}/schedule`;

interface Window {
  window_start: string;
  window_end: string;
}

export const postingScheduleQuery = (brandId: string, accountId: number, window?: Window) =>
  recordQuery({ path: schedulePath(brandId, accountId), of: PostingSchedule, params: { ...window } });

export type PostingTimes = Pick<PostingSchedule, "accountId" | "lockVersion" | "timezone" | "slots">;

/**
 * The account goes into the path, not the body. The lock version has to be the one that was read
 * together with the times being edited.
 */
export const savePostingTimes = async (brandId: string, times: PostingTimes, attempt: Attempt) => {
  const body = { timezone: times.timezone, slots: times.slots, lock_version: times.lockVersion };
  return readAnswer(PostingSchedule, await apiClient.put(schedulePath(brandId, times.accountId), body, attempt));
};

const REASONS = ["historical_engagement", "event_countdown", "clear_calendar"] as const;

/**
 * reasonCodes runs through REASONS and not through the answer, so the codes come out in that
 * order, each once, without unknown ones: ["moon", "clear_calendar"] gives ["clear_calendar"]. An
 * account id of 0 is dropped, so [0, 3] gives [3].
 */
const BestTimes = record({
  recommendedSlots: listOrNone(
    record({
      startsAt: text,
      confidence: oneOf("low", "medium", "high"),
      score: number,
      accountIds: field((value) => parse(listOrNone(number), value).filter(Boolean)),
      reasonCodes: field((value) => REASONS.filter((reason) => Array.isArray(value) && value.includes(reason))),
    }),
  ),
  warnings: listOrNone(
    record({
      code: oneOf(
        "limited_history",
        "account_unhealthy",
        "post_type_unavailable",
        "approval_required",
        "no_clear_time",
      ),
      severity: oneOf("info", "blocker", "warning"),
      accountId: idOrNull,
    }),
  ),
  evidence: record({
    samplePosts: number,
    historyDays: number,
    latestPostAt: optional(text),
    eventStartsAt: optional(text),
    generatedAt: text,
  }),
});

/** A search for the best times to post, which the server carries out in the background. */
export const BestTimeJob = record({
  id: number,
  brandId: number,
  status: oneOf("queued", "running", "completed", "failed", "cancelled"),
  progress: record({ accountsProcessed: number, totalAccounts: number }),
  result: field((value) => (isObject(value) ? parse(BestTimes, value) : null)),
  errorMessage: optional(text),
});
export type BestTimeJob = Infer<typeof BestTimeJob>;

export interface BestTimeJobRequest {
  accountIds: number[];
  mediaKind: string;
  intent: PublishingIntent;
  eventId: number | null;
  seriesId: number | null;
  timezone: string;
  windowStart: string;
  windowEnd: string;
}

const jobsPath = (brandId: string) => `${publishingPath(brandId)}/best-times`;

export const bestTimeJobQuery = (brandId: string, jobId: number) =>
  recordQuery({ path: `${jobsPath(brandId)}/${jobId}`, of: BestTimeJob });

export const BestTimesService = {
  start: async (brandId: string, request: BestTimeJobRequest, attempt: Attempt) => {
    const { accountIds, mediaKind, intent, eventId, seriesId, windowStart, windowEnd } = request;
    const body = {
      account_ids: accountIds,
      media_kind: mediaKind,
      intent,
      event_id: eventId,
      series_id: seriesId,
      timezone: request.timezone,
      window_start: windowStart,
      window_end: windowEnd,
    };
    return readAnswer(BestTimeJob, await apiClient.post(jobsPath(brandId), body, attempt));
  },
  /** Nobody waits for it any more: the post is another one by now ("context"), or gone ("stale"). */
  abandon: (brandId: string, jobId: number, reason: "context" | "stale") =>
    apiClient.post(`${jobsPath(brandId)}/${jobId}/cancel`, { reason }),
};
