/*
 * Shows how far the signed-in user's identity check has come, and lets an unverified user open the
 * provider's page. The status is read from the user in the store, not from the answer to the
 * start. After a start the component therefore keeps refreshing the user, and the new value in the
 * store changes what is drawn. The refreshing ends by itself once the user is verified.
 */
import { useMutation } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readResource, unwrapData } from "@/kernel/api/loose-values";
import { holdsSecret } from "@/kernel/cache/query-options";
import { openTab } from "@/kernel/open-tab";
import { useLatestIdentity, VERIFICATION_SECTION } from "@/kernel/roles/identity-check";
import { isIdentityPending, isIdentityVerified } from "@/kernel/roles/roles";
import { refreshUser } from "@/kernel/session/session-actions";
import { reportApiError } from "@/kernel/store/notices";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Icon } from "@/kit/icons/Icon";
import { sentenceGap } from "@/kit/values/sentences";

const LOOK_AGAIN_MS = 5000;
/** The address of the provider's page on which the user shows their document. */
async function requestVerification(): Promise<unknown> {
  const { data } = await apiClient.post("/user/identity-verification");
  return readResource(unwrapData(data)).url;
}

/** Says whether the signed-in user's identity is verified, and starts the check, whose result then shows by itself. */
export function IDVerificationForm({ customMessages }: { customMessages?: { pending?: string; unverified?: string } }) {
  const { t } = useTranslation("auth", { keyPrefix: "identity" });
  const dispatch = useAppDispatch();
  const verifyInfo = useAppSelector((state) => state.auth.user?.verifyInfo);
  // The word is also part of the translation keys and the key into customMessages, so renaming one
  // here breaks those lookups.
  const status = isIdentityVerified(verifyInfo) ? "verified" : isIdentityPending(verifyInfo) ? "pending" : "unverified";
  useLatestIdentity(status !== "verified");
  const start = useMutation({
    ...holdsSecret,
    // What openTab resolves to becomes start.data, which serves as the address of the link for
    // opening the page again. Without it the link is left out and the text stays as before the
    // start.
    mutationFn: () => openTab(requestVerification),
    onError: (failure) => reportApiError(failure, t("startFailed")),
  });

  // Right after a start the store can still say unverified, so the success of the mutation counts
  // as waiting too. That success is forgotten when the component unmounts, while a pending status
  // goes on counting.
  const awaitsResult = status === "pending" || (status === "unverified" && start.isSuccess);
  useEffect(() => {
    if (!awaitsResult) return undefined;
    // A hidden tab skips its turns. The focus listener makes up for that: somebody who comes back
    // from the provider's tab gets a refresh at once instead of after up to five seconds.
    const look = () => void (document.hidden || dispatch(refreshUser()));
    const timer = setInterval(look, LOOK_AGAIN_MS);
    window.addEventListener("focus", look);
    // Without this, the refreshes would go on after the result is in or the user has left the
    // page.
    return () => {
      clearInterval(timer);
      window.removeEventListener("focus", look);
    };
  }, [awaitsResult, dispatch]);

  // An empty or missing custom text falls back to the translation, and a verified user gets the
  // translation in any case.
  const message = (status !== "verified" && customMessages?.[status]) || t(`${status}.text`);
  return (
    <Card
      id={VERIFICATION_SECTION}
      icon="credentials"
      title={t("title")}
      aria-label={t("title")}
      addition={
        <output className="tw:flex">
          <StatusBadge size="small" status={status} text={t(`${status}.badge`)} />
        </output>
      }
      subtitle={message}
      className="tw:scroll-mt-20"
    >
      {status === "unverified" && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2">
          <Button isLoading={start.isPending} endIcon={<Icon name="export-arrow" />} onClick={() => start.mutate()}>
            {t("start")}
          </Button>
          <p className="tw:grow tw:basis-56 tw:text-sm tw:text-ink-soft">
            {t(start.data ? "opened" : "opensElsewhere")}
            {sentenceGap()}
            {start.data && (
              <a href={start.data} target="_blank" rel="noreferrer" className="tw:text-accent tw:underline">
                {t("openAgain")}
              </a>
            )}
          </p>
        </div>
      )}
    </Card>
  );
}
