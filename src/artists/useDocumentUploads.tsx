import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { newRequestKey, requestKeyHeader } from "@/kernel/api/request-key";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { notifySuccess } from "@/kernel/store/notices";
import { takeRow } from "@/workspace/collection-rows";
import type { EmModule } from "@/workspace/modules";
import type { Subject } from "@/workspace/subject";
import { useWorkspace } from "@/workspace/useWorkspace";
import { addDemoDocument } from "./demo-analysis";
import { expectedModule, findDocumentConflict, freeDocumentName } from "./documents/document-names";
import { documents as documentList, type ManagedDocument } from "./documents";
import { DuplicateDocumentDialog } from "./documents/DuplicateDocumentDialog";
import { UploadProgress, type FailedUpload } from "./documents/UploadProgress";
import { useDocuments } from "./useDocuments";

export interface NewDocument {
  file: File;
  /** None for the one that fits what it is. */
  module?: EmModule;
  subject: Subject;
  onAdded?: (document: ManagedDocument) => void;
}

interface Upload extends NewDocument {
  name: string;
  /** Each file keeps its own, or one whose answer was lost would be added twice once another is through. */
  requestKey: string;
  /** The document whose place it takes. */
  replaces?: ManagedDocument;
  /** Once it has arrived, though it may still have to be filed. */
  document?: ManagedDocument;
}

interface FailedTry extends FailedUpload {
  upload: Upload;
  /** The documents that its name was compared with. */
  known: ManagedDocument[];
}

/** A file whose name is taken where it would be filed. */
export interface DuplicateUpload {
  existing: ManagedDocument;
  upload: Upload;
}

export type DuplicateChoice = "replace" | "keep-both" | "skip";

/**
 * Adds files to the event's documents, one after the other, and asks about those whose names are taken. The screen places
 * `dialogs`, which also show how far it has come and what couldn't be added.
 */
export function useDocumentUploads(): {
  addDocuments: (added: readonly NewDocument[]) => void;
  isUploading: boolean;
  dialogs: ReactNode;
} {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { eventId, brandId, isLive } = useWorkspace();
  const { rows, fileDocument } = useDocuments();
  const [progress, setProgress] = useState({ done: 0, all: 0 });
  const [duplicates, setDuplicates] = useState<DuplicateUpload[]>([]);
  const [failed, setFailed] = useState<FailedTry[]>([]);

  async function upload({ file, name, requestKey }: Upload): Promise<ManagedDocument> {
    if (!isLive) return addDemoDocument(eventId, { name, size: file.size });
    const form = new FormData();
    form.append("file", file, name);
    form.append("event_id", eventId);
    const headers = requestKeyHeader(requestKey);
    const answer = await apiClient.post(`brand/${brandId}/documents/upload`, form, { headers });
    const document = readAnswer(documentList.of, answer);
    takeRow(documentList, eventId, document);
    return document;
  }

  const send = useWrite({
    async write(added: Upload) {
      const { module, subject, replaces } = added;
      const document = (added.document ??= await upload(added));
      if (module || subject.type !== "event") await fileDocument(document, { module, subject });
      if (replaces) await fileDocument(replaces, { replacedBy: document.id });
      return { ...document, module, subject };
    },
  });

  /** `known` are the documents that names are compared with; those that arrive join them. */
  async function sendAll(uploads: readonly Upload[], known: ManagedDocument[]): Promise<void> {
    setProgress(({ done, all }) =>
      done === all ? { done: 0, all: uploads.length } : { done, all: all + uploads.length },
    );
    let added = 0;
    for (const upload of uploads) {
      // Also one that has only just arrived from the same drop.
      const existing = !upload.replaces && findDocumentConflict(known, upload);
      if (existing) setDuplicates((all) => [...all, { existing, upload }]);
      else
        try {
          const document = await send(upload);
          known.push(document);
          upload.onAdded?.(document);
          added += 1;
        } catch (failure) {
          const reason = claimFailure(failure) ?? t("notAdded");
          setFailed((all) => [...all, { name: upload.name, reason, upload, known }]);
        }
      setProgress(({ done, all }) => ({ done: done + 1, all }));
    }
    if (added) notifySuccess(t("added", { count: added }));
  }

  function addDocuments(added: readonly NewDocument[]): void {
    const uploads = added.map((document) => {
      const { name } = document.file;
      const module = expectedModule({ ...document, name });
      return { ...document, name, module, requestKey: newRequestKey() };
    });
    void sendAll(uploads, [...rows]);
  }

  function resolveDuplicateUpload(choice: DuplicateChoice, appliesToAll: boolean): void {
    const resolved = appliesToAll ? duplicates : duplicates.slice(0, 1);
    setDuplicates(duplicates.slice(resolved.length));
    if (choice === "skip") return;
    const known = [...rows];
    const uploads = resolved.map(({ existing, upload }) => {
      if (choice === "replace") return { ...upload, replaces: existing };
      const renamed = { ...upload, name: freeDocumentName(known, upload) };
      known.push({ ...existing, name: renamed.name });
      return renamed;
    });
    void sendAll(uploads, [...rows]);
  }

  return {
    addDocuments,
    isUploading: progress.done < progress.all,
    dialogs: (
      <>
        <UploadProgress
          {...progress}
          failed={failed}
          // By now another filing may stand, of the first try or of a colleague.
          onRetry={({ upload, known }) => void sendAll([upload], known)}
          onDismiss={(dismissed) => setFailed((all) => all.filter((each) => each !== dismissed))}
        />
        <DuplicateDocumentDialog
          conflict={duplicates[0]}
          remainingCount={Math.max(0, duplicates.length - 1)}
          onResolve={resolveDuplicateUpload}
          onClose={() => resolveDuplicateUpload("skip", false)}
        />
      </>
    ),
  };
}
