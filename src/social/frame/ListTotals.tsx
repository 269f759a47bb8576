import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatStrip } from "@/kit/display/StatStrip";

interface ListTotalsProps {
  /** The catalogue whose `strip` has the words. */
  catalogue: "socialAudiences" | "socialCampaigns" | "socialWorkflows";
  totals: Record<string, number>;
  /** The totals are of the whole list, and not of this page. */
  isAll: boolean;
}

/** What a list's rows come to. */
export function ListTotals({ catalogue, totals, isAll }: ListTotalsProps) {
  const { t } = useTranslation(catalogue, { keyPrefix: "strip" });
  const format = useFormat();
  return (
    <StatStrip
      ariaLabel={t("ariaLabel")}
      caption={t(isAll ? "captionAll" : "captionPage")}
      items={Object.entries(totals).map(([key, total]) => ({ key, label: t(key), value: format.number(total) }))}
    />
  );
}
