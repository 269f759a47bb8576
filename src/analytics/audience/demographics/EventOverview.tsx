/*
 * Shows an event's buyers by age and gender: a strip of figures, a bar graph of age bands beside
 * the gender card, and a chart by year of age. One query for the ages feeds the strip and both age
 * charts, and the helpers in ages work out the figures from the same records. The gender card runs
 * a query of its own.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { BarGraph } from "@/kit/charts/BarGraph";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { Skeleton } from "@/kit/status/Skeleton";
import { agesQuery } from "../audience-service";
import { ageBarsOf, ageRangesOf, type AgeRecord } from "./ages";
import { AudienceState } from "./AudienceState";
import { GenderSection } from "./GenderSection";

/** The buyers by age and by gender. */
export function EventOverview({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "demographics" });
  const format = useFormat();
  // With select, data is the list of records itself, and that is also what AudienceState hands to
  // its child.
  const ages = useQuery({ ...agesQuery(eventId), select: ({ ageBreakdown }) => ageBreakdown });
  // An empty list stands in until the ages load, so the bands exist on every render. The dashes
  // apply when there are no buyers, since ageRangesOf then leaves out highest and lowest.
  const { total, bands, highest = "—", lowest = "—" } = ageRangesOf(ages.data ?? []);
  // A dash means that no ages have loaded, while a loaded list without buyers reads as a count of
  // 0. The raw total picks the plural form and the formatted one is there to be shown.
  const tickets = ages.data ? t("ticketCount", { count: total, formattedCount: format.number(total) }) : "—";
  const bars = bands.map(({ label, legend, count, share, color }) => ({
    value: count,
    valueLabel: format.percent(share),
    legendLabel: t(`ageRanges.legend.${legend}`),
    barLabel: label,
    percent: share,
    gradient: color,
  }));

  return (
    <>
      <StatStrip
        items={[
          { key: "total", iconName: "tickets", label: t("ageRanges.totalTicketBuyers"), value: tickets },
          { key: "highest", iconName: "arrow-up", label: t("ageRanges.highestAgeGroup"), value: highest },
          { key: "lowest", iconName: "arrow-down", label: t("ageRanges.lowestAgeGroup"), value: lowest },
        ]}
      />
      <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:grid-cols-2">
        <Card title={t("ageRanges.title")} subtitle={t("knownAges")}>
          <AudienceState of={ages} loading={<Skeleton className="tw:h-64" />}>
            {() => <BarGraph items={bars} />}
          </AudienceState>
        </Card>
        <GenderSection owner={{ type: "event", id: eventId }} />
      </div>
      <Card title={t("ageBreakdown.title")}>
        <AudienceState of={ages} loading={<Skeleton className="tw:h-64" />}>
          {(records) => <AgeBreakdownChart records={records} />}
        </AudienceState>
      </Card>
    </>
  );
}

/**
 * Each bar takes its colour from its own entry, through colorOf, rather than one for the whole
 * series. No records must become no data here, because ageBarsOf would return 35 bars of 0 for
 * them.
 */
function AgeBreakdownChart({ records }: { records: AgeRecord[] }) {
  const { t } = useTranslation("events", { keyPrefix: "demographics.ageBreakdown" });
  return (
    <SeriesChart
      kind="bar"
      ariaLabel={t("title")}
      data={records.length ? ageBarsOf(records) : []}
      xKey="age"
      series={[{ key: "count", name: t("axisBuyers"), colorOf: ({ color }) => color }]}
      xAxisLabel={t("axisAge")}
      yAxisLabel={t("axisBuyers")}
      barSize={16}
      renderTooltip={({ count, age }) => t("tooltip", { count, age })}
    />
  );
}
