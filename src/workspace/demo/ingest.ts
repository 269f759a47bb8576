import { addDemoDocument } from "@/artists/demo-analysis";
import { queryClient } from "@/kernel/cache/query-client";
import { changeRows, collectionQuery } from "../collection-rows";
import { emailThreads } from "../conversations";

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
  const threads = await queryClient.ensureQueryData(collectionQuery(emailThreads, eventId));
  const thread = threads.find(({ id }) => id === threadId);
  const message = thread?.messages.find(({ id }) => id === messageId);
  const attachment = message?.attachments.find(({ name }) => name === attachmentName);
  if (!thread || !attachment) return undefined;
  if (attachment.ingestedDocumentId) return attachment.ingestedDocumentId;

  const { id } = await addDemoDocument(eventId, {
    name: attachment.name,
    size: attachment.size,
    subject: thread.subject,
    uploadedBy: "Orin (mailbox sync)",
    sourceKind: "email_attachment",
    sourceEmailThreadId: threadId,
    sourceEmailMessageId: messageId,
  });
  const attachments = message!.attachments.map((one) =>
    one === attachment ? { ...one, ingestedDocumentId: id } : one,
  );
  const messages = thread.messages.map((one) => (one === message ? { ...one, attachments } : one));
  changeRows(emailThreads, eventId, (rows) => rows.map((row) => (row.id === threadId ? { ...row, messages } : row)));
  return id;
}
