/*
 * Lists the viewer's collectives with the role held in each, and creates new ones. The table and
 * the creation write both lead to a collective's own page through `pageOf`. Creating goes from the
 * form's values to `toBody`, then to the server, and the answer is read as a `Collective` because
 * its id is needed for that next page.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { Collective, collectivesQuery } from "./collective";
import { CollectiveFormModal, toBody, type CollectiveDetails } from "./CollectiveFormModal";

/**
 * The one place here that builds the page's address, shared by the link, the row click and the
 * step after creation. It is a route of the app, unlike `collectivePath`, which addresses the API.
 */
const pageOf = ({ id }: Collective) => `/collectives/${id}`;

export function CollectivesPage() {
  const { t } = useTranslation("collectives");
  const goOn = useGoOn();
  const collectives = useQuery(collectivesQuery());
  const [isCreating, setCreating] = useState(false);
  const create = useWrite({
    // The answer is parsed and not just returned, since `onSuccess` relies on its `id`. `attempt`
    // is handed on to the request unchanged.
    write: async ({ values }: { values: CollectiveDetails }, attempt) =>
      readAnswer(Collective, await apiClient.post("collectives", toBody(values), attempt)),
    refreshes: { path: "collectives" },
    // Runs with the new record, so a collective with id 7 opens `/collectives/7`. Its page then
    // loads the record by that id.
    onSuccess: (collective) => goOn(pageOf(collective)),
    success: t("created"),
  });
  // An empty purpose shows as a dash so that the cell isn't blank. The role column translates the
  // viewer's own role in that collective, not a role of the collective itself.
  const columns: DataTableColumn<Collective>[] = [
    {
      key: "name",
      title: t("form.nameLabel"),
      isMobileSummary: true,
      // The name is a real link although `onRowClick` opens the same page: a link can be focused
      // and opened in a new tab, which a click handler on a row doesn't offer.
      render: (row) => <RowLink to={pageOf(row)}>{row.name}</RowLink>,
    },
    { key: "purpose", title: t("form.purposeLabel"), render: (row) => row.purpose || "—" },
    { key: "role", title: t("yourRole"), isMobileSummary: true, render: (row) => t(`roles.${row.role}.title`) },
    { key: "memberCount", title: t("members.title"), align: "right", render: (row) => row.memberCount },
  ];
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setCreating(true)}>
          {t("createCollective")}
        </Button>
      }
    >
      <LoadState
        of={collectives}
        failedTitle={t("loadFailed")}
        empty={<EmptyState iconName="team" title={t("empty")} description={t("emptyHint")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={(row) => void goOn(pageOf(row))}
          />
        )}
      </LoadState>
      <CollectiveFormModal isOpen={isCreating} onSubmit={create} onClose={() => setCreating(false)} />
    </DashboardSectionShell>
  );
}
