/*
 * Loads a saved recipient, lets the user change it in the shared form and sends the changes as a
 * patch. Until there is a record a plain modal shows the loading state or the failure. After that
 * the form stays, even if a later refresh fails, and is disabled until the record has been read
 * again.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { bankingErrorText } from "../banking-errors";
import { beneficiaryKeys } from "../banking-keys";
import { fetchForSave, refreshBanking } from "../requests/banking-reads";
import { beneficiaryQuery, useBeneficiary } from "./beneficiary";
import { toBeneficiaryFormValues, type BeneficiaryPayload } from "../beneficiary-values";
import { BeneficiaryFormDialog } from "../BeneficiaryForm";
import { useBankingWrite } from "../useBankingWrite";
import { beneficiaryPath } from "./useBeneficiaryRowActions";

interface Props {
  brandId: string;
  beneficiaryId: string;
  onClose: () => void;
}

export function EditBeneficiaryModal({ brandId, beneficiaryId, onClose }: Props) {
  const { t } = useTranslation("banking");
  const recipient = useBeneficiary(brandId, beneficiaryId);
  const save = useBankingWrite({
    brandId,
    // The id is part of the path, so the body holds only the form's payload.
    write: (changes: BeneficiaryPayload, attempt) =>
      apiClient.patch(beneficiaryPath(brandId, beneficiaryId), changes, attempt),
    success: t("editBeneficiary.saved"),
    failure: t("editBeneficiary.failed"),
  });
  const title = t("editBeneficiary.modalTitle");
  const reload = () => refreshBanking(beneficiaryKeys.detail(brandId, beneficiaryId));

  // Tests for data, not for an error: a failed refresh still has the earlier record, and swapping
  // the form for this modal would take it away from the user.
  if (!recipient.data)
    return (
      <BaseModal isOpen size="lg" title={title} onClose={onClose}>
        <LoadState of={recipient}>{() => null}</LoadState>
      </BaseModal>
    );
  // `now` fetches the recipient again when called and turns it into form values, so the form can
  // get at the current record and not just the one it was opened with. The notice about trust
  // appears only for a recipient that is trusted at present.
  return (
    <BeneficiaryFormDialog
      {...{ brandId, title, onClose }}
      submitLabel={t("common.buttonSaveChanges")}
      beneficiary={recipient.data}
      kept={{ name: beneficiaryId }}
      now={async () => toBeneficiaryFormValues(await fetchForSave(beneficiaryQuery(brandId, beneficiaryId)))}
      disabled={recipient.isFetching || recipient.isError}
      onSubmit={save}
    >
      {recipient.isError && (
        <Callout role="alert" iconName="error-circle">
          <p>{bankingErrorText(recipient.error, t("editBeneficiary.refreshFailed"))}</p>
          <Button variant="tertiary" size="xs" fitContent isLoading={recipient.isFetching} onClick={reload}>
            {t("common.buttonRetry")}
          </Button>
        </Callout>
      )}
      <Callout>
        {recipient.data.trust.state === "trusted" && <p>{t("editBeneficiary.resetsTrust")}</p>}
        <p>{t("editBeneficiary.stopsPayments")}</p>
      </Callout>
    </BeneficiaryFormDialog>
  );
}
