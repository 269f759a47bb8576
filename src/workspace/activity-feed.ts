/*
 * Merges six kinds of workspace records into one list of entries, sorted by time. Each source is
 * mapped to objects that share `id`, `kind` and `at`, and `kind` tells a reader which further
 * fields an entry has. One record may give no entry, one or two: a document can give its upload
 * and its finished analysis, a vendor thread its quote and its outcome. Records without the status
 * or time that their entry needs are left out rather than shown undated.
 */
import { minorToDecimal } from "@/kernel/format/minor-units";
import type { EventNote } from "./notes/notes";
import type { Subject } from "./subject";
import type { EmTask } from "./tasks";

export interface AnalysedDocument {
  id: string;
  uploadedAt: string;
  archived?: boolean;
  module?: string | null;
  moduleAutoAssigned?: boolean;
  analysis?: { status: string; analyzedAt?: string | null } | null;
}

interface QuotingThread {
  id: string;
  vendorName: string;
  vendorCategory: string;
  status: string;
  requestSummary: string;
  lastMessageAt: string;
  quote?: { currency: string; amountCents: number; summary: string; receivedAt: string } | null;
}

interface ClassifiedThread {
  id: string;
  subjectLine: string;
  analyzedAt?: string | null;
  classification?: string | null;
  isSpam?: boolean;
  participants: readonly { name?: string }[];
  subject: Subject;
}

interface AnalysedMeeting {
  id: string;
  title: string;
  status: string;
  analyzedAt?: string | null;
  durationMinutes?: number | null;
  actionItems?: readonly unknown[];
  subject: Subject;
}

interface FeedSources<Document extends AnalysedDocument> {
  /** With those that are only suggested. */
  tasks?: readonly EmTask[];
  notes?: readonly (EventNote & { author?: string })[];
  documents?: readonly Document[];
  vendorThreads?: readonly QuotingThread[];
  emailThreads?: readonly ClassifiedThread[];
  meetings?: readonly AnalysedMeeting[];
}

/** What has happened in an event's workspace, the newest first. `writeNumber` is the viewer's `format.number`. */
export function activityFeed<Document extends AnalysedDocument>(
  {
    tasks = [],
    notes = [],
    documents = [],
    vendorThreads = [],
    emailThreads = [],
    meetings = [],
  }: FeedSources<Document>,
  writeNumber: (value: number) => string,
) {
  // Filtered once for both uses below, so that the upload and the analysis of an archived document
  // disappear together.
  const kept = documents.filter(({ archived }) => !archived);
  // The prefix in each id keeps entries of one record apart: document 7 can give `activity-doc-7`
  // and `activity-analysis-7`. A completed task has a single entry, which moves from its creation
  // to its completion time.
  const entries = [
    ...tasks.map((task) => ({
      id: `activity-task-${task.id}`,
      kind: "task" as const,
      at: task.completedAt ?? task.createdAt,
      task,
    })),
    ...notes.map((note) => ({ id: `activity-note-${note.id}`, kind: "note" as const, at: note.createdAt, note })),
    ...kept.map((document) => ({
      id: `activity-doc-${document.id}`,
      kind: "document" as const,
      at: document.uploadedAt,
      document,
    })),
    ...kept.flatMap((document) => {
      const { analysis, module: moduleAtAnalysis, moduleAutoAssigned = false } = document;
      // The time is checked as well as the status, because the entry is dated by it. The empty
      // list makes `flatMap` add nothing.
      if (analysis?.status !== "analyzed" || !analysis.analyzedAt) return [];
      const about = { document, analysis, moduleAtAnalysis, moduleAutoAssigned };
      return { id: `activity-analysis-${document.id}`, kind: "analysis" as const, at: analysis.analyzedAt, ...about };
    }),
    ...vendorThreads.flatMap((thread) => {
      const { id, quote, status, vendorName, vendorCategory, requestSummary, lastMessageAt } = thread;
      // Builds an entry for either event of a thread. Thread 7 with a quote that was then declined
      // gives `activity-vendor-quote-7` and `activity-vendor-declined-7`.
      const entry = (event: string, at: string, context: string) => ({
        id: `activity-vendor-${event === "quote_received" ? "quote" : event}-${id}`,
        kind: "vendor_thread" as const,
        at,
        vendorThreadId: id,
        vendorName,
        vendorCategory,
        event,
        context,
      });
      // The currency goes along because currencies differ in how many minor digits they have.
      // Without a quote there is no amount, and the branch that would print it isn't taken.
      const amount = quote && writeNumber(Number(minorToDecimal(quote.amountCents, quote.currency)));
      // The outcome is dated by `lastMessageAt`, as the thread holds no time for its change of
      // status. A later message therefore moves that entry up in the feed.
      return [
        ...(quote ? [entry("quote_received", quote.receivedAt, `${quote.currency} ${amount} · ${quote.summary}`)] : []),
        ...(["confirmed", "declined", "lost"].includes(status) ? [entry(status, lastMessageAt, requestSummary)] : []),
      ];
    }),
    ...emailThreads.flatMap(({ id, analyzedAt, classification, isSpam = false, participants, subjectLine, subject }) =>
      analyzedAt && (classification || isSpam)
        ? {
            id: `activity-email-${id}`,
            kind: "email_classified" as const,
            at: analyzedAt,
            threadId: id,
            subjectLine,
            classification: classification ?? "other",
            isSpam,
            fromName: participants[0]?.name || "Unknown sender",
            subject,
          }
        : [],
    ),
    ...meetings.flatMap(({ id, title, status, analyzedAt, durationMinutes, actionItems = [], subject }) =>
      status === "analyzed" && analyzedAt
        ? {
            id: `activity-meeting-${id}`,
            kind: "meeting_analysed" as const,
            at: analyzedAt,
            meetingId: id,
            title,
            durationMinutes,
            actionItemCount: actionItems.length,
            subject,
          }
        : [],
    ),
  ];
  // Compares points in time and not text, so differing offsets do no harm. The sort is stable:
  // entries of the same moment keep the order of the sources above, tasks first. Each `at` must be
  // readable by `Date.parse`, since a NaN difference counts as equal and upsets the order.
  return entries.toSorted((one, other) => Date.parse(other.at) - Date.parse(one.at));
}

/**
 * Derived from the function, so a kind added there joins this union by itself, and the `as const`
 * on `kind` lets a reader narrow by it. Documents appear here as plain `AnalysedDocument`, without
 * the fields of a richer type.
 */
export type ActivityEntry = ReturnType<typeof activityFeed>[number];
