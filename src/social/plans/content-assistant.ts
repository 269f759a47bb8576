/*
 * Starts, fetches and cancels the assistant's writing jobs and turns their loosely typed answers
 * into checked ones. What `start` and `getJob` return has passed `readContentAssistantJob`, which
 * checks id, type and status first and then lets the reader for that type, from `READERS`, read
 * the result. These readers are strict: one unsound text or idea throws, and the whole answer is
 * dropped. `ContentResults`, `ContentRequests` and `READERS` share their keys, so a new job type
 * needs an entry in each.
 */
import { apiClient } from "@/kernel/api/api-client";
import { isObject, readRecord, toPositiveSafeInteger, unwrapData } from "@/kernel/api/loose-values";
import { toSnakeCase } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { isMediaKind, type MediaKind } from "../media-kinds";

/**
 * Serves as the type and as the check at run time. `readIdea` refuses other phases, while
 * `ContentPlanItem` reads them as `build_interest`.
 */
export const PLAN_PHASES = ["announce", "build_interest", "reveal", "on_sale", "last_chance", "follow_up"] as const;
export type PlanPhase = (typeof PLAN_PHASES)[number];

/** The most characters that an idea of a content plan may have. */
export const IDEA_LIMITS = { title: 160, concept: 4000, captionDirection: 2200 } as const;

/** A dated idea for a post. */
export interface ContentPlanDraftItem {
  plannedOn: string;
  phase: PlanPhase;
  title: string;
  concept: string;
  captionDirection: string;
  mediaKind: MediaKind;
  assetIds: number[];
}

interface ContentPlanDraft {
  items: ContentPlanDraftItem[];
}

interface ContentResults {
  captions: { captions: string[] };
  post_ideas: { ideas: string[] };
  improve: { improved: string };
  content_plan: ContentPlanDraft;
}
export type ContentJobType = keyof ContentResults;

const STATES = ["queued", "running", "succeeded", "failed", "cancelled"] as const;

/** Something that the assistant writes in the background. */
export interface ContentAssistantJob<Type extends ContentJobType = ContentJobType> {
  id: string;
  jobType: Type;
  status: (typeof STATES)[number];
  /**
   * Follows what was sent, not `status`: a result that is there is read whatever the state of the
   * job.
   */
  result: ContentResults[Type] | null;
  error: { code: string; message: string } | null;
  cancelRequested: boolean;
  startedAt: string | null;
  completedAt: string | null;
  createdAt: string | null;
  updatedAt: string | null;
}

/** What came back isn't wholly sound, so nothing of it is shown. */
class ContentAssistantError extends Error {
  override name = "ContentAssistantError";
}

const INVALID_JOB = "Invalid content assistant job response";
const INVALID_PLAN = "Invalid content plan response";

/** Also names the job in the posts that it helped to write. */
export const isContentJobId = (value: unknown): value is string =>
  typeof value === "string" && /^[0-9a-f]{32}$/.test(value);

function readWritten(text: unknown): string {
  if (typeof text !== "string" || !text.trim()) throw new ContentAssistantError(INVALID_JOB);
  return text.trim();
}

/**
 * An empty list passes, but one blank or non-text entry throws for all of them.
 */
function readAllWritten(texts: unknown): string[] {
  if (!Array.isArray(texts)) throw new ContentAssistantError(INVALID_JOB);
  return texts.map(readWritten);
}

/**
 * For 2027-02-30 a date parser may give an invalid date or roll over into March. The NaN check
 * catches the first, the comparison with the ISO text the second. The order matters, since
 * `toISOString` throws on an invalid date.
 */
function isDay(value: string): boolean {
  const at = new Date(`${value}T00:00:00Z`);
  return /^\d{4}-\d\d-\d\d$/.test(value) && !Number.isNaN(at.getTime()) && at.toISOString().startsWith(value);
}

/**
 * Gives null instead of throwing, so that the caller can refuse the plan with its own message.
 */
function readIdea(value: unknown): ContentPlanDraftItem | null {
  // The default stands in only for absent `asset_ids`; a null one isn't an array and makes the
  // idea unsound.
  const { planned_on, phase, title, concept, caption_direction, media_kind, asset_ids = [] } = readRecord(value);
  // What isn't text becomes empty. Title, concept and day then fail below, while an empty caption
  // direction is allowed.
  const textOf = (sent: unknown) => (typeof sent === "string" ? sent.trim() : "");
  const idea = { title: textOf(title), concept: textOf(concept), captionDirection: textOf(caption_direction) };
  // Lengths count after trimming, so a title of 160 characters with spaces around it still fits.
  const fits = (Object.keys(IDEA_LIMITS) as (keyof typeof IDEA_LIMITS)[]).every(
    (name) => idea[name].length <= IDEA_LIMITS[name],
  );
  const plannedOn = textOf(planned_on);
  // The `typeof` check refuses ids sent as text, such as "3".
  const isAssetId = (each: unknown) => typeof each === "number" && toPositiveSafeInteger(each) !== null;
  if (!idea.title || !idea.concept || !fits || !isDay(plannedOn) || !isMediaKind(media_kind)) return null;
  if (!PLAN_PHASES.some((each) => each === phase)) return null;
  if (!Array.isArray(asset_ids) || !asset_ids.every(isAssetId)) return null;
  // [5, 3, 5] becomes [3, 5]. Without the comparison function, numbers would be sorted as text,
  // with 10 before 9.
  const assetIds = [...new Set(asset_ids as number[])].toSorted((a, b) => a - b);
  return { plannedOn, phase: phase as PlanPhase, ...idea, mediaKind: media_kind, assetIds };
}

