import { noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";

const moveFields = {
  sales_vendor_id: 0,
  /** Why the trader wants another pitch. */
  reason: "",
  /** "open", "approved", "declined" or "withdrawn". */
  status: "open",
  /** The event team's answer. */
  note: noText,
};

/** What traders have asked for on their own page. */
export const moves = workspaceTable(moveFields, () => [
  { id: "1", eventId: "101", sales_vendor_id: 6, reason: "Our van is 5 metres long and blocks the way to the tap." },
  { id: "2", eventId: "101", sales_vendor_id: 8, reason: "We'd like to stand beside Paper Lantern Press." },
]);
export type MoveRow = WorkspaceRow & typeof moveFields;
