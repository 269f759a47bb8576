/*
 * Fetches the personalised welcome, polls while the server is still working on it, and tells the
 * home whether to show, announce or hold it back. The route's prefetch and the hook build their
 * query with the same function, so the hook can find the prefetched answer in the cache. That
 * query also loads the card's module and texts before it hands over a welcome that needs them.
 * Both mutations write the server's answer to the same cache entry.
 */
import { queryOptions, useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { getI18n } from "react-i18next";
import { loadTexts } from "@/i18n/config";
import { apiClient, type ClientAnswer } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { useLocale } from "@/kernel/format/useLocale";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useStaffView } from "@/kernel/session/staff-view";
import { appStore, useAppSelector } from "@/kernel/store/store";
import type { PersonalisedWelcomeCard as Card } from "./PersonalisedWelcomeCard";
import { toPersonalisedWelcome, type PersonalisedWelcome } from "./personalised-welcome";

const POLL_MS = 2500;
/**
 * With a poll every 2.5 seconds this allows for some 36 of them. After that the polling stops and
 * the pending line is no longer shown.
 */
const LONGEST_WAIT_MS = 90_000;

const read = async (answer: Promise<ClientAnswer<{ data?: unknown }>>) =>
  toPersonalisedWelcome((await answer).data.data);

/** The welcome is written in the language that is asked for. */
const PersonalisedWelcomeService = {
  get: (language: string) => read(apiClient.get("me/welcome", { params: { language } })),
  setOrganisationType: (type: string, language: string) =>
    read(apiClient.put("me/welcome", { organisation_type: type }, { params: { language } })),
  dismiss: (language: string) => read(apiClient.post("me/welcome/dismiss", {}, { params: { language } })),
};

const isInTheMaking = (welcome: PersonalisedWelcome | undefined) =>
  welcome?.status === "pending" || !!welcome?.refreshing;

/** The card's code and texts come with the first welcome that fills it, so that the home draws it at once. */
export let PersonalisedWelcomeCard: typeof Card | undefined;

const personalisedWelcomeQuery = (userId: string | undefined, language: string) =>
  queryOptions({
    queryKey: ["personalised-welcome", userId, language],
    async queryFn() {
      const welcome = await PersonalisedWelcomeService.get(language);
      // A pending welcome needs the card as well, since the card's module also draws the waiting
      // line. If either load fails the query fails, so such a welcome doesn't become data without
      // its card. Importers see the assignment because exports are live bindings.
      if (welcome.status === "ready" || welcome.status === "pending")
        [{ PersonalisedWelcomeCard }] = await Promise.all([
          import("./PersonalisedWelcomeCard"),
          loadTexts(["personalisedWelcome"]),
        ]);
      return welcome;
    },
  });

/** Asked for with the home's code, it stands on the home from the first: arriving later, it moves all below it. */
export async function prefetchPersonalisedWelcome(): Promise<void> {
  const { realUser } = appStore.getState().auth;
  // Only the flag counts here. Staff for whom it is off get no prefetch, and their welcome is
  // first fetched by the hook.
  if (realUser && isRolloutFlagOn("personalisedWelcome"))
    await queryClient.prefetchQuery(personalisedWelcomeQuery(realUser.id, getI18n().language));
}

export function usePersonalisedWelcome() {
  const client = useQueryClient();
  // Set by a pending answer and cleared by open, so a welcome that becomes ready in between stays
  // behind its button. One that is ready at the first answer is shown straight away.
  const [isHeldBack, setIsHeldBack] = useState(false);
  const language = useLocale();
  const user = useAppSelector((state) => state.auth.realUser);
  const { effectiveStaff } = useStaffView(user);
  const enabled = !!user && (isRolloutFlagOn("personalisedWelcome") || effectiveStaff);
  const [hasWaitedEnough, setHasWaitedEnough] = useState(false);

  const query = personalisedWelcomeQuery(user?.id, language);
  const { data } = useQuery({
    ...query,
    enabled,
    // Its steps are taken on other pages.
    staleTime: 2000,
    refetchOnWindowFocus: false,
    // A ready welcome that is being refreshed is polled too, as its content may still change.
    refetchInterval: ({ state }) => isInTheMaking(state.data) && !hasWaitedEnough && POLL_MS,
  });

  // A welcome that comes while the home is in use waits to be opened, and moves nothing.
  if (data?.status === "pending" && !isHeldBack) setIsHeldBack(true);

  const isWaiting = isInTheMaking(data);
  // The time runs from the start of the wait and not from the latest poll, because isWaiting stays
  // true between answers. The cleanup resets the flag, which gives a later wait its full 90
  // seconds.
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(() => setHasWaitedEnough(true), LONGEST_WAIT_MS);
    return () => {
      clearTimeout(timer);
      setHasWaitedEnough(false);
    };
  }, [isWaiting]);

  // Replaces the cached welcome without another request: after a dismissal, a status of
  // "dismissed" makes showWelcome false at once.
  const onSuccess = (welcome: PersonalisedWelcome) => client.setQueryData(query.queryKey, welcome);
  return {
    data,
    showWelcome: enabled && data?.status === "ready",
    showPending: enabled && data?.status === "pending" && !hasWaitedEnough,
    isHeldBack,
    open: () => setIsHeldBack(false),
    choosing: useMutation({
      mutationFn: (type: string) => PersonalisedWelcomeService.setOrganisationType(type, language),
      onSuccess,
    }),
    dismissing: useMutation({ mutationFn: () => PersonalisedWelcomeService.dismiss(language), onSuccess }),
  };
}
