import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import { FinanceHelpSettings } from "./home/proposals/FinanceHelpSettings";
import { usePaymentSettings } from "./payment-settings";

/** What the assistant may do for the brand, in a card of its own. It needs the catalogue "vaultOrin". */
export function FinanceHelpSettingsPanel({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vaultOrin");
  return (
    <Card title={t("settings.title")} aria-busy={usePaymentSettings(brandId).isLoading}>
      <FinanceHelpSettings brandId={brandId} />
    </Card>
  );
}
