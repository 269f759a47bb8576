import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { commissionAddress } from "../commission-paths";
import { useTeamTenant } from "../commission/useTeamTenant";

/** In place of a payouts page, at an event or at a brand that doesn't pay its promoters here. */
export function PayoutsNotAvailable({ title }: { title?: string }) {
  const { t } = useTranslation("promoterCommission");
  const back = { to: commissionAddress(useTeamTenant()), label: t("bankDetails.back") };
  return (
    <DashboardSectionShell title={title ?? t("bankDetails.title")} back={back}>
      <SurfaceCard>
        <EmptyState
          iconName="cash-money"
          title={t("bankDetails.notAvailableTitle")}
          description={t("errors.payoutsNotAvailable")}
        />
      </SurfaceCard>
    </DashboardSectionShell>
  );
}
