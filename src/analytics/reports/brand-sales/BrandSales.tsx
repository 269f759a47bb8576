/*
 * Shows a brand's sales report to users with access, and a notice to others. Scope and address
 * filters form the view; together with search, sorting and page it makes up the request, and the
 * answer passes through ReportState into the tiles, chart, table and comparison. The loyalty card
 * gets the view alone and loads its own data. Earlier figures stay on screen while new ones load,
 * so the code tracks separately which view they belong to. Nothing is requested until the scope
 * gives a filter.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { AskOrinButton } from "@/assistant/AskOrinButton";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { RefreshingSection } from "@/kit/status/RefreshingSection";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { Brand } from "@/kernel/brands/brand";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { canSeeSalesAnalytics } from "@/kernel/roles/sales-analytics-access";
import { useMay } from "@/kernel/roles/useMay";
import { useAppSelector } from "@/kernel/store/store";
import { useGeographicsScope } from "../../geographics-scope";
import { GeographicsFilterBar } from "../../GeographicsFilterBar";
import { reportProblemOf } from "../../report-problem";
import { ExportNotices, TransactionExportButton } from "../exports/TransactionExportButton";
import { useTransactionExport } from "../exports/useTransactionExport";
import { ReportState } from "../ReportState";
import { BuyerLoyalty } from "./BuyerLoyalty";
import { CompareEvents } from "./CompareEvents";
import { isMoneyHidden, PAGE_SIZE, PERIODS, salesSummaryQuery, STATUSES, type SalesSummary } from "./sales-summary";
import { SalesChart } from "./SalesChart";
import { SalesEventsTable } from "./SalesEventsTable";
import { SalesTiles } from "./SalesTiles";

const { anchors } = brandSalesWalkthrough;

/**
 * Checks access before mounting the report, so that the report's queries and export hooks don't
 * run for a user who can't see it.
 */
export function BrandSales() {
  const { t } = useTranslation("brandSales");
  const brand = useOpenBrand();
  const user = useAppSelector((state) => state.auth.user);
  if (canSeeSalesAnalytics({ event: { owner: brand }, user })) return <BrandSalesReport brand={brand} />;
  return (
    <DashboardSectionShell title={t("page.title")} documentTitle={brand.displayName}>
      <Callout>
        <strong>{t("notAvailableYet.title")}</strong>
        <p>{t("notAvailableYet.body")}</p>
      </Callout>
    </DashboardSectionShell>
  );
}

