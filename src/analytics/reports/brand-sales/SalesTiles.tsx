/*
 * Shows the headline figures of a report as a grid of tiles. The figures are worked out in one go
 * from the summary, with notes on currencies and refunds under the net revenue, and are then
 * matched by name to the icons that lay out the grid.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { StatCard } from "@/kit/display/StatCard";
import type { IconName } from "@/kit/icons/Icon";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useFormat } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import { counted, moneyIn, WHOLE } from "../report-fields";
import { isMoneyHidden, type SalesSummary } from "./sales-summary";

/**
 * The order here is the order of the tiles, and each key is also the translation key of its title
 * and the name of its figure.
 */
const ICONS = {
  tickets: "stat-ticket",
  netRevenue: "money",
  orders: "orders",
  avgTicketPrice: "ticket-discount",
  soldPct: "performance",
  events: "events",
} satisfies Record<string, IconName>;

type Figures = Record<keyof typeof ICONS, { value?: string; footer?: ReactNode }>;

/** Without a report the tiles stand empty. */
export function SalesTiles({ report }: { report?: SalesSummary }) {
  const { t } = useTranslation("brandSales", { keyPrefix: "tiles" });
  const format = useFormat();

  // Explains how the net revenue was made up. With currency GBP, currencies GBP, EUR and TND, and
  // TND unconverted, EUR is named as converted and TND as left unconverted.
  function revenueNotes({
    totals: { grossRevenue, refunds },
    currency,
    currencies,
    unconverted,
    ratesAsOf,
  }: SalesSummary) {
    const money = moneyIn(format, currency);
    const converted = currencies.filter((code) => code !== currency && !unconverted.includes(code));
    // Gross revenue is tested against null, so an amount of 0 is still told. Refunds are mentioned
    // only when no other currency needs a note, and not when they are 0 or null. A length of 0 is
    // falsy and is filtered out below.
    const notes = [
      grossRevenue !== null && t("grossRevenue", { amount: money(grossRevenue) }),
      converted.length && t("revenueConverted", { currencies: converted.join(comma()), date: format.day(ratesAsOf) }),
      unconverted.length && t("revenueUnconverted", { currencies: unconverted.join(comma()) }),
      !converted.length && !unconverted.length && refunds && t("refunds", { amount: money(refunds) }),
    ];
    // The pre-line class is what turns the line breaks of the joined text into visible ones.
    return <span className="tw:whitespace-pre-line">{notes.filter(Boolean).join("\n")}</span>;
  }

  function figuresOf(summary: SalesSummary): Figures {
    const { totals, currency } = summary;
    const { capacity, eventsOnSale } = totals;
    const money = moneyIn(format, currency);
    // When set, this replaces both money tiles whole: they get a footer but no value, and so show
    // the dash.
    const hidden = isMoneyHidden(summary) ? { footer: t("moneyHidden") } : undefined;
    // Null and 0 differ: a null capacity shows "noLimit" as the value without a footer, while 0
    // keeps the percentage and puts "noCapacity" beneath it.
    const limit = capacity ? t("soldToDateOfCapacity", { capacity: format.number(capacity) }) : t("noCapacity");
    // Null leaves the note out, but a count of 0 is still told.
    const onSale = eventsOnSale === null ? [] : [t("eventsOnSale", counted(format, eventsOnSale))];
    return {
      tickets: { value: format.number(totals.tickets) },
      netRevenue: hidden ?? { value: money(totals.netRevenue), footer: revenueNotes(summary) },
      orders: { value: format.number(totals.orders) },
      avgTicketPrice: hidden ?? { value: money(totals.avgTicketPrice) },
      soldPct:
        capacity === null ? { value: t("noLimit") } : { value: format.percent(totals.soldPct, WHOLE), footer: limit },
      events: {
        value: format.number(totals.events),
        footer: [...onSale, t("eventsWithSales", counted(format, totals.eventsWithSales))].join(" · "),
      },
    };
  }

  const figures = report && figuresOf(report);
  return (
    <div
      data-walkthrough={brandSalesWalkthrough.anchors.tiles}
      className="tw:grid tw:grid-cols-2 tw:gap-3 tw:lg:grid-cols-3"
    >
      {Object.entries(ICONS).map(([name, iconName]) => {
        // The dash stands in both when there is no report and when a figure has no value.
        const { value = "—", footer } = figures?.[name as keyof Figures] ?? {};
        return <StatCard key={name} title={t(name)} {...{ iconName, value, footer }} />;
      })}
    </div>
  );
}
