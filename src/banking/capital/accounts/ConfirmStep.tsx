/*
 * Asks again before saving an account whose circumstances have moved on. Confirming fetches a
 * fresh review and sends the change only if it matches the one on screen; otherwise the fresh one
 * is shown and has to be confirmed in turn. So nothing goes out on numbers that the user hasn't
 * seen.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import type { TemplateReview } from "../capital-records";
import type { TemplateRecoveryRecord } from "../capital-recovery";
import type { TemplateWrite } from "../provider-service";
import { expecting, reviewOf, type AccountSteps } from "./useAccountSteps";

export function ChangeSummary({ change }: { change: TemplateRecoveryRecord }) {
  const { t } = useTranslation("banking");
  return (
    <DefinitionList layout="rows">
      <DefinitionItem label={t("capitalRepayment.provider.label")}>{change.providerDisplayName}</DefinitionItem>
      <DefinitionItem label={t("capitalRepayment.destination.label")}>{change.destinationDisplayName}</DefinitionItem>
      <DefinitionItem label={t("capitalProviderAccounts.newAccount")}>{change.beneficiaryMask}</DefinitionItem>
    </DefinitionList>
  );
}

interface Props {
  steps: AccountSteps;
  write: TemplateWrite;
  /** None where it couldn't be read. */
  review: TemplateReview | undefined;
}

/** Shown when the account or its agreements have changed since the user looked at them. */
export function ConfirmStep({ steps, write, review }: Props) {
  const { t } = useTranslation("banking");
  // Survives the move from this view to itself, since the same component stays mounted.
  const [hasChangedAgain, setHasChangedAgain] = useState(false);
  const { change, account } = write;

  async function confirm() {
    const fresh = await reviewOf(change);
    // If the screen showed 3 affected agreements and there are now 4, nothing is sent; the step
    // shows 4, and confirming that sends it if it still holds.
    const isSame =
      fresh.currentTemplateId === review?.currentTemplateId && fresh.affectedAgreements === review.affectedAgreements;
    // The rest of the change is kept, its request id included; only the expectations are renewed
    // from the fresh review.
    if (isSame) return steps.send({ account, change: { ...change, ...expecting(fresh) } });
    // Without an earlier review this was a first successful load, not another change, so the text
    // stays the same.
    setHasChangedAgain(!!review);
    steps.go({ view: "confirm", write, review: fresh });
  }

  const action = review?.affectedAgreements ? "confirmReplacement" : "confirmAccountSave";
  // With no review to confirm, the button offers a retry, which runs the same function. Closing
  // depends on the account details: with them the user returns to the overview, and without them
  // the change goes back to the reconcile step as still pending.
  return (
    <FormDialog
      title={t("capitalProviderAccounts.confirmTitle")}
      initialValues={{}}
      draftName={false}
      staysWhileSubmitting
      cancelLabel={t("common.buttonBack")}
      submitLabel={review ? t(`capitalProviderAccounts.${action}`) : t("common.buttonRetry")}
      failureText={t("capitalProviderAccounts.accountSaveError")}
      onSubmit={(_, { keepEditing }) => confirm().then(keepEditing)}
      onClose={() => steps.go(account ? { view: "overview" } : { view: "reconcile", pending: change })}
    >
      <Callout iconName="warning" role="alert">
        {t(`capitalProviderAccounts.${hasChangedAgain ? "reviewChangedAgain" : "reviewChanged"}`)}
      </Callout>
      <ChangeSummary change={change} />
      <p className="tw:font-medium">
        {review
          ? t("capitalProviderAccounts.affected", { count: review.affectedAgreements })
          : t("capitalProviderAccounts.reviewFailed")}
      </p>
    </FormDialog>
  );
}
