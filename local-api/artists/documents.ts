import { moduleOfKind } from "../../src/artists/document-kinds.ts";
import { toIso } from "../times.ts";
import { noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { seedDocumentFilings, seedDocuments } from "./seed-papers.ts";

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

export const filedAs = {
  document_id: 0,
  section_key: noText,
  subject_kind: "event",
  subject_ref: noText,
  archived: false,
  replaced_by_document_id: noNumber,
};

/** Where a document is filed, and whether it is archived. */
export const documentFilingFields = {
  ...filedAs,
  archived_at: noText,
  archived_by_customer_id: noNumber,
  updated_by_customer_id: noNumber,
};

export const documentFilings = workspaceTable(documentFilingFields, seedDocumentFilings);

export type FilingRow = WorkspaceRow & typeof documentFilingFields;

/** Whether nobody has archived it, and no newer document has taken its place. */
export const isCurrent = (world: World, { archived, replaced_by_document_id: newer }: FilingRow): boolean =>
  !archived && !(newer && documents(world).find(newer));

export const filingOf = (world: World, documentId: number): FilingRow | undefined =>
  documentFilings(world).all(({ document_id }) => document_id === documentId)[0];

const sectionOf = (world: World, documentId: number) => filingOf(world, documentId)?.section_key;

/** Whether a document is about money, as it is filed or as it would be under `section`. Without one its kind decides. */
export const isFinancial = (world: World, documentId: number, section = sectionOf(world, documentId)): boolean =>
  (section ?? moduleOfKind(documents(world).find(documentId)?.ai_document_type)) === "finance";

/** For measuring: read documents, each of which is filed. */
export function addManyDocuments(world: World, eventId: string, count: number): void {
  const at = toIso(world.startedAt);
  const row = { eventId, version: 1, created_at: at, updated_at: at };
  for (let made = count; made > 0; made--) {
    const read = { status: "analyzed", ai_document_type: "invoice", ai_analyzed_at: at };
    const { id } = documents(world).create({ ...documentFields, ...row, ...read, title: `Paper ${made}.pdf` });
    documentFilings(world).create({ ...documentFilingFields, ...row, document_id: Number(id), section_key: "finance" });
  }
}
