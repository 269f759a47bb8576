/*
 * Takes the bank account that a provider's destination is repaid into, along with a reason. The
 * beneficiary form collects and submits the account, while this step keeps the reason and the
 * button's state. On saving, it pairs the account with a change record describing it and passes
 * both to the shared steps, which decide what comes next.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { BeneficiaryForm } from "../../BeneficiaryForm";
import type { BeneficiaryPayload } from "../../beneficiary-values";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { reuseOrNewRequest, type RequestIdentity } from "../../requests/request-ids";
import { isLongEnough } from "../capital-fields";
import { LONG_REASON } from "../capital-records";
import { expecting, type AccountSteps, type Target } from "./useAccountSteps";

/**
 * Ties the submit button in the dialog's footer to the form, as the button stands outside of it.
 */
const FORM_ID = "capital-provider-account-form";

function endingOf(account: BeneficiaryPayload): string {
  const bank = readRecord(readRecord(account.beneficiary).bank_details);
  // Spaces go before the cut: "1234 567 8" gives "5678", where cutting first would give "67 8".
  // The account number goes before the IBAN, and a shorter number is taken whole.
  return (readText(bank.account_number) || readText(bank.iban) || "").replaceAll(/\s/g, "").slice(-4);
}

export function AccountStep({ steps, provider, destination, review }: Target & { steps: AccountSteps }) {
  const { t } = useTranslation("banking");
  const { platformAccountId } = steps;
  const [reason, setReason] = useState("");
  const [isReady, setIsReady] = useState(false);
  const [isBusy, setIsBusy] = useState(false);
  // A ref, so that the identity outlasts renders and a second try can find it.
  const request = useRef<RequestIdentity>(undefined);
  const isComplete = !!platformAccountId && isLongEnough(reason, LONG_REASON);
  const action = t(`capitalProviderAccounts.${review.currentTemplateId ? "replaceAccount" : "addAccount"}`);

  function save({ beneficiary, transfer_methods }: BeneficiaryPayload) {
    const account = { beneficiary, transfer_methods };
    // Repeats the button's condition because the form calls this function itself, and a save
    // without a full reason or platform account must not go out.
    if (!isComplete) throw new ShownFailure(t("capitalProviderAccounts.reasonRequired"));
    // The earlier identity is passed with a key made of the account and the trimmed reason, so
    // that repeating the same save can keep its request id. Spaces around the reason don't count
    // as a change.
    request.current = reuseOrNewRequest(request.current, JSON.stringify([account, reason.trim()]), "capital_account");
    // The record names the account by its last digits only; the full details travel beside it in
    // `account`. The spread at the end ties the change to the review that this step showed.
    const change = {
      kind: "template" as const,
      providerId: provider.id,
      providerDisplayName: provider.displayName,
      destinationId: destination.id,
      destinationDisplayName: destination.displayName,
      bankCountryCode: destination.bankCountryCode,
      accountCurrency: destination.accountCurrency,
      platformAccountId,
      requestId: request.current.requestId,
      reason: reason.trim(),
      beneficiaryMask: `${t("capitalProviderAccounts.maskedAccount")} ${endingOf(account)}`,
      beneficiaryId: "",
      ...expecting(review),
    };
    return steps.send({ change, account });
  }

  // While a save runs, closing does nothing, so its outcome isn't lost from view. The reason lives
  // outside the form's own values, so it is handed over to be kept and restored with the draft.
  return (
    <BaseModal
      isOpen
      size="lg"
      title={`${provider.displayName} · ${destination.displayName}`}
      shouldCloseOnOverlayClick={false}
      onClose={() => isBusy || steps.toOverview()}
      actions={
        <>
          <Button variant="tertiary" disabled={isBusy} onClick={steps.toOverview}>
            {t("common.buttonBack")}
          </Button>
          <Button type="submit" form={FORM_ID} isLoading={isBusy} disabled={!isReady || !isComplete}>
            {action}
          </Button>
        </>
      }
    >
      <BeneficiaryForm
        formId={FORM_ID}
        kept={{ name: String(destination.id), beside: reason, onRestore: setReason }}
        brandId={steps.brandId}
        platformAccountId={platformAccountId}
        defaultBankCountry={destination.bankCountryCode}
        defaultAccountCurrency={destination.accountCurrency}
        lockCurrency
        hideNickname
        onSubmit={save}
        onSubmittingChange={setIsBusy}
        onSchemaReadyChange={setIsReady}
      >
        {review.affectedAgreements > 0 && (
          <Callout iconName="warning">
            {t("capitalProviderAccounts.affected", { count: review.affectedAgreements })}
          </Callout>
        )}
        <TextAreaField
          name="reason"
          label={t("capitalRepayment.reason")}
          hint={t("capitalProviderAccounts.reasonRequired")}
          required
          onChange={setReason}
        />
      </BeneficiaryForm>
    </BaseModal>
  );
}
