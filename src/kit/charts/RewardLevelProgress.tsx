/*
 * Shows a level's medal next to, or on wide layouts above, its ticket count and rebate. The rebate
 * is clamped once, and that one figure feeds the bar, its accessible label and the visible text,
 * so they can't disagree.
 */
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { ProgressBar } from "../status/ProgressBar";
import { clamp, formatFigure } from "./figures";

/**
 * Set as the `fill` of the whole svg; shapes without a fill of their own inherit it and differ by
 * opacity alone.
 */
const metals = { bronze: "#b9773f", silver: "#8b94a3", gold: "#d2a017", platinum: "#5aa5bd", diamond: "#7b5bd6" };

/**
 * Derived from the keys above, so a new metal becomes a valid level at once. It then also needs a
 * text under `chart.rewardLevels`.
 */
export type RewardLevel = keyof typeof metals;

interface RewardLevelProgressProps {
  /** The rebate. */
  percent: number;
  level: RewardLevel;
  /**
   * Passed to the translation twice: as `count`, which selects the plural form, and formatted as
   * the number that is shown.
   */
  tickets: number;
  isMobile?: boolean;
}

/** One level of a reward: the tickets that reach it and the rebate that it earns. */
export function RewardLevelProgress({ percent, level, tickets, isMobile = false }: RewardLevelProgressProps) {
  const { t } = useTranslation();
  // A percent of 120 is shown as 100, in the text as well as in the bar.
  const rebate = clamp(percent, 0, 100);
  const rebateText = t("chart.rewardRebate", { percent: formatFigure(rebate) });
  return (
    <div className={cn("tw:flex tw:items-center", isMobile ? "tw:gap-6" : "tw:flex-col tw:gap-2 tw:text-center")}>
      <svg
        role="img"
        aria-label={t("chart.rewardAlt", { level: t(`chart.rewardLevels.${level}`) })}
        viewBox="0 0 140 170"
        width={isMobile ? 80 : 140}
        height={isMobile ? 92 : 170}
        fill={metals[level]}
        className="tw:shrink-0"
      >
        <circle cx={70} cy={72} r={68} opacity={0.1} />
        <path d="m48 100-12 58 19-9 13 15 6-58Zm44 0 12 58-19-9-13 15-6-58Z" opacity={0.5} />
        <circle cx={70} cy={72} r={46} />
        <circle cx={70} cy={72} r={37} fill="none" stroke="white" strokeOpacity={0.5} strokeWidth={2} />
        <path d="m70 49 7 15 16 2-12 11 3 16-14-8-14 8 3-16-12-11 16-2Z" fill="white" />
      </svg>
      <div className={cn("tw:flex tw:flex-col tw:gap-2", !isMobile && "tw:items-center")}>
        <span className={cn("tw:font-semibold", isMobile ? "tw:text-xl" : "tw:text-2xl")}>
          {t("chart.rewardTickets", { count: tickets, number: formatFigure(tickets) })}
        </span>
        <ProgressBar value={rebate} size="thin" ariaLabel={rebateText} className="tw:w-30" />
        <span className="tw:text-sm tw:text-ink-soft">{rebateText}</span>
      </div>
    </div>
  );
}
