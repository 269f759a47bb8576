/*
 * Shows the four headline figures of the report, with a footer where there is something to add.
 * The tiles are laid out from a fixed list and their figures are looked up by the same keys, so
 * the grid has the same shape before and after loading.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatCard } from "@/kit/display/StatCard";
import { comma, sentences } from "@/kit/values/sentences";
import { brandPromotersWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { formatRate, type PromoterReport } from "./promoter-report";

/**
 * Sets the order, and each name is also the title's translation key and the key in figuresOf.
 */
const TILES = ["members", "tickets", "revenue", "visits"] as const;

/** Without a report they keep their places. */
export function PromoterReportTiles({ report }: { report?: PromoterReport }) {
  const { t } = useTranslation("brandPromoters", { keyPrefix: "tiles" });
  const format = useFormat();

  function figuresOf({ totals, reportingCurrency, currencies, rates, unconverted }: PromoterReport) {
    const { attributedShare: share, conversionRate: rate } = totals;
    // False when there are no codes, which leaves that sentence out.
    const naming = (key: string, codes: string[]) => codes.length > 0 && t(key, { currencies: codes.join(comma()) });
    // Reporting in EUR, with sales in EUR, USD and GBP and a rate for USD only, this gives USD.
    const converted = currencies.filter((code) => code !== reportingCurrency && rates[code]);
    const [brand, event, former] = [totals.brandTeam, totals.eventTeam, totals.former].map((count) =>
      format.number(count),
    );
    // Share and rate are compared with null, so that a true 0 still gets its footer.
    return {
      members: { value: format.number(totals.members), footer: t("membersBreakdown", { brand, event, former }) },
      tickets: {
        value: format.number(totals.tickets),
        footer: share !== null && t("ticketsShare", { share: formatRate(format, share, 0) }),
      },
      revenue: {
        value: format.money(totals.revenue, reportingCurrency),
        footer: sentences(naming("revenueConverted", converted), naming("revenueUnconverted", unconverted)),
      },
      visits: {
        value: format.number(totals.visits),
        footer: rate !== null && t("conversion", { rate: formatRate(format, rate) }),
      },
    };
  }

  const figures = report && figuresOf(report);
  // The dash stands until there are figures; the spread comes after it and so replaces it.
  return (
    <div
      data-walkthrough={brandPromotersWalkthrough.anchors.tiles}
      className="tw:grid tw:grid-cols-2 tw:gap-3 tw:md:gap-4 tw:xl:grid-cols-4"
    >
      {TILES.map((tile) => (
        <StatCard key={tile} title={t(tile)} value="-" {...figures?.[tile]} />
      ))}
    </div>
  );
}
