/*
 * Turns counts by sentiment into a bar with a coloured, labelled segment for each sentiment that
 * occurs.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { statusColors } from "@/kit/badges/StatusDot";
import { SplitBar } from "@/kit/charts/SplitBar";
import { SENTIMENT_VALUES, type Sentiment } from "../accounts/SocialBadges";

const COLORS: Record<Sentiment, string> = {
  positive: statusColors.healthy,
  neutral: statusColors.inert,
  negative: statusColors.attention,
  frustrated: statusColors.waiting,
  mixed: "var(--tw-color-chart-7)",
};

type SentimentCounts = Partial<Record<string, number>>;

/** How many of the things that fans wrote sound how. */
export function SentimentSplit({ counts }: { counts: SentimentCounts }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "sentiment" });
  const format = useFormat();
  // Goes through the known sentiments and not the keys of counts, so the order stays fixed and
  // other keys, such as the scored total, are passed over. With positive 3, neutral 0 and scored
  // 3, one segment of weight 3 is left. Missing and zero counts drop out here, which is why the
  // weight below can't be undefined.
  const known = SENTIMENT_VALUES.filter((sentiment) => counts[sentiment]);
  if (!known.length) return null;
  return (
    <SplitBar
      ariaLabel={t("title")}
      segments={known.map((sentiment) => ({
        id: sentiment,
        weight: counts[sentiment]!,
        label: t(`labels.${sentiment}`),
        amountLabel: format.number(counts[sentiment]),
        color: COLORS[sentiment],
      }))}
    />
  );
}
