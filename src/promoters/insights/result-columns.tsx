/*
 * Builds the table columns for result figures, to be shared by any kind of row that extends
 * PromoterResults. The caller passes the currency of the revenue and the list of unconverted
 * currencies, and calls the hook while rendering, as it uses other hooks itself. Width, alignment
 * and sorting are added to every column in one last step.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import type { DataTableColumn } from "@/kit/table/column";
import { formatRate, type PromoterResults } from "./promoter-report";

export const CELL_NOTE = "tw:text-xs tw:font-normal tw:text-ink-soft";

function PromoterTicketsCell({ results }: { results: PromoterResults }) {
  const { t } = useTranslation("promoterCommission");
  // Both kinds share one note: 3 free tickets and 2 from own orders give a note for 5. At 0 the
  // note is left out.
  const count = results.freeTickets + results.ownOrderTickets;
  return (
    <div>
      {useFormat().number(results.tickets)}
      {count > 0 && <div className={CELL_NOTE}>{t("salesReport.noCommissionTickets", { count })}</div>}
    </div>
  );
}

/** The figures that a member's row and an event's row have in common. Sales in `unconverted` stand below the revenue. */
export function useResultColumns<Row extends PromoterResults>(
  currency: string,
  unconverted: string[],
): DataTableColumn<Row>[] {
  const { t } = useTranslation("brandPromoters", { keyPrefix: "table" });
  const format = useFormat();
  const column = useColumn<PromoterResults>(currency);
  const columns: DataTableColumn<Row>[] = [
    { key: "visits", title: t("visits"), render: (row) => format.number(row.visits) },
    { key: "orders", title: t("orders"), render: (row) => format.number(row.orders) },
    {
      key: "tickets",
      title: t("tickets"),
      render: (row) => <PromoterTicketsCell results={row} />,
      // count selects the plural form, while total carries the same number formatted for the
      // reader.
      renderMobile: (row) => t("ticketsCount", { count: row.tickets, total: format.number(row.tickets) }),
      isMobileSummary: true,
    },
    column.money("revenue", t("revenue"), {
      // A currency gets its own line only if its amount isn't 0 and its code is in `unconverted`.
      // With GBP as the currency and JPY unconverted, the cell shows the pounds and, below them, a
      // plus sign with the yen.
      render: ({ revenue, revenueByCurrency }) => (
        <div>
          {format.money(revenue, currency)}
          {Object.entries(revenueByCurrency)
            .filter(([code, amount]) => amount && unconverted.includes(code))
            .map(([code, amount]) => (
              <div key={code} className={CELL_NOTE}>
                + {format.money(amount, code)}
              </div>
            ))}
        </div>
      ),
      isMobileSummary: true,
    }),
    { key: "conversionRate", title: t("conversion"), render: (row) => formatRate(format, row.conversionRate) },
  ];
  // The column is spread first, so these settings win over whatever the column already brings.
  return columns.map((column) => ({ ...column, width: "minmax(max-content, 1fr)", align: "right", sortable: true }));
}
