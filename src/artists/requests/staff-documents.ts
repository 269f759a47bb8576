/*
 * Describes what the server answers about people's documents and about the induction, and builds
 * the paths and queries that fetch it. A person holds needs and a need holds the document given
 * for it, if there is one, so documents reach the page inside `staffPeopleQuery`. That query's
 * path lies below `staffDocumentsPath`, the path that the writes in `useStaffDocumentActions` name
 * as the one to refresh.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { collection } from "@/workspace/collection";

/**
 * The first entry doubles as the fallback for a requirement's scope, so "everyone" has to stay in
 * front.
 */
export const SCOPES = ["everyone", "department", "role", "shift"] as const;

const StaffRequirement = record({
  id,
  title: text,
  /** One of `SCOPES`. */
  scope: textOr(SCOPES[0]),
  /** The department's or the role's name, or the shift's id. */
  scopeValue: text,
  version: number,
});
export type StaffRequirement = Infer<typeof StaffRequirement>;

/** The certificates and licences that people need for their shifts. */
export const staffRequirements = collection({
  path: "document-requirements",
  kind: "document_requirement",
  isAlwaysLive: true,
  of: StaffRequirement,
  label: "eventManagement:records.staffRequirement",
  errors: "eventStaffDocuments",
  nameOf: ({ title }) => title,
});

const StaffDocument = record({
  id,
  filename: text,
  url: text,
  status: oneOf("received", "accepted", "rejected"),
  expiresOn: optional(text),
  rejectedReason: text,
  version: number,
});
export type StaffDocument = Infer<typeof StaffDocument>;

const DocumentNeed = record({
  requirementId: id,
  title: text,
  /** "valid", "not_checked", "missing", "expired" or "rejected". */
  state: textOr("missing"),
  firstDay: text,
  document: optional(StaffDocument),
});
export type DocumentNeed = Infer<typeof DocumentNeed>;

const StaffPerson = record({ ref: id, name: text, needs: list(DocumentNeed) });
export type StaffPerson = Infer<typeof StaffPerson>;

export const staffDocumentsPath = (eventId: string): string => `event/${eventId}/staff-documents`;

/**
 * Requirements and shifts are followed besides the documents, because a change to either can alter
 * what a person needs while no document changes.
 */
export const staffPeopleQuery = (eventId: string) => ({
  ...listQuery({ path: `${staffDocumentsPath(eventId)}/people`, of: StaffPerson }),
  meta: { follows: ["staff_document", "document_requirement", "shift"] },
});

/**
 * A document that still waits for its check doesn't count as lacking. Any other state does,
 * including one that this code doesn't know.
 */
export const lacksDocument = ({ state }: Pick<DocumentNeed, "state">): boolean =>
  state !== "valid" && state !== "not_checked";

const TestQuestion = record({
  question: text,
  choices: list(text),
  /** The place of the right answer. */
  correct: optional(number),
});

export const Induction = record({
  briefing: text,
  url: text,
  /** How many answers must be right. */
  passMark: number,
  questions: list(TestQuestion),
  version: number,
});
export type Induction = Infer<typeof Induction>;

/**
 * A draft has no version and no briefing, as it is a proposal for the form and not the stored
 * induction.
 */
export const DraftedTest = record({ questions: list(TestQuestion), passMark: number });

export const inductionPath = (eventId: string): string => `event/${eventId}/induction`;

export const inductionQuery = (eventId: string) => ({
  ...recordQuery({ path: inductionPath(eventId), of: Induction }),
  meta: { follows: ["induction"] },
});
