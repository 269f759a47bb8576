/*
 * Shows the organiser the full contract above the form that signs it. The contract's fields are
 * spread into `ContractText`, and the signing goes straight to `onSign`.
 */
import { BaseModal } from "@/kit/dialogs/BaseModal";
import type { Contract } from "../contracts";
import { ContractSignForm, type ContractSigning } from "../ContractSignForm";
import { ContractText } from "../ContractText";
import { useContractsLabels } from "../useContractsLabels";

interface ContractCountersignDialogProps {
  contract: Contract;
  /**
   * The dialog never calls `onClose` after a signature, so whoever provides this has to close it
   * once the promise settles well.
   */
  onSign: (signing: ContractSigning) => Promise<unknown>;
  onClose: () => void;
}

export function ContractCountersignDialog({ contract, onSign, onClose }: ContractCountersignDialogProps) {
  const { t } = useContractsLabels();
  return (
    <BaseModal isOpen size="lg" title={t("countersign.title")} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p>{t("countersign.body", { name: contract.counterpartyName })}</p>
        <div className="tw:rounded-card tw:border tw:border-line tw:p-4">
          <ContractText {...contract} />
        </div>
        <ContractSignForm consentText={t("sign.consent")} signLabel={t("countersign.confirm")} onSign={onSign} />
      </div>
    </BaseModal>
  );
}
