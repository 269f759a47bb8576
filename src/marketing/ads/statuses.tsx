/*
 * Turns the state of a campaign and of its deployments into badges. CampaignStatus tests the cases
 * from most to least pressing: still spending, then no network running as it should, then the
 * campaign's own status with a badge for each network that lags behind. When all networks lag, it
 * hands over to DeploymentStatus, so one badge replaces the whole row.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { statusColors } from "@/kit/badges/StatusDot";
import { labelled } from "@/kit/values/labelled";
import { isStillSpending, type AdsCampaign, type AdsDeployment } from "./ads-records";
import { useNetworkLabel } from "./ads-service";

export const ACCOUNT_COLORS = {
  connected: statusColors.healthy,
  pending: statusColors.waiting,
  disconnected: statusColors.inert,
  error: statusColors.attention,
  not_connected: statusColors.inert,
};

const OVER = { completed: "silver" } as const;

/**
 * A queued deployment with no creative has nothing to run yet; one that has its creative is merely
 * waiting its turn and is not counted as missing.
 */
const lacksAd = ({ status, creativeId }: AdsDeployment) => status === "queued" && !creativeId;

export function CampaignStatus({ campaign }: { campaign: AdsCampaign }) {
  const { t } = useTranslation("ads");
  const { status, deployments } = campaign;
  const networkLabel = useNetworkLabel(useOpenBrand().id);
  if (isStillSpending(campaign)) return <Badge text={t("campaigns.stillSpending")} variant="danger" />;
  // Outside an active campaign the list stays empty, so a draft or an ended campaign shows just
  // its own status.
  const missing = status === "active" ? deployments.filter((each) => each.status === "failed" || lacksAd(each)) : [];
  // The length test comes first because a campaign without deployments would otherwise match, 0
  // being equal to 0. If one network failed and the other lacks its ad, the badge says queued: a
  // single missing ad decides it.
  if (missing.length && missing.length === deployments.length)
    return <DeploymentStatus status={missing.some(lacksAd) ? "queued" : "failed"} />;
  return (
    <span className="tw:inline-flex tw:flex-wrap tw:gap-1">
      <StatusBadge text={t(`status.${status}`)} status={status} exceptions={OVER} />
      {missing.map((each) => (
        <StatusBadge
          key={each.network}
          text={labelled(networkLabel(each.network), t(`deploymentStatus.${each.status}`))}
          status={each.status}
        />
      ))}
    </span>
  );
}

export function DeploymentStatus({ status }: Pick<AdsDeployment, "status">) {
  const { t } = useTranslation("ads");
  return <StatusBadge text={t(`deploymentStatus.${status}`)} status={status} exceptions={OVER} />;
}
