import { documents, type ManagedDocument } from "@/artists/documents";
import { demoAnalysisSummary, inferDocumentKind, moduleOfKind, type DocumentKind } from "@/artists/document-kinds";
import { parse } from "@/kernel/api/record";
import { newRequestKey } from "@/kernel/api/request-key";
import { queryClient } from "@/kernel/cache/query-client";
import { changeRows, collectionQuery } from "../collection-rows";
import { emailThreads } from "../conversations";
import { extractedDataPoints } from "../field-records";

const ANALYSIS_STARTS_MS = 600;
const ANALYSIS_ENDS_MS = 3500;

const requirement = (category: string, item: string, quantity: number) => ({
  entityType: "requirement",
  entityLabel: item,
  entityValue: { category, item, quantity },
});

/** What Orin seems to find in a document. */
const POINTS: Partial<Record<DocumentKind, object[]>> = {
  contract: [
    { entityType: "amount", entityKey: "fee", entityLabel: "Fee", entityValue: { amount: 4000, currency: "GBP" } },
    {
      entityType: "contract_term",
      entityKey: "merch_split",
      entityLabel: "Merchandise",
      entityValue: { term: "80/20" },
    },
  ],
  rider: [requirement("hospitality", "Still water, 500 ml", 24), requirement("technical", "DI box", 4)],
  invoice: [{ entityType: "amount", entityLabel: "Total", entityValue: { amount: 1250, currency: "GBP" } }],
};

/**
 * Makes a document of an email's attachment, which then seems to be read. Gives the document's id, also of one that was
 * made before; nothing for an attachment that isn't there.
 */
export async function ingestEmailAttachment(
  eventId: string,
  threadId: string,
  messageId: string,
  attachmentName: string,
): Promise<string | undefined> {
  const [threads] = await Promise.all([
    queryClient.ensureQueryData(collectionQuery(emailThreads, eventId)),
    queryClient.ensureQueryData(collectionQuery(documents, eventId)),
    queryClient.ensureQueryData(collectionQuery(extractedDataPoints, eventId)),
  ]);
  const thread = threads.find(({ id }) => id === threadId);
  const message = thread?.messages.find(({ id }) => id === messageId);
  const attachment = message?.attachments.find(({ name }) => name === attachmentName);
  if (!thread || !attachment) return undefined;
  if (attachment.ingestedDocumentId) return attachment.ingestedDocumentId;

  const id = `doc-${newRequestKey()}`;
  const { name, size } = attachment;
  const kind = inferDocumentKind(name);
  const summary = demoAnalysisSummary(kind, name);
  const markdownContent = `# ${name.replace(/\.[^.]*$/, "")}\n\n${summary}`;
  const document = {
    ...parse(documents.of, { id, title: name, sizeBytes: size, sourceType: "email_attachment", status: "pending" }),
    subject: thread.subject,
    uploadedBy: "Orin (mailbox sync)",
    uploadedAt: new Date().toISOString(),
    sourceEmailThreadId: threadId,
    sourceEmailMessageId: messageId,
  };
  changeRows(documents, eventId, (rows) => [document, ...rows]);
  const attachments = message!.attachments.map((one) =>
    one === attachment ? { ...one, ingestedDocumentId: id } : one,
  );
  const messages = thread.messages.map((one) => (one === message ? { ...one, attachments } : one));
  changeRows(emailThreads, eventId, (rows) => rows.map((row) => (row.id === threadId ? { ...row, messages } : row)));

  const analyse = (analysis: object, more: Partial<ManagedDocument> = {}) =>
    changeRows(documents, eventId, (rows) =>
      rows.map((row) => (row.id === id ? { ...row, ...more, analysis: { ...row.analysis, ...analysis } } : row)),
    );
  setTimeout(() => analyse({ status: "analyzing", markdownContent }), ANALYSIS_STARTS_MS);
  setTimeout(() => {
    const extractedAt = new Date().toISOString();
    const module = moduleOfKind(kind);
    const read = {
      documentType: kind,
      analyzedAt: extractedAt,
      summary,
      markdownContent,
      moduleAutoAssigned: !!module,
    };
    analyse({ status: "analyzed", ...read }, { module });
    const points = (POINTS[kind] ?? []).map((point, place) =>
      parse(extractedDataPoints.of, { ...point, id: `${id}-${place}`, documentId: id, extractedAt }),
    );
    changeRows(extractedDataPoints, eventId, (rows) => [...points, ...rows]);
  }, ANALYSIS_ENDS_MS);
  return id;
}
