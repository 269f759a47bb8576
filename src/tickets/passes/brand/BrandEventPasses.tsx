/*
 * Shows a brand's event pass types as a paged table, with links to create, open and edit them and
 * a confirmed way to archive them. The open brand's id shapes the query, the page links and the
 * API paths. Archiving starts from a row's menu, asks by name, posts, and then names the brand's
 * pass types path as what to refresh. A refused or missing list replaces the whole page with a
 * notice, while other failures are left to the load state around the table.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { eventPassesWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { passesPage, passTypePath, passTypesPath, passTypesQuery, type EventPassType } from "./event-passes";

const { anchors } = eventPassesWalkthrough;

export function BrandEventPasses() {
  const { t } = useTranslation("eventPasses");
  const format = useFormat();
  const brandId = useOpenBrand().id;
  const types = usePagedList(passTypesQuery(brandId));
  // Waits for the list's data, so the tour doesn't start while the page is still loading or when
  // it only shows the notice. The hooks stand above the early return because React needs them to
  // run in the same order on each render.
  useWalkthrough(eventPassesWalkthrough, { enabled: !!types.data });
  // The row handed to `archive.start` reaches both `write` and `confirm`, so the question names
  // the very pass type that gets archived. `archive.dialog` has to stay in the output below for
  // the question to be seen.
  const archive = useWrite({
    write: ({ id }: EventPassType, attempt) =>
      apiClient.post(`${passTypePath({ brandId, passTypeId: id })}/archive`, {}, attempt),
    refreshes: { path: passTypesPath(brandId) },
    confirm: ({ name }) => ({
      title: t("archiveConfirm.title", { name }),
      message: t("archiveConfirm.message"),
      confirmLabel: t("archiveConfirm.confirm"),
      tone: "danger",
    }),
  });

  // The route has let only a manager of the brand in, so a refusal is about the feature.
  if ([403, 404].includes(failureStatus(types.error) ?? 0))
    return (
      <DashboardSectionShell title={t("page.title")}>
        <EmptyState
          iconName="credentials"
          title={t("notAvailable.title")}
          description={t("notAvailable.description")}
        />
      </DashboardSectionShell>
    );

  // Address of one pass type's page. The row link uses it as it is, and the menu adds "/edit" to
  // it.
  const pageOf = ({ id }: EventPassType) => `${passesPage(brandId)}/${id}`;
  const columns: DataTableColumn<EventPassType>[] = [
    {
      key: "name",
      title: t("list.name"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      render: (type) => <RowLink to={pageOf(type)}>{type.name}</RowLink>,
    },
    { key: "creditsPerPass", title: t("list.credits"), align: "right" },
    {
      key: "price",
      title: t("list.price"),
      align: "right",
      isMobileSummary: true,
      // An archived type shows its badge even if it has a price, and "archived" wins over "draft"
      // where both apply. Only a price of null counts as a draft: 0 is a real price and is
      // formatted as money.
      render: ({ price, currency, isArchived }) =>
        price === null || isArchived ? (
          <Badge variant="silver" text={t(isArchived ? "common:archived" : "list.draft")} />
        ) : (
          format.money(price, currency)
        ),
    },
  ];

  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={t("page.subtitle")}
      walkthroughId={anchors.intro}
      actions={
        <Button
          as={Link}
          to={`${passesPage(brandId)}/new`}
          startIcon={<Icon name="plus" />}
          data-walkthrough={anchors.create}
        >
          {t("list.create")}
        </Button>
      }
    >
      <div data-walkthrough={anchors.list}>
        <LoadState
          of={types}
          failedTitle={t("loadError.title")}
          isEmpty={() => types.isEmpty}
          empty={
            <EmptyState iconName="credentials" title={t("list.emptyTitle")} description={t("list.emptyDescription")} />
          }
        >
          {() => (
            <DataTable
              {...types.table}
              aria-label={t("page.title")}
              columns={columns}
              rowMenu={(type) => [
                { label: t("detail.edit"), to: `${pageOf(type)}/edit` },
                !type.isArchived && { label: t("list.archive"), variant: "danger", onClick: () => archive.start(type) },
              ]}
            />
          )}
        </LoadState>
      </div>
      {archive.dialog}
    </DashboardSectionShell>
  );
}
