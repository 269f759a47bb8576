import { useTranslation } from "react-i18next";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { FinanceHelpSettings } from "../home/proposals/FinanceHelpSettings";

/** What the assistant may do for the brand, folded until somebody wants to change it. It needs the catalogue "vaultOrin". */
export function FinanceHelpSettingsPanel({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vaultOrin");
  return (
    <DisclosurePanel title={t("settings.title")}>
      <FinanceHelpSettings brandId={brandId} />
    </DisclosurePanel>
  );
}
