import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useWorkspace } from "@/workspace/useWorkspace";
import { contractsQuery, type Contract } from "./contracts";

/** Says, while somebody changes a fee, what was sent or signed about it: only a draft follows. */
export function useContractStays(isOf: (contract: Contract) => boolean, isChanged: boolean): string | undefined {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.form" });
  const { money } = useFormat();
  const { eventId, isLive, permissions } = useWorkspace();
  const enabled = isChanged && isLive && permissions.canViewFinance;
  const contracts = useQuery({ ...contractsQuery(eventId), enabled }).data ?? [];
  // The newest comes first.
  const agreed = contracts.find(
    (contract) => isOf(contract) && /^(sent|counterparty_signed|fully_signed)$/.test(contract.status),
  );
  if (!isChanged || !agreed?.feeCents) return undefined;
  return t("contractStays", { fee: money(agreed.feeCents, agreed.currency) });
}
