/*
 * Posts a new recipient for a brand and gives the saved record to the caller. The form dialog
 * gathers the payload, the write hook sends it and the answer is read as a Beneficiary before the
 * success step runs. The same hook result drives both the submit and the notice inside the dialog.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useBrand } from "@/kernel/brands/brand-service";
import { beneficiaryKeys } from "../banking-keys";
import { bankingPath } from "../requests/banking-reads";
import { Beneficiary, ownNameOf } from "./beneficiary";
import type { BeneficiaryPayload } from "../beneficiary-values";
import { BeneficiaryFormDialog, type KeptAccount } from "../BeneficiaryForm";
import { UnclearRequestNotice } from "../requests/UnclearRequestNotice";
import { useBankingWrite } from "../useBankingWrite";

interface Props extends KeptAccount {
  brandId: string;
  /** What the recipient is called, where the user has said it already. */
  name?: string;
  onCreated?: (recipient: Beneficiary) => void;
  /** Also called after a save. */
  onClose: () => void;
}

/** Saves a new recipient. Draw it only while it is open. */
export function AddRecipientDialog({ brandId, kept, name, onCreated, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "createBeneficiary" });
  // Undefined while the brand has no data, and the form then gets no default bank country.
  const country = useBrand(brandId).data?.country;
  const create = useBankingWrite({
    brandId,
    creates: "recipient",
    async write(body: BeneficiaryPayload, attempt) {
      const sent = { ...body, request_id: attempt.requestId };
      const answer = await apiClient.post(bankingPath(brandId, "beneficiaries"), sent, attempt);
      return readAnswer(Beneficiary, answer);
    },
    // The payee's own name wins and the nickname stands in when that is empty. A null nickname
    // becomes undefined.
    summary: ({ beneficiary, nickname }) => ({
      kind: "addRecipient",
      payeeName: (ownNameOf(beneficiary) || nickname) ?? undefined,
    }),
    refreshes: { queryKey: beneficiaryKeys.listsRoot(brandId) },
    success: t("created"),
    failure: t("failed"),
    // The recipient is handed over before closing, because onClose may make the parent take this
    // dialog away.
    onSuccess(recipient) {
      onCreated?.(recipient);
      onClose();
    },
  });
  return (
    <BeneficiaryFormDialog
      {...{ brandId, kept, onClose }}
      title={t("modalTitle")}
      submitLabel={t("buttonSubmit")}
      defaultBankCountry={country}
      defaultCompanyName={name}
      onSubmit={create}
    >
      <UnclearRequestNotice of={create} />
    </BeneficiaryFormDialog>
  );
}
