import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { usePassesLabels } from "../usePassesLabels";
import { CredentialsCard } from "./CredentialsCard";
import { PassTypesCard } from "./PassTypesCard";
import { PassViews } from "./PassViews";
import { ZonesCard } from "./ZonesCard";

/** What passes are made of: their types, the zones that these open, and what their holders wear. */
export function PassSetup() {
  const { t } = usePassesLabels();
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")}>
      <PassViews current="setup" />
      <PassTypesCard />
      <ZonesCard />
      <CredentialsCard />
    </DashboardSectionShell>
  );
}
