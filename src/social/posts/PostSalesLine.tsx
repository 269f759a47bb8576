import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { PostSales } from "./post-sales";

/** Says what a post has sold, as soon as it has. Its texts stand in the `social` catalogue. */
export function PostSalesLine({ sales }: { sales: PostSales | null }) {
  const { t } = useTranslation("social", { keyPrefix: "postSales" });
  const format = useFormat();
  if (!sales || (sales.tickets <= 0 && sales.orders <= 0)) return null;
  const { revenue, currency, currencyExponent: digits } = sales;
  const tickets = format.number(sales.tickets);
  return (
    <span className="tw:text-sm tw:text-ink-soft">
      {currency
        ? t("ticketsAndRevenue", { tickets, revenue: format.roundedMoney(revenue, currency, { digits }) })
        : t("tickets", { tickets })}
    </span>
  );
}
