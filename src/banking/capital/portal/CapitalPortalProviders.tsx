/*
 * Lists the capital providers, loading more on demand, and steps aside when there is just one by
 * redirecting to that provider's page. A single query feeds the table, the load-more button and
 * the redirect. The redirect is decided before any of the table is built.
 */
import { useTranslation } from "react-i18next";
import { Link, Navigate } from "react-router";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { capitalPortalProvidersWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { CapitalProvider } from "../capital-records";
import { PortalLoadState } from "./portal-pieces";
import { providerAddress, providersQuery } from "./portal-service";

export function CapitalPortalProviders() {
  const { t } = useTranslation("capitalPortal");
  const providers = useShowMore(providersQuery());
  // Holds the sole provider, or a falsy value. One loaded row is not proof enough: with `hasMore`
  // true others are still to come, and after an error the list may be out of date, so in both
  // cases the table is shown instead.
  const only = providers.data?.length === 1 && !providers.hasMore && !providers.isError && providers.data[0];
  // Must stay above the early return, because hooks have to run in the same order on each render.
  // The tour is off for an empty list and when the page is about to redirect.
  useWalkthrough(capitalPortalProvidersWalkthrough, { enabled: !!providers.data?.length && !only });
  // `replace` keeps this page out of the history; otherwise Back from the provider would land here
  // and be sent forward again.
  if (only) return <Navigate to={providerAddress(only.id)} replace />;

  const columns: DataTableColumn<CapitalProvider>[] = [
    {
      key: "name",
      title: t("providers.name"),
      width: "minmax(220px, 2fr)",
      render: ({ id, displayName }) => <RowLink to={providerAddress(id)}>{displayName}</RowLink>,
    },
    { key: "providerReference", title: t("providers.reference"), width: "minmax(160px, 1fr)", isMobileSummary: true },
  ];
  // Drawn as a router `Link` that looks like a button, leading to the same address as the name in
  // the first column.
  const openButton = ({ id }: CapitalProvider) => (
    <Button variant="tertiary" size="xs" as={Link} to={providerAddress(id)}>
      {t("providers.open")}
    </Button>
  );

  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")}>
      <Card
        title={t("providers.title")}
        aria-busy={providers.isFetching}
        data-walkthrough={capitalPortalProvidersWalkthrough.anchors.list}
      >
        <PortalLoadState
          of={providers}
          loading={<LoadingPanel label={t("providers.loading")} />}
          empty={
            <EmptyState iconName="money" title={t("providers.emptyTitle")} description={t("providers.emptyBody")} />
          }
        >
          {() => (
            <>
              <DataTable
                {...providers.table}
                aria-label={t("providers.title")}
                columns={columns}
                getRowActions={(row) => [{ type: "node", content: openButton(row) }]}
              />
              <ShowMoreButton of={providers} label={t("providers.loadMore")} />
            </>
          )}
        </PortalLoadState>
      </Card>
    </DashboardSectionShell>
  );
}
