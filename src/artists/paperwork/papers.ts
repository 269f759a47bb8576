import { textOr } from "@/kernel/api/fallback-fields";
import { field, flag, id, list, number, optional, record, text, dictionary, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

/** What a file from an agent can be. */
export const PAPER_KINDS = ["contract", "invoice", "tech_rider", "hospitality_rider", "other"];

/** What is expected of every act. */
export const CHECKLIST = ["contract", "invoice", "tech_rider", "hospitality_rider"];

/** Of a term or a field: an amount with its currency, a day, a number of minutes or a text. */
const value = field((sent): unknown => sent);

const Difference = record({ field: text, booking: value, document: value });
export type Difference = Infer<typeof Difference>;

const TermComparison = record({ term: text, state: textOr("unknown"), contract: value, offer: value });
export type TermComparison = Infer<typeof TermComparison>;

const AdvanceAnswer = record({ id, fieldKey: text, status: textOr("pending"), value: text });

const PaperHistoryEntry = record({
  id,
  createdAt: text,
  /** "read" for one of Orin's readings, else a change. */
  kind: text,
  fromStatus: text,
  toStatus: text,
  actorKind: text,
});

export const PaperworkPaper = record({
  id,
  version: number,
  filename: text,
  kind: optional(text),
  /** Orin's guess. */
  suggestedKind: optional(text),
  /** "found", "confirmed" once somebody has said what it is, "applied" once it is used, or "dismissed". */
  status: textOr("found"),
  /** "email", or else it was added by hand. */
  source: text,
  senderName: text,
  senderEmail: text,
  receivedAt: text,
  revisionNo: number,
  /** "waiting", "reading", "read" or "failed". */
  factsState: textOr("read"),
  /** "dismiss", "upload_signed_copy" and "prepare_changes", as far as the user may do them now. */
  allowedActions: list(text),
  /** The file that this one replaces, and what changed. */
  previous: optional(record({ filename: text, changed: list(text) })),
  comparison: list(TermComparison),
  hasSignedCopy: flag,
  advanceAnswers: list(AdvanceAnswer),
  booking: optional(record({ talentBookingId: id, version: number })),
  bookingDifferences: list(Difference),
  /** What Orin has read in an invoice. */
  invoiceTerms: dictionary(value),
  history: list(PaperHistoryEntry),
});
export type PaperworkPaper = Infer<typeof PaperworkPaper>;

const PaperworkAct = record({
  key: id,
  /** None for files that fit no booking yet. */
  talentBookingId: optional(id),
  performerName: text,
  papers: list(PaperworkPaper),
  offer: optional(
    record({
      id: text,
      status: text,
      /** The agent's answer that nobody has recorded yet. */
      replySuggestion: optional(record({ answer: text, quote: text })),
    }),
  ),
  advanceAnswersWaiting: number,
  offerDifferences: list(Difference),
  checklist: dictionary(text),
});
export type PaperworkAct = Infer<typeof PaperworkAct>;

const PaperworkOverview = record({ acts: list(PaperworkAct), mailboxConnected: flag, truncated: flag });

export const paperworkPath = (eventId: string): string => `event/${eventId}/paperwork`;

const meta = { follows: ["agent_paper", "offer", "advance", "talent_booking"] };

export const paperworkQuery = (eventId: string) => ({
  ...recordQuery({ path: paperworkPath(eventId), of: PaperworkOverview }),
  meta,
});

export const paperQuery = (eventId: string, paperId: string) => ({
  ...recordQuery({ path: `${paperworkPath(eventId)}/papers/${encodeURIComponent(paperId)}`, of: PaperworkPaper }),
  meta,
});

export type PaperFile = "file" | "signed_copy";

/** The address that opens one of a paper's files. */
export const paperFileQuery = (eventId: string, paperId: string, which: PaperFile) =>
  recordQuery({
    path: `${paperworkPath(eventId)}/papers/${encodeURIComponent(paperId)}/file`,
    params: { which },
    of: record({ url: text }),
  });
