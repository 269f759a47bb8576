/*
 * Shows an account's fans by age, gender, city and country. Until there is at least one bucket in
 * one of the groups, a single card stands for the whole section and tells of loading, failure or
 * emptiness. After that each group has its own card and deals with being empty by itself.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { formatRegion } from "@/kernel/places/countries";
import { BarChart } from "@/kit/charts/BarChart";
import { BarGraph } from "@/kit/charts/BarGraph";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { BreakdownList } from "./BreakdownList";
import type { Demographics } from "./performance-records";

/**
 * Looks at whether buckets exist, not at their counts: { age: { "18-24": 0 } } is not empty, while
 * four groups without keys are.
 */
const isEmpty = (groups: Demographics) => Object.values(groups).every((group) => !Object.keys(group).length);

/** Who an account's fans are, as far as the network tells. */
export function DemographicsSection({ demographics }: { demographics: Loadable<Demographics> }) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "demographics" });
  const title = t("title");
  // Missing data and data without buckets share this branch. LoadState is given the loadable to
  // tell the states apart, and its content is the empty state, since data that gets here has
  // nothing to draw.
  if (!demographics.data || isEmpty(demographics.data))
    return (
      <Card title={title}>
        <LoadState of={demographics}>{() => <EmptyState iconName="demographics" description={t("empty")} />}</LoadState>
      </Card>
    );
  const { age, gender, city, country } = demographics.data;
  return (
    <section aria-label={title} className="tw:grid tw:grid-cols-1 tw:gap-4 tw:md:gap-5 tw:xl:grid-cols-2">
      <Card title={t("age")}>
        <AgeChart age={age} />
      </Card>
      <Card title={t("gender")}>
        <GenderShares gender={gender} />
      </Card>
      <BreakdownList title={t("topCities")} breakdown={city} />
      <BreakdownList title={t("topCountries")} breakdown={country} nameOf={(code) => formatRegion({ country: code })} />
    </section>
  );
}

function AgeChart({ age }: Pick<Demographics, "age">) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "demographics" });
  const format = useFormat();
  // The chart wants rows, not a record. They are sorted by label below, because the record's own
  // order need not follow age; compared as text, "18-24" comes before "25-34".
  const buckets = Object.entries(age).map(([label, count]) => ({ label, count }));
  return (
    <BarChart
      height={220}
      data={buckets.toSorted((a, b) => (a.label < b.label ? -1 : 1))}
      xKey="label"
      yKey="count"
      xAxisInterval={0}
      formatValue={format.compact}
      ariaLabel={t("age")}
    />
  );
}

function GenderShares({ gender }: Pick<Demographics, "gender">) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "demographics" });
  const format = useFormat();
  // Shares are taken of the counted fans in this group, so they add up to 100 before rounding.
  const total = Object.values(gender).reduce((sum, count) => sum + count, 0);
  // Covers both no buckets and buckets that are all 0, and keeps the division below from running
  // into 0 / 0.
  if (!total) return <p className="tw:text-ink-soft">{t("empty")}</p>;
  return (
    <BarGraph
      items={Object.entries(gender).map(([name, value]) => {
        // With 30 of 120 this is 25. The bar gets the exact share, the text one without decimals,
        // so the printed shares may not add up to 100.
        const percent = (value / total) * 100;
        // A bucket without a translation is shown under its own name.
        const label = t(`genderLabels.${name}`, { defaultValue: name });
        const valueLabel = format.percent(percent, { maximumFractionDigits: 0 });
        return { value, percent, valueLabel, legendLabel: label, barLabel: label };
      })}
    />
  );
}
