/*
 * Shows where a brand's buyers are: a strip of totals, a bar graph of the leading countries, and
 * tables of countries, regions and cities. The scope hook supplies a filter, and until there is
 * one nothing is requested and the card shows a prompt. Once loaded, the report fills the strip
 * and the tables and enables the walkthrough, while the card follows the state of the query.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { formatRegion } from "@/kernel/places/countries";
import { BarGraph } from "@/kit/charts/BarGraph";
import { chartColors } from "@/kit/charts/chart-colors";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { DataTable } from "@/kit/table/DataTable";
import { brandGeographicsWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useGeographicsScope } from "../../geographics-scope";
import { GeographicsFilterBar } from "../../GeographicsFilterBar";
import { brandGeographicsQuery, type BrandGeographicsReport, type PlaceSales } from "./geographics-service";
import type { PlaceLevel } from "./places";

/**
 * These are set as data-walkthrough on the sections below and passed to the filter bar, so a
 * section that moves has to take its anchor along.
 */
const { anchors } = brandGeographicsWalkthrough;
/**
 * The length is also the limit of the graph: a seventh country appears only in the table.
 */
const BAR_COLORS = ["green", "violet", "yellow", "salmon", "red", "purple"] as const;

/** With the country in the user's language. */
const withCountryName = (place: PlaceSales): PlaceSales => ({
  ...place,
  country: formatRegion({ country: place.country }),
});

/**
 * Shared by the three components here, so that they read their texts under the same prefix.
 */
const useTexts = () => useTranslation("events", { keyPrefix: "geographics" }).t;

export function BrandGeographics() {
  const t = useTexts();
  const format = useFormat();
  const brand = useOpenBrand();
  const { scope, filter, bar } = useGeographicsScope();
  // The empty filter only fills the place of a missing one in the query; enabled keeps a request
  // from being sent with it.
  const query = useQuery({
    ...brandGeographicsQuery(brand.id, filter ?? {}),
    // Unwraps the report and translates the countries on the way out of the cache, so the cached
    // answer keeps the names as they were sent. Cities are left alone because their table shows
    // only city and region.
    select: ({ geographics: { countries, regions, ...report } }) => ({
      ...report,
      countries: countries.map(withCountryName),
      regions: regions.map(withCountryName),
    }),
    enabled: !!filter,
  });
  // Without this check, data cached under the empty filter could show through while a scope still
  // waits for its choice.
  const report = filter ? query.data : undefined;
  // Waits for the report, since the tables that the tour can point at aren't drawn before it.
  useWalkthrough(brandGeographicsWalkthrough, { enabled: !!report });
  // The scope is part of the text key, so each scope other than "all" needs a subtitle of its own,
  // and one that can lack a filter needs a prompt as well.
  const subtitle = scope === "all" ? t("acrossAllEvents") : t(`filter.subtitle_${scope}`);

  // When a refresh fails, the earlier figures stay and the alert with a retry appears above them.
  // The locations are drawn even without a single country if some orders have no known place, so
  // that their number is still told.
  return (
    <DashboardSectionShell title={t("title")}>
      <GeographicsFilterBar brandId={brand.id} {...bar} walkthroughAnchor={anchors.filter} />
      {report && query.isError && <RefreshFailedAlert message={t("stale")} onRetry={query.refetch} />}
      <div data-walkthrough={anchors.intro}>
        <StatStrip
          items={[
            { key: "orders", label: t("totalOrders"), value: format.number(report?.totals.orders) },
            { key: "countries", label: t("countriesReached"), value: format.number(report?.totals.countries) },
            { key: "country", label: t("topCountry"), value: report?.countries[0]?.country || "—" },
            { key: "city", label: t("topCity"), value: report?.cities[0]?.city || "—" },
          ]}
        />
      </div>
      <Card title={t("whereBuyersAre")} subtitle={filter && subtitle} icon="globe" data-walkthrough={anchors.countries}>
        {filter ? (
          <LoadState
            of={query}
            loading={<LoadingPanel rows={6} title={t("loadingGeographics")} />}
            isEmpty={({ countries }) => !countries.length}
            empty={<EmptyState iconName="geographics" title={t("none")} />}
          >
            {(found) => <TopCountries {...found} />}
          </LoadState>
        ) : (
          <EmptyState iconName="geographics" description={t(`filter.prompt_${scope}`)} />
        )}
      </Card>
      {report && (report.countries.length > 0 || report.totals.unknownOrders > 0) && <TopLocations {...report} />}
    </DashboardSectionShell>
  );
}

/**
 * Takes the first six countries in the order received. Nothing here sorts them, and the top
 * country and city in the strip rely on that order as well.
 */
function TopCountries({ countries, totals }: BrandGeographicsReport) {
  const t = useTexts();
  const format = useFormat();
  const items = countries.slice(0, BAR_COLORS.length).map(({ country, countryCode, orders }, place) => {
    // The base is the orders with a known place, not all orders. Of 80 orders with 30 unknown, 50
    // are located, so a country with 20 gets 40 percent. The floor of 1 avoids dividing by 0.
    const percent = Math.round((orders * 100) / Math.max(1, totals.locatedOrders));
    // The bar carries the short country code and the legend the full name; without a code the name
    // serves for both.
    return {
      value: orders,
      percent,
      valueLabel: format.percent(percent),
      legendLabel: country,
      barLabel: countryCode || country,
      gradient: chartColors[BAR_COLORS[place]!].to,
    };
  });
  return <BarGraph title={t("topCountries")} items={items} />;
}

/**
 * Gets the same report as the graph, but lists every place in it, with tickets beside orders.
 */
function TopLocations({ totals, countries, regions, cities }: BrandGeographicsReport) {
  const t = useTexts();
  const format = useFormat();
  const column = useColumn<PlaceSales>();
  // The levels become the leading columns, and the first is the one kept in the mobile summary
  // next to the orders. This is a plain function and not a component, because a component defined
  // here would be a new type on each render and its tables would lose their page and sorting.
  const table = (title: string, rows: PlaceSales[], ...levels: PlaceLevel[]) => (
    <DataTable
      tableHeader={{ title, isCopyAction: true }}
      columns={[
        ...levels.map((key) => ({ key, title: t(key), sortable: true, isMobileSummary: key === levels[0] })),
        column.count("orders", t("orders"), { width: "80px", isMobileSummary: true }),
        column.count("tickets", t("tickets"), { width: "80px" }),
      ]}
      data={rows}
      getRowId={(_, index) => index}
      mobileBreakpoint={440}
      isSortableOnMobile
      isPaginationEnabled={rows.length > 8}
      initialPageSize={8}
    />
  );
  // The tables and the note depend on different figures, so either can appear without the other.
  // The caller draws the section only if at least one of them applies.
  return (
    <section data-walkthrough={anchors.tables} className="tw:flex tw:flex-col tw:gap-4">
      <SectionHeader title={t("topBuyerLocations")} />
      {countries.length > 0 && (
        <div className="tw:flex tw:flex-wrap tw:gap-4 tw:*:grow tw:*:basis-110">
          {table(t("topCountries"), countries, "country")}
          {table(t("topRegions"), regions, "region", "country")}
          {table(t("topCities"), cities, "city", "region")}
        </div>
      )}
      {totals.unknownOrders > 0 && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("unknownLocation", { formattedCount: format.number(totals.unknownOrders) })}
        </p>
      )}
    </section>
  );
}
