/*
 * Shows how the variants of an experiment perform: totals, a table comparing each with the
 * control, and a chart of conversion. The outer component fetches the results and handles loading,
 * failure and the case without visitors, then matches the results with the experiment before
 * passing them on. The inner one derives a single set of rows, used by both table and chart, so
 * the two can't disagree.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { compare, conversionOf } from "./comparison";
import { namedResults, type Experiment, type VariantResult } from "./experiment";
import { resultsQuery } from "./experiments-service";

/**
 * Unclear and too early share a neutral colour, so that neither reads as an outcome.
 */
const VERDICTS = { better: "success", worse: "danger", unclear: "silver", tooEarly: "silver" } as const;

function Comparison({ results }: { results: ReturnType<typeof namedResults> }) {
  const { t } = useTranslation("experiments", { keyPrefix: "results" });
  const format = useFormat();
  // May be undefined, in which case no row gets a comparison and lift and verdict stay without a
  // result.
  const control = results.find(({ isControl }) => isControl);
  // The control is recognised as the same object, so the rows must come from the array it was
  // found in. It isn't compared with itself. The id is just the position, enough to tell rows
  // apart within one render.
  const rows = results.map((row, place) => ({
    ...row,
    id: String(place),
    conversion: conversionOf(row),
    against: control && row !== control ? compare(control, row) : undefined,
  }));
  type Row = (typeof rows)[number];
  // The key serves as both column key and translation key, so a new figure needs a text of the
  // same name.
  const figure = (key: string, render: (row: Row) => string): DataTableColumn<Row> => ({
    key,
    title: t(key),
    align: "right",
    render,
  });
  // Number makes this an addition whatever type the field has: "120" and "80" give 200, not
  // "12080".
  const total = (key: keyof VariantResult) => results.reduce((sum, row) => sum + Number(row[key]), 0);
  const columns: DataTableColumn<Row>[] = [
    {
      key: "name",
      title: t("version"),
      isMobileSummary: true,
      isPrimaryTextColor: true,
      render: ({ name }) => name || "—",
    },
    figure("visitors", (row) => format.number(row.visitors)),
    figure("orders", (row) => format.number(row.orders)),
    figure("revenue", (row) => format.money(row.revenue, row.currency)),
    figure("conversion", (row) => format.percent(row.conversion)),
    figure("lift", (row) => format.percent(row.against?.lift, { signDisplay: "exceptZero" })),
    {
      key: "verdict",
      title: t("verdict"),
      align: "right",
      isMobileSummary: true,
      // A compared row gets its verdict and the control its label. The dash is left for a variant
      // with no control to compare with.
      render: ({ against, isControl }) =>
        against ? (
          <Badge variant={VERDICTS[against.verdict]} text={t(against.verdict)} />
        ) : isControl ? (
          t("control")
        ) : (
          "—"
        ),
    },
  ];
  return (
    <>
      <StatStrip
        items={[
          ...(["visitors", "orders", "tickets"] as const).map((key) => ({
            key,
            label: t(key),
            value: format.number(total(key)),
          })),
          { key: "revenue", label: t("revenue"), value: format.money(total("revenue"), results[0]?.currency) },
        ]}
      />
      <DataTable aria-label={t("table")} columns={columns} data={rows} getRowId={({ id }) => id} />
      <Card title={t("conversion")} subtitle={t("explained")}>
        <SeriesChart
          kind="bar"
          data={rows}
          xKey="name"
          series={[{ key: "conversion", name: t("conversion") }]}
          formatValue={(value) => format.percent(value)}
          ariaLabel={t("conversion")}
        />
      </Card>
    </>
  );
}

export function ExperimentResults({ eventId, experiment }: { eventId: string; experiment: Experiment }) {
  const { t } = useTranslation("experiments", { keyPrefix: "results" });
  const { id, status, reason } = experiment;
  // Asks again every 30 seconds while the experiment runs; false turns that off in any other
  // status. One variant with a single visitor is enough to show the comparison, and until then the
  // empty text depends on whether the experiment is still a draft.
  const answer = useQuery({ ...resultsQuery(eventId, id), refetchInterval: status === "running" && 30_000 });
  return (
    <>
      {reason && <Callout iconName="info">{t("endedBecause", { reason })}</Callout>}
      <LoadState
        of={answer}
        failedTitle={t("failed")}
        isEmpty={({ results }) => !results.some(({ visitors }) => visitors)}
        empty={
          <EmptyState
            iconName="performance"
            title={t("empty")}
            description={t(status === "draft" ? "notStarted" : "noVisitors")}
          />
        }
      >
        {({ results }) => <Comparison results={namedResults(results, experiment)} />}
      </LoadState>
    </>
  );
}
