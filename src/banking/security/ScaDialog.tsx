/*
 * Shows one open prompt of the security check in a modal and gives `useVerification` an element to
 * work in. The dialog itself only ever rejects the prompt, when it is closed; passing the check is
 * left to the hook, which receives the whole prompt. What the hook reports as `problem` decides
 * which buttons show, whether the form is visible and what closing means.
 */
import { useCallback } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { Spinner } from "@/kit/status/Spinner";
import { RequestCancelledError } from "../banking-errors";
import type { OpenPrompt } from "./sca-prompts";
import { ScaActionSummaryPanel } from "./ScaActionSummaryPanel";
import { useVerification } from "./useVerification";

export function ScaDialog({ prompt }: { prompt: OpenPrompt }) {
  const { t } = useTranslation("banking");
  const ownEmail = useAppSelector((state) => state.auth.user?.email);
  // The prompt's email is an empty string when the bank named none, so `||` is needed for the
  // fallback; `??` would keep the empty one.
  const email = prompt.userEmail || (ownEmail ?? "");
  // Stays the same function for as long as the prompt does, since it is handed to the hook, where
  // a new one on each render could pass for a change.
  const cancel = useCallback(() => prompt.reject(new RequestCancelledError()), [prompt]);
  const { place, isReady, problem, restart } = useVerification(prompt, email, cancel);
  // After a wrong code the bank's own form goes on.
  const isBroken = !!problem && problem !== "verificationFailed";
  // Once the check is broken, closing tells the caller what went wrong instead of reporting a
  // cancellation. `withScaRetry` passes either refusal on without another run.
  const close = isBroken ? () => prompt.reject(new ShownFailure(t(`sca.error.${problem}`))) : cancel;

  // After a wrong code the form stays in view and a new session is the lesser button; after other
  // problems the form is hidden and that button becomes the primary one. The form's element is
  // hidden, not removed, so the hook's ref still points to it on a restart.
  return (
    <BaseModal
      isOpen
      size="sm"
      isQuestion
      title={t("sca.modalTitle")}
      shouldCloseOnOverlayClick={false}
      onClose={close}
      actions={
        <>
          <Button variant="tertiary" onClick={close}>
            {t("common.buttonCancel")}
          </Button>
          {problem && (
            <Button variant={isBroken ? "primary" : "tertiary"} onClick={restart}>
              {t("sca.newSession")}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {prompt.actionSummary && <ScaActionSummaryPanel summary={prompt.actionSummary} />}
        <div className="tw:text-sm tw:text-ink-soft">
          <h3 className="tw:text-base tw:font-semibold tw:text-ink">{t("sca.labelTwoFactorAuth")}</h3>
          <p>{t("sca.descriptionRequiresAuth")}</p>
          <p className="tw:wrap-anywhere">
            {t("sca.labelVerifyingAs")} <strong className="tw:font-medium tw:text-ink">{email}</strong>
          </p>
        </div>
        {problem && (
          <Callout iconName="error-circle" role="alert">
            <strong className="tw:block tw:font-semibold">
              {t(isReady ? "sca.errorHeading" : "sca.setupErrorHeading")}
            </strong>
            {t(`sca.error.${problem}`)}
          </Callout>
        )}
        <div hidden={isBroken} className="tw:relative tw:min-h-36">
          {!isReady && (
            <output className="tw:absolute tw:inset-0 tw:flex tw:items-center tw:justify-center tw:gap-2 tw:text-sm tw:text-ink-soft">
              <Spinner />
              {t("sca.loadingEstablishing")}
            </output>
          )}
          <div ref={place} />
        </div>
        <p className="tw:flex tw:flex-wrap tw:justify-center tw:gap-x-4 tw:text-xs tw:text-ink-soft tw:*:flex tw:*:items-center tw:*:gap-1">
          <span>
            <Icon name="lock" size={12} />
            {t("sca.trustChipEncrypted")}
          </span>
          <span>
            <Icon name="key" size={12} />
            {t("sca.trustChipOneTime")}
          </span>
        </p>
      </div>
    </BaseModal>
  );
}
