/*
 * Builds the columns of the events table for one report. Most are number columns made by a shared
 * helper, while the name and the dates are written out. The report decides whether there is a
 * revenue column at all, and which amounts get a converted note beside the event's own currency.
 */
import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { DataTableColumn } from "@/kit/table/column";
import { useDistinctNames } from "@/kernel/events/namesakes";
import { useFormat } from "@/kernel/format/useFormat";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { counted, moneyIn, WHOLE } from "../report-fields";
import { isMoneyHidden, type SalesEventRow, type SalesSummary } from "./sales-summary";

type Column = DataTableColumn<SalesEventRow>;
/** Their keys are the server's names for sorting. */
export function useEventColumns(report: SalesSummary): Column[] {
  const { t } = useTranslation("brandSales");
  const format = useFormat();
  const distinctName = useDistinctNames();
  // Gives a number column its common look: right-aligned, sortable and at least 88px wide. The
  // extras are spread last, so a column can override any of these, as the wider ones do with
  // width.
  const figure = (key: string, title: string, render: Column["render"], more?: Partial<Column>): Column => ({
    key,
    title: t(`table.${title}`),
    align: "right",
    width: "minmax(88px, 1fr)",
    sortable: true,
    render,
    ...more,
  });

  // With a report in GBP and TND unconverted, EUR counts as converted, while GBP and TND don't. A
  // null currency is looked up as an empty text, because includes needs a string.
  const isConverted = (currency: string | null) =>
    currency !== report.currency && !report.unconverted.includes(currency ?? "");
  // The main amount and the gross are in the event's own currency, and only the "≈" note is in the
  // report's. A gross of 0 or null gives no note.
  const revenue = figure(
    "net_revenue",
    "netRevenue",
    ({ netRevenue, netRevenueConverted: converted, grossRevenue, currency }) => (
      <NotedCell
        isStacked
        notes={[
          isConverted(currency) && converted !== null && `≈ ${moneyIn(format, report.currency)(converted)}`,
          !!grossRevenue && t("table.gross", { amount: moneyIn(format, currency)(grossRevenue) }),
        ]}
      >
        {moneyIn(format, currency)(netRevenue)}
      </NotedCell>
    ),
    { width: "minmax(144px, 1.3fr)" },
  );

  // Where money is hidden, the revenue column is left out whole instead of standing empty. In the
  // sold column a null capacity reads as no limit, and a capacity without a percentage as
  // "noCapacity"; the bar is drawn only when both are known.
  return [
    {
      key: "name",
      title: t("table.name"),
      width: "minmax(190px, 2.4fr)",
      sortable: true,
      isMobileSummary: true,
      // Missing parts are dropped before joining, so a row with a city and no venue shows the city
      // without a stray comma.
      render: ({ eventId, name, venue, city }) => (
        <NotedCell notes={[venue, city].filter(Boolean).join(", ")}>
          <RowLink to={`/event/${eventId}/performance`}>{distinctName({ id: eventId, displayName: name })}</RowLink>
        </NotedCell>
      ),
    },
    {
      key: "start_date",
      title: t("table.dates"),
      width: "minmax(120px, 1.2fr)",
      sortable: true,
      // An event without an end date is shown as ending on the day it starts. Upcoming is the
      // ordinary case and gets no badge; past and cancelled do.
      render: ({ startDate, endDate, status }) => (
        <span className="tw:inline-flex tw:flex-col tw:items-start tw:gap-0.5">
          {format.dayRange(startDate, endDate ?? startDate)}
          {status !== "upcoming" && <StatusBadge size="small" text={t(`status.${status}`)} status={status} />}
        </span>
      ),
    },
    figure("tickets", "tickets", ({ tickets }) => format.number(tickets), {
      isMobileSummary: true,
      // On mobile the count is written out as a phrase in place of the bare number.
      renderMobile: ({ tickets }) => t("chart.ticketsCount", counted(format, tickets)),
    }),
    figure("orders", "orders", ({ orders }) => format.number(orders)),
    ...(isMoneyHidden(report) ? [] : [revenue]),
    figure(
      "sold_pct",
      "soldPct",
      ({ soldPct, capacity }) =>
        capacity === null || soldPct === null ? (
          t(capacity === null ? "tiles.noLimit" : "tiles.noCapacity")
        ) : (
          <span className="tw:flex tw:w-full tw:min-w-24 tw:flex-col tw:gap-1">
            {t("table.soldOf", { percent: format.percent(soldPct, WHOLE), capacity: format.number(capacity) })}
            <ProgressBar value={soldPct} size="thin" hasDotAtZero={false} ariaLabel={t("tiles.soldPct")} />
          </span>
        ),
      { width: "minmax(124px, 1.2fr)" },
    ),
    figure("tickets_7d", "lastSevenDays", (row) => format.number(row.tickets_7d), { width: "minmax(112px, 1fr)" }),
    figure("last_sale_at", "lastSale", ({ lastSaleAt }) => format.day(lastSaleAt), { width: "minmax(112px, 1fr)" }),
  ];
}
