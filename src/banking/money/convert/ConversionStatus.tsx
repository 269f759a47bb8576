import { useTranslation } from "react-i18next";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import type { FxConversion } from "./conversion";

const VARIANTS: Record<FxConversion["status"], BadgeVariant> = {
  AWAITING_FUNDS: "pending",
  SCHEDULED: "pending",
  SETTLED: "success",
  CANCELLED: "silver",
  FAILED: "danger",
  UNKNOWN: "silver",
};

export function ConversionStatus({ status }: Pick<FxConversion, "status">) {
  const { t } = useTranslation("vaultMoney");
  return <Badge size="small" variant={VARIANTS[status]} text={t(`conversions.status.${status}`)} />;
}
