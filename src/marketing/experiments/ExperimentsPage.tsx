/*
 * Lists the experiments of the open event in a table and leads to the editor for each, or for a
 * new one. Access is settled first: without it nothing is fetched and a callout takes the page's
 * place. Each row's menu is built from the experiment's own actions, while the dialogs these open
 * are rendered once for the whole page. They sit outside the load state, so they don't depend on
 * the table being shown.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { RowLink } from "@/kit/table/RowLink";
import { experimentsListWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ExperimentsAccessCallout, useExperimentsAccess } from "./access";
import { surfaceKind, type Experiment } from "./experiment";
import { experimentsQuery } from "./experiments-service";
import { ExperimentStatus } from "./ExperimentStatus";
import { useExperimentActions } from "./useExperimentActions";

export function ExperimentsPage() {
  const { t } = useTranslation("experiments");
  const format = useFormat();
  const navigate = useNavigate();
  const event = useOpenEvent();
  const { hasAccess, isStaffPreview } = useExperimentsAccess();
  // Hooks can't follow the early return below, so missing access is handled by switching the query
  // off.
  const experiments = useQuery({ ...experimentsQuery(event.id), enabled: hasAccess });
  // Unlike the editor, the list passes no callback, as it has no page to leave after a deletion.
  const { actionsOf, dialogs } = useExperimentActions(event.id);
  // Waits for the list to load, as the table it may point at isn't there before.
  useWalkthrough(experimentsListWalkthrough, { enabled: hasAccess && experiments.isSuccess });
  if (!hasAccess) return <ExperimentsAccessCallout />;

  // Also used with "new" in place of an id, which the editor takes as a request for a blank form.
  const editorOf = (id: string) => `/event/${event.id}/experiments/${id}/edit`;
  // A draft has no results yet and opens on its setup; anything later opens on its results. A
  // running experiment 7 therefore leads to 7/edit/results.
  const pageOf = ({ id, status }: Experiment) => editorOf(id) + (status === "draft" ? "" : "/results");
  const columns: DataTableColumn<Experiment>[] = [
    {
      key: "name",
      title: t("fields.name"),
      isMobileSummary: true,
      // A real link to the same page that a click on the row opens, so both must keep using
      // pageOf.
      render: (row) => <RowLink to={pageOf(row)}>{row.name}</RowLink>,
    },
    { key: "status", title: t("list.status"), isMobileSummary: true, render: (row) => <ExperimentStatus {...row} /> },
    { key: "surface", title: t("fields.surface"), render: (row) => t(`surface.${surfaceKind(row.surface)}.title`) },
    { key: "startedAt", title: t("list.started"), render: (row) => format.day(row.startedAt) },
    { key: "variants", title: t("variants.title"), align: "right", render: (row) => row.variants.length },
    {
      key: "traffic",
      title: t("fields.traffic"),
      align: "right",
      // Already a percentage, where 100 means all traffic, so it isn't multiplied.
      render: (row) => format.percent(row.trafficAllocation),
    },
  ];

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      badge={isStaffPreview && <StaffOnlyBadge />}
      walkthroughId="experiments-list-intro"
      actions={
        <Button
          as={Link}
          to={editorOf("new")}
          startIcon={<Icon name="plus" />}
          data-walkthrough="experiments-list-create"
        >
          {t("create")}
        </Button>
      }
    >
      <div data-walkthrough="experiments-list-table">
        <LoadState
          of={experiments}
          failedTitle={t("list.failed")}
          empty={<EmptyState iconName="performance" title={t("list.empty")} description={t("list.emptyHint")} />}
        >
          {(rows) => (
            <DataTable
              aria-label={t("title")}
              columns={columns}
              data={rows}
              getRowId={({ id }) => id}
              onRowClick={(row) => void navigate(pageOf(row))}
              rowMenu={(row) => {
                const { next, others } = actionsOf(row);
                // Edit goes to the setup whatever the status, which gives started experiments a
                // way there besides the row's link to their results.
                return [{ label: t("actions.edit"), to: editorOf(row.id) }, next, ...others];
              }}
            />
          )}
        </LoadState>
      </div>
      {dialogs}
    </DashboardSectionShell>
  );
}
