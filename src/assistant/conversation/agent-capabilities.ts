/*
 * Finds out what the assistant may do for a user on a given page. fetchAgentCapabilities sends the
 * page's context as a header and reads the answer field by field, and useAgentCapabilities caches
 * the result by user, brand and event. A failed request and an unreadable answer both end as null,
 * so callers see no capabilities rather than an error.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { contextHeader, pageContextOf } from "./page-context";
import { isFilledText, isRecord } from "../protocol/outside-value";
import type { AgentPageContext } from "../protocol/run-records";

/** What the assistant may do for this user on a page. */
export interface AgentCapabilities {
  enabled: boolean;
  features: string[];
  allFeatures: boolean;
  /** Whether it may make changes, and not only read. */
  writesEligible: boolean;
  safetyLevels: string[];
  brandId: number | null;
  liveVoice: boolean;
  feedbackVoice: boolean;
}

/** Null where they can't be read. */
export async function fetchAgentCapabilities(
  context: AgentPageContext,
  signal?: AbortSignal,
): Promise<AgentCapabilities | null> {
  const headers = { Accept: "application/json", ...contextHeader(context) };
  // The failure is swallowed here, so the query succeeds with null and doesn't enter its error
  // state.
  const answer = await apiClient.get("me/agent/capabilities", { headers, signal }).catch(() => null);
  const { data } = readRecord(answer?.data);
  if (!isRecord(data)) return null;
  // A right is granted only by a literal true; a missing field, 1 or "true" counts as no.
  return {
    enabled: data.enabled === true,
    features: readList(data.features).filter(isFilledText),
    allFeatures: data.allFeatures === true,
    writesEligible: data.writesEligible === true,
    safetyLevels: readList(data.safetyLevels).filter(isFilledText),
    brandId: typeof data.brandId === "number" ? data.brandId : null,
    liveVoice: data.liveVoice === true,
    feedbackVoice: data.feedbackVoice === true,
  };
}

interface CapabilitiesOptions {
  skip?: boolean;
  userKey?: string | null;
  context?: AgentPageContext | null;
  /** Ask on a page of no brand and no event too. */
  allowUnscoped?: boolean;
}

export function useAgentCapabilities({ skip, userKey, context, allowUnscoped }: CapabilitiesOptions = {}) {
  // A context of null is replaced by the page's own, just like a missing one.
  const { brand_id, event_id } = context ?? pageContextOf();
  const enabled = !skip && !!userKey && (brand_id !== null || event_id !== null || !!allowUnscoped);
  // The user is part of the key, so that one user's rights aren't shown to the next.
  const { data } = useQuery({
    queryKey: ["agent-capabilities", userKey, brand_id, event_id],
    queryFn: ({ signal }) => fetchAgentCapabilities({ brand_id, event_id }, signal),
    enabled,
  });
  // Null from a failed reading ends the loading, since only undefined counts as waiting. While the
  // query is disabled, a cached answer is held back as well.
  return { capabilities: (enabled && data) || null, loading: enabled && data === undefined };
}
