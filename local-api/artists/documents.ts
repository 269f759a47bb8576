import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { may } from "../rights.ts";
import { toIso } from "../times.ts";
import { showRecord } from "../workspace/changes.ts";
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

const filedAs = {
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

export function addDocumentRoutes(api: Api): void {
  const { world } = api;
  addCollection(api, {
    path: "documents",
    kind: "document",
    section: "documents",
    table: documents,
    fields: documentFields,
    only: ["list", "read", "remove"],
    writers: "event.deleteDocuments",
  });
  addCollection(api, {
    path: "document-subjects",
    kind: "document_subject",
    table: documentFilings,
    fields: filedAs,
    only: ["list", "create", "change"],
    writers: "event.fileDocuments",
    check(filing, { user, before, others }) {
      if (filing.archived !== !!before?.archived && !may(world, user, "event.archiveDocuments", filing.eventId))
        throw new Refusal(403, "Your role doesn't allow this");
      const first = others.find((other) => other.document_id === filing.document_id);
      if (first) throw new Refusal(409, "Somebody else has filed this", { data: showRecord(world, user, first) });
      const isOfEvent = documents(world).find(filing.document_id)?.eventId === filing.eventId;
      return { document_id: !isOfEvent && "There is no such document" };
    },
    onWritten({ before, after }, { user }) {
      if (!after) return;
      const isNow = after.archived !== !!before?.archived;
      after.updated_by_customer_id = Number(user.id);
      if (isNow) after.archived_at = after.archived ? toIso(world.now()) : null;
      if (isNow) after.archived_by_customer_id = after.archived ? Number(user.id) : null;
    },
  });
}