function BrandSalesReport({ brand }: { brand: Brand }) {
  const { t } = useTranslation("brandSales");
  const brandName = brand.displayName || brand.id;
  // Called on its own line because a hook mustn't run conditionally, as it would on the right of
  // the ?? below.
  const mayManage = useMay("brand.manage");
  // The brand's own setting wins, even when it is false; the role decides only if the setting is
  // null or undefined.
  const canExport = brand.canExportTransactions ?? mayManage;
  const transactionExport = useTransactionExport(brand.id, canExport);

  const scope = useGeographicsScope();
  const address = useListAddress({
    filters: { period: "all", status: "all", currency: "" },
    sort: { key: "start_date", direction: "desc" },
    pageSize: PAGE_SIZE,
  });
  const { filters, search, sort, pageSize } = address.request;
  // Leaves out search, sorting and paging on purpose: BuyerLoyalty and viewKey use this object,
  // and neither should react to changes that concern just the table.
  const view = { ...filters, ...scope.filter };
  // Keeps the previous answer as placeholder data while a new key loads, so paging and filtering
  // don't blank the page.
  const query = useQuery({
    ...salesSummaryQuery(brand.id, {
      ...view,
      search,
      sort: sort?.key,
      order: sort?.direction,
      page: address.page,
      per_page: pageSize,
    }),
    select: ({ salesSummary }) => salesSummary,
    enabled: !!scope.filter,
    placeholderData: keepPreviousData,
  });
  const isRefused = reportProblemOf(query.error)?.isRefusal;
  // Cleared without a scope or after a refusal, because query.data can still hold earlier figures
  // that no longer apply to what is chosen.
  const report = scope.filter && !isRefused ? query.data : undefined;
  // Waits for a report with tickets, since the tour points at parts of the page that an empty
  // report doesn't show.
  useWalkthrough(brandSalesWalkthrough, { enabled: !!report?.totals.tickets });

  // Searching, sorting and paging change only the table, so they don't dim the rest.
  const viewKey = JSON.stringify(view);
  // The view that the figures on screen belong to. It lags behind viewKey while placeholder data
  // is shown, and that difference is what dims the figures.
  const [loadedView, setLoadedView] = useState(viewKey);
  // Setting state during render is allowed for a component's own state, but only behind a
  // condition that ends it: the next render finds both keys equal. If the period changes, the keys
  // differ until the new answer arrives; if just the page changes, they stay equal throughout.
  if (!query.isPlaceholderData && loadedView !== viewKey) setLoadedView(viewKey);

  // Builds a filter's select. A value from the address that matches no option shows the first one,
  // so the default has to come first in options.
  const choice = (name: keyof typeof filters, options: { value: string; label: string }[], anchor?: string) => (
    <Select
      className="tw:min-w-0 tw:grow tw:basis-36 tw:sm:w-40 tw:sm:grow-0 tw:sm:basis-auto"
      ariaLabel={t(`${name}.label`)}
      data-walkthrough={anchor}
      options={options}
      value={options.find(({ value }) => value === filters[name]) ?? options[0]}
      onChange={(option) => option && address.controls.setFilters({ [name]: option.value })}
    />
  );
  const named = (name: string, values: readonly string[]) =>
    values.map((value) => ({ value, label: t(`${name}.${value}`) }));
  // The report's currency counts as the home currency only while no currency filter is set; with
  // one, the brand's currency is used.
  const home = (filters.currency ? brand.currency : report?.currency) ?? brand.currency ?? "";
  // Includes the chosen currency, so that it stays selectable while there is no report or the
  // report doesn't list it. The set removes duplicates: with home EUR, report currencies EUR and
  // USD and USD chosen, just USD is left.
  const foreign = new Set([...(report?.currencies ?? []), filters.currency].filter((code) => code && code !== home));
  const currencies = [
    { value: "", label: t("currency.home", { code: home }) },
    ...[...foreign].map((code) => ({ value: code, label: code })),
  ];

  // Called by ReportState once there is data, earlier figures included.
  function figures(summary: SalesSummary) {
    const { totals, truncated, eventLimit } = summary;
    const moneyHidden = isMoneyHidden(summary);
    const isNarrowed = scope.scope !== "all" || filters.status !== "all";
    // Events without sales aren't proof of an empty brand when a filter is on. With 4 events and
    // no tickets or orders, an unfiltered view shows the empty state, while one limited to a
    // period keeps the report with its zeros.
    const mayHaveSales = totals.events && (isNarrowed || filters.period !== "all");
    const hasSales = totals.tickets || totals.orders || mayHaveSales;
    // Some platforms' totals follow the search, whose field has to stay.
    if (!hasSales && !search) return <NoSales isNarrowed={isNarrowed} brand={brand} />;
    // The section dims only for a changed view, while the table gets its loading state from the
    // placeholder flag and so reacts to search, sorting and paging too.
    return (
      <RefreshingSection isRefreshing={loadedView !== viewKey} className="tw:flex tw:flex-col tw:gap-4">
        {moneyHidden && <Callout>{t("limitedStats")}</Callout>}
        {truncated && <Callout iconName="warning">{t("truncated", { count: eventLimit ?? totals.events })}</Callout>}
        <SalesTiles report={summary} />
        <SalesChart report={summary} status={filters.status} />
        <SalesEventsTable report={summary} address={address} isLoading={query.isPlaceholderData} />
        <CompareEvents
          brandId={brand.id}
          events={summary.events.rows}
          currency={summary.currency}
          moneyHidden={moneyHidden}
        />
        <BuyerLoyalty brandId={brand.id} view={view} />
      </RefreshingSection>
    );
  }

  // i18next tries the keys in order, so a period in the address that has no text is described as
  // the whole time.
  const prompt = t("orin.prompt", { brand: brandName, period: t([`period.${filters.period}`, "period.all"]) });
  const texts = {
    loading: t("loading"),
    loadError: t("loadError"),
    stale: t("staleAfterError"),
    notAvailable: t("notAvailable"),
    notForRole: t("notAllowed"),
  };
  // After a refusal the filters and the assistant button go, but the export stays, as it depends
  // on its own permission. The bare tiles stand in until a scope is chosen and during the first
  // load; later loads have placeholder data, for which isPending is false.
  return (
    <DashboardSectionShell
      title={t("page.title")}
      documentTitle={brandName}
      actions={
        <>
          {!isRefused && <AskOrinButton buildPrompt={() => prompt} />}
          {canExport && <TransactionExportButton of={transactionExport} scope={scope} />}
        </>
      }
    >
      <ExportNotices of={transactionExport} />
      {!isRefused && (
        <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-2">
          <GeographicsFilterBar
            brandId={brand.id}
            scopeLabel={t("filter.scopeLabel")}
            walkthroughAnchor={anchors.filter}
            {...scope.bar}
          />
          <div className="tw:flex tw:flex-wrap tw:gap-2 tw:max-sm:w-full">
            {choice("period", named("period", PERIODS), anchors.period)}
            {choice("status", named("status", STATUSES))}
            {foreign.size > 0 && !(report && isMoneyHidden(report)) && choice("currency", currencies)}
          </div>
        </div>
      )}
      {!scope.filter ? (
        <>
          <SalesTiles />
          <Callout>{t("scopePrompt")}</Callout>
        </>
      ) : (
        <>
          {query.isPending && <SalesTiles />}
          <ReportState of={query} texts={texts}>
            {figures}
          </ReportState>
        </>
      )}
    </DashboardSectionShell>
  );
}

/**
 * An empty result under a scope or status filter gets its own text and no button, since the brand
 * may well have events outside it.
 */
function NoSales({ isNarrowed, brand }: { isNarrowed: boolean; brand: Brand }) {
  const { t } = useTranslation("brandSales");
  const canCreateEvents = !isNarrowed && (brand.isOwner || brand.isAdmin);
  return (
    <Card>
      <EmptyState
        iconName="statistics"
        description={t(isNarrowed ? "emptyScope" : "empty")}
        actions={
          canCreateEvents && (
            <Button as={Link} to="/events/new">
              {t("createEvent")}
            </Button>
          )
        }
      />
    </Card>
  );
}
