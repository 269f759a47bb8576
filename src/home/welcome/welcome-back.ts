/*
 * Reads the user's returning brands from the server into the query cache and offers the first of
 * them for a banner. The trigger component and the home use the same hook and thus the same cache
 * entry, so whichever runs first starts the request for both. A dismissal that succeeds takes the
 * brand out of that cached list without fetching it again, and the next brand, if there is one,
 * becomes the active one.
 */
import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readRows } from "@/kernel/api/page";
import { reportApiError } from "@/kernel/store/notices";

/** A brand of the user's that hasn't run an event for a while. */
export interface ReturningBrand {
  brand_id: string;
  brand_name: string;
  last_event_created_at: string | null;
}

export type HighlightsCallToAction = "create_event" | "view_all_whats_new" | "talk_to_orin";

export interface HighlightsDocument {
  hero?: { eyebrow?: string; title?: string; subtitle?: string };
  highlights?: { icon: string; category: "feature" | "improvement" | "fix"; title: string; body: string }[];
  closing?: { title?: string; body?: string; cta?: HighlightsCallToAction };
}

/**
 * A blank text counts as none, and so does a closing that has only its `cta`: `{ closing: { cta:
 * "create_event" } }` gives false.
 */
export const hasHighlights = ({ hero, highlights, closing }: HighlightsDocument = {}): boolean =>
  !!highlights?.length || [...Object.values(hero ?? {}), closing?.title, closing?.body].some((text) => text?.trim());

const welcomeBackKey = ["welcome-back"];

export function useWelcomeBack() {
  const { data } = useQuery({
    queryKey: welcomeBackKey,
    queryFn: async () => readRows<ReturningBrand>((await apiClient.get("me/welcome-back")).data),
    refetchOnWindowFocus: false,
  });
  // While the list is loading, or after it failed, `data` is undefined and no banner shows.
  return { activeBrand: data?.[0], showWelcomeBack: !!data?.length };
}

/** Asks as soon as the user is signed in, on whichever page, so that the home has its banner when it first draws. */
export function WelcomeBackTrigger(): null {
  useWelcomeBack();
  return null;
}

export function useDismissWelcomeBack() {
  const client = useQueryClient();
  return useMutation({
    mutationFn: (brandId: string) => apiClient.post(`me/welcome-back/${brandId}/dismiss`),
    // Without a cached list the updater returns undefined, which leaves the cache as it is.
    onSuccess: (_, brandId) =>
      client.setQueryData<ReturningBrand[]>(welcomeBackKey, (all) => all?.filter((one) => one.brand_id !== brandId)),
    onError: (failure) => reportApiError(failure),
  });
}

/**
 * The key begins with the list's own, so invalidating `welcomeBackKey` as a prefix reaches the
 * highlights too, while the exact write after a dismissal doesn't.
 */
export const useWelcomeBackHighlights = (brandId: string, enabled: boolean) =>
  useQuery({
    queryKey: [...welcomeBackKey, brandId, "highlights"],
    queryFn: async () =>
      (await apiClient.get<{ document?: HighlightsDocument }>(`me/welcome-back/${brandId}/highlights`)).data,
    enabled,
  });
