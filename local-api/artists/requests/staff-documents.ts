// The certificates that the event's shifts need, and those that people have given.
import { noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";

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
  /** Of what volunteers add by themselves: "photo", "background_check", "id", "qualification" or "other". */
  kind: noText,
  title: "",
  filename: "",
  url: noText,
  /** "received", "accepted", "rejected" or "removed". */
  status: "received",
  expires_on: noText,
  rejected_reason: noText,
};

export type StaffDocumentRow = WorkspaceRow & typeof staffDocumentFields;

export const staffDocuments = workspaceTable(staffDocumentFields, () => []);
