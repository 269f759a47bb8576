/*
 * Shows the state of the live revenue figures as one badge; a failure hides even an earlier
 * successful fetch.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { useNow } from "@/kit/status/useNow";
import type { LiveRevenue } from "./useLiveRevenue";

const MINUTE_MS = 60_000;

export function LiveRevenueBadge({ hasFailed, isLoading, lastFetchedAt }: LiveRevenue) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budget.liveRevenue" });
  // Runs before the returns, as hooks must. The clock ticks every 15 seconds; 119 seconds still
  // count as 1 minute.
  const minutes = Math.floor((useNow(MINUTE_MS / 4) - (lastFetchedAt ?? 0)) / MINUTE_MS);
  if (hasFailed) return <Badge variant="danger" iconName="warning" text={t("unavailable")} />;
  if (lastFetchedAt) {
    const age = minutes > 0 ? t("ageMinutes", { minutes }) : t("ageJustNow");
    return <Badge variant="success" iconName="check" text={t("updated", { age })} />;
  }
  return isLoading && <Badge variant="orin" text={t("fetching")} />;
}
