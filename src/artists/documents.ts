/*
 * Turns what the server sends of a document into the row that the screens work with, and registers
 * the collection that loads such rows. Parsing flattens nothing away from the analysis: the fields
 * about reading are gathered under one key, while the module is derived from the kind that was
 * read. A separate step then takes out of a row what a role may not see, leaving the row itself in
 * the list.
 */
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { field, id, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";
import type { RolePermissions } from "@/workspace/role-permissions";
import type { Subject } from "@/workspace/subject";
import { isPassport, moduleOfKind } from "./document-kinds";

const SentDocument = record({
  id,
  title: text,
  originalFilename: text,
  sizeBytes: number,
  previewUrl: optional(text),
  downloadUrl: optional(text),
  createdAt: text,
  sourceType: textOr("manual"),
  status: text,
  aiDocumentType: optional(text),
  aiSummary: optional(text),
  aiAnalyzedAt: optional(text),
  aiModelVersion: optional(text),
  aiPromptVersion: optional(text),
  markdownContent: optional(text),
  reductoJobId: optional(text),
  recoveryAttempts: optional(number),
  lastRecoveryAt: optional(text),
  version: numberOr(1),
});

/**
 * A status outside this list is judged by the time of analysis instead: an unknown "done" becomes
 * "analyzed" if that time is set, and "pending" if not.
 */
const STATES = ["pending", "converting", "analyzing", "analyzed", "failed"];

/**
 * The value and the type share this name, so the type follows whatever is returned here. An empty
 * title gives way to the original file name. Subject, archived and filingVersion are starting
 * values that don't come from the server's record. serverDocId is set only for a numeric id: "12"
 * gives 12, while a demonstration id such as "doc-…" gives undefined.
 */
const ManagedDocument = field((value) => {
  const sent = parse(SentDocument, value);
  const module = moduleOfKind(sent.aiDocumentType);
  return {
    id: sent.id,
    version: sent.version,
    name: sent.title || sent.originalFilename,
    size: sent.sizeBytes,
    previewUrl: sent.previewUrl,
    downloadUrl: sent.downloadUrl,
    module,
    /** Orin has filed it, by what it is. */
    moduleAutoAssigned: !!module,
    subject: { type: "event" } as Subject,
    archived: false,
    /** Counts how often it was filed. */
    filingVersion: 0,
    uploadedBy: "Server",
    uploadedAt: sent.createdAt,
    serverDocId: Number(sent.id) || undefined,
    /** "manual", "email_attachment", "mailbox_sync", or another for what other systems have sent. */
    sourceKind: sent.sourceType,
    /** Of an email's attachment. */
    sourceEmailThreadId: null as string | null,
    sourceEmailMessageId: null as string | null,
    analysis: {
      status: STATES.includes(sent.status) ? sent.status : sent.aiAnalyzedAt ? "analyzed" : "pending",
      summary: sent.aiSummary,
      documentType: sent.aiDocumentType,
      analyzedAt: sent.aiAnalyzedAt,
      /** What it says. */
      markdownContent: sent.markdownContent,
      modelVersion: sent.aiModelVersion,
      promptVersion: sent.aiPromptVersion,
      reductoJobId: sent.reductoJobId,
      recoveryAttempts: sent.recoveryAttempts,
      lastRecoveryAt: sent.lastRecoveryAt,
    },
  };
});
/** A file of the event's operations. `useDocuments` gives them as they are filed. */
export type ManagedDocument = Infer<typeof ManagedDocument>;

/** Whoever may not see what documents say, or the event's money, still finds them by their names. */
export function asSeenWith(
  { canViewExtractedData, canViewFinance }: Pick<RolePermissions, "canViewExtractedData" | "canViewFinance">,
  document: ManagedDocument,
): ManagedDocument {
  const { module, analysis } = document;
  // The module a document is filed under goes before its kind: a contract filed under technical
  // isn't financial, but one without a module is.
  const isFinancial = (module ?? moduleOfKind(analysis.documentType)) === "finance";
  // Both conditions must hold. A passport filed under finance needs both permissions.
  const mayOpen = (canViewFinance || !isFinancial) && (canViewExtractedData || !isPassport(document));
  // Makes a copy and leaves the given row alone. Status and kind stay in the analysis, so its
  // badge can still be shown. The two addresses are withheld together, as a preview would show the
  // same content as the download.
  return {
    ...document,
    ...(!canViewExtractedData && { analysis: { ...analysis, summary: null, markdownContent: null } }),
    ...(!mayOpen && { downloadUrl: null, previewUrl: null }),
  };
}

export const documents = collection({
  path: "documents",
  kind: "document",
  of: ManagedDocument,
  label: "eventManagement:records.document",
  nameOf: ({ name }) => name,
  pageSize: 100,
});
