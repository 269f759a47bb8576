/*
 * Shows the files an artist has in one module, with an upload button above and one row per
 * document. The document hook supplies the loaded list, the dialogs and the actions; the list
 * component narrows the data to its module, and the row component draws a single document and
 * passes it back through callbacks. New files are handed to the hook together with the module, so
 * they are added for the part of the work on display. Archiving and deleting are offered here in
 * the demonstration, while a live workspace gets rows that can just be viewed.
 */
import { Archive, FileText, Trash2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { EmModule } from "@/workspace/modules";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import type { ManagedDocument } from "../documents";
import { DocumentAnalysisBadge } from "./DocumentAnalysisBadge";
import { DocumentSourceChip } from "./DocumentSourceChip";
import { useArtistDocuments } from "./useArtistDocuments";
import { useDocumentWords } from "./useDocumentWords";
import { FilesButton } from "../FilesButton";

interface ModuleDocumentsListProps {
  artist: ArtistBooking;
  module: EmModule;
}

/** An artist's files for one part of the work. */
export function ModuleDocumentsList({ artist, module }: ModuleDocumentsListProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { inSentence } = useFormat();
  const { moduleLabel } = useDocumentWords();
  // In a live workspace the two changing callbacks are passed as undefined, and the row leaves out
  // a button whose callback is missing. Uploading depends on a permission instead, whichever mode
  // is on.
  const { permissions, isLive } = useWorkspace();
  const { documents, actions, dialogs, view, addFiles } = useArtistDocuments(artist);
  // The module must match exactly, so a document without a module appears in none of these lists.
  // The filter runs once data has arrived; until then data stays undefined and the other fields of
  // the loading state go through untouched. The count in the heading is taken after filtering, so
  // archived files aren't counted.
  const isShown = (document: ManagedDocument) => !document.archived && document.module === module;
  const about = { module: inSentence(moduleLabel(module)), name: artist.name };
  return (
    <LoadState of={{ ...documents, data: documents.data?.filter(isShown) }}>
      {(rows) => (
        <section className="tw:flex tw:flex-col tw:gap-3">
          <header className="tw:flex tw:items-center tw:justify-between">
            <h3 className="tw:text-lg tw:font-semibold">{t("files", { count: rows.length })}</h3>
            {permissions.canUploadDocuments && (
              <FilesButton size="sm" variant="tertiary" onFiles={(files) => addFiles(files, module)}>
                {t("upload")}
              </FilesButton>
            )}
          </header>
          {dialogs}
          {rows.length === 0 && <EmptyState iconName="folder-open-outline" title={t("noModuleFiles", about)} />}
          <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
            {rows.map((document) => (
              <ModuleDocumentRow
                key={document.id}
                document={document}
                onView={view}
                onArchive={isLive ? undefined : actions.archive}
                onRemove={isLive ? undefined : actions.remove}
              />
            ))}
          </ul>
        </section>
      )}
    </LoadState>
  );
}

/**
 * The row keeps no state of its own. Each callback receives the whole document, which spares the
 * list from creating a closure per row.
 */
interface ModuleDocumentRowProps {
  document: ManagedDocument;
  onView: (document: ManagedDocument) => void;
  /** In the demonstration only. */
  onArchive?: (document: ManagedDocument) => unknown;
  /**
   * Left out on the same condition as archiving; without it the row has no delete button.
   */
  onRemove?: (document: ManagedDocument) => unknown;
}

function ModuleDocumentRow({ document, onView, onArchive, onRemove }: ModuleDocumentRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const format = useFormat();
  // The name also gives the small caption under the icon: what follows its last dot, in capitals.
  // "Selkie contract.txt" gives "TXT" and "a.tar.gz" gives "GZ", while "notes" and "notes." don't
  // match and fall back to "FILE".
  const { name, size, analysis, uploadedBy, uploadedAt } = document;
  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:py-3">
      <span className="tw:grid tw:size-12 tw:shrink-0 tw:place-items-center tw:content-center tw:rounded-control tw:bg-sunken">
        <FileText aria-hidden size={18} />
        <span className="tw:text-[8px] tw:font-semibold">{/\.([^.]+)$/.exec(name)?.[1]?.toUpperCase() ?? "FILE"}</span>
      </span>
      <div className="tw:min-w-0 tw:flex-1">
        <div className="tw:truncate tw:font-medium">{name}</div>
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
          {format.bytes(size)}
          <DocumentAnalysisBadge compact analysis={analysis} />
          <DocumentSourceChip compact document={document} />
          {t("uploaded", { name: uploadedBy, when: format.moment(uploadedAt) })}
        </div>
      </div>
      <Button size="xs" variant="tertiary" onClick={() => onView(document)}>
        {t("view")}
      </Button>
      {onArchive && (
        <Button
          size="icon-compact"
          variant="transparent"
          aria-label={t("archiveDocument")}
          startIcon={<Archive size={16} />}
          onClick={() => onArchive(document)}
        />
      )}
      {onRemove && (
        <Button
          size="icon-compact"
          variant="transparent"
          aria-label={t("deleteDocument")}
          startIcon={<Trash2 size={16} />}
          onClick={() => onRemove(document)}
        />
      )}
    </li>
  );
}
