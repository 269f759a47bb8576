/*
 * Reads the templates and themes for a new website, and follows Orin's building of one.
 * `startWithAi` posts the request and answers with a job, which `aiStartQuery` reads again by its
 * id. `outcomeOf` judges the job from either, and a job that the server no longer finds is turned
 * into a failed one for it.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { isAtWork } from "@/kernel/api/at-work";
import { failureStatus } from "@/kernel/api/failures";
import { id, list, oneOf, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { inUsersLanguage } from "./in-users-language";
import { SiteTheme } from "./site-queries";

export const SiteTemplate = record({ key: text, name: text, recommendedBlocks: list(text) });
export type SiteTemplate = Infer<typeof SiteTemplate>;

/** Those for an event come with the one that suits it best first. */
export const templatesQuery = (brandId: string, eventId?: string) =>
  listQuery({
    path: `brands/${brandId}/site-templates`,
    of: SiteTemplate,
    params: { kind: eventId ? "event_site" : "site", event_id: eventId },
  });

export const themesQuery = (brandId: string) => listQuery({ path: `brands/${brandId}/site-themes`, of: SiteTheme });

/**
 * Used both for the values of `stage` and in `outcomeOf`, where a `status` that names a stage
 * counts as still building.
 */
export const START_STAGES = ["queued", "reading", "building", "writing", "reviewing"] as const;

/** Orin's building of a new website. */
const AiStartJob = record({
  id,
  status: text,
  stage: oneOf(...START_STAGES),
  /** Her draft, once there is one. */
  siteId: optional(id),
});
type AiStartJob = Infer<typeof AiStartJob>;

/** Nothing while Orin is still building. Under any other word, a draft is ready once it is there. */
export function outcomeOf({ status, siteId }: AiStartJob): "failed" | "ready" | undefined {
  if (status === "failed") return "failed";
  const isBuilding = isAtWork(status) || START_STAGES.some((stage) => stage === status);
  // The status "writing" gives undefined even with a `siteId`, as the draft is still being worked
  // on. "completed" gives "ready" even when `siteId` is null, so check the id before using it.
  return status === "completed" || (siteId && !isBuilding) ? "ready" : undefined;
}

const startsPath = (brandId: string) => `brands/${brandId}/site-starts`;

export const startWithAi = async (brandId: string, request: object, attempt: Attempt): Promise<AiStartJob> =>
  readAnswer(AiStartJob, await apiClient.post(startsPath(brandId), request, inUsersLanguage(attempt)));

/**
 * For brand "b1" and job "j1" the key is "brands", "b1", "site-starts", "j1", following the path
 * part by part.
 */
export const aiStartQuery = (brandId: string, jobId: string) =>
  queryOptions({
    queryKey: [...startsPath(brandId).split("/"), jobId],
    async queryFn({ signal }): Promise<AiStartJob> {
      try {
        return readAnswer(AiStartJob, await apiClient.get(`${startsPath(brandId)}/${jobId}`, { signal }));
      } catch (failure) {
        // Only a missing job is an outcome. Other failures are thrown on, so the query reports
        // them as errors and not as a failed building.
        if (failureStatus(failure) !== 404) throw failure;
        // `stage` merely completes the type here, since `outcomeOf` decides on "failed" without
        // it.
        return { id: jobId, status: "failed", stage: "queued", siteId: null };
      }
    },
  });
