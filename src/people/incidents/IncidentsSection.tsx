/*
 * Sets up the incident log as a configured ListSection: what is read, which views and filters
 * narrow it, how the columns sort, and which form and drawer open for a row. The same stepsOf
 * function shape serves the rows here and the drawer's footer, so both offer the same status
 * changes.
 */
import { useColumn } from "@/kernel/lists/columns";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NotedCell } from "@/kit/table/NotedCell";
import { ListSection } from "@/workspace/ListSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { IncidentDrawer } from "./IncidentDrawer";
import { IncidentForm } from "./IncidentForm";
import { incidents, isOpen, SEVERITIES, SEVERITY_LOOKS } from "./incidents";
import type { Incident } from "./incidents";
import { useIncidentSteps } from "./useIncidentSteps";

export function IncidentsSection() {
  const { t, categoryLabel } = useStaffingLabels();
  // Decides only what the drawer offers. It is a separate right from the admin role that the form
  // and drawer check for personal details.
  const mayEdit = useWorkspace().canManage;
  const stepsOf = useIncidentSteps();
  const column = useColumn<Incident>();
  // The "active" view keeps what isOpen accepts, so an incident leaves it as soon as it is
  // resolved, while "all" has no test. Search covers the summary, location and handler, but
  // neither the category nor the people involved.
  return (
    <ListSection
      of={incidents}
      title={t("incidents.title")}
      subtitle={t("incidents.subtitle")}
      empty={{ iconName: "warning", title: t("incidents.emptyTitle"), hint: t("incidents.emptyBody") }}
      add={t("incidents.report")}
      form={(incident, { onClose }) => <IncidentForm incident={incident} onClose={onClose} />}
      drawer={(incident, does) => <IncidentDrawer incident={incident} mayEdit={mayEdit} {...does} />}
      stepsOf={stepsOf}
      views={[
        { value: "active", label: t("incidents.views.active"), has: isOpen },
        { value: "all", label: t("incidents.views.all") },
      ]}
      searched={({ summary, location, assignedToName }) => [summary, location, assignedToName]}
      filters={[
        {
          name: "severity",
          label: t("filters.severity"),
          any: t("filters.anySeverity"),
          options: SEVERITIES.map((value) => ({ value, label: t(`severities.${value}`) })),
          valueOf: ({ severity }) => severity,
        },
      ]}
      noMatches={t("incidents.noMatches")}
      noneInView={t("incidents.noneOpen")}
      initialSort={{ key: "occurredAt", direction: "desc" }}
      columns={[
        {
          key: "summary",
          title: t("incidents.columns.incident"),
          sortable: true,
          width: "minmax(240px, 4fr)",
          // Notes that don't apply are passed as empty strings or false. The check on category
          // keeps categoryLabel from being asked about an empty one.
          render: ({ summary, location, category, isSensitive }) => (
            <NotedCell notes={[location, category && categoryLabel(category), isSensitive && t("incidents.private")]}>
              <span className="tw:font-medium tw:text-ink">{summary}</span>
            </NotedCell>
          ),
        },
        {
          key: "severity",
          title: t("incidents.columns.severity"),
          sortable: true,
          isMobileSummary: true,
          // Sorts by seriousness, with low as 0 and critical as 3. Sorting the words themselves
          // would put critical first and medium last. The order of SEVERITIES therefore matters.
          value: ({ severity }) => SEVERITIES.indexOf(severity),
          render: ({ severity }) => <Badge variant={SEVERITY_LOOKS[severity]} text={t(`severities.${severity}`)} />,
        },
        column.venueTime("occurredAt", t("incidents.columns.occurred")),
        {
          key: "assignedToName",
          title: t("incidents.columns.handledBy"),
          sortable: true,
          width: "minmax(130px, 1.5fr)",
          // An empty name also counts as nobody, which ?? would let through as a blank cell.
          render: ({ assignedToName }) => assignedToName || t("incidents.nobody"),
        },
        {
          key: "status",
          title: t("incidents.columns.status"),
          sortable: true,
          width: "minmax(140px, 1fr)",
          render: ({ status }) => <StatusBadge status={status} texts="eventStaffing:incidentStatuses" />,
        },
      ]}
    />
  );
}
