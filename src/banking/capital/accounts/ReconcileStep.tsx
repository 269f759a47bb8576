/*
 * Asks for the beneficiary id that settles a write whose outcome is still pending, for an account
 * template or for one brand of a rollout. `pending` says which: a template goes back through
 * `steps.send`, which picks the next view itself, while a rollout item is written here and then
 * returns to its rollout. `onClose` is called without touching the recovery record, whereas
 * `leave` removes it.
 */
import { useTranslation } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { useBankingWrite } from "../../useBankingWrite";
import { BeneficiaryIdField, isBeneficiaryId } from "../capital-fields";
import { accountRecovery, openRollouts, type AccountRecovery, type RolloutRecoveryRecord } from "../capital-recovery";
import { CapitalProviderService } from "../provider-service";
import { ChangeSummary } from "./ConfirmStep";
import type { AccountSteps } from "./useAccountSteps";

interface Props {
  steps: AccountSteps;
  pending: AccountRecovery;
  onClose: () => void;
}

export function ReconcileStep({ steps, pending, onClose }: Props) {
  const { t } = useTranslation("banking");
  const reconcileItem = useBankingWrite({
    brandId: steps.brandId,
    platformAccountId: steps.platformAccountId,
    write: ({ rolloutId, itemId, beneficiaryId }: RolloutRecoveryRecord, { headers }) =>
      CapitalProviderService.reconcileRolloutItem(rolloutId, itemId, beneficiaryId, headers),
    success: t("capitalProviderAccounts.reconcileSuccess"),
    failure: t("capitalProviderAccounts.reconcileError"),
  });

  // The record goes, or `useAccountSteps` would open on this step again at its next mount. A
  // rollout is shown again with its items, so this one can be taken up later; a template starts
  // over at the overview.
  function leave() {
    accountRecovery.remove();
    steps.go(pending.kind === "rollout" ? { view: "rollout", rolloutId: pending.rolloutId } : { view: "overview" });
  }

  async function reconcile(beneficiaryId: string) {
    // No `account` is passed, which is how `send` tells a reconciliation from a new save. `leave`
    // is skipped because `finish` already clears the record.
    if (pending.kind === "template") return steps.send({ change: { ...pending, beneficiaryId } });
    try {
      await reconcileItem({ ...pending, beneficiaryId });
      openRollouts.addMoved(pending.rolloutId, pending.itemId);
    } catch (failure) {
      // This code says the item is not waiting to be reconciled, so there is no reason to stay;
      // the rollout is read afresh on return. Other failures are thrown on to the form and keep
      // the record.
      if (failureCode(failure) !== "capital_rollout_reconciliation_not_pending") throw failure;
      claimFailure(failure);
    }
    leave();
  }

  // A template also needs `platformAccountId` before it can be submitted; a rollout item does not.
  return (
    <FormDialog
      title={t("capitalProviderAccounts.reconcileTitle")}
      initialValues={{ beneficiaryId: pending.beneficiaryId }}
      draftName={false}
      staysWhileSubmitting
      cancelLabel={t("common.buttonClose")}
      submitLabel={t("capitalProviderAccounts.reconcileAction")}
      isSubmitDisabled={({ beneficiaryId }) =>
        !isBeneficiaryId(beneficiaryId) || (pending.kind === "template" && !steps.platformAccountId)
      }
      actions={({ isSubmitting }) => (
        <Button variant="tertiary" data-confirms disabled={isSubmitting} onClick={leave}>
          {t(`capitalProviderAccounts.${pending.kind === "rollout" ? "later" : "startAgain"}`)}
        </Button>
      )}
      onSubmit={({ beneficiaryId }, { keepEditing }) => reconcile(beneficiaryId.trim()).then(keepEditing)}
      onClose={onClose}
    >
      {steps.isUnkept && <Callout iconName="warning">{t("capitalProviderAccounts.unkept")}</Callout>}
      {pending.kind === "template" ? (
        <>
          <p>{t("capitalProviderAccounts.reconcileTemplate")}</p>
          <ChangeSummary change={pending} />
        </>
      ) : (
        <p>{t("capitalProviderAccounts.reconcileBrand", { brand: pending.itemBrandName })}</p>
      )}
      <BeneficiaryIdField />
    </FormDialog>
  );
}
