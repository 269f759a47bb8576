/*
 * Starts a sweep on the server and tells when its results have arrived. The server answers the
 * request before the matches are there, so the hook remembers the `fan_matches` revision from
 * before the sweep and waits for a higher one. If none comes within `WATCH_MS`, it stops waiting,
 * reads the list again and says so in a toast.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { fanListPath } from "./customer-links";
import { useSocialLive } from "../frame/SocialLiveProvider";

const WATCH_MS = 120_000;

/** Has the server compare all fans with the brand's customers, and waits a while for what it finds. */
export function useMatchSweep(brandId: string, onQueued: () => void) {
  const { t } = useTranslation("socialFans", { keyPrefix: "toast" });
  const path = fanListPath(brandId);
  const { getCurrentRevision, revisions } = useSocialLive("fan_matches", path);
  // The revision before the sweep, or undefined while nothing is awaited. Started from 4, the wait
  // ends when the counter shows 5.
  const [sweptFrom, setSweptFrom] = useState<number>();
  const isWaiting = sweptFrom !== undefined;
  // The list is read again whenever this moves.
  if (isWaiting && (revisions.data?.revisions.fan_matches ?? 0) > sweptFrom) setSweptFrom(undefined);

  useEffect(() => {
    if (!isWaiting) return undefined;
    const timer = setTimeout(() => {
      setSweptFrom(undefined);
      void refresh({ path });
      showToast(t("matchRunSlow"), "info");
    }, WATCH_MS);
    // Cancels the timer when the results arrive, a new sweep starts or the page is left, so the
    // slow notice doesn't follow.
    return () => clearTimeout(timer);
  }, [isWaiting, path, t]);

  const sweep = useWrite({
    async write(_: void, attempt) {
      setSweptFrom(undefined);
      // Has to come before the request: a quick sweep could move the counter first, and the wait
      // would then start from the new value and miss it.
      const revision = await getCurrentRevision();
      await apiClient.post(`${path}/match-run`, undefined, attempt);
      return revision;
    },
    onSuccess(revision) {
      // Set after success alone, so a failed request leaves nothing to wait for.
      setSweptFrom(revision);
      onQueued();
    },
    success: t("matchRunQueued"),
    failure: t("matchRunFailed"),
  });
  return { start: sweep.start, isSweeping: isWaiting || sweep.isPending };
}
