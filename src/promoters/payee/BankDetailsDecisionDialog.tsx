/*
 * Asks for confirmation before a payee's bank details are approved or rejected for a brand, then
 * sends the decision. The form calls submit, which goes through decide; the failure callback there
 * puts a refusal into words. submit then reloads the list of recipients and either throws the
 * failure on to the form or turns it into a toast.
 */
import { useTranslation } from "react-i18next";
import { beneficiaryKeys } from "@/banking/banking-keys";
import { useBankingWrite } from "@/banking/useBankingWrite";
import { isAbortError } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { showToast } from "@/kit/popups/toast";
import { parsePayoutFailure, payoutErrorText } from "../commission/commission-failures";
import { COMMISSION } from "../commission-paths";
import { isReasonValid, PayoutReasonField } from "../payouts/PayoutReasonField";
import { decideBankDetails, recipientsPath, type Decision } from "./bank-review";

interface Props {
  brandId: string;
  decision: Decision;
  onClose: () => void;
}

export function BankDetailsDecisionDialog({ brandId, decision, onClose }: Props) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "bankDetails" });
  const { t: errors } = useTranslation("promoterCommission", { keyPrefix: "errors" });
  const format = useFormat();
  const { mode, recipient } = decision;
  const { currency, changedFrom, trust } = recipient;
  const name = recipient.name || t("unnamed");
  // Rejecting needs a valid reason before the form can be submitted. Approving shows no reason
  // field and isn't held back by it.
  const isRejecting = mode === "reject";

  const decide = useBankingWrite({
    brandId,
    // The whole decision is passed on, so the service has both the mode and the recipient,
    // together with the headers that useBankingWrite supplies.
    write: (reason: string, { headers }) => decideBankDetails(brandId, decision, reason, headers),
    summary: () => ({ kind: "trustRecipient", payeeName: name }),
    refreshes: { path: COMMISSION, queryKey: beneficiaryKeys.all(brandId) },
    success: t(isRejecting ? "rejected" : "approved", { name }),
    failure(failure) {
      // The ready time in the failure is preferred to the one loaded with the list, which may be
      // older. Codes other than the two handled here get the general payout text.
      const { code, readyAt } = parsePayoutFailure(failure);
      if (code === "cooling_down") return errors("coolingDown", { time: format.moment(readyAt ?? trust.readyAt) });
      return code === "version_conflict" ? t("decidedMeanwhile") : payoutErrorText(failure);
    },
  });

  async function submit({ reason }: { reason: string }) {
    try {
      await decide(reason.trim());
    } catch (failure) {
      // A refusal can mean that the row on the page is out of date, so the recipients are reloaded
      // after any failure except an abort. The reload isn't awaited, which lets the message appear
      // without waiting for it.
      if (!isAbortError(failure)) void refresh({ path: recipientsPath(brandId) });
      const { code } = parsePayoutFailure(failure);
      // With these two codes the recipient is gone or was decided on meanwhile, so sending the
      // same decision again from this dialog wouldn't help. They end here as a warning; all other
      // failures are thrown on to the form.
      if (code !== "recipient_not_found" && code !== "version_conflict") throw failure;
      showToast(claimFailure(failure), "warning");
    }
  }

  return (
    <FormDialog
      title={t(`${mode}Title`, { name })}
      submitLabel={t(`${mode}Confirm`)}
      tone={isRejecting ? "danger" : "default"}
      draftName={false}
      staysWhileSubmitting
      initialValues={{ reason: "" }}
      isSubmitDisabled={({ reason }) => isRejecting && !isReasonValid(reason)}
      onSubmit={submit}
      onClose={onClose}
    >
      <DefinitionList layout="rows">
        <DefinitionItem label={t("person")}>{name}</DefinitionItem>
        <DefinitionItem label={t("currency")}>{currency}</DefinitionItem>
        <DefinitionItem label={t("bank")}>{recipient.display || t("noHint")}</DefinitionItem>
        {changedFrom && <DefinitionItem label={t("replaces")}>{changedFrom}</DefinitionItem>}
      </DefinitionList>
      <p>{t(`${mode}Body`, { name, currency })}</p>
      {isRejecting && <PayoutReasonField texts="bankDetails" rows={4} disabled={decide.isPending} isFirst />}
    </FormDialog>
  );
}