export function readContentPlanDraft(answer: unknown): ContentPlanDraft {
  const { items } = readRecord(unwrapData(answer));
  if (!Array.isArray(items)) throw new ContentAssistantError(INVALID_PLAN);
  const read = items.map(readIdea);
  // Unsound ideas aren't filtered out: one null refuses the plan. An empty list passes.
  if (!read.every((idea) => idea !== null)) throw new ContentAssistantError(INVALID_PLAN);
  return { items: read };
}

const READERS: { [Type in ContentJobType]: (result: unknown) => ContentResults[Type] } = {
  captions: (result) => ({ captions: readAllWritten(readRecord(unwrapData(result)).captions) }),
  post_ideas: (result) => ({ ideas: readAllWritten(readRecord(unwrapData(result)).ideas) }),
  improve: (result) => ({ improved: readWritten(readRecord(unwrapData(result)).improved) }),
  content_plan: readContentPlanDraft,
};

export function readContentAssistantJob(answer: unknown): ContentAssistantJob {
  const sent = readRecord(unwrapData(answer));
  const { id, job_type, result, error } = sent;
  const status = STATES.find((each) => each === sent.status);
  // `Object.hasOwn` keeps inherited names such as `toString` from passing as a job type and being
  // called as a reader below.
  if (!isContentJobId(id) || typeof job_type !== "string" || !Object.hasOwn(READERS, job_type) || !status)
    throw new ContentAssistantError(INVALID_JOB);
  const jobType = job_type as ContentJobType;
  const textOrNull = (value: unknown) => (typeof value === "string" ? value : null);
  // An empty error object still counts as a failure, with the code `unavailable` and no message;
  // what isn't an object gives false, which becomes null below.
  const failure = isObject(error) && {
    code: textOrNull(error.code) ?? "unavailable",
    message: textOrNull(error.message) ?? "",
  };
  return {
    id,
    jobType,
    status,
    result: result === null || result === undefined ? null : READERS[jobType](result),
    error: failure || null,
    cancelRequested: sent.cancel_requested === true,
    startedAt: textOrNull(sent.started_at),
    completedAt: textOrNull(sent.completed_at),
    createdAt: textOrNull(sent.created_at),
    updatedAt: textOrNull(sent.updated_at),
  };
}

/** What each type of job is asked for. */
export interface ContentRequests {
  /**
   * Names are in camelCase here; `start` sends them in snake_case beside `job_type`, so `startsOn`
   * goes out as `starts_on`.
   */
  captions: { eventId?: number; topic: string; tone: string; mediaKind?: MediaKind; accountId?: number };
  post_ideas: { eventId?: number; topic: string };
  improve: { text: string; instruction: string; eventId?: number; accountId?: number };
  content_plan: { eventId?: number; brief: string; startsOn: string; endsOn: string };
}

const jobsPath = (brandId: string) => `brand/${brandId}/social/content-assistant/jobs`;

export const ContentAssistantService = {
  /** `attempt` holds one key for all tries of the same wish. */
  start: async <Type extends ContentJobType>(
    brandId: string,
    jobType: Type,
    request: ContentRequests[Type],
    attempt: Pick<Attempt, "headers">,
  ) => {
    // Only the headers are passed on, so that nothing else an attempt holds ends up in the
    // request's configuration.
    const { headers } = attempt;
    const { data } = await apiClient.post(
      jobsPath(brandId),
      { job_type: jobType, ...toSnakeCase(request) },
      { headers },
    );
    return readContentAssistantJob(data) as ContentAssistantJob<Type>;
  },
  improve: (brandId: string, request: ContentRequests["improve"], attempt: Pick<Attempt, "headers">) =>
    ContentAssistantService.start(brandId, "improve", request, attempt),
  getJob: async (brandId: string, jobId: string, signal?: AbortSignal) =>
    readContentAssistantJob((await apiClient.get(`${jobsPath(brandId)}/${jobId}`, { signal })).data),
  // The answer isn't read here; `getJob` tells through `cancelRequested` and `status` what became
  // of the job.
  cancelJob: (brandId: string, jobId: string) => apiClient.post(`${jobsPath(brandId)}/${jobId}/cancel`, {}),
};
