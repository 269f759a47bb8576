/*
 * Lays out four tiles with a period's totals and their change against the period before. Without
 * an overview the same tiles stand in as placeholders, so the grid keeps its shape while loading.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { StatCard } from "@/kit/display/StatCard";
import type { IconName } from "@/kit/icons/Icon";
import { INSIGHT_DAYS, type InsightsOverview } from "./insights-records";

/**
 * Each key is used three times: for the total, for the delta and for the title's text. The
 * `satisfies` check rejects a key that the totals don't have.
 */
const TILES = [
  ["reach", "eye"],
  ["views", "performance"],
  ["interactions", "messaging"],
  ["followersCount", "users"],
] as const satisfies [keyof InsightsOverview["totals"], IconName][];

/** A period's headline figures, beside the period before. */
export function InsightStatTiles({ overview, loading = false }: { overview?: InsightsOverview; loading?: boolean }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "stats" });
  const format = useFormat();
  return (
    <div aria-busy={loading} className="tw:grid tw:grid-cols-2 tw:gap-3 tw:xl:grid-cols-4">
      {TILES.map(([key, iconName]) => {
        // Falls back to 0 before the figures arrive. Zero counts as "success", since only a
        // negative delta turns the tile to "danger".
        const delta = overview?.deltas[key] ?? 0;
        const change = format.compactDelta(delta);
        return (
          <StatCard
            key={key}
            iconName={iconName}
            title={t(key)}
            value={overview ? format.compact(overview.totals[key]) : "…"}
            subStat={change}
            subStatVariant={delta < 0 ? "danger" : "success"}
            footer={change && t("vsPrevious", { days: overview?.days ?? INSIGHT_DAYS })}
            className={cn(loading && "tw:animate-pulse")}
          />
        );
      })}
    </div>
  );
}
