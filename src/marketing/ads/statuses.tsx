import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { statusColors } from "@/kit/badges/StatusDot";
import { isStillSpending, type AdsCampaign, type AdsDeployment } from "./ads-records";

export const ACCOUNT_COLORS = {
  connected: statusColors.healthy,
  pending: statusColors.waiting,
  disconnected: statusColors.inert,
  error: statusColors.attention,
  not_connected: statusColors.inert,
};

const OVER = { completed: "silver" } as const;

const lacksAd = ({ status, creativeId }: AdsDeployment) => status === "queued" && !creativeId;

export function CampaignStatus({ campaign }: { campaign: AdsCampaign }) {
  const { t } = useTranslation("ads");
  const { status, deployments } = campaign;
  if (isStillSpending(campaign)) return <Badge text={t("campaigns.stillSpending")} variant="danger" />;
  if (
    status === "active" &&
    deployments.length &&
    deployments.every((each) => each.status === "failed" || lacksAd(each))
  )
    return <DeploymentStatus status={deployments.some(lacksAd) ? "queued" : "failed"} />;
  return <StatusBadge text={t(`status.${status}`)} status={status} exceptions={OVER} />;
}

export function DeploymentStatus({ status }: Pick<AdsDeployment, "status">) {
  const { t } = useTranslation("ads");
  return <StatusBadge text={t(`deploymentStatus.${status}`)} status={status} exceptions={OVER} />;
}
