import { useTranslation } from "react-i18next";
import { useContractsLabels } from "../../useContractsLabels";

/** The texts of contracts that are made together, with the formats of all contracts. */
export function useBatchLabels() {
  const { t: _t, ...labels } = useContractsLabels();
  const { t } = useTranslation("eventContractBatches");
  return { ...labels, t, reasonLabel: (code: string) => t([`reasons.${code}`, "reasons.other"]) };
}
