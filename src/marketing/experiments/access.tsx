/*
 * Works out whether the current user may use an event's experiments, and shows a callout to those
 * who may not. The callout asks the same hook for its reason, so the text follows the decision.
 * Any reason but a lacking role, even none, gives the text for "not available yet".
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useMay } from "@/kernel/roles/useMay";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";

export function useExperimentsAccess() {
  const { self, owner } = useOpenEvent();
  const isKsStaff = useMay("staff");
  const isEventAdmin = self?.role === "owner" || self?.role === "admin";
  const isStaffPreview = !isRolloutFlagOn("experiments");
  // An owner without the setting counts as switched on.
  const isEnabled = (owner?.flagEnableExperiments ?? true) && !isStaffPreview;
  const hasAccess = isKsStaff || (isEnabled && isEventAdmin);
  // An event admin gets "not-available" while the rollout flag is off, and a member with another
  // role gets "no-role" once it is on.
  const denyReason = hasAccess ? null : isEnabled ? "no-role" : "not-available";
  return { isKsStaff, isEventAdmin, isStaffPreview, hasAccess, denyReason } as const;
}

export function ExperimentsAccessCallout() {
  const { t } = useTranslation("experiments");
  const lacksRole = useExperimentsAccess().denyReason === "no-role";
  return (
    <DashboardSectionShell title={t("title")}>
      <Callout role="alert" iconName="warning">
        <strong>{t(lacksRole ? "accessDeniedTitle" : "notAvailableYetTitle")}</strong>
        <p>{t(lacksRole ? "accessDeniedBody" : "notAvailableYetBody")}</p>
      </Callout>
    </DashboardSectionShell>
  );
}
