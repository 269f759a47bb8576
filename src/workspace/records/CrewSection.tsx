import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { crew as crewList, type CrewMember } from "@/people/crew";
import { accommodations } from "@/travel/accommodations";
import { useWorkspaceExport } from "../list-export";
import { useCollection } from "../useCollection";
import { useListImport } from "../useListImport";
import { useWorkspace } from "../useWorkspace";
import { CrewForm } from "./CrewForm";

export function CrewSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "crew" });
  const format = useFormat();
  const { canManage } = useWorkspace();
  const { canExport, openExport } = useWorkspaceExport();
  const crew = useCollection(crewList);
  const places = useCollection(accommodations).rows;
  const imports = useListImport(crewList);
  const question = useConfirm();
  const { filterBar } = useListAddress({}).controls;
  const [edited, setEdited] = useState<CrewMember | "new">();

  const words = filterBar.search.value.trim().toLowerCase();
  const isShown = ({ name, role, email, phone }: CrewMember) =>
    [name, role, email, phone].some((text) => text?.toLowerCase().includes(words));
  const shown = crew.rows.filter(isShown);

  async function remove(member: CrewMember) {
    const isSure = await question.confirm({
      title: t("removeTitle"),
      message: t("removeMessage", { name: member.name }),
      confirmLabel: t("remove"),
      tone: "danger",
    });
    if (isSure)
      crew.remove(member).then(
        () => notifySuccess(t("removed")),
        () => {},
      );
  }

  function stay({ accommodationId, checkInDate, checkOutDate }: CrewMember) {
    const place = places.find(({ id }) => id === accommodationId);
    const dates = checkInDate && checkOutDate ? format.dayRange(checkInDate, checkOutDate) : null;
    return place || dates ? <NotedCell notes={place && dates}>{place?.name ?? dates}</NotedCell> : "—";
  }

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      secondaryActions={[
        canManage && imports.action,
        canExport &&
          shown.length > 0 && {
            label: t("download"),
            startIcon: "download",
            onClick: () =>
              openExport(
                "crew",
                shown.map(({ id }) => id),
              ),
          },
      ]}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("add")}
          </Button>
        )
      }
    >
      <LoadState
        of={crew}
        empty={<EmptyState iconName="users" title={t("emptyTitle")} description={canManage && t("emptyBody")} />}
      >
        {() => (
          <>
            <FilterBar {...filterBar} />
            <DataTable
              aria-label={t("title")}
              data={shown}
              getRowId={({ id }) => id}
              emptyViewProps={{ emptyDataTitle: t("noMatches") }}
              columns={[
                {
                  key: "name",
                  title: t("name"),
                  sortable: true,
                  width: "minmax(200px, 3fr)",
                  render: ({ name, transportNotes }) => (
                    <NotedCell notes={transportNotes}>
                      <span className="tw:font-medium tw:text-ink">{name}</span>
                    </NotedCell>
                  ),
                },
                { key: "role", title: t("role"), sortable: true, isMobileSummary: true, width: "minmax(150px, 2fr)" },
                {
                  key: "email",
                  title: t("contact"),
                  width: "minmax(200px, 3fr)",
                  render: ({ email, phone }) => <NotedCell notes={email && phone}>{email ?? phone ?? "—"}</NotedCell>,
                },
                { key: "stay", title: t("stay"), width: "minmax(170px, 2fr)", render: stay },
              ]}
              onRowClick={canManage ? setEdited : undefined}
              rowMenu={
                canManage
                  ? (member) => [
                      { label: t("edit"), onClick: () => setEdited(member) },
                      { label: t("remove"), variant: "danger", onClick: () => void remove(member) },
                    ]
                  : undefined
              }
            />
          </>
        )}
      </LoadState>
      {edited && <CrewForm member={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
      {imports.dialog}
      {question.dialog}
    </DashboardSectionShell>
  );
}
