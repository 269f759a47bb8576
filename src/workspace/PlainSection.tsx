import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import type { Collection, WorkspaceRecord } from "./collection";
import { CSV_COLUMNS } from "./csv-columns";
import { useWorkspaceExport } from "./list-export";
import type { SectionKey } from "./sections";
import { useCollection } from "./useCollection";
import { useListImport } from "./useListImport";
import { useWorkspace } from "./useWorkspace";

interface PlainSectionProps<Row extends WorkspaceRecord> {
  section: SectionKey;
  of: Collection<Row>;
}

/** The names of a section's records, until it has a page of its own. What spreadsheets can hold comes and goes as one. */
export function PlainSection<Row extends WorkspaceRecord>({ section, of }: PlainSectionProps<Row>) {
  const { t } = useTranslation("eventOps");
  const records = useCollection(of);
  const imports = useListImport(of);
  const { canManage } = useWorkspace();
  const { canExport, openExport } = useWorkspaceExport();
  const list = of.path.replaceAll("-", "_");
  const isInSheets = list in CSV_COLUMNS;
  const ids = records.rows.map(({ id }) => id);
  const title = t(`sections.${section}`);
  return (
    <DashboardSectionShell
      title={title}
      secondaryActions={[
        isInSheets && canManage && imports.action,
        isInSheets &&
          canExport &&
          ids.length > 0 && {
            label: t("eventManagement:crew.download"),
            startIcon: "download",
            onClick: () => openExport(list, ids),
          },
      ]}
    >
      <LoadState of={records} empty={<EmptyState title={t("tiles.generic.empty")} />}>
        {(rows) => (
          <DataTable
            aria-label={title}
            data={rows}
            getRowId={({ id }) => id}
            columns={[{ key: "name", title: t("eventManagement:stages.name"), value: of.nameOf, sortable: true }]}
          />
        )}
      </LoadState>
      {imports.dialog}
    </DashboardSectionShell>
  );
}
