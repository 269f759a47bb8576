/*
 * Runs the bank's "kyc" SDK element inside a modal. The effect authorizes the SDK, creates the
 * element and mounts it in an empty div, and the element's events then set the state or close the
 * dialog. A retry after failure sets the state back to loading, which reruns the effect with a new
 * authorization. Closing goes through `close`, which starts a refresh of the brand's banking data
 * without waiting for it.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { notifySuccess } from "@/kernel/store/notices";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { authorizeBankSdk, createBankElement } from "../account/bank-sdk";
import { bankingKeys } from "../banking-keys";
import { bankingPath } from "../requests/banking-reads";

/** The bank's own identity check. */
export function OnboardingDialog({ brandId, onClose }: { brandId: string; onClose: () => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "onboarding" });
  const place = useRef<HTMLDivElement>(null);
  const [state, setState] = useState<"loading" | "ready" | "failed">("loading");
  const hasFailed = state === "failed";

  function close() {
    void refresh({ queryKey: bankingKeys.root(brandId) });
    onClose();
  }
  // As an effect event it sees the latest `t` and `onClose` without being a dependency, so a
  // parent's re-render doesn't restart the check.
  const end = useEffectEvent((isSent: boolean) => {
    if (isSent) notifySuccess(t("sent"));
    close();
  });

  useEffect(() => {
    // Failing reruns the effect: the cleanup of the failed run destroys its element, and nothing
    // new starts until a retry.
    if (hasFailed) return undefined;
    const life = new AbortController();
    const fail = () => void (life.signal.aborted || setState("failed"));
    async function start() {
      const authorization = await authorizeBankSdk(bankingPath(brandId, "onboarding-url"), life.signal);
      const element = await createBankElement("kyc", authorization);
      // The dialog may close during either await. The abort has then already fired, and a listener
      // added now would not run, so the element is destroyed here.
      if (life.signal.aborted || !place.current) return element.destroy();
      life.signal.addEventListener("abort", () => element.destroy());
      element.on("ready", () => setState("ready"));
      element.on("success", () => end(true));
      element.on("cancel", () => end(false));
      element.on("error", fail);
      element.mount(place.current);
    }
    start().catch(fail);
    return () => life.abort();
  }, [brandId, hasFailed]);

  return (
    <BaseModal isOpen size="lg" title={t("title")} shouldCloseOnOverlayClick={false} onClose={close}>
      {hasFailed && <RetryPanel title={t("failed")} onRetry={() => setState("loading")} />}
      <div hidden={hasFailed} className="tw:relative tw:min-h-96">
        {state === "loading" && (
          <div className="tw:absolute tw:inset-0">
            <LoadingPanel rows={5} />
          </div>
        )}
        <div ref={place} />
      </div>
    </BaseModal>
  );
}
