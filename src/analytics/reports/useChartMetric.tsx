/*
 * Keeps one choice of metric and derives the switch, the name and both number formats from it, so
 * they can't disagree.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { useFormat } from "@/kernel/format/useFormat";
import { COMPACT, moneyIn } from "./report-fields";

/**
 * These values are also translation keys, and `pivotSalesCurves` builds field names such as
 * `ticketsCum` from them, so a rename must reach both.
 */
export type Metric = "tickets" | "netRevenue";

/** A chart's choice between tickets and money: its switch, and how the chart writes the values. */
export function useChartMetric(currency: string | null, moneyHidden: boolean) {
  const { t } = useTranslation("brandSales", { keyPrefix: "chart" });
  const format = useFormat();
  const [chosen, choose] = useState<Metric>("tickets");
  // Hidden money overrides the choice without clearing it, so the choice comes back if money is
  // shown again.
  const metric = moneyHidden ? "tickets" : chosen;
  // Money is compact on the axis and full elsewhere. Without a currency the axis falls back to
  // plain numbers.
  const isMoney = metric === "netRevenue";
  const options = (["tickets", "netRevenue"] as const).map((value) => ({ value, label: t(value) }));
  return {
    metric,
    name: t(metric),
    control: !moneyHidden && (
      <SegmentedSwitch size="small" ariaLabel={t("metricLabel")} options={options} value={metric} onChange={choose} />
    ),
    formats: {
      formatValue: isMoney ? moneyIn(format, currency) : (value: number) => format.number(value),
      formatTick: isMoney && currency ? moneyIn(format, currency, COMPACT) : (value: number) => format.number(value),
    },
  };
}
