/*
 * Turns a thread into a text file's content: a header, a rule of 40 dashes, then the entries
 * separated by blank lines.
 */
import { readList, readRecord } from "@/kernel/api/loose-values";
import { moment, parse, record, text } from "@/kernel/api/record";
import { messagesFor, type SupportThreadDetail } from "../support-thread";

const Entry = record({ createdAt: moment, authorLabel: text, content: text });

/** A conversation as plain text. The server's own transcript may hold staff-only notes, so only staff get that one. */
export function buildSupportTranscript(
  detail: SupportThreadDetail,
  exportRecord: unknown,
  forStaff: boolean,
  writeTime: (time: string) => string,
): string {
  const [name, email] = [detail.contactName.trim(), detail.contactEmail.trim()];
  const header = [
    detail.subject.trim() || "Conversation",
    `Channel: ${detail.channel}`,
    `Status: ${detail.status}`,
    name && `Contact: ${name}`,
    email && `Email: ${email}`,
  ];
  // Without staff rights `false` is read here, which gives an empty list. Entries without content
  // are dropped.
  const official = readList(forStaff && readRecord(exportRecord).transcript)
    .map((entry) => parse(Entry, entry))
    .filter(({ content }) => content);
  // `messagesFor` applies the same `forStaff`, so staff-only notes stay out here too. A missing
  // author becomes "Customer" or "Team" by direction, and private notes are marked.
  const own = messagesFor(detail, forStaff).map(({ createdAt, authorLabel, isInbound, visibility, content }) => ({
    createdAt: createdAt ?? "",
    authorLabel:
      (authorLabel || (isInbound ? "Customer" : "Team")) + (visibility === "private" ? " (internal note)" : ""),
    content,
  }));
  // Staff also get the thread's own messages when the server's transcript is empty.
  const entries = (official.length ? official : own).map(
    ({ createdAt, authorLabel, content }) => `[${writeTime(createdAt)}] ${authorLabel}\n${content}`,
  );
  return `${header.filter(Boolean).join("\n")}\n\n${"—".repeat(40)}\n\n${entries.join("\n\n")}\n`;
}
