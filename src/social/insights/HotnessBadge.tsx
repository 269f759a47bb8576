/*
 * Shows an account's hotness as a ring with its score, beside the level's name, the trend and the
 * sample it rests on. Everything comes from the one record passed in; nothing is loaded here.
 */
import { useTranslation } from "react-i18next";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { CircularProgress } from "@/kit/status/CircularProgress";
import { labelled } from "@/kit/values/labelled";
import type { AccountHotness } from "./post-insights";

/** By the level's name. */
const COLORS: Partial<Record<string, string>> = {
  hot: "var(--tw-color-danger)",
  warm: "var(--tw-color-chart-2)",
  mild: "var(--tw-color-chart-6)",
  cool: "var(--tw-color-chart-7)",
};

/** How hot an account is right now. */
export function HotnessBadge({ hotness }: { hotness: AccountHotness }) {
  const { t } = useTranslation("socialPosts", { keyPrefix: "hotness" });
  // The ring is filled by the exact score while its label is rounded, so 72.6 reads as 73. With no
  // sampled posts the line about the basis is left out.
  const { score, label, trend, sampledPosts, windowDays } = hotness;
  // A level without a translation shows its raw name, and COLORS then yields undefined, so no
  // colour is passed on.
  const named = t(`labels.${label}`, { defaultValue: label });
  return (
    <SurfaceCard className="tw:flex tw:items-center tw:gap-4" data-walkthrough="social-posts-hotness">
      <CircularProgress
        size={84}
        value={score}
        label={Math.round(score)}
        color={COLORS[label]}
        ariaLabel={labelled(t("title"), named)}
      />
      <div className="tw:min-w-0">
        <h2 className="tw:text-sm tw:font-normal tw:text-ink-soft">{t("title")}</h2>
        <p className="tw:flex tw:flex-wrap tw:items-baseline tw:gap-x-2">
          <strong className="tw:text-lg tw:font-semibold">{named}</strong>
          {trend && <span className="tw:text-ink-soft">{t(`trends.${trend}`, { defaultValue: "" })}</span>}
        </p>
        {sampledPosts > 0 && (
          <p className="tw:text-sm tw:text-ink-soft">{t("basis", { count: sampledPosts, days: windowDays })}</p>
        )}
      </div>
    </SurfaceCard>
  );
}
