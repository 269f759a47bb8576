/*
 * Draws a conversion's status as a small badge, whose translated text is looked up by the status
 * code.
 */
import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { FxConversion } from "./conversion";

export function ConversionStatus({ status }: Pick<FxConversion, "status">) {
  const { t } = useTranslation("vaultMoney");
  return <StatusBadge size="small" status={status} text={t(`conversions.status.${status}`)} />;
}
