// What is sent to people before the event, and the certificates that come back from them.
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";

interface PackPart {
  /** "file", "note", "day_sheet", "contract" or "rider". */
  kind: string;
  title?: string | null;
  body?: string;
  document_id?: number;
  /** "theirs", or whose sheet it is. */
  sheet_scope?: string;
  scope_id?: number | null;
  day_date?: string | null;
}

export const documentPackFields = {
  name: "",
  /** "performers", "traders", "suppliers", "crew", "volunteers" or "outside_teams". */
  audience: "crew",
  /** How long each person's link works. */
  link_days: 30,
  message: noText,
  items: [] as PackPart[],
};

export const documentPacks = workspaceTable(documentPackFields, () => [
  {
    id: "1",
    eventId: "101",
    name: "Crew pack",
    items: [
      { kind: "file", document_id: 3 },
      { kind: "note", title: "Getting in", body: "The stage door is on Quay Street. Ring twice." },
      { kind: "day_sheet", sheet_scope: "theirs" },
    ],
  },
]);

/** A certificate or licence that people need for their shifts. */
export const staffRequirementFields = {
  title: "",
  /** "everyone", "department", "role" or "shift". */
  scope: "everyone",
  /** The department's or the role's name, or the shift's id. */
  scope_value: noText,
};

export const staffRequirements = workspaceTable(staffRequirementFields, () => [
  { id: "1", eventId: "101", title: "Steward's licence", scope: "department", scope_value: "Stewards" },
]);

/** A certificate or licence that somebody on a shift has given. */
export const staffDocumentFields = {
  /** Who it is from: `nameRef` of their one row. */
  person_ref: "",
  requirement_id: noNumber,
  title: "",
  filename: "",
  /** "received", "accepted", "rejected" or "removed". */
  status: "received",
  expires_on: noText,
  rejected_reason: noText,
};

export const staffDocuments = workspaceTable(staffDocumentFields, () => []);

/** What everybody reads, and may be tested on, before their first shift. */
export const inductionFields = {
  briefing: "",
  url: noText,
  pass_mark: 0,
  questions: [] as { question: string; answers: string[]; correct: number }[],
};

export const inductions = workspaceTable(inductionFields, () => [
  {
    id: "1",
    eventId: "101",
    briefing: "Walk, don't run, on the loading dock. The first-aid room is behind the Quay Room bar.",
    pass_mark: 1,
    questions: [
      { question: "Where is the first-aid room?", answers: ["Behind the Quay Room bar", "In the yard"], correct: 0 },
    ],
  },
]);
