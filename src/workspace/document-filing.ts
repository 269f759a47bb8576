import { useMemo } from "react";
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { changesOf } from "@/kernel/form/form-values";
import { readDate } from "@/kernel/format/dates";
import { collection } from "./collection";
import { moduleFromServer, moduleToServer, type EmModule } from "./modules";
import { subjectFromServer, subjectToServer, type Subject } from "./subject";
import { useCollection } from "./useCollection";

const DocumentSubjectRecord = record({
  id,
  document_id: text,
  /** The part of the work, or null. */
  section_key: optional(text),
  subject_kind: textOr("event"),
  subject_ref: optional(text),
  archived: flag,
  archived_at: optional(text),
  archived_by_customer_id: optional(text),
  /** The document that took this one's place. */
  replaced_by_document_id: optional(text),
  updated_by_customer_id: optional(text),
  updated_at: optional(text),
  version: number,
});
/** Where a document is filed, and whether it is archived. */
type DocumentSubjectRecord = Infer<typeof DocumentSubjectRecord>;

const documentSubjects = collection({
  path: "document-subjects",
  kind: "document_subject",
  of: DocumentSubjectRecord,
  toBody: (filing) => ({
    document_id: toServerId(filing.document_id),
    section_key: filing.section_key,
    subject_kind: filing.subject_kind,
    subject_ref: filing.subject_ref,
    archived: filing.archived,
    replaced_by_document_id: toServerId(filing.replaced_by_document_id),
  }),
  shownOnly: ["archived_at", "archived_by_customer_id", "updated_at", "updated_by_customer_id"],
  label: "eventManagement:records.document",
  nameOf: ({ document_id }) => document_id,
});

interface FiledDocument {
  id: string;
  module?: EmModule;
  subject: Subject;
  archived?: boolean;
  /** Counts how often it was filed. */
  filingVersion?: number;
  analysis?: { analyzedAt?: string | null };
}

interface DocumentMove {
  module?: EmModule | null;
  subject?: Subject;
  archived?: boolean;
  /** The id of the document that takes its place. */
  replacedBy?: string;
  /** The filing that a form started from, 0 for none: nobody undoes unasked what a colleague has filed since. */
  seenVersion?: number;
}

type Filing = Omit<DocumentSubjectRecord, "id" | "version">;
type FilingPatch = Partial<
  Pick<Filing, "section_key" | "subject_kind" | "subject_ref" | "replaced_by_document_id" | "archived">
>;

const NOT_FILED = {
  section_key: null,
  subject_kind: "event",
  subject_ref: null,
  archived: false,
  archived_at: null,
  archived_by_customer_id: null,
  replaced_by_document_id: null,
  updated_by_customer_id: null,
  updated_at: null,
};

export const mergeDocumentSubject = (documentId: string, held: Filing | undefined, patch: FilingPatch): Filing => ({
  document_id: documentId,
  ...(held ?? NOT_FILED),
  ...patch,
  updated_at: new Date().toISOString(),
  ...(patch.archived !== undefined && { archived_at: patch.archived ? new Date().toISOString() : null }),
});

/** Where a document is shown. Its first filing says so too, since Orin may have found the place. */
function filingOf({ module, subject }: { module?: EmModule | null; subject: Subject }) {
  const { kind, id: ref = null } = subjectToServer(subject);
  return { section_key: module ? moduleToServer(module) : null, subject_kind: kind, subject_ref: ref };
}

/** Somebody put it there before Orin had read it: what it is still tells the part of the work. */
const isOlderThanReading = ({ updated_at }: DocumentSubjectRecord, { analysis }: FiledDocument) =>
  Number(readDate(updated_at, "UTC")) < Number(readDate(analysis?.analyzedAt, "UTC"));

const withFiling = <Document extends FiledDocument>(document: Document, filing?: DocumentSubjectRecord): Document =>
  filing
    ? {
        ...document,
        module:
          moduleFromServer(filing.section_key) ?? (isOlderThanReading(filing, document) ? document.module : undefined),
        subject: subjectFromServer(filing.subject_kind, filing.subject_ref),
        archived: filing.archived,
        filingVersion: filing.version,
      }
    : document;

/** Where the event's documents are filed, and the way to move, archive and restore them. */
export function useDocumentFiling() {
  const filings = useCollection(documentSubjects);
  const byDocument = useMemo(() => new Map(filings.rows.map((row) => [row.document_id, row])), [filings.rows]);

  return {
    /** For `LoadState`. */
    filings,
    /** The documents as they are filed, without those whose place another has taken. */
    filed<Document extends FiledDocument>(documents: readonly Document[]): Document[] {
      const known = new Set(documents.map(({ id }) => id));
      return documents
        .filter(({ id }) => !known.has(byDocument.get(id)?.replaced_by_document_id ?? ""))
        .map((document) => withFiling(document, byDocument.get(document.id)));
    },
    replacementOf: (documentId: string) => byDocument.get(documentId)?.replaced_by_document_id,
    /** `fileDocument(rider, { archived: true })`, or another `module` (null for none) or `subject`. */
    fileDocument(
      document: FiledDocument,
      { archived, replacedBy, module = document.module, subject = document.subject, seenVersion }: DocumentMove,
    ): Promise<DocumentSubjectRecord> {
      const held = byDocument.get(document.id);
      const version = seenVersion ?? held?.version;
      const patch = {
        ...filingOf({ module, subject }),
        ...(archived !== undefined && { archived }),
        ...(replacedBy && { replaced_by_document_id: replacedBy }),
      };
      const next = mergeDocumentSubject(document.id, held, patch);
      // "None" over the part that Orin has found: saved anew, it is younger than her reading.
      const chosen = document.module && !module ? ["section_key"] : [];
      return held && version
        ? filings.change({ ...held, version }, changesOf(held, { ...held, ...next }), chosen)
        : filings.add(next);
    },
  };
}
