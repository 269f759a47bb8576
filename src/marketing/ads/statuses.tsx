import { useTranslation } from "react-i18next";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { statusColors } from "@/kit/badges/StatusDot";
import type { AdsCampaign, AdsDeployment } from "./ads-records";

const VARIANTS: Record<string, BadgeVariant | undefined> = {
  scheduled: "orin",
  queued: "orin",
  deploying: "orin",
  active: "success",
  failed: "danger",
};

export const ACCOUNT_COLORS = {
  connected: statusColors.healthy,
  pending: statusColors.waiting,
  disconnected: statusColors.inert,
  error: statusColors.attention,
  not_connected: statusColors.inert,
};

export function CampaignStatus({ status }: Pick<AdsCampaign, "status">) {
  const { t } = useTranslation("ads");
  return <Badge text={t(`status.${status}`)} variant={VARIANTS[status] ?? "silver"} />;
}

export function DeploymentStatus({ status }: Pick<AdsDeployment, "status">) {
  const { t } = useTranslation("ads");
  return <Badge text={t(`deploymentStatus.${status}`)} variant={VARIANTS[status] ?? "silver"} />;
}
