/*
 * Narrows the documents to those of one artist and joins them with the row actions, the uploads
 * and the drawer. `view` stores only an id, and the drawer shows the row found for it, so it
 * follows changes in the list. Unless `dialogs` is rendered, neither the drawer nor any question
 * can be seen.
 */
import { useOpenRow } from "@/kernel/lists/useStaying";
import { useState, type ReactNode } from "react";
import type { EmModule } from "@/workspace/modules";
import { isSameSubject, type Subject } from "@/workspace/subject";
import type { ArtistBooking } from "../artists";
import type { ManagedDocument } from "../documents";
import { useDocuments } from "../useDocuments";
import { useDocumentUploads } from "../useDocumentUploads";
import { DocumentDrawer } from "./DocumentDrawer";
import { useDocumentActions } from "./useDocumentActions";

/** The documents about one artist, with the ways to see them and to add some. The view places `dialogs`. */
export function useArtistDocuments({ id }: Pick<ArtistBooking, "id">) {
  // The filter and `addFiles` share this subject, so new files are filed under the artist whose
  // rows are listed.
  const subject: Subject = { type: "artist", artistId: Number(id) };
  const documents = useDocuments();
  const actions = useDocumentActions({ tells: true });
  const uploads = useDocumentUploads();
  const [openId, setOpenId] = useState<string>();
  // These rows replace `data` only once the documents have some, so an artist without documents
  // gives an empty list, not a missing one.
  const rows = documents.rows.filter((document) => isSameSubject(document.subject, subject));
  const open = useOpenRow(rows, openId);
  const dialogs: ReactNode = (
    <>
      {uploads.dialogs}
      {open && <DocumentDrawer document={open} actions={actions} onClose={() => setOpenId(undefined)} />}
      {actions.dialog}
    </>
  );
  return {
    /** For `LoadState`. */
    documents: { ...documents, data: documents.data && rows },
    actions,
    dialogs,
    view: (document: ManagedDocument) => setOpenId(document.id),
    addFiles: (files: File[], module?: EmModule) =>
      uploads.addDocuments(files.map((file) => ({ file, module, subject }))),
  };
}
