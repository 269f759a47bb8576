import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffingLabels } from "../useStaffingLabels";
import { IncidentDrawer } from "./IncidentDrawer";
import { IncidentForm } from "./IncidentForm";
import { INCIDENT_LOOKS, incidents as incidentList, isOpen, SEVERITIES, SEVERITY_LOOKS } from "./incidents";
import type { Incident } from "./incidents";
import { useIncidentSteps } from "./useIncidentSteps";

export function IncidentsSection() {
  const { t, categoryLabel } = useStaffingLabels();
  const mayEdit = useWorkspace().canManage;
  const incidents = useCollection(incidentList);
  const stepsOf = useIncidentSteps();
  const column = useColumn<Incident>();
  const { filters, setFilters, filterBar, isNarrowed } = useListAddress({
    filters: { severity: "" },
  }).controls;
  const views = (["active", "all"] as const).map((value) => ({ value, label: t(`incidents.views.${value}`) }));
  const [view, setView] = useAddressTab(views, undefined, "view");
  const [openId, setOpenId] = useState<string>();
  const [edited, setEdited] = useState<Incident | "new">();
  const open = incidents.rows.find(({ id }) => id === openId);

  const words = filterBar.search.value.trim().toLowerCase();
  const isShown = (incident: Incident) =>
    (view === "all" || isOpen(incident)) &&
    (!filters.severity || incident.severity === filters.severity) &&
    [incident.summary, incident.location, incident.assignedToName].some((text) => text.toLowerCase().includes(words));
  const severities = SEVERITIES.map((value) => ({ value, label: t(`severities.${value}`) }));

  return (
    <DashboardSectionShell
      title={t("incidents.title")}
      subtitle={t("incidents.subtitle")}
      actions={
        mayEdit && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("incidents.report")}
          </Button>
        )
      }
    >
      <LoadState
        of={incidents}
        empty={
          <EmptyState
            iconName="warning"
            title={t("incidents.emptyTitle")}
            description={mayEdit && t("incidents.emptyBody")}
          />
        }
      >
        {(rows) => (
          <>
            <TabsGroup aria-label={t("incidents.title")} tabs={views} selectedValue={view} onChange={setView} />
            <FilterBar {...filterBar}>
              <Select
                ariaLabel={t("filters.severity")}
                placeholder={t("filters.anySeverity")}
                isClearable
                options={severities}
                value={severities.find(({ value }) => value === filters.severity) ?? null}
                onChange={(option) => setFilters({ severity: option?.value ?? "" })}
              />
            </FilterBar>
            <DataTable
              aria-label={t("incidents.title")}
              data={rows.filter(isShown)}
              getRowId={({ id }) => id}
              initialSort={{ key: "occurredAt", direction: "desc" }}
              emptyViewProps={{ emptyDataTitle: t(isNarrowed ? "incidents.noMatches" : "incidents.noneOpen") }}
              columns={[
                {
                  key: "summary",
                  title: t("incidents.columns.incident"),
                  sortable: true,
                  width: "minmax(240px, 4fr)",
                  render: ({ summary, location, category, isSensitive }) => (
                    <NotedCell
                      notes={[location, category && categoryLabel(category), isSensitive && t("incidents.private")]}
                    >
                      <span className="tw:font-medium tw:text-ink">{summary}</span>
                    </NotedCell>
                  ),
                },
                {
                  key: "severity",
                  title: t("incidents.columns.severity"),
                  sortable: true,
                  isMobileSummary: true,
                  value: ({ severity }) => SEVERITIES.indexOf(severity),
                  render: ({ severity }) => (
                    <Badge variant={SEVERITY_LOOKS[severity]} text={t(`severities.${severity}`)} />
                  ),
                },
                column.venueTime("occurredAt", t("incidents.columns.occurred")),
                {
                  key: "assignedToName",
                  title: t("incidents.columns.handledBy"),
                  sortable: true,
                  width: "minmax(130px, 1.5fr)",
                  render: ({ assignedToName }) => assignedToName || t("incidents.nobody"),
                },
                {
                  key: "status",
                  title: t("incidents.columns.status"),
                  sortable: true,
                  render: ({ status }) => (
                    <StatusBadge status={status} texts="eventStaffing:incidentStatuses" exceptions={INCIDENT_LOOKS} />
                  ),
                },
              ]}
              onRowClick={({ id }) => setOpenId(id)}
              rowMenu={
                mayEdit
                  ? (incident) => [
                      { label: t("actions.edit"), onClick: () => setEdited(incident) },
                      ...stepsOf(incident),
                    ]
                  : undefined
              }
            />
          </>
        )}
      </LoadState>
      {open && (
        <IncidentDrawer
          incident={open}
          mayEdit={mayEdit}
          onEdit={() => setEdited(open)}
          onClose={() => setOpenId(undefined)}
        />
      )}
      {edited && <IncidentForm incident={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
    </DashboardSectionShell>
  );
}
