/*
 * Shows add-on sales with two switches: by add-on or by day, and in one table or one for each
 * group. The rows go to AddOnTable, which adds them up with addOnsBy and passes the totals to a
 * FigureTable and its chart. Opening a row shows the other breakdown: the days of an add-on, or
 * the add-ons of a day.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import type { AddOnBreakdownRow } from "../../performance-service";
import { addOnDetails, addOnsBy, withGroupName, type AddOnTotal } from "../breakdowns";
import { groupRows } from "../figures";
import { BreakdownSwitch } from "./BreakdownSwitch";
import { CountsByDay, TopSellers } from "./charts";
import { FigureTable, type FigureColumn } from "./FigureTable";
import type { BreakdownProps } from "./ReleaseBreakdownComponent";

type Column = FigureColumn<AddOnTotal>;

/** Add-on sales by add-on and price, or by day; as one table, or one for each group. */
export function AddOnBreakdownComponent({ data, ...props }: BreakdownProps<AddOnBreakdownRow>) {
  const { t } = useTranslation("events", { keyPrefix: "performance" });
  const [isDaily, setDaily] = useState(false);
  const [showGroups, setShowGroups] = useState(false);
  const hasGroups = data.some(({ group }) => group);
  // Hiding the date breakdowns forces the add-on view, whatever the switch last said. The value is
  // also AddOnTable's key: a switch mounts a new table, whose sort starts afresh instead of
  // keeping a column that the other view lacks.
  const by = isDaily && !props.hideDateBreakdowns ? "day" : "addOn";

  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3 tw:empty:hidden">
        {!props.hideDateBreakdowns && (
          <BreakdownSwitch label={t("salesByAddOns")} isDaily={isDaily} onChange={setDaily} />
        )}
        {hasGroups && (
          <SwitchField label={t("showInGroups")} checked={showGroups} onChange={() => setShowGroups(!showGroups)} />
        )}
      </div>
      {showGroups && hasGroups ? (
        groupRows(data, ({ group }) => group).map((rows) => (
          <section key={rows[0].group} className="tw:flex tw:flex-col tw:gap-4 tw:pt-2">
            <SectionHeader title={rows[0].group || t("ungroupedAddOns")} />
            <AddOnTable key={by} by={by} data={rows} {...props} />
          </section>
        ))
      ) : (
        <AddOnTable key={by} by={by} data={data.map(withGroupName)} {...props} />
      )}
    </>
  );
}

function AddOnTable({ by, data, currency, ...props }: BreakdownProps<AddOnBreakdownRow> & { by: "addOn" | "day" }) {
  // Without the key prefix used above, so the keys here name performance themselves.
  const { t } = useTranslation("events");
  const format = useFormat();
  const isDaily = by === "day";
  const name: Column = { key: "name", title: t("common:name") };
  const sales: Column = { key: "numSales", title: t("performance.noOfSales"), kind: "count", total: true };
  // No total, since adding up prices says nothing about the sales.
  const cost: Column = { key: "cost", title: t("performance.priceExclFees"), kind: "money" };
  const revenue: Column = { key: "revenue", title: t("common:revenue"), kind: "money", total: true };
  // False when hidden; FigureTable skips such entries. It copies the revenue column, so it is
  // money with a total as well.
  const gross = !props.hideGross && { ...revenue, key: "grossRevenue" as const, title: t("performance.grossRevenue") };
  // Copies only the key and the kind: with total it would get a second summary card.
  const running = ({ key, kind }: Column, title: string): Column => ({ key, kind, title, isRunning: true });
  const totals = addOnsBy(by, data);

  // Not passed on where date breakdowns are hidden, since an add-on's details are listed by date.
  const details = (row: AddOnTotal) => (
    <FigureTable
      isNested
      title={isDaily ? format.venueDay(row.orderDate) : row.name}
      rows={addOnDetails(row)}
      currency={currency}
      sort={{ key: isDaily ? "name" : "orderDate", direction: "asc" }}
      columns={[
        isDaily ? name : { key: "orderDate", title: t("common:date"), kind: "day" },
        sales,
        cost,
        revenue,
        gross,
      ]}
    />
  );
  // The id of a row is its day, or its group, name and price, so one add-on sold at 10 and at 12
  // gives two rows. The price column is missing by day, where add-ons of several prices can share
  // a row.
  return (
    <FigureTable
      title={isDaily ? t("performance.totalDailySales") : t("performance.salesByAddOns")}
      rows={totals}
      idOf={(row) => (isDaily ? row.orderDate : [row.group, row.name, row.cost])}
      currency={currency}
      sort={{ key: isDaily ? "orderDate" : "name", direction: "asc" }}
      totalLabel={t("common:total")}
      hasSummary
      columns={[
        isDaily ? { key: "orderDate", title: t("performance.orderDate"), kind: "day" } : name,
        sales,
        running(sales, t("performance.runningTotalNoOfSales")),
        !isDaily && cost,
        revenue,
        running(revenue, t("performance.runningTotalRevenue")),
        gross,
        gross && running(gross, t("performance.runningTotalGrossRevenue")),
      ]}
      details={props.hideDateBreakdowns ? undefined : details}
    >
      {isDaily ? (
        <CountsByDay
          title={t("performance.chart.title")}
          name={sales.title}
          days={totals.map(({ orderDate, numSales }) => ({ date: orderDate, count: numSales }))}
        />
      ) : (
        <TopSellers
          title={t("performance.bestSellers")}
          sellers={totals.map((addOn) => ({ ...addOn, quantity: addOn.numSales }))}
          currency={currency}
        />
      )}
    </FigureTable>
  );
}
