/*
 * Polls a job that builds a website and shows its progress, then its outcome, in a dialog. Closing
 * the dialog only hides it: polling goes on, and the result is told in a toast instead. For that
 * the component has to stay mounted after it is closed. The job's data decides which dialog is
 * drawn, while `isOpen` decides whether the dialog or a toast does the telling.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { refresh } from "@/kernel/cache/refresh";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { sitesPath } from "./site-queries";
import { aiStartQuery, outcomeOf, START_STAGES } from "./site-starts";

interface AiStartProgressProps {
  brandId: string;
  jobId: string;
  /** Starts the same again. */
  onRetry: () => void;
  onUseTemplate: () => void;
}

/** Follows Orin while she builds a website: in a dialog and, once that is closed, up to a message. */
export function AiStartProgress({ brandId, jobId, onRetry, onUseTemplate }: AiStartProgressProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "aiStart" });
  const navigate = useNavigate();
  const [isOpen, setIsOpen] = useState(true);
  // Polling counts as busy until there is an outcome. The limit of 180_000 against a step of 2000
  // leaves room for about 90 polls before `hasTimedOut`. `staleTime: 0` makes a cached answer
  // count as stale at once, so an old stage isn't taken for the current one.
  const job = usePolledQuery(
    { ...aiStartQuery(brandId, jobId), staleTime: 0 },
    { isBusy: (start) => !outcomeOf(start), every: 2000, limit: 180_000 },
  );
  // Until the first answer the job is shown as queued and there is no `siteId`.
  const { stage = "queued", siteId } = job.data ?? {};
  const outcome = job.data && outcomeOf(job.data);
  const isTakingLong = job.hasTimedOut;

  const openDraft = () => void navigate(`/brand/${brandId}/websites/${siteId}`);
  const close = () => setIsOpen(false);

  // As an effect event it reads the latest `isOpen` and texts without making the effect depend on
  // them. Closing the dialog therefore doesn't set off a toast by itself: one that is closed after
  // the outcome was shown stays quiet.
  const tell = useEffectEvent(() => {
    // Comes before the check of `isOpen`, because the list of websites has to be refreshed whether
    // or not the dialog is open.
    if (outcome) void refresh({ path: sitesPath(brandId) });
    if (isOpen) return;
    const stays = { autoClose: false } as const;
    if (outcome === "ready")
      showToast(t("readyToast"), "success", { ...stays, action: { label: t("openDraftAction"), onClick: openDraft } });
    else if (outcome === "failed") showToast(t("failedToast"), "error", stays);
    else if (isTakingLong) showToast(t("takingLongToast"), "info");
  });
  // Runs when the outcome or the time-out changes. A slow job can so give two messages: first that
  // it is taking long, later that it is ready or has failed.
  useEffect(() => tell(), [outcome, isTakingLong]);

  // Closes the dialog before handing over, so that it doesn't stay open over what the caller shows
  // next.
  const leadOn = (go: () => void) => () => {
    close();
    go();
  };
  const useTemplate = (
    <Button variant="tertiary" onClick={leadOn(onUseTemplate)}>
      {t("useTemplate")}
    </Button>
  );

  // A failed job may still have left a website behind. Its draft is offered only if there is a
  // `siteId`, as `openDraft` needs one for its path.
  if (outcome === "failed")
    return (
      <BaseModal
        isOpen={isOpen}
        title={t("failedTitle")}
        onClose={close}
        actions={
          <>
            {siteId && (
              <Button variant="ghost" className="tw:mr-auto" onClick={openDraft}>
                {t("openDraft")}
              </Button>
            )}
            {useTemplate}
            <Button onClick={leadOn(onRetry)}>{t("retry")}</Button>
          </>
        }
      >
        <p>{t("failedBody")}</p>
      </BaseModal>
    );

  // A failure has returned above, so from here on any outcome means that the website is ready.
  return (
    <BaseModal
      isOpen={isOpen}
      title={t(outcome ? "readyToast" : "progressTitle")}
      onClose={close}
      actions={
        <>
          {isTakingLong && useTemplate}
          <Button variant="tertiary" onClick={close}>
            {t("closeWhileBuilding")}
          </Button>
          {outcome && <Button onClick={openDraft}>{t("openDraftAction")}</Button>}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {!outcome && <p>{t("building")}</p>}
        <ol aria-label={t("stepsLabel")} className="tw:flex tw:flex-col tw:gap-2.5">
          {START_STAGES.map((each, place) => {
            // With the third stage current, places 0 and 1 are done, 2 is current and the rest
            // wait. An outcome marks all as done, whatever stage was reported last.
            const isDone = !!outcome || place < START_STAGES.indexOf(stage);
            const isCurrent = !isDone && each === stage;
            return (
              <li
                key={each}
                aria-current={isCurrent ? "step" : undefined}
                className={cn(
                  "tw:flex tw:items-center tw:gap-2.5",
                  isCurrent ? "tw:font-medium" : !isDone && "tw:text-ink-faint",
                )}
              >
                <Icon
                  name={isDone ? "tick-circle" : isCurrent ? "spinner" : "minus"}
                  size={18}
                  className={cn(isDone && "tw:text-positive", isCurrent && "tw:animate-spin tw:text-accent")}
                />
                {t(`stages.${each}`)}
              </li>
            );
          })}
        </ol>
        {!outcome && (isTakingLong || job.isError) && (
          <Callout iconName="warning">
            {t(isTakingLong ? "takingLong" : "checkFailed")}
            <Button variant="tertiary" size="sm" isLoading={job.isFetching} onClick={job.keepWaiting}>
              {t("checkAgain")}
            </Button>
          </Callout>
        )}
        {!outcome && <p className="tw:text-sm tw:text-ink-soft">{t("canClose")}</p>}
      </div>
    </BaseModal>
  );
}
