import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Infer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import type { socialInsightsPost } from "./insights-records";
import { findHashtagMedia, hashtagPath, type HashtagSearch } from "./performance-records";

export type HashtagMedia = Infer<ReturnType<typeof socialInsightsPost>>;

/** "#Winter_Lights" as "winter_lights"; null for what is no hashtag. Digits alone are none. */
export function toHashtag(typed: string): string | null {
  const hashtag = typed.trim().replace(/^#/, "").toLowerCase();
  return /^[\p{L}\p{N}_]{1,100}$/u.test(hashtag) && !/^\d+$/.test(hashtag) ? hashtag : null;
}

interface Buzz {
  draftHashtag: string;
  mode: HashtagSearch["mode"];
  /** The search whose posts are shown. */
  applied?: HashtagSearch;
  isInvalid?: boolean;
  latestItems: HashtagMedia[];
}

/** Searches an account's network for posts under a hashtag. Draw it with a key for each account: each starts clean. */
export function useEventBuzz(brandId: string, accountId: number) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "eventBuzz" });
  const [buzz, setBuzz] = useState<Buzz>({ draftHashtag: "", mode: "recent", latestItems: [] });
  const change = (values: Partial<Buzz>) => setBuzz((now) => ({ ...now, ...values }));
  const isAskedBy = ({ draftHashtag, mode }: Buzz, search?: HashtagSearch) =>
    search?.hashtag === toHashtag(draftHashtag) && search.mode === mode;

  const refresh = useWrite({
    write: (search: HashtagSearch, attempt) => findHashtagMedia(brandId, accountId, search, attempt),
    refreshes: { path: hashtagPath(brandId, accountId) },
    failure: t("refreshError"),
    // An answer that comes after the user has typed on isn't shown any more.
    onSuccess: (latestItems, search) =>
      setBuzz((now) => (isAskedBy(now, search) ? { ...now, applied: search, latestItems } : now)),
  });

  /** With what is typed, if that is a hashtag. */
  function search(run: (asked: HashtagSearch) => void): void {
    const hashtag = toHashtag(buzz.draftHashtag);
    change({ isInvalid: !hashtag });
    if (hashtag) run({ hashtag, mode: buzz.mode });
  }

  return {
    ...buzz,
    setDraftHashtag: (draftHashtag: string) => change({ draftHashtag, isInvalid: false }),
    setMode: (mode: HashtagSearch["mode"]) => change({ mode }),
    validationError: buzz.isInvalid ? t("invalidHashtag") : undefined,
    isRefreshing: isAskedBy(buzz, refresh.pendingInput),
    refreshFromInstagram: () => search(refresh.start),
    showSaved: () => search((applied) => change({ applied, latestItems: [] })),
  };
}
