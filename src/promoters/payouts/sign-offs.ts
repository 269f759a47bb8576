/*
 * Reads a brand's event sign-offs and works out what the user may do with one. signOffsQuery
 * parses the answers into EventSignOff records, and signOffActions combines such a record's state,
 * permissions and statement counts into flags. The flags are a snapshot: after a change they have
 * to be worked out again from the new record.
 */
import { pagedQuery } from "@/kernel/cache/queries";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { flag, id, moment, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { commissionPath, type CommissionTenant } from "../commission-paths";
import { historyFields, ReadyAmount } from "./statement-records";

/**
 * Shared by the current state and the steps of the history, so both know the same two values.
 */
const state = oneOf("open", "signed_off");
const SignOffStatementRef = record({ id, customerName: text });
export type SignOffStatementRef = Infer<typeof SignOffStatementRef>;

/** Whether an event's commission may go on statements. */
export const EventSignOff = record({
  brandId: text,
  eventId: id,
  eventName: text,
  endsAt: moment,
  eventMovedToOtherBrand: flag,
  state,
  version: number,
  signedOffAt: moment,
  signedOffBy: optional(record({ customerId: text, name: text })),
  warnings: listOrNone(id),
  canChange: flag,
  canUndo: flag,
  blockingStatements: listOrNone(SignOffStatementRef),
  blockingStatementCount: optional(number),
  openStatements: listOrNone(SignOffStatementRef),
  openStatementCount: optional(number),
  canCancelOpenStatements: flag,
  ready: listOrNone(ReadyAmount),
  history: listOrNone(record({ toState: state, ...historyFields })),
  cancellingStatements: optional(number),
});
export type EventSignOff = Infer<typeof EventSignOff>;

export const signOffsQuery = (brand: CommissionTenant) =>
  pagedQuery({ path: commissionPath(brand, "sign-offs"), of: EventSignOff });

/** What the user may do. */
export function signOffActions(signOff: EventSignOff) {
  const isSignedOff = signOff.state === "signed_off";
  // A count that was sent wins over the length of the list: a count of 12 beside 3 listed
  // statements gives 12. A count of 0 is kept, too.
  const openCount = signOff.openStatementCount ?? signOff.openStatements.length;
  const blockingCount = signOff.blockingStatementCount ?? signOff.blockingStatements.length;
  const canUndo = isSignedOff && signOff.canChange && signOff.canUndo;
  // False whenever the undo itself isn't allowed, and undoNeedsBrandTeam follows from it. With 2
  // open statements and no right to cancel them, an allowed undo gives true for both.
  const undoCancelsStatements = canUndo && openCount > 0;
  return {
    openCount,
    blockingCount,
    canSignOff: !isSignedOff && signOff.canChange,
    needsWarningConfirmation: signOff.warnings.includes("event_not_ended"),
    canUndo,
    undoCancelsStatements,
    undoNeedsBrandTeam: undoCancelsStatements && !signOff.canCancelOpenStatements,
    isLockedByApprovedStatements: isSignedOff && blockingCount > 0,
  };
}
