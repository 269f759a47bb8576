import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { apiClient, type ClientAnswer } from "@/kernel/api/api-client";
import { useLocale } from "@/kernel/format/useLocale";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";
import { toPersonalisedWelcome, type PersonalisedWelcome } from "./personalised-welcome";

const POLL_MS = 2500;
const LONGEST_WAIT_MS = 90_000;

const read = async (answer: Promise<ClientAnswer<{ data?: unknown }>>) =>
  toPersonalisedWelcome((await answer).data.data);

/** The welcome is written in the language that is asked for. */
export const PersonalisedWelcomeService = {
  get: (language: string) => read(apiClient.get("me/welcome", { params: { language } })),
  setOrganisationType: (type: string, language: string) =>
    read(apiClient.put("me/welcome", { organisation_type: type }, { params: { language } })),
  dismiss: (language: string) => read(apiClient.post("me/welcome/dismiss", {}, { params: { language } })),
};

const isInTheMaking = (welcome: PersonalisedWelcome | undefined) =>
  welcome?.status === "pending" || !!welcome?.refreshing;

export function usePersonalisedWelcome() {
  const client = useQueryClient();
  const language = useLocale();
  const user = useAppSelector((state) => state.auth.realUser);
  const { effectiveStaff } = useStaffView(user);
  const enabled = !!user && (isRolloutFlagOn("personalisedWelcome") || effectiveStaff);
  const [hasWaitedEnough, setHasWaitedEnough] = useState(false);

  const queryKey = ["personalised-welcome", user?.id, language];
  const { data } = useQuery({
    queryKey,
    queryFn: () => PersonalisedWelcomeService.get(language),
    enabled,
    // Its steps are taken on other pages.
    refetchOnMount: "always",
    refetchOnWindowFocus: false,
    refetchInterval: ({ state }) => isInTheMaking(state.data) && !hasWaitedEnough && POLL_MS,
  });

  const isWaiting = isInTheMaking(data);
  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(() => setHasWaitedEnough(true), LONGEST_WAIT_MS);
    return () => {
      clearTimeout(timer);
      setHasWaitedEnough(false);
    };
  }, [isWaiting]);

  const onSuccess = (welcome: PersonalisedWelcome) => client.setQueryData(queryKey, welcome);
  return {
    data,
    showWelcome: enabled && data?.status === "ready",
    showPending: enabled && data?.status === "pending" && !hasWaitedEnough,
    choosing: useMutation({
      mutationFn: (type: string) => PersonalisedWelcomeService.setOrganisationType(type, language),
      onSuccess,
    }),
    dismissing: useMutation({ mutationFn: () => PersonalisedWelcomeService.dismiss(language), onSuccess }),
  };
}
