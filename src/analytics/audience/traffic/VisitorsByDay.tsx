/*
 * Lists visits by day with a count, and lets the caller decide what an opened day contains. The
 * visits are grouped once, and each row carries its own share of them, which goes to `children`
 * when the day is expanded. The device and location panels both use it with their own kind of
 * record.
 */
import { useMemo, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { sum } from "@/kit/charts/figures";
import { DataTable } from "@/kit/table/DataTable";
import { groupBy } from "@/kit/values/group-by";
import { dayOf } from "./visits";

interface VisitorsByDayProps<Visit> {
  visits: readonly Visit[];
  /** What a day opens to. */
  children: (visits: Visit[]) => ReactNode;
}

/**
 * Needs nothing but `createdAt` from a record, and gives `children` the caller's own type back.
 */
export function VisitorsByDay<Visit extends { createdAt: string }>({ visits, children }: VisitorsByDayProps<Visit>) {
  const { t } = useTranslation("events", { keyPrefix: "traffic" });
  const format = useFormat();
  const column = useColumn<{ total: number }>();
  // `own` stays on the row, so opening a day needs no second search through all visits.
  const days = useMemo(() => groupBy(visits, dayOf).map(([date, own]) => ({ date, total: own.length, own })), [visits]);
  // Serves both the cell and the copied value, while sorting still works on the raw `date` key.
  const dateOf = ({ date }: { date: string }) => format.day(date);
  // The footer adds up the rows the table hands it instead of using `visits.length`, so the total
  // can follow a search: found days of 4 and 6 visits give 10.
  return (
    <DataTable<(typeof days)[number]>
      tableHeader={{ title: t("visitorsByDay"), isCopyAction: true }}
      columns={[
        { key: "date", title: t("date"), sortable: true, render: dateOf, copyValueNormalizer: dateOf },
        column.count("total", t("visitors"), { width: "100px" }),
      ]}
      data={days}
      getRowId={({ date }) => date}
      getExpandedContent={({ own }) => children(own)}
      initialSort={{ key: "date", direction: "desc" }}
      isMobileView={false}
      footer={({ key }, _, found) =>
        key === "total" ? format.number(sum(found.map(({ total }) => total))) : t("totalVisitors")
      }
      isSearchable
      isPaginationEnabled
      initialPageSize={10}
    />
  );
}
