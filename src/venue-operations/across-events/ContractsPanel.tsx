/*
 * Lays out the contracts hub as an introduction and three panels; it passes them no props and
 * holds no state, so each can be moved or removed without touching the others.
 */
import { useTranslation } from "react-i18next";
import { ContractsAcrossEventsPanel } from "./ContractsAcrossEventsPanel";
import { ContractTemplatesPanel } from "./ContractTemplatesPanel";
import { PaymentsDuePanel } from "./PaymentsDuePanel";

export function ContractsPanel() {
  const { t } = useTranslation("eventContracts", { keyPrefix: "hub" });
  return (
    <>
      <p className="tw:max-w-[80ch] tw:text-ink-soft">{t("intro")}</p>
      <PaymentsDuePanel />
      <ContractsAcrossEventsPanel />
      <ContractTemplatesPanel />
    </>
  );
}
