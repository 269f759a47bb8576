import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { field, id, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";
import type { EmModule } from "@/workspace/modules";
import type { Subject } from "@/workspace/subject";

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
  reductoJobId: optional(text),
  recoveryAttempts: optional(number),
  lastRecoveryAt: optional(text),
  version: numberOr(1),
});

const ManagedDocument = field((value) => {
  const sent = parse(SentDocument, value);
  return {
    id: sent.id,
    version: sent.version,
    name: sent.title || sent.originalFilename,
    size: sent.sizeBytes,
    previewUrl: sent.previewUrl,
    downloadUrl: sent.downloadUrl,
    module: undefined as EmModule | undefined,
    subject: { type: "event" } as Subject,
    archived: false,
    uploadedBy: "Server",
    uploadedAt: sent.createdAt,
    serverDocId: Number(sent.id) || undefined,
    sourceKind: sent.sourceType,
    analysis: {
      /** "pending", "converting", "analyzing", "analyzed" or "failed". */
      status: sent.status || (sent.aiAnalyzedAt ? "analyzed" : "pending"),
      summary: sent.aiSummary,
      documentType: sent.aiDocumentType,
      analyzedAt: sent.aiAnalyzedAt,
      modelVersion: sent.aiModelVersion,
      promptVersion: sent.aiPromptVersion,
      reductoJobId: sent.reductoJobId,
      recoveryAttempts: sent.recoveryAttempts,
      lastRecoveryAt: sent.lastRecoveryAt,
    },
  };
});
/** A file of the event's operations. Where it is filed, `useDocumentFiling` knows. */
export type ManagedDocument = Infer<typeof ManagedDocument>;

export const documents = collection({
  path: "documents",
  kind: "document",
  of: ManagedDocument,
  label: "eventManagement:records.document",
  nameOf: ({ name }) => name,
  pageSize: 100,
});
