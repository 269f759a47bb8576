/*
 * Lists the documents it is given, newest first, and lets module and subject be changed inside
 * their cells. The rows arrive already filtered; viewing and the row menu are left to the caller
 * through onView and actions. A user who may file sees a button in those two cells, which turns
 * into a select and closes again as soon as something is picked. The pick then goes to
 * fileDocument, and the new text appears once the documents passed in carry it.
 */
import { useTranslation } from "react-i18next";
import { useColumn } from "@/kernel/lists/columns";
import { useFormat } from "@/kernel/format/useFormat";
import { Select } from "@/kit/select/Select";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import type { EmModule } from "@/workspace/modules";
import { SubjectChip } from "@/workspace/SubjectChip";
import { SubjectPicker } from "@/workspace/SubjectPicker";
import { subjectText } from "@/workspace/task-words";
import { useSubjectNames } from "@/workspace/useSubjectNames";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ManagedDocument } from "../documents";
import { useDocuments } from "../useDocuments";
import { DocumentAnalysisBadge } from "./DocumentAnalysisBadge";
import { DocumentSourceChip } from "./DocumentSourceChip";
import { EditableCell } from "./EditableCell";
import type { useDocumentActions } from "./useDocumentActions";
import { useDocumentWords } from "./useDocumentWords";

interface DocumentsTableProps {
  /**
   * The rows of the chosen tab after all filters. Paging depends on their number: 50 rows fit
   * without it, 51 turn it on.
   */
  documents: readonly ManagedDocument[];
  /**
   * The caller's own instance, not a second one made here, so that feedback shown in a row and the
   * dialogs opened from its menu share one state.
   */
  actions: ReturnType<typeof useDocumentActions>;
  /** What is said when the filters leave none. */
  noneTitle: string;
  onView: (document: ManagedDocument) => void;
}

/** All documents of an event. Where they are filed can be changed in place. */
export function DocumentsTable({ documents, actions, noneTitle, onView }: DocumentsTableProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { kindLabel, moduleLabel, moduleOptions } = useDocumentWords();
  const format = useFormat();
  const column = useColumn<ManagedDocument>();
  // Decides for both editable columns. Without it the cells hold the plain label and chip, with no
  // button around them.
  const mayFile = useWorkspace().permissions.canArchiveDocuments;
  const { fileDocument } = useDocuments();
  // Takes one type per document, repeats included, to say which kinds of subject need names.
  const { nameOf } = useSubjectNames(documents.map(({ subject }) => subject.type));
  return (
    <DataTable
      aria-label={t("title")}
      data={documents}
      getRowId={({ id }) => id}
      initialSort={{ key: "uploadedAt", direction: "desc" }}
      isPaginationEnabled={documents.length > 50}
      initialPageSize={50}
      emptyViewProps={{ emptyDataTitle: noneTitle }}
      columns={[
        {
          key: "name",
          title: t("name"),
          sortable: true,
          width: "minmax(180px, 3fr)",
          // What is left in document after the named fields are taken out must still hold
          // sourceKind and sourceEmailThreadId, because the chip below reads them.
          render: ({ id, name, size, archived, analysis, ...document }) => {
            // Feedback on an action takes the place of the archived, kind and size notes while it
            // lasts. It stands in an output element, which is a live region, so assistive
            // technology can announce it. The source chip stays in both cases.
            const said = actions.feedback[id];
            return (
              <NotedCell
                notes={
                  <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2">
                    {said ? (
                      <output>{t(`feedback.${said}`)}</output>
                    ) : (
                      [
                        archived && t("archived"),
                        analysis.documentType && kindLabel(analysis.documentType),
                        format.bytes(size),
                      ]
                        .filter(Boolean)
                        .join(" · ")
                    )}
                    <DocumentSourceChip compact document={document} />
                  </span>
                }
              >
                <span className={archived ? "tw:text-ink-soft" : "tw:font-medium tw:text-ink"}>{name}</span>
              </NotedCell>
            );
          },
        },
        {
          key: "status",
          title: t("status"),
          // The column's value is the bare status, while the cell draws its badge from the whole
          // analysis.
          value: ({ analysis }) => analysis.status,
          sortable: true,
          isMobileSummary: true,
          width: "minmax(150px, 156px)",
          render: ({ analysis }) => <DocumentAnalysisBadge compact analysis={analysis} />,
        },
        {
          key: "module",
          title: t("module"),
          // Uses the label that the cell shows, not the stored module key.
          value: ({ module }) => moduleLabel(module),
          sortable: true,
          width: "minmax(120px, 1.2fr)",
          render: (document) => {
            const label = moduleLabel(document.module);
            if (!mayFile) return label;
            return (
              <EditableCell
                size="xs"
                variant="tertiary"
                content={label}
                aria-label={t("changeModuleOf", { module: label })}
              >
                {(close) => (
                  <Select
                    size="sm"
                    menuClassName="tw:min-w-56"
                    ariaLabel={t("module")}
                    options={moduleOptions}
                    value={moduleOptions.find(({ value }) => value === (document.module ?? ""))}
                    onBlur={close}
                    onChange={(option) => {
                      // Closing comes first, so the cell is a button again at once and does not
                      // wait for the request, whose promise is not awaited.
                      close();
                      // An option whose value is "" means no module: "" || null gives null, and so
                      // does a cleared select. Only the module is sent here, without the subject.
                      void fileDocument(document, { module: (option?.value || null) as EmModule | null });
                    }}
                  />
                )}
              </EditableCell>
            );
          },
        },
        {
          key: "subject",
          title: t("subject"),
          // Falls back to the general text while no name is known, exactly as the cell does below,
          // so the column's value matches the name on the chip.
          value: ({ subject }) => nameOf(subject) ?? subjectText(subject),
          sortable: true,
          width: "minmax(140px, 1.5fr)",
          render: (document) => {
            const { subject } = document;
            const name = nameOf(subject) ?? subjectText(subject);
            const chip = <SubjectChip subject={subject} name={name} />;
            if (!mayFile) return chip;
            return (
              <EditableCell
                size="fit-compact"
                variant="ghost"
                content={chip}
                aria-label={t("changeSubjectOf", { subject: name })}
              >
                {(close) => (
                  <SubjectPicker
                    size="sm"
                    ariaLabel={t("subject")}
                    value={subject}
                    onBlur={close}
                    onChange={(next) => {
                      // Same order as for the module: close the picker, then file the document,
                      // this time with the subject alone.
                      close();
                      void fileDocument(document, { subject: next });
                    }}
                  />
                )}
              </EditableCell>
            );
          },
        },
        column.day("uploadedAt", t("added"), { width: "108px" }),
      ]}
      onRowClick={onView}
      actionsWidth="96px"
      getRowActions={() => [{ type: "button", content: t("view"), onClick: onView }]}
      rowMenu={actions.menuOf}
    />
  );
}
