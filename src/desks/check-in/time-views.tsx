/*
 * Shows check-ins over time in two ways: by day within a chosen period, and by hour for one day or
 * for all. Each view narrows the check-ins, has the helpers of check-in-figures group them into
 * rows, and gives the rows to Spread, which draws the key figures, the bar chart and the table it
 * gets as children. The chosen period or day is the only state, and the rows are worked out again
 * on each render, so they can't lag behind the check-ins.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { dayAt } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { periodDays } from "@/kit/date-picker/period";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { StatStrip } from "@/kit/display/StatStrip";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Select } from "@/kit/select/Select";
import { FilterBar } from "@/kit/table/FilterBar";
import { getDateRows, getTimeRows, wallTimeOf, type TimeRow } from "./check-in-figures";
import type { TicketCheckIn } from "./check-in-service";
import { DateTable, HourTable } from "./figure-tables";

type Props = { checkIns: TicketCheckIn[] };

export function DateView({ checkIns, timezone }: Props & { timezone?: string }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const [period, setPeriod] = useState("allTime");
  // With a time but no zone, the text is read as local midnight, so the Date has the same calendar
  // day as the text. A bare "2026-06-15" would be read as UTC and land on the 14th in a browser
  // west of it.
  const today = new Date(`${dayAt(timezone)}T00:00`);
  // Days are compared as text, so a missing bound needs a text that sorts outside them:
  // "2026-06-15" comes after "0" and before "9", and passes.
  const { from = "0", to = "9" } = periodDays(period, today);
  const rows = getDateRows(
    checkIns.filter(({ checkedInAt }) => {
      const day = wallTimeOf(checkedInAt).slice(0, 10);
      return day >= from && day <= to;
    }),
  );
  return (
    <>
      <FilterBar>
        <PeriodPicker label={t("filterByDateRange")} value={period} onChange={setPeriod} today={today} />
      </FilterBar>
      <Spread title={t("checkInsByDay")} rows={rows} labelOf={(day) => format.venueDay(day)}>
        <DateTable rows={rows} />
      </Spread>
    </>
  );
}

export function HourlyView({ checkIns }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const [day, setDay] = useState<string>();
  const days = getDateRows(checkIns).map(({ id, members }) => ({ value: id, label: format.venueDay(id), members }));
  // Only the day's id is kept in state. Looking it up again gives the members among the current
  // check-ins, and a day that is no longer there falls back to all of them.
  const chosen = days.find(({ value }) => value === day);
  const rows = getTimeRows(chosen?.members ?? checkIns);
  return (
    <>
      {days.length > 1 && (
        <FilterBar>
          <Select
            isClearable
            ariaLabel={t("tabDate")}
            placeholder={t("allDates")}
            options={days}
            value={chosen ?? null}
            onChange={(option) => setDay(option?.value)}
          />
        </FilterBar>
      )}
      <Spread title={t("checkInsByHour")} rows={rows} labelOf={format.clock}>
        <HourTable rows={rows} />
      </Spread>
    </>
  );
}

interface SpreadProps {
  title: string;
  rows: TimeRow[];
  labelOf: (id: string) => string;
  children: ReactNode;
}

function Spread({ title, rows, labelOf, children }: SpreadProps) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  // Sorting a copy leaves the rows in their own order for the chart, the table and the total,
  // which is read from the last row. Equal counts keep their order: with 5, 2, 5, 2 the highest is
  // the first 5 and the lowest the last 2.
  const ranked = rows.toSorted((a, b) => b.checkedInCount - a.checkedInCount);
  const peak = (row: TimeRow | undefined) => (
    <>
      {format.number(row?.checkedInCount)}{" "}
      {row && <span className="tw:text-sm tw:font-normal tw:tracking-normal tw:text-ink-soft">{labelOf(row.id)}</span>}
    </>
  );
  return (
    <>
      <StatStrip
        items={[
          { key: "total", label: t("totalCheckIns"), value: format.number(rows.at(-1)?.totalQuantity ?? 0) },
          { key: "highest", label: t("highestCheckIn"), value: peak(ranked[0]) },
          { key: "lowest", label: t("lowestCheckIn"), value: peak(ranked.at(-1)) },
        ]}
      />
      <SurfaceCard>
        <SeriesChart
          kind="bar"
          height={200}
          data={rows}
          xKey="id"
          series={[{ key: "checkedInCount", name: t("checkIns") }]}
          formatLabel={labelOf}
          ariaLabel={title}
        />
      </SurfaceCard>
      {rows.length > 0 && children}
    </>
  );
}
