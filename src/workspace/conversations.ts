// What Orin has read and heard for an event: emails of connected mailboxes, and video calls.
import { textOr } from "@/kernel/api/fallback-fields";
import { field, flag, id, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "./collection";
import { withSubject } from "./subject";

const about = { subjectKind: textOr("event"), subjectId: optional(text) };

const EmEmailThread = withSubject(
  record({
    ...about,
    id,
    subjectLine: text,
    participants: list(record({ name: text, email: text })),
    /** "booking", "contract" and so on; `eventManagement:inbox.classification` names them. */
    classification: optional(text),
    /** "urgent", "high", "medium" or "low". */
    priority: text,
    /** What Orin has understood. */
    summary: text,
    isSpam: flag,
    handlingStatus: textOr("open"),
    draftReply: optional(text),
    lastMessageAt: text,
    /** Set once Orin has read it. */
    analyzedAt: optional(text),
    messages: list(
      record({
        id,
        fromName: text,
        sentAt: text,
        body: text,
        attachments: list(record({ name: text, size: number, ingestedDocumentId: optional(text) })),
      }),
    ),
    actionItems: list(
      record({
        id,
        title: text,
        description: optional(text),
        suggestedModule: optional(text),
        suggestedAssignee: optional(text),
        suggestedDueDate: optional(text),
        acceptedTaskId: optional(text),
      }),
    ),
    version: number,
  }),
);
export type EmEmailThread = Infer<typeof EmEmailThread>;

export const emailThreads = collection({
  path: "email-threads",
  kind: "email_thread",
  of: EmEmailThread,
  label: "eventManagement:records.emailThread",
  nameOf: ({ subjectLine }) => subjectLine,
});

const EmMeeting = withSubject(
  record({
    ...about,
    id,
    /** "waiting", "recording", "writing", "failed" or "cancelled"; "analyzed" once the notes are written. */
    status: field((status) => (status === "ready" ? "analyzed" : parse(textOr("waiting"), status))),
    platform: text,
    /** The video call's address. */
    meetingUrl: text,
    title: text,
    headline: optional(text),
    summary: optional(text),
    startedAt: text,
    analyzedAt: optional(text),
    durationMinutes: optional(number),
    participants: list(text),
    topics: list(record({ id, title: text })),
    actionItems: list(
      record({
        id,
        priority: textOr("medium"),
        description: text,
        context: optional(text),
        owner: optional(text),
        deadline: optional(text),
        acceptedTaskId: optional(text),
      }),
    ),
    transcript: list(record({ id, speaker: text, startSeconds: number, text })),
    version: number,
  }),
);
export type EmMeeting = Infer<typeof EmMeeting>;

export const meetings = collection({
  path: "meetings",
  kind: "meeting",
  of: EmMeeting,
  toBody: ({ title, meetingUrl, status }) => ({ title, meeting_url: meetingUrl, status }),
  shownOnly: ["platform", "startedAt"],
  label: "eventManagement:records.meeting",
  nameOf: ({ title }) => title,
});

/** Makes a document of an email's attachment, in the demonstration; gives its id, or nothing without such an attachment. */
export const ingestEmailAttachment = async (
  ...of: [eventId: string, threadId: string, messageId: string, attachmentName: string]
): Promise<string | undefined> => (await import("./demo/ingest")).ingestEmailAttachment(...of);
