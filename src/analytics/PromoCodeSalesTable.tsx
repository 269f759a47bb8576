/*
 * Shows the sales of promo codes as a searchable table with totals, and feeds the same rows to a
 * list of top sellers inside it. The table starts sorted by quantity, descending. Nothing is
 * fetched here: the caller brings the rows, the currency and the choice whether gross revenue gets
 * a column.
 */
import { useTranslation } from "react-i18next";
import type { PromoCodeSalesRow } from "./performance-service";
import { TopSellers } from "./performance/tables/charts";
import { FigureTable } from "./performance/tables/FigureTable";

interface PromoCodeSalesTableProps {
  data: readonly PromoCodeSalesRow[];
  currency: string;
  /**
   * Takes away the column only; the rows go to the table and to `TopSellers` whole.
   */
  hideGross: boolean;
}

/** What each promo code has sold, the best first. Its texts are in the `events` catalogue. */
export function PromoCodeSalesTable({ data, currency, hideGross }: PromoCodeSalesTableProps) {
  // With `events` as the default namespace, shared texts need the `common:` prefix below.
  const { t } = useTranslation("events");
  return (
    <FigureTable
      title={t("performance.salesByPromoCode")}
      rows={data}
      idOf={({ code }) => code}
      currency={currency}
      sort={{ key: "quantity", direction: "desc" }}
      totalLabel={t("common:total")}
      hasSummary
      isSearchable
      columns={[
        { key: "code", title: t("performance.promoCode") },
        { key: "orders", title: t("common:orders"), kind: "count", total: "footer" },
        { key: "quantity", title: t("performance.noOfSales"), kind: "count", total: true },
        { key: "discount", title: t("performance.discountGiven"), kind: "money", total: true },
        { key: "revenue", title: t("common:revenue"), kind: "money", total: true },
        !hideGross && { key: "grossRevenue", title: t("performance.grossRevenue"), kind: "money", total: true },
      ]}
    >
      <TopSellers
        title={t("performance.bestSellers")}
        sellers={data.map((sale) => ({ ...sale, name: sale.code }))}
        currency={currency}
      />
    </FigureTable>
  );
}
