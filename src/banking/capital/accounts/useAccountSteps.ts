/*
 * Holds the current view of the accounts dialog and carries an account write through to its end.
 * `send` stores a recovery record before writing; success clears it and moves on to a rollout, to
 * `onComplete` or to the overview, while certain failures lead to the reconcile or confirm step.
 * On mount a stored record is taken up again at the reconcile step, and for a template the server
 * is asked whether that write went through.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode, isAbortError, ShownFailure } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { notifySuccess } from "@/kernel/store/notices";
import { isRetryableFailure } from "../../banking-errors";
import type { Named } from "../capital-fields";
import type { CapitalProviderDestination, TemplateReview } from "../capital-records";
import { accountRecovery, openRollouts, type AccountRecovery, type TemplateRecoveryRecord } from "../capital-recovery";
import { CapitalProviderService, useCreateCapitalTemplate, type TemplateWrite } from "../provider-service";

export interface Target {
  provider: Named;
  destination: CapitalProviderDestination;
  /** What the user was shown. */
  review: TemplateReview;
}

type Step =
  | { view: "overview" | "provider" }
  | { view: "destination"; providerId: number }
  | ({ view: "account" } & Target)
  | { view: "confirm"; write: TemplateWrite; review: TemplateReview | undefined }
  | { view: "reconcile"; pending: AccountRecovery }
  | { view: "rollout"; rolloutId: number };

/**
 * Pins a write to what the review showed. `send` later reads `expectedCurrentTemplateId` to tell a
 * replacement from a first account.
 */
export const expecting = ({ currentTemplateId, affectedAgreements }: TemplateReview) => ({
  expectedCurrentTemplateId: currentTemplateId,
  expectedAffectedAgreements: affectedAgreements,
});

export const reviewOf = ({ providerId, destinationId }: TemplateRecoveryRecord) =>
  CapitalProviderService.readReview(providerId, destinationId);

/** Where the accounts dialog stands, and the write of an account that leads from one step to the next. */
export function useAccountSteps(brandId: string, platformAccountId: string, onComplete?: () => void) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalProviderAccounts" });
  // Read once, so `takeUp` judges the record found at mount and not one written later by `send` or
  // `keep`.
  const [stored] = useState(accountRecovery.read);
  const [step, go] = useState<Step>(stored ? { view: "reconcile", pending: stored } : { view: "overview" });
  const [isUnkept, setIsUnkept] = useState(false);
  const create = useCreateCapitalTemplate(brandId, platformAccountId, t("accountSaveError"));
  const reconcile = useCreateCapitalTemplate(brandId, platformAccountId, t("reconcileError"));
  // Answers can arrive after the dialog has unmounted; this keeps them from calling `onComplete`
  // or finishing a recovery then.
  const isOpen = useRef(true);

  const toOverview = () => go({ view: "overview" });
  const keep = (pending: AccountRecovery) => setIsUnkept(!accountRecovery.write(pending));

  function toRollout(rolloutId: number, provider: Named, destinationId: number): void {
    openRollouts.add({ rolloutId, provider: { id: provider.id, displayName: provider.displayName }, destinationId });
    go({ view: "rollout", rolloutId });
  }

  /** The bank has confirmed the account. */
  function finish(change: TemplateRecoveryRecord, rolloutId?: number | null): void {
    // A rollout comes before `onComplete`, since its brands still have to be moved.
    accountRecovery.remove();
    setIsUnkept(false);
    const provider = { id: change.providerId, displayName: change.providerDisplayName };
    if (rolloutId) return toRollout(rolloutId, provider, change.destinationId);
    if (onComplete && isOpen.current) onComplete();
    else toOverview();
  }

  // The write that was interrupted may have gone through.
  const takeUp = useEffectEvent(async () => {
    if (stored?.kind !== "template") return;
    const review = await reviewOf(stored).catch(() => undefined);
    // The same `requestId` shows that the stored write took effect. Without a match, or when the
    // read fails, the reconcile step stays open.
    if (isOpen.current && review?.requestId === stored.requestId) finish(stored, review.openRolloutId);
  });
  useEffect(() => {
    // Set again on each run, because React's Strict Mode runs the cleanup and then the effect once
    // more; otherwise the ref would stay false.
    isOpen.current = true;
    void takeUp();
    return () => void (isOpen.current = false);
  }, []);

  /** Saves or reconciles an account. A failure that leads to no other step is thrown. */
  async function send(write: TemplateWrite): Promise<void> {
    const { change, account } = write;
    // A new save must not start without its record, as a lost answer could then not be traced. A
    // reconciliation goes on regardless and just raises the `isUnkept` warning.
    if (!account) keep(change);
    else if (!accountRecovery.write(change)) throw new ShownFailure(t("accountSaveError"));
    try {
      const { rollout } = await (account ? create : reconcile)(write);
      const unmoved = change.expectedCurrentTemplateId ? "accountUpdatedNoRollout" : "accountCreated";
      const saved = rollout ? "accountReplaced" : unmoved;
      notifySuccess(t(account ? saved : "reconcileSuccess"));
      finish(change, rollout?.id);
    } catch (failure) {
      const code = failureCode(failure);
      // Returns before the removal below, so the record is still there while the user reconciles.
      if (code === "capital_template_creation_pending") {
        claimFailure(failure);
        return go({ view: "reconcile", pending: change });
      }
      // After a lost answer the record is the only way to learn what became of the account.
      if (account && (isAbortError(failure) || !isRetryableFailure(failure))) accountRecovery.remove();
      if (account && isAbortError(failure) && isOpen.current) onComplete?.();
      if (code !== "capital_template_review_stale") throw failure;
      claimFailure(failure);
      // The review has changed since the user saw it, so the same write returns to confirmation
      // with a newly read review, or with none if that read fails.
      go({ view: "confirm", write, review: await reviewOf(change).catch(() => undefined) });
    }
  }

  return { brandId, platformAccountId, step, go, toOverview, toRollout, keep, isUnkept, send };
}

export type AccountSteps = ReturnType<typeof useAccountSteps>;
