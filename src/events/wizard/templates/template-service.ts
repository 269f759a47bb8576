import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { contentOf, type Version } from "@/kernel/api/record";
import { useAppSelector } from "@/kernel/store/store";
import { CommunityTemplate, communityTemplateToWizardTemplate } from "./community-templates";
import type { BrandKeywords } from "./recommend";

export const eventTemplateKeys = {
  root: ["event-templates"] as const,
  community: ["event-templates", "community"] as const,
  suggestion: (brandId: string, userId: string | undefined) =>
    ["event-templates", "suggestion", brandId, userId] as const,
};

const FRESH_MS = 300_000;
const POLL_MS = 2000;
const READ_LIMIT = 10;

const brandTemplates = (brandId: string) => `brands/${encodeURIComponent(brandId)}/event-templates`;

const toWizardTemplates = (shared: CommunityTemplate[]) => shared.map(communityTemplateToWizardTemplate);

export const useCommunityTemplates = () =>
  useQuery({
    queryKey: eventTemplateKeys.community,
    queryFn: async () => readPage(CommunityTemplate, (await apiClient.get("event-templates")).data).rows,
    select: toWizardTemplates,
    staleTime: FRESH_MS,
  });

export interface BrandSuggestion {
  template: { id: string };
  /** The grounds: how many of the brand's events are of the template's kind, and the latest of them. */
  eventCount: number;
  latestEventName: string;
  /** The brand's own words for its kinds of event. */
  keywords?: BrandKeywords;
}

export interface SuggestionAnswer {
  /** The server is still working on it. */
  pending: boolean;
  suggestion: BrandSuggestion | null;
}

/** Asks until the server has made up its mind, fails, or has been asked often enough; the last answer then stands. */
export async function settleSuggestion(
  read: () => Promise<SuggestionAnswer>,
  signal?: AbortSignal,
): Promise<SuggestionAnswer> {
  let answer = await read();
  for (let reads = 1; answer.pending && reads < READ_LIMIT; reads++) {
    await new Promise((next) => setTimeout(next, POLL_MS));
    signal?.throwIfAborted();
    try {
      answer = await read();
    } catch {
      break;
    }
  }
  return answer;
}

/** The template that suits a brand. Only a settled answer shows, so that the badge never jumps from card to card. */
export function useEventTemplateSuggestion(brandId: string) {
  const userId = useAppSelector((state) => state.auth.user?.id);
  const read = async () =>
    contentOf((await apiClient.get(`${brandTemplates(brandId)}/suggestion`)).data) as SuggestionAnswer;
  return useQuery({
    queryKey: brandId ? eventTemplateKeys.suggestion(brandId, userId) : eventTemplateKeys.root,
    queryFn: ({ signal }) => settleSuggestion(read, signal),
    select: ({ suggestion }) => suggestion ?? undefined,
    enabled: !!brandId,
    retry: false,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
    staleTime: ({ state }) => (state.data?.pending ? 0 : FRESH_MS),
  });
}

/** A template as the brand that shares it sees it. */
interface BrandTemplate extends CommunityTemplate {
  status: "draft" | "in_review" | "published" | "deprecated";
  audience: string;
  language: string;
  revision: Version;
}

type BrandTemplateChanges = Partial<
  Pick<BrandTemplate, "title" | "summary" | "audience" | "eventType" | "anchorTier" | "language">
>;

export async function updateBrandTemplate(
  brandId: string,
  templateId: string,
  { title, summary, audience, eventType, anchorTier, language }: BrandTemplateChanges,
  revision?: Version,
): Promise<BrandTemplate> {
  const body = { revision, title, summary, audience, event_type: eventType, anchor_tier: anchorTier, language };
  const path = `${brandTemplates(brandId)}/${encodeURIComponent(templateId)}`;
  return contentOf((await apiClient.patch(path, body)).data) as BrandTemplate;
}
