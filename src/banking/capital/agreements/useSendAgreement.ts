import { useTranslation } from "react-i18next";
import { failureCode, isAbortError, ShownFailure } from "@/kernel/api/failures";
import { toSnakeCase } from "@/kernel/api/record";
import { claimFailure } from "@/kernel/form/untold-failures";
import { isRetryableFailure } from "../../banking-errors";
import { useBankingWrite } from "../../useBankingWrite";
import { CapitalAgreementService } from "../agreement-service";
import { agreementRecovery, type AgreementRecoveryRecord } from "../capital-recovery";

/** A request for an agreement, with the recipient that it repays; null for the provider's own account. */
export interface Proposal {
  beneficiaryId: string | null;
  record: AgreementRecoveryRecord;
}

/** Sends a proposal, which stays in the tab until its outcome is known. Gives false where the bank is yet to confirm. */
export function useSendAgreement(brandId: string) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment.toast" });
  const create = useBankingWrite({
    brandId,
    write({ beneficiaryId, record: { request, migration } }: Proposal, { headers }) {
      const more = { beneficiary_id: beneficiaryId ?? undefined, migration: migration && toSnakeCase(migration) };
      return CapitalAgreementService.create(brandId, { ...request, ...more }, headers);
    },
    success: t("proposed"),
    failure: t("proposeFailed"),
  });
  return async (proposal: Proposal): Promise<boolean> => {
    const stored = agreementRecovery(brandId, proposal.beneficiaryId);
    if (!stored.write(proposal.record)) throw new ShownFailure(t("proposeFailed"));
    try {
      await create(proposal);
      stored.remove();
      return true;
    } catch (failure) {
      if (failureCode(failure) === "capital_materialization_creation_pending") {
        claimFailure(failure);
        return false;
      }
      if (isAbortError(failure) || !isRetryableFailure(failure)) stored.remove();
      throw failure;
    }
  };
}
