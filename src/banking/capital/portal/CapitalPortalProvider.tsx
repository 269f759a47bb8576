/*
 * Shows one provider, picked by the id in the route: its totals for each currency, then a
 * filterable, paged table of its agreements. The provider query comes first, and `Agreements` is
 * drawn by its render function and runs a query of its own. A row leads to the agreement's page
 * through the link in its first cell or a click on the row, and both take the address from
 * `addressOf`, so they cannot disagree.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams } from "react-router";
import { usePagedList, useShowMore } from "@/kernel/lists/usePagedList";
import { CAPITAL_PORTAL_PATH } from "@/kernel/roles/capital-portal-access";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { RowLink } from "@/kit/table/RowLink";
import { capitalPortalProviderWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AgreementBadge, hasStarted } from "../agreement-display";
import { formatDecimal, type CapitalRepaymentAgreement } from "../capital-records";
import { CapitalCurrencySummary, PortalLoadState } from "./portal-pieces";
import { agreementsQuery, providerAddress, providerQuery, providersQuery } from "./portal-service";

const { anchors } = capitalPortalProviderWalkthrough;

export function CapitalPortalProvider() {
  const { t } = useTranslation("capitalPortal");
  const { provider: providerId = "" } = useParams();
  const provider = useQuery(providerQuery(providerId));
  // Reads the provider list only to learn whether there is anything to go back to. The count is 0
  // until the list has loaded, so the back link appears late rather than wrongly. With a single
  // provider the list page redirects straight here again, so a link to it would lead the user in a
  // circle.
  const hasOthers = (useShowMore(providersQuery(), { prefix: "provider-" }).data?.length ?? 0) > 1;
  // Held back until the provider has loaded, since the summary and the agreements are not on the
  // page before that.
  useWalkthrough(capitalPortalProviderWalkthrough, { enabled: !!provider.data });
  return (
    <DashboardSectionShell
      back={hasOthers ? { to: CAPITAL_PORTAL_PATH, label: t("providers.title") } : undefined}
      title={provider.data?.displayName || t("title")}
      subtitle={t("providerSubtitle")}
      walkthroughId={anchors.intro}
    >
      <PortalLoadState of={provider}>
        {({ summaries }) => (
          <>
            {summaries.length > 0 && (
              <div data-walkthrough={anchors.summary} className="tw:flex tw:flex-col tw:gap-4">
                {summaries.map((summary) => (
                  <CapitalCurrencySummary key={summary.currency} summary={summary} />
                ))}
              </div>
            )}
            <Agreements providerId={providerId} />
          </>
        )}
      </PortalLoadState>
    </DashboardSectionShell>
  );
}

function Agreements({ providerId }: { providerId: string }) {
  const { t } = useTranslation("capitalPortal");
  const navigate = useNavigate();
  const list = usePagedList(agreementsQuery(providerId), { filters: { state: "" } });
  // A page address for the browser, not an API path: provider 7 and agreement 12 give
  // `/7/agreements/12` after the portal's own path.
  const addressOf = ({ id }: CapitalRepaymentAgreement) => `${providerAddress(providerId)}/agreements/${id}`;
  // The values serve both as the filter sent to the list and as the end of the translation key. A
  // filter state that matches none of the three leaves the select at null, so its placeholder
  // shows.
  const states = ["pending", "approved", "rejected"].map((value) => ({ value, label: t(`agreementState.${value}`) }));

  // Builds a money column in which `key` does three jobs: column key, end of the translation key,
  // and the field read from the row. A new figure must therefore exist under the same name in the
  // record and in the translations.
  const figure = (key: "advanced" | "repaid" | "remaining"): DataTableColumn<CapitalRepaymentAgreement> => ({
    key,
    title: t(`metric.${key}`),
    width: "minmax(100px, 1fr)",
    align: "right",
    // Where `hasStarted` says no, a dash stands in place of the amount. Each row is formatted in
    // its own currency, so one table can hold agreements in several.
    render: (row) => (hasStarted(row) ? formatDecimal(row[key], row.currency) : "—"),
  });
  const columns: DataTableColumn<CapitalRepaymentAgreement>[] = [
    {
      key: "brandName",
      title: t("agreement.brand"),
      width: "minmax(140px, 2fr)",
      // Without a brand name the link would have no text to click, so agreement 42 then shows as
      // `#42`.
      render: (row) => <RowLink to={addressOf(row)}>{row.brandName || `#${row.id}`}</RowLink>,
    },
    { key: "contractReference", title: t("agreement.contract"), width: "minmax(80px, 1fr)" },
    {
      key: "eventName",
      title: t("agreement.event"),
      width: "minmax(90px, 1.4fr)",
      // An agreement that names no event is shown as covering all of them.
      render: (row) => row.eventName || t("agreement.allEvents"),
    },
    {
      key: "state",
      title: t("repayments.status"),
      width: "180px",
      isMobileSummary: true,
      render: ({ state }) => <AgreementBadge state={state} />,
    },
    figure("advanced"),
    figure("repaid"),
    figure("remaining"),
  ];

  // The bar and the table share `list`: the bar changes the filters and the table shows the
  // outcome. The same `list.isEmpty` that removes the bar also puts the empty state in place of
  // the table.
  return (
    <>
      {!list.isEmpty && (
        <FilterBar
          {...list.filterBar}
          search={{ ...list.filterBar.search, placeholder: t("agreements.search") }}
          walkthroughId={anchors.filters}
        >
          <Select
            ariaLabel={t("repayments.status")}
            placeholder={t("agreements.allStates")}
            isClearable
            options={states}
            value={states.find(({ value }) => value === list.filters.state) ?? null}
            onChange={(option) => list.setFilters({ state: option?.value ?? "" })}
          />
        </FilterBar>
      )}
      <div data-walkthrough={anchors.agreements}>
        <PortalLoadState
          of={list}
          isEmpty={() => list.isEmpty}
          empty={<EmptyState iconName="money" title={t("agreements.empty")} />}
        >
          {() => (
            <DataTable
              {...list.table}
              aria-label={t("agreements.title")}
              columns={columns}
              onRowClick={(row) => void navigate(addressOf(row))}
            />
          )}
        </PortalLoadState>
      </div>
    </>
  );
}
