import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedDocumentFilings, seedDocuments } from "./seed.ts";

export const documentFields = {
  title: "",
  original_filename: "",
  size_bytes: 0,
  preview_url: noText,
  download_url: noText,
  /** "manual", "email_attachment", "mailbox_sync" or "public_api". */
  source_type: "manual",
  /** "pending", "converting", "analyzing", "analyzed" or "failed". */
  status: "pending",
  ai_document_type: noText,
  ai_summary: noText,
  ai_analyzed_at: noText,
  ai_model_version: noText,
  ai_prompt_version: noText,
  reducto_job_id: noText,
  recovery_attempts: 0,
  last_recovery_at: noText,
};

export const documents = workspaceTable(documentFields, seedDocuments);

/** Where a document is filed, and whether it is archived. */
export const documentFilingFields = {
  document_id: 0,
  section_key: noText,
  subject_kind: "event",
  subject_ref: noText,
  archived: false,
  archived_at: noText,
  archived_by_customer_id: noNumber,
  replaced_by_document_id: noNumber,
  updated_by_customer_id: noNumber,
};

export const documentFilings = workspaceTable(documentFilingFields, seedDocumentFilings);

export function addDocumentRoutes(api: Api): void {
  addCollection(api, {
    path: "documents",
    kind: "document",
    table: documents,
    fields: documentFields,
    only: ["list", "read", "remove"],
  });
  addCollection(api, {
    path: "document-subjects",
    kind: "document_subject",
    table: documentFilings,
    fields: documentFilingFields,
    only: ["list"],
  });
}
