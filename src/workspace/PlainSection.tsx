import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import type { Collection, WorkspaceRecord } from "./collection";
import type { SectionKey } from "./sections";
import { useCollection } from "./useCollection";

interface PlainSectionProps<Row extends WorkspaceRecord> {
  section: SectionKey;
  of: Collection<Row>;
}

/** The names of a section's records, until it has a page of its own. */
export function PlainSection<Row extends WorkspaceRecord>({ section, of }: PlainSectionProps<Row>) {
  const { t } = useTranslation("eventOps");
  const records = useCollection(of);
  const title = t(`sections.${section}`);
  return (
    <DashboardSectionShell title={title}>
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
    </DashboardSectionShell>
  );
}
