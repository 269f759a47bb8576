/*
 * Shows the figures of a campaigns report: tiles for the totals, a split by traffic source, and an
 * explanation of the terms. `useRevenue` turns amounts into texts and spreadsheet cells, with the
 * report's currency first and any others after it. The tiles and the split both take their money
 * from it and leave it out when the report hides money.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { percentOf } from "@/kernel/format/numbers";
import { useFormat } from "@/kernel/format/useFormat";
import { StatCard } from "@/kit/display/StatCard";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { toFigureCell } from "@/kit/table/copied-text";
import { sentenceGap } from "@/kit/values/sentences";
import type { CampaignRow, CampaignsReport, TrafficSourceSplit } from "./traffic-service";

/**
 * Keys of `revenueByCurrency` may come in either case; in capitals, "eur" and "EUR" count as one
 * currency.
 */
const inCapitals = (code: string) => code.toUpperCase();

/**
 * The rows serve only to find the currencies. `currency` is compared as it stands, so it must come
 * in capitals. `moneyHidden` isn't looked at here: callers check it before they show an amount.
 */
export function useRevenue({ currency, rows }: CampaignsReport) {
  const format = useFormat();
  /** The report's first, then each other one that was paid in. */
  const currencies = new Set([currency, ...rows.flatMap((row) => Object.keys(row.revenueByCurrency).map(inCapitals))]);
  // Currencies differ in their number of decimals, so the conversion and the formatting must get
  // the same code.
  const money = (amount: number | null, code = currency) => format.money(decimalToMinor(amount, code), code);
  /** In the report's currency, then in each other one that was paid in. */
  const amountsOf = ({ netRevenue, revenueByCurrency }: Pick<CampaignRow, "netRevenue" | "revenueByCurrency">) => [
    money(netRevenue),
    ...Object.entries(revenueByCurrency).flatMap(([code, amount]) =>
      code.toUpperCase() === currency ? [] : money(amount, code.toUpperCase()),
    ),
  ];
  /** A cell for each of `currencies`, which a spreadsheet can add up. */
  const cellsOf = ({ netRevenue, revenueByCurrency }: CampaignRow) =>
    [...currencies].map((code) => {
      // Looks the amount up by its code in capitals, as the key may be written otherwise. In a EUR
      // report, a row with a net revenue of 50 and { usd: 20 } gives 50 in the EUR cell and 20 in
      // the USD cell. The cells follow the order of `currencies`, so headings made from that list
      // line up with them.
      const own = Object.entries(revenueByCurrency).find(([other]) => inCapitals(other) === code)?.[1];
      return toFigureCell(minorToDecimal(decimalToMinor(code === currency ? netRevenue : own, code) ?? 0, code));
    });
  return { money, amountsOf, cellsOf, currencies: [...currencies] };
}

export function CampaignTotalsTiles({
  report,
  walkthroughAnchor,
}: {
  report: CampaignsReport;
  walkthroughAnchor: string;
}) {
  const { t } = useTranslation("trafficCampaigns");
  const format = useFormat();
  const { amountsOf } = useRevenue(report);
  const { totals, moneyHidden } = report;
  // Without totals, or with money hidden, the list is empty: the tile shows the dash and there are
  // no other lines. In a EUR report, a net revenue of 50 with { EUR: 50, usd: 20 } gives the 50 as
  // `revenue` and the 20 USD as the one other amount, since `amountsOf` skips the report's own
  // currency among the entries.
  const [revenue = "—", ...others] = totals && !moneyHidden ? amountsOf(totals) : [];
  const otherLines = others.map((amount) => (
    <span key={amount} className="tw:block">
      {t("otherCurrency", { amount })}
    </span>
  ));
  // Hints appear only beside totals. For revenue, the note on hidden money comes before the other
  // currencies, whose length is checked because an empty array would still count as a footer.
  return (
    <div data-walkthrough={walkthroughAnchor} className="tw:grid tw:grid-cols-2 tw:gap-3 tw:md:grid-cols-3">
      <StatCard
        iconName="link"
        title={t("tiles.clicks")}
        value={format.number(totals?.clicks)}
        footer={totals && t("tiles.clicksHint")}
      />
      <StatCard
        iconName="eye"
        title={t("tiles.visits")}
        value={format.number(totals?.visits)}
        footer={totals && t("tiles.visitsHint")}
      />
      <StatCard iconName="orders" title={t("tiles.orders")} value={format.number(totals?.orders)} />
      <StatCard iconName="tickets" title={t("tiles.tickets")} value={format.number(totals?.tickets)} />
      <StatCard
        iconName="cash-money"
        title={t("tiles.netRevenue")}
        value={revenue}
        footer={moneyHidden ? t("tiles.moneyHidden") : others.length > 0 && otherLines}
      />
      <StatCard
        iconName="performance"
        title={t("tiles.conversion")}
        value={format.percent(totals && percentOf(totals.conversionRate, totals.orders, totals.visits))}
        footer={totals && t("tiles.conversionHint")}
      />
    </div>
  );
}

export function TrafficSourceSplits({ splits, report }: { splits: TrafficSourceSplit[]; report: CampaignsReport }) {
  const { t } = useTranslation("trafficCampaigns", { keyPrefix: "campaigns.split" });
  const format = useFormat();
  const { money } = useRevenue(report);
  // `count` chooses the plural form, while `formatted` is the number as the user reads it.
  const counted = (key: "orders" | "tickets", count: number) => t(key, { count, formatted: format.number(count) });
  // No splits at all reads as zero orders. "embed" is recognised in any case and an empty source
  // is named unknown. The source is also the key, so it should occur once in `splits`. Money is
  // shown in the report's currency only.
  return (
    <div className="tw:flex tw:max-w-xl tw:flex-col tw:gap-1.5 tw:text-sm">
      <span className="tw:font-semibold">{t("title")}</span>
      {!splits.length && counted("orders", 0)}
      {splits.map(({ trafficSource: source, orders, tickets, netRevenue }) => (
        <div key={source} className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-4">
          <span>{source.toLowerCase() === "embed" ? t("embed") : source || t("unknown")}</span>
          <span className="tw:text-ink-soft tw:tabular-nums">
            {t("figures", { orders: counted("orders", orders), tickets: counted("tickets", tickets) })}
            {!report.moneyHidden && ` · ${money(netRevenue)}`}
          </span>
        </div>
      ))}
    </div>
  );
}

/**
 * The event's id is needed just for the link to its tracking links; the texts come from the
 * "explain" part of the catalogue.
 */
export function CampaignsExplainer({ eventId }: { eventId: string }) {
  const { t } = useTranslation("trafficCampaigns", { keyPrefix: "explain" });
  return (
    <CollapsibleCard closed title={t("title")}>
      <div className="tw:flex tw:max-w-[80ch] tw:flex-col tw:gap-2 tw:text-ink-soft">
        <p>{t("intro")}</p>
        <ul className="tw:list-disc tw:pl-5">
          <li>{t("source")}</li>
          <li>{t("medium")}</li>
          <li>{t("campaign")}</li>
        </ul>
        <p>{t("none")}</p>
        <p>{t("visits")}</p>
        <p>{t("orders")}</p>
        <p>{t("conversion")}</p>
        <p>
          {t("trackingLinks")}
          {sentenceGap()}
          <Link to={`/event/${eventId}/tracking-links`} className="tw:link">
            {t("trackingLinksAction")}
          </Link>
        </p>
      </div>
    </CollapsibleCard>
  );
}
