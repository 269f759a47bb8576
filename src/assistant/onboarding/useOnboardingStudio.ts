/*
 * Keeps one brand's studio in the query cache and offers the actions that change it. Fetches,
 * painting requests and restarts may overlap, so each one compares counters from before and after
 * its await to tell whether its answer is still current. While an artwork is composing the query
 * refetches, and when that artwork turns ready an effect asks for another painting.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useAppSelector } from "@/kernel/store/store";
import { mergeStudios, normaliseStudio, type OnboardingStudio } from "./studio";

const COMPOSING_REFETCH_MS = 1500;

const pathOf = (brandId: string) => `brands/${brandId}/onboarding-studio`;

const onboardingStudioService = {
  get: async (brandId: string) => (await apiClient.get(pathOf(brandId))).data,
  /** Without `repaint` the server paints only where it has learnt something since the last artwork. */
  requestArtwork: async (brandId: string, repaint: boolean) =>
    (await apiClient.post(`${pathOf(brandId)}/artwork`, { repaint })).data,
  startAgain: async (brandId: string) => (await apiClient.post(`${pathOf(brandId)}/restart`, {})).data,
};

/** Each brand's restarts and artwork requests so far, by which an answer is known to be late. */
const counts = new Map<string, { restarts: number; requests: number }>();
const countsOf = (brandId: string) => counts.get(brandId) ?? { restarts: 0, requests: 0 };
/**
 * Stores a new object and leaves the old one as it was: the fetch below holds on to the earlier
 * counts for comparison, and a change in place would make them look equal.
 */
const count = (brandId: string, what: "restarts" | "requests") =>
  counts.set(brandId, { ...countsOf(brandId), [what]: countsOf(brandId)[what] + 1 });

export function useOnboardingStudio(brandId: string, { onRestart }: { onRestart: () => void }) {
  const { t } = useTranslation("agent");
  const client = useQueryClient();
  const userId = useAppSelector((state) => state.auth.user?.id ?? null);
  // The user's id is part of the key, so a different user on the same page doesn't get this one's
  // cached studio.
  const queryKey = ["onboarding-studio", userId, brandId];

  const query = useQuery({
    queryKey,
    async queryFn(): Promise<OnboardingStudio> {
      // Must be read before the await, or a restart during the fetch would go unnoticed.
      const before = countsOf(brandId);
      const fetched = normaliseStudio(await onboardingStudioService.get(brandId), brandId);
      // Read after the await, so that it includes what was written to the cache meanwhile.
      const cached = client.getQueryData<OnboardingStudio>(queryKey);
      const { restarts, requests } = countsOf(brandId);
      if (!cached) return fetched;
      // The answer may describe the time before the restart.
      if (restarts !== before.restarts) return cached;
      // If a painting was answered during this fetch, requests went from 0 to 1, say, and the
      // cache holds the newer word, so it goes on top.
      return requests === before.requests ? mergeStudios(cached, fetched) : mergeStudios(fetched, cached);
    },
    staleTime: 30_000,
    refetchOnWindowFocus: false,
    refetchInterval: ({ state }) => state.data?.artwork?.status === "composing" && COMPOSING_REFETCH_MS,
  });

  async function paint(isRepaint: boolean): Promise<void> {
    const { restarts } = countsOf(brandId);
    const answer = normaliseStudio(await onboardingStudioService.requestArtwork(brandId, isRepaint), brandId);
    // A restart came in between, so this answer is dropped and not counted.
    if (restarts !== countsOf(brandId).restarts) return;
    count(brandId, "requests");
    client.setQueryData<OnboardingStudio>(queryKey, (cached) => (cached ? mergeStudios(cached, answer) : answer));
  }

  /** Nobody asked for it, so nobody is told that it failed: the button to paint is still there. */
  const requestPainting = (): void => void paint(false).catch(() => {});
  const repaint = useWrite({ write: () => paint(true), failure: t("onboarding.repaintFailed") });

  const startAgain = useWrite({
    write: () => onboardingStudioService.startAgain(brandId),
    confirm: {
      title: t("onboarding.startAgainTitle"),
      message: t("onboarding.startAgainMessage"),
      confirmLabel: t("onboarding.startAgain"),
      tone: "danger",
    },
    failure: t("onboarding.startAgainFailed"),
    onSuccess(answer) {
      count(brandId, "restarts");
      // Replaces the cache without merging, since a restart is meant to clear topics and artwork.
      client.setQueryData(queryKey, normaliseStudio(answer, brandId));
      onRestart();
    },
  });

  // More may have been learnt while the artwork was being composed.
  const { id, status } = query.data?.artwork ?? {};
  const composingId = useRef<number>(undefined);
  // Lets the effect call the current function without running again whenever that function
  // changes.
  const catchUp = useEffectEvent(requestPainting);
  useEffect(() => {
    // Artwork 5 seen composing and then ready triggers one request. One that is ready on first
    // sight doesn't, because the ref is still undefined.
    if (status === "ready" && id === composingId.current) catchUp();
    composingId.current = status === "composing" ? id : undefined;
  }, [id, status]);

  return { query, requestPainting, repaint, startAgain };
}
