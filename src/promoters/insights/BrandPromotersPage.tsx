/*
 * Shows a brand's promoter report for a chosen scope, period and currency. Report turns the scope
 * bar and the page address into filters, asks for the report with them, and keeps each result in
 * state together with its filters. The figures on screen come from that kept copy, so a new choice
 * leaves the earlier ones standing until the next arrive. Tiles, insights and table share the one
 * report; the latter two open a member by setting a customer id, and the panel is found from that
 * id.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpened } from "@/kernel/lists/useOpened";
import { useGeographicsScope } from "@/analytics/geographics-scope";
import { GeographicsFilterBar } from "@/analytics/GeographicsFilterBar";
import { reportProblemOf } from "@/analytics/report-problem";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert, RefreshingSection } from "@/kit/status/RefreshingSection";
import { brandPromotersWalkthrough as walkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { MemberPanel } from "./MemberPanel";
import { MembersTable } from "./MembersTable";
import { PERIODS, promoterReportQuery, type PromoterReport, type PromoterReportFilters } from "./promoter-report";
import { PromoterInsightsCard } from "./PromoterInsightsCard";
import { PromoterReportTiles } from "./PromoterReportTiles";

/** Events are chosen one after another; the report waits for a pause. */
const QUIET_MS = 500;

/**
 * The heading stays in place when Report ends in a refusal, a prompt or an empty state.
 */
export function BrandPromotersPage() {
  const { t } = useTranslation("brandPromoters");
  return (
    <DashboardSectionShell title={t("page.title")} subtitle={t("page.subtitle")}>
      <Report />
    </DashboardSectionShell>
  );
}

function useReportScope() {
  const scope = useGeographicsScope();
  // Joined into a string, so that the same events in a new array still make an equal value.
  const settled = useDebouncedValue(scope.filter?.event_ids?.join() ?? "", QUIET_MS);
  // A filter without event ids, or no filter at all, passes through without the wait.
  if (!scope.filter?.event_ids) return scope;
  // An empty string becomes null, because splitting it would give [0]; "12,15" becomes [12, 15].
  // Null holds back the request and brings up the prompt to choose a scope.
  return { ...scope, filter: settled ? { event_ids: settled.split(",").map(Number) } : null };
}

function Report() {
  const { t } = useTranslation("brandPromoters");
  const brandId = useOpenBrand().id;
  const { t: scopeName } = useTranslation("events", { keyPrefix: "geographics" });
  const scope = useReportScope();
  const { filters: chosen, setFilters } = useListAddress({ filters: { period: "all", currency: "" } }).controls;
  // The address can hold any text, so an unknown period counts as "all".
  const period = PERIODS.find((each) => each === chosen.period) ?? "all";
  const filters = { ...scope.filter, period, currency: chosen.currency };
  const query = useQuery({ ...promoterReportQuery(brandId, filters), enabled: !!scope.filter });

  // The last results stay while others load, and when those fail.
  const [shown, setShown] = useState<{ report: PromoterReport; filters: PromoterReportFilters }>();
  // Setting state while rendering makes React run this component again at once. The comparison by
  // reference ends that: on the next pass the kept report is the one just loaded. The filters are
  // kept beside it because the address may already ask for something else by the time a member is
  // opened.
  if (scope.filter && query.data && query.data.promoters !== shown?.report)
    setShown({ report: query.data.promoters, filters });
  const report = shown?.report;
  const [openId, setOpenId] = useOpened<string>("member");
  const open = ({ customerId }: { customerId: string }) => setOpenId(customerId);
  // An id that isn't in the kept report finds nobody, and no panel opens.
  const openMember = report?.members.find(({ customerId }) => customerId === openId);
  useWalkthrough(walkthrough, { enabled: !!report?.members.length });

  const problem = reportProblemOf(query.error);
  // A refusal takes the place of the filters as well; other failures leave them and any earlier
  // results. It comes after the last hook, as hooks must run in the same order on each render.
  if (problem?.isRefusal)
    return <EmptyState iconName="info" description={t(problem.kind === "role" ? "notAllowed" : "notAvailable")} />;

  const periods = PERIODS.map((value) => ({ value, label: t(`period.${value}`) }));
  // The set drops repeats and keeps the order: home GBP, reporting EUR, and currencies GBP and USD
  // give GBP, EUR, USD. Before the first report there is nothing to choose.
  const currencies = [
    ...new Set(report ? [report.homeCurrency, report.reportingCurrency, ...report.currencies] : []),
  ].map((code) => ({
    value: code,
    label: code === report?.homeCurrency ? t("currency.home", { code }) : code,
  }));

  // LoadState gets the query's state, but the kept report as its data. While the present filters
  // have no result yet, isPending marks the older figures as refreshing. A report without members
  // doesn't count as empty after an error, so that the alert with its retry can still show.
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5">
      <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-2">
        <GeographicsFilterBar
          brandId={brandId}
          {...scope.bar}
          scopeLabel={t("filter.scopeLabel")}
          walkthroughAnchor={walkthrough.anchors.filter}
        />
        <div className="tw:flex tw:gap-2 tw:*:w-40 tw:max-sm:w-full tw:max-sm:*:grow">
          <div data-walkthrough={walkthrough.anchors.period}>
            <Select
              ariaLabel={t("period.label")}
              options={periods}
              value={periods.find(({ value }) => value === period)}
              onChange={(option) => setFilters({ period: option?.value })}
            />
          </div>
          <div data-walkthrough={walkthrough.anchors.currency}>
            <Select
              ariaLabel={t("currency.label")}
              placeholder={t("currency.label")}
              options={currencies}
              value={currencies.find(({ value }) => value === (chosen.currency || report?.reportingCurrency)) ?? null}
              onChange={(option) => setFilters({ currency: option?.value })}
            />
          </div>
        </div>
      </div>
      {!scope.filter ? (
        <EmptyState iconName="info" description={t("scopePrompt")} />
      ) : (
        <LoadState
          of={{ ...query, data: report }}
          loading={
            <>
              <PromoterReportTiles />
              <output className="tw:text-ink-soft">{t("loading")}</output>
            </>
          }
          isEmpty={({ members }) => !members.length && !query.isError}
          empty={<EmptyState iconName="users" title={t("empty.title")} description={t("empty.body")} />}
        >
          {(results) => (
            <RefreshingSection isRefreshing={query.isPending} className="tw:flex tw:flex-col tw:gap-4 tw:md:gap-5">
              {query.isError && <RefreshFailedAlert message={t("staleAfterError")} onRetry={query.refetch} />}
              <div>
                <p className="tw:mt-0 tw:mb-2 tw:text-sm tw:text-ink-soft">
                  {scopeName(scope.scope === "all" ? "acrossAllEvents" : `filter.subtitle_${scope.scope}`)}
                </p>
                <PromoterReportTiles report={results} />
              </div>
              <PromoterInsightsCard report={results} period={period} onOpen={open} />
              <MembersTable report={results} onOpen={open} />
            </RefreshingSection>
          )}
        </LoadState>
      )}
      {shown && openMember && (
        <MemberPanel
          member={openMember}
          currency={shown.report.reportingCurrency}
          filters={shown.filters}
          onClose={() => setOpenId(undefined)}
        />
      )}
    </div>
  );
}
