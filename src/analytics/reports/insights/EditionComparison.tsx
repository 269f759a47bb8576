/*
 * Lays two editions' sales side by side as a headline, a curve and a table. The figures become
 * lines, each with a write function that formats one side, and the side columns hand their own
 * side to that function. A further figure therefore takes one more line and no change to the
 * columns.
 */
import { useTranslation } from "react-i18next";
import { seriesColor } from "@/kit/charts/chart-colors";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { useFormat } from "@/kernel/format/useFormat";
import { counted, moneyIn } from "../report-fields";
import { Headline } from "./Headline";
import { paceHeadline, type ComparisonFigures } from "./last-edition";

const SIDES = ["thisEdition", "lastAtSamePoint", "lastFinal"] as const;

/**
 * One table row. isPart marks a ticket type under the tickets row, which the name column indents
 * and writes more softly.
 */
interface Line {
  name: string;
  isPart?: boolean;
  write: (side: ComparisonFigures["thisEdition"]) => string;
}

/** This edition's sales beside the last one's. */
export function EditionComparison({ figures }: { figures: ComparisonFigures }) {
  const { t } = useTranslation("eventComparison");
  const format = useFormat();
  const { pace, thisEdition, lastFinal, phase } = figures;
  const daysToGo = figures.daysBefore ?? 0;
  const headline = paceHeadline(figures, format);
  const money = moneyIn(format, figures.currency);
  // Zero days reads as the event day: 5 gives the daysBefore text, 0 gives eventDay. The chart's
  // labels and the headline's note share this, though the note uses it only above zero.
  const daysBefore = (days: number) => (days ? t("figures.daysBefore", counted(format, days)) : t("figures.eventDay"));

  // The type names of both editions, each once, with this edition's first. Adult and Child now and
  // Adult and Senior last time give the rows Adult, Child, Senior.
  const typeNames = new Set([...thisEdition.ticketTypes, ...lastFinal.ticketTypes].map(({ name }) => name));
  const lines: Line[] = [
    { name: t("figures.tickets"), write: ({ tickets }) => format.number(tickets) },
    ...[...typeNames].map((name): Line => ({
      name,
      isPart: true,
      write({ ticketTypes }) {
        // The slots of one day share their name.
        const named = ticketTypes.filter((type) => type.name === name);
        // Slots of 30 and 12 sold under one name are written as 42. A side without that name
        // passes null rather than 0, which keeps a type that wasn't there apart from one that sold
        // nothing.
        return format.number(named.length ? named.reduce((all, { sold }) => all + sold, 0) : null);
      },
    })),
    { name: t("figures.orders"), write: ({ orders }) => format.number(orders) },
  ];
  if (thisEdition.netRevenue !== null)
    lines.push({ name: t("figures.netRevenue"), write: ({ netRevenue }) => money(netRevenue) });
  // SIDES sets the order of the columns. Once the phase is after, the same-point column is
  // dropped, which leaves this edition beside the last one's final figures.
  const columns: DataTableColumn<Line>[] = [
    {
      key: "name",
      title: t("figures.figure"),
      isMobileSummary: true,
      render: ({ name, isPart }) => (
        <span className={isPart ? "tw:sm:pl-4 tw:font-normal tw:text-ink-soft" : "tw:font-medium"}>{name}</span>
      ),
    },
    ...SIDES.filter((side) => phase !== "after" || side !== "lastAtSamePoint").map((side) => ({
      key: side,
      title: t(`figures.${side}`),
      align: "right" as const,
      ...(side === "thisEdition" && {
        isMobileSummary: true,
        renderMobile: ({ write }: Line) =>
          t("figures.versus", { now: write(thisEdition), last: write(figures.lastAtSamePoint) }),
      }),
      render: ({ write }: Line) => write(figures[side]),
    })),
  ];

  // A last figure of 0 still gives a note, because only null and undefined fail this test. Without
  // pace there is no note.
  const soldBoth = pace?.lastSold != null && { now: format.number(pace.thisSold), last: format.number(pace.lastSold) };
  return (
    <>
      <Headline
        note={
          soldBoth && [t("figures.against", soldBoth), daysToGo > 0 && daysBefore(daysToGo)].filter(Boolean).join(" · ")
        }
      >
        {t(headline.key, { ...headline.values })}
      </Headline>
      <SeriesChart
        height={300}
        data={figures.curve}
        xKey="daysBefore"
        series={[
          { key: "thisSold", name: t("figures.thisEdition"), kind: "area" },
          { key: "lastSold", name: t("figures.lastEdition"), color: seriesColor(7) },
        ]}
        formatLabel={(days) => daysBefore(Number(days))}
        formatValue={format.number}
        ariaLabel={t("figures.chart")}
      />
      <DataTable
        variant="embedded"

        aria-label={t("title")}
        columns={columns}
        data={lines}
        getRowId={(_, place) => place}
      />
    </>
  );
}
