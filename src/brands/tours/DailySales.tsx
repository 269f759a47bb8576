/*
 * Shows a tour's sales per order date as totals, a bar chart and a table, with chart and table in
 * one currency at a time. The chosen zone is part of the query, so changing it asks for other
 * data, whereas the currency only picks among days already fetched. Zone, currency and sort are
 * read from the list address and written back through `change`, so the component keeps no state of
 * its own for them.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { shouldHideGrossRevenue } from "@/kernel/roles/event-permissions";
import { SingleSeriesChart } from "@/kit/charts/SingleSeriesChart";
import { StatStrip } from "@/kit/display/StatStrip";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn, TableSort } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { noted } from "@/kit/values/sentences";
import { dailySalesQuery, daysByCurrency, pointsByDay, totalOf, withRunningTotals } from "./tour-performance";
import type { Day } from "./tour-performance";

/**
 * Taken from what `withRunningTotals` returns, so that the columns below can't name a total that
 * it doesn't supply.
 */
type Row = ReturnType<typeof withRunningTotals>[number];

const BY_DATE: TableSort = { key: "orderDate", direction: "asc" };

interface DailySalesProps {
  tourId: string;
  events: Event[];
  usualCurrency: string;
}

export function DailySales({ tourId, events, usualCurrency }: DailySalesProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { user } = useFrameNavigation().viewer;
  // A zone or currency from the address is only a wish: both are checked below against what the
  // tour really has.
  const { request, change } = useListAddress({ prefix: "days-", filters: { zone: "", currency: "" } });
  const { filters, sort = BY_DATE } = request;

  // `|| []` makes `flatMap` skip events without a time zone, and the set keeps one of each: two
  // events in Europe/Amsterdam and one in Europe/London give two choices.
  const zones = [...new Set(events.flatMap(({ timezone }) => timezone || []))].toSorted();
  // The first match wins: the zone from the address, then the user's own, then the first in sorted
  // order. The first two count only if one of the events is in that zone.
  const zone = [filters.zone, user.timeZone].find((each) => zones.includes(each ?? "")) ?? zones.at(0);
  // Keeps the previous zone's days as `sales.data` while another zone loads; the table shows that
  // wait through `isPlaceholderData`.
  const sales = useQuery({ ...dailySalesQuery(tourId, zone), placeholderData: keepPreviousData });

  const ofCurrency = daysByCurrency(sales.data ?? [], usualCurrency);
  const ticketsIn = (code: string) => totalOf(ofCurrency.get(code) ?? [], "group_num_sales");
  // Ranked by number of sales, because amounts in different currencies can't be compared. With 300
  // in EUR and 40 in USD, EUR comes first and is the default below.
  const currencies = [...ofCurrency.keys()].toSorted((a, b) => ticketsIn(b) - ticketsIn(a));
  const currency = ofCurrency.has(filters.currency) ? filters.currency : (currencies[0] ?? usualCurrency);
  const days = ofCurrency.get(currency) ?? [];
  const rows = withRunningTotals(days, sort);
  // One day with a revenue other than null is enough. If there is none, totals and table leave
  // revenue out and the chart falls back to numbers of sales.
  const showsRevenue = !!sales.data?.some(({ revenue }) => revenue !== null);
  // One event whose gross revenue is hidden from this user hides the column for the whole tour,
  // since a day's figure isn't split by event here.
  const showsGross = showsRevenue && !events.some(({ self }) => shouldHideGrossRevenue(user, self?.role));

  const money = (amount: number) => format.money(amount, currency);
  const column = useColumn<Row>(currency);
  // Pairs a figure with its running total. The total can't be sorted by, as it depends on the
  // order of the rows itself, and `footer` recognises these columns by that same flag.
  const withTotal = (
    kind: "count" | "money",
    key: Exclude<keyof Day, "orderDate">,
    totalKey: Exclude<keyof Row, keyof Day>,
    title: string,
  ) => [
    column[kind](key, title, { width: "minmax(120px, 1fr)" }),
    column[kind](totalKey, noted(t("performance.runningTotal"), title), {
      width: "minmax(120px, 1fr)",
      sortable: false,
    }),
  ];
  const columns: DataTableColumn<Row>[] = [
    column.day("orderDate", t("tours.orderDate"), { width: "minmax(130px, 1fr)" }),
    ...withTotal("count", "group_num_sales", "num_sales_total", t("tours.numberOfSales")),
    ...(showsRevenue ? withTotal("money", "revenue", "revenue_total", t("common:revenue")) : []),
    ...(showsGross ? withTotal("money", "grossRevenue", "grossRevenueTotal", t("tours.grossRevenue")) : []),
  ];
  // The last row's running total covers all rows, on whatever page they are: sales of 5, 3 and 2
  // run up to 5, 8 and 10, and the footer shows 10. Another column made unsortable would have its
  // last cell printed here as if it were a total. Needs at least one row.
  const footer = (column: DataTableColumn<Row>) =>
    column.key === "orderDate" ? t("common:total") : !column.sortable && column.render?.(rows.at(-1)!, 0);

  // Tickets are added up over all currencies, revenue for each currency apart. Before the data
  // arrives, `undefined` goes to the formatter instead of a 0 that would read as no sales.
  const totals = [
    {
      key: "sold",
      label: t("tours.numberOfTicketsSold"),
      value: format.number(sales.data && totalOf([...ofCurrency.values()].flat(), "group_num_sales")),
    },
    ...(showsRevenue ? currencies : []).map((code) => ({
      key: code,
      label: currencies.length > 1 ? noted(t("common:revenue"), code) : t("common:revenue"),
      value: format.money(totalOf(ofCurrency.get(code) ?? [], "revenue"), code),
    })),
  ];

  const choices = (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      {currencies.length > 1 && (
        <SegmentedSwitch
          ariaLabel={t("tours.currency")}
          options={currencies.map((code) => ({ value: code, label: code }))}
          value={currency}
          onChange={(code) => change({ currency: code })}
        />
      )}
      {zone && zones.length > 1 && (
        <div className="tw:w-52">
          <Select
            ariaLabel={t("common:timezone")}
            options={zones.map((each) => ({ value: each, label: each }))}
            value={{ value: zone, label: zone }}
            onChange={(option) => change({ zone: option?.value })}
          />
        </div>
      )}
    </div>
  );

  // The chart gets `days` and not `rows`, so sorting the table doesn't pass through to the bars.
  // The order date serves as row id, which requires that a date occurs once per currency.
  return (
    <>
      {!sales.isError && <StatStrip items={totals} />}
      <Card title={t("tours.totalDailySales")} rightAction={days.length > 0 && choices}>
        <LoadState of={sales} empty={<EmptyState title={t("tours.noSales")} />}>
          {() => (
            <>
              <SingleSeriesChart
                kind="bar"
                points={pointsByDay(days, showsRevenue ? "revenue" : "group_num_sales")}
                name={showsRevenue ? t("common:revenue") : t("tours.numberOfSales")}
                formatValue={showsRevenue ? money : format.number}
                formatTick={
                  showsRevenue ? (amount) => format.money(amount, currency, { notation: "compact" }) : undefined
                }
                ariaLabel={t("tours.totalDailySales")}
                className="tw:mb-4"
              />
              <DataTable
                aria-label={t("tours.totalDailySales")}
                columns={columns}
                data={rows}
                getRowId={({ orderDate }) => orderDate}
                sort={sort}
                onSortStateChange={({ key, direction }) => change({ sort: key, direction })}
                footer={footer}
                isLoading={sales.isPlaceholderData}
                isMobileView={false}
                isPaginationEnabled
                initialPageSize={10}
                pageSizeOptions={[10, 100, "all"]}
                enableCopyTable
              />
            </>
          )}
        </LoadState>
      </Card>
    </>
  );
}
