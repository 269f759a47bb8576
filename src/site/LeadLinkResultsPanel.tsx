/*
 * Shows the clicks on a tracking link and the sales it led to, or a short text where there are no
 * results. Sales get one line per currency and are never added up across currencies.
 */
import { Part } from "@/kit/layout/Part";
import type { LeadLinkResults } from "./leads";
import { useLeadLabels } from "./useLeadLabels";

/** What an exhibitor's or sponsor's tracking link has brought; null where there is no link. */
export function LeadLinkResultsPanel({ results }: { results: LeadLinkResults | null }) {
  // Counts are passed twice: the plain number picks the plural form, and the label from
  // `countLabel` is what gets formatted for display.
  const { t, countLabel, moneyLabel } = useLeadLabels();
  return (
    <Part title={t("results.link")}>
      {results ? (
        <>
          <p>
            {t("results.linkClicks", {
              name: results.trackingLink?.name ?? "",
              count: results.clicks,
              clicks: countLabel(results.clicks),
            })}
          </p>
          {results.sales.length === 0 && <p className="tw:text-ink-soft">{t("results.noSales")}</p>}
          {results.sales.map(({ currency, orders, grossTotal }) => (
            <p key={currency}>
              {t("results.sales", {
                count: orders,
                orders: countLabel(orders),
                amount: moneyLabel(grossTotal, currency),
              })}
            </p>
          ))}
        </>
      ) : (
        <p className="tw:text-ink-soft">{t("results.noLink")}</p>
      )}
    </Part>
  );
}
