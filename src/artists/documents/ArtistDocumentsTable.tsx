/*
 * Lists one artist's documents, newest first, with actions on each row. The rows and the ways to
 * change them come from useArtistDocuments; this component itself remembers only which row has its
 * module select open and which document is being edited. A choice in the row menu sets one of
 * these two, and the select or the dialog appears in response. Filing runs through the collection
 * and reports back both in the row and as a notice.
 */
import { FileText } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { cn } from "@/kit/cn";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import type { EmModule } from "@/workspace/modules";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import type { ManagedDocument } from "../documents";
import { DocumentAnalysisBadge } from "./DocumentAnalysisBadge";
import { EditDocumentDialog } from "./EditDocumentDialog";
import { useArtistDocuments } from "./useArtistDocuments";
import { useDayLabel } from "./useDayLabel";
import { useDocumentWords } from "./useDocumentWords";
import { FilesButton } from "../FilesButton";

/** All documents about one artist. */
export function ArtistDocumentsTable({ artist }: { artist: ArtistBooking }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  const dayLabel = useDayLabel();
  const { moduleLabel, moduleOptions } = useDocumentWords();
  const { permissions, isLive } = useWorkspace();
  const { documents, actions, dialogs, view, addFiles } = useArtistDocuments(artist);
  // The id of the row that shows the module select. As there is one id, opening it on another row
  // closes the first.
  const [changedId, setChangedId] = useState<string>();
  const [edited, setEdited] = useState<ManagedDocument>();
  // One permission governs adding files as well as the edit and module entries of the menu.
  const mayFile = permissions.canUploadDocuments;

  // Closes the select at once, without waiting for the result. An empty choice is sent as null,
  // which takes the document out of its module. The feedback and the notice appear only on
  // success; the empty second handler keeps a failure from becoming an unhandled rejection.
  function setModule(document: ManagedDocument, module: string): void {
    setChangedId(undefined);
    documents.fileDocument(document, { module: (module || null) as EmModule | null }).then(
      () => {
        actions.showFeedback(document.id, "updated");
        notifySuccess(t("moduleUpdated"));
      },
      () => {},
    );
  }
  // Relies on the download being the first entry that actions.menuOf gives, since it is placed
  // between this table's own entries. The remaining entries are added only when the workspace
  // isn't live.
  const menuOf = (document: ManagedDocument) => {
    const [download, ...others] = actions.menuOf(document);
    // The test for downloading also decides whether a document can be edited or filed. A document
    // that fails it keeps the view entry, whatever the permission to upload.
    const isKept = actions.canDownload(document);
    return [
      { label: t("view"), onClick: () => view(document) },
      download,
      mayFile && isKept && { label: t("edit"), onClick: () => setEdited(document) },
      mayFile &&
        isKept && {
          label: t(document.module ? "changeModule" : "setModule"),
          onClick: () => setChangedId(document.id),
        },
      ...(isLive ? [] : others),
    ];
  };

  // The button for adding files stands outside LoadState, so it stays in place while the list
  // loads or is empty. The edit dialog is outside too and holds its own document, so it doesn't
  // depend on the table being rendered.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {mayFile && (
        <FilesButton fitContent className="tw:self-end" onFiles={(files) => addFiles(files)}>
          {t("add")}
        </FilesButton>
      )}
      {dialogs}
      <LoadState of={documents} empty={<EmptyState title={t("noneFor", { name: artist.name })} />}>
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data={rows}
            getRowId={({ id }) => id}
            initialSort={{ key: "uploadedAt", direction: "desc" }}
            columns={[
              {
                key: "name",
                title: t("name"),
                sortable: true,
                width: "minmax(240px, 4fr)",
                // The line under the name shows one of three things, in this order: the feedback
                // of a recent action, the name without its extension for a document that came by
                // mail, or else the size. "Rider.PDF" by mail thus reads "Rider". The select looks
                // up its value with an empty string when there is no module, and a cleared choice
                // comes back as an empty string too, which setModule turns into null.
                render: (document) => (
                  <div className="tw:flex tw:min-w-0 tw:items-center tw:gap-3">
                    <span
                      className={cn(
                        "tw:grid tw:size-8 tw:shrink-0 tw:place-items-center tw:rounded-tag tw:bg-sunken",
                        document.archived && "tw:opacity-60",
                      )}
                    >
                      <FileText aria-hidden size={16} />
                    </span>
                    <div className="tw:min-w-0">
                      <div className="tw:truncate tw:font-medium">{document.name}</div>
                      <div className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
                        {actions.feedback[document.id]
                          ? t(`feedback.${actions.feedback[document.id]}`)
                          : cameByMail(document)
                            ? document.name.replace(/\.(pdf|docx?|xlsx?)$/i, "")
                            : format.bytes(document.size)}
                        <DocumentAnalysisBadge compact analysis={document.analysis} />
                      </div>
                      {changedId === document.id && (
                        <Select
                          size="sm"
                          className="tw:mt-1"
                          ariaLabel={t("module")}
                          options={moduleOptions}
                          value={moduleOptions.find(({ value }) => value === (document.module ?? ""))}
                          onBlur={() => setChangedId(undefined)}
                          onChange={(option) => setModule(document, option?.value ?? "")}
                        />
                      )}
                    </div>
                  </div>
                ),
              },
              { key: "module", title: t("module"), sortable: true, value: ({ module }) => moduleLabel(module) },
              {
                key: "uploadedAt",
                title: t("added"),
                sortable: true,
                render: ({ uploadedAt }) => dayLabel(uploadedAt),
              },
            ]}
            actionsWidth="96px"
            getRowActions={() => [{ type: "button", content: t("view"), onClick: view }]}
            rowMenu={menuOf}
          />
        )}
      </LoadState>
      {edited && <EditDocumentDialog document={edited} onClose={() => setEdited(undefined)} />}
    </div>
  );
}

/**
 * Defined below the component, which works because it is first called during rendering, when the
 * whole module has been evaluated.
 */
const cameByMail = ({ sourceKind }: ManagedDocument) =>
  sourceKind === "email_attachment" || sourceKind === "mailbox_sync";
