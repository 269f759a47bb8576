/*
 * Lists a section's records in a single sortable column, whose values come from the collection's
 * own `nameOf`, so it works for any type of record. The column title names the `eventManagement`
 * catalogue outright while the other text comes from `eventOps`, so both are needed.
 */
import { useTranslation } from "react-i18next";
import type { Collection, WorkspaceRecord } from "./collection";
import { ListSection } from "./ListSection";
import type { SectionKey } from "./sections";
import { useWorkspace } from "./useWorkspace";

interface PlainSectionProps<Row extends WorkspaceRecord> {
  section: SectionKey;
  of: Collection<Row>;
}

/** The names of a section's records, until it has a page of its own. */
export function PlainSection<Row extends WorkspaceRecord>({ section, of }: PlainSectionProps<Row>) {
  const { t } = useTranslation("eventOps");
  const { sectionName } = useWorkspace();
  return (
    <ListSection
      of={of}
      title={sectionName(section)}
      empty={{ title: t("tiles.generic.empty") }}
      columns={[{ key: "name", title: t("eventManagement:stages.name"), value: of.nameOf, sortable: true }]}
    />
  );
}
