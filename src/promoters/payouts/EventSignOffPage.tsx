/*
 * Opens the sign-off drawer of the current event on top of the commission panel, or explains that
 * sign-off isn't available for it. The event comes from useTeamTenant, and its `hasSignOff` flag
 * decides between the two.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { commissionAddress, commissionPath } from "../commission-paths";
import { CommissionPanel } from "../commission/CommissionPanel";
import { useTeamTenant } from "../commission/useTeamTenant";
import { SignOffDrawer } from "./SignOffDrawer";

/** An event's own sign-off, over its commission tab. */
export function EventSignOffPage() {
  const { t } = useTranslation("promoterCommission");
  const event = useTeamTenant();
  const navigate = useNavigate();
  // Both the back link and the closing drawer lead here. Closing replaces the history entry, so
  // the browser's back button doesn't open the drawer again.
  const tab = commissionAddress(event);
  if (!event.hasSignOff)
    return (
      <DashboardSectionShell title={t("signOff.title")} back={{ to: tab, label: t("payouts.back") }}>
        <EmptyState
          iconName="bank"
          title={t("signOff.notAvailableTitle")}
          description={t("errors.payoutsNotAvailable")}
        />
      </DashboardSectionShell>
    );
  return (
    <CommissionPanel>
      <SignOffDrawer path={commissionPath(event, "sign-off")} onClose={() => void navigate(tab, { replace: true })} />
    </CommissionPanel>
  );
}
