import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { statusColors } from "@/kit/badges/StatusDot";
import type { AdsCampaign, AdsDeployment } from "./ads-records";

export const ACCOUNT_COLORS = {
  connected: statusColors.healthy,
  pending: statusColors.waiting,
  disconnected: statusColors.inert,
  error: statusColors.attention,
  not_connected: statusColors.inert,
};

const OVER = { completed: "silver" } as const;

export function CampaignStatus({ status }: Pick<AdsCampaign, "status">) {
  const { t } = useTranslation("ads");
  return <StatusBadge text={t(`status.${status}`)} status={status} exceptions={OVER} />;
}

export function DeploymentStatus({ status }: Pick<AdsDeployment, "status">) {
  const { t } = useTranslation("ads");
  return <StatusBadge text={t(`deploymentStatus.${status}`)} status={status} exceptions={OVER} />;
}
