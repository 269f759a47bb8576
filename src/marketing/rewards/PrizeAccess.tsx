/*
 * Decides who may manage rewards and shows why someone may not. Pages call `usePrizeAccess` and
 * pass its `denyReason` on to `NoPrizeAccess`; the reason is null exactly when there is access.
 */
import { useTranslation } from "react-i18next";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { isStaffUser } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { Callout } from "@/kit/status/Callout";
import type { PrizeScope } from "./prize-scope";

type DenyReason = "no-role" | "not-available";

/** Whether the user may manage the rewards of the open event or brand, and if not, why. */
export function usePrizeAccess(type: PrizeScope["type"]): { hasAccess: boolean; denyReason: DenyReason | null } {
  const { viewer } = useFrameNavigation();
  const brand = type === "event" ? viewer.event?.owner : viewer.brand;
  // A brand without the flag counts as enabled, only an explicit false turns it off. The rollout
  // flag must be on as well.
  const isEnabled = (brand?.flagEnablePrizes ?? true) && isRolloutFlagOn("prizes");
  // Staff get in even where prizes are off; others need both the feature and the right.
  const hasAccess = isStaffUser(viewer.user) || (isEnabled && may(viewer, `${type}.rewards`));
  // With prizes off the reason is "not-available", even for someone who lacks the role too.
  return { hasAccess, denyReason: hasAccess ? null : isEnabled ? "no-role" : "not-available" };
}

export function NoPrizeAccess({ reason }: { reason: DenyReason }) {
  const { t } = useTranslation("prizes");
  const isRole = reason === "no-role";
  return (
    <Callout role="alert" iconName="warning">
      <p>
        <strong>{isRole ? t("resultsPage.noRoleTitle") : t("access.notAvailableTitle")}</strong>{" "}
        {isRole ? t("resultsPage.noRoleBody") : t("access.notAvailableBody")}
      </p>
    </Callout>
  );
}
